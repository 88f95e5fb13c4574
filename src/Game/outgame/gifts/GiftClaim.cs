using Engine;
using OutGame.Analytics;
using OutGame.Auth;
using OutGame.Backend;
using static DailyService;

/// <summary>
/// Claims the gift of one day. The claim is also left in the queue of unsent messages, under the same key, before the
/// server is asked. If the answer is lost, the queue asks again, and the gift is still paid only once.
/// <see cref="RewardClaim"/> doesn't serve here: the board shows all that the answer says.
/// </summary>
/// <param name="shown">The gift that the player was shown.</param>
public sealed class GiftClaim(string season, int day, ItemIDType shown)
{
    // The texts that tell the player why.
    const string AlreadyTaken = "daily_gift_already_claimed",
        NotToday = "daily_gift_not_today",
        Other = "daily_gift_unknown_error";

    /// <summary>
    /// Another server may say in such words that it refuses only for the moment. What ours says, as one of the
    /// <see cref="GiftRefusals"/>, is for good.
    /// </summary>
    static readonly IReadOnlyList<string> _passing =
    [
        "network",
        "timeout",
        "timed out",
        "connection",
        "unavailable",
        "deadline",
        "cancel",
        "temporar",
        "503",
    ];

    readonly string _uid = AuthRuntimeContext.Uid;

    /// <summary>
    /// Midnight may come before the server is asked. The claim would then use up the gift of the new day.
    /// </summary>
    readonly string _takenOn = DailyResetPolicy.DayKey();

    public enum Result
    {
        Taken,

        /// <summary>The gift was taken on another device, or the answer was lost.</summary>
        AlreadyTaken,

        /// <summary>There was no answer, so the claim stays in the queue.</summary>
        Unanswered,
        Refused,
    }

    public async Task<(Result Result, ClaimDailyResponse Answer)> Ask()
    {
        TakenGifts taken = Game.Own<TakenGifts>();
        taken.BeginClaim(season);
        try
        {
            return await Claim();
        }
        finally
        {
            taken.EndClaim(season);
        }
    }

    /// <summary>The key of the text that tells the player why his claim was refused.</summary>
    /// <param name="reason">One of the <see cref="GiftRefusals"/>, or what another server says in their place.</param>
    public static string GetErrorMessageKey(string reason) =>
        reason switch
        {
            GiftRefusals.AlreadyTaken => AlreadyTaken,
            GiftRefusals.NotToday => NotToday,
            GiftRefusals.UnknownSeason => Other,
            _ => FindByWords(reason.ToLowerInvariant()),
        };

    async Task<(Result, ClaimDailyResponse)> Claim()
    {
        QueueItem claim = DailyGiftMessage.Of(_uid, season, day);
        Task<ClaimDailyResponse> heardByQueue = Game.Own<TakenGifts>().AwaitQueue(claim.idempotencyKey);
        bool isQueued = await ClaimPendingOverlay.Claims.Take(claim);
        if (!isQueued)
            Log.Info($"[DailyGift] the queue doesn't take {DurableOutboundQueue.ShortKey(claim.idempotencyKey)}");
        Report(RtRewardPhase.ClaimStarted, 1, RtAuthority.ClientObserved);
        ClaimDailyResponse answer = await WasTakenElsewhere(isQueued)
            ? new()
            {
                seasonId = season,
                day = day,
                reason = GiftRefusals.AlreadyTaken,
            }
            // Whichever answer comes first: they say the same.
            : await await Task.WhenAny(
                ClaimDailyRewardAsync(season, day, claim.idempotencyKey, _takenOn),
                heardByQueue
            );
        Result result = Judge(answer);
        if (result != Result.Unanswered)
        {
            ClaimPendingOverlay.Claims.End(claim, isPaid: result == Result.Taken);
            Settle(result, answer);
        }
        return (result, answer);
    }

    static string FindByWords(string said) =>
        said.Contains("already") || said.Contains("이미") ? AlreadyTaken
        : said.Contains("not today") || said.Contains("오늘이 아님") ? NotToday
        : said.Contains("unauthorized") || said.Contains("unauthenticated") || said.Contains("인증")
            ? "daily_gift_unauthorized"
        : Other;

    static Result Judge(ClaimDailyResponse answer) =>
        answer.ok ? Result.Taken
        : answer.isUnanswered ? Result.Unanswered
        : GetErrorMessageKey(answer.reason) == AlreadyTaken ? Result.AlreadyTaken
        : _passing.Any(answer.reason.ToLowerInvariant().Contains) ? Result.Unanswered
        : Result.Refused;

    /// <summary>
    /// Whether the player has taken this gift on another device. The server can't be asked by a claim: its key is the
    /// same on all devices, so the server would only repeat what it paid there, as if it had paid it now.
    /// </summary>
    async Task<bool> WasTakenElsewhere(bool isQueued)
    {
        bool isTaken = await GetDailyGiftStatusAsync(season, forceRefresh: false) is { canClaimToday: false };
        // The queue may have sent this claim meanwhile, and then the gift was taken here.
        bool wasSent = isQueued && !ClaimPendingOverlay.HasPendingDailyGiftClaim(_uid, season, day);
        return isTaken && !wasSent;
    }

    void Settle(Result result, ClaimDailyResponse answer)
    {
        if (result == Result.Taken)
        {
            ReportPaid(answer);
            return;
        }
        if (result == Result.AlreadyTaken)
            Game.Own<TakenGifts>().MarkPaid(season, _takenOn);
        else
            Report(RtRewardPhase.Rejected, count: null, RtAuthority.ServerSnapshot);
        // An earlier claim may have been paid, and only its answer lost.
        GiftSettlement.ReadCounts([$"{shown}"]);
    }

    void ReportPaid(ClaimDailyResponse answer)
    {
        RetentionTelemetry.TryPickPrimaryReward(
            answer.rewards.Select(static reward => ((string?)reward.Key, reward.Value)),
            out string? most,
            out int amount,
            out int count
        );
        Report(
            RtRewardPhase.Confirmed,
            count > 0 ? count : null,
            RtAuthority.ServerSnapshot,
            answer.deliveredToMail ? "delivered_to_mail" : most,
            answer.deliveredToMail || most is null ? null : amount
        );
    }

    void Report(string phase, long? count, string authority, string? resource = null, long? amount = null) =>
        RetentionTelemetry.ReportReward(
            RtRewardSource.Attendance,
            $"{season}:{day}",
            phase,
            count,
            resource,
            amount,
            nextResetAtMs: null,
            authority,
            RtDedup.Session,
            _uid
        );
}
