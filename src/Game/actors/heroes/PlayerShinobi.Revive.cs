using System.Collections;
using Engine;

/// <summary>The Shinobi's first death in a run doesn't count: he gets up again.</summary>
public sealed partial class PlayerShinobi
{
    /// <summary>The part of his health with which he gets up; 0 for never.</summary>
    public float deathReviveHpRatio = 0.2f;
    public float deathReviveInvulnerabilitySeconds = 3;
    public required Template reviveSmoke;

    Routine? _rising;
    bool _isGettingUp;

    /// <summary>While he gets up he has 1 health, but a run that is continued later must not begin with that.</summary>
    public override int HpToKeep => _isGettingUp && CurrentHp >= 1 ? Math.Max(CurrentHp, HpAfterRising) : CurrentHp;

    int HpAfterRising => (int)MathF.Ceiling(MaxHp * deathReviveHpRatio);

    /// <summary>
    /// Remembers with the run that this revival is used up, or a player could have another one by restarting the game.
    /// </summary>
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
        _rising?.Stop();
        // Before the health changes, since that already saves the run.
        _isGettingUp = true;
        HealthSystem.SetCurrentHealth(1, CurrentShield);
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
            _isGettingUp = false;
            FinishWakeUpSequence();
            thisController.UnlockInputAfterDeathRecovery();
        }
        HealthSystem.SetCurrentHealth(HpAfterRising, CurrentShield);
        ConditionHandler.EndSuffering();
        CancelCurrentActionAndIdle(true, true);
        ClearIceSlipStateAfterRevive();
        EventManager.Instance.BroadcastPlayerRevived(this);
    }
}
