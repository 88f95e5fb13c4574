using Engine;

/// <summary>
/// The plan of a room, drawn in characters: one line for each row, from the top down. Blanks around a line don't count.
/// </summary>
public sealed class RoomPlan : Component, IChecked
{
    public required string floor;
    public required RoomLegend legend;

    /// <summary>Left and right have changed places.</summary>
    public bool isMirrored;

    string[]? _lines;

    public int Columns => Lines[0].Length;
    public int Rows => Lines.Length;

    string[] Lines =>
        _lines ??= floor.Split('\n', StringSplitOptions.TrimEntries | StringSplitOptions.RemoveEmptyEntries);

    /// <summary>What is placed on a cell, the ground first. Cell (0, 0) is the lower left one.</summary>
    /// <param name="stageFloor">
    /// The floor of the stage, from 1 on. Without it, everything that can ever be there.
    /// </param>
    /// <param name="floorOfFoes">The floor that counts for places of foes, if it is a later one.</param>
    public IReadOnlyList<Template> TilesAt(int x, int y, int stageFloor = int.MaxValue, int floorOfFoes = 0)
    {
        string letter = Lines[Rows - 1 - y][isMirrored ? Columns - 1 - x : x].ToString();
        Template[] tiles = legend.TilesOf(letter)!; // Check has refused all other characters.
        int first = legend.FirstFloorOf(letter);
        bool counts =
            stageFloor >= first
            || floorOfFoes >= first && Array.Exists(tiles, static tile => tile.Get<EnemySpawner>() is not null);
        return counts ? tiles : tiles[..1];
    }

    public bool Has<T>()
        where T : class =>
        floor.Any(letter => legend.TilesOf($"{letter}")?.Any(static tile => tile.Get<T>() is not null) == true);

    public void Check(ContentCheck check)
    {
        if (Lines.Length == 0 || Rows > StageManager.ROOM_SIZE || Columns > StageManager.ROOM_SIZE)
        {
            check.Mistake($"a room has from 1 to {StageManager.ROOM_SIZE} rows and columns", nameof(floor));
            return;
        }
        foreach (string line in Lines)
        {
            if (line.Length != Columns)
                check.Mistake($"all rows must be as long as the first one, but \"{line}\" isn't", nameof(floor));
            foreach (char letter in line)
                if (legend.TilesOf(letter.ToString()) is null)
                    check.Mistake($"the legend lacks '{letter}'", nameof(floor));
        }
    }
}
