using Engine;

/// <summary>The light behind a rare piece: the rarer, the larger. Ordinary ones have none.</summary>
public sealed class RarityGlow : Component
{
    public required Box rare,
        unique,
        legend;

    /// <param name="rarity">Null for nothing.</param>
    public void Show(ItemRarity? rarity)
    {
        rare.Object.IsOn = rarity == ItemRarity.Rare;
        unique.Object.IsOn = rarity == ItemRarity.Unique;
        legend.Object.IsOn = rarity >= ItemRarity.Legend;
    }
}
