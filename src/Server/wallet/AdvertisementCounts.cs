namespace Server;

/// <summary>Counts what the player has received for watching advertisements today.</summary>
sealed class AdvertisementCounts
{
    public string day = "";
    public int revives;

    /// <summary>How often special modes were entered, by the kind of key that they normally cost.</summary>
    public Dictionary<string, int> entries = [];

    public static AdvertisementCounts Of(Account account)
    {
        AdvertisementCounts counts = account.Get<AdvertisementCounts>();
        if (counts.day == account.Day)
            return counts;
        counts.revives = account.Get<PastDays>().Turn("revives", counts.day, account.Day, counts.revives);
        counts.entries = account.Turn(nameof(AdvertisementCounts), counts.day, account.Day, counts.entries);
        counts.day = account.Day;
        return counts;
    }

    /// <param name="key">The kind of key that the entry normally costs.</param>
    public static int EntriesOf(Account account, string key) => Of(account).entries.GetValueOrDefault(key);

    /// <param name="by">-1 for an entry that is given back.</param>
    public static void CountEntry(Account account, string key, int by = 1) =>
        Of(account).entries[key] = EntriesOf(account, key) + by;
}
