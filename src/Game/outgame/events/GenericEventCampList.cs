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
    const float AgainSeconds = 5,
        SettlingPauseSeconds = 15;

    CancellationTokenSource _lifetime = new();

    /// <summary>For whom, and on which day, the server was asked last.</summary>
    (string Account, string Day) _asked = ("", "");
    double _nextLook,
        _nextSettling;

    static GenericEventCatalogCache Events => GenericEventCatalogCache.Instance;

    protected override void Enabled()
    {
        Game.Of<Texts>().Changed += Show;
        Events.Changed += Show;
        ShellCollectEventService.Instance.OnStatusChanged += ShellsChanged;
        Ask();
    }

    protected override void Disabled()
    {
        Game.Of<Texts>().Changed -= Show;
        Events.Changed -= Show;
        ShellCollectEventService.Instance.OnStatusChanged -= ShellsChanged;
        _lifetime.Cancel();
    }

    protected override void Update()
    {
        if (!Clock.IsRealOver(_nextLook))
            return;
        _nextLook = Clock.RealTime + 1;
        // The player may have given up an old run here, or the server has missed the end of the last one.
        if (Clock.IsRealOver(_nextSettling) && Game.Own<EventRunKeeper>().HasEnded)
        {
            _nextSettling = Clock.RealTime + SettlingPauseSeconds;
            Settle(_lifetime.Token).Watch("settling runs for events");
        }
        if (_asked == (AuthRuntimeContext.Uid, EventToday.Key))
            return;
        Ask();
        // The border has a gift for each day, too.
        if (_asked.Account.Length > 0)
            BorderBlockadeService.Instance.WarmupOverview();
    }

    void ShellsChanged(ShellCollectEventService.StatusSnapshot status) => Show();

    void Ask()
    {
        _lifetime.Cancel();
        _lifetime = new();
        _asked = (AuthRuntimeContext.Uid, EventToday.Key);
        Show();
        if (_asked.Account.Length > 0)
            Ask(_lifetime.Token).Watch("asking for events");
    }

    async Task Ask(CancellationToken ct)
    {
        RunSettlement.SettleLeft();
        // The festival may have ended by now, and then nothing else leads there.
        await MoonFestivalRunClient.TrySettleLeft();
        ServerAnswer<ShellCollectEventService.StatusSnapshot> shells = await BackendClient.Ask(
            ShellCollectEventService.Instance.Read(force: true, ct)
        );
        await Settle(ct);
        ServerAnswer<GenericEventResponse> answer = await BackendClient.Ask(
            BackendClients.GenericEvent.GetActiveEventsAsync(ct, forceRefresh: true)
        );
        if (ct.IsCancellationRequested)
            return;
        foreach (GenericEventStatus status in Events.Known)
            if (status.active && GenericEventRegistry.Load().Find(status) is null)
                Log.Warning(
                    "[GenericEvent] resource/item not registered: "
                        + $"{status.eventId}/{status.resourceId}/{status.currencyItemId}"
                );
        if (shells.IsOffline || answer.IsOffline)
            After(AgainSeconds, Ask);
    }

    /// <summary>The list doesn't wait for a run that can't be settled.</summary>
    static async Task Settle(CancellationToken ct)
    {
        try
        {
            await GenericEventRuntime.FlushPendingAsync(ct);
        }
        catch (Exception problem) when (problem is IOException or UnauthorizedAccessException)
        {
            Log.Warning("[GenericEvent] camp list: " + problem.Message);
        }
    }

    void Show()
    {
        List<CampGuest> guests = [];
        if (ShellGuest() is { } shells)
            guests.Add(shells);
        guests.AddRange(Events.Known.Select(GuestOf).OfType<CampGuest>());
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

    /// <summary>Null for an event that has ended, or that this game doesn't know.</summary>
    static CampGuest? GuestOf(GenericEventStatus status) =>
        status.active
        && GenericEventRegistry.Load().Find(status) is { } resources
        && (resources.campIcon ?? resources.currencyItem?.itemIcon) is { } icon
            ? new(
                CampGuest.Kind.Event,
                GenericEventResources.Resolve(resources.campTitle, resources.GetTitle(status.eventId)),
                icon,
                status.endsAtUtcMs,
                () => Open(status, resources)
            )
            {
                HasNews = EventGift.AllOf(status).Any(static gift => gift.IsClaimable),
            }
            : null;

    static void Open(GenericEventStatus status, GenericEventResources resources)
    {
        Sfx.Play(SfxId.UI_PopupSmallOpen);
        GenericEventPopupUI popup = Popups.Get<GenericEventPopupUI>();
        popup.Bind(status, resources, DailyResetPolicy.NowUtcMs);
        popup.Open();
    }
}
