using System.Runtime;
using Engine;

/// <summary>
/// Lets the runtime record which methods a start needs. At the next start another core compiles them in advance, and
/// the first picture comes a quarter sooner.
/// </summary>
sealed class KnownStart : IDisposable
{
    /// <summary>
    /// The record has another name until the first picture is shown. Should it ever be what makes a start fail, the
    /// next start does without it.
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
    /// Keeps the record of this start for the next one. That happens in the background, or the first picture would
    /// freeze meanwhile.
    /// </summary>
    public void End() => _noting = Task.Run(Keep);

    /// <summary>Waits until the record is written, since the folder may be deleted next.</summary>
    public void Dispose() => _noting.GetAwaiter().GetResult();

    void Keep()
    {
        ProfileOptimization.StartProfile(null);
        // With a single core the runtime records nothing.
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
