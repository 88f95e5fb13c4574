using OutGame.Backend;
using static OutGame.Backend.DurableOutboundQueue;

/// <summary>Tells the server of goods that the account collects, such as chocolate, won or used up.</summary>
sealed class CollectedMessage : MessageWith<WalletMutatePersistentCurrencyPayload>
{
    public override (string What, int Amount)? ChangeOf(QueueItem item) =>
        item.Payload<WalletMutatePersistentCurrencyPayload>() is { } said ? (said.field, said.delta) : null;

    public override Task Undo(QueueItem item) => KarmaManager.TrySyncPersistentAuthorityFromFirebaseAsync(save: true);

    protected override async Task<ExecuteResult> Send(
        QueueItem item,
        WalletMutatePersistentCurrencyPayload said,
        CancellationToken ct
    )
    {
        // Never cancelled: the server may have counted the change already, and would only repeat its outdated answer.
        (WalletPersistentStateResponse answer, RewardSettlement.ReadTicket asked) = await Hear(
            BackendClients.Wallet.MutatePersistentCurrencyAsync(
                new()
                {
                    field = said.field,
                    delta = said.delta,
                    reason = said.reason,
                    idempotencyKey = item.idempotencyKey,
                },
                CancellationToken.None
            )
        );
        item.lastError = answer.error;
        if (!answer.ok)
            return ExecuteResult.Retry;
        UntoldChanges.MarkTold(item);
        KarmaShopRecords.Take(answer, asked);
        RewardSettlement.MarkExact(RewardSettlement.PersistentBarrierKey(said.field));
        return ExecuteResult.Success;
    }
}
