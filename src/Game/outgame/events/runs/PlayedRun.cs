/// <summary>The run that is played, from its first room until the server has heard of its end.</summary>
sealed class PlayedRun(string id)
{
    public string Id => id;

    /// <summary>
    /// The last try to begin its events, which may still wait for the server when the run is over. It says whether none
    /// is missing.
    /// </summary>
    public Task<bool> Beginning { get; set; } = Task.FromResult(false);

    /// <summary>Each room tries once more, so that a line that comes back late still brings coins.</summary>
    public bool LacksEvents => Beginning is { IsCompletedSuccessfully: true, Result: false };

    /// <summary>How it ended, by <see cref="EventRunEnd"/>; null while it is played.</summary>
    public string? Ending { get; private set; }

    /// <returns>How it has ended: the first call counts.</returns>
    public string End(string ending) => Ending ??= ending;
}
