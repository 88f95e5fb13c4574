namespace Engine;

/// <summary>
/// One running game: its tree of objects, its clock and everything that must be reachable from everywhere.
/// Several can run side by side, one on each thread, and a restart throws the old one away with all that it knew.
/// </summary>
public sealed class Game : IDisposable
{
    [ThreadStatic]
    static Game? _running;

    readonly Dictionary<Type, object> _parts = [];
    readonly Stack<(Game?, SynchronizationContext?)> _before = [];
    readonly TaskQueue _tasks = new();
    bool _hasEnded;

    public Game(TimeProvider? wallClock = null, ILog? log = null)
    {
        LogTarget = log ?? new ConsoleLog();
        Clock = new Clock(wallClock);
        Application = new Application(Clock);
        Tree = new SceneTree(this);
        Scenes = new Scenes(this);
        Routines = new Routines(this);
        Tweens = new Tweens(this);
        Contacts = new Contacts(this);
        Screens = new Screens(this);
        Enter();
    }

    public ILog LogTarget { get; }
    public Clock Clock { get; }
    public SceneTree Tree { get; }
    public Scenes Scenes { get; }
    public Routines Routines { get; }
    public Tweens Tweens { get; }
    public Contacts Contacts { get; }
    public Animators Animators { get; } = new();
    public Screens Screens { get; }
    public Drawing Drawing { get; } = new();
    public Pool Pool { get; } = new();
    public Application Application { get; }

    /// <summary>Raised before anything else of a step: the moment to turn presses into actions.</summary>
    public event Action? StepBegins;

    /// <summary>Raised by each <see cref="Rest"/>, for what can't wait until somebody sees the game again.</summary>
    public event Action? Rests;

    /// <summary>
    /// The game that runs on this thread, if any. One that began here may have ended on another thread.
    /// </summary>
    public static Game? Running => _running is { _hasEnded: false } game ? game : null;

    public static Game Current => Running ?? throw new InvalidOperationException("No game is running on this thread.");

    /// <summary>The one T of the running game. A missing one is a mistake in how the game was put together.</summary>
    public static T Of<T>()
        where T : class =>
        Current._parts.TryGetValue(typeof(T), out object? part)
            ? (T)part
            : throw new InvalidOperationException($"The running game has no {typeof(T).Name}.");

    public static T? Find<T>()
        where T : class => Running is { } game && game._parts.TryGetValue(typeof(T), out object? part) ? (T)part : null;

    /// <summary>The one T of the running game, made when it is first asked for.</summary>
    public static T Own<T>()
        where T : class, new() => Own(static () => new T());

    /// <inheritdoc cref="Own{T}()"/>
    public static T Own<T>(Func<T> make)
        where T : class
    {
        if (Find<T>() is { } known)
            return known;
        T made = make();
        Current.Add(made);
        return made;
    }

    /// <summary>All parts of the running game that are a T, whatever else they are.</summary>
    public static IReadOnlyList<T> All<T>() => [.. Current._parts.Values.OfType<T>().Distinct()];

    public void Add<T>(T part)
        where T : class => _parts[typeof(T)] = part;

    public void Remove<T>(T part)
        where T : class
    {
        if (_parts.TryGetValue(typeof(T), out object? known) && known == part)
            _parts.Remove(typeof(T));
    }

    /// <summary>One step of 1/120 s. The order is a promise that all game code relies on.</summary>
    public void Step()
    {
        Enter();
        try
        {
            Clock.Advance();
            StepBegins?.Invoke();
            Clock.FireTimers();
            _tasks.Run();
            Screens.Step();
            Scenes.Step();
            if (Clock.Scale > 0)
                Contacts.Step();
            Tree.Update();
            Tweens.Step();
            Routines.Step();
            Animators.Step();
            Tree.LateUpdate();
            Routines.EndStep();
        }
        finally
        {
            Leave();
        }
    }

    /// <summary>
    /// Called instead of <see cref="Step"/> while nobody sees the game: its time stands still, but timers still ring
    /// and answers to its requests still arrive.
    /// </summary>
    public void Rest()
    {
        Enter();
        try
        {
            Clock.FireTimers();
            _tasks.Run();
            Rests?.Invoke();
        }
        finally
        {
            Leave();
        }
    }

    /// <summary>Tells waiting covers that a picture has been on the screen.</summary>
    public void PictureShown() => Clock.PicturesShown++;

    public void Dispose()
    {
        Enter();
        _tasks.Close();
        Tree.Destroy();
        Routines.StopAll();
        foreach (IDisposable part in _parts.Values.OfType<IDisposable>().ToArray())
            part.Dispose();
        Leave();
        // The constructor has entered the game on its thread, which may be another one than this.
        if (_running == this)
            Leave();
        _hasEnded = true;
    }

    /// <summary>Makes this the game of the calling thread, until the matching <see cref="Leave"/>.</summary>
    public void Enter()
    {
        _before.Push((_running, SynchronizationContext.Current));
        _running = this;
        SynchronizationContext.SetSynchronizationContext(_tasks);
    }

    public void Leave()
    {
        (_running, SynchronizationContext? context) = _before.Pop();
        SynchronizationContext.SetSynchronizationContext(context);
    }
}
