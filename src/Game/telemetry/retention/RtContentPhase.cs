namespace OutGame.Analytics;

/// <summary>How near a player has come to a part of the game.</summary>
public static class RtContentPhase
{
    public const string Available = "available";
    public const string Viewed = "viewed";
    public const string Opened = "opened";
    public const string EntryAttempted = "entry_attempted";
    public const string Started = "started";
    public const string Locked = "locked";

    public static IReadOnlyList<string> All { get; } = [Available, Viewed, Opened, EntryAttempted, Started, Locked];
}
