public sealed class ManeuverStrikeBuff : BlessBuff
{
    public override IActiveBuffEffect EnterEffect(Player player, BlessInstance instance) =>
        new ActiveManeuverStrikeEffect(player, instance);
}

/// <summary>The first blow after a step may be critical.</summary>
public sealed class ActiveManeuverStrikeEffect(Player player, BlessInstance instance) : BlessingEffect(player, instance)
{
    const float WindowDurationSeconds = 1,
        UsualChance = 0.3f;

    float _chance;
    bool _armed;
    double _expireAt;

    protected override void Begin()
    {
        OnStep(ArmWindow);
        OnBeforeHit(MaybeSharpen);
    }

    protected override void RecalculateStats() => _chance = PartOf(BlessTag.Chance) ?? UsualChance;

    void ArmWindow() =>
        (_armed, _expireAt) = (true, Hero.Clock.Time + BlessingTimeHelper.GetScaledDuration(WindowDurationSeconds));

    void MaybeSharpen(IDamageable? target, AttackInstance attack)
    {
        if (!_armed)
            return;
        bool isLate = Hero.Clock.IsOver(_expireAt);
        if (!isLate && (!Hero.IsNormalAttackData(attack.Data) || EnemyOf(target) is null))
            return;
        _armed = false;
        if (!isLate && RollsUpTo(_chance))
            MakeCritical(attack);
    }
}
