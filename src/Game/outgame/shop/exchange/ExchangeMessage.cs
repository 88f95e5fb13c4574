using Engine;
using OutGame.Auth;
using OutGame.Backend;

/// <summary>
/// Makes an exchange that the player sees as done. The answer replaces that by what the server says:
/// <see cref="ExchangePendingOverlay"/>.
/// </summary>
sealed class ExchangeMessage : MessageWith<ShopExecuteExchangePayload>
{
    public override IEnumerable<ItemIDType> ShownOf(QueueItem item) => ExchangePendingOverlay.ShownOf(item);

    public override Task Undo(QueueItem item)
    {
        ExchangePendingOverlay.OnExchangeDeadLettered(item);
        return Task.CompletedTask;
    }

    protected override async Task<ExecuteResult> Send(
        QueueItem item,
        ShopExecuteExchangePayload said,
        CancellationToken ct
    )
    {
        if (string.IsNullOrWhiteSpace(said.exchangeId) || said.quantity < 1)
            return ExecuteResult.DeadLetter;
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
            },
            ct
        );
        return
            ExchangePendingOverlay.ResolveFromServer(item, answer, account, item.uid)
            == ExchangePendingOverlay.ReconcileOutcome.Retry
            ? ExecuteResult.Retry
            : ExecuteResult.Success;
    }

    protected override bool IsForGood(BackendApiException refusal) =>
        base.IsForGood(refusal)
        || !refusal.IsFeatureDisabledError
            && refusal.Code == "FAILED_PRECONDITION"
            && (
                refusal.DetailCode.StartsWith("ERR_EXCHANGE_", StringComparison.Ordinal)
                || refusal.DetailCode is "ERR_UNSUPPORTED_COST" or "ERR_INSUFFICIENT_CURRENCY"
            );
}
