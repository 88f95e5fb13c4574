namespace Engine;

/// <summary>
/// What the system does to the whole program. On a desktop: minimising, restoring, window focus and closing. A sleep of
/// the machine pauses it as well.
/// </summary>
public sealed class Application(Clock clock)
{
    public event Action? Paused,
        Resumed,
        FocusLost,
        FocusGained;

    /// <summary>Closing waits for the work of all who listen: a save on its way to the disk, for instance.</summary>
    public event Func<Task>? Quitting;

    /// <summary>The program's version, such as "1.0.0". Every build has one.</summary>
    public static string Version { get; } = typeof(Application).Assembly.GetName().Version!.ToString(3);

    /// <summary>Whether the player is one of the game's developers, who may use its developer tools.</summary>
    public bool IsDeveloper { get; set; }

    public bool IsPaused { get; private set; }
    public bool HasFocus { get; private set; } = true;
    public bool IsQuitting { get; private set; }

    /// <summary>The most pictures that are drawn each second. A slower monitor shows fewer.</summary>
    public int PicturesPerSecond { get; set; } = 60;

    /// <summary>
    /// The scene with which a fresh game begins in this process when this one ends; null when none was asked for. There
    /// is none for a player who has closed the window.
    /// </summary>
    public string? RestartScene
    {
        get => IsLeft ? null : field;
        private set;
    }

    public void Restart(string scene) => RestartScene = scene;

    /// <summary>The player has closed the window, or has somewhere else to go: the program ends.</summary>
    public bool IsLeft { get; private set; }

    public void Leave() => IsLeft = true;

    public void SetPaused(bool paused)
    {
        if (IsPaused == paused)
            return;
        IsPaused = paused;
        (paused ? Paused : Resumed).Tell("application");
    }

    public void SetFocus(bool focus)
    {
        if (HasFocus == focus)
            return;
        HasFocus = focus;
        (focus ? FocusGained : FocusLost).Tell("application");
    }

    /// <summary>
    /// Ends when everybody who listens to <see cref="Quitting"/> has finished. If one listener fails, the others still
    /// finish their work.
    /// </summary>
    public async Task Quit()
    {
        IsQuitting = true;
        // The player has gone, and his hero must not fall while a slow server is still told of him.
        clock.Pause(this);
        // Asked anew each time, since listeners come and go while others work.
        var begun = new HashSet<Delegate>();
        while (Quitting?.GetInvocationList().FirstOrDefault(begun.Add) is Func<Task> work)
            try
            {
                await work();
            }
            // Work for an account that was left meanwhile is cancelled.
            catch (OperationCanceledException) { }
            catch (Exception problem)
            {
                Log.Error("[application] work before quitting failed", problem);
            }
    }
}
