namespace Server;

/// <summary>What was had for advertisements today.</summary>
sealed class AdvertisementCounts
{
    public string day = "";
    public int revives;

    /// <summary>Into special modes, by the key that they cost otherwise.</summary>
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
}
