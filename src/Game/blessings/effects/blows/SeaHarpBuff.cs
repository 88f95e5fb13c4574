/// <summary>
/// Charms an enemy that takes a normal hit, if the roll succeeds and it is no boss.
/// </summary>
public sealed class SeaHarpBuff : BlessBuff
{
    public override IActiveBuffEffect EnterEffect(Player player, BlessInstance instance) =>
        new ActiveSeaHarpEffect(player, instance);
}

/// <summary>An enemy that is hit may change sides for a while, unless it is a boss.</summary>
public sealed class ActiveSeaHarpEffect(Player player, BlessInstance instance) : BlessingEffect(player, instance)
{
    float _currentCharmChance;

    protected override void Begin() => OnNormalHit(MaybeCharm);

    protected override void RecalculateStats() => _currentCharmChance = ValueOf(BlessTag.Chance);

    void MaybeCharm(IDamageable? target, DamageInfo hit)
    {
        // The roll comes last, so bosses and other targets don't use one.
        if (EnemyOf(target) is not { } enemy || enemy is EnemyBoss || !RollsUpTo(_currentCharmChance))
            return;
        // The grade comes from the Time tag, and the chance from its own tag.
        enemy.ConditionHandler.AddEffect(StatusType.Charm, Instance.GetGradeForTag(BlessTag.Time), Hero, this);
        FlashIcon();
    }
}
