using Engine;

/// <summary>Binds what the worn pieces do in a fight to the hero who wears them.</summary>
public sealed class WornEffects(EquipmentManager equipment)
{
    EquipmentSpecialEffectRuntime? _runtime;
    Ref<Player> _hero;

    /// <param name="hero">Left out, the one in play. Null for one who wears nothing.</param>
    public EquipmentSpecialEffectRuntime? Of(Player? hero) =>
        _runtime is not null && _hero.Now is { } wearer && wearer == (hero ?? GameManager.Instance.ActivePlayer)
            ? _runtime
            : null;

    public void Refresh(Player? hero)
    {
        if (hero?.AttributeSystem is { } stats)
            equipment.ApplyPermanentUpgradesTo(stats);
        if (hero is not { RuntimeInitializationSucceeded: true, HealthSystem.IsInitialized: true })
            Drop();
        else if (Of(hero) is { } known)
            known.RefreshAll();
        else
        {
            Drop();
            _runtime = new(equipment, hero);
            _hero = hero;
            _runtime.Bind();
        }
    }

    public void Drop()
    {
        // It is asked once more while it takes its shield back.
        _runtime?.Cleanup();
        _runtime = null;
        _hero = null;
    }
}
