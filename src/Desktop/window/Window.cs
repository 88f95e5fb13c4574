using System.Runtime.InteropServices;
using Engine;
using SDL;
using static SDL.SDL3;

/// <summary>
/// The window and its OpenGL. Without a display it draws where nobody sees it, and pictures can still be saved.
/// </summary>
sealed unsafe class Window : IDisposable
{
    const ulong SliceNanoseconds = 2_000_000;
    const string NoDisplay = "offscreen";

    readonly SDL_Window* _window;

    /// <summary>Null on a system that has no such picture.</summary>
    readonly SDL_Cursor* _hand = SDL_CreateSystemCursor(SDL_SystemCursor.SDL_SYSTEM_CURSOR_POINTER);

    // When the system asks the program to end, the window closes as usual, or what isn't saved yet would be lost.
    readonly PosixSignalRegistration[] _endings =
    [
        .. new[] { PosixSignal.SIGTERM, PosixSignal.SIGINT, PosixSignal.SIGHUP }.Select(signal =>
            PosixSignalRegistration.Create(signal, Close)
        ),
    ];
    ulong _next;
    bool _showsHand;

    Window(SDL_Window* window) => _window = window;

    public SDL_Window* Handle => _window;

    /// <summary>Seconds of the clock that also stamps the events.</summary>
    public static double Now => SDL_GetTicksNS() / 1e9;

    public (int Width, int Height) Size
    {
        get
        {
            int width,
                height;
            SDL_GetWindowSizeInPixels(_window, &width, &height);
            return (width, height);
        }
    }

    /// <summary>Pixels for each unit in which the system counts places.</summary>
    public float Density => SDL_GetWindowPixelDensity(_window);

    public bool IsHidden
    {
        get
        {
            SDL_WindowFlags hiding = SDL_WindowFlags.SDL_WINDOW_MINIMIZED;
            if (!OperatingSystem.IsMacOS())
                hiding |= SDL_WindowFlags.SDL_WINDOW_OCCLUDED;
            return (SDL_GetWindowFlags(_window) & hiding) != 0;
        }
    }

    /// <summary>Whether the mouse is a hand, as over everything that answers a click.</summary>
    public bool ShowsHand
    {
        set
        {
            if (value == _showsHand)
                return;
            _showsHand = value;
            SDL_SetCursor(value && _hand != null ? _hand : SDL_GetDefaultCursor());
        }
    }

    public string Title
    {
        set => SDL_SetWindowTitle(_window, value);
    }

    /// <summary>Finds the display. Problems are reported when the window opens.</summary>
    public static void Begin()
    {
        // Tells the system which icon and menu entry the window belongs to.
        SDL_SetAppMetadata(GameName.Value, null, GameName.Id);
        XErrors.Survive();
        // Without a login there is no message bus. SDL would look for one by forking this whole process.
        if (OperatingSystem.IsLinux() && Environment.GetEnvironmentVariable("XDG_RUNTIME_DIR") is null or "")
            SDL_setenv_unsafe("DBUS_SESSION_BUS_ADDRESS"u8, "disabled:"u8, 0);
        SDL_SetHint(SDL_HINT_ORIENTATIONS, "Portrait"u8);
        SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0"u8);
        SDL_SetHint(SDL_HINT_MOUSE_TOUCH_EVENTS, "0"u8);
        if (!SDL_Init(SDL_InitFlags.SDL_INIT_VIDEO) && !StartWithAnyDriver())
        {
            SDL_SetHintWithPriority(SDL_HINT_VIDEO_DRIVER, NoDisplay, SDL_HintPriority.SDL_HINT_OVERRIDE);
            SDL_Init(SDL_InitFlags.SDL_INIT_VIDEO);
        }
    }

    /// <summary>Throws <see cref="NoWindowException"/> when this machine can't show the game.</summary>
    /// <param name="fits">Smaller where the screen has no room for it.</param>
    public static Window Open(int width, int height, bool fits)
    {
        if (SDL_GetCurrentVideoDriver() == NoDisplay)
            Log.Warning("[window] no display was found: drawing without one");
        SDL_Window* window = TryOpen(width, height, out string? problem);
        if (window == null)
        {
            // Where the card is missing or too old, the driver can often draw by itself.
            Log.Warning($"[window] no OpenGL 3.3 from the graphics card ({problem}): drawing without it");
            SDL_QuitSubSystem(SDL_InitFlags.SDL_INIT_VIDEO);
            SDL_setenv_unsafe("LIBGL_ALWAYS_SOFTWARE"u8, "1"u8, 1);
            if (SDL_InitSubSystem(SDL_InitFlags.SDL_INIT_VIDEO))
                window = TryOpen(width, height, out _);
        }
        if (window == null)
            throw new NoWindowException(problem);
        if (fits)
            Fit(window, width, height);
        SDL_GL_SetSwapInterval(1);
        try
        {
            Gl.Load();
        }
        catch (InvalidOperationException missing)
        {
            throw new NoWindowException(missing.Message);
        }
        return new Window(window);
    }

    /// <summary>From now on game pads are heard, also those that are plugged in later.</summary>
    public static void FindGamepads()
    {
        if (!SDL_InitSubSystem(SDL_InitFlags.SDL_INIT_GAMEPAD))
            Log.Warning($"[window] no game pad is heard: {SDL_GetError()}");
    }

    /// <param name="file">A PNG.</param>
    public void ShowIcon(string file)
    {
        SDL_Surface* icon = SDL_LoadPNG(file);
        if (icon == null)
            Log.Warning($"[window] no icon: {SDL_GetError()}");
        else
        {
            // This may fail, since not every system has a place for an icon.
            SDL_SetWindowIcon(_window, icon);
        }
        SDL_DestroySurface(icon);
    }

    /// <summary>
    /// Keeps a notch or a round corner free: distances from the sides of the window, in units of the canvas.
    /// </summary>
    public Edges SafeArea(CanvasFit fit)
    {
        SDL_Rect safe;
        if (!SDL_GetWindowSafeArea(_window, &safe))
            return new(0, 0, 0, 0);
        float density = Density;
        (int width, int height) = Size;
        return new(
            Units(safe.x * density),
            Units(safe.y * density),
            Units(width - (safe.x + safe.w) * density),
            Units(height - (safe.y + safe.h) * density)
        );

        float Units(float pixels) => Math.Max(0, pixels) / fit.PixelsPerUnit;
    }

    /// <summary>
    /// Shows what was drawn, then waits until the next picture is due. Also right where the system doesn't wait by
    /// itself.
    /// </summary>
    public void Show(int mostPerSecond)
    {
        // On X11 an event gets its time when it is fetched, so it is fetched often.
        SDL_PumpEvents();
        SDL_GL_SwapWindow(_window);
        ulong length = 1_000_000_000 / (ulong)Math.Max(30, Math.Min(Rate(), mostPerSecond)),
            now = SDL_GetTicksNS();
        // A little early, or this would fight with a monitor that sets the pace.
        while (now + length / 10 < _next)
        {
            SDL_DelayPrecise(Math.Min(SliceNanoseconds, _next - now));
            SDL_PumpEvents();
            now = SDL_GetTicksNS();
        }
        _next = Math.Max(_next + length, now + length / 2);
    }

    public void Dispose()
    {
        foreach (PosixSignalRegistration ending in _endings)
            ending.Dispose();
        SDL_DestroyCursor(_hand);
        SDL_DestroyWindow(_window);
        // Not all of SDL: its sound may hang, as Speaker knows.
        SDL_QuitSubSystem(SDL_InitFlags.SDL_INIT_VIDEO | SDL_InitFlags.SDL_INIT_GAMEPAD);
    }

    /// <summary>A video driver that the environment asks for may not work on this machine, so try the others.</summary>
    static bool StartWithAnyDriver() =>
        SDL_GetHint(SDL_HINT_VIDEO_DRIVER) is { Length: > 0 }
        && SDL_SetHintWithPriority(SDL_HINT_VIDEO_DRIVER, ""u8, SDL_HintPriority.SDL_HINT_OVERRIDE)
        && SDL_Init(SDL_InitFlags.SDL_INIT_VIDEO);

    /// <summary>
    /// Shrinks and centres the window so that it fits, with its title, into what bars and docks leave free.
    /// </summary>
    static void Fit(SDL_Window* window, int width, int height)
    {
        SDL_Rect free;
        if (!SDL_GetDisplayUsableBounds(SDL_GetDisplayForWindow(window), &free))
            return;
        int top = 0,
            left = 0,
            bottom = 0,
            right = 0;
        SDL_SyncWindow(window);
        SDL_GetWindowBordersSize(window, &top, &left, &bottom, &right);
        float part = Math.Min(
            1,
            Math.Min((free.w - left - right) / (float)width, (free.h - top - bottom) / (float)height)
        );
        (width, height) = ((int)(width * part), (int)(height * part));
        SDL_SetWindowSize(window, width, height);
        SDL_SetWindowPosition(
            window,
            free.x + left + (free.w - left - right - width) / 2,
            free.y + top + (free.h - top - bottom - height) / 2
        );
        SDL_SyncWindow(window);
    }

    static void Close(PosixSignalContext signal)
    {
        signal.Cancel = true;
        SDL_Event quit = default;
        quit.type = (uint)SDL_EventType.SDL_EVENT_QUIT;
        SDL_PushEvent(&quit);
    }

    float Rate()
    {
        SDL_DisplayMode* mode = SDL_GetCurrentDisplayMode(SDL_GetDisplayForWindow(_window));
        return mode == null || mode->refresh_rate <= 0 ? 60 : mode->refresh_rate;
    }

    static SDL_Window* TryOpen(int width, int height, out string? problem)
    {
        SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_CONTEXT_MAJOR_VERSION, 3);
        SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_CONTEXT_MINOR_VERSION, 3);
        SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_CONTEXT_PROFILE_MASK, 1);
        // Sprites are drawn in order, so no depth is kept. It would take as much memory as the window itself.
        SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_DEPTH_SIZE, 0);
        SDL_Window* window = SDL_CreateWindow(
            GameName.Value,
            width,
            height,
            SDL_WindowFlags.SDL_WINDOW_OPENGL
                | SDL_WindowFlags.SDL_WINDOW_RESIZABLE
                | SDL_WindowFlags.SDL_WINDOW_HIGH_PIXEL_DENSITY
        );
        problem = null;
        if (window != null && SDL_GL_CreateContext(window) != null)
            return window;
        problem = SDL_GetError();
        if (window != null)
            SDL_DestroyWindow(window);
        return null;
    }
}

/// <summary>Thrown on a machine that can't draw the game.</summary>
sealed class NoWindowException(string? problem)
    : CannotStartException(
        $"The game can't draw on this machine: it needs OpenGL 3.3. Newer graphics drivers may help. ({problem})"
    );
