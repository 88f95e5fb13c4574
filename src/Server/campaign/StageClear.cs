namespace Server;

/// <summary>What the player has gained by clearing a stage.</summary>
sealed class StageClear
{
    public bool isFirst;
    public int newStars;

    /// <summary>The chapters and difficulties that were unlocked by it.</summary>
    public List<string> unlocked = [];
}
