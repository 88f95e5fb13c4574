namespace Server;

/// <summary>What a clear has brought.</summary>
sealed class StageClear
{
    public bool isFirst;
    public int newStars;

    /// <summary>Chapters and difficulties.</summary>
    public List<string> unlocked = [];
}
