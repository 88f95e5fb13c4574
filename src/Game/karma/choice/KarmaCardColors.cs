using Engine;

/// <summary>The light of a card, by its grade.</summary>
[Folder("karma/colors")]
public sealed class KarmaCardColors : ContentRecord
{
    public const string ResourceName = "cards";

    public required Color tier1,
        tier2,
        tier3;
}
