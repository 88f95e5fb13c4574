using System.Collections;
using Engine;

/// <summary>
/// A panel that tells something for a while. If it is hidden before its time, its callback isn't called.
/// </summary>
public sealed class KarmaInfoPopupUI : Component
{
    const float PopSeconds = 0.25f,
        PopScale = 0.8f;

    /// <summary>If it is left out, the first group on the panel or below it is used.</summary>
    public Group? panelCanvasGroup;
    public float fadeOutDuration = 0.2f;

    Routine? _routine;
    Action? _onComplete;

    Group Group => panelCanvasGroup ??= Object.NeedInChildren<Group>();

    public void Show(float displaySeconds, Action? onComplete = null)
    {
        _routine?.Stop();
        ActivatePath(Object);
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
        yield return Co_ShowAndFade(Object, Group, displaySeconds, fadeOutDuration);
        Action? told = _onComplete;
        Object.IsOn = false;
        told?.Invoke();
    }

    /// <summary>Pops up, stays and fades; all in real time, since the game may be paused.</summary>
    internal static IEnumerator Co_ShowAndFade(SceneObject panel, Group group, float seconds, float fadeSeconds)
    {
        group.alpha = 1;
        panel.LocalScale = new(PopScale);
        Tween pop = panel.ScaleTo(1, PopSeconds).With(Ease.OutBack).InRealTime();
        try
        {
            if (seconds > 0)
                yield return Wait.RealSeconds(seconds);
            if (fadeSeconds > 0)
                yield return panel
                    .Game.Tweens.ValueTo(group, () => group.alpha, alpha => group.alpha = alpha, 0, fadeSeconds)
                    .With(Ease.Linear)
                    .InRealTime();
        }
        finally
        {
            pop.Kill(atEnd: true);
            panel.Game.Tweens.Kill(group);
        }
        group.alpha = 0;
    }

    /// <summary>Switches on an object and all its parents, since it wouldn't be seen otherwise.</summary>
    internal static void ActivatePath(SceneObject thing)
    {
        if (thing.Parent is { } parent)
            ActivatePath(parent);
        thing.IsOn = true;
    }
}
