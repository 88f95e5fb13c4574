using OutGame.Auth;
using OutGame.Backend;

/// <summary>Breaks stones up into shards.</summary>
public sealed class StoneBreaking(OwnedStones stones, StoneLine line)
{
    public const int Failed = -1;

    /// <summary>The stone is gone from the bag at once. False for one that is set, protected or not there.</summary>
    public bool TryBegin(string id, out OptimisticDisassembleSnapshot? snapshot)
    {
        snapshot = null;
        int place = stones.Loose.FindIndex(stone => stone.InstanceID == id);
        if (place < 0 || stones.Loose[place].IsProtected)
            return false;
        snapshot = new(stones.Loose[place], place);
        stones.Unconfirmed.Make(() => stones.Lose(id), NameOf(id));
        stones.TellInventory();
        return true;
    }

    /// <summary>Puts the stone back where it lay. False when the server's list has already settled that.</summary>
    public bool Restore(OptimisticDisassembleSnapshot? snapshot)
    {
        if (snapshot?.Instance is not { } stone)
            return false;
        bool isAwaited = stones.Unconfirmed.Forget(NameOf(stone.InstanceID));
        if (stones.Find(stone.InstanceID) is not null)
            return true;
        if (!isAwaited)
            return false;
        stones.Loose.Insert(Math.Clamp(snapshot.InventoryIndex, 0, stones.Loose.Count), stone);
        stones.TellInventory();
        return true;
    }

    /// <returns>How many shards that gave, or <see cref="Failed"/>.</returns>
    public Task<int> Break(string id) =>
        string.IsNullOrEmpty(id)
            ? Task.FromResult(Failed)
            : Break(
                () => StoneService.DisassembleAsync(id),
                told => !told.Exists(stone => stone.instanceId == id),
                () => stones.Unconfirmed.Forget(NameOf(id))
            );

    /// <summary>Breaks up all stones of these rarities that are neither set nor protected.</summary>
    /// <inheritdoc cref="Break(string)"/>
    public Task<int> Break(IReadOnlyList<int> rarities) =>
        rarities.Count == 0
            ? Task.FromResult(Failed)
            : Break(
                () => StoneService.DisassembleBatchAsync([.. rarities]),
                told =>
                    !told.Exists(stone =>
                        rarities.Contains(stone.rarity) && stone is { isEquipped: false, isProtected: false }
                    ),
                static () => { }
            );

    static string NameOf(string id) => "break " + id;

    /// <param name="isGone">
    /// Looks into the server's list whether the stones are gone. Only asked when the answer itself was lost.
    /// </param>
    /// <param name="forget">
    /// Called before the server's list is shown. Until then the broken stones have to be hidden in each list.
    /// </param>
    async Task<int> Break(
        Func<Task<StoneService.StoneDisassembleResult?>> ask,
        Predicate<List<StoneSaveData>> isGone,
        Action forget
    )
    {
        if (!await line.Finish())
            return Failed;
        return await line.InTurn(async () =>
        {
            StoneService.StoneDisassembleResult? broken = await ask();
            if (broken is null)
            {
                if (await line.Read(forget) is not { } told)
                    return Failed;
                await StoneLine.CountShards();
                return isGone(told) ? 0 : Failed;
            }
            forget();
            stones.Replace(broken.Items, isSaved: true, marksNew: false);
            await StoneLine.KeepShards(broken.Asked, broken.StoneShardFinalCount);
            // Found stones may have waited for room in the bag.
            DurableOutboundQueue.RetryPendingStoneAddsNow(AuthRuntimeContext.Uid);
            return broken.GrantedShardCount;
        });
    }
}

/// <summary>A stone that is being broken up, and where it lay.</summary>
public sealed record OptimisticDisassembleSnapshot(StoneInstance Instance, int InventoryIndex)
{
    /// <summary>For others to read.</summary>
    public string InstanceId => Instance.InstanceID;
}
