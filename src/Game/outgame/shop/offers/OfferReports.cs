using OutGame.Analytics;
using OutGame.Backend;

namespace OutGame.IAP;

/// <summary>
/// Tells the server and the statistics what becomes of an offer. Any of it may fail without consequences.
/// </summary>
sealed class OfferReports(CampOffers offers)
{
    const string Close = "close";

    readonly Dictionary<string, (string Source, string Trigger)> _openings = new(StringComparer.Ordinal);
    readonly HashSet<(string Package, string Placement)> _seen = [];

    /// <summary>The session to which <see cref="_seen"/> belongs, and the one whose end was told.</summary>
    string _seenIn = "",
        _ended = "";
    (string Written, string Told) _session = ("", $"{Guid.NewGuid():N}");
    int _returns;

    /// <summary>
    /// The id by which the server knows this session. The journal's own id stays on this machine, so each of those gets
    /// a random one here.
    /// </summary>
    public string Session
    {
        get
        {
            string written = Journal.CurrentSessionId;
            if (written != _session.Written)
                _session = (written, $"{Guid.NewGuid():N}");
            return _session.Told;
        }
    }

    static AnalyticsEventManager Journal => AnalyticsEventManager.Instance;

    public void Forget(bool isOtherAccount)
    {
        _openings.Clear();
        _returns = 0;
        if (!isOtherAccount)
            return;
        _seen.Clear();
        _seenIn = "";
        _ended = "";
        _session = ("", $"{Guid.NewGuid():N}");
    }

    public bool TryGetOpening(string package, out string source, out string trigger)
    {
        bool isKnown = _openings.TryGetValue(package, out (string Source, string Trigger) opening);
        (source, trigger) = isKnown ? opening : ("", "");
        return isKnown;
    }

    /// <summary>Remembers why the server has begun an offer, for the report of its purchase.</summary>
    public void NoteOpening(string package, string source, string trigger) => _openings[package] = (source, trigger);

    public Task Record(string package, string what)
    {
        if (!offers.Book.IsOpen)
            return Task.CompletedTask;
        Tell(what, package);
        return Send(package, what);
    }

    /// <param name="reason">"dismiss", "purchase" or "expired"; otherwise "close".</param>
    public Task RecordClosed(string package, string reason)
    {
        if (!offers.Book.IsOpen)
            return Task.CompletedTask;
        Tell(Close, package);
        return Send(package, Close, reason);
    }

    public Task EndSession()
    {
        if (!offers.Book.IsOpen || _ended == Session)
            return Task.CompletedTask;
        _ended = Session;
        return Send("", "session_end");
    }

    /// <summary>Reports an offer once in each place and session.</summary>
    public void TellSeen(string package, string placement)
    {
        if (package.Length == 0 || placement.Length == 0)
            return;
        if (_seenIn != Session)
        {
            _seen.Clear();
            _seenIn = Session;
        }
        if (!_seen.Add((package, placement)))
            return;
        TryGetOpening(package, out string source, out string trigger);
        Journal.LogMirroredEvent(
            AnalyticsEvent.LimitedOfferImpression,
            [
                AnalyticsParam.Of("offer_id", package),
                AnalyticsParam.Of("package_id", package),
                AnalyticsParam.Of("placement", placement),
                AnalyticsParam.Of("offer_source", source),
                AnalyticsParam.Of("exposure_type", Exposure(package)),
                AnalyticsParam.Of("channel", source),
                AnalyticsParam.Of("revival_trigger", trigger),
                AnalyticsParam.Of("camp_visit_count", _returns),
            ]
        );
    }

    /// <param name="package">The id of a package, or the name of a bundle.</param>
    /// <param name="waited">Seconds since it was chosen; null for one that the player has opened himself.</param>
    public void TellOpened(string package, string source, double? waited)
    {
        bool isRevival = source.Equals("revival", StringComparison.OrdinalIgnoreCase);
        List<AnalyticsParam> told =
        [
            AnalyticsParam.Of("offer_id", package),
            AnalyticsParam.Of("package_id", package),
            AnalyticsParam.Of("open_source", source),
            AnalyticsParam.Of("exposure_type", isRevival ? "revival" : Exposure(package)),
            AnalyticsParam.Of(
                "channel",
                OfferArrival.IsManual(source) ? OfferArrival.Manual
                    : source.Equals("reminder", StringComparison.OrdinalIgnoreCase) ? "reminder"
                    : "auto_popup"
            ),
            AnalyticsParam.Of("revival_trigger", offers.Book.Find(package)?.RevivalTrigger ?? ""),
            AnalyticsParam.Of("camp_visit_count", _returns),
        ];
        if (waited is { } seconds)
            told.Add(AnalyticsParam.Of("queue_wait_ms", (long)(seconds * 1000)));
        Journal.LogMirroredEvent(AnalyticsEvent.LimitedOfferOpen, [.. told]);
    }

    /// <summary>"revival" for one that was offered again after its end.</summary>
    public string Exposure(string package) => offers.Book.Find(package) is { RevivalCount: > 0 } ? "revival" : "first";

    /// <param name="before">The offers until now; null when they weren't known.</param>
    public void TellSync(IapLimitedOfferSyncResponse told, IReadOnlyDictionary<string, IapLimitedOfferStateFb>? before)
    {
        _returns = told.CampReturnCount;
        Journal.SetUserProperty("star_upsell_arm", told.StarUpsellArm);
        Journal.SetUserProperty("first_day_cap", $"{told.First24HourCap}");
        TellAttribution();
        if (before is null)
            return;
        foreach (IapLimitedOfferStateFb offer in told.Offers)
        {
            if (offer.PackageId.Length == 0)
                continue;
            IapLimitedOfferStateFb? old = before.GetValueOrDefault(offer.PackageId);
            if (offer.ShowNew && old is not { ShowNew: true })
                Tell("new_icon", offer.PackageId, offer.RevivalTrigger);
            if (old is { RemainingMs: > 0 } && offer.IsIn(LimitedOfferStatus.Expired))
                Tell("expire", offer.PackageId);
        }
    }

    /// <summary>Notes which advertisement the player came from.</summary>
    static void TellAttribution()
    {
        if (!AirbridgeAttributionStore.TryGet(out string channel, out string campaign))
            return;
        if (channel.Length > 0)
            Journal.SetUserProperty("attribution_channel", channel);
        if (campaign.Length > 0)
            Journal.SetUserProperty("attribution_campaign", campaign);
    }

    void Tell(string what, string package, string trigger = "")
    {
        List<AnalyticsParam> told =
        [
            AnalyticsParam.Of("offer_event", what),
            AnalyticsParam.Of("package_id", package),
            AnalyticsParam.Of("offer_source", ""),
            AnalyticsParam.Of("camp_visit_count", _returns),
        ];
        if (trigger.Length > 0)
            told.Add(AnalyticsParam.Of("revival_trigger", trigger));
        Journal.LogMirroredEvent(AnalyticsEvent.LimitedOfferEvent, [.. told]);
    }

    Task Send(string package, string what, string reason = "") =>
        BackendClient.Ask(
            BackendClients.Iap.RecordLimitedPackageOfferEventAsync(
                new()
                {
                    packageId = package,
                    eventType = what,
                    sessionId = Session,
                    campEventId = offers.Now.Id,
                    eventId = $"{Guid.NewGuid():N}",
                    closeReason = reason,
                },
                CancellationToken.None
            )
        );
}
