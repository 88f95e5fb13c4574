using System.Collections;
using Audio.SFX;
using Engine;

/// <summary>
/// What all tours through the camp do: they open a screen, and wait for it no longer than anybody would.
/// </summary>
static class Tours
{
    const float SettleSeconds = 2,
        LongestReadingSeconds = 120;

    static FixedCanvasManager? Hud => FixedCanvasManager.InstanceOrNone;

    /// <summary>
    /// Nothing lies over the camp any more. The list of modes, which came back with the hero, goes; whatever else is
    /// open he reads first.
    /// </summary>
    public static IEnumerator Co_ClearCamp()
    {
        yield return Co_Close(PopupCanvasManager.Instance.FindPopup<EventModePopupUI>());
        yield return Wait.While(static () => !IsCalm || UIManager.Instance.CurrentOpenPopup is not null);
    }

    /// <summary>He taps on the door where the lesson points, and it opens the screen behind.</summary>
    public static IEnumerator Co_Enter<T>(
        LessonWords words,
        LessonHold hold,
        TutorialBlockerUI.TutorialGuideType door,
        Action<T> open
    )
        where T : PopupUI
    {
        // The door is there to be seen.
        Hud?.RestoreAllAlpha();
        Hud?.RefreshCampPanelVisibility();
        yield return words.Co_TapGuide(door);
        Sfx.PlayUI(SfxId.UI_PopupSmallOpen);
        T screen = Popups.Get<T>();
        hold.Lead(screen);
        open(screen);
        yield return Co_Opened(screen);
    }

    public static IEnumerator Co_Opened(PopupUI? popup)
    {
        yield return Wait.While(() => !IsCalm || IsOpening(popup), SettleSeconds);

        static bool IsOpening(PopupUI? popup) => popup is { IsOpen: false } or { IsActive: false };
    }

    public static IEnumerator Co_Close(PopupUI? popup)
    {
        if (popup is { IsAlive: true, IsOpen: true })
            popup.Close();
        yield return Co_Closed(popup);
    }

    public static IEnumerator Co_Closed(PopupUI? popup)
    {
        yield return Wait.While(
            () => !IsCalm || popup is { IsAlive: true } and ({ IsOpen: true } or { IsActive: true }),
            SettleSeconds
        );
    }

    /// <summary>As long as he likes to look at it.</summary>
    public static IEnumerator Co_Read(PopupUI? popup)
    {
        yield return Co_Opened(popup);
        yield return Wait.While(() => popup is { IsAlive: true, IsOpen: true }, LongestReadingSeconds);
        yield return Co_Close(popup);
    }

    /// <param name="open">False when it has nothing to show.</param>
    public static IEnumerator Co_ShowNews(Func<PopupCanvasManager, bool> open)
    {
        PopupCanvasManager hub = PopupCanvasManager.Instance;
        if (!open(hub))
            yield break;
        yield return null;
        yield return Wait.While(() => hub.IsAlive && hub.IsTutorialContentsOpenPopupOpen, LongestReadingSeconds);
        if (hub.IsAlive && hub.IsTutorialContentsOpenPopupOpen)
            hub.CloseTutorialContentsOpenPopup();
    }

    static bool IsCalm => !UIManager.Instance.IsTransitioning;
}
