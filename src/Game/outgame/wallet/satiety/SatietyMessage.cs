using OutGame.Backend;
using static OutGame.Backend.DurableOutboundQueue;

/// <summary>
/// Tells the server of satiety that has come back, also for a run that could not be played (<see cref="RunRefund"/>).
/// </summary>
sealed class SatietyMessage : MessageWith<WalletAddSatietyPayload>
{
    public override (string What, int Amount)? ChangeOf(QueueItem item) =>
        item.Payload<WalletAddSatietyPayload>() is { } said ? (UntoldChanges.Satiety, said.amount) : null;

    public override string? RunOf(QueueItem item) => RunRefund.TryRead(item.idempotencyKey)?.runId;

    public override Task Undo(QueueItem item) => UserCurrencyManager.Instance.Stamina.Read();

    protected override async Task<ExecuteResult> Send(
        QueueItem item,
        WalletAddSatietyPayload said,
        CancellationToken ct
    )
    {
        if (RunRefund.TryRead(item.idempotencyKey) is { } failed)
            return await RunRefund.Tell(item, failed, ct);
        (WalletSatietyResponse answer, RewardSettlement.ReadTicket asked) = await Hear(
            BackendClients.Wallet.AddSatietyAsync(
                new()
                {
                    amount = said.amount,
                    source = said.source,
                    idempotencyKey = item.idempotencyKey,
                },
                ct
            )
        );
        // A refusal without a reason counts as no answer.
        if (answer is { ok: false, error: "" })
            return ExecuteResult.Retry;
        UntoldChanges.MarkTold(item);
        UserCurrencyManager.Instance.Stamina.Take(answer, asked);
        if (answer.ok)
            return ExecuteResult.Success;
        item.NoteRefusal(answer.error);
        return ExecuteResult.Rejected;
    }
}
