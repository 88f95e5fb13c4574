using System.Collections;
using Audio.SFX;
using Engine;

/// <summary>
/// What the lessons that lead through screens of the camp have in common: they open a screen, wait until it has
/// settled, and close it again.
/// </summary>
static class Tours
{
    const float SettleSeconds = 2,
        LongestReadingSeconds = 120;

    static FixedCanvasManager Hud => FixedCanvasManager.Instance;
    static bool IsCalm => !UIManager.Instance.IsTransitioning;

    /// <summary>
    /// Waits until nothing lies over the camp. The list of modes, which reopens when the hero comes back, is closed at
    /// once. Other screens stay open until the player closes them.
    /// </summary>
    public static IEnumerator Co_ClearCamp()
    {
        yield return Co_Close(PopupCanvasManager.Instance.FindPopup<EventModePopupUI>());
        yield return Wait.While(static () => !IsCalm || UIManager.Instance.CurrentOpenPopup is not null);
    }

    /// <summary>Points at a button of the camp until the player taps, and then opens its screen for him.</summary>
    public static IEnumerator Co_Enter<T>(
        LessonScreen screen,
        LessonHold hold,
        TutorialBlockerUI.TutorialGuideType door,
        Action<T> open
    )
        where T : PopupUI
    {
        // The button may still be hidden.
        Hud.RestoreAllAlpha();
        Hud.RefreshCampPanelVisibility();
        yield return screen.Co_TapGuide(door);
        Sfx.PlayUI(SfxId.UI_PopupSmallOpen);
        T popup = Popups.Get<T>();
        hold.Lead(popup);
        open(popup);
        yield return Co_Opened(popup);
    }

    public static IEnumerator Co_Opened(PopupUI popup)
    {
        yield return Wait.While(() => !IsCalm || !popup.IsOpen || !popup.IsActive, SettleSeconds);
    }

    public static IEnumerator Co_Close(PopupUI? popup)
    {
        if (popup is { IsOpen: true })
            popup.Close();
        yield return Co_Closed(popup);
    }

    public static IEnumerator Co_Closed(PopupUI? popup)
    {
        yield return Wait.While(() => !IsCalm || popup is { IsOpen: true } or { IsActive: true }, SettleSeconds);
    }

    /// <summary>Waits until the player has closed the popup. One that is left open is closed after a while.</summary>
    public static IEnumerator Co_Read(PopupUI popup)
    {
        yield return Co_Opened(popup);
        yield return Wait.While(() => popup.IsOpen, LongestReadingSeconds);
        yield return Co_Close(popup);
    }

    /// <param name="open">False when there is nothing to show.</param>
    public static IEnumerator Co_ShowNews(Func<PopupCanvasManager, bool> open)
    {
        PopupCanvasManager hub = PopupCanvasManager.Instance;
        if (!open(hub))
            yield break;
        yield return null;
        yield return hub.Co_ReadNews();
    }
}
