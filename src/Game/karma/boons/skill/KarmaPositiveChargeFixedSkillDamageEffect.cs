/// <summary>The skill always charges for the same time, and strikes harder.</summary>
public sealed class KarmaPositiveChargeFixedSkillDamageEffect : KarmaPositiveEffect
{
    public required float fixedChargeSeconds,
        skillDamageBonus;

    public override void Apply(Player player)
    {
        player.AttributeSystem.Tune(this, tuning =>
        {
            tuning.ChargeSkillDamageFromTimeRatio = false;
            tuning.ChargeFixedUnitTimeSeconds = fixedChargeSeconds;
        });
        if (skillDamageBonus > 0)
            ApplyStatModifier(player, StatType.SkillDamage, skillDamageBonus, ModifierType.Const);
    }

    public override object[] GetDescriptionArguments() =>
        [(int)MathF.Round(fixedChargeSeconds), Percent(skillDamageBonus)];
}
