using Engine;

/// <summary>What the page about the odds says of stones. The numbers come from the tables that they are rolled by.</summary>
[Folder("stones/odds")]
public sealed class StoneOdds : ContentRecord
{
    public const string ResourceName = "page";

    public required StoneOddsWords ko, en;
}

/// <summary>The words of that page.</summary>
public sealed class StoneOddsWords
{
    public required string title, grades, stone, options, option, of100;
    public required Dictionary<ItemRarity, string> rarities;
    /// <summary>By the key of each option.</summary>
    public required Dictionary<string, string> names;
}
