/// <summary>Enough rolls lift a stone to the next rarity, where it has one more option.</summary>
/// <param name="Rolls">0 for a stone that can't be lifted.</param>
public readonly record struct StonePromotion(int Rolls, ItemRarity Next)
{
    public const int FirstItemId = 5001;
    public const int OfRare = 12,
        OfUnique = 24,
        OfLegend = 48;

    public static StonePromotion Of(ItemRarity rarity) =>
        rarity switch
        {
            ItemRarity.Rare => new(OfRare, ItemRarity.Unique),
            ItemRarity.Unique => new(OfUnique, ItemRarity.Legend),
            ItemRarity.Legend => new(OfLegend, ItemRarity.Mythic),
            _ => new(0, rarity),
        };

    public static bool IsReady(ItemRarity rarity, int rolls, int options) =>
        Of(rarity).Rolls is > 0 and var needed && rolls >= needed && options == OptionsOf(rarity);

    public static int ItemIdOf(ItemRarity rarity) => FirstItemId + (int)rarity;

    public static int OptionsOf(ItemRarity rarity) => Math.Max(1, (int)rarity);
}
