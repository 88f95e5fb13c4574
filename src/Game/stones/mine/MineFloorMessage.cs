using OutGame.Backend;
using Payload = OutGame.Backend.DurableOutboundQueue.StoneHiddenMineClearFloorPayload;

/// <summary>Tells the server of a floor that was cleared in the hidden mine.</summary>
sealed class MineFloorMessage : MineMessage<Payload>
{
    protected override async Task<ExecuteResult> Send(QueueItem item, Payload said, CancellationToken ct)
    {
        if (said.expectedFloor < 0)
            return ExecuteResult.DeadLetter;
        HiddenMineStateResponse answer = await BackendClients.Stone.HiddenMineClearFloorAsync(
            new() { expectedFloor = said.expectedFloor, idempotencyKey = item.idempotencyKey },
            ct
        );
        bool isAccepted = answer.ok || answer.idempotent;
        // Must come before the state: while a cleared floor is still expected, the server's lower floor isn't taken.
        HiddenMineLocalState.NotifyFloorClearSettled(isAccepted);
        HiddenMineLocalState.ApplyServerState(answer, forcePickaxeMirror: false);
        if (isAccepted)
            return ExecuteResult.Success;
        item.NoteRefusal(answer.error);
        return ExecuteResult.DeadLetter;
    }
}
