using Engine;

/// <summary>Makes each hit on the hero worse, also one that only his shield has felt.</summary>
public abstract class KarmaNegativeHitEffect : KarmaNegativeEffect
{
    Ref<Player> _hero;

    public override void Apply(Player player)
    {
        StopListening();
        _hero = player;
        player.HealthSystem.OnDamaged += Hear;
    }

    public override void CleanUp(Player player)
    {
        StopListening();
        base.CleanUp(player);
    }

    /// <summary>From inside the hit: what is taken now counts with it.</summary>
    protected abstract void Worsen(Player hero, HealthSystem health);

    void Hear(DamageInfo hit)
    {
        if (_hero.Now is { HealthSystem: { IsHittable: true } health } hero && hit.Taken > 0)
            Worsen(hero, health);
    }

    void StopListening()
    {
        if (_hero.Now?.HealthSystem is { } health)
            health.OnDamaged -= Hear;
        _hero = default;
    }
}
