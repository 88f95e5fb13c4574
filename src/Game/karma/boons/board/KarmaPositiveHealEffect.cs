using Engine;

/// <summary>Heals a part of the hero's maximum health whenever something happens.</summary>
public abstract class KarmaPositiveHealEffect : KarmaPositiveEffect
{
    /// <summary>Despite its name a fraction of the maximum health.</summary>
    public required float healFractionOfCurrentHp;

    Ref<Player> _boundPlayer;

    protected Player? Hero => _boundPlayer.Now;

    public sealed override void Apply(Player player)
    {
        _boundPlayer = player;
        Listen(player);
    }

    public sealed override void CleanUp(Player player)
    {
        StopListening(player);
        _boundPlayer = default;
        base.CleanUp(player);
    }

    public override object[] GetDescriptionArguments() => [Percent(healFractionOfCurrentHp)];

    protected abstract void Listen(Player hero);
    protected abstract void StopListening(Player hero);

    protected void Heal()
    {
        if (Hero is { } hero && (int)MathF.Round(healFractionOfCurrentHp * (int)hero.MaxHp) is > 0 and var healed)
            hero.HealthSystem.Heal(healed);
    }
}
