using OutGame.Backend;

/// <summary>
/// Asks the server about stones, one question after the other. Otherwise an older list could arrive last and replace a
/// newer one.
/// </summary>
public sealed class StoneLine(OwnedStones stones)
{
    /// <summary>The name that stone shards have among the changes that still wait for the server.</summary>
    public const string Shard = "StoneShard";

    /// <summary>How long a stone waits for its earlier changes before it is rolled, lifted or broken up.</summary>
    public const int PatienceMs = 15_000;

    static readonly string _shardInBag = AccountItems.NameInBag(ItemIDType.StoneShard)!; // Shards lie in the bag.

    /// <inheritdoc cref="RequestTurns.Take"/>
    public Task<T> InTurn<T>(Func<Task<T>> ask) => stones.Unconfirmed.InTurn(ask);

    /// <summary>
    /// Waits until the server knows what was set, protected and locked. False when that takes too long.
    /// </summary>
    public Task<bool> Finish(int patienceMs = PatienceMs) => stones.Unconfirmed.Finish(patienceMs);

    /// <summary>Without an answer all stays as it is.</summary>
    public Task Sync(bool marksNew) =>
        InTurn(async () =>
        {
            List<StoneSaveData>? told = await StoneService.GetStateAsync();
            if (told is { Count: 0 } && SaveLoadDataManager.Instance.Server.stones is { Count: > 0 } here)
                told = await StoneService.SeedIfEmptyAsync(here);
            if (told is not null)
                stones.Replace(told, isSaved: true, marksNew);
            return told is not null;
        });

    /// <summary>Shows the server's stones. Called only within <see cref="InTurn{T}"/>.</summary>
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

    /// <param name="asked">When the server was asked, since shards may have been paid or found meanwhile.</param>
    /// <param name="count">Below zero when the answer doesn't say it.</param>
    public static async Task KeepShards(ReadTicket asked, int count)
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
