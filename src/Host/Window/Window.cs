using System.Diagnostics;
using SDL;
using SkiaSharp;
using static SDL.SDL3;

namespace Storvane.Host;

/// <summary>The program's window: reads the input, steps the frame loop and shows what is drawn, 30 times a second at the most.</summary>
public sealed unsafe class Window : IDisposable
{
    /// <summary>The colour where nothing is drawn.</summary>
    public static readonly SKColor Background = new(0x10, 0x14, 0x1C);

    /// <summary>Once in so many frames, what hasn't been drawn since the last time is removed from the graphics card's memory.</summary>
    private const int FramesBetweenPurges = 90;

    private const int SmallestSide = 240;

    /// <summary>
    /// Room to leave above a window, in the desktop's units: its size doesn't include the title bar. As much is left below it, because
    /// the system centres a window without its frame.
    /// </summary>
    private const int TitleBar = 36;

    private const SDL_WindowFlags CoversScreen = SDL_WindowFlags.SDL_WINDOW_MAXIMIZED | SDL_WindowFlags.SDL_WINDOW_FULLSCREEN;

    private static readonly TimeSpan FrameTime = TimeSpan.FromSeconds(1 / 30.0);

    private readonly FrameLoop _loop;
    private readonly SDL_Window* _window;
    private readonly SDL_GLContextState* _openGl;
    private readonly GRContext _context;
    private readonly WindowInput _input;
    private readonly IDisposable? _uploads;
    private SKSurface? _surface;
    private int _frames;
    private long _purged = Stopwatch.GetTimestamp();
    private bool _drawingFails;

    /// <summary>Opens a window; a clear <see cref="HostException"/> says what is missing when that fails.</summary>
    public Window(FrameLoop loop, string title, int width, int height)
    {
        _loop = loop;
        PictureMemory.KeepLargeApart();
        SDL_SetHint(SDL_HINT_IME_IMPLEMENTED_UI, "composition"u8); // text fields draw what is being composed themselves
        SDL_SetHint(SDL_HINT_VIDEO_ALLOW_SCREENSAVER, "1"u8);
        if (!SDL_Init(SDL_InitFlags.SDL_INIT_VIDEO))
            throw new HostException($"No screen to open a window on: {SDL_GetError()}");
        try
        {
            SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_CONTEXT_MAJOR_VERSION, 3);
            SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_CONTEXT_MINOR_VERSION, 3);
            SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_CORE);
            SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_STENCIL_SIZE, 8);
            DesktopSize = (Math.Max(width, SmallestSide), Math.Max(height, SmallestSide));
            (width, height) = FitScreen(DesktopSize.Width, DesktopSize.Height);
            _window = SDL_CreateWindow(title, width, height,
                SDL_WindowFlags.SDL_WINDOW_OPENGL | SDL_WindowFlags.SDL_WINDOW_RESIZABLE | SDL_WindowFlags.SDL_WINDOW_HIGH_PIXEL_DENSITY);
            if (_window is null)
                throw new HostException($"The window can't be opened: {SDL_GetError()}");
            SDL_SetWindowMinimumSize(_window, SmallestSide, SmallestSide);
            _input = new WindowInput(_window, loop.Input);
            _openGl = SDL_GL_CreateContext(_window);
            if (_openGl is null)
                throw new HostException($"OpenGL 3.3 is missing: {SDL_GetError()}");
            SDL_GL_SetSwapInterval(0);

            // The EGL functions exist on X11, too, but the context isn't made with them: the drawing library mustn't find them.
            using var gl = GRGlInterface.CreateOpenGl(
                name => name.StartsWith("egl", StringComparison.Ordinal) ? 0 : SDL_GL_GetProcAddress(name));
            _context = (gl is null ? null : GRContext.CreateGl(gl)) ?? throw new HostException("The graphics card can't be drawn on.");
            _context.SetResourceCacheLimit(256L << 20);
            Graphics.Context = _context;
            Graphics.MaxTextureSize = _context.MaxTextureSize;
            Resize();
            PrepareLayers(_surface!.Canvas);
            _uploads = loop.OnUpdate(UpdateOrder.Story, _ => PictureUploads.Continue());
        }
        catch
        {
            Dispose();
            throw;
        }
    }

    /// <summary>Size in pixels.</summary>
    public int Width { get; private set; }
    public int Height { get; private set; }

    /// <summary>
    /// The size to open it with next time: as it was opened, or as the reader has made it since, but neither maximised nor full-screen. In
    /// the desktop's units, like that in the constructor. Sharp screens have several pixels to a unit.
    /// </summary>
    public (int Width, int Height) DesktopSize { get; private set; }

    /// <summary>Whether the screen stays on, and the machine unlocked, although nobody touches anything.</summary>
    public bool KeepsScreenOn
    {
        set => _ = value ? SDL_DisableScreenSaver() : SDL_EnableScreenSaver();
    }

    /// <summary>The reader or the program wants it closed.</summary>
    public bool IsClosing { get; private set; }

    /// <summary>Draws frames until the window closes. The draw call gets a cleared canvas of the window's size.</summary>
    public void Run(Action<SKCanvas> draw)
    {
        var clock = Stopwatch.StartNew();
        var last = clock.Elapsed;
        while (!IsClosing)
        {
            var now = clock.Elapsed;
            RunFrame((now - last).TotalSeconds, draw);
            last = now;
            if (FrameTime - (clock.Elapsed - now) is { Ticks: > 0 } left)
                _loop.MainThread.Wait(left);
        }
        _loop.SetPaused(true);
    }

    /// <summary>Runs and shows a single frame.</summary>
    public void RunFrame(double seconds, Action<SKCanvas> draw)
    {
        using var here = _loop.MainThread.Enter();
        ReadEvents();
        if (_loop.IsPaused)
        {
            // Minimised: the story rests, but downloads and saves still arrive.
            _loop.MainThread.Continue();
            return;
        }
        _loop.Update(seconds);
        _input.FollowTextEntry();

        if (_surface is null || _context.IsAbandoned)
            throw new HostException("The window lost its graphics card.");
        var canvas = _surface.Canvas;
        canvas.ResetMatrix();
        canvas.Clear(Background);
        Draw(canvas, draw);
        _context.Flush();
        _context.Submit(false);
        SDL_GL_SwapWindow(_window);
        if (++_frames % FramesBetweenPurges == 0)
        {
            Texture.FreeUnseen();
            _context.PurgeUnusedResources((long)Stopwatch.GetElapsedTime(_purged).TotalMilliseconds);
            _purged = Stopwatch.GetTimestamp();
        }
        _loop.EndFrame();
    }

    /// <summary>Ends <see cref="Run"/> after this frame.</summary>
    public void Close() => IsClosing = true;

    /// <summary>Takes it off the screen while the program finishes its work.</summary>
    public void Hide() => SDL_HideWindow(_window);

    /// <summary>What the window shows now.</summary>
    public SKImage Capture()
    {
        _context.Flush();
        using var picture = _surface!.Snapshot();
        return picture.ToRasterImage(true);
    }

    public void Dispose()
    {
        _uploads?.Dispose();
        Graphics.Context = null;
        _surface?.Dispose();
        _surface = null;
        _context?.Dispose();
        if (_openGl is not null)
            SDL_GL_DestroyContext(_openGl);
        if (_window is not null)
            SDL_DestroyWindow(_window);
        SDL_QuitSubSystem(SDL_InitFlags.SDL_INIT_VIDEO);
    }

    /// <summary>After an error the rest of the frame is missing, but the program goes on: the next page may be fine.</summary>
    private void Draw(SKCanvas canvas, Action<SKCanvas> draw)
    {
        var layers = canvas.Save();
        try
        {
            draw(canvas);
            _drawingFails = false;
        }
        catch (Exception error)
        {
            // A lasting failure is logged once, not thirty times a second.
            if (!_drawingFails)
                Log.Error("Drawing the window failed", error);
            _drawingFails = true;
        }
        canvas.RestoreToCount(layers);
    }

    /// <summary>The size to ask SDL for. A window larger than the screen is made smaller, in the same shape.</summary>
    private static (int Width, int Height) FitScreen(int width, int height)
    {
        var display = SDL_GetPrimaryDisplay();
        var scale = ScaleOf(display);
        SDL_Rect room;
        if (SDL_GetDisplayUsableBounds(display, &room))
            scale = Math.Min(scale, Math.Min((float)room.w / width, (room.h - 2 * TitleBar * scale) / height));
        return ((int)MathF.Round(width * scale), (int)MathF.Round(height * scale));
    }

    /// <summary>How much of SDL's sizes makes one of the desktop's units: on Windows and X11 SDL counts pixels.</summary>
    private static float ScaleOf(SDL_DisplayID display) => SDL_GetDisplayContentScale(display) is > 0 and var scale ? scale : 1;

    /// <summary>
    /// Draws an empty layer that starts as a copy of what lies below. The first one takes longer than a frame, which would show in a scene.
    /// </summary>
    private static void PrepareLayers(SKCanvas canvas)
    {
        canvas.SaveLayer(new SKCanvasSaveLayerRec { Flags = SKCanvasSaveLayerRecFlags.InitializeWithPrevious });
        canvas.Restore();
        canvas.Flush();
    }

    private void Resize()
    {
        int width, height;
        SDL_GetWindowSizeInPixels(_window, &width, &height);
        if (_surface is not null && width == Width && height == Height)
            return;
        (Width, Height) = (Math.Max(1, width), Math.Max(1, height));
        _surface?.Dispose();
        const uint rgba8 = 0x8058;
        using var screen = new GRBackendRenderTarget(Width, Height, 0, 8, new GRGlFramebufferInfo(0, rgba8));
        _surface = SKSurface.Create(_context, screen, GRSurfaceOrigin.BottomLeft, SKColorType.Rgba8888)
            ?? throw new HostException($"The graphics card can't show a window of {Width}×{Height}.");
    }

    private void ReadEvents()
    {
        _input.BeginFrame();
        SDL_Event e;
        while (SDL_PollEvent(&e))
            Read(e);
    }

    private void Read(in SDL_Event e)
    {
        switch ((SDL_EventType)e.type)
        {
            case SDL_EventType.SDL_EVENT_QUIT:
            case SDL_EventType.SDL_EVENT_WINDOW_CLOSE_REQUESTED:
                IsClosing = true;
                break;
            case SDL_EventType.SDL_EVENT_WINDOW_MINIMIZED:
                _loop.SetPaused(true);
                break;
            case SDL_EventType.SDL_EVENT_WINDOW_RESTORED:
                _loop.SetPaused(false);
                break;
            case SDL_EventType.SDL_EVENT_WINDOW_RESIZED when (SDL_GetWindowFlags(_window) & CoversScreen) == 0:
                // Wherever the window lies now, it opens with the main display's scale.
                var scale = ScaleOf(SDL_GetPrimaryDisplay());
                DesktopSize = ((int)MathF.Round(e.window.data1 / scale), (int)MathF.Round(e.window.data2 / scale));
                break;
            case SDL_EventType.SDL_EVENT_WINDOW_PIXEL_SIZE_CHANGED:
                Resize();
                break;
            default:
                _input.Read(e, Height);
                break;
        }
    }
}
