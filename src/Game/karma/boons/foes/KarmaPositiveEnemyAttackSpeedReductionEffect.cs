/// <summary>Enemies strike and walk more slowly.</summary>
public sealed class KarmaPositiveEnemyAttackSpeedReductionEffect : KarmaPositiveEffect
{
    public float reductionPercent = 0.1f;

    public override bool IncludeInTutorialKarmaOfferPool() => true;

    public override void Apply(Player player) =>
        ChangeEnemies(attackSpeed: -reductionPercent, moveSpeed: -reductionPercent);

    public override object[] GetDescriptionArguments() => [Percent(reductionPercent)];
}
