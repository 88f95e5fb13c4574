using System.Text;

/// <summary>
/// Draws the last moments before a hit in letters: the hero is an H, foes have the first letter of their kind, things
/// are a #. Small letters and : stand in the red.
/// </summary>
sealed class CrowdStory(GameDriver driver, int columns, int rows)
{
    const double Seconds = 2.2;
    const int MapsInALine = 12;

    readonly List<(double At, string[] Rows)> _maps = [];

    double Now => driver.Game.Clock.Time;

    /// <summary>Called after each step.</summary>
    public void Step()
    {
        string[] map = [.. Enumerable.Range(0, rows).Select(DrawRow).Reverse()];
        if (_maps.Count == 0 || !_maps[^1].Rows.SequenceEqual(map))
            _maps.Add((Now, map));
        _maps.RemoveAll(one => one.At < Now - Seconds);
    }

    public void Tell(string title)
    {
        var text = new StringBuilder(title).AppendLine();
        foreach (var line in _maps.Chunk(MapsInALine))
        {
            text.AppendLine(string.Join("  ", line.Select(one => $"{one.At - Now:0.00}".PadRight(columns))));
            for (int row = 0; row < rows; row++)
                text.AppendLine(string.Join("  ", line.Select(one => one.Rows[row])));
        }
        Console.WriteLine(text);
    }

    string DrawRow(int y) => string.Concat(Enumerable.Range(0, columns).Select(x => Draw(driver[x, y])));

    static char Draw(Grid cell)
    {
        bool isRed = Red.LiesOn(cell);
        char sign = cell.GridEntity switch
        {
            Player => 'H',
            Enemy foe => $"{foe.enemyType}"[0],
            null => isRed ? ':' : '.',
            _ => '#',
        };
        return isRed ? char.ToLowerInvariant(sign) : sign;
    }
}
