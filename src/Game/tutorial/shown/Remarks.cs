using System.Collections;
using System.Numerics;
using Engine;

/// <summary>
/// Lines that are said while the game goes on. They disappear by themselves, and nothing waits for them.
/// </summary>
public sealed class Remarks(TutorialManager lessons)
{
    const float PassingSeconds = 2,
        ReadSeconds = 3,
        QuietSeconds = 4;

    /// <summary>Says that the hero was spared, and then keeps quiet for a while.</summary>
    Routine? _spared;

    static bool IsPaused => PopupCanvasManager.InstanceOrNone?.FindPopup<SettingsPopupUI>() is { IsOpen: true };

    /// <summary>Says the first line of a step while the lesson goes on.</summary>
    public void Say(TutorialStepData step, SceneObject? target) =>
        lessons.Run(Co_Say(step.MessageOf(0), target, step.place, ReadSeconds));

    /// <summary>
    /// A lesson that is only a remark. Play goes on meanwhile, since the goal already says what is to be done.
    /// </summary>
    public IEnumerator Co_Teach(LessonHold hold, TutorialStepData step, SceneObject? hero)
    {
        yield return null;
        hold.Free();
        lessons.EndTutorialSequence();
        for (int message = 0; message < step.messages.Length; message++)
            yield return Co_Say(step.MessageOf(message), hero, step.place);
    }

    public static IEnumerator Co_Say(
        string message,
        SceneObject? target,
        BubblePlace place = BubblePlace.Above,
        float seconds = PassingSeconds
    )
    {
        if (target is not { IsAlive: true } || WorldSpaceCanvasRoot.InstanceOrNone is not { } bubbles)
            yield break;
        bubbles.ShowSpeechBubble(
            target,
            message,
            readySeconds: float.PositiveInfinity,
            place: place == BubblePlace.Above && IsBelowGoal(target) ? BubblePlace.Below : place
        );
        int said = bubbles.SpeechBubbleGeneration;
        PopupUI? screen = UIManager.Instance.CurrentOpenPopup;
        try
        {
            // Behind the settings nobody reads them.
            for (float left = seconds; left > 0 && !IsCutOff(); left -= IsPaused ? 0 : Clock.StepSeconds)
                yield return null;
        }
        finally
        {
            if (bubbles.IsShowingSpeechBubbleGeneration(said))
                bubbles.HideSpeechBubble();
        }

        // Another screen would hide only a part of them.
        bool IsCutOff() => !IsPaused && UIManager.Instance.CurrentOpenPopup is { } opened && opened != screen;
    }

    /// <summary>
    /// In the first lessons the hero can't die. He says so when a blow would have killed him, or players would expect
    /// that later, too.
    /// </summary>
    public void TellSpared(SceneObject hero)
    {
        if (lessons.CurrentStep == TutorialStepType.None && _spared is not { HasEnded: false })
            _spared = lessons.Run(Co_TellSpared());

        IEnumerator Co_TellSpared()
        {
            yield return Co_Say("lesson.spared", hero);
            yield return Wait.RealSeconds(QuietSeconds);
        }
    }

    /// <summary>
    /// Whether a bubble should hang below the speaker, since above him it would hide the goal that is shown at the same
    /// time, or the way up to it. Near the lower edge of the window there is no room below him.
    /// </summary>
    static bool IsBelowGoal(SceneObject speaker)
    {
        const float RoomForWords = CanvasFit.Height / 3;
        // Some of the rooms that developers try out have no popups.
        if (PopupCanvasManager.InstanceOrNone is not { tutorialMilestoneUI.baseRect: var goal })
            return false;
        Camera camera = speaker.Game.Drawing.Camera!; // Where somebody speaks, there is a camera.
        Vector2 feet = camera.ToCanvas(speaker.Position);
        Area told = goal.AreaOnCanvas;
        return feet.Y > RoomForWords && feet.X > told.Least.X && feet.X < told.Most.X;
    }
}
