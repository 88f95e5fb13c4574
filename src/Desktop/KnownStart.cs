using System.Runtime;
using Engine;

/// <summary>
/// The runtime notes which code a start needs. At the next one another core makes that ready before it is asked for,
/// and the first picture comes a quarter sooner.
/// </summary>
sealed class KnownStart : IDisposable
{
    /// <summary>
    /// The note lies under another name until there is a picture: should it ever be what keeps a start from its end,
    /// the next one goes without.
    /// </summary>
    const string Note = "start.known",
        Tried = "start.tried";

    readonly string _note,
        _tried;
    Task _noting = Task.CompletedTask;

    KnownStart(string folder) => (_note, _tried) = (Path.Combine(folder, Note), Path.Combine(folder, Tried));

    /// <returns>Null where nothing can be written.</returns>
    public static KnownStart? Begin(string folder)
    {
        if (folder is "")
            return null;
        var start = new KnownStart(folder);
        try
        {
            File.Delete(start._tried);
            if (File.Exists(start._note))
                File.Move(start._note, start._tried);
        }
        catch (Exception problem) when (problem is IOException or UnauthorizedAccessException)
        {
            return null;
        }
        ProfileOptimization.SetProfileRoot(folder);
        ProfileOptimization.StartProfile(Tried);
        return start;
    }

    /// <summary>
    /// All that was needed until now is noted for the next start. Beside the game, or its first picture would stand
    /// still meanwhile.
    /// </summary>
    public void End() => _noting = Task.Run(Keep);

    /// <summary>The folder may be thrown away next.</summary>
    public void Dispose() => _noting.GetAwaiter().GetResult();

    void Keep()
    {
        ProfileOptimization.StartProfile(null);
        // With a single core the runtime notes nothing.
        if (!File.Exists(_tried))
            return;
        try
        {
            File.Move(_tried, _note, overwrite: true);
        }
        catch (Exception problem) when (problem is IOException or UnauthorizedAccessException)
        {
            Log.Warning($"[window] the next start is as slow as a first one: {problem.Message}");
        }
    }
}
