namespace Server;

/// <summary>
/// How an account has fared at the border: in this season, today, and in each fight that it has paid for.
/// </summary>
sealed class RaidStanding
{
    const int Remembered = 40;
    const string DailyBonus = "raid day";

    /// <summary>The season that the next fields speak of.</summary>
    public string eventId = "";
    public int highestCleared;
    public bool hasFought,
        hasParticipationBonus;

    /// <summary>The day on which fights have brought these coins.</summary>
    public string day = "";
    public int coins;

    /// <summary>The day on which the daily bonus was taken last.</summary>
    public string bonusDay = "";

    public List<RaidAttempt> attempts = [];

    public bool CanTakeParticipationBonus => hasFought && !hasParticipationBonus;

    public static RaidStanding Of(Account account, RaidSeason? season)
    {
        RaidStanding own = account.Get<RaidStanding>();
        PastDays past = account.Get<PastDays>();
        if (season is not null && own.eventId != season.EventId)
        {
            string before = own.eventId;
            own.highestCleared = past.Turn("raid cleared", before, season.EventId, own.highestCleared);
            own.hasFought = past.Turn("raid fought", before, season.EventId, own.hasFought ? 1 : 0) > 0;
            own.hasParticipationBonus =
                past.Turn("raid bonus", before, season.EventId, own.hasParticipationBonus ? 1 : 0) > 0;
            own.eventId = season.EventId;
            RaidSettlement.Reopen(account, season);
            if (before.Length > 0)
                RaidSettlement.Close(account, before);
        }
        if (own.day != account.Day)
        {
            own.coins = past.Turn("raid coins", own.day, account.Day, own.coins);
            own.day = account.Day;
        }
        past.Recall(DailyBonus, ref own.bonusDay, account.Day);
        return own;
    }

    /// <summary>Notes that the player has had today's bonus.</summary>
    public void TakeBonus(Account account) => account.Get<PastDays>().Have(DailyBonus, ref bonusDay, account.Day);

    public int HighestOpen(RaidSeason season) =>
        RaidRules.HighestOpen(highestCleared, season.Config.difficulties.Count);

    public RaidAttempt? Find(string id) => attempts.Find(attempt => attempt.id == id);

    /// <summary>Keeps a new attempt. Older ones that can still bring something are forgotten last.</summary>
    public RaidAttempt Open(RaidAttempt attempt)
    {
        attempts.Add(attempt);
        if (attempts.Count > Remembered)
            attempts.Remove(attempts.Find(static old => old.isSettled) ?? attempts[0]);
        return attempt;
    }
}

/// <summary>One key, one fight, one result.</summary>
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
    public bool isSettled;

    public void Begin(RaidSeason season, BorderBlockadeDifficulty chosen, List<PlayerType> heroes, long nowMs)
    {
        eventId = season.EventId;
        contentId = season.ContentId;
        configId = season.Config.configId;
        difficulty = chosen;
        party = heroes;
        begunAt = nowMs;
    }
}
