using System.Collections;
using Engine;
using OutGame.Analytics;
using OutGame.Auth;
using OutGame.Backend;

/// <summary>
/// Lets the server say what a run has won, while the cover of its result closes. Nobody waits longer than a moment for
/// it: what it hasn't said by then is shown as this device has counted it, and the same claim goes on by itself.
/// </summary>
/// <param name="leave">Out of the run without a result.</param>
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
    /// <param name="askAgain">Sends the same claim once more.</param>
    /// <param name="show">The result, with what stands in the list by then.</param>
    public IEnumerator Co_Hear(Task<RunVerdict> told, Func<Task<RunVerdict>?> askAgain, Action show)
    {
        for (bool isLast = false; ; isLast = true)
        {
            yield return Co_Wait(told);
            if (!told.IsCompletedSuccessfully)
            {
                Game.Own<RunVerdicts>().UnderCover = null;
                game.Run(Co_TellLate(told));
                show();
                yield break;
            }
            RunVerdict verdict = told.Result;
            // Its result was shown there.
            if (
                verdict.Refusal == RunVerdict.EndedElsewhere
                || verdict.Refusal == RunVerdict.AlreadyEnded && !run.IsVictory
            )
                break;
            // A defeat is one, whether it was paid before or not.
            if (verdict.Refusal is null || !run.IsVictory)
            {
                Take(verdict);
                show();
                yield break;
            }
            Log.Warning($"[run] the server refuses a victory: {verdict.Refusal}");
            if (isLast || verdict.Refusal == RunVerdict.AlreadyDefeated)
                break;
            bool isWanted = false;
            yield return Co_AskPlayer(() => isWanted = true);
            if (!isWanted)
                yield break;
            if (askAgain() is not { } again)
                break;
            told = again;
        }
        leave();
        PopupCanvasManager.Instance.ShowSystemMessage("gm_continue_authority_mismatch", MessageSeconds);
    }

    static IEnumerator Co_Wait(Task<RunVerdict> told)
    {
        RetentionTelemetry.OnRunSettleWaitStarted();
        // Once nothing is being sent any more, nothing will come soon.
        yield return Wait.While(() => !told.IsCompleted && DurableOutboundQueue.IsFlushInProgress, LongestWaitSeconds);
        RetentionTelemetry.OnRunSettleWaitEnded(
            told is { IsCompletedSuccessfully: true, Result.Refusal: null },
            told.IsCompletedSuccessfully ? told.Result.Refusal : "network_error"
        );
    }

    /// <summary>Whether the server is asked once more. What he has done on another device comes first.</summary>
    static IEnumerator Co_AskPlayer(Action wanted)
    {
        bool isWanted = false;
        yield return PopupCanvasManager.Instance.connection.Co_AskAgain(Caller, "runclear_watchdog", () =>
            isWanted = true
        );
        if (!isWanted)
            yield break;
        if (Game.Find<ICloudSave>() is { } others && AuthRuntimeContext.Uid is { Length: > 0 } uid)
            yield return others.PullAtBootAsync(uid, isNewAccount: false, preferCloudEvenIfNoRun: false);
        wanted();
    }

    public static void TellRefused() =>
        PopupCanvasManager.Instance.ShowSystemMessage("run.reward_refused", MessageSeconds);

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

    /// <summary>He has read of a reward that isn't his.</summary>
    static IEnumerator Co_TellLate(Task<RunVerdict> told)
    {
        yield return told;
        if (told is { IsCompletedSuccessfully: true, Result.Refusal: not null })
            TellRefused();
    }
}
