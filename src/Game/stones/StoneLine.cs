using OutGame.Backend;

/// <summary>
/// How the stones speak with the server: one question after the other, since two answers that pass each other would
/// leave the older list.
/// </summary>
public sealed class StoneLine(OwnedStones stones)
{
    /// <summary>Its name among changes that the server hasn't heard of.</summary>
    public const string Shard = "StoneShard";

    static readonly string _shardInBag = AccountItems.NameInBag(ItemIDType.StoneShard)!; // It lies in the bag.

    readonly SemaphoreSlim _turn = new(1, 1);

    /// <summary>Whoever has the turn must not ask for it again.</summary>
    public async Task<T> InTurn<T>(Func<Task<T>> ask)
    {
        await _turn.WaitAsync();
        try
        {
            return await ask();
        }
        finally
        {
            _turn.Release();
        }
    }

    /// <summary>Without an answer all stays as it is.</summary>
    public async Task Sync(bool marksNew)
    {
        await InTurn(async () =>
        {
            List<StoneSaveData>? told = await StoneService.GetStateAsync();
            if (told is { Count: 0 } && SaveLoadDataManager.Instance.Server.stones is { Count: > 0 } here)
                told = await StoneService.SeedIfEmptyAsync(here);
            if (told is not null)
                stones.Replace(told, isSaved: true, marksNew);
            return true;
        });
    }

    /// <summary>
    /// Shows what the server has, whatever was asked of it before. Only for whoever has the turn.
    /// </summary>
    /// <param name="before">Called once it is known that the answer will be shown.</param>
    /// <param name="isWanted">Asked when the answer is there. Left out, every answer is shown.</param>
    /// <returns>Null without an answer that is still wanted.</returns>
    public async Task<List<StoneSaveData>?> Read(Action? before = null, Func<bool>? isWanted = null)
    {
        if (await StoneService.GetStateAsync() is not { } told || isWanted?.Invoke() == false)
            return null;
        before?.Invoke();
        stones.Replace(told, isSaved: true, marksNew: false);
        return told;
    }

    /// <param name="asked">Taken before the question: shards may have been paid or found since then.</param>
    /// <param name="count">Below zero when the answer has told none.</param>
    public static async Task KeepShards(RewardSettlement.ReadTicket asked, int count)
    {
        if (count < 0)
            await CountShards();
        else
            PersistentItemManager.Instance.ApplyInventoryResponse(
                new() { entries = [new() { itemId = _shardInBag, count = count }] },
                asked
            );
    }

    public static Task CountShards() => PersistentItemManager.Instance.SyncInventoryAsync(forceRefresh: true);
}
