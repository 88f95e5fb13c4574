/// <summary>Heals a part of the hero's maximum health whenever something happens.</summary>
public abstract class KarmaPositiveHealEffect : KarmaPositiveEffect
{
    /// <summary>Despite its name a fraction of the maximum health.</summary>
    public required float healFractionOfCurrentHp;

    public override object[] GetDescriptionArguments() => [Percent(healFractionOfCurrentHp)];

    protected void Heal(Player hero)
    {
        if ((int)MathF.Round(healFractionOfCurrentHp * (int)hero.MaxHp) is > 0 and var healed)
            hero.HealthSystem.Heal(healed);
    }
}
