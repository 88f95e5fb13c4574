using System.Collections;
using System.Numerics;
using Engine;

/// <summary>
/// Shoots while somebody fights in its room. It draws breath half a second before, and never begins at once.
/// </summary>
public abstract class TrapLauncher : GridFeature
{
    const float FirstRestSeconds = 1,
        BreathSeconds = 0.5f;

    /// <summary>Seconds of fighting between two shots.</summary>
    public float waitTime = 2;

    Routine? _routine;

    /// <summary>Seconds of fighting before the first shot, besides the rest that all launchers have.</summary>
    protected virtual float SecondsBeforeAim => 0;

    TrapLook Look => field ??= Object.Need<TrapLook>();

    public override bool Initialize(Grid? newGrid)
    {
        if (!base.Initialize(newGrid))
            return false;
        Begin();
        return true;
    }

    protected override void Enabled()
    {
        if (ThisGrid is not null)
            Begin();
    }

    protected virtual bool TryFindTarget() => true;

    protected abstract void Shoot(RoomController room);

    protected virtual void ShowAim(bool isAiming)
    {
        if (isAiming)
            Look.Warn();
        else
            Look.Sleep();
    }

    protected void Launch(Template projectile, Vector3 way, float cellsAhead, RoomController room)
    {
        Vector3 from = new Vector3(Object.Position, 0) + way * cellsAhead;
        Pool.Get(projectile, new(from.X, from.Y)).Need<TrapProjectile>().Initialize(way, room);
    }

    void Begin()
    {
        _routine?.Stop();
        if (OwnRoom is { } room)
            _routine = Run(Co_Shoot(room));
    }

    IEnumerator Co_Shoot(RoomController room)
    {
        CombatClock clock = room.Combat;
        ShowAim(false);
        double rested = clock.Time + FirstRestSeconds + SecondsBeforeAim;
        while (true)
        {
            while (!clock.IsOver(rested) || !TrapCombatState.IsActiveCombat(room) || !TryFindTarget())
                yield return null;
            ShowAim(true);
            double shot = clock.Time + BreathSeconds;
            // A fight that is over takes the shot with it; one that only waits doesn't.
            while (room.HasLivingEnemies && !clock.IsOver(shot))
                yield return null;
            ShowAim(false);
            if (TrapCombatState.IsActiveCombat(room))
            {
                Shoot(room);
                rested = clock.Time + waitTime;
            }
            else
                rested = clock.Time + SecondsBeforeAim;
        }
    }
}
