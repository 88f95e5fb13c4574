/// <summary>What the account has reached with one hero.</summary>
public sealed class CharacterProgressSave
{
    public PlayerType type;
    public bool isUnlocked;
    public int breakthroughLevel;
    public List<int> unlockedSkinIndices = [];
}
