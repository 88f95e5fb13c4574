/// <summary>Sleeps like any other stone until the hero comes near or strikes it.</summary>
public sealed class Tombstone : Enemy
{
    const int NearCells = 1;
    const float WakingSeconds = 1;
    const string DormantState = "Dormant";

    bool _isAwake,
        _wasHeroNear;

    protected override bool ShouldPlaySpawnEncounterOnInitialize() => false;

    public override bool Initialize(Grid? newGrid)
    {
        if (!base.Initialize(newGrid))
            return false;
        if (Animator.HasState(DormantState))
            Animator.Play(DormantState);
        // Whoever stands beside it already must first go away.
        (_isAwake, _wasHeroNear) = (false, IsHeroNear());
        HealthSystem.OnBeforeDamageTaken -= WakeByBlow;
        HealthSystem.OnBeforeDamageTaken += WakeByBlow;
        return true;
    }

    protected override void Update()
    {
        base.Update();
        if (_isAwake || IsDie)
            return;
        bool isNear = IsHeroNear();
        if (isNear && !_wasHeroNear)
            Wake();
        _wasHeroNear = isNear;
    }

    bool IsHeroNear() =>
        ThisGrid is { } own
        && GameManager.Instance.ActivePlayer?.ThisGrid is { } hero
        && Math.Max(Math.Abs(own.x - hero.x), Math.Abs(own.y - hero.y)) <= NearCells;

    /// <summary>The blow counts all the same.</summary>
    bool WakeByBlow(DamageInfo blow)
    {
        if (!_isAwake && !IsDie)
            Wake();
        return false;
    }

    void Wake()
    {
        _isAwake = true;
        HealthSystem.OnBeforeDamageTaken -= WakeByBlow;
        PlaySpawnEncounter(WakingSeconds);
        // What has held it still since it came.
        aiMachine.OnEnableAI();
    }
}
