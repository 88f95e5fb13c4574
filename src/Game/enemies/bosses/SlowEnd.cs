using System.Collections;
using System.Numerics;
using Engine;

/// <summary>The last blow of a fight, worth seeing slowly. However it ends, time goes on as before.</summary>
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
