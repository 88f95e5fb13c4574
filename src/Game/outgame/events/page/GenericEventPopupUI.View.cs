/*
 * Fills the event page from _resources and _status. Apply makes the whole pass: ShowClaims,
 * ShowMinigame, ShowButtons and ShowTimes write their values through SetResourceText, LayOut
 * closes the gaps of disabled sections, and ApplyResourceSkin puts the event's own look over the
 * result. Places are worked out from Whole on each pass, not from where the last pass left them,
 * so sections can come and go as the status changes. The scene isn't part of that pass;
 * Co_ShowScene copies it on its own.
 */
using System.Collections;
using System.Numerics;
using Engine;
using OutGame.Backend;

/// <summary>What the page shows of an event. Its frame is as high as the sections that the event has.</summary>
public sealed partial class GenericEventPopupUI
{
    /// <summary>The frame is never higher than this, or it would cover the scene.</summary>
    const float MostFrame = 1100,
        FrameScale = 1.25f;

    /// <summary>The same limits for a wide window, where the frame lies beside the scene.</summary>
    const float MostBeside = 1620,
        ScaleBeside = 1.75f;

    public required Box frameRect,
        scenePlace;
    public required WhenWide besidePeople;
    public required Box loginRoot,
        participationRoot,
        loginCompletedRoot,
        participationCompletedRoot,
        loginBadge,
        participationBadge,
        dropRoot,
        minigameRoot;
    public required Button loginButton,
        participationButton,
        exchangeButton,
        modeButton,
        refreshButton;
    public required Text titleText,
        descriptionText,
        ownedText,
        remainingText,
        messageText;
    public required Text loginAmountText,
        participationAmountText,
        loginLabel,
        participationLabel;
    public required Text dropText,
        dropTitleText,
        dropDetailText,
        minigameText,
        minigameTitleText,
        minigameDetailText,
        minigameResetText;
    public required Slider dropSlider,
        minigameSlider;
    /// <summary>
    /// ApplyResourceSkin gives these four the coin's icon and switches them on, unless the event
    /// has a style of its own for their path.
    /// </summary>
    public required Image currencyIcon,
        goodsIcon,
        loginIcon,
        participationIcon;

    /// <summary>Places for an event's own pictures, in place of a scene.</summary>
    public Image? background,
        banner;

    /// <summary>The player's coins, with claimed ones that the server hasn't confirmed yet.</summary>
    long _displayedBalance;

    /// <summary>The frame was last laid out beside the scene, not below it.</summary>
    bool _isBeside;

    /// <summary>Says what opens the event's mode; null when it is open.</summary>
    string? _lockedBy;

    /// <summary>The scene above or beside the frame, and the event that it belongs to.</summary>
    SceneObject? _scene;
    GenericEventResources? _sceneOf;

    /// <summary>Where the parts lie when an event has every section. Read before any part is moved.</summary>
    WholePage Whole =>
        field ??= new(
            frameRect.size.Y,
            loginRoot.at.Offset.Y,
            participationRoot.at.Offset.Y,
            dropRoot.at.Offset.Y,
            minigameRoot.at.Offset.Y,
            exchangeButton.Object.Need<Box>().at.Offset,
            modeButton.Object.Need<Box>().at.Offset
        );

    public static string Localize(string key, string fallback) => UiLocalizationHelper.LocOrFallback(key, fallback);

    /// <summary>
    /// Makes the scene one step later than the page, since both in one step would be a visible hitch.
    /// </summary>
    IEnumerator Co_ShowScene()
    {
        yield return null;
        // Read after the wait, since another event may have been bound meanwhile. The scene of the
        // same event is left standing.
        if (_resources is not { } resources || _sceneOf == resources)
            yield break;
        _scene?.Destroy();
        _scene = resources.popupScene?.Copy(scenePlace.Object);
        // Remembered even for an event without a scene, so the old one is removed once and nothing
        // is tried again.
        _sceneOf = resources;
    }

    void Apply()
    {
        // Without resources nothing may be written: SetResourceText styles each text at once, and
        // Style needs _resources.
        if (_resources is not { } resources)
            return;
        SetResourceText(titleText, resources.GetTitle(_status.eventId));
        SetResourceText(descriptionText, resources.GetDescription());
        ShowClaims(_status);
        SetResourceText(dropText, $"{Number(_status.dailyDropCount)} / {Number(_status.dailyDropCap)}");
        SetResourceText(dropTitleText, Game.Of<Texts>().Get("UI_HowToObtainMore"));
        SetResourceText(dropDetailText, resources.GetDropDescription());
        Fill(dropSlider, _status.dailyDropCount, _status.dailyDropCap);
        ShowMinigame(_status, resources);
        LayOut(_status);
        ShowButtons(_status, resources);
        ShowTimes(_status, DailyResetPolicy.NowUtcMs);
        // Has to come last. It styles each text again, so a title or description with {balance} in
        // its wording, first written before ShowClaims ran, now gets the new number.
        ApplyResourceSkin(resources);
    }

    void ShowClaims(GenericEventStatus status)
    {
        GenericEventClaimFeedback.Display shown = Claims.GetDisplay(
            _accountContext,
            status,
            ItemManager.Instance.GetItemCount((ItemIDType)Coin.itemID)
        );
        // Kept in a field because FormatResourceText fills {balance} from it, in whichever text
        // the event uses that blank.
        _displayedBalance = shown.Balance;
        SetResourceText(ownedText, Number(shown.Balance));
        SetResourceText(loginAmountText, Number(status.loginAmount));
        SetResourceText(participationAmountText, Number(status.participationAmount));
        SetResourceText(loginLabel, Game.Of<Texts>().Get("UI_DailyAttendance_Name"));
        SetResourceText(participationLabel, Game.Of<Texts>().Get("UI_Event_HalloweenEscape_ParticipationReward_Name"));
        Show(
            loginButton,
            loginBadge,
            loginCompletedRoot,
            status.loginClaimable,
            shown.LoginClaimed,
            hasTakenPart: true
        );
        // Until the player has taken part, the button stays in place but reads UI_NotParticipated.
        // Either flag is enough to change that to the claim label.
        Show(
            participationButton,
            participationBadge,
            participationCompletedRoot,
            status.participationClaimable,
            shown.ParticipationClaimed,
            status.participationClaimable || status.participated
        );

        void Show(Button button, Box badge, Box done, bool isClaimable, bool isClaimed, bool hasTakenPart)
        {
            button.Object.IsOn = !isClaimed;
            done.Object.IsOn = isClaimed;
            // A running request or an unconfirmed claim blocks the press, while the badge below
            // looks at neither and isn't put out by them.
            button.isPressable = isClaimable && !_busy && !shown.Pending && status.active;
            badge.Object.IsOn = isClaimable && !isClaimed && status.active;
            Write(
                button,
                hasTakenPart ? Game.Of<Texts>().Get("UI_Claim_Name") : Game.Of<Texts>().Get("UI_NotParticipated")
            );
        }
    }

    void ShowMinigame(GenericEventStatus status, GenericEventResources resources)
    {
        // Negative numbers count as 0, but the granted amount isn't cut to the cap: 12 of 10 reads
        // "12 / 10".
        int granted = Math.Max(0, status.MinigameDisplayGranted);
        int cap = Math.Max(0, status.MinigameDisplayCap);
        SetResourceText(minigameText, $"{Number(granted)} / {Number(cap)}");
        SetResourceText(minigameTitleText, Game.Of<Texts>().Get("UI_HowToObtainMore"));
        SetResourceText(
            minigameDetailText,
            resources.GetMinigameDescription(cap, status.minigameCapPeriod, status.minigameCapDays)
        );
        Fill(minigameSlider, granted, cap);
    }

    void LayOut(GenericEventStatus status)
    {
        loginRoot.Object.IsOn = status.loginEnabled;
        participationRoot.Object.IsOn = status.participationEnabled;
        dropRoot.Object.IsOn = status.monsterDropEnabled;
        minigameRoot.Object.IsOn = status.minigameEnabled;
        // Whole is measured at its first use and then kept, so it must be read before the size and
        // offsets below are changed. The distance between two rows is what the frame loses when
        // one of them is missing.
        float gift = Whole.UpperGift - Whole.LowerGift;
        float gauge = Whole.UpperGauge - Whole.LowerGauge;
        float height =
            Whole.Height
            - (status.participationEnabled ? 0 : gift)
            - (status.loginEnabled ? 0 : gift)
            - (status.monsterDropEnabled ? 0 : gauge)
            - (status.minigameEnabled ? 0 : gauge);
        // A tall frame is scaled down to fit the limit: at height 900 the scale stays 1.75, since
        // 1620 / 900 is 1.8, and at 1200 it falls to 1.35.
        besidePeople.scale = Math.Min(ScaleBeside, MostBeside / height);
        besidePeople.Follow();
        _isBeside = besidePeople.IsWideNow;
        frameRect.size.Y = height;
        // Below the scene the same rule runs with the other limits: height 800 keeps 1.25, and
        // 1000 gives 1.1.
        frameRect.Object.LocalScale = new(_isBeside ? besidePeople.scale : Math.Min(FrameScale, MostFrame / height));
        // Without the login gift, participation moves up into its row, so a single gift is always
        // in the upper row.
        participationRoot.at = participationRoot.at with
        {
            Offset = new(0, status.loginEnabled ? Whole.LowerGift : Whole.UpperGift),
        };
        // The gauges close up the other way: without the minigame, the drop gauge moves down into
        // the lower row.
        dropRoot.at = dropRoot.at with
        {
            Offset = new(0, status.minigameEnabled ? Whole.UpperGauge : Whole.LowerGauge),
        };
    }

    void ShowButtons(GenericEventStatus status, GenericEventResources resources)
    {
        GenericEventModeLink? link = GenericEventModeLink.Find(resources);
        // The pattern covers both cases of the status, and the link is needed in either. An event
        // with a minigame hides the button while no minigame rewards are available; one without a
        // minigame shows it whenever there is a link.
        bool hasExchange = status.exchangePageId.Length > 0,
            hasMode = link is not null && status is { minigameEnabled: false } or { minigameRewardsAvailable: true };
        // Set before the button is written below, because TemplateOf puts this reason in place of
        // the event's own wording.
        _lockedBy = link?.LockedBy;
        exchangeButton.Object.IsOn = hasExchange;
        modeButton.Object.IsOn = hasMode;
        exchangeButton.isPressable = !_busy;
        modeButton.isPressable = !_busy && status.active && _lockedBy is null;
        Place(exchangeButton, Whole.Exchange, isAlone: !hasMode);
        Place(modeButton, Whole.Mode, isAlone: !hasExchange);
        Write(exchangeButton, Game.Of<Texts>().Get("UI_EventExchange"));
        Write(modeButton, _lockedBy ?? Game.Of<Texts>().Get("UI_Enter_Name"));
        // There is a message only when something went wrong.
        refreshButton.Object.IsOn = messageText.Value.Length > 0;
        refreshButton.isPressable = !_busy && !HasPendingClaim;

        // A lone button goes to the middle and keeps its height. The pair gets its places back
        // from Whole when both are shown again.
        static void Place(Button button, Vector2 place, bool isAlone)
        {
            Box box = button.Object.Need<Box>();
            box.at = box.at with { Offset = isAlone ? new(0, place.Y) : place };
        }
    }

    void ShowTimes(GenericEventStatus status, long now)
    {
        SetResourceText(remainingText, status.endsAtUtcMs < 1 ? "" : EventTimes.Left(status.endsAtUtcMs - now));
        // A missing reset time would also give a negative difference, so it is tested first and
        // leaves the text empty. A real one that has passed, say 5000 at 8000, shows that the
        // status is being synced.
        long reset = status.minigameResetsAtUtcMs - now;
        SetResourceText(
            minigameResetText,
            !status.minigameEnabled || status.minigameResetsAtUtcMs < 1 ? ""
                : reset <= 0 ? Game.Of<Texts>().Get("UI_StatusSyncing_Info")
                : Game.Of<Texts>().Format("event.resets", new TimeLeft(reset))
        );
    }

    /// <summary>
    /// Goes through SetResourceText so that the words are remembered and the event's wording for
    /// this label applies.
    /// </summary>
    void Write(Button button, string words) => SetResourceText(button.Object.NeedInChildren<Text>(), words);

    static void Fill(Slider gauge, int value, int cap)
    {
        // A cap of 0 gives the gauge a range of 1, so 0 of 0 is drawn as empty and not as a range
        // without length.
        gauge.most = Math.Max(1, cap);
        gauge.Set(value, tell: false);
    }

    /// <summary>
    /// Engine.Texts is written out because the plain name would mean this class's own Texts
    /// property here.
    /// </summary>
    static string Number(long value) => value.ToString("N0", Engine.Texts.Writing);

    /// <summary>
    /// Upper and lower are login and participation for the gifts, drop and minigame for the gauges.
    /// Whole fills them by position, and the compiler wouldn't notice two swapped floats.
    /// </summary>
    sealed record WholePage(
        float Height,
        float UpperGift,
        float LowerGift,
        float UpperGauge,
        float LowerGauge,
        Vector2 Exchange,
        Vector2 Mode
    );
}
