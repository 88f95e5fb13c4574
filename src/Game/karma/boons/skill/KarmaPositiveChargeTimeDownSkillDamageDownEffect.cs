/// <summary>The skill charges faster, and strikes more weakly.</summary>
public sealed class KarmaPositiveChargeTimeDownSkillDamageDownEffect : KarmaPositiveEffect
{
    public required float chargeTimeReduction,
        skillDamageReduction;

    public override bool IsAvailableForPlayerType(PlayerType playerType) => HeroRecords.HasSkill(playerType);

    /// <summary>
    /// Both fields hold the size of the change without a sign, and only this method negates them.
    /// So 0.2 is set as -0.2, while the description can pass the same field on and read 20.
    /// </summary>
    public override void Begin(WorkingCard card)
    {
        card.SetStat(StatType.ChargeTime, ModifierType.Percent, -chargeTimeReduction);
        card.SetStat(StatType.SkillDamage, ModifierType.Const, -skillDamageReduction);
    }

    public override object[] GetDescriptionArguments() => [Percent(chargeTimeReduction), Percent(skillDamageReduction)];
}
