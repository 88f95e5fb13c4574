/// <summary>
/// Where the events of a run couldn't begin, they are tried once more, on the next floor. There is no third time.
/// </summary>
sealed class SecondTry
{
    (string Run, int Floor)? _failed;
    string _triedAgain = "";

    /// <param name="hasBegun">Whether there is nothing to begin any more, unless the first try has failed.</param>
    public bool MayBegin(string run, int floor, bool hasBegun) =>
        _failed is { } failed && failed.Run == run ? failed.Floor != floor : !hasBegun;

    public void Begin(string run)
    {
        if (_failed?.Run == run)
            _triedAgain = run;
        _failed = null;
    }

    public void Fail(string run, int floor)
    {
        if (!WasFor(run))
            _failed = (run, floor);
    }

    /// <summary>Whether the events of this run have been tried that second time.</summary>
    public bool WasFor(string run) => _triedAgain == run;
}
