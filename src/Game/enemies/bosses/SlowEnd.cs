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

    /// <param name="owner">In whose name time is slowed.</param>
    public static IEnumerator Co_Play(Component owner, Template? burst, Vector2 place, Action<Vector2> sound)
    {
        if (burst is not null)
        {
            Pool.Get(burst, place);
            sound(place);
        }
        Clock clock = owner.Game.Clock;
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
