/*
 * Turns queued stone and hidden-mine items into server calls, and each answer into an
 * ExecuteResult for the queue. A payload that fails its range check is dead-lettered before the
 * server is asked. Each request carries the item's idempotencyKey, so an item that is sent again
 * is sent under the same key. What the answer tells is written to StoneManager or
 * HiddenMineLocalState before the result is returned, and in the mine calls this happens for
 * refusals too.
 */
using Engine;
using static OutGame.Backend.DurableOutboundQueue;

namespace OutGame.Backend;

/// <summary>Tells the server of stones, and of the hidden mine in which they are found.</summary>
static class StoneCalls
{
    static IStoneBackendClient Stones => BackendClients.Stone;

    public static async Task<ExecuteResult> Add(QueueItem item, StoneAddPayload said, CancellationToken ct)
    {
        // Sending the same payload again can't make an id below 1 valid, so the item is given up
        // here instead of being retried.
        if (said.itemId < 1)
            return ExecuteResult.DeadLetter;
        StoneManager stones = StoneManager.Instance;
        // The request and the writing of its list go to InTurn as one callback, so both belong to
        // the same turn. Applying the list after the await would put it outside that turn.
        StoneMutationResponse answer = await stones.InTurn(async () =>
        {
            StoneMutationResponse told = await Stones.AddAsync(
                new()
                {
                    itemId = said.itemId,
                    rarity = said.rarity,
                    subOptions = said.subOptions,
                    idempotencyKey = item.idempotencyKey,
                },
                ct
            );
            // A list is needed as well as ok: an answer with null items would leave nothing to
            // replace the local list with.
            if (told is { ok: true, items: { } items })
                stones.ApplyServerList(StoneService.MapFirebaseEntries(items), save: true, markNewInventoryPin: true);
            return told;
        });
        if (answer is { ok: true, items: not null })
            return ExecuteResult.Success;
        bool isFull = answer.error == "ERR_INVENTORY_FULL";
        // DurableOutboundQueue.IsWaitingForRoom looks for this error.
        item.lastError = answer.error;
        Log.Warning(
            "[DurableOutboundQueue] "
                + $"{(isFull ? "StoneAdd waiting for inventory space" : $"StoneAdd rejected error={answer.error}")} "
                + $"itemId={said.itemId} idem={ShortKey(item.idempotencyKey)}"
        );
        // Reached without a usable list. An answer with ok but null items is retried, and so is a
        // full inventory, which can change once the player makes room. Other errors end the item.
        return answer.ok || isFull ? ExecuteResult.Retry : ExecuteResult.DeadLetter;
    }

    public static async Task<ExecuteResult> Pickaxe(
        QueueItem item,
        StoneHiddenMineSpendPickaxePayload said,
        CancellationToken ct
    )
    {
        if (said.amount < 1)
            return ExecuteResult.DeadLetter;
        HiddenMineStateResponse answer = await Stones.HiddenMineSpendPickaxeAsync(
            new() { amount = said.amount, idempotencyKey = item.idempotencyKey },
            ct
        );
        HiddenMineLocalState.ApplyServerState(answer, forcePickaxeMirror: false);
        // Too few pickaxes also finishes the item: the server's state has just been applied, and
        // sending the same amount again would bring nothing new.
        return answer.ok || answer.error == "INSUFFICIENT_PICKAXE" ? ExecuteResult.Success : ExecuteResult.DeadLetter;
    }

    public static async Task<ExecuteResult> MineFloor(
        QueueItem item,
        StoneHiddenMineClearFloorPayload said,
        CancellationToken ct
    )
    {
        // Floor 0 is valid here, unlike an amount of 0 in Pickaxe.
        if (said.expectedFloor < 0)
            return ExecuteResult.DeadLetter;
        HiddenMineStateResponse answer = await Stones.HiddenMineClearFloorAsync(
            new() { expectedFloor = said.expectedFloor, idempotencyKey = item.idempotencyKey },
            ct
        );
        // An answer with ok false but idempotent true counts as accepted, since the floor was
        // settled by an earlier send of this key.
        bool isAccepted = answer.ok || answer.idempotent;
        // Must come before the state: while a cleared floor is still expected, the server's lower floor isn't taken.
        HiddenMineLocalState.NotifyFloorClearSettled(isAccepted);
        HiddenMineLocalState.ApplyServerState(answer, forcePickaxeMirror: false);
        if (isAccepted)
            return ExecuteResult.Success;
        Log.Warning($"[DurableOutboundQueue] HiddenMine clear floor rejected error={answer.error}");
        return ExecuteResult.DeadLetter;
    }
}
