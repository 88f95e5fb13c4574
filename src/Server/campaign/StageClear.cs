namespace Server;

/// <summary>What a clear has brought.</summary>
sealed class StageClear
{
    public bool IsFirst { get; init; }
    public int NewStars { get; set; }

    /// <summary>Chapters and difficulties.</summary>
    public List<string> Unlocked { get; } = [];
}
