using System.Collections;
using Engine;
using OutGame.Analytics;
using OutGame.Auth;
using OutGame.Backend;

/// <summary>
/// Lets the server say what a run has won, while the cover of its result closes. Nobody waits longer than a moment for
/// it: what it hasn't said by then is shown as this device has counted it, and the same claim goes on by itself.
/// </summary>
/// <param name="leave">Leaves the run without a result.</param>
public sealed class RunConfirmation(
    GameManager game,
    RunOutcome run,
    List<RewardPopup.RewardItemData> shown,
    Action leave
)
{
    const float LongestWaitSeconds = 1,
        MessageSeconds = 3;
    const string Caller = "RunLifecycle.StageClearConfirm";

    /// <param name="told">What the server will say.</param>
    /// <param name="askAgain">
    /// Sends the same claim once more. Null when nobody is signed in any more: then the run is left without a result.
    /// </param>
    /// <param name="show">Shows the result, with the rewards that are in the list by then.</param>
    public IEnumerator Co_Hear(Task<RunVerdict> told, Func<Task<RunVerdict>?> askAgain, Action show)
    {
        yield return Co_Wait(told);
        Outcome outcome = Judge(told);
        if (outcome == Outcome.Disputed)
        {
            bool isWanted = false;
            yield return PopupCanvasManager.Instance.connection.Co_AskAgain(Caller, "runclear_watchdog", () =>
                isWanted = true
            );
            if (!isWanted)
                yield break;
            yield return Co_FetchSave();
            if (askAgain() is { } again)
            {
                told = again;
                yield return Co_Wait(told);
                outcome = Judge(told);
            }
        }
        switch (outcome)
        {
            case Outcome.Open:
                Game.Own<RunVerdicts>().UnderCover = null;
                game.Run(Co_TellLate(told));
                show();
                break;
            case Outcome.Settled:
                Take(told.Result);
                show();
                break;
            default:
                // Hazel has sold him her goods for this karma there, and would do so again.
                if (outcome == Outcome.Elsewhere)
                    KarmaManager.Instance.Gauge.Empty();
                leave();
                PopupCanvasManager.Instance.ShowSystemMessage("gm_continue_authority_mismatch", MessageSeconds);
                break;
        }
    }

    public static void TellRefused() =>
        PopupCanvasManager.Instance.ShowSystemMessage("run.reward_refused", MessageSeconds);

    Outcome Judge(Task<RunVerdict> told)
    {
        if (!told.IsCompletedSuccessfully)
            return Outcome.Open;
        string? refusal = told.Result.Refusal;
        if (refusal == RunVerdict.EndedElsewhere || refusal == RunVerdict.AlreadyEnded && !run.IsVictory)
            return Outcome.Elsewhere;
        // A defeat stays one if the server refuses it: its result is shown, but without rewards.
        if (refusal is null || !run.IsVictory)
            return Outcome.Settled;
        Log.Warning($"[run] the server refuses a victory: {refusal}");
        return refusal == RunVerdict.AlreadyDefeated ? Outcome.Over : Outcome.Disputed;
    }

    static IEnumerator Co_Wait(Task<RunVerdict> told)
    {
        RetentionTelemetry.OnRunSettleWaitStarted();
        // When nothing is being sent any more, no answer will come soon.
        yield return Wait.While(() => !told.IsCompleted && DurableOutboundQueue.IsFlushInProgress, LongestWaitSeconds);
        RetentionTelemetry.OnRunSettleWaitEnded(
            told is { IsCompletedSuccessfully: true, Result.Refusal: null },
            told.IsCompletedSuccessfully ? told.Result.Refusal : "network_error"
        );
    }

    /// <summary>Fetches what the player has done on another device.</summary>
    static IEnumerator Co_FetchSave()
    {
        if (AuthRuntimeContext.Uid is { Length: > 0 } uid)
            yield return GameCloudSaveAdapter.Instance.PullAtBootAsync(
                uid,
                isNewAccount: false,
                preferCloudEvenIfNoRun: false
            );
    }

    void Take(RunVerdict verdict)
    {
        if (verdict.Refusal is not null)
            shown.Clear();
        if (verdict.StarSeeds is { } seeds)
        {
            shown.RemoveAll(static reward => reward.itemType == ItemIDType.StarSeed);
            if (seeds > 0)
                shown.Insert(0, new(ItemIDType.StarSeed, seeds));
        }
        if (verdict.ForFirstClear is not { } rewards)
            return;
        shown.RemoveAll(static reward => reward.itemType != ItemIDType.StarSeed);
        shown.AddRange(rewards);
    }

    /// <summary>Tells the player if the server refuses rewards that he has already seen in his result.</summary>
    IEnumerator Co_TellLate(Task<RunVerdict> told)
    {
        yield return told;
        if (shown.Count > 0 && told is { IsCompletedSuccessfully: true, Result.Refusal: not null })
            TellRefused();
    }

    enum Outcome
    {
        /// <summary>The server hasn't spoken yet, or can't be reached.</summary>
        Open,

        /// <summary>The server's word counts, and is shown.</summary>
        Settled,

        /// <summary>The server refuses a victory, and may be asked once more.</summary>
        Disputed,

        /// <summary>The run has ended just as well on another machine, and its result was shown there.</summary>
        Elsewhere,

        /// <summary>The run was lost before, by a fall on another machine or a sweep.</summary>
        Over,
    }
}
