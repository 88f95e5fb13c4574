using System.Collections;
using System.Numerics;
using Engine;

/// <summary>
/// A trap that shoots again and again while there is a fight in its room. It warns half a second before each shot, and
/// never shoots right at the beginning of a fight.
/// </summary>
public abstract class TrapLauncher : GridFeature
{
    const float FirstRestSeconds = 1,
        WarningSeconds = 0.5f;

    /// <summary>Seconds of fighting between two shots.</summary>
    public float waitTime = 2;

    /// <summary>More seconds of fighting before the first shot, on top of the pause that all launchers have.</summary>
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
        if (OwnRoom is { } room)
            Run(Co_Shoot(room));
    }

    IEnumerator Co_Shoot(RoomController room)
    {
        CombatClock clock = room.Combat;
        ShowAim(false);
        // When it can aim again.
        double rested = clock.Time + FirstRestSeconds + SecondsBeforeAim;
        while (true)
        {
            while (!clock.IsOver(rested) || !TrapCombatState.IsActiveCombat(room) || !TryFindTarget())
                yield return null;
            ShowAim(true);
            double shot = clock.Time + WarningSeconds;
            // If the fight ends now, there is no shot. If it is only interrupted, the shot comes later.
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
