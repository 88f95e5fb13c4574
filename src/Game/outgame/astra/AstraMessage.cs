using Engine;
using OutGame.Analytics;
using OutGame.Backend;
using Payload = OutGame.Backend.DurableOutboundQueue.AstraUpgradeStatPayload;

/// <summary>Tells the server of a level that was bought at Astra's.</summary>
sealed class AstraMessage : MessageWith<Payload>
{
    /// <summary>Its price is noted by <see cref="UntoldChanges.ExpectSeeds"/>.</summary>
    public override (string What, int Amount)? ChangeOf(QueueItem item) => (UntoldChanges.Seeds, 0);

    public override bool TryCorrect(QueueItem item)
    {
        if (item.Payload<Payload>() is not { } said)
            return false;
        said.statType = NameOf(said.statType);
        item.payloadJson = Game.Own<WireJson>().Write(said);
        return IsStat(said.statType);
    }

    /// <summary>The player has seen the level as bought, so he reads why it goes.</summary>
    public override Task Undo(QueueItem item)
    {
        Refusals.TellUnpaid(item.lastError);
        AstraManager.Instance.SyncFromServerInBackground("queue_rejected");
        return Task.CompletedTask;
    }

    protected override async Task<ExecuteResult> Send(QueueItem item, Payload said, CancellationToken ct)
    {
        // Older releases have stored other names.
        string stat = NameOf(said.statType);
        if (!IsStat(stat))
        {
            Log.Error($"[queue] {item.type} names no stat: {said.statType}");
            return ExecuteResult.DeadLetter;
        }
        (AstraUpgradeStatResponse answer, ReadTicket asked) = await Hear(
            BackendClients.Astra.UpgradeStatAsync(new() { statType = stat, idempotencyKey = item.idempotencyKey }, ct)
        );
        if (answer.ok)
        {
            UntoldChanges.MarkTold(item);
            AstraManager.Instance.ApplyAstraUpgradeServerResult(answer, asked);
        }
        else
            item.NoteRefusal(answer.error);
        RetentionTelemetry.OnAstraUpgradeServerResult(item.uid, item.idempotencyKey, answer.ok, answer.error);
        return answer.ok ? ExecuteResult.Success : ExecuteResult.DeadLetter;
    }

    /// <summary>The server's name for a stat.</summary>
    static string NameOf(string said) =>
        said.Trim().ToLowerInvariant() switch
        {
            "attack" or "atk" => "attack",
            "hp" or "health" => "hp",
            var other => other,
        };

    static bool IsStat(string name) => name is "attack" or "hp";
}
