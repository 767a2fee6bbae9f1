using System.Numerics;
using SkiaSharp;
using Storvane.Tests;
using Xunit;

namespace Storvane.Host.Tests.Controls;

/// <summary>One picture of every control in its states, to be looked at.</summary>
public sealed class ControlSheetTests
{
    [Theory]
    [InlineData("night")]
    [InlineData("dawn")]
    public void ShowsEveryControl(string scene)
    {
        const int width = 1920, height = 1080;
        var touched = new Button("Touched", ButtonLook.Main);
        var focused = new TextField { Text = "Lantern Hill, до рассвета" };
        var dropDown = new DropDown(["English", "Русский", "日本語"]) { Selected = 0 };
        var open = new DropDown(["Chapter 1: Rain", "Chapter 2: Embers", "Chapter 3: Petals"]) { Selected = 1 };
        var sections = new Control[]
        {
            Section("Buttons",
                Row(
                    new Button("Continue", ButtonLook.Main),
                    new Button("Not now", ButtonLook.Plain),
                    Button.WithIcon(Icons.Close, ButtonLook.Quiet)),
                Row(touched, new Button("Off", ButtonLook.Plain) { Enabled = false }),
                new Button("A long caption shrinks to fit its button", ButtonLook.Plain) { MaxWidth = 400 }),
            Section("Settings", dropDown, Row(new Toggle(), new Toggle { Value = true }, new Slider { Value = 0.6f, Grow = 1 })),
            Section("Typing", new TextField(), focused),
            Section("Text",
                new Label("The last tram smelled of <b>rain</b> and <color=#F4A64A>oranges</color>.", Theme.Body),
                new Label("Последний трамвай пах <i>дождём</i>.", Theme.Body),
                new Label("最終の路面電車は、雨とみかんの匂いがした。", Theme.Body),
                new Label("Small print, мелкий шрифт, 小さな文字", Theme.Small)),
            Section("Pictures",
                Row(Picture(ImageFit.Stretch), Picture(ImageFit.Contain), Picture(ImageFit.Cover), Turned(20, 0), Turned(0, 60))),
            Section("Lists", Lines(), open),
        };
        var screen = new Screen();
        var sides = new Row { Padding = new Edges(Theme.Padding), Gap = Theme.Padding };
        const int columns = 3;
        for (var i = 0; i < columns; i++)
        {
            var column = new Column { Gap = Theme.Padding / 2, Grow = 1 };
            column.Add(sections.AsSpan(i * sections.Length / columns, sections.Length / columns));
            sides.Add(column);
        }
        screen.Add(sides);

        using var surface = SKSurface.Create(new SKImageInfo(width, height));
        screen.Draw(surface.Canvas, width, height);
        screen.Update(new Input { Pointer = PixelOf(touched, height), WentDown = true }, 1);
        screen.Focus = focused;
        open.Release(tapped: true);
        screen.Update(new Input { Pointer = PixelOf(touched, height) }, 1);
        Action<SKCanvas, int, int> paintScene = scene == "dawn" ? Backdrop.Dawn : Backdrop.Night;
        paintScene(surface.Canvas, width, height);
        screen.Draw(surface.Canvas, width, height);
        Pictures.Save($"controls-{scene}", surface.Snapshot());
        Assert.Empty(screen.TextsWithoutRoom());
    }

    private static Control Section(string title, params ReadOnlySpan<Control> content)
    {
        var section = new Column { Background = Theme.Panel, Padding = new Edges(Theme.Padding, 3 * Theme.Step) };
        section.Add(new Label(title, Theme.Small));
        section.Add(content);
        return section;
    }

    private static Row Row(params ReadOnlySpan<Control> content)
    {
        var row = new Row();
        row.Add(content);
        return row;
    }

    private static Image Picture(ImageFit fit) => new() { Texture = Chequers, Fit = fit, Width = 100, Height = 100, Radius = 20 };

    private static Image Turned(float turn, float upright) => new()
    {
        Texture = Chequers,
        Width = 100,
        Height = 50,
        Vertical = Align.Center,
        Turn = turn,
        UprightTurn = upright,
        Tint = Theme.Cream,
    };

    private static ScrollList<Label> Lines()
    {
        var list = new ScrollList<Label>(40, () => new Label("", Theme.Body), (row, index) => row.Text = $"Row {index}") { Height = 130 };
        list.Load(1000);
        list.Position = 20;
        return list;
    }

    private static Vector2 PixelOf(Control control, int height) =>
        new Vector2(control.Box.MidX, Screen.UnitsHigh - control.Box.MidY) * height / Screen.UnitsHigh;

    private static readonly Texture Chequers = MakeChequers();

    private static Texture MakeChequers()
    {
        using var surface = SKSurface.Create(new SKImageInfo(80, 40));
        surface.Canvas.Clear(Theme.Ember);
        using var paint = new SKPaint { Color = Theme.Paper };
        for (var i = 0; i < 8; i++)
            surface.Canvas.DrawRect(SKRect.Create(i % 4 * 20, i / 4 * 20, 10, 10), paint);
        return new Texture(surface.Snapshot());
    }
}
