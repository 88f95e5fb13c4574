namespace OutGame.Platform;

/// <summary>Tells the platform what the player has achieved. There is none yet that would want to know.</summary>
public static class PlatformEngagementBridge
{
    /// <param name="requestUid">Who played when the server was asked.</param>
    public static void ObserveServerState(string? requestUid, AchievementStateResponse response) { }
}
