using System.Collections;
using Engine;

/// <summary>His first death in a run doesn't count: he gets up again.</summary>
public sealed partial class PlayerShinobi
{
    /// <summary>The part of his life with which he gets up; 0 for never.</summary>
    public float deathReviveHpRatio = 0.2f;
    public float deathReviveInvulnerabilitySeconds = 3;
    public required Template reviveSmoke;

    Routine? _rising;

    /// <summary>Kept with the run, or whoever continues it would have another one.</summary>
    SaveLoadDataManager.PlayerRuntime Kept => SaveLoadDataManager.Instance.GetPlayerRuntime(playerIndex);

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
        // Something else may have saved him from the same hit.
        if (IsForcedDeathInProgress || IsDie || deathReviveHpRatio <= 0 || CurrentHp >= 1 || Kept.isPassiveReviveUsed)
            return false;
        Kept.isPassiveReviveUsed = true;
        HealthSystem.SetCurrentHealth(1, CurrentShield);
        _rising?.Stop();
        _rising = Run(Co_Rise());
        return true;
    }

    IEnumerator Co_Rise()
    {
        thisController.LockInputForDeath();
        HealthSystem.ReleaseImmortal();
        HealthSystem.ApplyImmortal(deathReviveInvulnerabilitySeconds);
        Pool.Get(reviveSmoke, Object.Position);
        try
        {
            // The first call shows him lying, and the second lets him get up at once.
            PlayWakeUpSequence(speed: 0);
            PlayWakeUpSequence(speed: 1);
            yield return null;
            yield return Wait.Seconds(Animator.Length);
        }
        finally
        {
            FinishWakeUpSequence();
            thisController.UnlockInputAfterDeathRecovery();
        }
        HealthSystem.SetCurrentHealth(MathF.Ceiling(MaxHp * deathReviveHpRatio), CurrentShield);
        ConditionHandler.EndSuffering();
        CancelCurrentActionAndIdle(true, true);
        ClearIceSlipStateAfterRevive();
        EventManager.Instance.BroadcastPlayerRevived(this);
    }
}
