/// <summary>
/// Changes numbers that attacks, charges, conditions and summons read. These numbers outlive a new start of the hero's
/// stats, so the card takes back just what it has given.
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
