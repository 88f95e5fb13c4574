/// <summary>A story about heroes. Whoever has raised them far enough gets its reward.</summary>
public sealed class HeroDictionaryEntry
{
    /// <summary>Saves name the entry by this.</summary>
    public required string id;
    public HeroDictionaryRarityType rarityType;
    public bool hasStory;
    public required string localizedTitle;
    public string? localizedStory;
    public List<HeroDictionaryRequirement> requirements = [];
    public int shineCrystalReward = 50;
    public HeroDictionaryStatReward statReward = new();
}

public enum HeroDictionaryRarityType
{
    Common = 0,
    Rare = 1,
    Epic = 2,
    Legendary = 3,
}

public sealed class HeroDictionaryRequirement
{
    public required PlayerType playerType;
    public int requiredBreakthroughLevel = 1;
}
