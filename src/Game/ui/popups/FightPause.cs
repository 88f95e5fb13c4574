using System.Collections;
using Engine;

/// <summary>
/// Sees to it that a popup in the middle of a fight costs the player nothing: when the last one has gone, or a
/// minimised window is back, time hardly moves at first. He sees the room again, and can step aside before anything
/// lands. One that comes by itself also waits for a <see cref="Lull"/>.
/// </summary>
sealed class FightPause(UIManager popups)
{
    /// <summary>
    /// The camera needs the first of these times to come back. In the second, time gets faster and faster.
    /// </summary>
    const float StillSeconds = 0.3f,
        RiseSeconds = 0.8f;

    /// <summary>
    /// How fast time begins: more slowly for a hero in danger. With a pace of 0, the game would ignore his presses.
    /// </summary>
    const float FirstPace = 0.15f,
        PaceInDanger = 0.02f;

    Routine? _return;

    static bool IsFighting =>
        GameManager.Instance is { CurrentRoomPhase: GameManager.RoomPhase.Active, CurrentRoom.IsAlive: true }
        && PlayerController.MayFight;

    /// <summary>To be called when a popup has paused the game.</summary>
    public void Begin() => _return?.Stop();

    /// <summary>To be called when nothing hides the fight any more.</summary>
    public void End()
    {
        Begin();
        if (IsFighting)
            _return = popups.Run(Co_Return());
    }

    /// <summary>Lets time run again, at once when the hero does something.</summary>
    IEnumerator Co_Return()
    {
        Clock clock = popups.Clock;
        double risesFrom = clock.RealTime + StillSeconds;
        try
        {
            while (!clock.IsRealOver(risesFrom + RiseSeconds) && IsFighting && !Lull.IsHeroActing)
            {
                float risen = Math.Max(0, (float)(clock.RealTime - risesFrom) / RiseSeconds);
                clock.Slow(this, Math.Max(Lull.IsHeroInDanger ? PaceInDanger : FirstPace, risen * risen));
                yield return null;
            }
        }
        finally
        {
            clock.Release(this);
        }
    }
}
