using System.Collections;
using Engine;

/// <summary>
/// The screen that lies over the game while a lesson speaks. It takes the taps and carries the pictures that explain
/// something, and the HUD behind it fades.
/// </summary>
public sealed class LessonScreen(TutorialManager lessons)
{
    const float HudFadeSeconds = 0.2f,
        StandaloneClickLockSeconds = 0.5f;

    readonly BlockerFade _fade = new(lessons);

    /// <summary>True while a picture explains something outside of any lesson.</summary>
    public bool IsStandaloneGuideActive
    {
        get;
        private set
        {
            if (field == value)
                return;
            field = value;
            if (value)
                VirtualController.OnVirtualMoveStart += Steered;
            else
                VirtualController.OnVirtualMoveStart -= Steered;
        }
    }

    public static TutorialBlockerUI Blocker => PopupCanvasManager.Instance.tutorialBlocker;

    /// <summary>Null while there are no popups: a lesson is also broken off when its scene goes.</summary>
    public static TutorialBlockerUI? BlockerOrNone => PopupCanvasManager.InstanceOrNone?.tutorialBlocker;

    static FixedCanvasManager? Hud => FixedCanvasManager.InstanceOrNone;

    public void ShowBlocker(bool fadesHud)
    {
        lessons.Taps.Lock(LessonWords.ClickLockSeconds);
        if (fadesHud)
            Hud?.FadeRootOnlyTo(0, HudFadeSeconds);
        _fade.In(Blocker);
    }

    /// <summary>Taps reach the game at once, while the screen is still fading.</summary>
    public void FadeOutBlocker()
    {
        if (BlockerOrNone is { Object.IsOn: true } blocker)
            _fade.Out(blocker, StageGuideCleanup.UseImmediateTeardown(lessons.IsActive));
    }

    /// <summary>
    /// Shows the HUD again. The board and the karma cards hide it too, and bring it back when they close.
    /// </summary>
    public void ShowHud()
    {
        if (UIManager.Instance.CurrentOpenPopup?.Object.GetInChildren<HeroInSight>() is null)
            Hud?.FadeRootOnlyTo(1, HudFadeSeconds);
    }

    public void ShowGuide(TutorialBlockerUI.TutorialGuideType type, bool isBlocking)
    {
        // A fade that goes on would hide the picture at its end.
        if (Blocker.ShowGuide(type, isBlocking))
            _fade.Stop();
    }

    public void HideGuide() => BlockerOrNone?.HideGuide();

    public IEnumerator Co_ShowGuideAndWait(TutorialBlockerUI.TutorialGuideType type)
    {
        yield return Co_TapGuide(type);
        FadeOutBlocker();
    }

    /// <summary>
    /// Shows a picture that points at a button, until the player has tapped. The tap itself doesn't reach the button:
    /// the lesson presses it afterwards.
    /// </summary>
    public IEnumerator Co_TapGuide(TutorialBlockerUI.TutorialGuideType type)
    {
        lessons.Taps.AwaitPicture(LessonWords.ClickLockSeconds);
        ShowGuide(type, isBlocking: true);
        yield return lessons.Taps.Co_Wait();
        HideGuide();
    }

    /// <summary>Shows a picture that belongs to no lesson.</summary>
    public void ShowGuideSimple(TutorialBlockerUI.TutorialGuideType type)
    {
        Blocker.Object.Place = int.MaxValue;
        IsStandaloneGuideActive = true;
        lessons.Taps.Lock(StandaloneClickLockSeconds);
        ShowGuide(type, isBlocking: true);
    }

    public void HideStandaloneGuide()
    {
        if (IsStandaloneGuideActive)
            HideAll();
    }

    /// <summary>
    /// Called when a lesson begins. A picture from outside of the lessons goes, but the screen stays for the lesson.
    /// </summary>
    internal void Begin()
    {
        if (!IsStandaloneGuideActive)
            return;
        IsStandaloneGuideActive = false;
        HideGuide();
    }

    internal void HideAll()
    {
        IsStandaloneGuideActive = false;
        HideGuide();
        FadeOutBlocker();
    }

    /// <summary>
    /// A player who steers on the screen has seen the picture. By keys he may only be on his way to the button at which
    /// it points.
    /// </summary>
    void Steered(Direction way) => HideStandaloneGuide();
}
