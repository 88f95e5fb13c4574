/*
 * Takes events through Emit, which checks name, permission, payload and duplicate key, then the
 * room left in the session, before it adds the common parameters and calls the sink. RtEmitOutcome
 * tells where an event stopped. The totals, the duplicate keys and the loss table belong to one
 * session, and EnsureSession clears them when the provider gives another session id, so it has to
 * run before they are read. Clocks, session id, store and sink are handed in through the
 * constructor, so time and output are in the caller's hands.
 */
using System.Collections.Frozen;
using System.Globalization;

namespace OutGame.Analytics;

/// <summary>
/// Follows a new account through its first four days: what it tries, what stops it, what it waits for. This part
/// decides what may be told and of whom. It knows no rule of the game, and asks for nothing that is not handed to it.
/// </summary>
public sealed partial class RetentionTelemetryCore
{
    public const int RtSchema = 1;
    public const int MaxEventsPerSession = 500;

    /// <summary>The last places of a session are for visits only, which tell how many others were lost.</summary>
    public const int ReservedSummaryEvents = 24;

    public const long MaxPayloadBytesPerSession = 262_144;
    public const int MaxPayloadParams = 9;
    public const int MaxRtCommonParams = 4;
    public const int MaxLegacyCommonParams = 12;
    /// <summary>
    /// 9 + 4 + 12 = 25. Raising one of the three raises the total.
    /// </summary>
    public const int MaxTotalParams = MaxPayloadParams + MaxRtCommonParams + MaxLegacyCommonParams;
    public const int MaxNameLength = 40;
    public const int MaxStringValueLength = 100;
    /// <summary>
    /// Four days of 86,400,000 ms. IsWindowOpenAt leaves the end out, so an account exactly this
    /// old is already outside.
    /// </summary>
    public const long DetailWindowMs = 345_600_000;
    public const long ClockSkewThresholdMs = 300_000;
    public const int MaxLoadoutSlotsPerSnapshot = 16;
    public const int MaxRegisteredOpKeys = 256;

    /// <summary>The number of an account that hasn't played since the program began.</summary>
    public const int UnboundOwnerSeq = -1;

    const int BytesAroundPayload = 240,
        BytesAroundParam = 4;

    /// <summary>
    /// FindMistake refuses a payload that uses one of these names, so the parameters WithCommon
    /// adds can't meet a twin.
    /// </summary>
    static readonly FrozenSet<string> _reservedCommonKeys = FrozenSet.Create(
        "event_occurred_at_ms",
        "event_schema_version",
        "event_source",
        "session_id",
        "app_version",
        "platform",
        "release_channel",
        "run_number",
        "stage_loop",
        "death_count",
        "run_number_key",
        "stage_loop_key",
        "rt_schema",
        "event_id",
        "owner_seq",
        AccountNumbers.Parameter
    );

    static readonly FrozenSet<string> _eventNames = RtEvent.All.ToFrozenSet();

    readonly Func<string> _sessionIdProvider;
    /// <summary>
    /// The first serves calendar times, such as anchors and server skew; the second measures
    /// foreground time, where only the difference of two readings counts.
    /// </summary>
    readonly Func<long> _utcNowMs,
        _monotonicMs;
    readonly Action<string, AnalyticsParam[]> _sink;
    readonly IRetentionTelemetryStore _store;
    readonly Action<string>? _warn;
    /// <summary>
    /// Holds the keys of events that got a place in this session, not of those refused, gated or
    /// dropped.
    /// </summary>
    readonly HashSet<string> _dedup = [];
    readonly Dictionary<string, int> _droppedByEvent = [];
    string _sessionId = "";
    int _eventSeq,
        _opSeq,
        _visitSeq,
        _snapshotSeq;

    public RetentionTelemetryCore(
        Func<string> sessionIdProvider,
        Func<long> utcNowMs,
        Func<long> monotonicMs,
        Action<string, AnalyticsParam[]> sink,
        IRetentionTelemetryStore store,
        Action<string>? warn = null
    )
    {
        _sessionIdProvider = sessionIdProvider;
        _utcNowMs = utcNowMs;
        _monotonicMs = monotonicMs;
        _sink = sink;
        _store = store;
        _warn = warn;
    }

    public int SentCount { get; private set; }
    public long SentBytes { get; private set; }
    public int DroppedSinceVisit { get; private set; }
    public IReadOnlyDictionary<string, int> DroppedByEvent => _droppedByEvent;

    /// <summary>
    /// Length is counted in UTF-16 units: 100 pass unchanged, and of 101 the first 100 are kept.
    /// </summary>
    public static string ClampString(string value) =>
        value.Length <= MaxStringValueLength ? value : value[..MaxStringValueLength];

    public RtEmitOutcome Emit(string eventName, RtPayload? payload, string? dedupKey) =>
        Emit(eventName, payload, dedupKey, frozenOwnerSeq: null, frozenOwnerUid: null);

    /// <param name="frozenOwnerSeq">
    /// The owner's number when the event began; null for the account that plays now.
    /// </param>
    public RtEmitOutcome Emit(
        string eventName,
        RtPayload? payload,
        string? dedupKey,
        int? frozenOwnerSeq,
        string? frozenOwnerUid
    )
    {
        EnsureSession();
        if (!_eventNames.Contains(eventName))
            return Refuse($"unknown rt event '{eventName}'");
        (int ownerSeq, string? ownerUid) = frozenOwnerSeq is { } seq ? (seq, frozenOwnerUid) : (OwnerSeq, OwnerUid);
        // A frozen owner is judged by the anchor remembered for that uid, not by the account that
        // plays now. So a late answer for an earlier account can still be told while that
        // account's own window is open.
        if (!IsCollectionAllowed(eventName, frozenOwnerSeq is not null, ownerUid))
            return RtEmitOutcome.Gated;
        IReadOnlyList<AnalyticsParam> own = payload?.Items ?? [];
        if (FindMistake(own) is { } mistake)
            return Refuse($"{eventName}: {mistake}");
        if (dedupKey is not null && _dedup.Contains(dedupKey))
            return RtEmitOutcome.Duplicate;
        long bytes = EstimateBytes(eventName, own);
        if (!HasPlaceFor(eventName, bytes))
        {
            // Told by the next visit event. The dedup key is not yet stored at this point, so a
            // dropped event may be tried again with the same key.
            DroppedSinceVisit++;
            _droppedByEvent[eventName] = _droppedByEvent.GetValueOrDefault(eventName) + 1;
            return RtEmitOutcome.Dropped;
        }
        if (dedupKey is not null)
            _dedup.Add(dedupKey);
        AnalyticsParam[] all = WithCommon(own, ownerSeq, ownerUid);
        // Counted before the sink runs: if it throws, the place, the bytes and the dedup key stay
        // used, and a second try with that key gives Duplicate.
        SentCount++;
        SentBytes += bytes;
        if (eventName == RtEvent.Visit)
            DroppedSinceVisit = 0;
        try
        {
            // A failure in the sink must not reach the game code that reported the event, so it
            // becomes a warning and Unavailable.
            _sink(eventName, all);
        }
        catch (Exception problem)
        {
            Warn($"{eventName}: sink failed ({problem.GetType().Name})");
            return RtEmitOutcome.Unavailable;
        }
        return RtEmitOutcome.Sent;
    }

    bool HasPlaceFor(string eventName, long bytes)
    {
        // Other events stop once 500 - 24 = 476 are sent, while visits go on to 500. The byte
        // limit holds for both, so a visit can be dropped too.
        int most = eventName == RtEvent.Visit ? MaxEventsPerSession : MaxEventsPerSession - ReservedSummaryEvents;
        return SentCount < most && SentBytes + bytes <= MaxPayloadBytesPerSession;
    }

    AnalyticsParam[] WithCommon(IReadOnlyList<AnalyticsParam> own, int ownerSeq, string? ownerUid)
    {
        // Room for the four common parameters; without an owner only three are added. Nine of its
        // own and an owner make 13.
        var all = new List<AnalyticsParam>(own.Count + MaxRtCommonParams);
        all.AddRange(own);
        all.Add(AnalyticsParam.Long("rt_schema", RtSchema));
        all.Add(AnalyticsParam.String("event_id", NextId("e", ref _eventSeq)));
        all.Add(AnalyticsParam.Long("owner_seq", ownerSeq));
        if (!string.IsNullOrEmpty(ownerUid))
            all.Add(AnalyticsParam.String(AccountNumbers.Parameter, ownerUid).AsFirebaseOnly());
        return [.. all];
    }

    /// <summary>
    /// Begins to count anew when a new session has begun: limits, ids and duplicates belong to one session.
    /// </summary>
    void EnsureSession()
    {
        string now = _sessionIdProvider();
        if (now == _sessionId)
            return;
        _sessionId = now;
        // Event ids may start again at 1 because the session id is part of them. The visit, action
        // and snapshot counters run on, and the owner and the current visit stay as they are.
        _eventSeq = 0;
        SentCount = 0;
        SentBytes = 0;
        DroppedSinceVisit = 0;
        _droppedByEvent.Clear();
        _dedup.Clear();
    }

    /// <summary>
    /// Counts up first, so session "abc" with prefix "e" and a counter at 0 gives "abc-e1".
    /// </summary>
    string NextId(string prefix, ref int counter) =>
        string.Create(CultureInfo.InvariantCulture, $"{_sessionId}-{prefix}{++counter}");

    /// <summary>Null when all of them can be told.</summary>
    static string? FindMistake(IReadOnlyList<AnalyticsParam> own)
    {
        if (own.Count > MaxPayloadParams)
            return $"payload {own.Count} > {MaxPayloadParams}";
        for (int i = 0; i < own.Count; i++)
            if (!IsNameAllowed(own, i))
                return $"invalid/duplicate/reserved param '{own[i].Name}'";
        return null;
    }

    static bool IsNameAllowed(IReadOnlyList<AnalyticsParam> all, int index)
    {
        string name = all[index].Name;
        if (string.IsNullOrEmpty(name) || name.Length > MaxNameLength || _reservedCommonKeys.Contains(name))
            return false;
        // Looks only at earlier parameters, so of two with the same name the second is the one
        // reported.
        for (int i = 0; i < index; i++)
            if (all[i].Name == name)
                return false;
        return true;
    }

    /// <summary>
    /// An estimate in characters, not encoded bytes. A five-letter event without parameters counts
    /// 240 + 5 = 245; a parameter with a five-letter name and four characters of text adds 5 + 4 +
    /// 4 = 13. The common parameters are not measured one by one.
    /// </summary>
    static long EstimateBytes(string eventName, IReadOnlyList<AnalyticsParam> own)
    {
        long bytes = BytesAroundPayload + eventName.Length;
        foreach (AnalyticsParam parameter in own)
            bytes += parameter.Name.Length + parameter.ToDebugString().Length + BytesAroundParam;
        return bytes;
    }

    RtEmitOutcome Refuse(string why)
    {
        Warn(why);
        return RtEmitOutcome.Invalid;
    }

    void Warn(string message) => _warn?.Invoke($"{RetentionTelemetry.LogPrefix} {message}");
}
