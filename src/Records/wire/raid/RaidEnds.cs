/// <summary>How a fight of the raid ends, in the words that are sent and stored.</summary>
public static class RaidEnds
{
    public const string Won = "clear",
        Fallen = "death",
        TimeOver = "timeout";

    public static bool IsKnown(string end) => end is Won or Fallen or TimeOver;
}
