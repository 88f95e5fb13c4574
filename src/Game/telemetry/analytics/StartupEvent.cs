using Engine;

namespace OutGame.Analytics;

/// <summary>What all events of <see cref="StartupRetryTelemetry"/> have in common.</summary>
static class StartupEvent
{
    const int LongestText = 64;

    /// <summary>Adds the scene, the network and the time.</summary>
    public static void Emit(string name, List<AnalyticsParam> parameters)
    {
        parameters.Add(AnalyticsParam.Of("scene", Game.Current.Scenes.ActiveName ?? "unknown"));
        parameters.Add(AnalyticsParam.Of("net_reach", StartupRetryTelemetry.Reachability));
        parameters.Add(
            AnalyticsParam.Of("elapsed_ms_since_launch", (long)AnalyticsJournal.Instance.Now.TotalMilliseconds)
        );
        AnalyticsEventManager.Instance.LogMirroredEvent(name, [.. parameters]);
        // Values stay out of the log: players send it to strangers.
        Log.Info($"{name} ({parameters.Count} params)");
    }

    public static string Safe(string? text) =>
        string.IsNullOrEmpty(text) ? StartupRetryTelemetry.ModeNone : text[..Math.Min(text.Length, LongestText)];

    public static AnalyticsParam Text(string name, string? value) => AnalyticsParam.Of(name, Safe(value));

    public static AnalyticsParam[] Given(string name, string? value) =>
        string.IsNullOrEmpty(value) ? [] : [Text(name, value)];

    /// <param name="milliseconds">-1 if the time wasn't measured.</param>
    public static AnalyticsParam[] Given(string name, long milliseconds) =>
        milliseconds < 0 ? [] : [AnalyticsParam.Of(name, milliseconds)];
}
