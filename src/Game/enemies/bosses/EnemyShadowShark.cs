/*
 * Replaces one attack of the boss with a sleep in which it heals. PerformAttackAction checks and
 * resets the state, then Co_Recover teleports the boss, puts it to sleep and calls Heal each frame
 * until it is dead, has been hit often enough or has healed its share. Count adds up the hits
 * through the health events. However the routine ends, Wake clears the state and reports
 * completion, so the caller isn't left waiting.
 */
using System.Collections;
using Engine;

/// <summary>A boss who sometimes hides, sleeps and heals. Hitting it often enough wakes it.</summary>
public sealed class EnemyShadowShark : EnemyBoss
{
    public required AttackData skill2Attack;

    /// <summary>Shown while it sleeps.</summary>
    public required SceneObject dream;

    /// <summary>How far it teleports to sleep, in cells.</summary>
    public int teleportMinDistance = 1,
        teleportMaxDistance = 4;

    /// <summary>Fractions of its maximum health: healed per second, and healed at most.</summary>
    public float healPercentPerSecond = 0.01f,
        healCapPercent = 0.1f;
    public int hitsToEndRecovery = 10;

    /// <summary>
    /// Held from the start of the skill until Wake calls it.
    /// </summary>
    Action? _onComplete;
    bool _isAsleep;
    int _hits,
        _healed;
    float _sinceHealed;

    public bool IsSkill2Recovering { get; private set; }

    public bool IsSkill2Ready() =>
        !IsSkill2Recovering && AttackSystem.GetAttackInstance(skill2Attack) is { } skill && AttackSystem.IsReady(skill);

    /// <summary>Sleeping isn't an attack with an animation, but the callbacks are called as for any other.</summary>
    public override bool PerformAttackAction(
        AttackData? attackData,
        Action? onAttackStart = null,
        Action? onAttackComplete = null,
        Action? onAttackTiming = null
    )
    {
        if (attackData != skill2Attack)
            return base.PerformAttackAction(attackData, onAttackStart, onAttackComplete, onAttackTiming);
        // TryUse comes last, so the skill isn't used up when the boss can't act. After a refusal,
        // none of the callbacks is called.
        if (IsSkill2Recovering || !IsActionEnable() || !TryUse(skill2Attack))
            return false;
        // All of this must be set before the routine runs, since it reads the counters and Wake
        // takes the callback from here.
        _onComplete = onAttackComplete;
        IsSkill2Recovering = true;
        _hits = 0;
        _healed = 0;
        _sinceHealed = 0;
        onAttackStart?.Invoke();
        Run(Co_Recover());
        return true;
    }

    protected override void Enabled()
    {
        base.Enabled();
        // Blocked hits count towards waking it just as damaging ones do.
        HealthSystem.OnDamaged += Count;
        HealthSystem.OnBlocked += Count;
    }

    protected override void Disabled()
    {
        HealthSystem.OnDamaged -= Count;
        HealthSystem.OnBlocked -= Count;
        base.Disabled();
    }

    IEnumerator Co_Recover()
    {
        try
        {
            StopAction();
            // Without a free cell it sleeps where it is.
            if (FindBed() is { } bed)
                PerformTeleportAction(bed);
            // The sleep animation has to wait for the teleport to end. Hits until then don't
            // count, as _isAsleep is still false.
            while (CurrentState is CharacterState.TeleportStart or CharacterState.TeleportEnd)
                yield return null;
            if (IsDie)
                yield break;
            Animator.SetTrigger("GroggyTrigger");
            Animator.SetBool("Groggy", true);
            dream.IsOn = true;
            _isAsleep = true;
            while (!IsDie && _hits < hitsToEndRecovery && Heal())
                yield return null;
        }
        finally
        {
            Wake();
        }
    }

    /// <summary>False once it has healed as much as it can in one sleep.</summary>
    bool Heal()
    {
        HealthSystem health = HealthSystem;
        int most = health.GetAmountFromMaxHpPercent(healCapPercent);
        // Heals once per full second and carries the rest over: after 2.5 seconds in one frame it
        // heals twice and keeps 0.5. With 1000 maximum health and the default values, that is 10
        // per second up to 100, so an undisturbed sleep lasts about 10 seconds.
        for (_sinceHealed += Clock.Delta; _sinceHealed >= 1 && _healed < most; _sinceHealed--)
        {
            // The last portion is cut down so that the total doesn't go over the limit.
            int healed = Math.Min(health.GetAmountFromMaxHpPercent(healPercentPerSecond), most - _healed);
            health.Heal(healed);
            _healed += healed;
        }
        return _healed < most;
    }

    Grid? FindBed()
    {
        if (ThisGrid is not { } own)
            return null;
        List<Grid> free = TeleportAction.FreeCells(this, own, teleportMinDistance, teleportMaxDistance);
        return free.Count > 0 ? Game.Of<IChance>().Pick(free) : null;
    }

    void Count(DamageInfo hit)
    {
        if (_isAsleep)
            _hits++;
    }

    void Wake()
    {
        // Makes a second call harmless: the callback is called once per sleep.
        if (!IsSkill2Recovering)
            return;
        IsSkill2Recovering = false;
        dream.IsOn = false;
        _isAsleep = false;
        Animator.SetBool("Groggy", false);
        // Cleared before the call, or a callback that starts the next sleep would have its own
        // callback wiped out.
        Action? done = _onComplete;
        _onComplete = null;
        done?.Invoke();
    }
}
