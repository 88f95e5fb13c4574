/// <summary>How near a stone is to the next rarity.</summary>
public static partial class StonePromoteProgress
{
    /// <summary>0 for a rarity that can't be lifted.</summary>
    public static int GetRerollThreshold(ItemRarity stoneRarity) => StonePromotion.Of(stoneRarity).Rolls;

    public static bool TryGetNextRarity(ItemRarity current, out ItemRarity next)
    {
        StonePromotion promotion = StonePromotion.Of(current);
        next = promotion.Next;
        return promotion.Rolls > 0;
    }

    public static int GetItemIdForRarity(ItemRarity rarity) => StonePromotion.ItemIdOf(rarity);

    /// <summary>The row in which the next option will stand; -1 for a stone that can't be lifted.</summary>
    public static int GetPromoteSliderSlotIndex(StoneInstance stone) =>
        GetRerollThreshold(stone.CurrentRarity) == 0 ? -1
        : stone.SubOptions.Count > 0 ? stone.SubOptions.Count
        : stone.MaxSubOptionCount;

    public static bool IsPromoteReady(StoneInstance? stone) => IsPromoteReady(stone, stone?.RerollCount ?? 0);

    public static bool IsPromoteReady(StoneInstance? stone, int rerollCount) =>
        stone is not null && StonePromotion.IsReady(stone.CurrentRarity, rerollCount, stone.SubOptions.Count);

    public static bool ShouldShowPromoteProgressSlider(StoneInstance stone, int rerollCount) =>
        Math.Max(rerollCount, 0) < GetRerollThreshold(stone.CurrentRarity);
}
