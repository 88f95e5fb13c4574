namespace Engine;

/// <summary>
/// What the system does to the whole program. On a desktop: minimising, restoring, window focus and closing.
/// </summary>
public sealed class Application
{
    public event Action? Paused,
        Resumed,
        FocusLost,
        FocusGained;

    /// <summary>Closing waits for the work of all who listen: a save on its way to the disk, for instance.</summary>
    public event Func<Task>? Quitting;

    /// <summary>Of the whole program, as "1.0.0". Each build has one.</summary>
    public static string Version { get; } = typeof(Application).Assembly.GetName().Version!.ToString(3);

    /// <summary>Somebody who builds the game plays it, and may look behind the scenes.</summary>
    public bool IsDeveloper { get; set; }

    public bool IsPaused { get; private set; }
    public bool HasFocus { get; private set; } = true;
    public bool IsQuitting { get; private set; }

    /// <summary>At most so many are shown; a slower monitor shows fewer.</summary>
    public int PicturesPerSecond { get; set; } = 60;

    /// <summary>
    /// Set by whoever wants a fresh game in the same process: the scene that it begins with. None comes back to a
    /// player who has closed the window.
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
    /// Ends when all work that had to come first is done. One that fails keeps none of the others from finishing.
    /// </summary>
    public async Task Quit()
    {
        IsQuitting = true;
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
