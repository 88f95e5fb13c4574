using Engine;

namespace OutGame.Backend;

/// <summary>The server's own balance comes with the next look at the purse.</summary>
sealed class MutateCurrencyCall : IQueuedCall
{
    public async Task<ExecuteResult> SendAsync(QueueItem item, CancellationToken ct)
    {
        DurableOutboundQueue.WalletMutateCurrencyPayload payload = Game.Own<WireJson>().Read<DurableOutboundQueue.WalletMutateCurrencyPayload>(item.payloadJson) ?? new();
        WalletMutateCurrencyResponse answer = await BackendClients.Wallet.MutateCurrencyAsync(new()
        {
            idempotencyKey = item.idempotencyKey, currency = payload.currency, delta = payload.delta, reason = payload.reason,
        }, ct);
        // It can't be repaired by sending it again.
        if (!answer.ok) Log.Warning($"[queue] the server did not change {payload.currency} by {payload.delta}");
        return ExecuteResult.Success;
    }
}
