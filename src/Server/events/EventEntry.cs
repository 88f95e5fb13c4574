namespace Server;

/// <summary>
/// One way into a special mode. What it cost and what it can pay follows from this alone, whatever a device says.
/// </summary>
sealed class EventEntry
{
    public string id = "";
    public GameModeType mode;
    public int level = 1,
        multiplier = 1;

    /// <summary>The mode pays so many times more, since it was entered on a good day.</summary>
    public int boost = 1;
    public string boostId = "";

    /// <summary>Empty when it costs nothing.</summary>
    public string key = "";
    public int keys;
    public bool isForAdvertisement;

    /// <summary>The day whose advertisement made it cheaper, until it is won or given back.</summary>
    public string reservedDay = "";
    public EntryState state;

    /// <summary>Floors that were paid.</summary>
    public int floors;

    /// <summary>What is given back. Who has watched an advertisement has paid too.</summary>
    public int Refund => isForAdvertisement ? 1 : keys;

    /// <summary>Ends it without a reward. Whoever calls it gives back what was paid.</summary>
    /// <param name="isAdvertisementFree">Whether today's advertisement can be watched once more.</param>
    /// <returns>False when there is nothing to give back.</returns>
    public bool TryClose(Account account, out bool isAdvertisementFree)
    {
        isAdvertisementFree = false;
        if (state != EntryState.Open || key.Length == 0)
            return false;
        state = EntryState.Refunded;
        isAdvertisementFree = reservedDay == account.Day;
        if (isAdvertisementFree)
            AdvertisementCounts.CountEntry(account, key, by: -1);
        return true;
    }
}

enum EntryState
{
    Open,
    Won,
    Refunded,

    /// <summary>The entry was given up before it could be paid. Its payment may still be on the way.</summary>
    NeverPaid,
}
