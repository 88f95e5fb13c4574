using System.Collections.Frozen;
using Engine;

namespace OutGame.Analytics;

/// <summary>
/// Writes down events, which tell what players do and how their game runs. Callers needn't look at a result: a failure
/// loses the event and never disturbs the game.
/// </summary>
public sealed partial class AnalyticsEventManager : Singleton<AnalyticsEventManager>
{
    internal const string LogPrefix = "[Analytics]";
    const double SessionTimeoutMinutes = 30;

    /// <summary>Services count these events by themselves, and ours would be counted twice.</summary>
    static readonly FrozenSet<string> _mirrorBlockedEventNames = FrozenSet.Create(
        "app_open",
        "first_open",
        "session_start",
        "user_engagement",
        "screen_view",
        "app_update",
        "os_update",
        "notification_dismiss",
        "notification_foreground",
        "notification_open",
        "notification_receive",
        "ad_click",
        "ad_exposure",
        "ad_query",
        "ad_reward",
        "adunit_exposure",
        "app_exception",
        "app_remove",
        "app_clear_data",
        "ad_impression",
        "in_app_purchase",
        "purchase"
    );

    static AnalyticsJournal Journal => AnalyticsJournal.Instance;

    /// <summary>Empty before the first session.</summary>
    public string CurrentSessionId => Journal.Session.Id;

    /// <summary>
    /// The usual way, for all that has no method below. The names stand in <see cref="AnalyticsEvent"/>.
    /// </summary>
    public void LogMirroredEvent(string eventName, AnalyticsParam[]? parameters = null)
    {
        if (
            _mirrorBlockedEventNames.Contains(eventName)
            || eventName.StartsWith(AirbridgeEventMirror.ReservedNames, StringComparison.Ordinal)
        )
        {
            Log.Warning($"{LogPrefix} '{eventName}' is refused: services count it by themselves.");
            return;
        }
        AnalyticsParam[] own = parameters ?? [];
        if (eventName == AnalyticsEvent.IapPurchaseVerified)
        {
            Log.Warning($"{LogPrefix} nobody gets a copy of '{eventName}'.");
            LogEvent(eventName, own);
            return;
        }
        long now = UtcNowMs;
        LogEventAt(eventName, now, own);
        AirbridgeEventMirror.Track(eventName, own, Journal.Session, now);
    }

    /// <summary>Tells an event of which no <see cref="IAttributionService"/> gets a copy.</summary>
    public void LogEvent(string eventName, AnalyticsParam[] parameters) => LogEventAt(eventName, UtcNowMs, parameters);

    /// <summary>Describes the player until it is set anew. Before the first picture nothing is set.</summary>
    public void SetUserProperty(string name, string value)
    {
        if (!Journal.IsReady)
            return;
        try
        {
            Journal.Sink.SetProperty(name, value);
        }
        catch (Exception problem)
        {
            Log.Warning($"{LogPrefix} the property '{name}' is lost: {problem.Message}");
        }
    }

    public void FlushPendingEvents() => Journal.Pending.Flush(Journal.Sink);

    // The way to the camp.

    public void RecordTitleSceneTime() => Journal.Boot.ReachTitle(Journal.Now);

    public void RecordFirebaseInitStart() => Journal.Boot.Services = (Journal.Now, Journal.Boot.Services.End);

    public void RecordFirebaseInitEnd() => Journal.Boot.Services = (Journal.Boot.Services.Start, Journal.Now);

    public void RecordCloudsaveSyncStart() => Journal.Boot.CloudSave = (Journal.Now, Journal.Boot.CloudSave.End);

    public void RecordCloudsaveSyncEnd() => Journal.Boot.CloudSave = (Journal.Boot.CloudSave.Start, Journal.Now);

    /// <summary>Call it before you read the times below, since they end with the first arrival in the camp.</summary>
    public void RecordCampTime() => Journal.Boot.ReachCamp(Journal.Now);

    /// <summary>Null until both ends are known. That is also true of the two below.</summary>
    public double? GetTimeTitleToCampSeconds() => Journal.Boot.TitleToCamp?.TotalSeconds;

    public double? GetFirebaseInitMilliseconds() =>
        (Journal.Boot.Services.End - Journal.Boot.Services.Start)?.TotalMilliseconds;

    public double? GetCloudsaveSyncMilliseconds() =>
        (Journal.Boot.CloudSave.End - Journal.Boot.CloudSave.Start)?.TotalMilliseconds;

    static long UtcNowMs => Game.Current.Clock.GetUtcNow().ToUnixTimeMilliseconds();

    void LogEventAt(string eventName, long occurredAtMs, AnalyticsParam[] parameters)
    {
        try
        {
            var all = new List<AnalyticsParam>(parameters.Length + AnalyticsCommon.MostParameters);
            foreach (AnalyticsParam parameter in parameters)
                all.Add(
                    parameter.Name == AccountNumbers.Parameter
                        ? AccountNumbers.InPlaceOf(parameter)
                        : parameter.ToFirebaseParameter()
                );
            AnalyticsCommon.Add(all, Journal.Session, occurredAtMs);
            if (Journal.IsReady)
                Journal.Sink.Write(eventName, [.. all]);
            else
                Journal.Pending.Add(eventName, [.. all]);
        }
        catch (Exception problem)
        {
            Log.Warning($"{LogPrefix} '{eventName}' is lost: {problem.Message}");
        }
    }
}
