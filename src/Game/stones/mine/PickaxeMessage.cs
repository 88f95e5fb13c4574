using OutGame.Backend;
using static OutGame.Backend.DurableOutboundQueue;

/// <summary>Tells the server of pickaxes that were worn out in the hidden mine.</summary>
sealed class PickaxeMessage : MineMessage<StoneHiddenMineSpendPickaxePayload>
{
    protected override async Task<ExecuteResult> Send(
        QueueItem item,
        StoneHiddenMineSpendPickaxePayload said,
        CancellationToken ct
    )
    {
        if (said.amount < 1)
            return ExecuteResult.DeadLetter;
        HiddenMineStateResponse answer = await BackendClients.Stone.HiddenMineSpendPickaxeAsync(
            new() { amount = said.amount, idempotencyKey = item.idempotencyKey },
            ct
        );
        HiddenMineLocalState.ApplyServerState(answer, forcePickaxeMirror: false);
        return answer.ok || answer.error == "INSUFFICIENT_PICKAXE" ? ExecuteResult.Success : ExecuteResult.DeadLetter;
    }
}
