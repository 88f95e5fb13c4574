namespace Server;

/// <summary>Counts what the player had for advertisements today.</summary>
sealed class AdvertisementCounts
{
    public string day = "";
    public int revives;

    /// <summary>How often a special mode was entered, by the key that it costs otherwise.</summary>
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

    /// <param name="key">What such an entry costs otherwise.</param>
    public static int EntriesOf(Account account, string key) => Of(account).entries.GetValueOrDefault(key);

    /// <param name="by">Below zero for an entry that the player gets back.</param>
    public static void CountEntry(Account account, string key, int by = 1) =>
        Of(account).entries[key] = Math.Max(0, EntriesOf(account, key) + by);
}
