/*
 * Lays screens out in a grid on one large sheet. Add draws a screen at its own size, copies it
 * into the next cell and collects the texts that don't fit; Save writes the sheet and then fails
 * if there were such texts. The count given to the constructor must cover the calls of Add, as a
 * screen below the last row lands outside the sheet.
 */
using SkiaSharp;
using Storvane.Host;
using Xunit;

namespace Storvane.Tests;

/// <summary>Draws screens side by side, each over a scene, to be looked at. All their texts must have room.</summary>
internal sealed class ScreenSheet : IDisposable
{
    private const int Space = 20;

    private readonly (int Width, int Height) _size;
    private readonly int _columns;
    private readonly SKSurface _screen;
    private readonly SKSurface _sheet;
    private readonly List<string> _withoutRoom = [];
    private int _count;

    public ScreenSheet(int count, int width, int height)
    {
        _size = (width, height);
        _columns = width > height ? 4 : 6;
        // Rounds up: 5 wide screens in 4 columns need 2 rows.
        var rows = (count + _columns - 1) / _columns;
        _screen = SKSurface.Create(new SKImageInfo(width, height));
        _sheet = SKSurface.Create(new SKImageInfo(_columns * (width + Space), rows * (height + Space)));
        _sheet.Canvas.Clear(SKColors.White);
    }

    public void Look(Screen screen) => screen.Draw(_screen.Canvas, _size.Width, _size.Height);

    /// <summary>Adds a screen as it is once everything on it has come to rest.</summary>
    public void Add(Screen screen)
    {
        for (var second = 0; second < 3; second++)
        {
            Look(screen);
            screen.Update(new Input(), 1);
        }
        Action<SKCanvas, int, int> scene = _count % 3 == 1 ? Backdrop.Dawn : Backdrop.Night;
        scene(_screen.Canvas, _size.Width, _size.Height);
        Look(screen);
        // With 4 columns, screen 5 goes to column 1 of row 1, all counted from zero.
        var (x, y) = (_count % _columns * (_size.Width + Space), _count / _columns * (_size.Height + Space));
        _sheet.Canvas.DrawSurface(_screen, x + Space / 2, y + Space / 2);
        _withoutRoom.AddRange(screen.TextsWithoutRoom().Select(text => $"{_count}: {text}"));
        _count++;
    }

    public void Save(string name)
    {
        using var picture = _sheet.Snapshot();
        Pictures.Save(name, picture);
        // Checked after saving, so that the picture is there to look at when this fails.
        Assert.Empty(_withoutRoom);
    }

    public void Dispose()
    {
        _screen.Dispose();
        _sheet.Dispose();
    }
}
