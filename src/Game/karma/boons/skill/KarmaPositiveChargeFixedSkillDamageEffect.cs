/// <summary>The skill always charges for the same time, and strikes harder.</summary>
public sealed class KarmaPositiveChargeFixedSkillDamageEffect : KarmaPositiveEffect
{
    public required float fixedChargeSeconds,
        skillDamageBonus;

    public override void Apply(Player player)
    {
        player.AttributeSystem.ChargeSkillDamageFromTimeRatio = false;
        player.AttributeSystem.ChargeFixedUnitTimeSeconds = fixedChargeSeconds;
        if (skillDamageBonus > 0)
            ApplyStatModifier(player, StatType.SkillDamage, skillDamageBonus, ModifierType.Const);
    }

    public override void CleanUp(Player player)
    {
        AttributeSystem stats = player.AttributeSystem;
        stats.ChargeSkillDamageFromTimeRatio = false;
        stats.ChargeFixedUnitTimeSeconds = TakeBack(stats.ChargeFixedUnitTimeSeconds, fixedChargeSeconds);
        base.CleanUp(player);
    }

    public override object[] GetDescriptionArguments() =>
        [(int)MathF.Round(fixedChargeSeconds), Percent(skillDamageBonus)];
}
