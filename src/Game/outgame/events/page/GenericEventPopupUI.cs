using Engine;
using OutGame.Auth;
using OutGame.Backend;

/// <summary>
/// The page of any event that the server runs: what it gives today, how else its coins can be earned, and where they
/// are spent. This file binds the page to an event and asks the server; the others show how the event stands (View) and
/// give the page the event's own look (Skin).
/// </summary>
public sealed partial class GenericEventPopupUI : PopupUI
{
    const long ResetAgainMs = 30_000;
    const float TakenSeconds = 4;

    /// <summary>Null, and the status empty, until the page is bound to an event.</summary>
    GenericEventResources? _resources;
    GenericEventStatus _status = new();

    /// <summary>Cancelled when the page closes or is bound anew, so that late answers don't change it.</summary>
    CancellationTokenSource _lifetime = new();

    /// <summary>The <see cref="AccountContext"/> for which the page was bound.</summary>
    string _accountContext = "";

    /// <summary>The server's day that is shown. Each day has its own gifts.</summary>
    string _displayedDay = "";

    /// <summary>The second in which the times were last written.</summary>
    long? _lastSecond;

    /// <summary>
    /// In milliseconds since 1970. Until then the server isn't asked again for a new round of the mini-game.
    /// </summary>
    long _nextMinigameRefreshAt;

    /// <summary>The server is being asked, and the buttons wait.</summary>
    bool _busy;

    /// <summary>The server has told how the event stands now.</summary>
    public event Action<GenericEventStatus>? Told;

    /// <summary>Follows all claims to their end, also when the page is closed meanwhile.</summary>
    static GenericEventClaimFeedback Claims => Game.Own<GenericEventClaimFeedback>();

    /// <summary>What an answer depends on. The page closes when any of it changes.</summary>
    static string AccountContext =>
        $"{AccountScopedCacheCoordinator.CurrentGeneration}|{AuthRuntimeContext.Uid}|"
        + $"{ReleaseChannelContext.Channel}|{Application.Version}";

    /// <summary>What players gather in the event. <see cref="Bind"/> refuses an event without it.</summary>
    Item Coin => _resources!.currencyItem!;

    bool HasPendingClaim => Claims.GetPending(_accountContext, _status.eventId) is not null;

    /// <exception cref="ArgumentException">The look belongs to another event.</exception>
    public void Bind(GenericEventStatus value, GenericEventResources visuals, long serverNowUtcMs)
    {
        if (!visuals.Matches(value.resourceId, value.currencyItemId))
            throw new ArgumentException($"The look of {value.eventId} belongs to another event.");
        _lifetime.Cancel();
        _status = value;
        _resources = visuals;
        _busy = false;
        _nextMinigameRefreshAt = 0;
        _accountContext = AccountContext;
        ForgetWritten();
        ReportUnknownParts(visuals);
        _displayedDay = DailyResetPolicy.DayKeyAt(serverNowUtcMs, 0);
        Apply();
    }

    protected override void Created()
    {
        base.Created();
        loginButton.Clicked += () => Claim(EventRewardKind.Login).Watch("claiming the gift of an event");
        participationButton.Clicked += () =>
            Claim(EventRewardKind.Participation).Watch("claiming the reward of an event");
        exchangeButton.Clicked += () => OpenExchange().Watch("opening the exchange of an event");
        refreshButton.Clicked += () => Refresh(force: true).Watch("asking for an event");
        modeButton.Clicked += OpenMode;
        Game.Of<Texts>().Changed += Apply;
    }

    protected override void Destroyed()
    {
        Game.Of<Texts>().Changed -= Apply;
        _lifetime.Cancel();
        base.Destroyed();
    }

    protected override void OnOpen()
    {
        base.OnOpen();
        _lifetime.Cancel();
        _lifetime = new();
        if (_resources is null)
            return;
        Apply();
        // A claim of the last opening may still be under way.
        if (Claims.GetPending(_accountContext, _status.eventId) is { } attempt)
            Observe(attempt, _lifetime.Token).Watch("waiting for the gift of an event");
        else
            Refresh(force: false).Watch("asking for an event");
    }

    protected override void Shown() => Run(Co_ShowScene());

    protected override void Dismissed()
    {
        _lifetime.Cancel();
        _busy = false;
    }

    protected override void Update()
    {
        if (!IsOpen || _resources is null)
            return;
        if (_isBeside != besidePeople.IsWideNow)
            LayOut(_status);
        long second = (long)Clock.RealTime;
        if (second == _lastSecond)
            return;
        _lastSecond = second;
        if (_accountContext != AccountContext)
        {
            Close();
            return;
        }
        long now = DailyResetPolicy.NowUtcMs;
        bool hasEnded = _status.endsAtUtcMs > 0 && now >= _status.endsAtUtcMs;
        ShowTimes(_status, now);
        if (!_busy && !HasPendingClaim)
            RefreshWhenDue(_status, now, hasEnded);
        if (!_status.active || !hasEnded)
            return;
        _status.active = false;
        Apply();
    }

    /// <summary>Asks the server when a new day has begun, or a new round of the mini-game's rewards.</summary>
    void RefreshWhenDue(GenericEventStatus status, long now, bool hasEnded)
    {
        string day = DailyResetPolicy.DayKeyAt(now, 0);
        if (day != _displayedDay)
        {
            _displayedDay = day;
            Refresh(force: false).Watch("asking for an event");
            return;
        }
        bool hasNewRound =
            status is { active: true, minigameEnabled: true, minigameResetsAtUtcMs: > 0 and var reset } && now >= reset;
        if (hasEnded || !hasNewRound || now < _nextMinigameRefreshAt)
            return;
        _nextMinigameRefreshAt = now + ResetAgainMs;
        Refresh(force: true).Watch("asking for an event");
    }

    /// <summary>False once the page was closed, or another account plays.</summary>
    bool IsCurrent(CancellationToken lifetime) =>
        !lifetime.IsCancellationRequested && IsAlive && _accountContext == AccountContext;

    void Take(GenericEventStatus status, long serverNowUtcMs)
    {
        _status = status;
        _displayedDay = DailyResetPolicy.DayKeyAt(serverNowUtcMs, 0);
        SetResourceText(messageText, "");
        Told.Tell(status, "events");
    }

    async Task Refresh(bool force)
    {
        if (_busy || HasPendingClaim || _resources is not { } resources)
            return;
        GenericEventStatus status = _status;
        CancellationToken lifetime = _lifetime.Token;
        _busy = true;
        Apply();
        try
        {
            ServerAnswer<GenericEventResponse> answer = await BackendClient.Ask(
                BackendClients.GenericEvent.GetActiveEventsAsync(lifetime, force)
            );
            if (!IsCurrent(lifetime))
                return;
            if (answer.Granted is { } told && TryTake(told, status, resources))
                return;
            // Without an answer, nobody knows whether there is something to claim.
            status.loginClaimable = status.participationClaimable = false;
            ShowFailure();
        }
        finally
        {
            Finish(lifetime);
        }
    }

    /// <summary>False when the answer has an event that this page can't show.</summary>
    bool TryTake(GenericEventResponse told, GenericEventStatus known, GenericEventResources resources)
    {
        GenericEventStatus? found = told.events.Find(one => one.eventId == known.eventId);
        if (found is null)
            // The event doesn't run any more.
            known.active = known.loginClaimable = known.participationClaimable = false;
        else if (!resources.Matches(found.resourceId, found.currencyItemId))
            return false;
        Take(found ?? known, told.serverNowUtcMs);
        return true;
    }

    async Task Claim(string kind)
    {
        CancellationToken lifetime = _lifetime.Token;
        if (
            _busy
            || !IsCurrent(lifetime)
            || Claims.Begin(_accountContext, _status, kind, _displayedDay) is not { } attempt
        )
            return;
        SetResourceText(messageText, "");
        Apply();
        IReadOnlyList<RewardPopup.RewardItemData> promised = [new((ItemIDType)Coin.itemID, attempt.PreviewAmount)];
        PopupCanvasManager.Instance.rewards.Show(promised);
        Send(attempt, promised).Watch("claiming from an event");
        await Observe(attempt, lifetime);
    }

    /// <summary>Goes on when the page is closed meanwhile.</summary>
    /// <param name="promised">What the player already reads that he has received.</param>
    static async Task Send(
        GenericEventClaimFeedback.Attempt attempt,
        IReadOnlyList<RewardPopup.RewardItemData> promised
    )
    {
        await Claims.SendAsync(attempt, static request =>
            BackendClients.GenericEvent.ClaimRewardAsync(request, CancellationToken.None)
        );
        ServerAnswer<GenericEventResponse> answer = await BackendClient.Ask(attempt.Completion);
        if (answer.Granted is not { } told || WasTakenElsewhere(told))
            PopupCanvasManager.Instance.rewards.Withdraw(promised);
    }

    static bool WasTakenElsewhere(GenericEventResponse told) => told is { idempotent: true, grantedAmount: 0 };

    async Task Observe(GenericEventClaimFeedback.Attempt attempt, CancellationToken lifetime)
    {
        ServerAnswer<GenericEventResponse> answer = await BackendClient.Ask(attempt.Completion);
        if (!IsCurrent(lifetime))
            return;
        if (answer.Granted is { status: { } status } told)
        {
            Take(status, told.serverNowUtcMs);
            if (WasTakenElsewhere(told))
                PopupCanvasManager.Instance.ShowSystemMessage("event.taken_elsewhere", TakenSeconds);
        }
        else
            ShowFailure();
        Apply();
    }

    async Task OpenExchange()
    {
        if (_busy || _resources is null)
            return;
        GenericEventStatus status = _status;
        CancellationToken lifetime = _lifetime.Token;
        _busy = true;
        Apply();
        try
        {
            await ShopManager.Instance.Exchange.Refresh(force: false);
            if (!IsCurrent(lifetime))
                return;
            if (!HasOpenExchange(status))
            {
                SetResourceText(messageText, Game.Of<Texts>().Get("UI_EventNotActive_Info"));
                return;
            }
            Close();
            Popups
                .Get<ExchangePopupUI>()
                .OpenWithEventCoinShopTab(
                    status.currencyRewardKey,
                    preferredCurrencyAccountId: null,
                    status.exchangePageId
                );
            PopupCanvasManager.Instance.OpenExchangeShopPopup();
        }
        finally
        {
            Finish(lifetime);
        }
    }

    /// <summary>
    /// Whether the exchange shop has the event's own page, where everything is paid with the event's coin.
    /// </summary>
    static bool HasOpenExchange(GenericEventStatus status)
    {
        ItemIDType? coin = AccountItems.ItemOf(status.currencyRewardKey);
        return ShopManager.Instance.Exchange.Pages.Any(page =>
            page is { IsForEvent: true, IsScopedCurrencyPage: false, IsOpen: true, CostItems.Count: > 0 }
            && page.PageId == status.exchangePageId
            && page.CostItems.All(cost => AccountItems.ItemOf(cost.ItemKey) == coin)
        );
    }

    void OpenMode()
    {
        if (
            _busy
            || _status is not { active: true } status
            || status is { minigameEnabled: true, minigameRewardsAvailable: false }
            || GenericEventModeLink.Find(_resources) is not { } link
        )
            return;
        Close();
        link.OpenFromShortcut();
    }

    void Finish(CancellationToken lifetime)
    {
        if (!IsCurrent(lifetime))
            return;
        _busy = false;
        Apply();
    }

    void ShowFailure() => SetResourceText(messageText, Game.Of<Texts>().Get(SystemMessages.Unreachable));
}
