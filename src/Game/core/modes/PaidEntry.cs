using System.Collections;
using Engine;
using static EventAttemptPendingStore;

/// <summary>
/// What the player has paid for the special mode that he plays. The server pays a victory for it; otherwise it comes
/// back.
/// </summary>
static class PaidEntry
{
    static SaveLoadDataManager Save => SaveLoadDataManager.Instance;

    /// <summary>Null when the run has none, or doesn't count.</summary>
    public static PendingEventAttempt? Find()
    {
        if (!GameManager.Instance.Counts)
            return null;
        string id = Save.Progress.currentEventAttemptId;
        GameModeType mode = Save.CurrentGameMode;
        if ((EventAttemptPendingStore.Find(id) ?? NewestOf(mode)) is { } known)
            return known;
        if (id.Length == 0)
            return null;
        // The list may have been cut, but the server remembers.
        return new()
        {
            attemptId = id,
            mode = $"{mode}",
            level = EventModeData.GetModeLevel(mode),
            rewardMultiplier = Math.Max(1, Save.ActiveRun.runRewardMultiplier),
        };
    }

    public static IEnumerator Co_GiveBack(ModeLoss loss, ModeResult result)
    {
        if (GameManager.Instance.Counts && CurrentV2RunAttempt() is { } charged)
            yield return Co_Refund(charged, loss, result);
        else
            GiveBackKeys(loss, result);
    }

    /// <summary>
    /// If the server doesn't answer in time, it gives back the entry later, and the result promises nothing.
    /// </summary>
    static IEnumerator Co_Refund(PendingEventAttempt paid, ModeLoss loss, ModeResult result)
    {
        Task<V2RefundAttemptResult> refund = TryRefundV2Async(paid.attemptId, loss.ForServer);
        yield return Wait.Ended(refund, ModeResult.LongestWaitSeconds);
        if (refund is not { IsCompletedSuccessfully: true, Result: { terminal: true } settled })
            Log.Warning("[EventAttempt] direct refund deferred; pending retained attempt=" + paid.attemptId);
        else if (
            settled.response is { ok: true, refundedToWallet: true, rewardAmount: > 0 } back
            && AccountItems.ItemOf(back.rewardKeyType) is { } key
        )
            result.GiveBack(new(key, back.rewardAmount));
    }

    /// <summary>Gives back keys that the game has spent without the server.</summary>
    static void GiveBackKeys(ModeLoss loss, ModeResult result)
    {
        ProgressSave progress = Save.Progress;
        if (
            progress.pendingEventRefundKeyAmount < 1
            || AccountItems.ItemOf(progress.pendingEventRefundKeyType) is not { } key
        )
            return;
        var keys = new RewardPopup.RewardItemData(key, progress.pendingEventRefundKeyAmount);
        result.GiveBack(keys);
        result.Given = ItemManager.GrantRewardAsync(keys, loss.ForAccount, progress.pendingEventRefundAttemptId);
    }
}
