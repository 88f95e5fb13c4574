using Engine;

/// <summary>Binds the effects of the worn pieces to the hero who wears them.</summary>
public sealed class WornEffects(EquipmentManager equipment)
{
    EquipmentSpecialEffectRuntime? _runtime;
    Ref<Player> _hero;

    /// <summary>Null for a hero who isn't bound.</summary>
    public EquipmentSpecialEffectRuntime? Of(Player? hero) =>
        _hero.Now is { } wearer && wearer == (hero ?? GameManager.Instance.ActivePlayer) ? _runtime : null;

    public void Refresh(Player? hero)
    {
        if (hero?.AttributeSystem is { } stats)
            equipment.ApplyPermanentUpgradesTo(stats);
        if (hero is not { RuntimeInitializationSucceeded: true })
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
        // Kept until the cleanup is done, since taking the shield back asks for the runtime once more.
        _runtime?.Cleanup();
        _runtime = null;
        _hero = null;
    }
}
