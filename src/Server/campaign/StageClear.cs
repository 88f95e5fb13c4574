namespace Server;

/// <summary>What a clear has brought.</summary>
sealed class StageClear
{
    public bool isFirst;
    public int newStars;

    /// <summary>The chapters and difficulties that it has opened.</summary>
    public List<string> unlocked = [];
}
