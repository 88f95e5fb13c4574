using Engine;

/// <summary>
/// The hidden mine as this device knows it: how deep the player is, his pickaxes, the floor that he digs, and what he
/// has found during this visit. What happens here counts at once. The server learns of it in the same order, and may
/// correct it. Each part has a class of its own, and this one leads there.
/// </summary>
public static class HiddenMineLocalState
{
    public const int MaxGoldenPickaxe = MineRules.MostPickaxes;

    /// <summary>Raised with the number of pickaxes.</summary>
    public static event Action<int>? OnGoldenPickaxeChanged
    {
        add => Pickaxes.Changed += value;
        remove => Pickaxes.Changed -= value;
    }

    /// <summary>Raised when the player goes down, and when the server knows of another floor.</summary>
    public static event Action? OnFloorProgressChanged
    {
        add => Depth.Changed += value;
        remove => Depth.Changed -= value;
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

    /// <summary>How many floors are done.</summary>
    public static int FloorProgress => Depth.Floors;

    /// <summary>The floor that is being dug, counted from 1.</summary>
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

    /// <summary>
    /// Asks the server for new pickaxes once the shown time has run out, since only the server makes them.
    /// </summary>
    public static void TryRefreshPickaxeWhenRegenTimerExpires() => News.ReadWhenDue();

    /// <param name="forcePickaxeMirror">
    /// The server's number of pickaxes counts even if it doesn't know yet what this device has spent.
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

    /// <summary>False when there are too few pickaxes, and then none is spent.</summary>
    /// <param name="idempotencyKey">Belongs to this very blow.</param>
    public static bool TryConsumeGoldenPickaxe(int amount, string idempotencyKey) =>
        Pickaxes.TrySpend(amount, idempotencyKey);

    /// <summary>The save has rocks among which the player was digging.</summary>
    public static bool HasFloor => SaveLoadDataManager.Instance.Local.hiddenMineRockSaveJson.Length > 0;

    /// <summary>Begins a floor with new rocks, on which nothing was found yet.</summary>
    public static void SaveActiveFloorLayout(IReadOnlyList<HiddenMineRockCellSave> cells) => Finds.Begin(cells);

    /// <summary>The floor that the save has kept; null when there is none, and new rocks must be laid out.</summary>
    /// <param name="tryMend">Checks the floor, since anybody can write into the save.</param>
    public static HiddenMineRockFloorSave? GoOnWithFloor(Predicate<HiddenMineRockFloorSave> tryMend) =>
        Finds.GoOn(tryMend);

    /// <inheritdoc cref="MineFinds.KeyOf"/>
    public static string KeyOf(string what, Vector2Int rock) => Finds.KeyOf(what, rock);

    public static void MarkRockBroken(Vector2Int gridPos) => Finds.Break(gridPos);

    public static void MarkStoneObtainedThisFloor() => Finds.FindStone();

    /// <inheritdoc cref="MineFinds.TakeDelayOfWayDown"/>
    public static bool ConsumeClearButtonRevealDelay() => Finds.TakeDelayOfWayDown();

    public static void AddFloorGrindstone(int amount) =>
        Add(HiddenMineFloorLootType.Grindstone, (int)ItemIDType.Grindstone, amount);

    public static void AddFloorStoneShard(int amount) =>
        Add(HiddenMineFloorLootType.StoneShard, (int)ItemIDType.StoneShard, amount);

    public static void AddFloorStone(int itemId, int amount) => Add(HiddenMineFloorLootType.Stone, itemId, amount);

    /// <summary>False while the floor's stone isn't found.</summary>
    public static bool TryClearFloorAndAdvance()
    {
        if (!Finds.IsStoneFound)
            return false;
        // Otherwise he would pass a floor whose stone nobody has found.
        bool isThereAlready = Finds.IsDoneElsewhere;
        // In one step, so that both are in the same save. Otherwise a killed game could leave the old rocks on a new
        // floor.
        Finds.End();
        if (!isThereAlready)
            Depth.GoDown();
        return true;
    }

    // From the way in to the way home.

    public static void BeginVisit()
    {
        Visit.Forget();
        RequestSyncFromServer();
    }

    /// <summary>Whether the player has found something since he came.</summary>
    public static bool HasVisitRewards() => Visit.List().Count > 0;

    /// <summary>Gives the list of this visit once. False when nothing was found.</summary>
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
