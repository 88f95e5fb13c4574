/// <summary>Sleeps like any other stone until the hero comes near or strikes it.</summary>
public sealed class Tombstone : Enemy
{
    const string DormantState = "Dormant";

    /// <summary>How near the hero wakes it, in cells.</summary>
    public required int wakingDistance;
    public required float wakingSeconds;

    bool _isAwake,
        _wasHeroNear;

    public override bool Initialize(Grid? newGrid)
    {
        if (!base.Initialize(newGrid))
            return false;
        Animator.Play(DormantState);
        // A hero who stands beside the stone already must first go away.
        _isAwake = false;
        _wasHeroNear = IsHeroNear();
        HealthSystem.OnBeforeDamageTaken -= WakeByBlow;
        HealthSystem.OnBeforeDamageTaken += WakeByBlow;
        return true;
    }

    protected override bool ShouldPlaySpawnEncounterOnInitialize() => false;

    protected override void Update()
    {
        base.Update();
        if (_isAwake)
            return;
        bool isNear = IsHeroNear();
        if (isNear && !_wasHeroNear)
            Wake();
        _wasHeroNear = isNear;
    }

    bool IsHeroNear() =>
        ThisGrid is { } own
        && GameManager.Instance.ActivePlayer?.ThisGrid is { } hero
        && Math.Max(Math.Abs(own.x - hero.x), Math.Abs(own.y - hero.y)) <= wakingDistance;

    /// <summary>The blow counts all the same.</summary>
    bool WakeByBlow(DamageInfo blow)
    {
        Wake();
        return false;
    }

    void Wake()
    {
        _isAwake = true;
        HealthSystem.OnBeforeDamageTaken -= WakeByBlow;
        PlaySpawnEncounter(wakingSeconds);
        // Takes back the sleep with which its life began.
        aiMachine.OnEnableAI();
    }
}
