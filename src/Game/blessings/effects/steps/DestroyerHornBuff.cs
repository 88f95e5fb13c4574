using Engine;

public sealed class DestroyerHornBuff : BlessBuff
{
    public required AttacksByGrade attackDataList;

    public override IActiveBuffEffect EnterEffect(Player player, BlessInstance instance) => new ActiveDestroyerHornEffect(player, instance, attackDataList);
}

/// <summary>Every so often a horn calls the hero to a place where its blows are stronger.</summary>
public sealed class ActiveDestroyerHornEffect(Player player, BlessInstance instance, AttacksByGrade attackDataList) : BlessingEffect(player, instance), IUpdatableBuff
{
    const float SpawnInterval = 20;

    BlessingClock _clock;
    Ref<ModuleExecutor> _horn;

    protected override void Begin()
    {
        Call();
        // Lost and won again, the blessing calls at once, and two horns would add up.
        AtEnd(() => _horn.Now?.DespawnWithoutEndEffects());
    }

    protected override void RecalculateStats() { }

    public void Update(float deltaTime)
    {
        if (_clock.Tick(deltaTime, SpawnInterval)) Call();
    }

    void Call()
    {
        if (Hero.AttackSystem is not { } attacks) return;
        attacks.OnModuleSpawned += Remember;
        try { attacks.GenerateAttack(attackDataList.For(Instance), Hero); }
        finally { attacks.OnModuleSpawned -= Remember; }
        FlashIcon();

        void Remember(AttackInstance attack, ModuleExecutor horn) => _horn = horn;
    }
}
