/// <summary>The hero hits foes harder when they are nearly beaten.</summary>
public sealed class FinishingSupportPassive : ActingSupportPassive
{
    /// <summary>Up to this part of its health a foe counts as nearly beaten.</summary>
    public required float littleLife;

    public override ISupportPassiveRuntimeEffect Begin(Player owner, float value) =>
        new KaronSupportPassiveEffect(owner, value / 100, littleLife);
}

public sealed class KaronSupportPassiveEffect : ISupportPassiveRuntimeEffect
{
    readonly Player _owner;
    readonly float _damageIncrease,
        _littleLife;

    public KaronSupportPassiveEffect(Player owner, float damageIncrease, float littleLife)
    {
        _owner = owner;
        _damageIncrease = damageIncrease;
        _littleLife = littleLife;
        // Runs before the attack is applied, so a foe is judged by the health it has before this
        // blow.
        owner.AttackSystem.onBeforeAttackApplied += Sharpen;
    }

    public void CleanUp() => _owner.AttackSystem.onBeforeAttackApplied -= Sharpen;

    void Sharpen(IDamageable? target, AttackInstance attack)
    {
        // A missing target fails the pattern, so its durability is never read. The limit itself
        // still counts: with a littleLife of 0.25, a foe at 25 of 100 qualifies and one at 26
        // doesn't.
        if (
            !_owner.IsDie
            && target is { IsHittable: true, Faction: Faction.Enemy }
            && target.CurrentDurability / target.MaxDurability <= _littleLife
        )
            attack.AddOneTimeModifier(new(this, BonusType.PercentDamage, _damageIncrease));
    }
}
