using System.Numerics;
using Engine;

/// <summary>Fills a floor of the hidden mine with rocks: new ones, or those that the player has left there.</summary>
public sealed class HiddenMineRockGenerator : Component
{
    public required Template rock,
        bombRock;

    /// <summary>The lower left corner of the square that is filled, in the room's plan.</summary>
    public Vector2Int originLocalCell = new(1, 5);
    public int size = 7;

    public int rockCount = 42;

    /// <summary>How many of the rocks are bombs.</summary>
    public int specialCount = 7;

    readonly List<MineWallFeature> _rocks = [];

    public IReadOnlyList<MineWallFeature> Rocks => _rocks;

    /// <summary>Called each time that the room is built.</summary>
    public void Generate(RoomController room)
    {
        List<Grid> free = FreeCells(room);
        if (free.Count == 0)
        {
            Log.Warning("[HiddenMineRockGenerator] no free cells in spawn area.");
            return;
        }
        HiddenMineRockCellSave[]? rocks = HiddenMineLocalState
            .GoOnWithFloor(floor => MineLayout.TryMend(floor, free))
            ?.cells;
        if (rocks is null)
        {
            rocks = MineLayout.Lay(free, rockCount, specialCount);
            HiddenMineLocalState.SaveActiveFloorLayout(rocks);
        }
        foreach (HiddenMineRockCellSave laid in rocks)
            if (!laid.broken)
                Place(
                    room,
                    free.First(cell => cell.x == laid.x && cell.y == laid.y),
                    (HiddenMineSpecialContent)laid.content
                );
    }

    /// <param name="centerPos">The cell of the bomb. A rock on it stays.</param>
    public void BreakRocksInSquare3x3(Vector2Int centerPos) => Blast(centerPos, static (x, y) => x <= 1 && y <= 1);

    /// <inheritdoc cref="BreakRocksInSquare3x3"/>
    public void BreakRocksInCross5(Vector2Int centerPos) =>
        Blast(centerPos, static (x, y) => Math.Min(x, y) == 0 && Math.Max(x, y) <= 2);

    public void UnregisterRock(MineWallFeature rock) => _rocks.Remove(rock);

    void Blast(Vector2Int center, Func<int, int, bool> reaches)
    {
        // Over a copy, since a rock that breaks leaves the list.
        foreach (MineWallFeature rock in _rocks.ToArray())
            if (rock.Cell != center && reaches(Math.Abs(rock.Cell.x - center.x), Math.Abs(rock.Cell.y - center.y)))
                rock.ForceBreakFromBlast();
    }

    List<Grid> FreeCells(RoomController room)
    {
        List<Grid> free = [];
        Room data = room.roomData;
        for (int i = 0; i < size * size; i++)
            if (
                GridRepository.Instance.GetGridAt(
                    data.GridContext,
                    data.gridPosition + originLocalCell + new Vector2Int(i % size, i / size)
                )
                    is { } cell
                && !cell.HasMainObject()
            )
                free.Add(cell);
        return free;
    }

    void Place(RoomController room, Grid cell, HiddenMineSpecialContent content)
    {
        SceneObject made = (content == HiddenMineSpecialContent.Bomb ? bombRock : rock).Copy(
            room.Object,
            new Vector2(cell.x, cell.y) - room.Object.Position
        );
        MineWallFeature placed = made.Need<MineWallFeature>();
        TileResolver.InitializeGridComponents(made, cell, room);
        placed.Hold(content, this);
        _rocks.Add(placed);
    }
}
