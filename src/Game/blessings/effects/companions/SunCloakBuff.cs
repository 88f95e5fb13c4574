using Engine;

public sealed class SunCloakBuff : BlessBuff
{
    public required AttacksByGrade attacks;

    public override IActiveBuffEffect EnterEffect(Player player, BlessInstance instance) =>
        new ActiveSunCloakEffect(player, instance, attacks);
}

/// <summary>Around the hero the air burns.</summary>
public sealed class ActiveSunCloakEffect(Player player, BlessInstance instance, AttacksByGrade attacks)
    : BlessingEffect(player, instance),
        IUpdatableBuff
{
    Ref<ModuleExecutor> _cloak;

    protected override void Begin()
    {
        Wear();
        FlashIcon();
        AtEnd(() => Pool.Return(_cloak.Now?.Object));
    }

    /// <summary>The cloak stays the same, and burns on with another attack.</summary>
    protected override void RecalculateStats() => _cloak.Now?.RefreshPersistentAreaAttackData(attacks.For(Instance));

    // A hero who was away for a moment comes back without it.
    public void Update(float deltaTime)
    {
        if (_cloak.Now is null)
            Wear();
    }

    void Wear() => Use(attacks.For(Instance), cloak => _cloak = cloak, targets: new([Place]));
}
