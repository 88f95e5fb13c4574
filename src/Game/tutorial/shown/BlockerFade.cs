using System.Collections;
using Engine;

/// <summary>The screen that takes the taps of a lesson comes and goes softly, in real time.</summary>
sealed class BlockerFade(TutorialManager lessons)
{
    const float Seconds = 0.4f;

    Routine? _fading;

    public void Stop() => _fading?.Stop();

    public void In(TutorialBlockerUI blocker)
    {
        Stop();
        blocker.Show(TutorialBlockerUI.BlockerMode.TransparentDim, blocking: true);
        _fading = lessons.Run(Co_Fade(blocker, from: 0, to: 1));
    }

    /// <summary>Taps reach the game at once.</summary>
    public void Out(TutorialBlockerUI blocker, bool immediate)
    {
        Stop();
        if (immediate)
        {
            blocker.Hide();
            return;
        }
        blocker.Group.letsThrough = true;
        _fading = lessons.Run(Co_Fade(blocker, blocker.Group.alpha, to: 0));
    }

    IEnumerator Co_Fade(TutorialBlockerUI blocker, float from, float to)
    {
        Clock clock = lessons.Clock;
        for (double start = clock.RealTime; !clock.IsRealOver(start + Seconds); )
        {
            if (!blocker.IsAlive)
                yield break;
            blocker.Group.alpha = float.Lerp(from, to, (float)((clock.RealTime - start) / Seconds));
            yield return null;
        }
        if (!blocker.IsAlive)
            yield break;
        blocker.Group.alpha = to;
        if (to == 0)
            blocker.Hide();
    }
}
