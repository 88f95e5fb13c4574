using System.Collections;
using System.Numerics;
using Audio.SFX;
using Engine;
using KarmaChoiceData = KarmaChoiceUIController.KarmaChoiceData;

/// <summary>
/// The choice that comes with a karma level: the player takes a card or the skip card, and only that closes the popup.
/// Its caller decides what the cards are, and what a chosen one does.
/// </summary>
/// <remarks>
/// It mostly opens in the middle of a fight, so the player's next presses are still meant for the fight and must take
/// no card. That is why it opens in three steps. First the cards turn over; clicks only ring the bell, and keys move
/// the cards only if the hands have rested. Then clicks move them, too, while the button that takes a card fills. At
/// last that button is full; a press just before that waits for it. A new player first reads about the cards, and then
/// gets time to look at them.
/// </remarks>
public sealed class KarmaSelectUI : PopupUI, ISteered
{
    const float SafeSeconds = 0.5f,
        FirstTurnSeconds = 0.22f,
        SwingSeconds = 0.9f,
        SkillSeconds = 0.6f,
        SeenSeconds = 0.5f,
        UnnoticedSeconds = 2.5f,
        SwingDegrees = 13;

    public required KarmaChoiceUIController choiceController;
    public required Button selectButton,
        rerollButton,
        rerollAdFreeButton;

    /// <summary>The level whose cards these are.</summary>
    public required Text gradeValueText;

    /// <summary>All buttons. They appear when the cards lie still.</summary>
    public required Group footer;

    /// <summary>The look of <see cref="selectButton"/>, which shows by its colour how soon it can be pressed.</summary>
    public required FillingButton filling;

    /// <summary>On that button: what it does now.</summary>
    public required Text selectText;

    /// <summary>Rings when the popup opens, and for presses that come too early.</summary>
    public required Box bell;

    /// <summary>
    /// A small wing that stands for the skip card while that card has no room beside the others.
    /// </summary>
    public required Group wayName;

    /// <summary>Below that button: the key that presses it, for players who use keys.</summary>
    public required Box confirmKey;
    public required CardWords words;
    public required CardFall fall;
    public float buttonEnableDelay = 0.6f,
        rerollChoicesRevealDelay = 0.2f;

    Action? _onSelectionComplete;
    Action<KarmaChoiceData>? _onChoiceConfirmed;
    Routine? _enabling;
    string _taking = "";
    bool _isClosing,
        _isRehearsed;

    /// <summary>Null before the first cards.</summary>
    ShownSince? _shown;

    /// <summary>
    /// The last press that came too early to take a card. Whoever goes on pressing believes that he has taken it, and
    /// fights again.
    /// </summary>
    ShownSince? _pressedEarly;

    /// <summary>When a key last called a card, or new cards, in vain, in real time.</summary>
    double _calledInVainAt = double.NegativeInfinity;

    /// <summary>The player has gone down to the reroll button before it was there.</summary>
    bool _isDealCalled;

    public bool IsRerollSequenceRunning => Reroll.IsTurning;

    /// <summary>Clicks on cards count at once, since they take none. Only the buttons wait.</summary>
    public override PopupHearing Hearing => PopupHearing.GuardsItself;

    /// <summary>
    /// The player has paused and must have seen the cards, so from now on his presses are meant for them.
    /// </summary>
    internal bool HaveHandsRested => _shown is { HaveHandsRested: true };

    KarmaReroll Reroll => field ??= new(this);
    KarmaTaking Taking => field ??= new(this);

    /// <param name="onComplete">
    /// Called once when the choice is over, also when something else has closed the popup.
    /// </param>
    /// <param name="rerollProvider">Hands over the next page of cards; null when there is none.</param>
    /// <param name="level">The level whose cards these are; by default the last one that was reached.</param>
    public void Prepare(
        Action? onComplete,
        IEnumerable<KarmaChoiceData> initialChoices,
        Action<Action<List<KarmaChoiceData>>>? rerollProvider,
        Action<KarmaChoiceData>? onChoiceConfirmed,
        int? level = null
    )
    {
        EndClosing();
        Complete();
        Reroll.Prepare(rerollProvider);
        (_onSelectionComplete, _onChoiceConfirmed) = (onComplete, onChoiceConfirmed);
        gradeValueText.Show("cards.level", level ?? (int)KarmaManager.Instance.CurrentKarmaPoints);
        choiceController.ShowChoices(initialChoices);
    }

    /// <summary>Does once what would otherwise slow down the first choice.</summary>
    public void Rehearse()
    {
        if (_isRehearsed || IsOpen)
            return;
        _isRehearsed = true;
        KarmaManager.Instance.Offers.Rehearse();
        KarmaRehearsal.Draw(this, KarmaManager.Instance.cardCatalog);
    }

    public override void GoBack() { }

    /// <summary>
    /// Answers a press that came too early: by the bell, or by the button once that is there. If there are words to
    /// read, the press was meant for them.
    /// </summary>
    public override void RefuseKey()
    {
        if (words.waitsForTap.IsActive)
        {
            words.Close();
            return;
        }
        AwaitRest();
        if (canvasGroup.isLocked || words.AreShown || _isDealCalled)
            Ring();
        else
            Taking.PressEarly();
    }

    /// <summary>
    /// Left and right move the cards, wherever the frame lies. Down leads to the reroll button, and up back to the one
    /// that takes a card.
    /// </summary>
    public bool Steer(Vector2 way, Touchable? at)
    {
        if (_isClosing)
            return true;
        // Until the hands have rested, these keys are meant for the hero. Nor must they close words that nobody has
        // read.
        if (Reroll.IsTurning || !HaveHandsRested || canvasGroup.isLocked && words.AreShown)
        {
            // What comes sooner was pressed before he could see that there are cards.
            if (way.X != 0 && _shown?.HasLasted(SeenSeconds) == true)
                _calledInVainAt = Clock.RealTime;
            Ring();
            return true;
        }
        words.Close();
        Taking.TakeBackPress();
        if (_pressedEarly is { HaveHandsRested: false })
        {
            _calledInVainAt = Clock.RealTime;
            Ring();
            return true;
        }
        Button? deal = Reroll.Button;
        _isDealCalled = way.Y < 0 && footer.isLocked;
        if (way.X != 0 && (at is null || at == selectButton || at == deal))
            choiceController.Move((int)way.X);
        else if (way.Y < 0 && !footer.isLocked && (deal is null || at != deal))
            GoToDeal();
        else if (way.Y < 0 && at is not null)
            return false;
        return true;
    }

    public override IEnumerator OpenSequence()
    {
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
            // Play goes on before anybody hears that the choice is over.
            UIManager.Settle();
            Complete();
        }
    }

    internal void LockFooter(bool isLocked) => footer.isLocked = isLocked;

    /// <summary>Lasts until all cards lie still, and the popup stays locked until then.</summary>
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

    protected override void Shown()
    {
        fall.Clear();
        _isDealCalled = false;
        _pressedEarly = null;
        // The cards have waited for a pause in the fight, and it may end with a blow. So only a rest after that counts.
        _shown = new(ShownSince.FightRestSeconds, ShownSince.FightRestSeconds);
        Taking.Forget();
        ShowFooter(0);
        choiceController.TurnCardsOver(FirstTurnSeconds);
        choiceController.PlaySkipCardOpenPresentation(this);
        Ring();
    }

    protected override void Created()
    {
        base.Created();
        choiceController.OnChoiceFocused += _ => LookAtCards();
        choiceController.OnChoiceSelected += _ => LookAtCards();
        selectButton.Clicked += Take;
        selectButton.Held += () => EarlyPresses.Tremble(selectButton);
        foreach (Button button in new[] { rerollButton, rerollAdFreeButton })
            button.Clicked += () => Reroll.AskAfterAd().Watch("new cards for an advertisement");
    }

    protected override void LateUpdate()
    {
        wayName.alpha = _isClosing ? 0 : choiceController.UnreadWay;
        NameButton();
        confirmKey.Object.IsOn =
            !footer.isLocked
            && Game.Own<LastHand>().Now == Hand.Keys
            && (KeyCursor.Instance.Offered ?? KeyCursor.Instance.At) == selectButton;
        // In a fight a long press charges the skill. From rested hands it is just a slow click.
        if (!selectButton.IsHeldDown)
            selectButton.holdSeconds = HaveHandsRested ? 0 : SkillSeconds;
        Taking.GoOn();
    }

    protected override void Enabled()
    {
        base.Enabled();
        Game.Of<Input>().PointerDown += Answer;
    }

    protected override void Disabled()
    {
        base.Disabled();
        Game.Of<Input>().PointerDown -= Answer;
    }

    /// <summary>Ends the choice also when something else has put the popup away at once.</summary>
    protected override void Dismissed()
    {
        if (!_isClosing)
            Complete();
    }

    protected override void Destroyed()
    {
        Complete();
        base.Destroyed();
    }

    /// <summary>
    /// While the popup is locked, a click does nothing: it was still meant for the room. The bell shows that it was
    /// heard.
    /// </summary>
    void Answer(int pointer, Vector2 place)
    {
        if (_isClosing)
            return;
        if (canvasGroup.isLocked)
        {
            Ring();
            return;
        }
        words.Close();
        _isDealCalled = false;
        if (!footer.isLocked || Game.Screens.Under(place)?.GetInParents<Button>() != selectButton)
            return;
        AwaitRest();
        Taking.PressEarly();
    }

    /// <summary>From now on keys move the cards only after another rest.</summary>
    void AwaitRest() => _pressedEarly = new(leastRestSeconds: ShownSince.FightRestSeconds);

    /// <summary>Whoever has moved on past all cards reads on the button, too, that he takes none.</summary>
    void NameButton()
    {
        string taking = choiceController.IsSkipNext ? KarmaManager.KarmaSkipChoiceTitleKey : "cards.take";
        if (taking == _taking)
            return;
        _taking = taking;
        selectText.Show(taking);
    }

    void Ring()
    {
        Game.Tweens.Kill(bell);
        bell.Shake(SwingDegrees, SwingSeconds);
    }

    void LookAtCards()
    {
        Taking.LookAtCards();
        _calledInVainAt = double.NegativeInfinity;
    }

    void Take()
    {
        // He has called another card, or new ones, in vain, and may not have noticed that none has come.
        if (!Clock.IsRealOver(_calledInVainAt + UnnoticedSeconds))
        {
            _calledInVainAt = double.NegativeInfinity;
            EarlyPresses.Tremble(selectButton);
            return;
        }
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

    IEnumerator Co_EnableButtons()
    {
        yield return Taking.Co_Fill();
        // This one doesn't fill. It looks ready from the start, so it appears only now.
        Reroll.ShowButton();
        LockFooter(false);
        if (_isDealCalled)
            GoToDeal();
        _isDealCalled = false;
    }

    /// <summary>
    /// Whoever goes down wants other cards. If there are none this time, his next press must not take one of these.
    /// </summary>
    void GoToDeal()
    {
        KeyCursor.Instance.Offer(Reroll.Button ?? selectButton);
        if (Reroll.Button is not null)
            return;
        _calledInVainAt = Clock.RealTime;
        Ring();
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
            Log.Error("[KarmaSelect] the listener to the end of the choice failed", problem);
        }
    }
}
