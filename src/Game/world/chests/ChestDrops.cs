using System.Numerics;

/// <summary>
/// What flies out of a chest. The save knows each piece by its number, so what was left lying comes back with the room,
/// and what was picked up doesn't.
/// </summary>
sealed class ChestDrops(Chest chest, RoomController? room, LootTableID lootTableID)
{
    const string Source = "chest";

    readonly HiddenLoot _loot = new(chest, room, Source);

    public string Key => _loot.Key;

    public void Throw(Player? hero)
    {
        List<Item> items = _loot.Find(lootTableID, isNeverEmpty: true);
        Vector3 from = new(chest.Object.Position, 0);
        List<Grid> cells = FindCells(items.Count, from, hero);
        // Things for which there is no free cell fall where the hero stands.
        Vector3 elsewhere =
            hero is null ? from
            : hero.ThisGrid is { } own && CanHold(own) ? own.vector3Pos
            : new(hero.Object.Position, 0);
        for (int i = 0; i < items.Count; i++)
        {
            string piece = FormattableString.Invariant($"{Key}#{i}");
            if (room?.IsObjectConsumed(piece) != true)
                ItemEntity
                    .Drop(items[i], room, i < cells.Count ? cells[i].vector3Pos : elsewhere, piece, from)
                    .EnableConsumedMarkingOnPickup();
        }
    }

    /// <summary>Cells around the chest and, when those are too few, the one behind the hero.</summary>
    List<Grid> FindCells(int wanted, Vector3 from, Player? hero)
    {
        List<Grid> cells = (chest.ThisGrid ?? GridRepository.Instance.GetGridAt(from)) is { } middle
            ? FindSeen(middle, wanted, hero?.ThisGrid)
            : [];
        if (
            cells.Count < wanted
            && hero is not null
            && Behind(hero) is { IsFree: true } behind
            && CanHold(behind)
            && !cells.Contains(behind)
        )
            cells.Add(behind);
        return cells;
    }

    /// <summary>
    /// The nearest cells. The one above the hero, which his head hides, is taken only if there is no other.
    /// </summary>
    static List<Grid> FindSeen(Grid middle, int wanted, Grid? hero)
    {
        if (hero is null)
            return FreeCells.Around(middle, wanted);
        List<Grid> cells = FreeCells.Around(middle, wanted + 1, reach: FreeCells.ReachFrom(hero));
        return [.. cells.OrderBy(cell => cell.pos == hero.pos + new Vector2Int(0, 1)).Take(wanted)];
    }

    static bool CanHold(Grid cell) => cell is { ImpossibleSpawn: false, IsWalkable: true, IsDoorway: false };

    static Grid? Behind(Player hero) => GridQuery.GetLocalDirectionalGrid(hero.ThisGrid, new(0, -1), hero.Direction);
}
