/// <summary>
/// Saves a game again and again, and writes out how many of its changes are on the disk by then: the trial that kills
/// the game knows from it what must be found there.
/// </summary>
sealed class EndlessSave(SaveLoadDataManager save)
{
    int _changes = save.Local.runCount;
    Task<bool> _written = save.SaveToDisk();

    /// <summary>Begins the next save, once the last one is on the disk.</summary>
    public void Step()
    {
        if (!_written.IsCompleted)
            return;
        if (_written.Result)
            Console.WriteLine(_changes);
        _changes = save.Local.runCount;
        _written = save.SaveToDisk();
    }
}
