/// <summary>The seasons of gifts that the game tells apart.</summary>
public static class DailyAttendanceSeasonIds
{
    public const string Normal = "daily_2026_normal", DudiWelcome = "daily_dudi_welcome";

    public static bool IsDudiWelcome(string? seasonId) => seasonId == DudiWelcome;
}
