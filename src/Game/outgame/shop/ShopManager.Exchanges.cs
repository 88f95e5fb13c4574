using OutGame.Auth;
using OutGame.Backend;

/// <summary>
/// The exchange shop. <see cref="ExchangeCatalogue"/> knows its pages, and <see cref="ExchangeOrders"/> makes the
/// exchanges.
/// </summary>
public partial class ShopManager
{
    public ExchangeCatalogue Exchange { get; } = new();
    public ExchangeOrders Orders { get; }

    /// <summary>Raised for other pages, another balance, or fewer left of something.</summary>
    public event Action? OnExchangeShopConfigChanged
    {
        add => Exchange.Changed += value;
        remove => Exchange.Changed -= value;
    }

    public IReadOnlyList<ExchangeShopPageData> ExchangeShopPages => Exchange.Pages;

    /// <param name="forceRefresh">False takes an earlier answer of the day.</param>
    public Task<bool> RefreshExchangeShopConfigAsync(bool forceRefresh) => Exchange.Refresh(forceRefresh);

    /// <summary>
    /// Gives the player the reward at once. False, and nothing has changed, when the offer doesn't allow it.
    /// </summary>
    public Task<bool> ExecuteExchangeAsync(
        ExchangeShopItemData costData,
        ExchangeShopItemData rewardData,
        int quantity
    ) => Orders.Make(costData, rewardData, quantity);

    /// <summary>Whether the account that asked still plays.</summary>
    /// <param name="queueItem">Null checks the account alone.</param>
    public static bool IsExpectedExchangeAccountActive(
        int expectedAccountGeneration,
        string expectedAccountUid,
        QueueItem? queueItem
    ) =>
        expectedAccountGeneration == AccountScopedCacheCoordinator.CurrentGeneration
        && expectedAccountUid == AuthRuntimeContext.Uid
        && (string.IsNullOrEmpty(queueItem?.uid) || queueItem.uid == AuthRuntimeContext.Uid);

    /// <summary>
    /// Tells the player why nothing was exchanged. The server may answer at the title, which has no messages.
    /// </summary>
    public static void HandleExchangeQueueRejected(string error, ItemIDType costItemType)
    {
        if (error is "ERR_INSUFFICIENT_CURRENCY" or "FAILED_PRECONDITION")
            Price.TellShortage(costItemType);
        else
            PopupCanvasManager.InstanceOrNone?.ShowSystemMessage(
                Refusals.Find(error) ?? "UI_PurchaseFailed_Info",
                SystemMessages.ShortSeconds
            );
    }

    public void ApplyExchangePurchaseStateFromServer(string exchangeId, ShopExecuteExchangeResponseFb resp) =>
        Exchange.Take(resp, exchangeId);

    public Task HandleExchangeQueueSuccessAsync(
        ShopExecuteExchangePayload payload,
        ShopExecuteExchangeResponseFb resp,
        QueueItem queueItem,
        int expectedAccountGeneration,
        string expectedAccountUid
    ) =>
        IsExpectedExchangeAccountActive(expectedAccountGeneration, expectedAccountUid, queueItem)
            ? Orders.TakeOver(payload, resp, queueItem)
            : Task.CompletedTask;

    /// <param name="resp">Null without an answer.</param>
    public Task HandleExchangeQueueRejectedAsync(
        ShopExecuteExchangePayload payload,
        ShopExecuteExchangeResponseFb? resp,
        int expectedAccountGeneration,
        string expectedAccountUid
    ) =>
        IsExpectedExchangeAccountActive(expectedAccountGeneration, expectedAccountUid, null)
            ? Orders.TakeBack(payload, resp)
            : Task.CompletedTask;
}
