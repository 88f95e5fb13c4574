using System.Collections;
using Engine;

/// <summary>Fades parts of the HUD, in real time. A part that can't be seen can't be pressed either.</summary>
public static class GroupFades
{
    const float LeastSeen = 0.01f;

    public static void ShowAt(this Group group, float alpha)
    {
        group.alpha = alpha;
        group.isLocked = group.letsThrough = alpha <= LeastSeen;
    }

    /// <summary>Replaces a fade that is under way. With 0 seconds the group is there at once.</summary>
    public static void FadeTo(this Group group, float alpha, float seconds)
    {
        group.StopFade();
        if (seconds > 0 && group.IsActive)
            group
                .Game.Tweens.ValueTo(group, () => group.alpha, group.ShowAt, alpha, seconds)
                .With(Ease.Linear)
                .InRealTime();
        else
            group.ShowAt(alpha);
    }

    /// <summary>For routines that wait for the fade. It doesn't change what can be pressed.</summary>
    public static IEnumerator Co_Fade(this Group group, float from, float to, float seconds)
    {
        Clock clock = group.Clock;
        for (double start = clock.RealTime; !clock.IsRealOver(start + seconds); )
        {
            group.alpha = float.Lerp(from, to, (float)((clock.RealTime - start) / seconds));
            yield return null;
        }
        group.alpha = to;
    }

    /// <summary>Leaves the group as it is just now.</summary>
    public static void StopFade(this Group group) => group.Game.Tweens.Kill(group);
}
