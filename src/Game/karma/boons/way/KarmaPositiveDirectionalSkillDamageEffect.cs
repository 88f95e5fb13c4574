/// <summary>Skills strike harder up and down, and more weakly to the sides.</summary>
public sealed class KarmaPositiveDirectionalSkillDamageEffect : KarmaPositiveEffect
{
    public required float bonusUpright,
        penaltyToSides;

    public override void Apply(Player player)
    {
        KarmaRuntimeModifiers.DirectionalSkillDamageUpPercent = bonusUpright;
        KarmaRuntimeModifiers.DirectionalSkillDamageDownPercent = -penaltyToSides;
    }

    public override void CleanUp(Player player)
    {
        KarmaRuntimeModifiers.DirectionalSkillDamageUpPercent = TakeBack(
            KarmaRuntimeModifiers.DirectionalSkillDamageUpPercent,
            bonusUpright
        );
        KarmaRuntimeModifiers.DirectionalSkillDamageDownPercent = TakeBack(
            KarmaRuntimeModifiers.DirectionalSkillDamageDownPercent,
            -penaltyToSides
        );
        base.CleanUp(player);
    }

    public override object[] GetDescriptionArguments() => [Percent(bonusUpright), Percent(penaltyToSides)];
}
