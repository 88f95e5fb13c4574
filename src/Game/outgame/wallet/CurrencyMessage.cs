using Engine;
using OutGame.Backend;
using static OutGame.Backend.DurableOutboundQueue;

/// <summary>Tells the server of currencies that were earned or spent.</summary>
sealed class CurrencyMessage : MessageWith<WalletMutateCurrencyPayload>
{
    public override (string What, int Amount)? ChangeOf(QueueItem item) =>
        item.Payload<WalletMutateCurrencyPayload>() is { } said ? (said.currency, said.delta) : null;

    public override Task Undo(QueueItem item) => UserCurrencyManager.Instance.Currencies.Read();

    protected override async Task<ExecuteResult> Send(
        QueueItem item,
        WalletMutateCurrencyPayload said,
        CancellationToken ct
    )
    {
        (WalletMutateCurrencyResponse answer, RewardSettlement.ReadTicket asked) = await Hear(
            BackendClients.Wallet.MutateCurrencyAsync(
                new()
                {
                    currency = said.currency,
                    delta = said.delta,
                    reason = said.reason,
                    idempotencyKey = item.idempotencyKey,
                },
                ct
            )
        );
        // A refusal that doesn't tell the balance counts as no answer.
        if (answer is { ok: false, entries: null })
            return ExecuteResult.Retry;
        UntoldChanges.MarkTold(item);
        UserCurrencyManager.Instance.Currencies.Take(answer, asked).Watch("reading the purse");
        if (!answer.ok)
            item.NoteRefusal(error: "");
        // Done in any case, since the answer tells the true balance.
        return ExecuteResult.Success;
    }
}
