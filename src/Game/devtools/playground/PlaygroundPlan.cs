using Engine;

/// <summary>
/// A room as a picture in characters, from the upper row down. The legend says what stands on a cell.
/// </summary>
[Folder("playground")]
public sealed class PlaygroundPlan : ContentRecord, IChecked
{
    public required string[] floor;
    public required Dictionary<string, Template> legend;

    public void Check(ContentCheck check)
    {
        foreach (string row in floor)
        {
            if (row.Length != floor[0].Length)
                check.Mistake($"floor: all rows must be as long as the first one, but \"{row}\" isn't", nameof(floor));
            foreach (char letter in row)
                if (letter != '.' && !legend.ContainsKey(letter.ToString()))
                    check.Mistake($"floor: the legend lacks '{letter}'", nameof(floor));
        }
    }
}
