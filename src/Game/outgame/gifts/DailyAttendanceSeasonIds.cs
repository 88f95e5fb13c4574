/// <summary>The ids of the two seasons of gifts that the game treats differently.</summary>
public static class DailyAttendanceSeasonIds
{
    public const string Normal = "daily_2026_normal",
        DudiWelcome = "daily_dudi_welcome";

    public static bool IsDudiWelcome(string seasonId) => seasonId == DudiWelcome;

    /// <summary>Whether the player has taken the gift of each day.</summary>
    public static bool IsDudiWelcomeComplete(int seasonDayCount, IReadOnlyCollection<int> claimedIndices) =>
        seasonDayCount > 0 && Enumerable.Range(0, seasonDayCount).All(claimedIndices.Contains);
}
