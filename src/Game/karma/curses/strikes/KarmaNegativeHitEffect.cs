using Engine;

/// <summary>Makes each hit on the hero worse, also one that only his shield has taken.</summary>
public abstract class KarmaNegativeHitEffect : KarmaNegativeEffect
{
    Ref<Player> _hero;

    public override void Apply(Player player)
    {
        _hero = player;
        player.HealthSystem.OnDamaged += Hear;
    }

    public override void CleanUp(Player player)
    {
        player.HealthSystem.OnDamaged -= Hear;
        base.CleanUp(player);
    }

    /// <summary>Called from inside the hit, so damage that is done here belongs to it.</summary>
    protected abstract void Worsen(Player hero, HealthSystem health);

    void Hear(DamageInfo hit)
    {
        // The hit may have taken his last health already.
        if (_hero.Now is { HealthSystem: { IsHittable: true } health } hero)
            Worsen(hero, health);
    }
}
