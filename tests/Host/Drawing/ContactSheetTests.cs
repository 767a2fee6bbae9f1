using System.Numerics;
using SkiaSharp;
using Storvane.Tests;
using Xunit;

namespace Storvane.Host.Tests.Drawing;

/// <summary>Everything that can be drawn, side by side in one picture to look at.</summary>
public sealed class ContactSheetTests : IDisposable
{
    private const int Columns = 5, Rows = 3, Cell = 160;

    private readonly WorldObject _sheet = new("sheet");
    private readonly Texture _leaf = Leaf();
    private int _cells;

    [Fact]
    public void DrawingSheet()
    {
        var waves = new EffectLook("Test/Waves", """
            uniform shader _MainTex;
            uniform float _k;
            uniform float4 _Color;
            half4 main(float2 uv) { return _MainTex.eval(uv + float2(sin(uv.y * 30) * _k, 0)) * half4(_Color); }
            """);

        Show("sprite", _ => new Sprite(_leaf, new Material()));
        var orange = new Material { Color = new SKColorF(1, 0.6f, 0.3f) };
        Show("tinted", _ => new Sprite(_leaf, orange) { Color = new SKColorF(1, 1, 1, 0.6f) });
        Show("grey", _ => new Sprite(_leaf, With("SATURATION", "_Saturation", 0)));
        Show("turned", place => { place.Turn = 30; return new Sprite(_leaf, new Material()); });
        Show("mirrored", place =>
        {
            place.Scale *= new Vector2(-1, 1);
            place.Position += new Vector3(100, 0, 0);
            return new Sprite(_leaf, new Material());
        });

        Show("pixels", _ => new Sprite(Checks(TextureFilter.Pixels), new Material()) { Width = 64, Height = 64 });
        Show("smooth", _ => new Sprite(Checks(TextureFilter.Smooth), new Material()) { Width = 64, Height = 64 });
        var tiles = Checks(TextureFilter.Pixels).With(t => t.Wrap = TextureWrap.Repeat);
        Show("repeated", _ => new MeshDrawable(Quad(4), new Material { MainTexture = tiles }));
        Show("vertex colours", _ => new MeshDrawable(Quad(1).With(mesh =>
        {
            mesh.Colors = [SKColors.Red, SKColors.Lime, SKColors.Blue, SKColors.White];
            mesh.Apply();
        }), new Material()));
        Show("effect", _ => new Sprite(_leaf, new Material { Look = waves }.With(m => m.SetFloat("_k", 0.06f))));

        Show("covers", _ => Blended(BlendFactors.SourceAlpha, BlendFactors.OneMinusSourceAlpha));
        Show("adds", _ => Blended(BlendFactors.SourceAlpha, BlendFactors.One));
        Show("multiplies", _ => Blended(BlendFactors.DestinationColor, BlendFactors.OneMinusSourceAlpha));
        Show("screens", _ => Blended(BlendFactors.One, BlendFactors.OneMinusSourceColor));
        Show("captured", _ => new Sprite(Captured(), new Material()) { Width = 64, Height = 64 });

        using var target = new RenderTarget(Columns * Cell, Rows * Cell);
        var middle = new Vector2(Columns, Rows) * Cell / 2;
        new Renderer().Draw(_sheet, middle, middle.Y, target, Theme.Slate);
        Pictures.Save("drawing", target);

        Assert.Equal(new SKColor(0x5E, 0x7F, 0x73), At(0));
        Assert.True(At(2) is var grey && grey.Red == grey.Green && grey.Green == grey.Blue);
        Assert.Equal(At(0), At(9));
        Assert.True(At(11).Green > At(10).Green, "Added light is lighter than what only covers.");
        Assert.True(At(12).Green < At(10).Green, "Multiplied colours are darker.");

        SKColor At(int cell) => target.ReadPixel(cell % Columns * Cell + 80, (Rows - 1 - cell / Columns) * Cell + 90);
    }

    public void Dispose() => _leaf.Dispose();

    private void Show(string name, Func<WorldObject, Drawable> draw)
    {
        var corner = new Vector3(_cells % Columns * Cell, (Rows - 1 - _cells / Columns) * Cell, 0);
        var shown = new WorldObject(name, _sheet) { Position = corner + new Vector3(30, 40, 0), Scale = new Vector2(100 / 64f) };
        shown.Drawable = draw(shown);
        _ = new WorldObject(name + " label", _sheet)
        {
            Position = corner + new Vector3(12, 30, 0),
            Drawable = new TextDrawable(new TextBlock(name, new TextStyle(15))) { Anchor = Vector2.UnitY },
        };
        _cells++;
    }

    private Sprite Blended(int source, int destination) =>
        new(_leaf, new Material().With(m => BlendFactors.Set(m, source, destination, BlendFactors.Add)));

    private static Material With(string keyword, string property, float value)
    {
        var material = new Material();
        material.Enable(keyword);
        material.SetFloat(property, value);
        return material;
    }

    private RenderTarget Captured()
    {
        var target = new RenderTarget(64, 64);
        new Renderer().Draw(new WorldObject { Drawable = new Sprite(_leaf, new Material()), Turn = 45 }, new Vector2(0, 45), 45, target);
        return target;
    }

    private static Mesh Quad(float repeats)
    {
        var mesh = new Mesh
        {
            Positions = [new(0, 0), new(64, 0), new(0, 64), new(64, 64)],
            TexCoords = [new(0, 0), new(repeats, 0), new(0, repeats), new(repeats, repeats)],
            Indices = [0, 2, 1, 2, 3, 1]
        };
        mesh.Apply();
        return mesh;
    }

    private static Texture Checks(TextureFilter filter) =>
        Texture.FromPixels(2, 2, [244, 166, 74, 20, 33, 58, 20, 33, 58, 246, 235, 221]).With(t => t.Filter = filter);

    private static Texture Leaf()
    {
        using var surface = SKSurface.Create(new SKImageInfo(64, 64));
        using var paint = new SKPaint { IsAntialias = true, Color = new SKColor(0x5E, 0x7F, 0x73) };
        surface.Canvas.DrawOval(32, 32, 28, 18, paint);
        paint.Color = new SKColor(0xF4, 0xA6, 0x4A);
        surface.Canvas.DrawCircle(46, 22, 8, paint);
        return new Texture(surface.Snapshot());
    }
}
