using System.Collections;
using Engine;
using OutGame.Backend;

/// <summary>
/// The page of any event that the server runs: what it gives today, how else its coins can be earned, and where they
/// are spent. <see cref="Apply"/> writes all of it anew each second, from what the server has told last.
/// </summary>
public sealed partial class GenericEventPopupUI : PopupUI
{
    const long AskAgainMs = 30_000;

    public required EventCornerTexts corners;
    public required Box scenePlace;
    public required Text titleText,
        descriptionText;
    public required Image goodsIcon;

    /// <summary>Holds the gifts and the gauges. Those that the event doesn't have are switched off.</summary>
    public required Box today;
    public required EventGaugeRow drops,
        minigame;
    public required Faces faces;
    public required Button modeButton,
        exchangeButton;

    /// <summary>Places for an event's own pictures, in place of a scene.</summary>
    public Image? background,
        banner;

    /// <summary>Null, and the status empty, until the page is bound to an event.</summary>
    GenericEventResources? _resources;
    GenericEventStatus _status = new();

    /// <summary>The server's day that is shown. Each day has its own gifts.</summary>
    string _day = "";

    /// <summary>
    /// In milliseconds since 1970: when a new day, or a new round of the mini-game, makes what is shown old.
    /// </summary>
    long _oldAt;

    /// <summary>
    /// The <see cref="GenericEventCatalogCache.CurrentContext"/> for which the page was bound. It closes with any
    /// other.
    /// </summary>
    string _accountContext = "";

    /// <summary>The second in which the page was last written.</summary>
    long _writtenIn;

    /// <summary>The scene above or beside the frame, and the event that it belongs to.</summary>
    SceneObject? _scene;
    GenericEventResources? _sceneOf;

    public IReadOnlyList<EventGiftRow> Gifts => field ??= FindGifts();

    /// <summary>Knows all claims until their end, also when the page is closed meanwhile.</summary>
    static GenericEventClaimFeedback Claims => Game.Own<GenericEventClaimFeedback>();

    EventLook Look => field ??= new(this);

    /// <summary>What players gather in the event. <see cref="Bind"/> refuses an event without it.</summary>
    Item Coin => _resources!.currencyItem!;

    public static string Localize(string key, string fallback) => UiLocalizationHelper.LocOrFallback(key, fallback);

    /// <exception cref="ArgumentException">The look belongs to another event.</exception>
    public void Bind(GenericEventStatus value, GenericEventResources visuals, long serverNowUtcMs)
    {
        if (!visuals.Matches(value.resourceId, value.currencyItemId))
            throw new ArgumentException($"The look of {value.eventId} belongs to another event.");
        Look.ReportUnknownParts(visuals);
        _resources = visuals;
        _accountContext = GenericEventCatalogCache.CurrentContext;
        Take(value, serverNowUtcMs);
    }

    protected override void Created()
    {
        base.Created();
        foreach (EventGiftRow gift in Gifts)
            gift.claim.Clicked += () => Claim(gift.kind).Watch("claiming from an event");
        exchangeButton.Clicked += () => OpenExchange().Watch("opening the exchange of an event");
        modeButton.Clicked += OpenMode;
    }

    protected override void OnOpen()
    {
        base.OnOpen();
        Apply();
        faces.Ask(
            today,
            static ct => BackendClients.GenericEvent.GetActiveEventsAsync(ct, forceRefresh: false),
            Take,
            isKnown: _resources is not null
        );
    }

    protected override void Shown() => Run(Co_ShowScene());

    protected override void Update()
    {
        if (!IsOpen || _resources is null || _writtenIn == (long)Clock.RealTime)
            return;
        if (_accountContext != GenericEventCatalogCache.CurrentContext)
        {
            Close();
            return;
        }
        long now = DailyResetPolicy.NowUtcMs;
        if (now >= _oldAt)
        {
            _oldAt = now + AskAgainMs;
            faces.AskAgain();
        }
        Apply();
    }

    EventGiftRow RowOf(string kind) =>
        Gifts.FirstOrDefault(row => row.kind == kind)
        ?? throw new InvalidOperationException($"The page has no row for \"{kind}\".");

    List<EventGiftRow> FindGifts()
    {
        List<EventGiftRow> gifts = [];
        today.Object.GetAllInChildren(gifts, alsoInactive: true);
        return gifts;
    }

    /// <summary>
    /// Makes the scene one step later than the page, since both in one step would be a visible hitch.
    /// </summary>
    IEnumerator Co_ShowScene()
    {
        yield return null;
        if (_resources is not { } resources || _sceneOf == resources)
            yield break;
        _scene?.Destroy();
        _scene = resources.popupScene?.Copy(scenePlace.Object);
        _sceneOf = resources;
    }

    void Take(GenericEventStatus status, long serverNowUtcMs)
    {
        _status = status;
        _day = DailyResetPolicy.DayKeyAt(serverNowUtcMs, 0);
        _oldAt = DailyResetPolicy.NextResetAt(serverNowUtcMs, 0);
        // If the server still tells of the last round, it isn't asked all the time.
        if (status is { active: true, minigameEnabled: true, minigameResetsAtUtcMs: > 0 and var round })
            _oldAt = Math.Min(_oldAt, Math.Max(round, serverNowUtcMs + AskAgainMs));
        Apply();
    }

    /// <summary>Looks for the page's event among all that run now.</summary>
    void Take(GenericEventResponse told)
    {
        if (_resources is not { } resources)
        {
            faces.Show(ListFace.Empty);
            return;
        }
        GenericEventStatus? found = told.events.Find(one => one.eventId == _status.eventId);
        if (found is null)
        {
            // The event doesn't run any more.
            found = _status;
            found.End();
        }
        if (resources.Matches(found.resourceId, found.currencyItemId))
            Take(found, told.serverNowUtcMs);
        else
            faces.Show(ListFace.Failed);
    }

    /// <summary>The player reads at once that he has the gift. Goes on when the page is closed meanwhile.</summary>
    async Task Claim(string kind)
    {
        if (Claims.Begin(_accountContext, _status, kind, _day) is not { } attempt)
            return;
        Apply();
        ServerAnswer<GenericEventResponse> answer = await RewardClaim.Promised(
            [new((ItemIDType)Coin.itemID, attempt.PreviewAmount)],
            Send(),
            static answer => answer.Granted is not null && !IsTakenElsewhere(answer)
        );
        // By now the page may be closed, or that of another event.
        if (!IsAlive || _status.eventId != attempt.EventId)
            return;
        if (answer.Granted is { status: { } status } told)
            Take(status, told.serverNowUtcMs);
        else
            Apply();
        if (!IsOpen)
            return;
        if (IsTakenElsewhere(answer))
            Refusals.TellTakenElsewhere();
        else if (answer.Refused is { } reason)
        {
            Refusals.TellUnclaimed(reason);
            // The event may be over, or the day. Without a new answer the gift would be offered again.
            BackendClients.GenericEvent.InvalidateActiveEventsCache();
            faces.AskAgain();
        }
        else if (answer.Granted is null)
            SystemMessages.Refuse(SystemMessages.Unreachable);

        async Task<ServerAnswer<GenericEventResponse>> Send()
        {
            await Claims.SendAsync(attempt, static request =>
                BackendClients.GenericEvent.ClaimRewardAsync(request, CancellationToken.None)
            );
            return await BackendClient.Ask(attempt.Completion);
        }
    }

    static bool IsTakenElsewhere(ServerAnswer<GenericEventResponse> answer) =>
        answer.Granted is { idempotent: true, grantedAmount: 0 };

    async Task OpenExchange()
    {
        double opened = CameAt;
        exchangeButton.isPressable = false;
        string? refusal = await EventExchange.WhyShut(_status);
        exchangeButton.isPressable = true;
        // The player may have closed the page meanwhile.
        if (!IsOpen || CameAt != opened)
            return;
        // The page stays below it, so the way back leads here.
        if (refusal is null)
            EventExchange.Open(_status);
        else
            SystemMessages.Refuse(refusal);
    }

    void OpenMode()
    {
        if (GenericEventModeLink.Find(_resources) is not { } link)
            return;
        Close();
        link.OpenFromShortcut();
    }

    /// <summary>Writes the whole page. What the event itself changes of it comes last.</summary>
    void Apply()
    {
        if (_resources is not { } resources)
            return;
        if (_status.HasEnded(DailyResetPolicy.NowUtcMs))
            _status.End();
        GenericEventClaimFeedback.Attempt? claim = Claims.GetPending(_accountContext, _status.eventId);
        long balance = ItemManager.Instance.GetItemCount((ItemIDType)Coin.itemID) + (claim?.PreviewAmount ?? 0);
        GenericEventModeLink? link = GenericEventModeLink.Find(resources);

        Look.TakeOff();
        titleText.Value = resources.GetTitle(_status.eventId);
        descriptionText.Value = resources.GetDescription();
        corners.Show(_status.endsAtUtcMs, balance);
        corners.currencyIcon.picture = goodsIcon.picture = Coin.itemIcon;
        ShowGifts(claim);
        ShowGauges(resources);
        ShowButtons(link);
        Look.PutOn(resources, new(_status, resources.GetCurrencyName(), balance));
        // Counts more than the event's own words for the button.
        if (link?.LockedBy is { } reason)
            modeButton.Object.NeedInChildren<Text>().Value = reason;
        _writtenIn = (long)Clock.RealTime;
    }

    /// <param name="claim">The gift that the player has just taken, until the server confirms it.</param>
    void ShowGifts(GenericEventClaimFeedback.Attempt? claim)
    {
        foreach (EventGift gift in EventGift.AllOf(_status))
        {
            EventGiftRow row = RowOf(gift.Kind);
            row.Object.IsOn = gift.IsOffered;
            row.icon.picture = Coin.itemIcon;
            row.Show(gift.Amount, gift.IsClaimable, gift.IsClaimed || claim?.RewardKind == gift.Kind, gift.IsEarned);
            // One gift is claimed at a time.
            row.claim.isPressable &= claim is null;
        }
    }

    void ShowGauges(GenericEventResources resources)
    {
        drops.Object.IsOn = _status.monsterDropEnabled;
        drops.Show(_status.dailyDropCount, _status.dailyDropCap);
        drops.detail.Value = resources.GetDropDescription();

        int cap = Math.Max(0, _status.MinigameDisplayCap);
        minigame.Object.IsOn = _status.minigameEnabled;
        minigame.Show(Math.Max(0, _status.MinigameDisplayGranted), cap);
        minigame.detail.Value = resources.GetMinigameDescription(
            cap,
            _status.minigameCapPeriod,
            _status.minigameCapDays
        );
        long reset = _status.minigameResetsAtUtcMs - DailyResetPolicy.NowUtcMs;
        if (_status.minigameResetsAtUtcMs < 1)
            minigame.reset.Value = "";
        else if (reset <= 0)
            minigame.reset.Show("UI_StatusSyncing_Info");
        else
            minigame.reset.Show("event.resets", new TimeLeft(reset));
    }

    void ShowButtons(GenericEventModeLink? link)
    {
        exchangeButton.Object.IsOn = _status.exchangePageId.Length > 0;
        modeButton.Object.IsOn =
            link is not null && _status is { minigameEnabled: false } or { minigameRewardsAvailable: true };
        modeButton.isPressable = _status.active && link?.LockedBy is null;
        modeButton.Object.NeedInChildren<Text>().Show("UI_Enter_Name");
    }
}
