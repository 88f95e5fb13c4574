using Engine;
using OutGame.Backend;
using static OutGame.Backend.DurableOutboundQueue;

/// <summary>Tells the server of keys for special modes that were won or spent.</summary>
sealed class KeyMessage : MessageWith<WalletKeyMutationPayload>
{
    public override (string What, int Amount)? ChangeOf(QueueItem item) =>
        item.Payload<WalletKeyMutationPayload>() is { } said
            ? (said.keyType, IsSpent(item) ? -said.amount : said.amount)
            : null;

    public override bool TryCorrect(QueueItem item)
    {
        if (item.Payload<WalletKeyMutationPayload>() is not { } said || KeyKind.Find(said.keyType) is not { } kind)
            return false;
        said.keyType = kind.Name;
        item.payloadJson = Game.Own<WireJson>().Write(said);
        return true;
    }

    public override Task Undo(QueueItem item) => UserCurrencyManager.Instance.Keys.Read();

    protected override async Task<ExecuteResult> Send(
        QueueItem item,
        WalletKeyMutationPayload said,
        CancellationToken ct
    )
    {
        // Older releases have stored other names.
        if (KeyKind.Find(said.keyType) is not { } kind)
        {
            Log.Error($"[queue] {item.type} names no key: {said.keyType}");
            return ExecuteResult.DeadLetter;
        }
        var request = new WalletKeyMutationRequest
        {
            keyType = kind.Name,
            amount = said.amount,
            source = said.source,
            idempotencyKey = item.idempotencyKey,
        };
        (WalletKeyResponse answer, RewardSettlement.ReadTicket asked) = await Hear(
            IsSpent(item)
                ? BackendClients.Wallet.SpendKeyAsync(request, ct)
                : BackendClients.Wallet.AddKeyAsync(request, ct)
        );
        // A refusal without a reason counts as no answer.
        if (answer is { ok: false, error: "" })
            return ExecuteResult.Retry;
        UntoldChanges.MarkTold(item);
        UserCurrencyManager.Instance.Keys.Take(answer, asked);
        if (!answer.ok)
            item.NoteRefusal(answer.error);
        // Done in any case, since the answer tells the true number.
        return ExecuteResult.Success;
    }

    static bool IsSpent(QueueItem item) => item.type == QueueItemType.WalletSpendKey;
}
