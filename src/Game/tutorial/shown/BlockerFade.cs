using System.Collections;
using Engine;

/// <summary>Fades the screen that takes the taps of a lesson in and out, in real time.</summary>
sealed class BlockerFade(TutorialManager lessons)
{
    const float Seconds = 0.4f;

    Routine? _fading;

    public void Stop() => _fading?.Stop();

    public void In(TutorialBlockerUI blocker)
    {
        Stop();
        blocker.Show();
        _fading = lessons.Run(blocker.Group.Co_Fade(0, 1, Seconds));
    }

    /// <summary>Taps reach the game at once, while the screen is still fading.</summary>
    public void Out(TutorialBlockerUI blocker, bool immediate)
    {
        Stop();
        if (immediate)
        {
            blocker.Hide();
            return;
        }
        blocker.Group.letsThrough = true;
        _fading = lessons.Run(Co_Out(blocker));
    }

    static IEnumerator Co_Out(TutorialBlockerUI blocker)
    {
        yield return blocker.Group.Co_Fade(blocker.Group.alpha, 0, Seconds);
        if (blocker.IsAlive)
            blocker.Hide();
    }
}
