using System.Numerics;
using Engine;

/// <summary>
/// Drops the loot of a dead enemy. It is chosen by the run's seed, so a continued run finds the same things.
/// </summary>
sealed class EnemyLoot
{
    const string Source = "enemy";
    const float KindsApart = 0.3f,
        PiecesApart = 0.18f,
        PiecesOfKindApart = 0.1f;

    /// <summary>
    /// The cells around a doorway, in the order in which they are tried for loot that would lie in it.
    /// </summary>
    static readonly IReadOnlyList<Vector2Int> _besideDoorway =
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

    readonly RoomController _room;
    readonly Vector3 _place;

    /// <summary>Identifies this enemy within the run, and seeds its loot.</summary>
    readonly string _key;

    /// <summary>The kinds of things that it drops. Each kind gets a place of its own around the middle.</summary>
    readonly List<int> _kinds = [];

    EnemyLoot(Enemy enemy, RoomController room)
    {
        _room = room;
        _place = FreeCells.WithinReach(SafePlace(new(enemy.Object.Position, 0)));
        _key =
            enemy.LootObjectKey.Length > 0
                ? enemy.LootObjectKey
                : RoomRngKeyUtility.BuildSpawnObjectKey(
                    room.roomData,
                    Source,
                    enemy.SpawnGrid!.vector3Pos, // Whoever dies has appeared somewhere.
                    (int)enemy.enemyType
                );
    }

    /// <summary>
    /// Usually off: enemies then only drop what a running event asks for. The shell event switches it on.
    /// </summary>
    public static bool AreThingsDropped
    {
        get => Game.Find<Rule>() is { AreThingsDropped: true };
        set => Game.Own<Rule>().AreThingsDropped = value;
    }

    static IEventLoot Events => Game.Of<IEventLoot>();

    /// <summary>Null if this enemy drops nothing at the moment.</summary>
    public static LootTable? TableOf(Enemy enemy)
    {
        if (enemy.enemyData is not { dropTableID: not LootTableID.None and var id })
            return null;
        LootTable table = DataManager.Instance.LootDB.GetLootTable(id);
        return AreThingsDropped || table.dropList.Exists(entry => IsAskedFor(entry.item)) ? table : null;
    }

    public static void Drop(LootTable table, Enemy enemy, RoomController room)
    {
        var loot = new EnemyLoot(enemy, room);
        List<Item> rolled = table.GetMonsterDrops(
            RoomRngKeyUtility.CreateDeterministicRandom(
                RoomRngKeyUtility.BuildLootEventKey(room.roomData, Source, loot._key)
            )
        );
        int times = GameManager.Instance.GetRunRewardMultiplier();
        List<(Item Item, int Count)> granted = Granted(table, rolled, times);
        loot._kinds.AddRange(rolled.Concat(granted.Select(one => one.Item)).Select(item => item.itemID).Distinct());
        loot.DropGranted(granted);
        foreach (Item item in rolled)
            loot.DropRolled(item, times);
    }

    void DropGranted(List<(Item Item, int Count)> granted)
    {
        int number = 0;
        foreach ((Item item, int count) in granted)
            for (int i = 0; i < count; i++)
            {
                Drop(item, i, count, $"{_key}#g{number}");
                number++;
            }
    }

    void DropRolled(Item item, int times)
    {
        int? ofEvent = CountOfEvent(item, times);
        int count = ofEvent ?? 1;
        for (int i = 0; i < count; i++)
            Drop(item, i, count, ofEvent is null ? $"{_key}#{i}" : $"{_key}#e{item.itemID}:{i}");
    }

    /// <summary>How many pieces an event turns this drop into; null if it belongs to no event.</summary>
    static int? CountOfEvent(Item item, int times) => Events.CoinOf(item)?.CountOfDrop(times);

    void Drop(Item item, int piece, int count, string key)
    {
        Vector3 way = Spread(_kinds.IndexOf(item.itemID), _kinds.Count, piece, count);
        ItemEntity.Drop(item, _room, _place + way, key).FoeKey = _key;
    }

    /// <summary>What events grant for every enemy, except things that the roll has already brought.</summary>
    static List<(Item Item, int Count)> Granted(LootTable table, List<Item> rolled, int times)
    {
        List<(Item Item, int Count)> granted = [];
        foreach (LootTableEntry entry in table.dropList)
            if (
                entry.item is { } item
                && Events.CoinOf(item) is { FromEachFoe: > 0 and var amount } coin
                && !rolled.Concat(granted.Select(one => one.Item)).Any(other => other.itemID == item.itemID)
                && coin.Limit(amount * times) is > 0 and var allowed
            )
                granted.Add((item, allowed));
        return granted;
    }

    static bool IsAskedFor(Item? item) => item is not null && Events.CoinOf(item)?.MayFall(isMonsterDrop: true) == true;

    /// <summary>Loot must not lie in a doorway: the hero would leave the room when he takes it.</summary>
    static Vector3 SafePlace(Vector3 place)
    {
        if (GridRepository.Instance.CellAt(place) is not { IsDoorway: true } cell)
            return place;
        foreach (Vector2Int way in _besideDoorway)
            if (GridRepository.Instance.GetGridAt(cell.pos + way) is { IsDoorway: false } beside)
                return beside.vector3Pos;
        return place;
    }

    /// <summary>The kinds lie in a circle around the middle, and the pieces of each kind in a smaller circle.</summary>
    static Vector3 Spread(int kind, int kinds, int piece, int pieces)
    {
        Vector3 way = kinds >= 2 ? Around(kind * 360f / kinds + 180) * KindsApart : default;
        return pieces >= 2 ? way + Around(piece * 360f / pieces) * (kinds >= 2 ? PiecesOfKindApart : PiecesApart) : way;

        static Vector3 Around(float degrees) =>
            new(MathF.Cos(degrees * MathF.PI / 180), MathF.Sin(degrees * MathF.PI / 180), 0);
    }

    sealed class Rule
    {
        public bool AreThingsDropped { get; set; }
    }
}
