public sealed class BlackLightBuff : BlessBuff
{
    public override IActiveBuffEffect EnterEffect(Player player, BlessInstance instance) =>
        new ActiveBlackLightEffect(player, instance);
}

/// <summary>Now and then a hit calls for the end of an enemy that is weak already.</summary>
public sealed class ActiveBlackLightEffect(Player player, BlessInstance instance) : BlessingEffect(player, instance)
{
    const float WeakPart = 0.3f,
        WeakPartOfBoss = 0.05f;

    float _chance;

    protected override void Begin() => OnNormalHit(MaybeExecute);

    protected override void RecalculateStats() => Keep(BlessTag.Chance, ref _chance);

    void MaybeExecute(IDamageable? target, DamageInfo hit)
    {
        if (target is null || !RollsUpTo(_chance) || !target.IsHittable || target.Object.Get<Enemy>() is not { } enemy)
            return;
        float left = target.CurrentDurability / target.MaxDurability;
        if (left > 0 && left <= (enemy is EnemyBoss ? WeakPartOfBoss : WeakPart))
            ExecuteEffectController.Begin(BlessEffectType.BlackLight, target, Instance.BaseData.itemIcon);
    }
}
