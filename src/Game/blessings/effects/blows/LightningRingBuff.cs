using Engine;

public sealed class LightningRingBuff : BlessBuff
{
    /// <summary>Seen and heard where a foe is shocked.</summary>
    public required Template spark;

    public override IActiveBuffEffect EnterEffect(Player player, BlessInstance instance) => new ActiveLightningRingEffect(player, instance, spark);
}

/// <summary>A normal hit may leave its target full of lightning.</summary>
public sealed class ActiveLightningRingEffect(Player player, BlessInstance instance, Template spark) : BlessingEffect(player, instance)
{
    float _chance;

    protected override void Begin() => OnNormalHit(MaybeShock);

    protected override void RecalculateStats() => Keep(BlessTag.Chance, ref _chance);

    void MaybeShock(IDamageable? target, DamageInfo hit)
    {
        if (EnemyOf(target) is not { ConditionHandler: { } conditions } enemy || !RollsUpTo(_chance)) return;
        conditions.AddEffect(StatusType.Shock, Instance.GetGradeForTag(BlessTag.Time) + 1, Hero, this);
        Pool.Get(spark, enemy.Object.Position);
        FlashIcon();
    }
}
