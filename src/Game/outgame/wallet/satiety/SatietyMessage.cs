/*
 * Brings a queued gain of satiety to the server and settles this device's count by the reply. The
 * item's key decides the way: if RunRefund can read it, the failed room is reported, otherwise the
 * base class sends the item with the Ask, TellsCount and Take given here.
 */
using OutGame.Backend;
using Payload = OutGame.Backend.DurableOutboundQueue.WalletAddSatietyPayload;

/// <summary>
/// Tells the server of satiety that has come back, also for a run that could not be played (<see cref="RunRefund"/>).
/// </summary>
sealed class SatietyMessage : CountMessage<Payload, WalletSatietyResponse>
{
    /// <summary>
    /// Null for a key that RunRefund can't read, so a plain gain belongs to no run.
    /// </summary>
    public override string? RunOf(QueueItem item) => RunRefund.TryRead(item.idempotencyKey)?.runId;

    public override Task Undo(QueueItem item) => UserCurrencyManager.Instance.Stamina.Read();

    protected override (string What, int Amount) ChangeOf(QueueItem item, Payload said) =>
        (UntoldChanges.Satiety, said.amount);

    protected override Task<ExecuteResult> Send(QueueItem item, Payload said, CancellationToken ct) =>
        RunRefund.TryRead(item.idempotencyKey) is { } failed
            ? RunRefund.Tell(item, failed, ct)
            : base.Send(item, said, ct);

    protected override Task<WalletSatietyResponse> Ask(QueueItem item, Payload said, CancellationToken ct) =>
        BackendClients.Wallet.AddSatietyAsync(
            new()
            {
                amount = said.amount,
                source = said.source,
                idempotencyKey = item.idempotencyKey,
                secondsAgo = item.SecondsAgo(),
            },
            ct
        );

    /// <summary>
    /// A refusal counts too if it names an error; without ok and with an empty error, the answer
    /// tells nothing.
    /// </summary>
    protected override bool TellsCount(WalletSatietyResponse answer) => answer.ok || answer.error.Length > 0;

    protected override ExecuteResult Take(QueueItem item, WalletSatietyResponse answer, ReadTicket asked)
    {
        // Comes before the check of ok, since a refusal can also carry the count, and its error
        // has to reach LastError.
        UserCurrencyManager.Instance.Stamina.TakeChange(answer, asked);
        if (answer.ok)
            return ExecuteResult.Success;
        item.NoteRefusal(answer.error);
        return ExecuteResult.Rejected;
    }
}
