/*
 * Carries a queued gain or loss of special-mode keys to the server and brings the counts it
 * answers into the purse. The stored name of the key may be an old one, so it is looked up through
 * KeyKind before anything is sent. The type of the queue item, not the sign of the amount, tells
 * spending from winning.
 */
using Engine;
using OutGame.Backend;
using Payload = OutGame.Backend.DurableOutboundQueue.WalletKeyMutationPayload;

/// <summary>Tells the server of keys for special modes that were won or spent.</summary>
sealed class KeyMessage : CountMessage<Payload, WalletKeyResponse>
{
    /// <summary>
    /// False leaves the payload untouched, when it can't be read or names no kind. A stored
    /// "golden_key" or "GoldenKey" is replaced by the server's name.
    /// </summary>
    public override bool TryCorrect(QueueItem item)
    {
        if (item.Payload<Payload>() is not { } said || KeyKind.Find(said.keyType) is not { } kind)
            return false;
        said.keyType = kind.Name;
        item.payloadJson = Game.Own<WireJson>().Write(said);
        return true;
    }

    /// <summary>
    /// Adds nothing back by itself: the counts read from the server replace the local ones.
    /// </summary>
    public override Task Undo(QueueItem item) => UserCurrencyManager.Instance.Keys.Read();

    /// <summary>
    /// The payload holds a positive amount either way, so 3 spent keys become -3 here.
    /// </summary>
    protected override (string What, int Amount) ChangeOf(QueueItem item, Payload said) =>
        (said.keyType, IsSpent(item) ? -said.amount : said.amount);

    protected override Task<ExecuteResult> Send(QueueItem item, Payload said, CancellationToken ct)
    {
        // Ask relies on this check, since it uses the kind without testing for null.
        if (KeyKind.Find(said.keyType) is not null)
            return base.Send(item, said, ct);
        Log.Error($"[queue] {item.type} names no key: {said.keyType}");
        return Task.FromResult(ExecuteResult.DeadLetter);
    }

    protected override Task<WalletKeyResponse> Ask(QueueItem item, Payload said, CancellationToken ct)
    {
        var request = new WalletKeyMutationRequest
        {
            // Older releases have stored other names.
            keyType = KeyKind.Find(said.keyType)!.Name, // Nothing else is sent.
            amount = said.amount,
            source = said.source,
            idempotencyKey = item.idempotencyKey,
        };
        return IsSpent(item)
            ? BackendClients.Wallet.SpendKeyAsync(request, ct)
            : BackendClients.Wallet.AddKeyAsync(request, ct);
    }

    protected override bool TellsCount(WalletKeyResponse answer) => answer.ok || answer.error.Length > 0;

    protected override ExecuteResult Take(QueueItem item, WalletKeyResponse answer, ReadTicket asked)
    {
        // No granted change is passed, because the known count already includes it.
        UserCurrencyManager.Instance.Keys.TakeChange(answer, asked);
        if (!answer.ok)
            item.NoteRefusal(answer.error);
        // Done in any case, since the answer tells the true number.
        return ExecuteResult.Success;
    }

    static bool IsSpent(QueueItem item) => item.type == QueueItemType.WalletSpendKey;
}
