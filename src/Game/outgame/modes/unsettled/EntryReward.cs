using Engine;
using OutGame.Backend;
using static EventAttemptPendingStore;

/// <summary>Fetches the reward of an entry.</summary>
static class EntryReward
{
    /// <summary>
    /// Asks for the reward of a run. Without an answer, the entry stays in the list and the server is asked later.
    /// </summary>
    /// <param name="isWon">False when the run was lost, but has passed the checkpoint on that floor.</param>
    /// <param name="tries">How often the server is asked when an answer gets lost.</param>
    public static async Task<ClaimResult> Claim(PendingEventAttempt entry, bool isWon, int checkpointFloor, int tries)
    {
        RunClaimEventRewardResponse? answer = await Ask(entry, isWon, checkpointFloor, tries);
        // The mode may have been entered offline, and the server hasn't heard of it yet.
        if (answer is { ok: false, error: "ERR_ATTEMPT_NOT_FOUND" } && !entry.ServerTakesPrice)
        {
            bool isKnown = await UnchargedEntry.Tell(entry);
            if (isKnown)
                answer = await Ask(entry, isWon, checkpointFloor, tries: 1);
        }
        if (answer is null)
            return Owe(entry, answer);
        if (answer.ok)
        {
            EntryList.Forget(entry.attemptId);
            ModeRewardAnswers.Take(entry, answer);
            Log.Info(
                $"[EventAttempt] paid. attempt={entry.attemptId} mode={answer.mode} level={answer.level} "
                    + $"kind={answer.rewardKind} grants={answer.grantedRewards?.Count ?? 0} replay={answer.idempotent}"
            );
            return new(ClaimOutcome.Paid, answer);
        }
        bool hasEnded =
            entry.ServerTakesPrice && answer.error is "ERR_ATTEMPT_REFUNDED" or "ERR_ATTEMPT_CANCELLED_BEFORE_CHARGE";
        Log.Warning($"[EventAttempt] not paid. attempt={entry.attemptId} error={answer.error} hasEnded={hasEnded}");
        if (hasEnded)
            EntryList.Forget(entry.attemptId);
        return hasEnded ? new(ClaimOutcome.EndedWithoutReward, answer) : Owe(entry, answer);
    }

    /// <summary>Asks once more for a reward that is owed.</summary>
    public static Task ClaimAgain(PendingEventAttempt entry) =>
        Claim(
            entry,
            entry.cleared,
            !entry.cleared ? entry.owedCheckpointFloor
                : entry.IsClassic ? EventModeData.ClassicCheckpointFullClearFloor
                : 0,
            tries: 1
        );

    static ClaimResult Owe(PendingEventAttempt entry, RunClaimEventRewardResponse? answer)
    {
        if (entry.ServerTakesPrice || entry.IsClassic)
            RewardSettlement.RecoverLater(RewardSettlement.Domain.Owed);
        return new(ClaimOutcome.Owed, answer);
    }

    /// <returns>Null without an answer.</returns>
    static async Task<RunClaimEventRewardResponse?> Ask(
        PendingEventAttempt entry,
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
                    entry.attemptId,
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
            if (isRefused && !entry.ServerTakesPrice)
                return null;
            await Task.Delay(TimeSpan.FromSeconds(SecondsBetween), Game.Current.Clock);
        }
    }
}
