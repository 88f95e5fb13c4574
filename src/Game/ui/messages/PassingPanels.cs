using System.Collections;
using Engine;

/// <summary>For all that tells the player something for a while, and then goes by itself.</summary>
static class PassingPanels
{
    const float PopSeconds = 0.25f,
        PopScale = 0.8f;

    /// <summary>Switches on an object and all its parents, since it wouldn't be seen otherwise.</summary>
    public static void ActivatePath(this SceneObject thing)
    {
        thing.Parent?.ActivatePath();
        thing.IsOn = true;
    }

    /// <summary>Pops up, stays and fades; all in real time, since the game may be paused.</summary>
    public static IEnumerator Co_ShowAndFade(this SceneObject panel, Group group, float seconds, float fadeSeconds)
    {
        group.alpha = 1;
        panel.LocalScale = new(PopScale);
        Tween pop = panel.ScaleTo(1, PopSeconds).With(Ease.OutBack).InRealTime();
        try
        {
            yield return Wait.RealSeconds(seconds);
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
    }
}
