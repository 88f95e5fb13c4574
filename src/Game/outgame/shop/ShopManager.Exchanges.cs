using Engine;
using OutGame.Auth;
using OutGame.Backend;

/// <summary>What the exchange shop does with the server's answers.</summary>
public partial class ShopManager
{
    const float MessageSeconds = 2;

    static ExchangeSettlement Exchanges => Game.Own<ExchangeSettlement>();

    /// <summary>Whether it is still the account that asked.</summary>
    /// <param name="queueItem">Left out, it belongs to nobody else.</param>
    public static bool IsExpectedExchangeAccountActive(int expectedAccountGeneration, string? expectedAccountUid, QueueItem? queueItem) =>
        expectedAccountGeneration == AccountScopedCacheCoordinator.CurrentGeneration && (expectedAccountUid ?? "") == PurseCalls.Uid && (string.IsNullOrEmpty(queueItem?.uid) || queueItem.uid == PurseCalls.Uid);

    /// <summary>Says why nothing came of it. That the day's last one is gone the shop shows by itself.</summary>
    public static void HandleExchangeQueueRejected(string? error, ItemIDType costItemType)
    {
        if (error == "ERR_PURCHASE_LIMIT") return;
        string? shortage = error is "ERR_INSUFFICIENT_CURRENCY" or "FAILED_PRECONDITION" ? ShortageOf(costItemType) : null;
        PopupCanvasManager.InstanceOrNone?.ShowSystemMessage(shortage ?? "UI_PurchaseFailed_Info", MessageSeconds);
    }

    // The offers come with the shop's pages, and so does what is left of each.

    public void ApplyExchangePurchaseStateFromServer(string exchangeId, ShopExecuteExchangeResponseFb resp) { }
    public void RevertOptimisticExchangePurchaseLocal(string exchangeId, int quantity) { }

    public Task HandleExchangeQueueSuccessAsync(ShopExecuteExchangePayload payload, ShopExecuteExchangeResponseFb resp, QueueItem queueItem, int expectedAccountGeneration, string expectedAccountUid) =>
        IsExpectedExchangeAccountActive(expectedAccountGeneration, expectedAccountUid, queueItem) ? Exchanges.TakeOver(payload, queueItem) : Task.CompletedTask;

    /// <param name="resp">Null without an answer.</param>
    public Task HandleExchangeQueueRejectedAsync(ShopExecuteExchangePayload payload, ShopExecuteExchangeResponseFb? resp, int expectedAccountGeneration, string expectedAccountUid) =>
        IsExpectedExchangeAccountActive(expectedAccountGeneration, expectedAccountUid, null) ? ExchangeSettlement.ReadAnew(payload) : Task.CompletedTask;

    /// <summary>Null where the shop has no words for it.</summary>
    static string? ShortageOf(ItemIDType cost) => cost switch
    {
        ItemIDType.UniversalFragment => "UI_NotEnoughOmniShard_Text",
        ItemIDType.SkinTicket => "UI_NotEnoughFashionTicket_Text",
        ItemIDType.EventCoin => "UI_NotEnoughShiningSeashell",
        ItemIDType.BorderBlockadeSeason1Coin => "UI_NotEnoughBoundaryBlockadeToken",
        _ when cost.ToString().StartsWith("Fragment", StringComparison.Ordinal) => "UI_NoExistenceShard_Name",
        _ => null,
    };
}
