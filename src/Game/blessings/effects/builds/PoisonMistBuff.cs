/// <summary>
/// Lets out a poison attack at each step of the skill's charge. Begin hands OnChargeSteps a
/// function instead of a number, so a step length changed by RecalculateStats is seen at the next
/// reading. Emit likewise picks the attack for the blessing's present grade each time.
/// </summary>
public sealed class PoisonMistBuff : BlessBuff
{
    public required AttacksByGrade attacksByGrade;

    public override IActiveBuffEffect EnterEffect(Player player, BlessInstance instance) =>
        new ActivePoisonMistEffect(player, instance, this);
}

/// <summary>While the hero charges his skill, he lets out poison again and again.</summary>
public sealed class ActivePoisonMistEffect(Player player, BlessInstance instance, PoisonMistBuff buff)
    : BlessingEffect(player, instance)
{
    float _chargeProgressInterval;

    protected override void Begin() => OnChargeSteps(() => _chargeProgressInterval, Emit);

    protected override void RecalculateStats() => _chargeProgressInterval = StagesOf(BlessTag.Time);

    void Emit()
    {
        Hero.AttackSystem.GenerateAttack(buff.attacksByGrade.For(Instance), Hero);
        FlashIcon();
    }
}
