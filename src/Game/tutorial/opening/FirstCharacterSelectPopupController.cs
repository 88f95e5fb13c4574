using System.Collections;
using Engine;
using OutGame.Analytics;

/// <summary>
/// Shows a new player some pictures, which he turns like pages, and lets him choose the first of two heroes. The caller
/// opens it, waits for <see cref="RunOpeningSequence"/> and closes it.
/// </summary>
public sealed class FirstCharacterSelectPopupController : Component
{
    const string WarriorName = "hero.warrior",
        MageName = "hero.mage";
    const int InFront = 32766;
    const float ReadingSeconds = 0.8f;
    const float StepForwardSeconds = 0.4f,
        FromScale = 0.7f,
        HopSeconds = 0.15f,
        HopHeight = 24;

    public required Canvas rootCanvas;
    public required Group[] openingSteps;

    /// <summary>The picture with both heroes. The next one asks whether the player is sure of his choice.</summary>
    public int characterSelectStepIndex = 3;
    public float stepFadeSeconds = 0.5f;
    public required Button advanceButton,
        warriorButton,
        mageButton,
        warrior,
        mage,
        yesButton,
        noButton;
    public required TapSign waits;

    /// <summary>Hidden in pictures where the fire would shine through a hero who stands there.</summary>
    public required Box fire;
    public required Text step5Text,
        step6Text;

    /// <summary>The chosen hero in two pictures, and the one who stays.</summary>
    public required FigureImage chosen,
        leaving,
        other;
    public required Picture warriorPicture,
        magePicture;

    PlayerType _currentSelection;
    double? _openingStartTime;
    bool _characterButtonPressed,
        _advanceRequested;

    /// <summary>Whether the player is sure of his choice; null until he has answered.</summary>
    bool? _isSure;
    InputAction _back = null!; // Set when it is created.

    /// <summary>Raised once the choice is in the save.</summary>
    public event Action<PlayerType>? OnSelectionConfirmed;

    public void Open(PlayerType initialSelection)
    {
        ForgetPresses();
        _currentSelection = initialSelection;
        rootCanvas.Object.IsOn = true;
        rootCanvas.order = InFront;
        waits.Object.IsOn = false;
        foreach (Group step in openingSteps)
            (step.alpha, step.Object.IsOn) = (0, false);
    }

    public void Close()
    {
        rootCanvas.Object.IsOn = false;
        Group all = rootCanvas.Object.Need<Group>();
        all.alpha = 1;
        all.isLocked = false;
        all.letsThrough = false;
    }

    /// <summary>Ends at once if the player has chosen before.</summary>
    public IEnumerator RunOpeningSequence()
    {
        if (
            SaveLoadDataManager.Instance.Server.tutorialDone
            || SaveLoadDataManager.Instance.Local.initialCharacterSelected
            || openingSteps.Length == 0
        )
            yield break;
        _openingStartTime = Clock.Time;
        AnalyticsEventManager.Instance.LogOpeningBegin();
        for (int step = 0; step < openingSteps.Length; step++)
        {
            if (step == characterSelectStepIndex)
                yield return Co_ChooseUntilSure(openingSteps[step], openingSteps.ElementAtOrDefault(step + 1));
            // The question was a part of the choice.
            else if (step != characterSelectStepIndex + 1)
                yield return Co_Tell(openingSteps[step], hasFire: step != characterSelectStepIndex + 2);
        }
        ConfirmAndClose();
    }

    /// <summary>Stores the choice. In spite of its name it leaves the closing to the caller.</summary>
    public void ConfirmAndClose()
    {
        if (_currentSelection is not (PlayerType.Warrior or PlayerType.Mage))
            return;
        AnalyticsEventManager analytics = AnalyticsEventManager.Instance;
        analytics.LogCharacterSelect($"{_currentSelection}");
        analytics.LogOpeningComplete(Clock.Time - _openingStartTime);
        GameManager.Instance.TryChangePlayer(_currentSelection, -1);
        SaveLoadDataManager save = SaveLoadDataManager.Instance;
        save.ApplySelectedPlayerType(_currentSelection);
        save.Local.initialCharacterSelected = true;
        save.SaveCheckpoint(SaveMode.MetaOnly, immediate: true);
        UserProfileService
            .Instance.BeginAsAsync(_currentSelection)
            .Watch("showing the first hero as the player's face");
        OnSelectionConfirmed?.Invoke(_currentSelection);
    }

    protected override void Created()
    {
        foreach (Button one in (ReadOnlySpan<Button>)[warriorButton, warrior])
            one.Clicked += () => Choose(PlayerType.Warrior);
        foreach (Button one in (ReadOnlySpan<Button>)[mageButton, mage])
            one.Clicked += () => Choose(PlayerType.Mage);
        yesButton.Clicked += () => _isSure = true;
        noButton.Clicked += () => _isSure ??= false;
        advanceButton.Clicked += () => _advanceRequested = true;
        _back = Game.Of<Input>().Add(this, "back", Key.Escape, Key.ControllerEast, Key.ControllerBack);
    }

    protected override void Update()
    {
        if (_back.WasPressed && noButton.IsInReach)
            noButton.Press();
    }

    IEnumerator Co_Tell(Group page, bool hasFire)
    {
        advanceButton.Object.IsOn = true;
        fire.Object.IsOn = hasFire;
        yield return Co_Fade(page, isIn: true);
        yield return Co_WaitForTap();
        yield return Co_Fade(page, isIn: false);
    }

    /// <summary>After a no the player sees both heroes again.</summary>
    /// <param name="question">Null if the opening ends with the choice.</param>
    IEnumerator Co_ChooseUntilSure(Group both, Group? question)
    {
        advanceButton.Object.IsOn = false;
        do
        {
            fire.Object.IsOn = true;
            yield return Co_Choose(both);
            if (question is null)
                yield break;
            yield return Co_Confirm(question);
        } while (_isSure != true);
    }

    IEnumerator Co_Choose(Group both)
    {
        yield return Co_Ask(both);
        KeyCursor.Instance.Offer(_currentSelection == PlayerType.Mage ? mageButton : warriorButton);
        while (!_characterButtonPressed)
            yield return null;
        yield return Co_Fade(both, isIn: false);
    }

    IEnumerator Co_Confirm(Group question)
    {
        ShowChosen();
        chosen.Object.LocalScale = new(FromScale);
        chosen.Object.ScaleTo(1, StepForwardSeconds).With(Ease.OutBack).InRealTime();
        fire.Object.IsOn = false;
        yield return Co_Ask(question);
        while (_isSure is null)
            yield return null;
        yield return Co_Fade(question, isIn: false);
    }

    void Choose(PlayerType hero)
    {
        (_currentSelection, _characterButtonPressed) = (hero, true);
        // The hero hops, glad to go.
        Box box = (hero == PlayerType.Warrior ? warrior : mage).Object.Need<Box>();
        Game.Tweens.Kill(box);
        Game.Tweens.Run(box, HopSeconds, part => box.Shift = new(0, 4 * HopHeight * part * (1 - part)))
            .With(Ease.Linear)
            .InRealTime();
    }

    void ForgetPresses()
    {
        _characterButtonPressed = _advanceRequested = false;
        _isSure = null;
    }

    /// <summary>Waits for a new tap. A finger that still rests on the screen doesn't turn the page.</summary>
    IEnumerator Co_WaitForTap()
    {
        yield return null;
        Input input = Game.Of<Input>();
        while (input.PointersDown > 0)
            yield return null;
        _advanceRequested = false;
        double readAt = Clock.RealTime + ReadingSeconds;
        while (!_advanceRequested && input.PointersDown == 0)
        {
            yield return null;
            waits.Object.IsOn = Clock.IsRealOver(readAt);
        }
        waits.Object.IsOn = false;
    }

    /// <summary>
    /// Shows a question. Answers only count once the player has paused, since he may still be tapping to turn pages.
    /// Whoever has just said no knows what he will be asked, and needs no pause.
    /// </summary>
    IEnumerator Co_Ask(Group question)
    {
        yield return Co_Fade(question, isIn: true);
        var shown = new ShownSince(ShownSince.UnseenSeconds);
        while (_isSure is null && !shown.TakesPresses)
        {
            question.isLocked = true;
            yield return null;
        }
        question.isLocked = false;
        ForgetPresses();
    }

    IEnumerator Co_Fade(Group step, bool isIn)
    {
        step.Object.IsOn = step.isLocked = true;
        yield return isIn ? step.Co_Fade(0, 1, stepFadeSeconds) : step.Co_Fade(1, 0, stepFadeSeconds);
        step.isLocked = !isIn;
        step.Object.IsOn = isIn;
    }

    void ShowChosen()
    {
        bool isWarrior = _currentSelection == PlayerType.Warrior;
        chosen.picture = leaving.picture = isWarrior ? warriorPicture : magePicture;
        other.picture = isWarrior ? magePicture : warriorPicture;
        step5Text.WriteBy(() => Game.Of<Texts>().Format("first.sure", NameOfChosen()));
        step6Text.WriteBy(() => Game.Of<Texts>().Format("first.leaves", NameOfChosen()));
    }

    string NameOfChosen() => Game.Of<Texts>().Get(_currentSelection == PlayerType.Warrior ? WarriorName : MageName);
}
