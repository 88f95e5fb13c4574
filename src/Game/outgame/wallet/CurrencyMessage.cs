/*
 * Delivers queued currency changes to the server and takes the balances from its answers into the
 * purse. The payload supplies the currency and delta, and the queue item supplies the key.
 */
using Engine;
using OutGame.Backend;
using Payload = OutGame.Backend.DurableOutboundQueue.WalletMutateCurrencyPayload;

/// <summary>Tells the server of currencies that were earned or spent.</summary>
sealed class CurrencyMessage : CountMessage<Payload, WalletMutateCurrencyResponse>
{
    /// <summary>
    /// Reads the balances from the server instead of subtracting the delta, which could miss other
    /// changes made since.
    /// </summary>
    public override Task Undo(QueueItem item) => UserCurrencyManager.Instance.Currencies.Read();

    protected override (string What, int Amount) ChangeOf(QueueItem item, Payload said) => (said.currency, said.delta);

    protected override Task<WalletMutateCurrencyResponse> Ask(QueueItem item, Payload said, CancellationToken ct) =>
        BackendClients.Wallet.MutateCurrencyAsync(
            new()
            {
                currency = said.currency,
                delta = said.delta,
                reason = said.reason,
                idempotencyKey = item.idempotencyKey,
            },
            ct
        );

    protected override bool TellsCount(WalletMutateCurrencyResponse answer) => answer.ok || answer.entries is not null;

    /// <summary>
    /// Passes no granted amount, because TryChangeAtOnce has already added it to the balance.
    /// Balances are written before TakeChange returns; only a needed reread goes on afterwards.
    /// </summary>
    protected override ExecuteResult Take(QueueItem item, WalletMutateCurrencyResponse answer, ReadTicket asked)
    {
        UserCurrencyManager.Instance.Currencies.TakeChange(answer, asked).Watch("reading the purse");
        if (!answer.ok)
            item.NoteRefusal(error: "");
        // Done in any case, since the answer tells the true balance.
        return ExecuteResult.Success;
    }
}
