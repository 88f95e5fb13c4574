namespace Server;

/// <summary>
/// One entry into a special mode. Its price and rewards follow from what is stored here, whatever the device reports.
/// </summary>
sealed class EventEntry
{
    public string id = "";
    public GameModeType mode;
    public int level = 1,
        multiplier = 1;

    /// <summary>The boost of the mode on the day of the entry, which multiplies the rewards.</summary>
    public int boost = 1;
    public string boostId = "";

    /// <summary>The kind of key that was paid; empty for a free mode.</summary>
    public string key = "";
    public int keys;
    public bool isForAdvertisement;

    /// <summary>The day whose advertisement reduced the price; empty if none did.</summary>
    public string reservedDay = "";
    public EntryState state;

    /// <summary>How many floors were rewarded.</summary>
    public int floors;

    /// <summary>The number of keys to give back. An entry that was paid with an advertisement is worth one.</summary>
    public int Refund => isForAdvertisement ? 1 : keys;

    /// <summary>Ends the entry without a reward. The caller gives back what was paid.</summary>
    /// <param name="isAdvertisementFree">Whether today's advertisement can be used again.</param>
    /// <returns>False if there is nothing to give back.</returns>
    public bool TryClose(Account account, out bool isAdvertisementFree)
    {
        isAdvertisementFree = false;
        if (state != EntryState.Open || key.Length == 0)
            return false;
        state = EntryState.Refunded;
        isAdvertisementFree = reservedDay == account.Day;
        if (isAdvertisementFree)
            AdvertisementCounts.GiveBack(account, key);
        return true;
    }
}

enum EntryState
{
    Open,
    Won,
    Refunded,

    /// <summary>The game gave the entry up before it was paid. The request that pays for it may still arrive.</summary>
    NeverPaid,
}
