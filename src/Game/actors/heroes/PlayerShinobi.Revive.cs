using System.Collections;
using Engine;

/// <summary>His first death in a run doesn't count: he gets up again.</summary>
public sealed partial class PlayerShinobi
{
    /// <summary>Of his life; 0 for never.</summary>
    public float deathReviveHpRatio = 0.2f;
    public float deathReviveInvulnerabilitySeconds = 3;
    public required Template reviveSmoke;

    Routine? _rising;

    protected override void HandleDeath()
    {
        _rising?.Stop();
        base.HandleDeath();
    }

    protected override void Destroyed()
    {
        HealthSystem.OnFatalDamage -= TryDeathReviveOnFatalDamage;
        base.Destroyed();
    }

    /// <summary>Kept with the run, or whoever continues it would have another one.</summary>
    SaveLoadDataManager.PlayerRuntime Kept => SaveLoadDataManager.Instance.GetPlayerRuntime(playerIndex);

    void BeginRunWithRevive()
    {
        _rising?.Stop();
        Kept.isPassiveReviveUsed = false;
    }

    void ListenForDeath()
    {
        HealthSystem.OnFatalDamage -= TryDeathReviveOnFatalDamage;
        HealthSystem.OnFatalDamage += TryDeathReviveOnFatalDamage;
    }

    bool TryDeathReviveOnFatalDamage(DamageInfo hit)
    {
        if (
            IsForcedDeathInProgress
            || IsDie
            || deathReviveHpRatio <= 0
            || HealthSystem is not { CurrentHp: < 1 } health
            || Kept.isPassiveReviveUsed
        )
            return false;
        Kept.isPassiveReviveUsed = true;
        health.SetCurrentHealth(1, health.CurrentShield);
        _rising?.Stop();
        _rising = Run(Co_Rise(health));
        return true;
    }

    IEnumerator Co_Rise(HealthSystem health)
    {
        thisController.LockInputForDeath();
        health.ReleaseImmortal();
        if (deathReviveInvulnerabilitySeconds > 0)
            health.ApplyImmortal(deathReviveInvulnerabilitySeconds);
        Pool.Get(reviveSmoke, Object.Position);
        try
        {
            PlayWakeUpSequence(0);
            PlayWakeUpSequence(1);
            yield return null;
            yield return Wait.Seconds(Animator.Length);
        }
        finally
        {
            FinishWakeUpSequence();
            thisController.UnlockInputAfterDeathRecovery();
        }
        health.SetCurrentHealth(MathF.Ceiling(MaxHp * deathReviveHpRatio), health.CurrentShield);
        ConditionHandler.EndSuffering();
        CancelCurrentActionAndIdle(true, true);
        ClearIceSlipStateAfterRevive();
        EventManager.Instance.BroadcastPlayerRevived(this);
    }
}
