/*
 * Draws once for a hit that the base class passes on and marks it lethal if the draw is below
 * instantDeathChance: at 0.05, 0.03 kills and 0.05 doesn't.
 */
using Engine;

/// <summary>Any hit may be the last one.</summary>
public sealed class KarmaNegativeHitChanceInstantDeathEffect : KarmaNegativeHitEffect
{
    public required float instantDeathChance;

    public override object[] GetDescriptionArguments() => [Percent(instantDeathChance)];

    protected override void Worsen(WorkingCard card, HealthSystem health)
    {
        if (Game.Of<IChance>().Part() >= instantDeathChance)
            return;
        card.ShowOn(card.Hero);
        health.MarkLethalDuringDamage();
    }
}
