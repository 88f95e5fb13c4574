/// <summary>
/// The names by which other subjects ask how long the boost lasts, and how many of them are left today.
/// </summary>
public sealed partial class ActionSpeedBoostManager
{
    public static bool IsAtFullDuration() => Boost.Seconds >= Rules.speedBoostSeconds - LeastMissingSeconds;

    public static bool CanExtendBoostDuration() => !IsAtFullDuration();

    public static double GetRemainingSeconds() => Boost.Seconds;

    public static TimeSpan GetRemainingTime() => TimeSpan.FromSeconds(Boost.Seconds);

    /// <summary>Minutes and seconds.</summary>
    public static string GetRemainingTimeText() => $"{(int)Boost.Seconds / 60:00}:{(int)Boost.Seconds % 60:00}";

    public static string GetAdDailyUseCountText() => DailyBoosts.Text(BoostUseType.Ad);

    public static string GetGemDailyUseCountText() => DailyBoosts.Text(BoostUseType.Gem);

    public static int GetRemainingAdUses() => DailyBoosts.Left(BoostUseType.Ad);

    public static int GetRemainingGemUses() => DailyBoosts.Left(BoostUseType.Gem);

    public static bool CanUseAdBoost() => GetRemainingAdUses() > 0;

    public static bool CanUseGemBoost() => GetRemainingGemUses() > 0;

    // Asked before anything is paid or watched, so that nobody pays for a boost that is then refused.
    public static bool CanPurchaseAdBoost() => CanPurchase(BoostUseType.Ad);

    public static bool CanPurchaseGemBoost() => CanPurchase(BoostUseType.Gem);

    public static int GetAdUseCountToday() => DailyBoosts.Count(BoostUseType.Ad);

    public static int GetGemUseCountToday() => DailyBoosts.Count(BoostUseType.Gem);

    public static void EnsureDailyReset(bool saveIfChanged)
    {
        if (DailyBoosts.TryBeginDay() && saveIfChanged)
            DailyBoosts.Save();
    }
}
