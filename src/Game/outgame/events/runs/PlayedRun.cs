/// <summary>
/// The run that is played, from its first room until the server has heard of its end. Where its events couldn't begin,
/// they are tried once more, on the next floor. There is no third time.
/// </summary>
sealed class PlayedRun(string id)
{
    int _tries;

    /// <summary>The floor on which the first try has failed.</summary>
    int? _failedOn;

    public string Id => id;

    /// <summary>The last try, which may still wait for the server when the run is over.</summary>
    public Task Beginning { get; set; } = Task.CompletedTask;

    /// <summary>How it ended, by <see cref="EventRunEnd"/>; null while it is played.</summary>
    public string? Ending { get; private set; }

    public bool IsSecondTry => _tries == 2;

    public bool MayTry(int floor) => _tries == 0 || (_failedOn is { } failed && failed != floor);

    public void Try()
    {
        _tries++;
        _failedOn = null;
    }

    public void Fail(int floor)
    {
        if (!IsSecondTry)
            _failedOn = floor;
    }

    /// <returns>How it has ended: the first call counts.</returns>
    public string End(string ending) => Ending ??= ending;
}
