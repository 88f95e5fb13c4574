using Engine;

/// <summary>
/// Sells goods for karma levels. Nothing is saved between payment and delivery, so no save holds one without the other.
/// </summary>
public sealed class KarmaTrade(KarmaManager karma)
{
    /// <summary>False, and nothing has changed, when the player can't pay or the goods can't be had.</summary>
    /// <param name="handOver">Writes the goods into the save; false when they can't be had after all.</param>
    /// <param name="feel">Called after the purchase, which stays even when this call fails.</param>
    public bool TryBuy(int price, Func<bool> handOver, Action feel)
    {
        if (!karma.TrySpendKarmaPoints(price, save: false, emitEvent: false) || !TryHandOver(price, handOver))
            return false;
        if (AchievementManager.IsNormalModeAchievementRun())
            AchievementManager.Instance.UpdateProgress(AchievementTriggerType.TradeWithHazel, 1);
        SaveLoadDataManager.Instance.SaveCheckpoint(SaveMode.MetaOnly, immediate: true);
        try
        {
            feel();
        }
        catch (Exception problem)
        {
            Log.Error("[karma] what was bought isn't felt yet", problem);
        }
        karma.NotifyKarmaChanged();
        karma.NotifyShopStateChanged();
        return true;
    }

    /// <summary>Gives the price back when the goods can't be had, or when handing them over fails.</summary>
    bool TryHandOver(int price, Func<bool> handOver)
    {
        bool isDone = false;
        try
        {
            return isDone = handOver();
        }
        finally
        {
            if (!isDone)
                karma.RefundKarmaPointsSyncRunSave(price);
        }
    }
}
