namespace Server;

/// <summary>Counts what the player has received for watching advertisements today.</summary>
sealed class AdvertisementCounts
{
    public string day = "";
    public int revives;

    /// <summary>How often special modes were entered, by the kind of key that they normally cost.</summary>
    public Dictionary<string, int> entries = [];

    public static AdvertisementCounts Of(Account account) => Of(account, account.Day);

    /// <summary>How many entries the player has had today.</summary>
    /// <param name="key">The kind of key that the entry normally costs.</param>
    public static int EntriesOf(Account account, string key) => Of(account).entries.GetValueOrDefault(key);

    /// <summary>How many he has had on the day for which the next one counts.</summary>
    public static int EntriesBeforeNext(Account account, string key) =>
        Of(account, DayOfNext(account, key)).entries.GetValueOrDefault(key);

    /// <returns>The day for which the entry counts.</returns>
    public static string CountEntry(Account account, string key)
    {
        string day = DayOfNext(account, key);
        Add(account, day, key, 1);
        return day;
    }

    /// <summary>Gives back an entry of today.</summary>
    public static void GiveBack(Account account, string key) => Add(account, account.Day, key, -1);

    /// <summary>
    /// An entry from just before midnight may arrive after it, and doesn't say so. It would use up that of the new day,
    /// so the old day's comes first for a minute, if the player has had none.
    /// </summary>
    static string DayOfNext(Account account, string key)
    {
        string before = account.DayOfSending;
        return Of(account, before).entries.GetValueOrDefault(key) == 0 ? before : account.Day;
    }

    static void Add(Account account, string day, string key, int by)
    {
        Dictionary<string, int> entries = Of(account, day).entries;
        entries[key] = entries.GetValueOrDefault(key) + by;
    }

    static AdvertisementCounts Of(Account account, string day)
    {
        AdvertisementCounts counts = account.Get<AdvertisementCounts>();
        if (counts.day == day)
            return counts;
        counts.revives = account.Get<PastDays>().Turn("revives", counts.day, day, counts.revives);
        counts.entries = account.Turn(nameof(AdvertisementCounts), counts.day, day, counts.entries);
        counts.day = day;
        return counts;
    }
}
