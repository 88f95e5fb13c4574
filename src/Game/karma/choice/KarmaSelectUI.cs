using System.Collections;
using System.Numerics;
using Audio.SFX;
using Engine;
using OutGame.Ads;
using KarmaChoiceData = KarmaChoiceUIController.KarmaChoiceData;

/// <summary>
/// A karma level has been reached: the hero takes one bargain, or goes on without. Only that ends it. It knows nothing
/// about cards; whoever opens it decides what they are and what a chosen one does.
/// </summary>
public sealed class KarmaSelectUI : PopupUI, ISteered
{
    const float SafeSeconds = 0.5f,
        FirstTurnSeconds = 0.22f,
        SecondsBetweenTurns = 0.17f,
        AwaySeconds = 0.3f,
        SwingSeconds = 0.9f,
        SwingDegrees = 13;

    public required KarmaChoiceUIController choiceController;
    public required Button selectButton,
        rerollButton,
        rerollAdFreeButton;

    /// <summary>The level whose cards these are.</summary>
    public required Text gradeValueText;

    /// <summary>All buttons. They come when the cards have been seen.</summary>
    public required Group footer;
    public required Box bell;

    /// <summary>A small wing with its name, as long as its card has no room beside the others.</summary>
    public required Group wayName;
    public required CardFall fall;
    public float buttonEnableDelay = 0.6f,
        rerollChoicesRevealDelay = 0.2f;

    Action? _onSelectionComplete;
    Action<Action<List<KarmaChoiceData>>>? _rerollProvider;
    Action<KarmaChoiceData>? _onChoiceConfirmed;
    Routine? _reroll,
        _enabling;
    bool _isAdRunning,
        _isClosing,
        _isRehearsed;

    public bool IsRerollSequenceRunning => _reroll is { HasEnded: false };

    /// <param name="onComplete">Once, however it ends.</param>
    /// <param name="rerollProvider">Hands over the next page; null when there is none.</param>
    /// <param name="level">Left out, the one that was reached last.</param>
    public void Prepare(
        Action? onComplete,
        IEnumerable<KarmaChoiceData>? initialChoices,
        Action<Action<List<KarmaChoiceData>>>? rerollProvider,
        Action<KarmaChoiceData>? onChoiceConfirmed,
        int? level = null
    )
    {
        Complete();
        _reroll?.Stop();
        InitializeIfNeeded();
        (_onSelectionComplete, _rerollProvider, _onChoiceConfirmed, _isAdRunning) = (
            onComplete,
            rerollProvider,
            onChoiceConfirmed,
            false
        );
        rerollButton.Object.IsOn = rerollAdFreeButton.Object.IsOn = false;
        gradeValueText.Show("cards.level", level ?? (int)KarmaManager.Instance.CurrentKarmaPoints);
        choiceController.ShowChoices(initialChoices);
    }

    /// <summary>
    /// Draws cards that nobody sees, once, before a run is seen: their first letters and pictures would hold up the
    /// fight in which the first choice comes.
    /// </summary>
    public void Rehearse()
    {
        const int Cards = 3,
            Pages = 2;
        if (
            _isRehearsed
            || IsOpen
            || KarmaManager.Instance.cardCatalog is not { } catalog
            || Object.Get<Box>() is not { } root
        )
            return;
        _isRehearsed = true;
        KarmaCardEffect[] gains = Kinds(catalog.GetAllPositives()),
            prices = Kinds(catalog.GetAllNegatives());
        List<Shown> all = [];
        Object.GetAllInChildren(all, alsoInactive: true);
        var unseen = new SpriteList();
        for (int page = 0; page < Pages; page++)
        {
            Prepare(
                null,
                KarmaManager.BuildKarmaChoicesWithSkip(
                    gains
                        .Zip(prices)
                        .Skip(page * Cards)
                        .Take(Cards)
                        .Select(
                            (card, place) =>
                                new KarmaChoiceData
                                {
                                    grade = place + 1,
                                    positiveEffectId = card.First.EffectId,
                                    negativeEffectId = card.Second.EffectId,
                                    negativeDurationFloors = place + 3,
                                }
                        )
                ),
                null,
                null
            );
            root.LayoutNow();
            foreach (Shown one in all)
                if (one is Text or Image && one.Object.Get<Box>() is { } box)
                    one.Draw(unseen, box.Area, Matrix3x2.Identity, 1);
        }

        static KarmaCardEffect[] Kinds(IEnumerable<KarmaCardEffect> effects) =>
            [.. effects.DistinctBy(effect => effect.DescriptionLoc)];
    }

    public override void GoBack() { }

    /// <summary>From card to card, or down to the buttons and up again.</summary>
    public bool Steer(Vector2 way, Touchable? at)
    {
        if (canvasGroup.isLocked || way.Y > 0)
            return true;
        if (way.Y < 0 || at?.Object.IsIn(footer.Object) == true)
            return false;
        choiceController.Move((int)way.X);
        return true;
    }

    public override IEnumerator OpenSequence()
    {
        fall.Clear();
        ShowFooter(0);
        choiceController.PrepareSkipCardHiddenForPresentation();
        choiceController.TurnCardsOver(FirstTurnSeconds, SecondsBetweenTurns);
        choiceController.PlaySkipCardOpenPresentation(this);
        bell.Object.LocalAngle = 0;
        Game.Tweens.Run(bell, SwingSeconds, part =>
                bell.Object.LocalAngle = SwingDegrees * (1 - part) * MathF.Sin(part * 3 * MathF.Tau)
            )
            .With(Ease.Linear);
        yield return base.OpenSequence();
        yield return _enabling;
    }

    public override IEnumerator CloseSequence()
    {
        _isClosing = true;
        try
        {
            yield return base.CloseSequence();
        }
        finally
        {
            _isClosing = false;
            // Play goes on before anybody hears of it.
            UIManager?.Settle();
            Complete();
        }
    }

    /// <summary>Until all cards lie still: before that none can be moved.</summary>
    protected override IEnumerator PlayOpenAnimation()
    {
        yield return base.PlayOpenAnimation();
        while (choiceController.IsSkipPresentationRunning)
            yield return null;
        if (!IsOpen)
            yield break;
        rerollButton.Object.IsOn = _rerollProvider is not null && ShopManager.Ads is not null;
        rerollAdFreeButton.Object.IsOn = _rerollProvider is not null && ShopManager.Ads is null;
        _enabling = Run(Co_EnableButtons());
    }

    protected override IEnumerator PlayCloseAnimation()
    {
        ShowFooter(0);
        yield return fall.Play(choiceController);
    }

    protected override void Created()
    {
        base.Created();
        selectButton.Clicked += Take;
        rerollButton.Clicked += RerollAfterAd;
        rerollAdFreeButton.Clicked += Reroll;
    }

    protected override void LateUpdate() => wayName.alpha = _isClosing ? 0 : choiceController.UnreadWay;

    /// <summary>Also when another screen, or the end of the scene, has closed it from below.</summary>
    protected override void Disabled()
    {
        base.Disabled();
        if (Stage == PopupStage.Closed && !_isClosing)
            Complete();
    }

    protected override void Destroyed()
    {
        Complete();
        base.Destroyed();
    }

    void Take()
    {
        Sfx.PlayUI(SfxId.UI_KarmaSelectButton);
        choiceController.SelectCurrent();
        KarmaChoiceData chosen = choiceController.CurrentChoice;
        if (string.IsNullOrEmpty(chosen.id))
            return;
        ShowFooter(footer.alpha);
        try
        {
            _onChoiceConfirmed?.Invoke(chosen);
        }
        catch (Exception problem)
        {
            Log.Error($"[KarmaSelect] {chosen.id} could not be taken", problem);
        }
        GameManager.Instance.ActivePlayer?.ApplyInvincibilityWithBlink(SafeSeconds);
        Close();
    }

    void RerollAfterAd()
    {
        if (_rerollProvider is null || IsRerollSequenceRunning || _isAdRunning)
            return;
        if (ShopManager.Ads is not { } ads)
        {
            Reroll();
            return;
        }
        _isAdRunning = true;
        LockFooter(true);
        ads.ShowRewardedAd(
            AdPlacement.ShopKarmaReroll,
            () =>
            {
                if (EndAd())
                    Reroll();
            },
            () =>
            {
                if (EndAd())
                    TellAdFailed();
            },
            () =>
            {
                if (EndAd())
                    LockFooter(false);
            }
        );
    }

    /// <summary>False when it had ended before: a late answer changes nothing.</summary>
    bool EndAd()
    {
        bool wasRunning = _isAdRunning;
        _isAdRunning = false;
        return wasRunning && IsOpen;
    }

    void TellAdFailed()
    {
        const float MessageSeconds = 2;
        LockFooter(false);
        // In front of the popup, which would hide it in the world.
        PopupCanvasManager.Instance.ShowSystemMessage("ad_load_failed", MessageSeconds);
    }

    void Reroll()
    {
        if (_rerollProvider is not { } provider || IsRerollSequenceRunning)
            return;
        LockFooter(true);
        try
        {
            provider(Deliver);
        }
        catch (Exception problem)
        {
            Log.Warning($"[KarmaSelect] no new cards: {problem.GetType().Name}: {problem.Message}");
            LockFooter(false);
        }
    }

    void Deliver(List<KarmaChoiceData> next)
    {
        if (IsOpen && !IsRerollSequenceRunning)
            _reroll = Run(Co_Reroll(next));
    }

    IEnumerator Co_Reroll(List<KarmaChoiceData> next)
    {
        canvasGroup.isLocked = true;
        try
        {
            choiceController.PrepareSkipCardHiddenForPresentation();
            choiceController.TurnCardsAway();
            yield return Wait.RealSeconds(AwaySeconds + rerollChoicesRevealDelay);
            choiceController.ShowChoices(next);
            choiceController.TurnCardsOver(0, SecondsBetweenTurns);
            choiceController.PlaySkipCardRerollPresentation(this);
            rerollButton.Object.IsOn = rerollAdFreeButton.Object.IsOn = false;
            while (choiceController.IsSkipPresentationRunning)
                yield return null;
        }
        finally
        {
            if (IsOpen)
                canvasGroup.isLocked = UIManager is { } stack && stack.CurrentOpenPopup != this;
            LockFooter(false);
        }
    }

    IEnumerator Co_EnableButtons()
    {
        if (buttonEnableDelay > 0)
            yield return Game
                .Tweens.ValueTo(footer, () => footer.alpha, alpha => footer.alpha = alpha, 1, buttonEnableDelay)
                .With(Ease.InQuad);
        footer.alpha = 1;
        LockFooter(false);
    }

    void ShowFooter(float alpha)
    {
        Game.Tweens.Kill(footer);
        footer.alpha = alpha;
        LockFooter(true);
    }

    void LockFooter(bool isLocked) => footer.isLocked = isLocked;

    void Complete()
    {
        Action? told = _onSelectionComplete;
        _onSelectionComplete = null;
        try
        {
            told?.Invoke();
        }
        catch (Exception problem)
        {
            Log.Error("[KarmaSelect] whoever waited for the end failed", problem);
        }
    }
}
