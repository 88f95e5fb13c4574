/*
 * Gives each origin of a reward a fixed text, and lists them all in All. Run has the same text as
 * RtSurface.Run, though the two are declared apart.
 */
namespace OutGame.Analytics;

/// <summary>Where a reward comes from.</summary>
public static class RtRewardSource
{
    public const string FirstClear = "first_clear";
    public const string Attendance = "attendance";
    public const string DailyQuest = "daily_quest";
    public const string Mail = "mail";
    public const string FreeShop = "free_shop";
    public const string Run = "run";
    public const string Other = "other";

    public static IReadOnlyList<string> All { get; } = [FirstClear, Attendance, DailyQuest, Mail, FreeShop, Run, Other];
}
