using Engine;

/// <summary>
/// Base class for effects with which a normal hit may put a condition on the enemy, with a spark to show it.
/// </summary>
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
