using System.Collections;
using System.Numerics;
using Engine;

/// <summary>
/// Shows the end of a boss fight in slow motion. If it is cut short, time returns to its normal speed.
/// </summary>
static class SlowEnd
{
    const float FirstRealSeconds = 0.02f,
        Slowest = 0.1f,
        SlowestRealSeconds = 0.1f,
        RecoveryRealSeconds = 2;

    public static IEnumerator Co_Play(Template? burst, Vector2 place)
    {
        if (burst is not null)
        {
            Pool.Get(burst, place);
            EnemyBoss.PlayBossKillSfxAt(place);
        }
        Clock clock = Game.Current.Clock;
        object wish = new();
        yield return Wait.RealSeconds(FirstRealSeconds);
        try
        {
            clock.Slow(wish, Slowest);
            yield return Wait.RealSeconds(SlowestRealSeconds);
            for (double start = clock.RealTime; !clock.IsRealOver(start + RecoveryRealSeconds); )
            {
                clock.Slow(wish, float.Lerp(Slowest, 1, (float)(clock.RealTime - start) / RecoveryRealSeconds));
                yield return null;
            }
        }
        finally
        {
            clock.Release(wish);
        }
    }
}
