/// <summary>The names that nobody here calls, and others may.</summary>
public static partial class StonePromoteProgress
{
    /// <summary>
    /// These repeat values of StonePromotion, so a threshold is changed there and not here. The
    /// Epic name takes its value from OfUnique.
    /// </summary>
    public const int StoneItemIdBase = StonePromotion.FirstItemId,
        RareRerollThreshold = StonePromotion.OfRare,
        EpicRerollThreshold = StonePromotion.OfUnique,
        LegendRerollThreshold = StonePromotion.OfLegend;

    public static int GetExpectedSubOptionCount(ItemRarity rarity) => StonePromotion.OptionsOf(rarity);

    /// <summary>From 0 to 1.</summary>
    public static float GetNormalizedProgress(StoneInstance stone) =>
        GetRerollThreshold(stone.CurrentRarity) is > 0 and var threshold
            ? Math.Clamp(stone.RerollCount / (float)threshold, 0, 1)
            : 0;

    /// <summary>
    /// Passes the stone's own count; the other overload takes one from the caller. False once the
    /// threshold is reached, and for a rarity whose threshold is 0.
    /// </summary>
    public static bool ShouldShowPromoteProgressSlider(StoneInstance stone) =>
        ShouldShowPromoteProgressSlider(stone, stone.RerollCount);
}
