using Engine;
using OutGame.Auth;
using OutGame.Backend;

/// <summary>Rewards that the server hasn't confirmed yet, and entries that it wasn't paid for.</summary>
public static partial class EventAttemptPendingStore
{
    /// <summary>
    /// Of a mode that costs nothing, or was paid for by the game itself. The server learns of it when it can be
    /// reached.
    /// </summary>
    /// <returns>Its id.</returns>
    public static string BeginNewAttempt(
        string mode,
        int level,
        int rewardMultiplier,
        string? entryCostType,
        int entryCostAmount,
        bool entryViaDailyAdSlot
    )
    {
        List<PendingEventAttempt> entries = Load();
        string waiting = WaitingId;
        foreach (PendingEventAttempt stale in entries.FindAll(IsStale))
        {
            Log.Info("[EventAttempt][Phase4b] 미클리어 stale attempt 폐기(클리어 증거 없음) — " + stale.attemptId);
            entries.Remove(stale);
        }
        List<PendingEventAttempt> owed = entries.FindAll(static entry => entry.IsOwed);
        var begun = new PendingEventAttempt
        {
            attemptId = NewId,
            mode = mode,
            level = Math.Max(1, level),
            rewardMultiplier = Math.Max(1, rewardMultiplier),
            entryCostType = entryCostType ?? "",
            entryCostAmount = Math.Max(0, entryCostAmount),
            entryViaDailyAdSlot = entryViaDailyAdSlot,
        };
        Append(entries, begun);
        Save(entries);
        foreach (PendingEventAttempt entry in owed)
            ResolveInBackgroundAsync(entry).Watch("fetching the reward of a special mode");
        TellLater(begun);
        return begun.attemptId;

        bool IsStale(PendingEventAttempt entry)
        {
            if (entry.attemptId.Length == 0)
                return true;
            return entry is { useServerEntryRefundV2: false, IsOwed: false } && entry.attemptId != waiting;
        }
    }

    /// <summary>
    /// Asks for what a run was worth. Whatever isn't answered stays in the list and is asked for later.
    /// </summary>
    /// <param name="isWon">Or only behind the checkpoint of that floor.</param>
    /// <param name="tries">How often a lost answer is asked for.</param>
    public static async Task<ClaimResult> TryClaimAsync(
        PendingEventAttempt attempt,
        bool isWon,
        int checkpointFloor,
        int tries
    )
    {
        RunClaimEventRewardResponse? answer = await AskForReward(attempt, isWon, checkpointFloor, tries);
        // It may have been entered without a line.
        if (
            answer is { ok: false, error: "ERR_ATTEMPT_NOT_FOUND" }
            && !attempt.useServerEntryRefundV2
            && await TryRegister(attempt)
        )
            answer = await AskForReward(attempt, isWon, checkpointFloor, tries: 1);
        if (answer is null)
            return new(ClaimOutcome.Owed);
        if (answer.ok)
        {
            MarkResolved(attempt.attemptId);
            ModeRewardAnswers.Take(attempt, answer);
            Log.Info(
                $"[EventAttempt] paid. attempt={attempt.attemptId} mode={answer.mode} level={answer.level} "
                    + $"kind={answer.rewardKind} grants={answer.grantedRewards?.Count ?? 0} replay={answer.idempotent}"
            );
            return new(ClaimOutcome.Paid, answer);
        }
        bool hasEnded =
            attempt.useServerEntryRefundV2
            && answer.error is "ERR_ATTEMPT_REFUNDED" or "ERR_ATTEMPT_CANCELLED_BEFORE_CHARGE";
        Log.Warning($"[EventAttempt] not paid. attempt={attempt.attemptId} error={answer.error} hasEnded={hasEnded}");
        if (hasEnded)
            MarkResolved(attempt.attemptId);
        return new(hasEnded ? ClaimOutcome.EndedWithoutReward : ClaimOutcome.Owed, answer);
    }

    /// <returns>Null without an answer.</returns>
    static async Task<RunClaimEventRewardResponse?> AskForReward(
        PendingEventAttempt attempt,
        bool isWon,
        int checkpointFloor,
        int tries
    )
    {
        const double SecondsBetween = 0.5;
        for (int tried = 1; ; tried++)
        {
            ServerAnswer<RunClaimEventRewardResponse> told = await BackendClient.Ask(
                BackendClients.Save.ClaimEventRewardAsync(
                    attempt.attemptId,
                    isWon,
                    checkpointFloor,
                    CancellationToken.None
                )
            );
            if (told.Said is not null || tried >= tries)
                return told.Said;
            // Asked again, it would refuse again; only what the server was paid for is worth a second try.
            bool isRefused = told.Problem is BackendApiException or BackendCallException { HttpStatus: >= 1 };
            if (isRefused && !attempt.useServerEntryRefundV2)
                return null;
            await Task.Delay(TimeSpan.FromSeconds(SecondsBetween), Game.Current.Clock);
        }
    }

    static void TellLater(PendingEventAttempt begun)
    {
        string uid = AuthRuntimeContext.Uid;
        bool isInQueue =
            uid.Length > 0
            && DurableOutboundQueue.Enqueue(
                new()
                {
                    uid = uid,
                    type = QueueItemType.RunBeginEventAttempt,
                    idempotencyKey = begun.attemptId,
                    payloadJson = Game.Own<WireJson>().Write(PayloadOf(begun)),
                }
            );
        if (isInQueue)
            DurableOutboundQueue.TryFlushAsync(uid).Watch("telling of an entry");
        else
            Log.Warning(
                "[EventAttempt][Phase4b] uid 없음 — attempt 등록 큐 적재 불가 (클리어 시 직접 등록 fallback 동작)"
            );
    }

    static async Task RetryClearedClaimsAsync(bool useServerEntryRefundV2)
    {
        foreach (
            PendingEventAttempt entry in Load()
                .Where(entry =>
                    entry.IsOwed
                    && entry.useServerEntryRefundV2 == useServerEntryRefundV2
                    && (useServerEntryRefundV2 || entry.IsClassic)
                )
        )
            await ResolveInBackgroundAsync(entry);
    }

    static Task ResolveInBackgroundAsync(PendingEventAttempt attempt) =>
        TryClaimAsync(
            attempt,
            attempt.cleared,
            !attempt.cleared ? attempt.owedCheckpointFloor
                : attempt.IsClassic ? EventModeData.ClassicCheckpointFullClearFloor
                : 0,
            tries: 1
        );

    /// <summary>The server hears of it only now. False when it doesn't want to.</summary>
    static async Task<bool> TryRegister(PendingEventAttempt attempt) =>
        attempt.mode.Length > 0
        && (await BackendClient.Ask(RunCalls.BeginEventAttempt(PayloadOf(attempt), CancellationToken.None))).Granted
            is not null;

    static DurableOutboundQueue.RunBeginEventAttemptPayload PayloadOf(PendingEventAttempt attempt) =>
        new()
        {
            attemptId = attempt.attemptId,
            mode = attempt.mode,
            level = attempt.level,
            rewardMultiplier = attempt.rewardMultiplier,
            entryCostType = attempt.entryCostType,
            entryCostAmount = attempt.entryCostAmount,
        };
}
