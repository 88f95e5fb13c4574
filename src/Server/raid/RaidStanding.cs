namespace Server;

/// <summary>
/// An account's state in the raid: its progress in the current season, today's coins, and the fights that it has paid
/// for.
/// </summary>
sealed class RaidStanding
{
    const int Remembered = 40;
    const string DailyBonus = "raid day";

    /// <summary>
    /// The season that the next fields belong to. <see cref="ChangeTo"/> sets each of them back for the next one.
    /// </summary>
    public string eventId = "";
    public int highestCleared;
    public bool hasFought,
        hasParticipationBonus;

    /// <summary>The day to which the number of coins belongs.</summary>
    public string day = "";
    public int coins;

    /// <summary>The last day on which the daily bonus was taken.</summary>
    public string bonusDay = "";

    public List<RaidAttempt> attempts = [];

    public bool CanTakeParticipationBonus => hasFought && !hasParticipationBonus;

    /// <summary>
    /// The account's state, after it has moved on to this season and the current day. If an earlier season has ended,
    /// that also sends the letter with its rewards.
    /// </summary>
    public static RaidStanding Of(Account account, RaidSeason? season)
    {
        RaidStanding own = account.Get<RaidStanding>();
        PastDays past = account.Get<PastDays>();
        if (season is not null && own.eventId != season.EventId)
            own.ChangeTo(season, account, past);
        own.CoinsOn(account, account.Day);
        past.Recall(DailyBonus, ref own.bonusDay, account.Day);
        return own;
    }

    /// <summary>How many coins fights have earned on that day. From now on, the number belongs to it.</summary>
    public ref int CoinsOn(Account account, string asked)
    {
        if (day != asked)
        {
            coins = account.Get<PastDays>().Turn("raid coins", day, asked, coins);
            day = asked;
        }
        return ref coins;
    }

    /// <summary>Notes that the bonus of that day was taken. False if the player has had it.</summary>
    public bool TryTakeBonus(Account account, string day) =>
        PastDays.TryHave(account, DailyBonus, ref bonusDay, account.Day, takenOn: day);

    public int HighestOpen(RaidSeason season) =>
        RaidRules.HighestOpen(highestCleared, season.Config.difficulties.Count);

    public RaidAttempt? Find(string id) => attempts.Find(attempt => attempt.id == id);

    /// <summary>Stores a new fight. If there are too many, settled ones are removed first.</summary>
    public RaidAttempt Open(RaidAttempt attempt)
    {
        attempts.Add(attempt);
        if (attempts.Count > Remembered)
            attempts.Remove(attempts.Find(static old => old.isSettled) ?? attempts[0]);
        return attempt;
    }

    void ChangeTo(RaidSeason season, Account account, PastDays past)
    {
        string before = eventId;
        highestCleared = past.Turn("raid cleared", before, season.EventId, highestCleared);
        hasFought = past.Turn("raid fought", before, season.EventId, hasFought ? 1 : 0) > 0;
        hasParticipationBonus = past.Turn("raid bonus", before, season.EventId, hasParticipationBonus ? 1 : 0) > 0;
        eventId = season.EventId;
        RaidSettlement.Reopen(account, season);
        if (before.Length > 0)
            RaidSettlement.Close(account, before);
    }
}
