using Engine;
using OutGame.Analytics;
using OutGame.Auth;
using OutGame.Backend;
using static PassService;

/// <summary>
/// Claims rewards and waits for the server's answer. Before that, the server hears how far the player has come.
/// </summary>
static class PassRewardClaims
{
    /// <summary>Claims the free reward of one level.</summary>
    public static async Task<ServerAnswer<PassClaimResponse>> Take(string passId, int level)
    {
        var claim = new PassClaimRequest
        {
            passId = passId,
            level = level,
            track = "free",
            idempotencyKey = $"claim_pass:{passId}:free:{level}:{Guid.NewGuid():N}",
            appVersion = Application.Version,
        };
        ServerAnswer<PassClaimResponse> answer = await Ask(
            passId,
            () => BackendClients.Pass.ClaimRewardAsync(claim, CancellationToken.None),
            static answer => ([new() { level = answer.level, track = answer.track }], answer.rewards, answer.idempotent)
        );
        if (answer.Granted is { idempotent: false })
            Report(passId, "single", 1, AnalyticsParam.Of("level", level), AnalyticsParam.Of("track", "free"));
        return answer;
    }

    public static async Task<ServerAnswer<PassClaimAllResponse>> TakeAll(string passId)
    {
        var claim = new PassClaimAllRequest
        {
            passId = passId,
            idempotencyKey = $"claim_pass_all:{passId}:{Guid.NewGuid():N}",
            appVersion = Application.Version,
        };
        ServerAnswer<PassClaimAllResponse> answer = await Ask(
            passId,
            () => BackendClients.Pass.ClaimAllAsync(claim, CancellationToken.None),
            static answer => (answer.claimedLevels, answer.rewards, answer.idempotent)
        );
        if (answer.Granted is { } granted)
            Report(passId, granted);
        return answer;
    }

    /// <summary>Reports a claim to the statistics, unless the answer only repeats an earlier one.</summary>
    public static void Report(string passId, PassClaimAllResponse answer)
    {
        if (answer is not { ok: true, idempotent: false, claimedLevels: { Count: > 0 } levels })
            return;
        int free = TakenPassLevels.LargestOf(levels, "free"),
            premium = TakenPassLevels.LargestOf(levels, "premium");
        Report(
            passId,
            "all",
            levels.Count,
            AnalyticsParam.Of("max_claimed_level", Math.Max(free, premium)),
            AnalyticsParam.Of(
                "claimed_track",
                free > 0 && premium > 0 ? "mixed"
                    : premium > 0 ? "premium"
                    : "free"
            )
        );
    }

    /// <param name="read">Takes out of the answer what was paid.</param>
    static async Task<ServerAnswer<T>> Ask<T>(
        string passId,
        Func<Task<T>> call,
        Func<T, (List<PassClaimedLevelDto> Levels, List<PassGrantedRewardDto> Rewards, bool IsRepeated)> read
    )
        where T : class
    {
        await DurableOutboundQueue.FinishFlushAsync(AuthRuntimeContext.Uid);
        await PassKind.Of(progressionMode: null, passId).SyncBeforeClaim();
        string uid = AuthRuntimeContext.Uid;
        ServerAnswer<T> answer = await RewardClaim.WhenPaid(call);
        if (answer.Refused is not null)
            return answer;
        if (answer.Granted is { } granted)
        {
            (List<PassClaimedLevelDto> levels, List<PassGrantedRewardDto> rewards, bool isRepeated) = read(granted);
            List<RewardSettlement.Entry> paid = RewardSettlement.From(rewards);
            RewardSettlement.TakeOver(paid, answer.Asked, isRepeated || paid.Count == 0);
            Game.Own<TakenPassLevels>().Settle(uid, passId, levels);
        }
        OnBattlePassPurchasedInvalidateCaches(passId);
        return answer;
    }

    static void Report(string passId, string claimMode, int count, params ReadOnlySpan<AnalyticsParam> more) =>
        AnalyticsEventManager.Instance.LogMirroredEvent(
            AnalyticsEvent.PassRewardClaim,
            [
                AnalyticsParam.Of("pass_id", passId),
                AnalyticsParam.Of(
                    "progression_mode",
                    Game.Own<PassReads>().ModeOf(passId)?.Trim().ToLowerInvariant() ?? PassMode.Xp
                ),
                AnalyticsParam.Of("claim_mode", claimMode),
                AnalyticsParam.Of("claimed_count", count),
                .. more,
            ]
        );
}
