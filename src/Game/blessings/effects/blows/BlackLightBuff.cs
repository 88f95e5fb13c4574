public sealed class BlackLightBuff : BlessBuff
{
    /// <summary>With no more than this fraction of its life left, an enemy can be executed.</summary>
    public required float weakPart,
        weakPartOfBoss;

    public override IActiveBuffEffect EnterEffect(Player player, BlessInstance instance) =>
        new ActiveBlackLightEffect(player, instance, this);
}

/// <summary>A normal hit may execute an enemy that has little life left.</summary>
public sealed class ActiveBlackLightEffect(Player player, BlessInstance instance, BlackLightBuff buff)
    : BlessingEffect(player, instance)
{
    float _chance;

    protected override void Begin() => OnNormalHit(MaybeExecute);

    protected override void RecalculateStats() => _chance = ValueOf(BlessTag.Chance);

    void MaybeExecute(IDamageable? target, DamageInfo hit)
    {
        if (!RollsUpTo(_chance) || target is not { IsHittable: true } || EnemyOf(target) is not { } enemy)
            return;
        float left = target.CurrentDurability / target.MaxDurability;
        if (left <= (enemy is EnemyBoss ? buff.weakPartOfBoss : buff.weakPart))
            ExecuteEffectController.Begin(BlessEffectType.BlackLight, target, Instance.BaseData.itemIcon);
    }
}
