using System.Collections;
using Engine;

/// <summary>
/// A panel that tells something for a while. Hidden before its time, it tells nobody that it has ended.
/// </summary>
public sealed class KarmaInfoPopupUI : Component
{
    const float PopSeconds = 0.25f,
        PopScale = 0.8f;

    /// <summary>Left out, the first one on it or below it.</summary>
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

    /// <summary>Ends the panel also when only something around it goes: nobody would end it later.</summary>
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

    /// <summary>Pops up, stays and fades; all in real time, since play may wait.</summary>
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

    /// <summary>Switches on an object and all that is around it, which would hide it otherwise.</summary>
    internal static void ActivatePath(SceneObject thing)
    {
        if (thing.Parent is { } parent)
            ActivatePath(parent);
        thing.IsOn = true;
    }
}
