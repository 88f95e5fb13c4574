/// <summary>Quick, and weaker.</summary>
public sealed class KarmaPositiveChargeTimeDownSkillDamageDownEffect : KarmaPositiveEffect
{
    public float chargeTimeReduction = 0.5f,
        skillDamageReduction = 0.2f;

    public override void Apply(Player player)
    {
        if (chargeTimeReduction > 0)
            ApplyStatModifier(player, StatType.ChargeTime, -chargeTimeReduction, ModifierType.Percent);
        if (skillDamageReduction > 0)
            ApplyStatModifier(player, StatType.SkillDamage, -skillDamageReduction, ModifierType.Const);
    }

    public override object[] GetDescriptionArguments() => [Percent(chargeTimeReduction), Percent(skillDamageReduction)];
}
