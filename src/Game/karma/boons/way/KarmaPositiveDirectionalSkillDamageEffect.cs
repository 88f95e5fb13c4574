/// <summary>Skills strike harder up and down, and more weakly to the sides.</summary>
public sealed class KarmaPositiveDirectionalSkillDamageEffect : KarmaPositiveEffect
{
    public required float bonusUpright,
        penaltyToSides;

    public override bool IsAvailableForPlayerType(PlayerType playerType) => HeroRecords.ChargesSkill(playerType);

    public override void Begin(WorkingCard card) =>
        card.TuneRun(run =>
        {
            // Set, not added: a second card that writes these would replace the first.
            run.DirectionalSkillDamageUpPercent = bonusUpright;
            // "Down" means the loss here, not a direction. The field holds it without a sign, so
            // 0.3 is stored as -0.3 but reads as 30.
            run.DirectionalSkillDamageDownPercent = -penaltyToSides;
        });

    public override object[] GetDescriptionArguments() => [Percent(bonusUpright), Percent(penaltyToSides)];
}
