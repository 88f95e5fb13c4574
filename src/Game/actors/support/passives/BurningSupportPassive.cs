/*
 * Rolls a chance at each normal hit of the owner and, if it succeeds, puts a burn on the enemy
 * struck. The effect listens from its construction until CleanUp.
 */
using Engine;

/// <summary>The hero's blows sometimes set foes on fire.</summary>
public sealed class BurningSupportPassive : ActingSupportPassive
{
    public override ISupportPassiveRuntimeEffect Begin(Player owner, float value) =>
        new BelfaSupportPassiveEffect(owner, value / 100);
}

public sealed class BelfaSupportPassiveEffect : ISupportPassiveRuntimeEffect
{
    const int ScorchGrade = 0;

    readonly Player _owner;
    readonly float _procChance;

    public BelfaSupportPassiveEffect(Player owner, float procChance)
    {
        _owner = owner;
        _procChance = procChance;
        owner.AttackSystem.onNormalAttackHit += Burn;
    }

    public void CleanUp() => _owner.AttackSystem.onNormalAttackHit -= Burn;

    void Burn(IDamageable? target, DamageInfo hit)
    {
        // The chance is drawn last, so hits on anything but a living enemy use up no draw. A value
        // of 25 arrives as 0.25, and draws below that burn.
        if (
            target?.Object.GetInParents<Enemy>() is { IsDie: false, ConditionHandler: var conditions }
            && Game.Of<IChance>().Part() < _procChance
        )
            conditions.AddEffect(StatusType.Burn, ScorchGrade, _owner, this);
    }
}
