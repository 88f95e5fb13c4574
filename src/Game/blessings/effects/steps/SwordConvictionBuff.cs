/// <summary>
/// Gives each critical hit a chance to start the sword execution on its target. MaybeExecute checks
/// the target and rolls, then passes it to ExecuteEffectController with the blessing's icon.
/// </summary>
public sealed class SwordConvictionBuff : BlessBuff
{
    public override IActiveBuffEffect EnterEffect(Player player, BlessInstance instance) =>
        new ActiveSwordConvictionEffect(player, instance);
}

/// <summary>A critical hit may call down a sword that kills any enemy except a boss.</summary>
public sealed class ActiveSwordConvictionEffect(Player player, BlessInstance instance)
    : BlessingEffect(player, instance)
{
    float _currentChance;

    protected override void Begin() => OnCriticalHit(MaybeExecute);

    protected override void RecalculateStats() => _currentChance = ValueOf(BlessTag.Chance);

    void MaybeExecute(IDamageable? target, DamageInfo hit)
    {
        // The roll comes last, so it is made only for a hittable enemy with no EnemyBoss among its
        // parents.
        if (
            target is { IsHittable: true }
            && EnemyOf(target) is { } enemy
            && enemy.Object.GetInParents<EnemyBoss>() is null
            && RollsUpTo(_currentChance)
        )
            ExecuteEffectController.Begin(BlessEffectType.SwordConviction, target, Instance.BaseData.itemIcon);
    }
}
