/// <summary>The skill charges faster, and strikes more weakly.</summary>
public sealed class KarmaPositiveChargeTimeDownSkillDamageDownEffect : KarmaPositiveEffect
{
    public required float chargeTimeReduction,
        skillDamageReduction;

    public override void Apply(Player player)
    {
        if (chargeTimeReduction > 0)
            ApplyStatModifier(player, StatType.ChargeTime, -chargeTimeReduction, ModifierType.Percent);
        if (skillDamageReduction > 0)
            ApplyStatModifier(player, StatType.SkillDamage, -skillDamageReduction, ModifierType.Const);
    }

    public override object[] GetDescriptionArguments() => [Percent(chargeTimeReduction), Percent(skillDamageReduction)];
}
