using Engine;

/// <summary>
/// Karma levels for goods. Both change hands in one stretch of code, so the disk never has the one without the other.
/// </summary>
public sealed class KarmaTrade(KarmaManager karma)
{
    /// <summary>False, and nothing has changed, when he can't pay or there is nothing to hand over.</summary>
    /// <param name="handOver">Writes the goods into the save; false when they can't be had after all.</param>
    /// <param name="feel">Once they are his. Whatever fails there, they stay.</param>
    public bool TryBuy(int price, Func<bool> handOver, Action? feel = null)
    {
        if (!karma.TrySpendKarmaPoints(price, save: false, emitEvent: false))
            return false;
        bool isBought = false;
        try
        {
            isBought = handOver();
        }
        finally
        {
            if (!isBought)
                karma.RefundKarmaPointsSyncRunSave(price);
        }
        if (!isBought)
            return false;
        if (AchievementManager.IsNormalModeAchievementRun())
            AchievementManager.Instance.UpdateProgress(AchievementTriggerType.TradeWithHazel, 1);
        SaveLoadDataManager.Instance.SaveCheckpoint(SaveMode.MetaOnly, immediate: true);
        try
        {
            feel?.Invoke();
        }
        catch (Exception problem)
        {
            Log.Error("[karma] what was bought isn't felt yet", problem);
        }
        karma.NotifyKarmaChanged();
        karma.NotifyShopStateChanged();
        return true;
    }
}
