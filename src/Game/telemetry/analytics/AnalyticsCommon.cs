/*
 * Appends the shared parameters to a list that the caller owns, after whatever is in it. Session
 * values and the time come from the caller, but the run counters are read from the save during the
 * call, so it must be called when the event happens, not when it is written.
 */
using System.Globalization;
using OutGame.Auth;

namespace OutGame.Analytics;

/// <summary>
/// Adds what every event tells besides its own values. It describes the moment of the event, which may be written
/// later.
/// </summary>
static class AnalyticsCommon
{
    const string EventSchemaVersion = "analytics_v2",
        EventSource = "client_manual";

    public const int MostParameters = RetentionTelemetryCore.MaxLegacyCommonParams;

    public static void Add(List<AnalyticsParam> to, AnalyticsSession session, long occurredAtMs)
    {
        to.Add(AnalyticsParam.Of("event_occurred_at_ms", occurredAtMs));
        to.Add(AnalyticsParam.Of("event_schema_version", EventSchemaVersion));
        to.Add(AnalyticsParam.Of("event_source", EventSource));
        to.Add(AnalyticsParam.Of("session_id", session.Id));
        to.Add(AnalyticsParam.Of("app_version", session.AppVersion));
        to.Add(AnalyticsParam.Of("platform", session.Platform));
        // Until the channel is resolved the parameter is left out, not sent empty: eleven are
        // added instead of twelve.
        if (ReleaseChannelContext.IsResolved)
            to.Add(AnalyticsParam.Of("release_channel", ReleaseChannelContext.Channel));
        SaveLoadDataManager save = SaveLoadDataManager.Instance;
        int run = save.Local.runCount,
            loop = save.Runtime.stageLoop;
        to.Add(AnalyticsParam.Of("run_number", run));
        to.Add(AnalyticsParam.Of("stage_loop", loop));
        to.Add(AnalyticsParam.Of("death_count", save.DeathCount));
        // The same counters again as text: run 3 gives the number 3 and the key "3".
        to.Add(AnalyticsParam.Of("run_number_key", run.ToString(CultureInfo.InvariantCulture)));
        to.Add(AnalyticsParam.Of("stage_loop_key", loop.ToString(CultureInfo.InvariantCulture)));
    }
}
