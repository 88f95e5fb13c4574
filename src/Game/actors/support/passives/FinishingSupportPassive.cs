/// <summary>Hits harder who is nearly beaten.</summary>
public sealed class FinishingSupportPassive : ActingSupportPassive
{
    public override ISupportPassiveRuntimeEffect Begin(Player owner, float value) =>
        new KaronSupportPassiveEffect(owner, value / 100);
}

public sealed class KaronSupportPassiveEffect : ISupportPassiveRuntimeEffect
{
    const float LowHealthThreshold = 0.1f;

    readonly Player _owner;
    readonly float _damageIncrease;

    public KaronSupportPassiveEffect(Player owner, float damageIncrease)
    {
        (_owner, _damageIncrease) = (owner, damageIncrease);
        owner.AttackSystem.onBeforeAttackApplied += Sharpen;
    }

    public void CleanUp()
    {
        _owner.AttackSystem.onBeforeAttackApplied -= Sharpen;
    }

    void Sharpen(IDamageable? target, AttackInstance attack)
    {
        if (
            !_owner.IsDie
            && target is { IsHittable: true, Faction: Faction.Enemy, MaxDurability: > 0 }
            && target.CurrentDurability / target.MaxDurability <= LowHealthThreshold
        )
            attack.AddOneTimeModifier(new(this, BonusType.PercentDamage, _damageIncrease));
    }
}
