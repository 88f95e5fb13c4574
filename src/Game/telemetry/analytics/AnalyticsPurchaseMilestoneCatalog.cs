/*
 * Maps the product id of a purchase to the name of the event that stands for it. TryResolve looks
 * for an exact match in Definitions first and then falls back to the shared prefix of the limited
 * packages.
 */
namespace OutGame.Analytics;

public readonly record struct AnalyticsPurchaseMilestoneDefinition(string InternalProductId, string EventName);

/// <summary>The products whose purchase is an event of its own.</summary>
public static class AnalyticsPurchaseMilestoneCatalog
{
    /// <summary>
    /// The id needs a listing of its own only if it should get another event than LimitedPackage.
    /// </summary>
    internal const string LimitedPackages = "limited_package_";

    /// <summary>
    /// Searched from the top, so the first entry would win if an id stood here twice.
    /// </summary>
    public static IReadOnlyList<AnalyticsPurchaseMilestoneDefinition> Definitions { get; } =
    [
        new("battlepass_premium", AnalyticsEvent.LevelPass),
        new("battlepass_premium_stage_clear", AnalyticsEvent.StagePass),
        new("battlepass_premium_equip", AnalyticsEvent.EquipmentPass),
        new("battlepass_premium_mine_1", AnalyticsEvent.HiddenMinePass),
        new("fullness_membership_28d", AnalyticsEvent.PremiumMonthly),
        new("golden_goblin_membership_28d", AnalyticsEvent.PremiumMonthly),
        new("mining_membership_28d", AnalyticsEvent.PremiumMonthly),
        new("package_daily_equipment", AnalyticsEvent.DailyEquipmentPackage),
        new("package_daily_goldenghoul", AnalyticsEvent.DailyGoldenGhoulPackage),
        new("package_daily_satiety", AnalyticsEvent.DailySatietyPackage),
        new("package_weekly_whetstone", AnalyticsEvent.WeeklyWhetstonePackage),
        new("package_weekly_phantomstone", AnalyticsEvent.WeeklyPhantomstonePackage),
        new("package_weekly_crystalstone", AnalyticsEvent.WeeklyCrystalstonePackage),
        new("package_monthly_crystalstone", AnalyticsEvent.MonthlyCrystalstonePackage),
    ];

    /// <summary>
    /// When it returns false, eventName is empty and there is no event to tell. A null id throws at
    /// Trim.
    /// </summary>
    public static bool TryResolve(string internalProductId, out string eventName)
    {
        // Spaces around the id don't matter, but upper and lower case do.
        string product = internalProductId.Trim();
        foreach (AnalyticsPurchaseMilestoneDefinition known in Definitions)
            if (known.InternalProductId == product)
            {
                eventName = known.EventName;
                return true;
            }
        // Reached only when no entry matched: "limited_package_7" gives Limited_Package and true,
        // "gems_7" gives an empty name and false.
        bool isLimited = product.StartsWith(LimitedPackages, StringComparison.Ordinal);
        eventName = isLimited ? AnalyticsEvent.LimitedPackage : "";
        return isLimited;
    }
}
