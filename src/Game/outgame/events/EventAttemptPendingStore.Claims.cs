using Engine;
using OutGame.Auth;
using OutGame.Backend;

/// <summary>How rewards are claimed, and how the server hears of entries that it didn't charge.</summary>
public static partial class EventAttemptPendingStore
{
    /// <summary>
    /// Begins an entry that is free, or that the game has charged itself. The server is told as soon as it can be
    /// reached. Earlier entries of this kind are forgotten if they are owed nothing and their run can't go on. The
    /// rewards of all others are asked for again.
    /// </summary>
    /// <returns>The id of the entry.</returns>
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
        entries.RemoveAll(entry => entry is { ServerTakesPrice: false, IsOwed: false } && entry.attemptId != waiting);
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
    }

    /// <summary>
    /// Asks for the reward of a run. Without an answer, the entry stays in the list and the server is asked later.
    /// </summary>
    /// <param name="isWon">False when the run was lost, but has passed the checkpoint on that floor.</param>
    /// <param name="tries">How often the server is asked when an answer gets lost.</param>
    public static async Task<ClaimResult> TryClaimAsync(
        PendingEventAttempt attempt,
        bool isWon,
        int checkpointFloor,
        int tries
    )
    {
        RunClaimEventRewardResponse? answer = await AskForReward(attempt, isWon, checkpointFloor, tries);
        // The mode may have been entered offline, and the server hasn't heard of it yet.
        if (answer is { ok: false, error: "ERR_ATTEMPT_NOT_FOUND" } && !attempt.ServerTakesPrice)
        {
            bool isRegistered = await TryRegister(attempt);
            if (isRegistered)
                answer = await AskForReward(attempt, isWon, checkpointFloor, tries: 1);
        }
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
            attempt.ServerTakesPrice && answer.error is "ERR_ATTEMPT_REFUNDED" or "ERR_ATTEMPT_CANCELLED_BEFORE_CHARGE";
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
            // A refusal seldom changes within a moment, so most entries are asked for again later. But one that was
            // paid at the server is worth all its tries: the refusal may come from a fault that passes.
            bool isRefused = told.Problem is BackendApiException or BackendCallException { HttpStatus: >= 1 };
            if (isRefused && !attempt.ServerTakesPrice)
                return null;
            await Task.Delay(TimeSpan.FromSeconds(SecondsBetween), Game.Current.Clock);
        }
    }

    static void TellLater(PendingEventAttempt begun)
    {
        if (AuthRuntimeContext.Uid.Length == 0)
        {
            Log.Warning(
                "[EventAttempt] nobody is signed in: the server learns of the entry when its reward is claimed"
            );
            return;
        }
        DurableOutboundQueue.Leave(QueueItemType.RunBeginEventAttempt, begun.attemptId, PayloadOf(begun));
    }

    /// <summary>
    /// Asks again for owed rewards. Of the entries that the server hasn't charged, only those of the challenge are
    /// asked for here; the other ones wait for the next <see cref="BeginNewAttempt"/>.
    /// </summary>
    static async Task RetryClearedClaimsAsync(bool serverTakesPrice)
    {
        foreach (
            PendingEventAttempt entry in Load()
                .Where(entry =>
                    entry.IsOwed && entry.ServerTakesPrice == serverTakesPrice && (serverTakesPrice || entry.IsClassic)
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

    /// <summary>Tells the server of an entry that it doesn't know. False when it refuses or doesn't answer.</summary>
    static async Task<bool> TryRegister(PendingEventAttempt attempt)
    {
        ServerAnswer<RunBeginEventAttemptResponse> told = await BackendClient.Ask(
            FreeEntryMessage.Ask(PayloadOf(attempt), CancellationToken.None)
        );
        return told.Granted is not null;
    }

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
