/*
 * Sends one shop exchange and has ExchangePendingOverlay reconcile the answer with the result
 * already shown. Send gives up an unusable payload before any request. Refusals arrive as
 * exceptions, for which QueueCalls asks IsRefused.
 */
using Engine;
using OutGame.Auth;
using static OutGame.Backend.DurableOutboundQueue;

namespace OutGame.Backend;

/// <summary>
/// Sends exchanges of the shop. The player has already seen the result. When the answer comes,
/// <see cref="ExchangePendingOverlay"/> replaces that by what the server says.
/// </summary>
static class ExchangeCalls
{
    public static async Task<ExecuteResult> Send(QueueItem item, ShopExecuteExchangePayload said, CancellationToken ct)
    {
        if (string.IsNullOrWhiteSpace(said.exchangeId) || said.quantity < 1)
            return ExecuteResult.DeadLetter;
        // Read before the await, so that the overlay can tell if the account has changed while the
        // request was under way.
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
        // Only Retry keeps the item going: all other outcomes count as Success.
        return
            ExchangePendingOverlay.ResolveFromServer(item, answer, account, item.uid)
            == ExchangePendingOverlay.ReconcileOutcome.Retry
            ? ExecuteResult.Retry
            : ExecuteResult.Success;
    }

    /// <summary>
    /// A disabled feature is excluded first, so it isn't taken for a refusal of this exchange,
    /// whatever its codes say.
    /// </summary>
    public static bool IsRefused(BackendApiException refusal) =>
        !refusal.IsFeatureDisabledError
        && refusal.Code == "FAILED_PRECONDITION"
        && (
            refusal.DetailCode.StartsWith("ERR_EXCHANGE_", StringComparison.Ordinal)
            || refusal.DetailCode is "ERR_UNSUPPORTED_COST" or "ERR_INSUFFICIENT_CURRENCY"
        );
}
