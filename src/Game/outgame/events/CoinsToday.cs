/// <summary>How many coins of each event the player has found today, and how many there are at most.</summary>
sealed class CoinsToday
{
    readonly List<GenericEventRuntime.MonsterDropProgress> _ofRun = [];
    readonly List<Found> _found = [];

    /// <summary>
    /// The events whose coins fall in this run. The list is the same at each call, since the gauge asks all the time.
    /// </summary>
    public IReadOnlyList<Found> Count()
    {
        _found.Clear();
        GenericEventRuntime.GetMonsterDropProgress(_ofRun);
        foreach (GenericEventRuntime.MonsterDropProgress one in _ofRun)
            if (one.resources.currencyItem is { } coin)
                _found.Add(new(one.eventId, coin, one.count, one.cap));
        if (
            ShellCollectEventService.Instance.CachedStatus is { IsRunning: true, DailyDropCap: > 0 } shells
            && DataManager.Instance.ItemDB.GetItemByID((int)ItemIDType.EventCoin) is { } shell
        )
            _found.Add(new("legacy:shell", shell, shells.DailyDropCount, shells.DailyDropCap));
        return _found;
    }

    /// <param name="Most">How many there are in a day.</param>
    public readonly record struct Found(string Event, Item Coin, int Count, int Most)
    {
        public int CountToMost => Math.Min(Count, Most);
    }
}
