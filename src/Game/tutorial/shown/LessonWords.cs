using System.Collections;
using System.Numerics;
using Engine;

/// <summary>
/// How lessons speak: one line at a time, over the hero's head or as a message, behind a screen that takes the taps.
/// All of it lasts in real time, since many lessons stop the game's. A tap counts once, and not before the line could
/// be read.
/// </summary>
public sealed class LessonWords(TutorialManager lessons)
{
    public const float ClickLockSeconds = 0.8f,
        FirstClickLockSeconds = 1.5f;
    const float RestSeconds = 0.7f,
        HudFadeSeconds = 0.2f,
        StandaloneClickLockSeconds = 0.5f,
        StubbornSeconds = 3,
        SecondTapSeconds = 0.25f;

    readonly BlockerFade _fade = new(lessons);
    double _clickableAt,
        _seenAt;
    bool _isAdvanceRequested;

    /// <summary>When a tap came too early; null for none.</summary>
    double? _noddedAt;

    /// <summary>When the line came by itself; null for one that has followed a tap.</summary>
    double? _cameAt;

    /// <summary>When the last line was tapped away.</summary>
    double _tappedAwayAt = double.NegativeInfinity;

    /// <summary>The number of the last message that was a line of a lesson.</summary>
    int _toast;

    /// <summary>
    /// True for a moment after a line was tapped away: a second tap isn't meant for what lay behind it.
    /// </summary>
    public bool WasJustTappedAway => !Clock.IsRealOver(_tappedAwayAt + SecondTapSeconds);

    /// <summary>The line that is read.</summary>
    public int Index { get; set; }

    /// <summary>True while a picture explains something outside of any lesson.</summary>
    public bool IsStandaloneGuideActive { get; private set; }

    public static TutorialBlockerUI? Blocker => PopupCanvasManager.InstanceOrNone?.tutorialBlocker;
    static FixedCanvasManager? Hud => FixedCanvasManager.InstanceOrNone;
    Clock Clock => lessons.Clock;

    /// <summary>False while a tap would come too early.</summary>
    public bool IsClickable => Clock.IsRealOver(_clickableAt);

    /// <summary>
    /// A tap that came too early counts when the line could be read, if it was made on the line itself.
    /// </summary>
    bool IsRead => _isAdvanceRequested && IsClickable;

    /// <summary>
    /// True for clicks that go on as in a fight, when a line has just come: they aren't meant for it.
    /// </summary>
    bool IsStillStriking =>
        _cameAt is { } came && !Clock.IsRealOver(came + StubbornSeconds) && !Game.Own<RestingHands>().HavePaused;

    /// <summary>Whether nothing else lies over the line. A message may itself lie where the screen is tapped.</summary>
    static bool IsInFront =>
        Blocker is { tap.IsInReach: true }
        || PopupCanvasManager.Instance.systemMessageUI is { IsShowing: true, tap.IsInReach: true };

    internal void Begin(int index)
    {
        lessons.HideMilestone();
        if (IsStandaloneGuideActive)
        {
            IsStandaloneGuideActive = false;
            HideGuide();
        }
        Index = index;
        _isAdvanceRequested = false;
        LockTaps(ClickLockSeconds);
    }

    // A whole step.

    /// <summary>Says all lines of a step, one after the other, and ends it.</summary>
    /// <param name="afterFirst">Called once the first line was read.</param>
    public IEnumerator Co_SayAll(TutorialStepData step, SceneObject? target, Action? afterFirst = null)
    {
        ShowBlocker(fadesHud: true);
        for (int first = Index; Index < step.messages.Length; Index++)
        {
            HideLine();
            yield return Co_ShowAndWait(step, Index, target);
            if (Index == first)
                afterFirst?.Invoke();
        }
        HideLine();
        lessons.EndTutorialSequence();
    }

    /// <summary>Shows one line until it was read.</summary>
    public IEnumerator Co_ShowAndWait(TutorialStepData step, int index, SceneObject? target)
    {
        Show(step, index, target);
        using var steering = new SteeringPresses();
        double shownAt = Clock.RealTime,
            restsFrom = shownAt;
        bool followsFight = index == 0 && step.KindOf(index) == TutorialStepData.MessageKind.SystemMessage;
        while (!IsRead)
        {
            yield return null;
            // Another message may have taken the place of the line, or its screen was away: without it nobody would
            // know that the game waits for a press.
            if (
                !_isAdvanceRequested
                && step.KindOf(index) == TutorialStepData.MessageKind.SystemMessage
                && PopupCanvasManager.Instance is { Object.IsActive: true, systemMessageUI.IsShowing: false }
            )
                Show(step, index, target);
            if (!steering.HasBegun(Direction.Up, Direction.Down, Direction.Left, Direction.Right))
                continue;
            steering.Forget();
            // Steering also ends a line, but not for a player who was still walking and hasn't read it: he must have
            // rested, or press on and on. What comes after a fight hears only who has rested. In a fight he meant a
            // blow: there only the key that is shown ends the line.
            bool isMeant = followsFight
                ? Game.Own<RestingHands>().HaveRead(shownAt)
                : Clock.IsRealOver(restsFrom + RestSeconds) || Clock.IsRealOver(shownAt + StubbornSeconds);
            if (!isMeant)
                Nod();
            else if (DodgeLesson.FindFoe() is null && IsInFront)
                Tap();
            restsFrom = Clock.RealTime;
        }
        TapAway();
    }

    public IEnumerator Co_WaitForTap()
    {
        while (!IsRead)
            yield return null;
        TapAway();
    }

    void TapAway() => (_isAdvanceRequested, _tappedAwayAt) = (false, Clock.RealTime);

    public void Show(TutorialStepData step, int index, SceneObject? target)
    {
        if (index < 0 || index >= step.messages.Length)
            return;
        _isAdvanceRequested = false;
        float seconds = index == 0 ? FirstClickLockSeconds : ClickLockSeconds;
        LockTaps(seconds);
        if (index == 0 && !WasJustTappedAway)
            _cameAt = Clock.RealTime;
        HideToast();
        if (step.KindOf(index) == TutorialStepData.MessageKind.SystemMessage)
        {
            HideSpeechBubble();
            PopupCanvasManager.Instance.ShowSystemMessage(step.MessageOf(index), waitForClick: true, onComplete: () =>
                _isAdvanceRequested = true
            );
            SystemMessageUI toast = PopupCanvasManager.Instance.systemMessageUI;
            // Or a player who taps early would see a screen that looks free and hears nothing yet.
            toast.StayFor(seconds);
            PlaceToast();
            _toast = toast.ShowGeneration;
        }
        else
            ShowSpeechBubble(target, step.MessageOf(index), seconds, step.place);
    }

    public void LockTaps(float seconds)
    {
        _clickableAt = Clock.RealTime + seconds;
        _noddedAt = null;
        _cameAt = null;
    }

    /// <summary>
    /// Moves the message where it hides neither the hero of whom it speaks nor his name, on the stage of the heroes.
    /// </summary>
    static void PlaceToast()
    {
        const float BelowTheHeroes = -1230,
            OverTheFootlights = -1560;
        PopupCanvasManager hub = PopupCanvasManager.Instance;
        if (hub.FindPopup<CharacterSelectPopupUI>() is { IsOpen: true })
            hub.systemMessageUI.Object.Need<Box>().Shift = new(
                0,
                WhenWide.IsWide(hub.Game.Screens) ? OverTheFootlights : BelowTheHeroes
            );
    }

    /// <summary>
    /// Lets Escape close the popup of a lesson that already points at its way out, and do nothing before.
    /// </summary>
    public void GoBack(PopupUI led)
    {
        if (led.closeButton is { } close && Game.Current.Scenes.Find<ScreenPointer>()?.Found?.Object == close.Object)
            Tap();
    }

    /// <summary>One gesture on the screen in front of the game, or a press of the key that confirms.</summary>
    public void Tap()
    {
        if (TransitionCanvasManager.Instance.IsCovered)
            return;
        if (lessons.Guides.IsRunning)
            lessons.Guides.Tap();
        else if (!IsClickable && Clock.IsRealOver(_seenAt) && Blocker is { WasLitPressed: true })
            _isAdvanceRequested = true;
        else if (IsStillStriking || (!IsClickable && !TryTakeSecondTap()))
            Nod();
        else if (IsStandaloneGuideActive)
            HideStandaloneGuide();
        else if (lessons.CurrentStep != TutorialStepType.None)
            _isAdvanceRequested = true;
    }

    /// <summary>
    /// A player who taps again after the nod has read fast. The second tap of a double click doesn't count.
    /// </summary>
    bool TryTakeSecondTap()
    {
        _noddedAt ??= Clock.RealTime;
        if (!Clock.IsRealOver(_noddedAt.Value + SecondTapSeconds))
            return false;
        _clickableAt = Clock.RealTime;
        return true;
    }

    /// <summary>
    /// Lets the line swell for a tap that came too early: it was heard, but there is something to read first.
    /// </summary>
    internal void Nod()
    {
        const float NodSeconds = 0.25f,
            SwellBy = 0.12f;
        Text? line = PopupCanvasManager.Instance.systemMessageUI is { IsShowing: true } toast
            ? toast.messageText
            : WorldSpaceCanvasRoot.Instance.CurrentSpeechBubble?.messageText;
        if (line is null)
            return;
        lessons.Game.Tweens.Kill(line);
        line.Swell(SwellBy, NodSeconds).InRealTime();
    }

    // Bubbles.

    public void HideSpeechBubble() => WorldSpaceCanvasRoot.InstanceOrNone?.HideSpeechBubble();

    void ShowSpeechBubble(SceneObject? target, string message, float readySeconds, BubblePlace place)
    {
        if (target is not { IsAlive: true })
            return;
        CameraController.Instance.SetTarget(target);
        WorldSpaceCanvasRoot.Instance.ShowSpeechBubble(target, message, readySeconds: readySeconds, place: place);
    }

    public void HideLine()
    {
        HideSpeechBubble();
        HideToast();
    }

    /// <summary>Hides the message of a lesson. Others stay: that a login was linked, for instance.</summary>
    void HideToast()
    {
        if (PopupCanvasManager.InstanceOrNone is { systemMessageUI: var toast } && toast.IsShowingGeneration(_toast))
            toast.HideImmediate();
    }

    // The screen that takes the taps, and the HUD behind it.

    public void ShowBlocker(bool fadesHud)
    {
        if (Blocker is not { } blocker)
            return;
        LockTaps(ClickLockSeconds);
        if (fadesHud)
            Hud?.FadeRootOnlyTo(0, HudFadeSeconds);
        _fade.In(blocker);
    }

    /// <summary>Lets taps reach the game at once, while the screen still fades.</summary>
    public void FadeOutBlocker()
    {
        if (Blocker is { Object.IsOn: true } blocker)
            _fade.Out(blocker, StageGuideCleanup.UseImmediateTeardown(lessons.IsActive));
    }

    /// <summary>Shows the HUD, but not over the board or the cards, which bring it back when they close.</summary>
    public void ShowHud()
    {
        if (UIManager.Instance.CurrentOpenPopup?.Object.GetInChildren<HeroInSight>() is null)
            Hud?.FadeRootOnlyTo(1, HudFadeSeconds);
    }

    // Pictures that explain.

    public void ShowGuide(TutorialBlockerUI.TutorialGuideType type, bool isBlocking)
    {
        // Or the end of the fade would hide the picture, too.
        if (Blocker?.ShowGuide(type, isBlocking) == true)
            _fade.Stop();
    }

    public void HideGuide() => Blocker?.HideGuide();

    public IEnumerator Co_ShowGuideAndWait(TutorialBlockerUI.TutorialGuideType type)
    {
        yield return Co_TapGuide(type);
        FadeOutBlocker();
    }

    /// <summary>
    /// Shows a picture until the player has tapped. The lesson, not he, then presses the button at which the picture
    /// points. A quick tap on that button counts, but not the second one of a double click.
    /// </summary>
    public IEnumerator Co_TapGuide(TutorialBlockerUI.TutorialGuideType type)
    {
        _isAdvanceRequested = false;
        _seenAt = Clock.RealTime + SecondTapSeconds;
        LockTaps(ClickLockSeconds);
        ShowGuide(type, isBlocking: true);
        yield return Co_WaitForTap();
        HideGuide();
    }

    public void ShowGuideSimple(TutorialBlockerUI.TutorialGuideType type)
    {
        if (Blocker is not { } blocker)
            return;
        blocker.Object.Place = int.MaxValue;
        IsStandaloneGuideActive = true;
        LockTaps(StandaloneClickLockSeconds);
        ShowGuide(type, isBlocking: true);
    }

    public void HideStandaloneGuide()
    {
        if (!IsStandaloneGuideActive)
            return;
        IsStandaloneGuideActive = false;
        HideGuide();
        FadeOutBlocker();
    }

    internal void HideAll()
    {
        HideLine();
        HideGuide();
        IsStandaloneGuideActive = _isAdvanceRequested = false;
        FadeOutBlocker();
    }
}
