using System.Collections;
using System.Numerics;
using Engine;

/// <summary>
/// A trap that shoots again and again while there is a fight in its room. It aims half a second before each shot, and
/// never shoots right at the beginning of a fight. The cells before it turn red even before it aims, since half a
/// second is too short for a player's hand.
/// </summary>
public abstract class TrapLauncher : GridFeature
{
    const float FirstRestSeconds = 1,
        AimSeconds = 0.5f;

    /// <summary>Seconds of fighting between two shots.</summary>
    public float waitTime = 2;

    readonly List<DangerPath> _paths = [];

    /// <summary>More seconds of fighting before the first shot, on top of the pause that all launchers have.</summary>
    protected virtual float SecondsBeforeAim => 0;

    /// <summary>How long it has a target before it aims.</summary>
    protected abstract float NoticeSeconds { get; }

    protected abstract Template Projectile { get; }

    /// <summary>How far ahead of the trap the shots appear, in cells.</summary>
    protected abstract float CellsAhead { get; }

    /// <summary>The directions of its shots.</summary>
    protected abstract IReadOnlyList<Vector3> Ways { get; }

    float Speed => field > 0 ? field : field = Projectile.Need<TrapProjectile>().moveSpeed;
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

    protected override void Disabled()
    {
        base.Disabled();
        Calm();
    }

    protected virtual bool TryFindTarget() => true;

    protected virtual void Shoot(RoomController room)
    {
        for (int i = 0; i < _paths.Count; i++)
        {
            Vector3 from = new Vector3(Object.Position, 0) + Ways[i] * CellsAhead;
            Pool.Get(Projectile, new(from.X, from.Y)).Need<TrapProjectile>().Initialize(Ways[i], room, _paths[i]);
        }
        _paths.Clear();
    }

    protected virtual void ShowAim(bool isAiming)
    {
        if (isAiming)
            Look.Warn();
        else
            Look.Sleep();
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
            double aims = double.PositiveInfinity;
            while (!clock.IsOver(aims))
            {
                if (!clock.IsOver(rested - NoticeSeconds) || !TrapCombatState.IsActiveCombat(room) || !TryFindTarget())
                {
                    aims = double.PositiveInfinity;
                    Calm();
                }
                else
                {
                    aims = Math.Min(aims, clock.Time + NoticeSeconds);
                    Threaten(aims + AimSeconds - clock.Time);
                }
                yield return null;
            }
            ShowAim(true);
            double shot = aims + AimSeconds;
            // If the fight ends now, there is no shot. If it is only interrupted, the shot comes later.
            while (room.HasLivingEnemies && !clock.IsOver(shot))
            {
                Threaten(shot - clock.Time);
                yield return null;
            }
            ShowAim(false);
            if (TrapCombatState.IsActiveCombat(room))
            {
                Shoot(room);
                rested = clock.Time + waitTime;
            }
            else
            {
                Calm();
                rested = clock.Time + SecondsBeforeAim;
            }
        }
    }

    /// <summary>Reddens the cells that the next shots will soon reach.</summary>
    void Threaten(double secondsLeft)
    {
        if (_paths.Count == 0 && ThisGrid is { } from)
            foreach (Vector3 way in Ways)
                _paths.Add(new(from, new((int)way.X, (int)way.Y), Speed, first: 1));
        foreach (DangerPath path in _paths)
            path.Redden(CellsAhead - (float)secondsLeft * Speed);
    }

    void Calm()
    {
        foreach (DangerPath path in _paths)
            path.Clear();
        _paths.Clear();
    }
}
