using System.Collections;
using Engine;

/// <summary>
/// A panel that tells something for a while. If it is hidden before its time, its callback isn't called.
/// </summary>
public sealed class KarmaInfoPopupUI : Component
{
    /// <summary>If it is left out, the first group on the panel or below it is used.</summary>
    public Group? panelCanvasGroup;
    public float fadeOutDuration = 0.2f;

    Routine? _routine;
    Action? _onComplete;

    Group Group => panelCanvasGroup ??= Object.NeedInChildren<Group>();

    public void Show(float displaySeconds, Action? onComplete = null)
    {
        _routine?.Stop();
        Object.ActivatePath();
        _onComplete = onComplete;
        _routine = Run(Co_Show(displaySeconds));
    }

    public void HideImmediate()
    {
        Object.IsOn = false;
        Group.alpha = 0;
    }

    /// <summary>
    /// Switches the panel off even when only a parent was switched off. Its routine has ended with that, so the panel
    /// would come back with the parent and stay for ever.
    /// </summary>
    protected override void Disabled()
    {
        _onComplete = null;
        Object.IsOn = false;
    }

    IEnumerator Co_Show(float displaySeconds)
    {
        yield return Object.Co_ShowAndFade(Group, displaySeconds, fadeOutDuration);
        Action? told = _onComplete;
        Object.IsOn = false;
        told?.Invoke();
    }
}
