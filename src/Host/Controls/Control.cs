using System.Numerics;
using SkiaSharp;

namespace Storvane.Host;

/// <summary>
/// A piece of the interface. Each frame it is measured, placed and drawn anew, so nothing has to be marked as changed.
/// Lengths are in units of the screen, y goes down.
/// </summary>
public abstract class Control
{
    private static readonly SKPaint FadePaint = new();
    private float _presence;
    private bool _wasShown;

    /// <summary>Seconds since it was last shown or hidden.</summary>
    private float _unchangedFor = float.PositiveInfinity;

    public Control? Parent { get; internal set; }

    /// <summary>Seconds after a change in which a press is still meant for what was there before. No fade may take longer.</summary>
    public float TimeToSee { get; set; } = 0.4f;

    /// <summary>Whether it shows and takes room and hits. It may still be seen for a moment while it fades.</summary>
    public bool Visible { get; set; } = true;

    /// <summary>Seconds that it takes to fade in or out.</summary>
    public float FadeTime { get; set; }

    /// <summary>How far it slides while it fades in or out.</summary>
    public Vector2 FadeSlide { get; set; }

    public float Opacity { get; set; } = 1;

    /// <summary>A fixed size; without one the control is as large as its content, or fills its room.</summary>
    public float? Width { get; set; }
    public float? Height { get; set; }
    public float MinWidth { get; set; }
    public float MinHeight { get; set; }
    public float MaxWidth { get; set; } = float.PositiveInfinity;
    public Edges Margin { get; set; }
    public Align Horizontal { get; set; }
    public Align Vertical { get; set; }

    /// <summary>Its share of the room that a row or column has left over.</summary>
    public float Grow { get; set; }

    /// <summary>Moves, turns and scales the control about its middle without touching the layout around it.</summary>
    public Vector2 Offset { get; set; }
    public float Turn { get; set; }

    /// <summary>Degrees about the upright axis, like a card that is turned over.</summary>
    public float UprightTurn { get; set; }
    public Vector2 Scale { get; set; } = Vector2.One;

    /// <summary>Whether a tap on it stays with it; otherwise the tap goes to what lies below.</summary>
    public bool TakesHits { get; set; }

    /// <summary>Called when it has been removed after <see cref="Leave"/>, to free what it showed.</summary>
    public Action? Left { get; set; }

    /// <summary>Where it was placed last, before it is moved, turned or scaled.</summary>
    public SKRect Box { get; private set; }

    /// <summary>The screen it stands on, once it was added to one.</summary>
    public Screen? Screen => this as Screen ?? Parent?.Screen;

    /// <summary>Whether it is on a screen, and visible with all its parents.</summary>
    public bool IsShown => Visible && (Parent is null ? this is Screen : Parent.IsShown);

    /// <summary>Whether its parent removes it once it has faded out.</summary>
    internal bool Leaves { get; set; }

    /// <summary>Called when it is added to a parent: from then on it counts as not seen yet.</summary>
    internal void Appear() => (_wasShown, _unchangedFor) = (false, float.PositiveInfinity);

    /// <summary>It has shown long enough to be pressed.</summary>
    internal bool HasBeenSeen => IsShown && _wasShown && _unchangedFor >= TimeToSee;

    /// <summary>It has been hidden long enough for the reader to see what lies under it. Until then it still takes their presses.</summary>
    internal bool IsGone => !TakesRoom && !_wasShown && _unchangedFor >= TimeToSee;

    internal bool TakesRoom => Visible || Presence > 0;

    /// <summary>How far it has faded in: from 0, not at all, to 1.</summary>
    private float Presence => FadeTime > 0 ? _presence : Visible ? 1 : 0;

    /// <summary>The size that it asked for when it was last measured, margin included.</summary>
    internal SKSize Desired { get; private set; }

    internal SKSize Measure(SKSize room)
    {
        room = Margin.Shrink(room);
        var width = Width ?? Math.Min(room.Width, MaxWidth);
        var content = MeasureContent(new SKSize(width, Height ?? room.Height));
        Desired = new SKSize(
            (Width ?? Math.Min(Math.Max(content.Width, MinWidth), width)) + Margin.Across,
            (Height ?? Math.Max(content.Height, MinHeight)) + Margin.Down);
        return Desired;
    }

    internal void Place(SKRect room)
    {
        var inner = Margin.Shrink(room);
        var (left, right) = Fit(Horizontal, inner.Left, inner.Right, Desired.Width - Margin.Across, Width is not null, MaxWidth);
        var (top, bottom) = Fit(Vertical, inner.Top, inner.Bottom, Desired.Height - Margin.Down, Height is not null);
        Box = new SKRect(left, top, right, bottom);
        PlaceContent(Box);
    }

    internal void Draw(SKCanvas canvas)
    {
        var opacity = Opacity * Presence;
        if (opacity <= 0)
            return;
        var layered = opacity < 1;
        if (layered)
        {
            FadePaint.Color = SKColors.White.WithAlpha((byte)(opacity * 255));
            canvas.SaveLayer(FadePaint);
        }
        else
        {
            canvas.Save();
        }
        if (Presence < 1)
            canvas.Translate(FadeSlide.X * (1 - Motion.Soft(Presence)), FadeSlide.Y * (1 - Motion.Soft(Presence)));
        if (IsMoved)
            canvas.Concat(Movement.ToSkia());
        DrawContent(canvas);
        canvas.Restore();
    }

    /// <summary>Hides it, and removes it from its parent once it has faded out.</summary>
    public void Leave()
    {
        Visible = false;
        Leaves = true;
    }

    internal void TakeOff()
    {
        (Parent as Container)?.Remove(this);
        Left?.Invoke();
    }

    internal void Advance(Input input, float seconds)
    {
        var wasGone = IsGone;
        var target = Visible ? 1 : 0;
        _presence = FadeTime > 0 ? Motion.Toward(_presence, target, seconds / FadeTime) : target;
        var shown = IsShown;
        var changed = shown != _wasShown;
        _unchangedFor = changed ? 0 : _unchangedFor + seconds;
        _wasShown = shown;
        if (changed)
            OnShown(shown);
        if (!wasGone || !IsGone)
            Tick(input, seconds);
    }

    /// <summary>The control that takes a tap at a point given in the parent's coordinates.</summary>
    internal Control? Hit(Vector2 point)
    {
        // What has only just been hidden still covers what lies below: the second click of a double one was meant for it, too.
        if (IsGone)
            return null;
        if (IsMoved)
        {
            if (!Matrix3x2.Invert(Movement, out var back))
                return null;
            point = Vector2.Transform(point, back);
        }
        return HitContent(point) ?? (TakesHits && Contains(point) ? this : null);
    }

    internal virtual bool Contains(Vector2 point) => Box.Contains(point.X, point.Y);

    /// <summary>A point of the screen in the coordinates that this control is placed in.</summary>
    internal Vector2 FromScreen(Vector2 point)
    {
        if (Parent is not null)
            point = Parent.FromScreen(point);
        return IsMoved && Matrix3x2.Invert(Movement, out var back) ? Vector2.Transform(point, back) : point;
    }

    /// <summary>The way back from <see cref="FromScreen"/>.</summary>
    internal Vector2 ToScreen(Vector2 point)
    {
        if (IsMoved)
            point = Vector2.Transform(point, Movement);
        return Parent?.ToScreen(point) ?? point;
    }

    protected abstract SKSize MeasureContent(SKSize room);

    protected virtual void PlaceContent(SKRect box) { }

    protected abstract void DrawContent(SKCanvas canvas);

    /// <summary>Called when the control or one of its parents is shown or hidden.</summary>
    protected virtual void OnShown(bool shown) { }

    /// <summary>Runs each frame while it can be seen.</summary>
    protected virtual void Tick(Input input, float seconds) { }

    protected internal virtual Control? HitContent(Vector2 point) => null;

    /// <summary>The pointer went down on this control.</summary>
    protected internal virtual void Press(Vector2 point) { }

    /// <summary>The pointer was pressed here and is still held. Called every frame.</summary>
    protected internal virtual void Drag(Vector2 point) { }

    /// <summary>The pointer went up; a tap when it is still on the control and nothing else took over.</summary>
    protected internal virtual void Release(bool tapped) { }

    /// <summary>Takes typed text and editing keys while it has the focus.</summary>
    protected internal virtual void Edit(Input input) { }

    /// <summary>The reader asked to go back; true when this control has done something about it.</summary>
    protected internal virtual bool GoBack() => false;

    /// <summary>Whether dragging moves something of its own, so that a list around it must not scroll.</summary>
    protected internal virtual bool KeepsDrag => false;

    private bool IsMoved => Offset != Vector2.Zero || Turn != 0 || UprightTurn != 0 || Scale != Vector2.One;

    private Matrix3x2 Movement
    {
        get
        {
            var middle = new Vector2(Box.MidX, Box.MidY);
            var upright = MathF.Cos(float.DegreesToRadians(UprightTurn));
            return Matrix3x2.CreateScale(Scale.X * upright, Scale.Y, middle)
                * Matrix3x2.CreateRotation(-float.DegreesToRadians(Turn), middle)
                * Matrix3x2.CreateTranslation(Offset);
        }
    }

    private static (float From, float To) Fit(
        Align align, float from, float to, float desired, bool isFixed, float most = float.PositiveInfinity)
    {
        var length = align == Align.Stretch && !isFixed ? Math.Min(to - from, most) : desired;
        var start = align switch
        {
            Align.Start => from,
            Align.End => to - length,
            _ => from + (to - from - length) / 2,
        };
        return (start, start + length);
    }
}
