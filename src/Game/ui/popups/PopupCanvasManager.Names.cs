/// <summary>Members that nothing in this game calls. They are there for others who build on it.</summary>
public sealed partial class PopupCanvasManager
{
    /// <summary>Null as long as no karma level was reached.</summary>
    public KarmaSelectUI? karmaSelectPopup => FindPopup<KarmaSelectUI>();

    public void ShowInternetDisconnectAndRestart(string reason) => connection.ShowDisconnectAndRestart(reason);

    public bool OpenTutorialQuestContentsPopup() => newContent.Open(newContent.quest);

    public void CloseDungeonEnterPopup()
    {
        FindPopup<DungeonEnterPopupUI>()?.Close();
        MarkDungeonEnterPopupClosed();
    }

    public bool IsCampaignStageSelectionPopupOpen => CampaignMap is { IsOpen: true };

    public void CloseCampaignStageSelectionPopup() => CampaignMap?.Close();

    public bool IsSatietyChargePopupOpen => satietyChargePopup is { IsOpen: true };

    public void RequestRestoreEventModePopupAfterChildClose() => modes.Restore();

    public void ShowBorderBlockadeRaidRecord() => raidRecord.Show();

    public void RefreshBorderBlockadeRaidRecord() => raidRecord.Refresh();

    /// <summary>Asks how many of an offer the player wants.</summary>
    /// <param name="onConfirmAsync">Gets the number. If it returns false, the question stays open.</param>
    /// <param name="onClosed">Called in any case, whatever the player has answered.</param>
    public void OpenExchangeConfirmPopup(
        string exchangeId,
        Func<int, Task<bool>> onConfirmAsync,
        int preferredQuantity = 1,
        Action? onClosed = null
    ) => Popups.Get<ExchangeConfirmPopupUI>().PrepareAndOpen(exchangeId, onConfirmAsync, preferredQuantity, onClosed);

    /// <summary>Asks how many the player wants of something that another screen sells.</summary>
    public void OpenExchangeConfirmPopupForDirectPurchase(
        Item costItem,
        Item rewardItem,
        int unitCost,
        int ownedCostAmount,
        int remainingPurchaseCount,
        Func<int, Task<bool>> onConfirmAsync,
        int preferredQuantity = 1,
        int maxSelectableQuantity = int.MaxValue
    ) =>
        Popups
            .Get<ExchangeConfirmPopupUI>()
            .PrepareAndOpenDirectPurchase(
                costItem,
                rewardItem,
                unitCost,
                ownedCostAmount,
                remainingPurchaseCount,
                onConfirmAsync,
                preferredQuantity,
                maxSelectableQuantity
            );
}
