using Engine;

/// <summary>
/// Decides where the rocks of a floor lie, and what they hold. If the room has more free cells than bombs, one of the
/// rocks holds the floor's stone.
/// </summary>
static class MineLayout
{
    /// <param name="free">
    /// The free cells. They are shuffled, and the returned rocks lie on the first ones in order.
    /// </param>
    public static HiddenMineRockCellSave[] Lay(List<Grid> free, int rocks, int bombs)
    {
        IChance chance = Game.Of<IChance>();
        chance.Shuffle(free);
        var laid = new HiddenMineRockCellSave[Math.Min(rocks, free.Count)];
        for (int i = 0; i < laid.Length; i++)
            laid[i] = new()
            {
                x = free[i].x,
                y = free[i].y,
                isSpecial = i < bombs,
                content = (int)(i < bombs ? HiddenMineSpecialContent.Bomb : HiddenMineSpecialContent.None),
            };
        if (bombs < laid.Length)
            laid[chance.Next(bombs, laid.Length)].content = (int)HiddenMineSpecialContent.Stone;
        else
            Log.Warning($"[MineLayout] the room has only {free.Count} free cells: all hold bombs, and none a stone.");
        return laid;
    }

    /// <summary>
    /// Gives a stone to a floor that has lost its own. False for a floor that can't have come from play.
    /// </summary>
    public static bool TryMend(HiddenMineRockFloorSave floor, List<Grid> free)
    {
        HashSet<(int, int)> places = [.. free.Select(static cell => (cell.x, cell.y))];
        int stones = 0;
        foreach (HiddenMineRockCellSave cell in floor.cells)
        {
            // Each cell is taken out, so that a second rock on it is noticed.
            bool isOnFreeCell = places.Remove((cell.x, cell.y)),
                isBomb = cell.content == (int)HiddenMineSpecialContent.Bomb;
            if (!isOnFreeCell || cell.isSpecial != isBomb || !Enum.IsDefined((HiddenMineSpecialContent)cell.content))
                return false;
            if (cell is { broken: false, content: (int)HiddenMineSpecialContent.Stone })
                stones++;
        }
        if (floor.stoneObtained)
            return stones == 0;
        if (stones > 0)
            return stones == 1;
        if (
            Array.FindAll(floor.cells, static cell => cell is { broken: false, isSpecial: false })
            is not { Length: > 0 } standing
        )
            return false;
        Game.Of<IChance>().Pick(standing).content = (int)HiddenMineSpecialContent.Stone;
        return true;
    }
}
