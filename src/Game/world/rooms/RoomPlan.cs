using Engine;

/// <summary>
/// The floor of a room as a picture in characters, one line for each row from the upper one down. Blanks around a line
/// don't count; a blank within it is a cell with nothing, not even ground.
/// </summary>
public sealed class RoomPlan : Component, IChecked
{
    public required string floor;
    public required RoomLegend legend;

    string[]? _lines;

    public int Columns => Lines[0].Length;
    public int Rows => Lines.Length;

    string[] Lines =>
        _lines ??= floor.Split('\n', StringSplitOptions.TrimEntries | StringSplitOptions.RemoveEmptyEntries);

    /// <summary>What stands on a cell, the ground first. They count from 0 at the lower left.</summary>
    /// <param name="stageFloor">Of the stage, from 1 on. Without one, all that can ever stand there.</param>
    public IReadOnlyList<Template> TilesAt(int x, int y, int stageFloor = int.MaxValue)
    {
        string letter = Lines[Rows - 1 - y][x].ToString();
        if (letter == " ")
            return [];
        return stageFloor < legend.fromFloor.GetValueOrDefault(letter)
            ? legend.tiles[letter][..1]
            : legend.tiles[letter];
    }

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
                if (letter != ' ' && !legend.tiles.ContainsKey(letter.ToString()))
                    check.Mistake($"the legend lacks '{letter}'", nameof(floor));
        }
    }
}
