using Engine;
using OutGame.Backend;
using static OutGame.Backend.DurableOutboundQueue;

/// <summary>
/// A run whose payment the server refuses. It ends, wherever the player is by then, and everything that it has brought
/// is undone.
/// </summary>
static class RefusedRun
{
    /// <param name="payment">The message that was refused. All others of the run are removed from the queue.</param>
    public static void End(string runId, QueueItem payment)
    {
        int removed = RemoveWhere(payment.uid, other => Messages.Of(other).RunOf(other) == runId);
        if (removed > 0)
        {
            Log.Warning(
                "[queue] removed dependent run queue items after rejected spend. "
                    + $"runId={UidSuffix(runId)} removed={removed}"
            );
            // If the run has already ended, this device has counted rewards that it must not keep.
            RunEndAnswers.Disown(runId, payment.lastError);
        }
        SaveLoadDataManager save = SaveLoadDataManager.Instance;
        if (save.ActiveRun.runId == runId)
        {
            // A hero who is still in the camp is told when he tries to leave it.
            if (save.ActiveRun.runInProgress)
                TellWhy(payment);
            Forget(runId);
        }
        else if (save.Continues.Find(runId) is not null)
        {
            TellWhy(payment);
            save.Continues.Forget();
        }
    }

    /// <summary>Ends the run in play. Used when the payment doesn't tell which run it was for.</summary>
    public static void EndPresent()
    {
        if (SaveLoadDataManager.Instance.ActiveRun is { runInProgress: true } played)
            Forget(played.runId);
    }

    /// <summary>
    /// Tells the player why his run ends. On the title screen no message can be shown, and he hasn't been asked about
    /// the run there yet.
    /// </summary>
    static void TellWhy(QueueItem refused) => Refusals.TellUnpaid(refused.lastError);

    static void Forget(string runId)
    {
        SaveLoadDataManager save = SaveLoadDataManager.Instance;
        Log.Warning($"[queue] server rejected the run entry; it is over. runId={UidSuffix(runId)}");
        if (!save.ActiveRun.runInProgress)
        {
            // The hero is still in the camp, and keeps what he has prepared there for the run.
            EmptyRun.ForgetIdentity(save.ActiveRun);
            save.Checkpoints.Forget();
            save.SaveCheckpoint(SaveMode.MetaOnly, immediate: true);
            return;
        }
        ReadyWithinGame.TakeBack(save.ActiveRun);
        GameManager game = GameManager.Instance;
        if (game.CurrentState is not (GameManager.GameState.Camp or GameManager.GameState.Title))
            game.ReturnToCamp(restoreHubPreparation: false, suppressDailyGiftAutoOpen: true);
        save.ResetRunProgress(saveNow: true, startFloor: 0, keepKarma: false, karmaShopHubZeroRunCurrency: false);
    }
}
