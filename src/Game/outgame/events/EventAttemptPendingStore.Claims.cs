using Engine;
using OutGame.Backend;

/// <summary>Rewards that the server hasn't confirmed yet, and entries that it wasn't paid for.</summary>
public static partial class EventAttemptPendingStore
{
    /// <summary>Of a mode that costs nothing, or was paid for by the game itself. The server learns of it when it can be reached.</summary>
    /// <returns>Its id.</returns>
    public static string BeginNewAttempt(string? mode, int level, int rewardMultiplier, string? entryCostType, int entryCostAmount, bool entryViaDailyAdSlot)
    {
        List<PendingEventAttempt> entries = Load();
        string waiting = WaitingId;
        foreach (PendingEventAttempt stale in entries.FindAll(entry => entry is { useServerEntryRefundV2: false, IsOwed: false } && entry.attemptId != waiting || entry.attemptId.Length == 0))
        {
            Log.Info("[EventAttempt][Phase4b] 미클리어 stale attempt 폐기(클리어 증거 없음) — " + stale.attemptId);
            entries.Remove(stale);
        }
        List<PendingEventAttempt> owed = entries.FindAll(static entry => entry.IsOwed);
        var begun = new PendingEventAttempt
        {
            attemptId = NewId, mode = mode ?? "", level = Math.Max(1, level), rewardMultiplier = Math.Max(1, rewardMultiplier),
            entryCostType = entryCostType ?? "", entryCostAmount = Math.Max(0, entryCostAmount), entryViaDailyAdSlot = entryViaDailyAdSlot,
        };
        Append(entries, begun);
        Save(entries);
        foreach (PendingEventAttempt entry in owed) ResolveInBackgroundAsync(entry).Watch("fetching the reward of a special mode");
        if (Uid is "anon" || !DurableOutboundQueue.Enqueue(new() { uid = Uid, type = QueueItemType.RunBeginEventAttempt, idempotencyKey = begun.attemptId, payloadJson = Game.Own<WireJson>().Write(PayloadOf(begun)) }))
            Log.Warning("[EventAttempt][Phase4b] uid 없음 — attempt 등록 큐 적재 불가 (클리어 시 직접 등록 fallback 동작)");
        else DurableOutboundQueue.TryFlushAsync(Uid).Watch("telling of an entry");
        return begun.attemptId;
    }

    /// <summary>The server hears of it only now. False when it doesn't want to.</summary>
    public static async Task<bool> TryRegister(PendingEventAttempt attempt) => attempt.mode.Length > 0 && await BackendClients.Save.BeginEventAttemptAsync(new()
    {
        attemptId = attempt.attemptId, mode = attempt.mode, level = attempt.level, rewardMultiplier = attempt.rewardMultiplier, entryCostType = attempt.entryCostType, entryCostAmount = attempt.entryCostAmount,
    }, CancellationToken.None) is { ok: true };

    /// <summary>It ended, but without a reward.</summary>
    public static bool IsEndWithoutReward(string? error) => error is "ERR_ATTEMPT_REFUNDED" or "ERR_ATTEMPT_CANCELLED_BEFORE_CHARGE";

    public const string NotFound = "ERR_ATTEMPT_NOT_FOUND";

    static async Task RetryClearedClaimsAsync(bool useServerEntryRefundV2)
    {
        foreach (PendingEventAttempt entry in Load().Where(entry => entry.IsOwed && entry.useServerEntryRefundV2 == useServerEntryRefundV2 && (useServerEntryRefundV2 || entry.IsClassic))) await ResolveInBackgroundAsync(entry);
    }

    static async Task ResolveInBackgroundAsync(PendingEventAttempt attempt)
    {
        string uid = Uid;
        try
        {
            RunClaimEventRewardResponse? answer = await Claim();
            if (answer is { ok: false, error: NotFound } && !attempt.useServerEntryRefundV2 && await TryRegister(attempt)) answer = await Claim();
            // The other account's list has none of this name, and its purse must not hear of it.
            if (Uid != uid || answer is null) return;
            if (answer.ok) Settle(attempt, answer);
            else if (attempt.useServerEntryRefundV2 && IsEndWithoutReward(answer.error))
            {
                MarkResolved(attempt.attemptId);
                Log.Warning($"[EventAttempt][EntryRefundV2] background claim terminal without reward attempt={attempt.attemptId} error={answer.error}");
            }
        }
        catch (Exception problem) when (problem is BackendApiException or BackendCallException or OperationCanceledException) { Log.Info($"[EventAttempt] the reward of {attempt.attemptId} is asked for later: {problem.Message}"); }

        Task<RunClaimEventRewardResponse> Claim() => BackendClients.Save.ClaimEventRewardAsync(attempt.attemptId, attempt.cleared, !attempt.cleared ? attempt.owedCheckpointFloor : attempt.IsClassic ? EventModeData.ClassicCheckpointFullClearFloor : 0, CancellationToken.None);
    }

    static void Settle(PendingEventAttempt attempt, RunClaimEventRewardResponse answer)
    {
        MarkResolved(attempt.attemptId);
        if (answer.entryDailyAdSlotConsumed && attempt.useServerEntryRefundV2 && UserCurrencyManager.InstanceOrNone is { } purse)
        {
            string mode = string.IsNullOrEmpty(answer.mode) ? attempt.mode : answer.mode;
            if (!purse.ApplyAuthoritativeEventModeAdEntryCount(mode, answer.dailyEventModeAdEntryCountAfter)) Log.Warning($"[EventMode][X4][EntryRefundV2] replay slot cache apply rejected mode={mode} count={answer.dailyEventModeAdEntryCountAfter}");
            purse.RefreshKeysFromCloudAsync(showLoading: false).Watch("reading the keys");
        }
        Log.Info($"[EventAttempt][Phase4b] 미해결 attempt resolve 성공 — {attempt.attemptId} kind={answer.rewardKind} (보상은 권위 doc 반영, 다음 sync 에 표시)");
    }

    static DurableOutboundQueue.RunBeginEventAttemptPayload PayloadOf(PendingEventAttempt attempt) => new()
    {
        attemptId = attempt.attemptId, mode = attempt.mode, level = attempt.level, rewardMultiplier = attempt.rewardMultiplier, entryCostType = attempt.entryCostType, entryCostAmount = attempt.entryCostAmount,
    };
}
