/// <summary>The names that nobody here calls, and others may.</summary>
public sealed partial class PopupCanvasManager
{
    /// <summary>Null as long as no karma level was reached.</summary>
    public KarmaSelectUI? karmaSelectPopup => FindPopup<KarmaSelectUI>();

    public void ShowInternetDisconnectAndRestart(string reason) => connection.ShowDisconnectAndRestart(reason);

    public bool OpenTutorialQuestContentsPopup() => newContent.Open(newContent.quest);

    public bool IsCampaignStageSelectionPopupOpen => CampaignMap is { IsOpen: true };

    public void CloseCampaignStageSelectionPopup() => CampaignMap?.Close();

    public bool IsSatietyChargePopupOpen => satietyChargePopup is { IsOpen: true };

    public void RequestRestoreEventModePopupAfterChildClose() => modes.Restore();

    public void ShowBorderBlockadeRaidRecord() => raidRecord.Show();

    public void RefreshBorderBlockadeRaidRecord() => raidRecord.Refresh();

    /// <summary>Asks how many of an offer.</summary>
    /// <param name="onConfirmAsync">Gets the number. False, and the question stays.</param>
    /// <param name="onClosed">Called whatever the player has answered.</param>
    public void OpenExchangeConfirmPopup(
        string exchangeId,
        Func<int, Task<bool>> onConfirmAsync,
        int preferredQuantity = 1,
        Action? onClosed = null
    ) => Popups.Get<ExchangeConfirmPopupUI>().PrepareAndOpen(exchangeId, onConfirmAsync, preferredQuantity, onClosed);

    /// <summary>Asks how many of something that another screen sells.</summary>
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
