/// <summary>The skill always charges for the same time, and strikes harder.</summary>
public sealed class KarmaPositiveChargeFixedSkillDamageEffect : KarmaPositiveEffect
{
    public required float fixedChargeSeconds,
        skillDamageBonus;

    /// <summary>Also for a hero who charges nothing: the harder strike alone is a gain.</summary>
    public override bool IsAvailableForPlayerType(PlayerType playerType) => HeroRecords.HasSkill(playerType);

    public override void Begin(WorkingCard card)
    {
        card.TuneHero(tuning =>
        {
            tuning.ChargeSkillDamageFromTimeRatio = false;
            tuning.ChargeFixedUnitTimeSeconds = fixedChargeSeconds;
        });
        card.SetStat(StatType.SkillDamage, ModifierType.Const, skillDamageBonus);
    }

    public override object[] GetDescriptionArguments() =>
        [(int)MathF.Round(fixedChargeSeconds), Percent(skillDamageBonus)];
}
