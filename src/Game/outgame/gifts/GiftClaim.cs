using Engine;
using OutGame.Analytics;
using OutGame.Auth;
using OutGame.Backend;
using static DailyService;

/// <summary>
/// Today's gift on its way. It is left in the queue before the server is asked, under the same key: should the answer
/// be lost, the queue asks again, and it is paid once.
/// </summary>
/// <param name="shown">What lies in the lantern.</param>
public sealed class GiftClaim(string season, int day, ItemIDType shown)
{
    const string Already = "daily_gift_already_claimed";

    /// <summary>Words of reasons that will pass by themselves.</summary>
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

    readonly string _uid = AuthRuntimeContext.Uid,
        _key = ClaimPendingOverlay.BuildDailyGiftIdempotencyKey(season, day);

    public enum Result
    {
        Taken,

        /// <summary>The gift was taken on another device, or the answer was lost.</summary>
        AlreadyTaken,

        /// <summary>There was no answer, and the queue goes on asking.</summary>
        Unanswered,
        Refused,
    }

    public async Task<(Result Result, ClaimDailyResponse Answer)> Ask()
    {
        bool isLeft = _uid.Length > 0 && await ClaimPendingOverlay.EnqueueDailyGiftClaim(_uid, season, day);
        if (_uid.Length > 0 && !isLeft)
            Log.Info($"[DailyGift] {DurableOutboundQueue.ShortKey(_key)} is in the queue already, or the disk is full");
        Report(RtRewardPhase.ClaimStarted, 1, RtAuthority.ClientObserved);
        // The key is the same on all his devices: asked for a gift that he had on another one, the server would tell
        // once more what it gave him there.
        bool isTaken = await GetDailyGiftStatusAsync(season, forceRefresh: false) is { canClaimToday: false };
        // The queue may have sent it meanwhile, and then that was this very claim.
        bool wasSent = isLeft && !ClaimPendingOverlay.HasPendingDailyGiftClaim(_uid, season, day);
        ClaimDailyResponse answer =
            isTaken && !wasSent
                ? new()
                {
                    seasonId = season,
                    day = day,
                    reason = Already,
                }
                : await ClaimDailyRewardAsync(season, day, _key);
        Result result = Judge(answer);
        if (result == Result.Unanswered)
            return (result, answer);
        if (_uid.Length > 0)
            DurableOutboundQueue.RemoveByIdempotencyKey(_uid, QueueItemType.DailyGiftClaim, _key);
        if (result == Result.Taken)
        {
            Settle(answer);
            return (result, answer);
        }
        if (result == Result.AlreadyTaken)
            MarkSessionClaimedToday(season);
        else
            Report(RtRewardPhase.Rejected, count: null, RtAuthority.ServerSnapshot);
        // An earlier try may have been paid, and only its answer lost.
        Recover([(shown.ToString(), 1)]);
        return (result, answer);
    }

    /// <summary>The text that tells why it was refused.</summary>
    public static string GetErrorMessageKey(string reason) =>
        reason.ToLowerInvariant() switch
        {
            var said when said.Contains("already") || said.Contains("이미") => Already,
            var said when said.Contains("not today") || said.Contains("오늘이 아님") => "daily_gift_not_today",
            var said when said.Contains("unauthorized") || said.Contains("unauthenticated") || said.Contains("인증") =>
                "daily_gift_unauthorized",
            _ => "daily_gift_unknown_error",
        };

    static Result Judge(ClaimDailyResponse answer) =>
        answer.ok ? Result.Taken
        : answer.isUnanswered ? Result.Unanswered
        : GetErrorMessageKey(answer.reason) == Already ? Result.AlreadyTaken
        : _passing.Any(answer.reason.ToLowerInvariant().Contains) ? Result.Unanswered
        : Result.Refused;

    void Settle(ClaimDailyResponse answer)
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
        if (answer.deliveredToMail)
            MailService.InvalidateInboxCachePublic();
        else
            Recover(answer.rewards.Select(static reward => (reward.Key, reward.Value)));
    }

    /// <summary>The answer tells what was given, but not how much there is now.</summary>
    static void Recover(IEnumerable<(string Name, int Count)> rewards) =>
        RewardSettlement.RecoverAuthority(
            RewardSettlement.DomainsOf([
                .. rewards.Select(static reward => new RewardSettlement.Entry(
                    reward.Name,
                    reward.Count,
                    Channel: "",
                    FinalCount: -1
                )),
            ])
        );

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
            _uid.Length > 0 ? _uid : null
        );
}
