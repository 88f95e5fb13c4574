using System.Collections;
using System.Diagnostics.CodeAnalysis;
using Engine;

/// <summary>
/// Shows what lessons say: one line at a time, in a bubble over the speaker's head or as a message. Times are real
/// time, since many lessons stop the game's own. <see cref="LineTaps"/> decides which tap ends a line, and
/// <see cref="LessonScreen"/> takes the taps.
/// </summary>
public sealed class LessonWords(TutorialManager lessons)
{
    public const float ClickLockSeconds = 0.8f,
        FirstClickLockSeconds = 1.5f;
    const float RestSeconds = 0.7f;

    /// <summary>
    /// The number of the last message that a lesson has shown. Other parts of the game show messages too.
    /// </summary>
    int _message;

    /// <summary>The line of the step that is being read.</summary>
    public int Index { get; set; }

    Clock Clock => lessons.Clock;
    LineTaps Taps => lessons.Taps;

    /// <summary>
    /// Whether no popup lies over the line. A message may itself lie over the screen that takes the taps.
    /// </summary>
    static bool IsInFront =>
        LessonScreen.Blocker.tap.IsInReach
        || PopupCanvasManager.Instance.systemMessageUI is { IsShowing: true, tap.IsInReach: true };

    internal void Begin(int index)
    {
        lessons.HideMilestone();
        Index = index;
        Taps.AwaitLine(ClickLockSeconds, isFirst: false);
    }

    // Lines.

    /// <summary>Says all lines of a step, one after the other, and ends the step.</summary>
    /// <param name="target">The one who speaks; null for messages, which lie in front of open screens.</param>
    /// <param name="afterFirst">Called once the first line was read.</param>
    public IEnumerator Co_SayAll(TutorialStepData step, SceneObject? target, Action? afterFirst = null)
    {
        lessons.Screen.ShowBlocker(fadesHud: true);
        for (int first = Index; Index < step.messages.Length; Index++)
        {
            yield return Co_ShowAndWait(step, Index, target);
            if (Index == first)
                afterFirst?.Invoke();
        }
        HideLine();
        lessons.EndTutorialSequence();
    }

    /// <summary>Shows one line until the player ends it, with a tap or by steering.</summary>
    public IEnumerator Co_ShowAndWait(TutorialStepData step, int index, SceneObject? target)
    {
        bool isMessage = !IsSpoken(step, index, target);
        Show(step, index, target);
        using var steering = new SteeringPresses(hearsInPopups: true);
        var shown = new ShownSince();
        double steeredAt = Clock.RealTime;
        while (!Taps.HasEndedLine)
        {
            yield return null;
            // Another message may have replaced this one, or its canvas was switched off. Then nobody would know that
            // the game waits for a press.
            if (
                isMessage
                && !Taps.HasAccepted
                && PopupCanvasManager.Instance is { Object.IsActive: true, systemMessageUI.IsShowing: false }
            )
                Show(step, index, target);
            if (!steering.HasBegun(Direction.Up, Direction.Down, Direction.Left, Direction.Right))
                continue;
            steering.Forget();
            if (!IsMeantForLine())
                Nod();
            // While an enemy is awake, the press was meant for it.
            else if (DodgeLesson.FindFoe() is null && IsInFront)
                Tap();
            steeredAt = Clock.RealTime;
        }
        Taps.EndLine();

        // A player who was still walking when the line appeared hasn't read it. So he must have paused, or have pressed
        // on for a while. The first message of a lesson may follow a fight, which has short pauses too. There the pause
        // must have been long enough to read.
        bool IsMeantForLine() =>
            isMessage && index == 0
                ? shown.WasRead
                : Clock.IsRealOver(steeredAt + RestSeconds) || shown.HasLasted(LineTaps.StubbornSeconds);
    }

    public void Show(TutorialStepData step, int index, SceneObject? target)
    {
        float seconds = index == 0 ? FirstClickLockSeconds : ClickLockSeconds;
        Taps.AwaitLine(seconds, isFirst: index == 0);
        HideMessage();
        if (IsSpoken(step, index, target))
        {
            CameraController.Instance.SetTarget(target);
            WorldSpaceCanvasRoot.Instance.ShowSpeechBubble(
                target,
                step.MessageOf(index),
                readySeconds: seconds,
                place: step.place
            );
            return;
        }
        HideSpeechBubble();
        PopupCanvasManager.Instance.ShowSystemMessage(
            step.MessageOf(index),
            waitForClick: true,
            onComplete: Taps.Accept
        );
        SystemMessageUI message = PopupCanvasManager.Instance.systemMessageUI;
        // A message that went earlier would leave a screen that looks free, but takes no taps yet.
        message.StayFor(seconds);
        MoveOffHeroes(message);
        _message = message.ShowGeneration;
    }

    public void HideSpeechBubble() => WorldSpaceCanvasRoot.InstanceOrNone?.HideSpeechBubble();

    public void HideLine()
    {
        HideSpeechBubble();
        HideMessage();
    }

    // Taps.

    /// <summary>
    /// Called when the player taps the screen in front of the game, or presses the key that confirms.
    /// </summary>
    public void Tap()
    {
        if (TransitionCanvasManager.Instance.IsCovered)
            return;
        if (lessons.Guides.IsRunning)
            lessons.Guides.Tap();
        // A tap on the very part of the screen at which a picture points counts, even if it comes early.
        else if (!Taps.IsReadable && Taps.IsPictureSeen && LessonScreen.Blocker.WasLitPressed)
            Taps.Accept();
        else if (!Taps.TryPass())
            Nod();
        else if (lessons.Screen.IsStandaloneGuideActive)
            lessons.Screen.HideStandaloneGuide();
        else if (lessons.CurrentStep != TutorialStepType.None)
            Taps.Accept();
    }

    /// <summary>
    /// Called when the player presses Escape in a popup through which a lesson leads. That counts as a tap once the
    /// lesson points at the popup's own close button, and does nothing before.
    /// </summary>
    public void GoBack(PopupUI led)
    {
        if (led.closeButton is { } close && Game.Current.Scenes.Find<ScreenPointer>()?.Found?.Object == close.Object)
            Tap();
    }

    /// <summary>Lets the line swell for a moment, to show that a tap was heard but came too early.</summary>
    internal void Nod()
    {
        const float NodSeconds = 0.25f,
            SwellBy = 0.12f;
        Text? line = PopupCanvasManager.Instance.systemMessageUI is { IsShowing: true } message
            ? message.messageText
            : WorldSpaceCanvasRoot.Instance.CurrentSpeechBubble?.messageText;
        if (line is null)
            return;
        lessons.Game.Tweens.Kill(line);
        line.Swell(SwellBy, NodSeconds).InRealTime();
    }

    internal void HideAll()
    {
        HideLine();
        Taps.Forget();
    }

    /// <summary>
    /// False for lines that are messages. A bubble whose speaker is missing becomes one too, or the game would wait for
    /// a tap without showing anything.
    /// </summary>
    static bool IsSpoken(TutorialStepData step, int index, [NotNullWhen(true)] SceneObject? speaker) =>
        speaker is { IsAlive: true } && step.KindOf(index) == TutorialStepData.MessageKind.SpeechBubble;

    /// <summary>
    /// While the player chooses a hero, moves the message down: it speaks of that hero, and would hide him or his name.
    /// </summary>
    static void MoveOffHeroes(SystemMessageUI message)
    {
        const float BelowTheHeroes = -1230,
            OverTheFootlights = -1560;
        if (PopupCanvasManager.Instance.FindPopup<CharacterSelectPopupUI>() is { IsOpen: true })
            message.Object.Need<Box>().Shift = new(
                0,
                WhenWide.IsWide(message.Game.Screens) ? OverTheFootlights : BelowTheHeroes
            );
    }

    /// <summary>Hides the message of a lesson. Messages of other parts of the game stay.</summary>
    void HideMessage()
    {
        if (PopupCanvasManager.InstanceOrNone is { systemMessageUI: var shown } && shown.IsShowingGeneration(_message))
            shown.HideImmediate();
    }
}
