using Engine;

/// <summary>
/// The hidden mine as this device knows it: how deep the player is, what he has to dig with, the floor that he is on,
/// and what he has found since he came. What happens here counts at once; the server learns of it in order, and its
/// word is the last.
/// </summary>
public static class HiddenMineLocalState
{
    public const int MaxGoldenPickaxe = MineRules.MostPickaxes;

    /// <summary>Told with their number.</summary>
    public static event Action<int>? OnGoldenPickaxeChanged
    {
        add => Pickaxes.Changed += value;
        remove => Pickaxes.Changed -= value;
    }

    public static event Action? OnStoneObtainedThisFloorChanged
    {
        add => Finds.StoneChanged += value;
        remove => Finds.StoneChanged -= value;
    }
    public static event Action? OnFloorLootChanged
    {
        add => Finds.Changed += value;
        remove => Finds.Changed -= value;
    }
    public static event Action<HiddenMineFloorLootType>? OnFloorLootAdded
    {
        add => Finds.Added += value;
        remove => Finds.Added -= value;
    }

    /// <summary>Floors that are done.</summary>
    public static int FloorProgress => Depth.Floors;

    /// <summary>The one to be dug, from 1 on.</summary>
    public static int DisplayFloor => Depth.Floors + 1;

    public static int GoldenPickaxe => Pickaxes.Count;

    /// <summary>Seconds until the next pickaxe; 0 when there are as many as can be.</summary>
    public static float RemainingRegenTime => Pickaxes.SecondsToNext;

    public static bool StoneObtainedThisFloor => Finds.IsStoneFound;
    public static int GrindstoneGainedThisFloor => Finds.Now.grindstoneGained;
    public static int StoneShardGainedThisFloor => Finds.Now.stoneShardGained;
    public static int StoneGainedThisFloor => Finds.Now.stoneGained;
    public static int StoneItemIdThisFloor => Finds.Now.stoneItemId;

    static GoldenPickaxes Pickaxes => Game.Own<GoldenPickaxes>();
    static MineDepth Depth => Game.Own<MineDepth>();
    static MineFinds Finds => Game.Own<MineFinds>();
    static MineVisit Visit => Game.Own<MineVisit>();
    static MineNews News => Game.Own<MineNews>();

    // The server.

    public static Task SyncFromServerAsync() => News.Read();

    public static void RequestSyncFromServer() => News.Read().Watch("reading the hidden mine");

    /// <summary>For whoever shows the time to the next pickaxe, in each step: only the server makes new ones.</summary>
    public static void TryRefreshPickaxeWhenRegenTimerExpires() => News.ReadWhenDue();

    /// <param name="forcePickaxeMirror">
    /// Their number counts even if this device has spent some that the server doesn't know of.
    /// </param>
    public static void ApplyServerState(HiddenMineStateResponse state, bool forcePickaxeMirror) =>
        News.Take(state, forcePickaxeMirror);

    public static void NotifyFloorClearSettled(bool accepted)
    {
        if (accepted)
            return;
        Depth.Forget();
        News.LookAgain();
    }

    /// <summary>For developers.</summary>
    public static Task<bool> TryAddGoldenPickaxeAsync(int amount, string reason) => News.Grant(amount, reason);

    /// <inheritdoc cref="TryAddGoldenPickaxeAsync"/>
    public static Task<bool> TryAdvanceFloorAsync(int amount, string reason) => News.Advance(amount, reason);

    // Digging.

    /// <summary>False, and nothing has changed, when there are fewer.</summary>
    /// <param name="idempotencyKey">Of this very blow.</param>
    public static bool TryConsumeGoldenPickaxe(int amount, string idempotencyKey) =>
        Pickaxes.TrySpend(amount, idempotencyKey);

    /// <summary>A floor with new rocks: nothing has been found there.</summary>
    public static void SaveActiveFloorLayout(IReadOnlyList<HiddenMineRockCellSave> cells) => Finds.Begin(cells);

    /// <summary>Null when the floor must be laid out.</summary>
    /// <param name="tryMend">The save is a file that anybody can write into.</param>
    public static HiddenMineRockFloorSave? GoOnWithFloor(Predicate<HiddenMineRockFloorSave> tryMend) =>
        Finds.GoOn(tryMend);

    public static void MarkRockBroken(Vector2Int gridPos) => Finds.Break(gridPos);

    public static void MarkStoneObtainedThisFloor() => Finds.FindStone();

    /// <inheritdoc cref="MineFinds.TakeDelayOfWayDown"/>
    public static bool ConsumeClearButtonRevealDelay() => Finds.TakeDelayOfWayDown();

    public static void AddFloorGrindstone(int amount) =>
        Add(HiddenMineFloorLootType.Grindstone, (int)ItemIDType.Grindstone, amount);

    public static void AddFloorStoneShard(int amount) =>
        Add(HiddenMineFloorLootType.StoneShard, (int)ItemIDType.StoneShard, amount);

    public static void AddFloorStone(int itemId, int amount) => Add(HiddenMineFloorLootType.Stone, itemId, amount);

    /// <summary>False while its stone isn't found.</summary>
    public static bool TryClearFloorAndAdvance()
    {
        if (!Finds.IsStoneFound)
            return false;
        // Both in one step, or a floor would be done and still lie there after a kill.
        Finds.End();
        Depth.GoDown();
        return true;
    }

    // From the way in to the way home.

    public static void BeginVisit()
    {
        Visit.Forget();
        RequestSyncFromServer();
    }

    /// <summary>Something was found since he came.</summary>
    public static bool HasVisitRewards() => Visit.List().Count > 0;

    /// <summary>Once for each visit. False when nothing was found.</summary>
    public static bool TryConsumeVisitRewardsForPopup(out List<RewardPopup.RewardItemData> rewards)
    {
        rewards = Visit.Take();
        return rewards.Count > 0;
    }

    static void Add(HiddenMineFloorLootType type, int item, int amount)
    {
        if (item < 1 || amount < 1)
            return;
        Visit.Add(type, item, amount);
        Finds.Add(type, item, amount);
    }
}
