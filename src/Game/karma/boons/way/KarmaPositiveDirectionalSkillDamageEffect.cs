/// <summary>Skills strike harder up and down, and more weakly to the sides.</summary>
public sealed class KarmaPositiveDirectionalSkillDamageEffect : KarmaPositiveEffect
{
    const float UpDownPercent = 0.3f,
        LeftRightPercent = -0.3f;

    public override void Apply(Player player) =>
        (
            KarmaRuntimeModifiers.DirectionalSkillDamageUpPercent,
            KarmaRuntimeModifiers.DirectionalSkillDamageDownPercent
        ) = (UpDownPercent, LeftRightPercent);

    public override void CleanUp(Player player)
    {
        KarmaRuntimeModifiers.DirectionalSkillDamageUpPercent = Own(
            KarmaRuntimeModifiers.DirectionalSkillDamageUpPercent,
            UpDownPercent,
            -1
        );
        KarmaRuntimeModifiers.DirectionalSkillDamageDownPercent = Own(
            KarmaRuntimeModifiers.DirectionalSkillDamageDownPercent,
            LeftRightPercent,
            -1
        );
        base.CleanUp(player);
    }

    public override object[] GetDescriptionArguments() => [Percent(UpDownPercent), Percent(-LeftRightPercent)];
}
