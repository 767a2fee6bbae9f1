using System.Globalization;
using System.Numerics;
using SkiaSharp;
using Storvane.Host;

namespace Storvane.App;

/// <summary>The screen that shows until the story is ready: a picture, with the progress of downloads below.</summary>
public sealed class LoadingScreenUI : Overlay
{
    private static readonly TextStyle Soft = Theme.Small with { Align = TextAlign.Center, Halo = Theme.Night };

    private readonly ProgressBar _progressBar = new() { Visible = false };
    private readonly Label _dataSize = new("", Soft) { Visible = false, Wraps = false };
    private readonly Label _version = new("", Soft with { Size = 20 }) { Wraps = false };

    public LoadingScreenUI()
    {
        TakesHits = true;
        var name = new Label("Storvane", Theme.Title with { Size = 76, Align = TextAlign.Center, Halo = Theme.Night })
        {
            Wraps = false,
            MinSize = 40,
            Vertical = Align.Start,
            Margin = new Edges(Theme.Padding, 330, Theme.Padding, 0),
        };
        var news = new Column { Vertical = Align.End, Margin = new Edges(Theme.Padding, 0, Theme.Padding, 3 * Theme.Step) };
        news.Add(_dataSize, _progressBar, _version);
        Add(new NightPicture(), name, news);
    }

    /// <summary>From 0 to 1. The bar appears with the first call.</summary>
    public void SetProgress(float fraction)
    {
        _progressBar.Visible = true;
        _progressBar.Value = fraction;
    }

    public void SetDataSize(int downloadedKb, int totalKb)
    {
        _dataSize.Visible = true;
        _dataSize.Text = $"{Megabytes(downloadedKb)}MB / {Megabytes(totalKb)}MB";
    }

    public void SetVersion(string? text)
    {
        _version.Visible = !string.IsNullOrEmpty(text);
        _version.Text = text ?? "";
    }

    /// <summary>Showing the screen again hides the progress of the last download.</summary>
    public void SetVisible(bool visible)
    {
        if (visible && Visible)
            return;
        Visible = visible;
        FadeTime = LoadingUI.FadeAfterStart;
        if (visible)
            _progressBar.Visible = _dataSize.Visible = false;
    }

    protected override bool GoBack() => true;

    private static string Megabytes(int kilobytes) => Math.Round(kilobytes / 1024.0, 2).ToString(CultureInfo.CurrentCulture);

    /// <summary>A thin bar that moves smoothly to each new value.</summary>
    private sealed class ProgressBar : Control
    {
        private static readonly Surface Track = new(Theme.Mist.WithAlpha(0x50), Theme.Step), Filled = new(Theme.Amber, Theme.Step);
        private float _shown;

        public ProgressBar()
        {
            Height = Theme.Step;
            MaxWidth = 64 * Theme.Step;
            Horizontal = Align.Stretch;
        }

        public float Value { get; set; }

        protected override SKSize MeasureContent(SKSize room) => new(room.Width, 0);

        protected override void OnShown(bool shown) => _shown = 0;

        protected override void Tick(Input input, float seconds) => _shown += (Value - _shown) * Math.Min(1, seconds * 8);

        protected override void DrawContent(SKCanvas canvas)
        {
            Track.Draw(canvas, Box);
            Filled.Draw(canvas, Box with { Right = Box.Left + Math.Max(Box.Height, Box.Width * _shown) });
        }
    }
}
