using BoostUseType = ActionSpeedBoostManager.BoostUseType;

/// <summary>How many speed boosts the player has had today. Free ones and those for gems count apart.</summary>
static class DailyBoosts
{
    static LocalData Uses => SaveLoadDataManager.Instance.Local;

    public static string Text(BoostUseType type) => $"{Count(type)}/{Most(type)}";

    /// <summary>How many are left today. The save may hold more than the rules allow by now.</summary>
    public static int Left(BoostUseType type) => Math.Max(0, Most(type) - Count(type));

    public static int Count(BoostUseType type)
    {
        TryBeginDay();
        return Math.Max(
            0,
            type == BoostUseType.Gem ? Uses.dailyActionSpeedBoostGemCount : Uses.dailyActionSpeedBoostAdCount
        );
    }

    public static void Add(BoostUseType type)
    {
        int count = Count(type) + 1;
        if (type == BoostUseType.Gem)
            Uses.dailyActionSpeedBoostGemCount = count;
        else
            Uses.dailyActionSpeedBoostAdCount = count;
        Save();
    }

    /// <summary>Counts from 0 on a new day. False while it is still the same one.</summary>
    public static bool TryBeginDay()
    {
        string today = DailyResetPolicy.LocalDayKey();
        if (Uses.actionSpeedBoostLastResetDate == today)
            return false;
        Uses.actionSpeedBoostLastResetDate = today;
        Uses.dailyActionSpeedBoostAdCount = 0;
        Uses.dailyActionSpeedBoostGemCount = 0;
        return true;
    }

    public static void Save() => SaveLoadDataManager.Instance.SaveCheckpoint(SaveMode.MetaOnly, immediate: false);

    static int Most(BoostUseType type)
    {
        Economy rules = UserCurrencyManager.Rules;
        return type == BoostUseType.Gem ? rules.paidSpeedBoostsADay : rules.freeSpeedBoostsADay;
    }
}
