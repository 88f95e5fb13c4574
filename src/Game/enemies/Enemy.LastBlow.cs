/// <summary>Some strike once more when they are beaten, and fall only then.</summary>
public partial class Enemy
{
    public AttackData? deathAttackData;

    bool _hasStruckLast;

    /// <summary>Beaten, but its last blow is still to come. Nothing stops that one.</summary>
    public bool IsDying { get; private set; }

    /// <summary>True saves it for the time of its last blow.</summary>
    bool TryDelayDeathForDeathAttack(DamageInfo info)
    {
        if (IsDie)
            return false;
        if (IsDying)
            return true;
        // Whoever is helpless falls at once: the blow would never come.
        if (deathAttackData is not { } attack || IsVanished || ConditionHandler.IsHelpless)
            return false;
        TellPreDeath();
        if (_launch is not null)
            return false;
        aiMachine.OnDisableAI();
        CancelCurrentAction();
        AttackSystem.RegisterAttack(AttackType.Action, attack);
        IsDying = PerformAttackAction(attack, null, FallAtLast);
        return IsDying;
    }

    /// <summary>However it ended.</summary>
    public override void CancelCurrentAction()
    {
        base.CancelCurrentAction();
        if (IsDying)
            FallAtLast();
    }

    void FallAtLast()
    {
        if (!IsDying)
            return;
        (IsDying, _hasStruckLast) = (false, true);
        HealthSystem.ForceKill();
    }
}
