/*
 * Rolls the enemy's drop table and lays the items around a spot near it. TryDropItem draws from a
 * random source seeded with the room and the enemy's loot key, then has Granted add what a running
 * event pays on top. LootKeyIn yields that key, and each piece gets its own suffix to it.
 * SafeDropPlace chooses the spot and Spread moves the pieces apart around it. The switch for
 * ordinary loot is held by a LootRule that is looked up through Game.
 */
using System.Numerics;
using Engine;

/// <summary>What it leaves where it falls: the same each time that this run meets it.</summary>
public partial class Enemy
{
    const string LootSource = "enemy";
    /// <summary>
    /// Distances from the spot. The farthest piece lies 0.3 + 0.1 = 0.4 away with several kinds,
    /// and 0.18 with one.
    /// </summary>
    const float KindsApart = 0.3f,
        PiecesApart = 0.18f,
        PiecesOfKindApart = 0.1f;

    /// <summary>Off, enemies leave only what a running event asks for.</summary>
    public static bool EnableLootOnEnemyDeath
    {
        // Without a LootRule this is false, so ordinary loot is off until somebody turns it on.
        get => Game.Find<LootRule>() is { LeavesLoot: true };
        set => Game.Own<LootRule>().LeavesLoot = value;
    }

    void TryDropItem()
    {
        if (enemyData is not { dropTableID: not LootTableID.None and var id })
            return;
        LootTable table = DataManager.Instance.LootDB.GetLootTable(id);
        IEventLoot? events = Game.Find<IEventLoot>();
        // With loot off, one entry that the event wants is enough to go on. Without an event there
        // is none.
        if (!EnableLootOnEnemyDeath && !table.dropList.Exists(entry => IsAskedFor(events, entry.item)))
            return;
        TryPlayDropSound();
        GameManager game = GameManager.Instance;
        if (game.CurrentRoom is not { } room)
            return;
        Vector3 place = FreeCells.WithinReach(SafeDropPlace());
        string key = LootKeyIn(room);
        List<Item> rolled = table.GetMonsterDrops(
            RoomRngKeyUtility.CreateDeterministicRandom(
                RoomRngKeyUtility.BuildLootEventKey(room.roomData, LootSource, key)
            )
        );
        int times = game.GetRunRewardMultiplier();
        // Needs the finished roll, because an item that was rolled isn't granted again.
        List<(Item Item, int Count)> granted = events is null ? [] : Granted(events, table, rolled, times);
        // The position of an item's ID in this list decides its direction from the middle, so
        // pieces with the same ID lie together.
        List<int> kinds = [.. rolled.Concat(granted.Select(one => one.Item)).Select(item => item.itemID).Distinct()];
        // Runs on across all granted items, so that two kinds don't share a key. It counts only
        // pieces that were really dropped.
        int number = 0;
        foreach ((Item item, int count) in granted)
            for (int i = 0; i < count; i++)
                if (Drop(item, i, count, $"{key}#g{number}"))
                    number++;
        foreach (Item item in rolled)
        {
            // Null means an ordinary item, of which one piece falls. A count of 0 from the event
            // leaves nothing.
            int? ofEvent = CountOfEvent(events, item, times);
            int count = ofEvent ?? 1;
            for (int i = 0; i < count; i++)
                Drop(item, i, count, ofEvent is null ? $"{key}#{i}" : $"{key}#e{item.itemID}:{i}");
        }

        bool Drop(Item item, int piece, int count, string pieceKey)
        {
            Vector3 way = Spread(kinds.IndexOf(item.itemID), kinds.Count, piece, count);
            if (ItemEntity.Drop(item, room, place + way, pieceKey) is not { } dropped)
                return false;
            dropped.IsFromFoe = true;
            return true;
        }
    }

    /// <summary>Null for what belongs to no event.</summary>
    static int? CountOfEvent(IEventLoot? events, Item item, int times) =>
        item.itemID == (int)ItemIDType.EventCoin ? times
        : events?.IsEventCurrency(item) == true ? events.ResolveRandomMonsterDropCount(item, times)
        : null;

    /// <summary>
    /// The cell where it spawned is preferred to its position, so the key doesn't depend on where
    /// it was beaten.
    /// </summary>
    string LootKeyIn(RoomController room) =>
        LootObjectKey.Length > 0
            ? LootObjectKey
            : RoomRngKeyUtility.BuildSpawnObjectKey(
                room.roomData,
                LootSource,
                SpawnGrid?.vector3Pos ?? new(Object.Position, 0),
                (int)enemyType
            );

    /// <summary>What events pay for each enemy, unless the roll has brought the same.</summary>
    static List<(Item Item, int Count)> Granted(IEventLoot events, LootTable table, List<Item> rolled, int times)
    {
        // The list is also searched while it grows, so an item listed twice in the table is
        // granted once. An amount of 2 with a multiplier of 3 asks the event for 6, which it may
        // lower; at 0 the item is left out.
        List<(Item Item, int Count)> granted = [];
        foreach (LootTableEntry entry in table.dropList)
            if (
                entry.item is { } item
                && events.ResolveGuaranteedMonsterDropAmount(item) is > 0 and var amount
                && !rolled.Concat(granted.Select(one => one.Item)).Any(other => other.itemID == item.itemID)
                && events.ClampMonsterDropCount(item, amount * times) is > 0 and var allowed
            )
                granted.Add((item, allowed));
        return granted;
    }

    static bool IsAskedFor(IEventLoot? events, Item? item) =>
        events is not null
        && item is not null
        && events.IsEventCurrency(item)
        && events.AllowLootEntry(item, isMonsterDrop: true);

    /// <summary>Nothing may lie in a doorway, where taking it would lead away.</summary>
    Vector3 SafeDropPlace()
    {
        var place = new Vector3(Object.Position, 0);
        if (GridRepository.Instance.CellAt(place) is not { IsDoorway: true } cell)
            return place;
        // Sides come before corners, so the nearest cells are tried first. Missing cells are
        // skipped, and if none suits, the items stay in the doorway.
        ReadOnlySpan<Vector2Int> around =
        [
            new(1, 0),
            new(-1, 0),
            new(0, 1),
            new(0, -1),
            new(1, 1),
            new(1, -1),
            new(-1, 1),
            new(-1, -1),
        ];
        foreach (Vector2Int way in around)
            if (GridRepository.Instance.GetGridAt(cell.pos + way) is { IsDoorway: false } beside)
                return beside.vector3Pos;
        return place;
    }

    /// <summary>Kinds lie around the middle, and the pieces of a kind around its place.</summary>
    static Vector3 Spread(int kind, int kinds, int piece, int pieces)
    {
        // Two kinds lie at 180 and 360 degrees, thus 0.3 to the left and to the right. A single
        // piece of a single kind stays in the middle.
        Vector3 way = kinds >= 2 ? Around(kind * 360f / kinds + 180) * KindsApart : default;
        return pieces >= 2 ? way + Around(piece * 360f / pieces) * (kinds >= 2 ? PiecesOfKindApart : PiecesApart) : way;

        static Vector3 Around(float degrees) =>
            new(MathF.Cos(degrees * MathF.PI / 180), MathF.Sin(degrees * MathF.PI / 180), 0);
    }

    sealed class LootRule
    {
        public bool LeavesLoot { get; set; }
    }
}
