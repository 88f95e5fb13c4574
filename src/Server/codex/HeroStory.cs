namespace Server;

/// <summary>The part of a story that the server needs. The game reads more from the same file.</summary>
[Folder("heroes/stories")]
public sealed class HeroStory : ContentRecord
{
    public string id = "";
    public List<HeroOfStory> requirements = [];
    public int shineCrystalReward = 50;
    public StatOfStory? statReward;

    public bool IsReached(Account account) =>
        requirements.Count > 0
        && requirements.TrueForAll(one => Heroes.LevelOf(account, one.playerType) >= one.requiredBreakthroughLevel);
}

public sealed class HeroOfStory
{
    public PlayerType playerType;
    public int requiredBreakthroughLevel = 1;
}

public sealed class StatOfStory
{
    public StatType statType;
    public ModifierType modifierType;
    public float amount;
}
