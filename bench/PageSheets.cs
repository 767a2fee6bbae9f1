using SkiaSharp;
using Storvane.App;
using Storvane.Host;
using Storvane.Player;
using Storvane.Player.Commands;
using Storvane.Samples.Story;

namespace Storvane.Bench;

/// <summary>
/// Draws every page of the sample story as it looks when its motion has ended, on one sheet for each chapter. Shows at a glance whether
/// somebody is missing, the light is wrong or something covers a face. Needs no screen.
/// </summary>
internal static class PageSheets
{
    private const int Columns = 10, Width = 360, Height = 640, Caption = 26, Gap = 6;
    private const double FrameTime = 1 / 15.0;

    /// <summary>Seconds to wait after the last motion, until dialogs have faded in and people have arrived.</summary>
    private const float Settling = 0.8f;

    /// <summary>
    /// Takes a language, if it isn't the first, and the beginnings of the chapters' names, or none for all of them. True when there
    /// were any.
    /// </summary>
    public static bool Run(string[] args)
    {
        var language = Math.Max(0, Array.FindIndex(Languages.All, known => args.FirstOrDefault() == known.Iso));
        var chapters = args.Where(name => name != Languages.All[language].Iso).ToArray();
        var shown = 0;
        var output = Directory.CreateDirectory(Path.Combine("artifacts", "pictures", "pages"));
        using var files = SampleStory.Open();

        var loop = new FrameLoop();
        using var player = new StoryPlayer(loop, new SoundMix());
        using var here = loop.MainThread.Enter();
        BuiltInTexts.SetLanguage(Languages.All[language].Title);
        LocalizedText.SetI18N(Languages.Texts(SampleStory.Scripts, language).ToDictionary(text => text.Key, string? (text) => text.Value));
        foreach (var chapter in files.Drama(language).episodes!.SelectMany(season => season.chapters!))
        {
            if (chapters.Length > 0 && !chapters.Any(chapter.id!.StartsWith))
                continue;
            var script = SampleStory.Load(files, chapter, player, () => loop.Update(FrameTime));
            player.Engine.SetChapter(script);
            player.Engine.Variables["player"] = "Ada";
            player.Engine.Variables["cat"] = "Ticket";

            var path = Path.Combine(output.FullName, chapter.id + ".png");
            var pages = script.states.SelectMany(PagesOf).ToArray();
            using var sheet = Draw(loop, player, pages);
            using var file = File.Create(path);
            using var pixels = sheet.PeekPixels();
            pixels.Encode(file, new SKPngEncoderOptions(SKPngEncoderFilterFlags.Sub, 1));
            Console.WriteLine($"{pages.Length,4} pages  {path}");
            shown++;
        }
        return shown > 0;
    }

    /// <summary>A page ends where the reader is asked for something.</summary>
    private static IEnumerable<Page> PagesOf(CommandState step)
    {
        var page = new List<Command>();
        for (var i = 0; i < step.commands.Length; i++)
        {
            page.Add(step.commands[i]!);
            if (step.commands[i] is not InputCommand || (step.commands[i] is Choice && i + 1 < step.commands.Length))
                continue;
            yield return new(page[0].id!, page.Max(End) - page[0].startTime, page[^1] is ChapterEnd);
            page.Clear();
        }
    }

    /// <summary>When a command's motion ends. Time limits must not run out while the page is looked at.</summary>
    private static float End(Command command) => command.startTime + (command is InputCommand ? 0 : Members.Seconds(command));

    private static SKImage Draw(FrameLoop loop, StoryPlayer player, Page[] pages)
    {
        var rows = (pages.Length + Columns - 1) / Columns;
        using var sheet = SKSurface.Create(new SKImageInfo(Columns * (Width + Gap), rows * (Height + Caption + Gap)));
        using var font = new SKFont(SKTypeface.Default, 18);
        using var ink = new SKPaint { Color = SKColors.White, IsAntialias = true };
        using var page = new RenderTarget(Width, Height);
        for (var i = 0; i < pages.Length; i++)
        {
            Play(loop, player, pages[i]);
            var canvas = page.BeginDrawing();
            canvas.Clear(Window.Background);
            player.Draw(canvas, Width, Height);
            var (x, y) = (i % Columns * (Width + Gap), i / Columns * (Height + Caption + Gap));
            sheet.Canvas.DrawImage(page.Image, x, y + Caption, new SKSamplingOptions());
            sheet.Canvas.DrawText(pages[i].Id, x + 4, y + 19, SKTextAlign.Left, font, ink);
        }
        return sheet.Snapshot();
    }

    private static void Play(FrameLoop loop, StoryPlayer player, Page page)
    {
        player.Ui.CloseModals();
        // The page before may still be leading on, and nothing else begins meanwhile.
        Prepare();
        player.Engine.Load(page.Id);
        Prepare();
        Wait(page.Seconds + Settling);
        player.Ui.CompleteTyping();
        if (page.EndsChapter)
            player.Ui.ShowChapterEnd(freeRestart: true, null, null, null);
        Wait(Settling);

        void Prepare()
        {
            while (player.Engine.IsPreparing)
            {
                loop.Update(0);
                Thread.Sleep(1);
            }
        }

        void Wait(float seconds)
        {
            for (var time = 0.0; time < seconds; time += FrameTime)
                loop.Update(FrameTime);
        }
    }

    /// <summary>Where a page begins and for how many seconds it moves.</summary>
    private sealed record Page(string Id, float Seconds, bool EndsChapter);
}
