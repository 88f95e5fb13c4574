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
        if (counts.day != account.Day) (counts.day, counts.revives, counts.entries) = (account.Day, 0, []);
        return counts;
    }
}
