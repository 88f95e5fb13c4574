/// <summary>
/// Grants a critical rate bonus for a limited time when a normal hit wins its roll:
/// RecalculateStats reads chance, duration and bonus from the blessing's tags, and MaybeSharpen
/// passes the last two to Co_SetStat and hands that coroutine to Boost.
/// </summary>
public sealed class CrimsonDaggerBuff : BlessBuff
{
    public override IActiveBuffEffect EnterEffect(Player player, BlessInstance instance) =>
        new ActiveCrimsonDaggerEffect(player, instance);
}

/// <summary>A normal hit may raise the critical rate for a while.</summary>
public sealed class ActiveCrimsonDaggerEffect(Player player, BlessInstance instance) : BlessingEffect(player, instance)
{
    float _chance,
        _duration,
        _critRateIncrease;

    protected override void Begin() => OnNormalHit(MaybeSharpen);

    protected override void RecalculateStats()
    {
        _chance = ValueOf(BlessTag.Chance);
        _duration = ValueOf(BlessTag.Time);
        _critRateIncrease = ValueOf(BlessTag.Power);
    }

    void MaybeSharpen(IDamageable? target, DamageInfo hit)
    {
        if (RollsUpTo(_chance))
            Boost(Co_SetStat(StatType.CriticalRate, ModifierType.Const, _critRateIncrease, _duration));
    }
}
