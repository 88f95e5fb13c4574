using Engine;

public sealed class SunCloakBuff : BlessBuff
{
    public required AttacksByGrade attacks;

    public override IActiveBuffEffect EnterEffect(Player player, BlessInstance instance) =>
        new ActiveSunCloakEffect(player, instance, attacks);
}

/// <summary>The air around the hero burns enemies.</summary>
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

    /// <summary>The cloak stays, and goes on with the attack of the new grade.</summary>
    protected override void RecalculateStats() => _cloak.Now?.RefreshPersistentAreaAttackData(attacks.For(Instance));

    // A hero who was switched off for a moment comes back without his cloak.
    public void Update(float deltaTime)
    {
        if (_cloak.Now is null)
            Wear();
    }

    void Wear() => Use(attacks.For(Instance), cloak => _cloak = cloak, targets: new([Place]));
}
