/*
 * Sends the spent amount with the queue item's own key and age, then takes over the mine state in
 * the answer, even if the spending was refused.
 */
using OutGame.Backend;
using Payload = OutGame.Backend.DurableOutboundQueue.StoneHiddenMineSpendPickaxePayload;

/// <summary>Tells the server of pickaxes that were worn out in the hidden mine.</summary>
sealed class PickaxeMessage : MineMessage<Payload>
{
    protected override async Task<ExecuteResult> Send(QueueItem item, Payload said, CancellationToken ct)
    {
        // An amount below 1 is dropped before the server is asked.
        if (said.amount < 1)
            return ExecuteResult.DeadLetter;
        HiddenMineStateResponse answer = await BackendClients.Stone.HiddenMineSpendPickaxeAsync(
            new()
            {
                amount = said.amount,
                idempotencyKey = item.idempotencyKey,
                secondsAgo = item.SecondsAgo(),
            },
            ct
        );
        HiddenMineLocalState.ApplyServerState(answer, forcePickaxeMirror: false);
        // Too few pickaxes on the server also ends the message as a success; other refusals are
        // dead-lettered.
        return answer.ok || answer.error == "INSUFFICIENT_PICKAXE" ? ExecuteResult.Success : ExecuteResult.DeadLetter;
    }
}
