using OutGame.Backend;

/// <summary>Tells the server that the hero was revived for an advertisement. The key says everything.</summary>
sealed class ReviveAdMessage : Message
{
    public override async Task<ExecuteResult> Send(QueueItem item, CancellationToken ct)
    {
        WalletReviveAdResponse answer = await BackendClients.Wallet.UseReviveAdAsync(
            new() { idempotencyKey = item.idempotencyKey },
            ct
        );
        ReviveAds.Take(answer);
        if (answer.ok)
            return ExecuteResult.Success;
        item.NoteRefusal(answer.error);
        return ExecuteResult.Rejected;
    }

    /// <summary>The hero has gone on fighting long ago, so the revive counts all the same.</summary>
    public override Task Undo(QueueItem item) => Task.CompletedTask;
}
