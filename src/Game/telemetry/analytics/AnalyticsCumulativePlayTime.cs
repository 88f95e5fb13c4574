namespace OutGame.Analytics;

/// <summary>Adds up play time so that it never runs over and never goes back.</summary>
public static class AnalyticsCumulativePlayTime
{
    /// <summary>The run in progress counts once, by the larger of its saved and its live time.</summary>
    public static long CalculateSeconds(int completedRunSeconds, int persistedRunSeconds, int liveRunSeconds) =>
        Math.Max(0L, completedRunSeconds) + Math.Max(0L, Math.Max(persistedRunSeconds, liveRunSeconds));

    public static long SecondsToMilliseconds(long seconds) =>
        seconds < 1 ? 0
        : seconds > long.MaxValue / 1000 ? long.MaxValue
        : seconds * 1000;

    public static long AddMilliseconds(long currentMilliseconds, long elapsedMilliseconds)
    {
        long current = Math.Max(0, currentMilliseconds),
            elapsed = Math.Max(0, elapsedMilliseconds);
        return current > long.MaxValue - elapsed ? long.MaxValue : current + elapsed;
    }

    public static long ToWholeSeconds(long milliseconds) => Math.Max(0, milliseconds) / 1000;
}
