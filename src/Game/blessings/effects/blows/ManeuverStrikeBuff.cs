/// <summary>
/// Gives the first normal attack on an enemy after a step a chance to be critical. A step opens a
/// window of time, and the next fitting hit closes it, whether its roll succeeds or not.
/// </summary>
public sealed class ManeuverStrikeBuff : BlessBuff
{
    /// <summary>The attack must follow a step within this time.</summary>
    public required float secondsToStrike;

    public override IActiveBuffEffect EnterEffect(Player player, BlessInstance instance) =>
        new ActiveManeuverStrikeEffect(player, instance, this);
}

/// <summary>The first normal attack after a step may be critical.</summary>
public sealed class ActiveManeuverStrikeEffect(Player player, BlessInstance instance, ManeuverStrikeBuff buff)
    : BlessingEffect(player, instance)
{
    float _chance;
    bool _armed;
    double _expireAt;

    protected override void Begin()
    {
        OnStep(ArmWindow);
        OnBeforeHit(MaybeSharpen);
    }

    protected override void RecalculateStats() => _chance = ValueOf(BlessTag.Chance);

    /// <summary>
    /// Another step only moves the deadline. Chances don't add up.
    /// </summary>
    void ArmWindow() =>
        (_armed, _expireAt) = (true, Hero.Clock.Time + BlessingTimeHelper.GetScaledDuration(buff.secondsToStrike));

    void MaybeSharpen(IDamageable? target, AttackInstance attack)
    {
        if (!_armed)
            return;
        bool isLate = Hero.Clock.IsOver(_expireAt);
        // In time, other attacks and other targets leave the window open. A late hit of any kind
        // goes on to close it: with a step at 10 and a scaled window of 2, a hit at 11 may roll,
        // while one at 13 only disarms.
        if (!isLate && (!Hero.IsNormalAttackData(attack.Data) || EnemyOf(target) is null))
            return;
        _armed = false;
        if (!isLate && RollsUpTo(_chance))
            MakeCritical(attack);
    }
}
