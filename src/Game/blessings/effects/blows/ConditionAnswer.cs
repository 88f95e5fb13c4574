using Engine;

/// <summary>Normal hits on enemies are answered now and then by a condition, with a spark where it strikes.</summary>
public abstract class ConditionAnswer(Player player, BlessInstance instance, Template spark)
    : BlessingEffect(player, instance)
{
    float _chance;

    protected sealed override void Begin() => OnNormalHit(MaybeAnswer);

    protected sealed override void RecalculateStats() => _chance = ValueOf(BlessTag.Chance);

    protected abstract void Afflict(ConditionHandler conditions);

    void MaybeAnswer(IDamageable? target, DamageInfo hit)
    {
        if (EnemyOf(target) is not { ConditionHandler: var conditions } enemy || !Rolls(_chance))
            return;
        Afflict(conditions);
        Pool.Get(spark, enemy.Object.Position);
        FlashIcon();
    }
}
