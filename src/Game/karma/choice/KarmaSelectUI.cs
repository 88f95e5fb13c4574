using System.Collections;
using System.Numerics;
using Audio.SFX;
using Engine;
using KarmaChoiceData = KarmaChoiceUIController.KarmaChoiceData;

/// <summary>
/// The choice that comes with a karma level: the player takes a card, or the way past them, and only that closes the
/// popup. Its caller decides what the cards are, and what a chosen one does.
/// </summary>
public sealed class KarmaSelectUI : PopupUI, ISteered
{
    const float SafeSeconds = 0.5f,
        FirstTurnSeconds = 0.22f,
        SwingSeconds = 0.9f,
        SkillSeconds = 0.6f,
        FooterSeconds = 0.15f,
        MostThumbSeconds = 4,
        SwingDegrees = 13;

    internal const float SecondsBetweenTurns = 0.17f;

    public required KarmaChoiceUIController choiceController;
    public required Button selectButton,
        rerollButton,
        rerollAdFreeButton;

    /// <summary>The level whose cards these are.</summary>
    public required Text gradeValueText;

    /// <summary>All buttons. They come when the cards have been seen.</summary>
    public required Group footer;

    /// <summary>Shows when the card in front can be taken.</summary>
    public required FillingButton filling;
    public required Box bell;

    /// <summary>
    /// A small wing for the way past the cards, as long as its own card has no room beside the others.
    /// </summary>
    public required Group wayName;
    public required CardFall fall;
    public float buttonEnableDelay = 0.6f,
        rerollChoicesRevealDelay = 0.2f;

    Action? _onSelectionComplete;
    Action<KarmaChoiceData>? _onChoiceConfirmed;
    Routine? _enabling;
    bool _isClosing,
        _isRehearsed,
        _haveHandsRested,
        _isLookedAt;

    public bool IsRerollSequenceRunning => Reroll.IsTurning;

    protected override bool ComesByItself => true;

    /// <summary>Whoever looks at the cards turns them at once. Only the buttons wait.</summary>
    protected override bool GuardsItself => true;

    KarmaReroll Reroll => field ??= new(this);

    /// <param name="onComplete">Called once, however the choice ends.</param>
    /// <param name="rerollProvider">Hands over the next page; null when there is none.</param>
    /// <param name="level">The level whose cards these are; left out, the last one that was reached.</param>
    public void Prepare(
        Action? onComplete,
        IEnumerable<KarmaChoiceData> initialChoices,
        Action<Action<List<KarmaChoiceData>>>? rerollProvider,
        Action<KarmaChoiceData>? onChoiceConfirmed,
        int? level = null
    )
    {
        Complete();
        InitializeIfNeeded();
        Reroll.Prepare(rerollProvider);
        (_onSelectionComplete, _onChoiceConfirmed) = (onComplete, onChoiceConfirmed);
        gradeValueText.Show("cards.level", level ?? (int)KarmaManager.Instance.CurrentKarmaPoints);
        choiceController.ShowChoices(initialChoices);
    }

    /// <summary>Prepares for the first choice, once for each game.</summary>
    public void Rehearse()
    {
        if (_isRehearsed || IsOpen)
            return;
        _isRehearsed = true;
        KarmaManager.Instance.Offers.Rehearse();
        KarmaRehearsal.Draw(this, KarmaManager.Instance.cardCatalog);
    }

    public override void GoBack() { }

    /// <summary>The button answers as soon as it is there, and the bell before.</summary>
    public override void RefuseKey()
    {
        if (canvasGroup.isLocked)
            Ring();
        else
            filling.Tremble();
    }

    /// <summary>
    /// Leads from card to card. Only the second step down reaches the new cards: whoever has come to the buttons by a
    /// step of the fight wants to go on choosing.
    /// </summary>
    public bool Steer(Vector2 way, Touchable? at)
    {
        if (_isClosing)
            return true;
        // Until the hands have rested, keys still lead the hero.
        if (canvasGroup.isLocked || !_haveHandsRested)
            Ring();
        else if (way.Y < 0 && !footer.isLocked)
            KeyCursor.Instance.Offer(at == selectButton && Reroll.Button is { } deal ? deal : selectButton);
        else if (way.X != 0 && (at is null || at == selectButton))
            choiceController.Move((int)way.X);
        return true;
    }

    public override IEnumerator OpenSequence()
    {
        fall.Clear();
        _haveHandsRested = _isLookedAt = false;
        ShowFooter(0);
        choiceController.PrepareSkipCardHiddenForPresentation();
        choiceController.TurnCardsOver(FirstTurnSeconds, SecondsBetweenTurns);
        choiceController.PlaySkipCardOpenPresentation(this);
        Ring();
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
            // Play goes on before the listeners are told.
            UIManager?.Settle();
            Complete();
        }
    }

    internal void LockFooter(bool isLocked) => footer.isLocked = isLocked;

    /// <summary>Lasts until all cards lie still: before that none can be moved.</summary>
    protected override IEnumerator PlayOpenAnimation()
    {
        yield return base.PlayOpenAnimation();
        while (choiceController.IsSkipPresentationRunning)
            yield return null;
        if (IsOpen)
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
        choiceController.OnChoiceFocused += _ => _isLookedAt = true;
        choiceController.OnChoiceSelected += _ => _isLookedAt = true;
        selectButton.Clicked += Take;
        selectButton.Held += filling.Tremble;
        rerollButton.Clicked += Reroll.AskAfterAd;
        rerollAdFreeButton.Clicked += Reroll.Ask;
    }

    protected override void LateUpdate()
    {
        wayName.alpha = _isClosing ? 0 : choiceController.UnreadWay;
        _haveHandsRested |= !canvasGroup.isLocked && Game.Own<RestingHands>().HaveRestedFor(FightPauseSeconds);
        // Hands that still fight may charge the skill there. Others only press slowly.
        if (!selectButton.IsHeldDown)
            selectButton.holdSeconds = _haveHandsRested ? 0 : SkillSeconds;
    }

    protected override void Enabled()
    {
        base.Enabled();
        Game.Of<Input>().PointerDown += Answer;
    }

    /// <summary>Ends the choice even if another screen, or the end of the scene, has closed the popup.</summary>
    protected override void Disabled()
    {
        base.Disabled();
        Game.Of<Input>().PointerDown -= Answer;
        if (Stage == PopupStage.Closed && !_isClosing)
            Complete();
    }

    protected override void Destroyed()
    {
        Complete();
        base.Destroyed();
    }

    /// <summary>
    /// A click that was still meant for a pot or an altar takes no card. The bell says that the cards have heard it.
    /// </summary>
    void Answer(int pointer, Vector2 place)
    {
        if (canvasGroup.isLocked && !_isClosing)
            Ring();
    }

    void Ring()
    {
        Game.Tweens.Kill(bell);
        bell.Shake(SwingDegrees, SwingSeconds);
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

    /// <summary>
    /// Fills the button in sight, and takes presses only then. While the hands still fight it waits, but it never falls
    /// back, and whoever turns the cards doesn't hold it up.
    /// </summary>
    IEnumerator Co_EnableButtons()
    {
        RestingHands hands = Game.Own<RestingHands>();
        PointingHand pointing = Game.Own<PointingHand>();
        double stillSince = Clock.RealTime;
        ShowFooter(0);
        Game.Tweens.ValueTo(footer, () => footer.alpha, alpha => footer.alpha = alpha, 1, FooterSeconds);
        for (float seconds = 0; seconds < buttonEnableDelay; )
        {
            filling.Filled = seconds / buttonEnableDelay;
            yield return null;
            bool haveHandsRested = _haveHandsRested || hands.HaveRested(stillSince, FightPauseSeconds);
            bool hasThumbRested =
                pointing.HasThumbRested(inSeconds: buttonEnableDelay)
                || Clock.IsRealOver(stillSince + MostThumbSeconds);
            if (_isLookedAt || filling.IsPointedAt || haveHandsRested && hasThumbRested)
                seconds += Clock.StepSeconds;
        }
        filling.Filled = 1;
        // It looks ready at once, so it doesn't come before it is.
        Reroll.ShowButton();
        LockFooter(false);
    }

    void ShowFooter(float alpha)
    {
        Game.Tweens.Kill(footer);
        footer.alpha = alpha;
        LockFooter(true);
    }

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
