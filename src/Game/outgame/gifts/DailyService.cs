using Engine;
using OutGame.Backend;

/// <summary>
/// Asks the server for the daily gifts, and remembers what it has said. Screens add to that what the player has taken
/// since, by <see cref="TakenGifts"/>.
/// <para/>
/// The board takes a gift by a <see cref="GiftClaim"/>, which leaves the same claim in the queue, as a
/// <see cref="DailyGiftMessage"/>. <see cref="GiftSettlement"/> takes over the answer, whichever of them gets it.
/// </summary>
public static partial class DailyService
{
    const int PlaceholderDays = 7;

    static Answers Known => Game.Own<Answers>();

    /// <summary>The id by which the server knows a season. An empty one and "default" mean the usual season.</summary>
    public static string ResolveSeasonIdForApi(string? seasonId) =>
        seasonId?.Trim() is { Length: > 0 } season && !season.Equals("default", StringComparison.OrdinalIgnoreCase)
            ? season
            : DailyAttendanceSeasonIds.Normal;

    /// <summary>Null without an answer.</summary>
    public static async Task<DailyGiftStatus?> GetDailyGiftStatusAsync(string? seasonId, bool forceRefresh)
    {
        string season = ResolveSeasonIdForApi(seasonId);
        return (
            await Known.Status.GetAsync(season, () => AskStatus(season), forceRefresh, CancellationToken.None)
        )?.Copy();
    }

    /// <summary>
    /// All seasons that run now, in the order in which they are shown. Without an answer they are the last known ones.
    /// </summary>
    public static async Task<List<DailyGiftOverviewEntry>> GetDailyGiftOverviewAsync(bool forceRefresh)
    {
        List<DailyGiftOverviewEntry>? told = await Known.Overview.GetAsync(
            AskOverview,
            forceRefresh,
            CancellationToken.None
        ) ?? Known.Overview.Last();
        return [.. (told ?? []).Select(static season => (DailyGiftOverviewEntry)season.Copy())];
    }

    /// <summary>Never fails: the answer says what became of the claim.</summary>
    /// <param name="idempotencyKey">However often the same key is sent, the gift is paid once.</param>
    /// <param name="takenOn">The day on which the player has taken it. By default today.</param>
    public static async Task<ClaimDailyResponse> ClaimDailyRewardAsync(
        string seasonId,
        int day,
        string? idempotencyKey,
        string? takenOn = null
    )
    {
        string season = ResolveSeasonIdForApi(seasonId);
        var claim = new DailyClaimRequest
        {
            seasonId = season,
            day = day,
            idempotencyKey = string.IsNullOrEmpty(idempotencyKey) ? Guid.NewGuid().ToString("N") : idempotencyKey,
            takenOn = takenOn ?? DailyResetPolicy.DayKey(),
        };
        ServerAnswer<DailyClaimResponse> answer = await BackendClient.Ask(
            BackendClients.Daily.ClaimRewardAsync(claim, CancellationToken.None)
        );
        if (answer.Said is not { } said)
            return new()
            {
                seasonId = season,
                day = day,
                reason = answer.Refused ?? $"{answer}",
                isUnanswered = !answer.IsForGood && answer.Problem is not BackendApiException { IsAuthError: true },
            };
        ClaimDailyResponse told = Read(said, season);
        if (told.ok)
            GiftSettlement.Pay(season, claim.takenOn, said);
        return told;
    }

    /// <summary>Whether the gift was taken since the game began, on this day of the server.</summary>
    public static bool HasSessionClaimedToday(string seasonId) => Game.Own<TakenGifts>().IsPaidToday(seasonId);

    public static void MarkSessionClaimedToday(string seasonId) =>
        Game.Own<TakenGifts>().MarkPaid(seasonId, DailyResetPolicy.DayKey());

    /// <summary>Forgets what is known of a season, since a gift was taken from it.</summary>
    /// <param name="seasonId">The real id of the season, not "default".</param>
    public static void InvalidateDailyGiftCachesPublic(string seasonId)
    {
        Known.Status.Invalidate(seasonId);
        Known.Overview.Invalidate();
    }

    /// <summary>Forgets everything, since another account plays from now on.</summary>
    public static void ClearAccountScopedCache()
    {
        Known.Status.Invalidate();
        Known.Overview.Invalidate();
        Game.Own<TakenGifts>().ForgetAnswers();
    }

    static async Task<DailyGiftStatus?> AskStatus(string season)
    {
        ServerAnswer<DailyStatusResponse> answer = await BackendClient.Ask(
            BackendClients.Daily.GetStatusAsync(new() { seasonId = season }, CancellationToken.None)
        );
        if (answer.Granted is not { } told)
            return null;
        return new()
        {
            seasonId = told.seasonId.Length > 0 ? told.seasonId : season,
            currentDay = told.currentDay,
            lastClaimDate = told.lastClaimDate,
            claimedIndices = told.claimedIndices,
            canClaimToday = told.canClaimToday,
            seasonRewards = Read(told.seasonRewards),
            endDate = told.endDate,
        };
    }

    static async Task<List<DailyGiftOverviewEntry>?> AskOverview()
    {
        ServerAnswer<DailyOverviewResponse> answer = await BackendClient.Ask(
            BackendClients.Daily.GetOverviewAsync(CancellationToken.None)
        );
        if (answer.Granted is not { } told)
            return null;
        return
        [
            .. told.seasons.Select(static season => new DailyGiftOverviewEntry
            {
                seasonId = season.seasonId,
                priority = season.priority,
                currentDay = season.currentDay,
                lastClaimDate = season.lastClaimDate,
                claimedIndices = season.claimedIndices,
                canClaimToday = season.canClaimToday,
                seasonRewards = Read(season.seasonRewards),
                endDate = season.endDate,
            }),
        ];
    }

    /// <summary>Reads what each day brings. Without any day there are seven empty ones.</summary>
    static List<Dictionary<string, int>> Read(List<DailySeasonRewardDayFb> days)
    {
        if (days.Count == 0)
            return [.. Enumerable.Range(0, PlaceholderDays).Select(static _ => new Dictionary<string, int>())];
        var rewards = new List<Dictionary<string, int>>();
        foreach (DailySeasonRewardDayFb told in days)
        {
            var day = new Dictionary<string, int>(StringComparer.OrdinalIgnoreCase);
            foreach (DailySeasonRewardItemFb reward in told.rewards)
                if (reward is { type.Length: > 0, amount: > 0 })
                    day[reward.type] = reward.amount;
            rewards.Add(day);
        }
        return rewards;
    }

    internal static ClaimDailyResponse Read(DailyClaimResponse answer, string asked)
    {
        string season = answer.seasonId.Length > 0 ? answer.seasonId : asked;
        var told = new ClaimDailyResponse
        {
            ok = answer.ok,
            seasonId = season,
            day = answer.day,
            reason = answer.error,
            deliveredToMail = answer.deliveredToMail,
        };
        foreach (DailyRewardEntryFb reward in answer.rewards)
            if (reward.itemId.Length > 0)
                told.rewards[reward.itemId] = reward.count;
        if (answer.statusAfterClaim is not { } now)
            return told;
        // The answer doesn't tell again what each day brings.
        DailyGiftStatus? before = Known.Status.Last(season);
        told.statusAfterClaim = new()
        {
            seasonId = season,
            currentDay = now.currentDay,
            lastClaimDate = now.lastClaimDate,
            claimedIndices = [.. now.claimedIndices],
            canClaimToday = now.canClaimToday,
            seasonRewards = CopyOf(before?.seasonRewards),
            endDate = before?.endDate ?? "",
        };
        return told;
    }

    static List<Dictionary<string, int>>? CopyOf(List<Dictionary<string, int>>? rewards) =>
        rewards is null ? null : [.. rewards.Select(static day => new Dictionary<string, int>(day, day.Comparer))];

    sealed class Answers
    {
        static readonly TimeSpan _lasting = TimeSpan.FromSeconds(60);

        /// <summary>Has an answer for each season. The save keeps the last ones for others who read it.</summary>
        public ReadCache<DailyGiftStatus?> Status { get; } =
            new(_lasting)
            {
                TakeOver = static told =>
                    SaveLoadDataManager.Instance.ApplyDailyGiftServerCache(
                        told!.seasonId, // Only answers are kept.
                        told.currentDay,
                        told.lastClaimDate,
                        told.claimedIndices,
                        save: false
                    ),
            };
        public ReadCache<List<DailyGiftOverviewEntry>?> Overview { get; }

        public Answers() =>
            Overview = new(_lasting)
            {
                // So nobody has to ask for each season again.
                TakeOver = told => told!.ForEach(season => Status.Update(season, season.seasonId)),
            };
    }
}
