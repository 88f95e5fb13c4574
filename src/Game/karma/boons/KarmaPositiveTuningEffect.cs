/// <summary>
/// Changes numbers that attacks, charges, conditions and summons read. They aren't reset together with the hero's other
/// stats, so at its end the card takes back exactly what it has added.
/// </summary>
public abstract class KarmaPositiveTuningEffect : KarmaPositiveEffect
{
    public sealed override void Apply(Player player)
    {
        Tune(player.AttributeSystem, 1);
    }

    public sealed override void CleanUp(Player player)
    {
        Tune(player.AttributeSystem, -1);
        base.CleanUp(player);
    }

    /// <param name="sign">1 to give, -1 to take back.</param>
    protected abstract void Tune(AttributeSystem stats, int sign);
}
