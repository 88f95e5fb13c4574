/// <summary>Each hit takes some life more, past the shield.</summary>
public sealed class KarmaNegativeHitMaxHpLossEffect : KarmaNegativeHitEffect
{
    /// <summary>Of all the life that the hero can have.</summary>
    public float fraction = 0.5f;

    public override object[] GetDescriptionArguments() => [Percent(fraction)];

    protected override void Worsen(Player hero, HealthSystem health)
    {
        ShowOn(hero);
        health.LoseHealthFromKarmaDuringDamage(health.GetAmountFromMaxHpPercent(fraction));
    }
}
