using Engine;

/// <summary>A story about heroes, with a reward for players who have raised these heroes far enough.</summary>
[Folder("heroes/stories")]
public sealed class HeroDictionaryEntry : ContentRecord, IChecked
{
    /// <summary>Saves know the story by this.</summary>
    public required string id;

    /// <summary>Nothing reads it: all stories look alike.</summary>
    public HeroDictionaryRarityType rarityType;
    public bool hasStory;
    public required TextRecord localizedTitle;
    public TextRecord? localizedStory;
    public List<HeroDictionaryRequirement> requirements = [];
    public int shineCrystalReward = 50;
    public HeroDictionaryStatReward statReward = new();

    public void Check(ContentCheck check)
    {
        if (string.IsNullOrWhiteSpace(id) || check.AllBefore(this).Any(other => other.id == id))
            check.Mistake(
                $"id: expected one that no other story has, or nobody would see this one, found \"{id}\"",
                "id"
            );
    }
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
