using OutGame.Backend;
using Payload = OutGame.Backend.DurableOutboundQueue.WalletMutatePersistentCurrencyPayload;

/// <summary>Tells the server of goods that the account collects, such as chocolate, won or used up.</summary>
sealed class CollectedMessage : CountMessage<Payload, WalletPersistentStateResponse>
{
    public override Task Undo(QueueItem item) => KarmaManager.TrySyncPersistentAuthorityFromFirebaseAsync(save: true);

    protected override (string What, int Amount) ChangeOf(QueueItem item, Payload said) => (said.field, said.delta);

    protected override async Task<WalletPersistentStateResponse> Ask(QueueItem item, Payload said, CancellationToken ct)
    {
        // Never cancelled: the server may have counted the change already, and would only repeat its outdated answer.
        WalletPersistentStateResponse answer = await BackendClients.Wallet.MutatePersistentCurrencyAsync(
            new()
            {
                field = said.field,
                delta = said.delta,
                reason = said.reason,
                idempotencyKey = item.idempotencyKey,
            },
            CancellationToken.None
        );
        item.lastError = answer.error;
        return answer;
    }

    protected override bool TellsCount(WalletPersistentStateResponse answer) => answer.ok;

    protected override ExecuteResult Take(QueueItem item, WalletPersistentStateResponse answer, ReadTicket asked)
    {
        KarmaShopRecords.Take(answer, asked);
        if (ChangeOf(item) is var (field, _))
            RewardSettlement.MarkExact(RewardSettlement.PersistentBarrierKey(field));
        return ExecuteResult.Success;
    }
}
