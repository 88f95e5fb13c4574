public sealed class KarmaPositiveProjectileSpeedEffect : KarmaPositiveEffect
{
    public required float bonusPercent;

    float Factor => 1 + Math.Clamp(bonusPercent, 0, 1);

    public override bool IncludeInTutorialKarmaOfferPool() => true;

    public override void Apply(Player player)
    {
        KarmaManager.Instance.PlayerProjectileSpeedMultiplier *= Factor;
    }

    public override void CleanUp(Player player)
    {
        KarmaManager.Instance.PlayerProjectileSpeedMultiplier /= Factor;
        base.CleanUp(player);
    }

    public override object[] GetDescriptionArguments() => [Percent(bonusPercent)];
}
