/// <summary>What somebody whom the player meets again and again remembers of him.</summary>
public sealed class MetPersonSave
{
    public int visits;

    /// <summary>The player's own day of his last visit, counted from the first one of the calendar.</summary>
    public int lastDay;

    /// <summary>The names of the lines that he has heard, each once, the newest one last.</summary>
    public List<string> heard = [];

    public MetPersonSave Copy() =>
        new()
        {
            visits = visits,
            lastDay = lastDay,
            heard = [.. heard],
        };
}
