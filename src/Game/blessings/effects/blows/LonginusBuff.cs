/// <summary>
/// Answers area hits with a spear attack on the cell of the enemy that was hit, if the roll
/// succeeds. LastWave first sorts out repeated hits on the same cell and the hits of the spear
/// itself.
/// </summary>
public sealed class LonginusBuff : BlessBuff
{
    public required AttackData procAttackData;

    public override IActiveBuffEffect EnterEffect(Player player, BlessInstance instance) =>
        new ActiveLonginusEffect(player, instance, procAttackData);
}

/// <summary>Where an area attack hits an enemy, a spear may come down.</summary>
public sealed class ActiveLonginusEffect(Player player, BlessInstance instance, AttackData procAttackData)
    : BlessingEffect(player, instance)
{
    readonly LastWave _wave = new(player, procAttackData);
    float _chance;

    protected override void Begin() => OnAreaHit(MaybeStrike);

    protected override void RecalculateStats() => _chance = ValueOf(BlessTag.Chance);

    void MaybeStrike(IDamageable? target, DamageInfo hit)
    {
        // TryBegin comes before the roll and remembers the hit even if the roll fails. So an area
        // attack that hits one cell three times within a tenth of a second gets one roll there,
        // not three.
        if (!_wave.TryBegin(target, hit) || !Rolls(_chance))
            return;
        Hero.AttackSystem.GenerateAttack(
            procAttackData,
            Hero,
            targetingResult: new([CellOf(target.Object.Need<GridEntity>())])
        );
        FlashIcon();
    }
}
