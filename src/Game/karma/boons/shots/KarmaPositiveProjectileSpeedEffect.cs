public sealed class KarmaPositiveProjectileSpeedEffect : KarmaPositiveEffect
{
    public float bonusPercent = 0.3f;

    float Factor => 1 + Math.Clamp(bonusPercent, 0, 1);

    public override bool IncludeInTutorialKarmaOfferPool() => true;

    public override void Apply(Player player)
    {
        if (KarmaManager.Instance is { } karma)
            karma.PlayerProjectileSpeedMultiplier *= Factor;
    }

    public override void CleanUp(Player player)
    {
        if (KarmaManager.TryGetInstance(out KarmaManager? karma))
            karma.PlayerProjectileSpeedMultiplier /= Factor;
        base.CleanUp(player);
    }

    public override object[] GetDescriptionArguments() => [Percent(bonusPercent)];
}
