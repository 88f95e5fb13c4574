using System.Collections;
using System.Numerics;
using Audio.SFX;
using Engine;
using KarmaChoiceData = KarmaChoiceUIController.KarmaChoiceData;

/// <summary>
/// A karma level has been reached: the hero takes one bargain, or goes on without. Only that ends it. It knows nothing about
/// cards; whoever opens it decides what they are and what a chosen one does.
/// </summary>
public sealed class KarmaSelectUI : PopupUI
{
    const float SafeSeconds = 0.5f, FirstTurnSeconds = 0.22f, SecondsBetweenTurns = 0.17f, AwaySeconds = 0.3f, SwingSeconds = 0.9f, SwingDegrees = 13;

    public required KarmaChoiceUIController choiceController;
    public required Button selectButton, rerollButton, rerollAdFreeButton;

    /// <summary>The level whose cards these are.</summary>
    public required Text gradeValueText;

    /// <summary>All buttons. They come when the cards have been seen.</summary>
    public required Group footer;
    public required Box bell;
    public required CardFall fall;
    public float buttonEnableDelay = 0.6f, rerollChoicesRevealDelay = 0.2f;

    Action? _onSelectionComplete;
    Action<Action<List<KarmaChoiceData>>>? _rerollProvider;
    Action<KarmaChoiceData>? _onChoiceConfirmed;
    InputAction? _left, _right;
    Routine? _reroll;
    bool _isAdRunning;

    public bool IsRerollSequenceRunning => _reroll is { HasEnded: false };

    IRewardedAds? Ads => ShopManager.InstanceOrNone is { IsAdRemovalActive: true } ? null : Game.Find<IRewardedAds>();

    /// <param name="onComplete">Once, however it ends.</param>
    /// <param name="rerollProvider">Hands over the next page; null when there is none.</param>
    /// <param name="level">Left out, the one that was reached last.</param>
    public void Prepare(Action? onComplete, IEnumerable<KarmaChoiceData>? initialChoices, Action<Action<List<KarmaChoiceData>>>? rerollProvider, Action<KarmaChoiceData>? onChoiceConfirmed, int? level = null)
    {
        Complete();
        _reroll?.Stop();
        InitializeIfNeeded();
        (_onSelectionComplete, _rerollProvider, _onChoiceConfirmed, _isAdRunning) = (onComplete, rerollProvider, onChoiceConfirmed, false);
        rerollButton.Object.IsOn = rerollAdFreeButton.Object.IsOn = false;
        gradeValueText.Show("cards.level", level ?? (int)(KarmaManager.Instance?.CurrentKarmaPoints ?? 0));
        choiceController.ShowChoices(initialChoices);
    }

    public override void GoBack() { }

    public override IEnumerator OpenSequence()
    {
        fall.Clear();
        ShowFooter(0);
        choiceController.PrepareSkipCardHiddenForPresentation();
        choiceController.TurnCardsOver(FirstTurnSeconds, SecondsBetweenTurns);
        choiceController.PlaySkipCardOpenPresentation(this);
        bell.Object.LocalAngle = 0;
        Game.Tweens.Run(bell, SwingSeconds, part => bell.Object.LocalAngle = SwingDegrees * (1 - part) * MathF.Sin(part * 3 * MathF.Tau)).With(Ease.Linear);
        yield return base.OpenSequence();
        while (choiceController.IsSkipPresentationRunning) yield return null;
        rerollButton.Object.IsOn = _rerollProvider is not null && Ads is not null;
        rerollAdFreeButton.Object.IsOn = _rerollProvider is not null && Ads is null;
        yield return Co_EnableButtons();
    }

    public override IEnumerator CloseSequence()
    {
        yield return base.CloseSequence();
        // The stack lets play go on first.
        UIManager?.Settle();
        Complete();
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
        Input input = Game.Of<Input>();
        _left = input.Add(this, "card to the left", Key.Left, Key.A, Key.ControllerLeft, Key.StickLeft);
        _right = input.Add(this, "card to the right", Key.Right, Key.D, Key.ControllerRight, Key.StickRight);
    }

    protected override void Update()
    {
        if (canvasGroup.isLocked || UIManager is { } stack && stack.CurrentOpenPopup != this) return;
        if (_left is { WasPressed: true }) choiceController.Move(-1);
        if (_right is { WasPressed: true }) choiceController.Move(1);
    }

    /// <summary>Also when another screen, or the end of the scene, has closed it from below.</summary>
    protected override void Disabled()
    {
        base.Disabled();
        if (Stage == PopupStage.Closed && !_isClosing) Complete();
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
        if (string.IsNullOrEmpty(chosen.id)) return;
        ShowFooter(footer.alpha);
        try { _onChoiceConfirmed?.Invoke(chosen); }
        catch (Exception problem) { Log.Error($"[KarmaSelect] {chosen.id} could not be taken", problem); }
        GameManager.Instance?.ActivePlayer?.ApplyInvincibilityWithBlink(SafeSeconds);
        Close();
    }
}
