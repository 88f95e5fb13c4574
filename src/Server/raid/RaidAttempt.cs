namespace Server;

/// <summary>A fight that was paid for with a key. It has exactly one result.</summary>
sealed class RaidAttempt
{
    public string id = "";
    public string eventId = "",
        contentId = "",
        configId = "";
    public BorderBlockadeDifficulty difficulty = BorderBlockadeDifficulty.Easy;
    public List<PlayerType> party = [];

    /// <summary>In milliseconds since 1970.</summary>
    public long begunAt;
    public HostTime begunOn = new();
    public bool isSettled;

    public void Begin(RaidSeason season, BorderBlockadeDifficulty chosen, List<PlayerType> heroes, Account account)
    {
        eventId = season.EventId;
        contentId = season.ContentId;
        configId = season.Config.configId;
        difficulty = chosen;
        party = heroes;
        begunAt = account.NowMs;
        begunOn = account.HostNow;
    }
}
