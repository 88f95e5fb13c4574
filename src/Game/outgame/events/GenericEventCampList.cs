using Audio.SFX;
using Engine;
using OutGame.Auth;
using OutGame.Backend;

/// <summary>
/// Puts an entry for each current event into the camp's list of guests (<see cref="CampGuestList"/>). When the player
/// comes to the camp, and when a new day or another account begins there, the server is asked for the events until it
/// answers, after the last runs were settled.
/// </summary>
public sealed class GenericEventCampList : Component
{
    const float AgainSeconds = 5;

    readonly List<Entry> _entries = [];
    CancellationTokenSource _lifetime = new();

    /// <summary>For whom, and on which day, the server was asked last.</summary>
    (string Account, string Day) _asked = ("", "");
    double _nextLook;

    /// <summary>The page that was opened from here last. What it hears from the server also changes the list.</summary>
    GenericEventPopupUI? _page;

    protected override void Enabled()
    {
        Game.Of<Texts>().Changed += Show;
        ShellCollectEventService.Instance.OnStatusChanged += ShellsChanged;
        Ask();
    }

    protected override void Disabled()
    {
        Game.Of<Texts>().Changed -= Show;
        ShellCollectEventService.Instance.OnStatusChanged -= ShellsChanged;
        Follow(null);
        _lifetime.Cancel();
    }

    protected override void Update()
    {
        if (!Clock.IsRealOver(_nextLook))
            return;
        _nextLook = Clock.RealTime + 1;
        if (_asked != (AuthRuntimeContext.Uid, EventToday.Key))
            Ask();
    }

    void ShellsChanged(ShellCollectEventService.StatusSnapshot status) => Show();

    void Ask()
    {
        _lifetime.Cancel();
        _lifetime = new();
        string account = AuthRuntimeContext.Uid;
        if (_asked.Account != account)
            _entries.Clear();
        _asked = (account, EventToday.Key);
        Show();
        if (account.Length > 0)
            Ask(_lifetime.Token).Watch("asking for events");
    }

    async Task Ask(CancellationToken ct)
    {
        RunSettlement.SettleLeft();
        ServerAnswer<ShellCollectEventService.StatusSnapshot> shells = await BackendClient.Ask(
            ShellCollectEventService.Instance.Read(force: true, ct)
        );
        try
        {
            await GenericEventRuntime.FlushPendingAsync(ct);
        }
        // The list doesn't wait for a run that can't be settled.
        catch (Exception problem) when (problem is IOException or UnauthorizedAccessException)
        {
            Log.Warning("[GenericEvent] camp list: " + problem.Message);
        }
        ServerAnswer<GenericEventResponse> answer = await BackendClient.Ask(
            BackendClients.GenericEvent.GetActiveEventsAsync(ct, forceRefresh: true)
        );
        if (ct.IsCancellationRequested)
            return;
        if (answer.Granted is { } told)
        {
            Take(told);
            Show();
        }
        if (shells.IsOffline || answer.IsOffline)
            After(AgainSeconds, Ask);
    }

    void Take(GenericEventResponse answer)
    {
        GenericEventRegistry registry = GenericEventRegistry.Load();
        _entries.Clear();
        foreach (GenericEventStatus status in answer.events)
        {
            if (!status.active)
                continue;
            if (registry.TryResolve(status.resourceId, status.currencyItemId, out GenericEventResources? resources))
                _entries.Add(new(status, resources));
            else
                Log.Warning(
                    "[GenericEvent] resource/item not registered: "
                        + $"{status.eventId}/{status.resourceId}/{status.currencyItemId}"
                );
        }
    }

    void Show()
    {
        List<CampGuest> guests = [];
        if (ShellGuest() is { } shells)
            guests.Add(shells);
        guests.AddRange(_entries.Select(GuestOf).OfType<CampGuest>());
        Game.Own<CampGuestList>().Set(CampGuest.Kind.Event, guests);
    }

    static CampGuest? ShellGuest() =>
        ShellCollectEventService.Instance.CachedStatus is { IsRunning: true } shells
        && DataManager.Instance.ItemDB.GetItemByID((int)ItemIDType.EventCoin)?.itemIcon is { } icon
            ? new(CampGuest.Kind.Event, Game.Of<Texts>().Get("event.shells"), icon, shells.EndsAtMs, static () =>
                PopupCanvasManager.Instance.OpenShellCollectEventPopup()
            )
            {
                HasNews = shells.DailyBonusClaimable,
            }
            : null;

    /// <summary>Null for an event that has ended, or has no picture.</summary>
    CampGuest? GuestOf(Entry entry)
    {
        (GenericEventStatus status, GenericEventResources resources) = entry;
        if (!status.active || (resources.campIcon ?? resources.currencyItem?.itemIcon) is not { } icon)
            return null;
        return new(
            CampGuest.Kind.Event,
            GenericEventResources.Resolve(resources.campTitle, resources.GetTitle(status.eventId)),
            icon,
            status.endsAtUtcMs,
            () => Open(status.eventId)
        )
        {
            HasNews = EventGift.AllOf(status).Any(static gift => gift.IsClaimable),
        };
    }

    void Open(string eventId)
    {
        // The player may tap in the moment in which the event ends.
        if (_entries.Find(known => known.Status.eventId == eventId) is not { } entry)
            return;
        Sfx.Play(SfxId.UI_PopupSmallOpen);
        GenericEventPopupUI popup = Popups.Get<GenericEventPopupUI>();
        Follow(popup);
        popup.Bind(entry.Status, entry.Resources, DailyResetPolicy.NowUtcMs);
        popup.Open();
    }

    void Follow(GenericEventPopupUI? page)
    {
        _page?.Told -= Hear;
        _page = page;
        _page?.Told += Hear;
    }

    void Hear(GenericEventStatus status)
    {
        int known = _entries.FindIndex(entry => entry.Status.eventId == status.eventId);
        if (known < 0)
            return;
        _entries[known] = _entries[known] with { Status = status };
        Show();
    }

    sealed record Entry(GenericEventStatus Status, GenericEventResources Resources);
}
