/*
 * Sends a queued exchange to the server and applies the answer to the pending exchanges and the
 * shop. Send makes the call and hands the answer to Settle, which either accepts the exchange and
 * starts TakeOver, or refuses it and starts TakeBack. Undo goes through Drop, which has no answer
 * to work with. TakeOver and TakeBack run on unawaited, so a returned outcome doesn't mean that
 * the shop has finished.
 */
using Engine;
using OutGame.Auth;
using OutGame.Backend;
using static OutGame.Backend.ExchangePendingOverlay;

/// <summary>
/// Tells the server of an exchange that the player sees as done (<see cref="PendingExchanges"/>). The answer replaces
/// that by what the server says.
/// </summary>
sealed class ExchangeMessage : MessageWith<ShopExecuteExchangePayload>
{
    static PendingExchanges Exchanges => Game.Own<PendingExchanges>();

    /// <summary>Ends an exchange that the server has answered.</summary>
    /// <param name="account">The account that has asked, like its uid. Nothing is ended for another one.</param>
    public static ReconcileOutcome Settle(QueueItem item, ShopExecuteExchangeResponseFb answer, int account, string uid)
    {
        if (item.Payload<ShopExecuteExchangePayload>() is not { } exchange)
            return ReconcileOutcome.Rejected;
        // Checked before anything is changed, so after a switch of accounts the answer touches
        // neither the shop nor the pending exchanges.
        if (!ExchangeOrders.IsOfWhoPlays(account, uid, item))
            return ReconcileOutcome.Retry;
        ShopManager shop = ShopManager.Instance;
        shop.Exchange.Take(answer, exchange.exchangeId);
        // A repeated exchange was done before, whatever the answer says now.
        if (answer.ok || answer.idempotent)
        {
            // Must come before TakeOver, which can reach CountCost for this item before its first
            // await.
            Exchanges.Accept(item, exchange);
            Exchanges.Tell();
            shop.Orders.TakeOver(exchange, answer, item).Watch("taking over an exchange");
            return answer.idempotent ? ReconcileOutcome.AlreadyDone : ReconcileOutcome.Committed;
        }
        Exchanges.Refuse(item);
        ExchangeOrders.TellRefusal(answer.error, (ItemIDType)exchange.costItemIdType);
        shop.Orders.TakeBack(exchange, answer).Watch("taking an exchange back");
        // Comes after TakeBack has started, so a balance in the answer is already taken over when
        // listeners are told.
        Exchanges.Tell();
        return ReconcileOutcome.Rejected;
    }

    /// <summary>Drops an exchange that will never be done.</summary>
    public static void Drop(QueueItem item)
    {
        Exchanges.Refuse(item);
        Refusals.TellUnpaid();
        if (item.Payload<ShopExecuteExchangePayload>() is { } exchange)
            ShopManager.Instance.Orders.TakeBack(exchange, told: null).Watch("taking an exchange back");
        Exchanges.Tell();
    }

    public override IEnumerable<ItemIDType> ShownOf(QueueItem item) => Exchanges.ShownOf(item);

    public override Task Undo(QueueItem item)
    {
        Drop(item);
        return Task.CompletedTask;
    }

    protected override async Task<ExecuteResult> Send(
        QueueItem item,
        ShopExecuteExchangePayload said,
        CancellationToken ct
    )
    {
        // A blank id or a quantity of 0 ends here, without a call to the server.
        if (string.IsNullOrWhiteSpace(said.exchangeId) || said.quantity < 1)
            return ExecuteResult.DeadLetter;
        // Read before the await, so that Settle can notice a switch of accounts during the call.
        int account = AccountScopedCacheCoordinator.CurrentGeneration;
        ShopExecuteExchangeResponseFb answer = await BackendClients.Shop.ExecuteShopExchangeAsync(
            new()
            {
                exchangeId = said.exchangeId,
                pageId = said.pageId,
                currencyAccountId = said.currencyAccountId,
                quantity = said.quantity,
                idempotencyKey = item.idempotencyKey,
                appVersion = Application.Version,
                secondsAgo = item.SecondsAgo(),
            },
            ct
        );
        // A refusal counts as Success too: Settle has already handled it, and only Retry keeps the
        // message for later.
        return Settle(item, answer, account, item.uid) == ReconcileOutcome.Retry
            ? item.TryLater(answer.error)
            : ExecuteResult.Success;
    }

    /// <summary>
    /// FAILED_PRECONDITION with ERR_EXCHANGE_CLOSED is final, for example. With a disabled feature,
    /// the base rule alone decides.
    /// </summary>
    protected override bool IsForGood(BackendApiException refusal) =>
        base.IsForGood(refusal)
        || !refusal.IsFeatureDisabledError
            && refusal.Code == "FAILED_PRECONDITION"
            && (
                refusal.DetailCode.StartsWith("ERR_EXCHANGE_", StringComparison.Ordinal)
                || refusal.DetailCode is "ERR_UNSUPPORTED_COST" or "ERR_INSUFFICIENT_CURRENCY"
            );
}
