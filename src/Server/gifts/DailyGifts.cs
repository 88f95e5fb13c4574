namespace Server;

/// <summary>Gifts for each day on which the player signs in. A season is a series of such gifts.</summary>
sealed class DailyGifts
{
    /// <summary>The player's progress in each season, by the season's name.</summary>
    public Dictionary<string, AttendanceBook> seasons = [];

    [Function("dailyGetStatus")]
    static DailyStatusResponse GetStatus(Account account, DailyStatusRequest asked) =>
        Find(account, asked.seasonId) is not { } season ? new() { seasonId = asked.seasonId } : Tell(account, season);

    [Function("dailyGetOverview")]
    static DailyOverviewResponse GetOverview(Account account) =>
        new()
        {
            ok = true,
            seasons =
            [
                .. from season in account.Content.All<AttendanceSeason>()
                where IsOffered(account, season)
                orderby season.priority descending
                let now = Tell(account, season)
                select new DailyStatusEntryFb
                {
                    seasonId = now.seasonId,
                    priority = season.priority,
                    currentDay = now.currentDay,
                    lastClaimDate = now.lastClaimDate,
                    claimedIndices = now.claimedIndices,
                    canClaimToday = now.canClaimToday,
                    seasonRewards = now.seasonRewards,
                    endDate = now.endDate,
                },
            ],
        };

    [Function("dailyClaimReward", Again = nameof(TellAgain))]
    static DailyClaimResponse Claim(Account account, DailyClaimRequest asked)
    {
        // A gift that was taken without a line may be reported when its season is over.
        if (Find(account, asked.seasonId, asked.takenOn) is not { } season)
            return Refuse(GiftRefusals.UnknownSeason);
        AttendanceBook book = BookOf(account, season);
        if (asked.day < book.taken)
            return Refuse(GiftRefusals.AlreadyTaken);
        if (asked.day != book.taken)
            return Refuse(GiftRefusals.NotToday);
        if (!PastDays.TryHave(account, season.Name, ref book.lastDay, account.Day, asked.takenOn))
            return Refuse(GiftRefusals.AlreadyTaken);
        MailGrantedRewardDto given = Rewards.Give(account, season.days[book.taken]);
        book.taken++;
        return new()
        {
            ok = true,
            seasonId = season.Name,
            day = asked.day,
            rewards = [new() { itemId = given.itemId, count = given.count }],
            statusAfterClaim = After(account, season),
        };

        DailyClaimResponse Refuse(string reason) =>
            new()
            {
                error = reason,
                seasonId = asked.seasonId,
                day = asked.day,
            };
    }

    /// <summary>
    /// Fills the current state of the season into a repeated answer, since the next day may have begun.
    /// </summary>
    static DailyClaimResponse TellAgain(Account account, DailyClaimResponse first)
    {
        if (Find(account, first.seasonId) is { } season)
            first.statusAfterClaim = After(account, season);
        return first;
    }

    /// <summary>
    /// The player's progress in a season. A completed series begins again on the day after its last gift.
    /// </summary>
    static AttendanceBook BookOf(Account account, AttendanceSeason season)
    {
        Dictionary<string, AttendanceBook> books = account.Get<DailyGifts>().seasons;
        if (!books.TryGetValue(season.Name, out AttendanceBook? book))
        {
            book = new();
            books.Add(season.Name, book);
        }
        account.Get<PastDays>().Recall(season.Name, ref book.lastDay, account.Day);
        // The completed board stays visible until the end of the day.
        if (season.newcomerDays == 0 && book.taken >= season.days.Count && book.lastDay != account.Day)
            book.taken = 0;
        return book;
    }

    /// <param name="takenOn">The day on which the player has taken a gift; empty for now.</param>
    static bool IsOffered(Account account, AttendanceSeason season, string takenOn = "")
    {
        if (season.newcomerDays == 0)
            return true;
        long end = EndForNewcomer(account, season);
        bool wasInTime = takenOn.Length > 0 && string.CompareOrdinal(takenOn, GameDays.KeyAt(end - 1)) <= 0;
        if (account.NowMs >= end && !wasInTime)
            return false;
        AttendanceBook book = BookOf(account, season);
        return book.taken < season.days.Count || book.lastDay == account.Day;
    }

    static long EndForNewcomer(Account account, AttendanceSeason season) =>
        account.MadeAtMs + season.newcomerDays * GameDays.DayMs;

    /// <summary>
    /// The day on which the player can take the last gift without missing a day. Seasons for new players have a fixed
    /// end instead.
    /// </summary>
    static string LastDayOf(Account account, AttendanceSeason season, AttendanceBook book)
    {
        int left = season.days.Count - book.taken - (book.lastDay == account.Day ? 0 : 1);
        long end =
            season.newcomerDays > 0 ? EndForNewcomer(account, season) - 1 : account.NowMs + left * GameDays.DayMs;
        return GameDays.KeyAt(end);
    }

    static AttendanceSeason? Find(Account account, string id, string takenOn = "") =>
        account
            .Content.All<AttendanceSeason>()
            .FirstOrDefault(season => season.Name == id && IsOffered(account, season, takenOn));

    static DailyStatusAfterClaimFb After(Account account, AttendanceSeason season)
    {
        DailyStatusResponse now = Tell(account, season);
        return new()
        {
            currentDay = now.currentDay,
            claimedIndices = now.claimedIndices,
            lastClaimDate = now.lastClaimDate,
            canClaimToday = now.canClaimToday,
        };
    }

    static DailyStatusResponse Tell(Account account, AttendanceSeason season)
    {
        AttendanceBook book = BookOf(account, season);
        return new()
        {
            ok = true,
            seasonId = season.Name,
            currentDay = book.taken,
            lastClaimDate = book.lastDay,
            claimedIndices = [.. Enumerable.Range(0, book.taken)],
            canClaimToday = book.lastDay != account.Day,
            endDate = LastDayOf(account, season, book),
            seasonRewards =
            [
                .. season.days.Select(static gift => new DailySeasonRewardDayFb
                {
                    rewards = [new() { type = Rewards.NameOf(gift.item), amount = gift.count }],
                }),
            ],
        };
    }
}

/// <summary>A player's progress in a season.</summary>
sealed class AttendanceBook
{
    /// <summary>How many gifts were taken in this round.</summary>
    public int taken;

    /// <summary>The day on which the player took the last gift.</summary>
    public string lastDay = "";
}
