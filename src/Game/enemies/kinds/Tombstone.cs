/// <summary>Sleeps, and looks like a thing of stone, until the hero comes near or hits it.</summary>
public sealed class Tombstone : Enemy
{
    const string DormantState = "Dormant";

    /// <summary>How near the hero must come to wake it, in cells.</summary>
    public required int wakingDistance;
    public required float wakingSeconds;

    bool _isAwake;
    int _cellsToHero;

    public override bool Initialize(Grid? newGrid)
    {
        if (!base.Initialize(newGrid))
            return false;
        Animator.Play(DormantState);
        _isAwake = false;
        _cellsToHero = CellsToHero();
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
        // A hero who already stands near must come nearer, or leave first.
        int cells = CellsToHero();
        if (cells <= wakingDistance && cells < _cellsToHero)
            Wake();
        _cellsToHero = cells;
    }

    int CellsToHero() =>
        ThisGrid is { } own && GameManager.Instance.ActivePlayer?.ThisGrid is { } hero
            ? Math.Max(Math.Abs(own.x - hero.x), Math.Abs(own.y - hero.y))
            : int.MaxValue;

    /// <summary>The hit still does its damage.</summary>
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
        // Undoes the sleep with which its life began.
        aiMachine.OnEnableAI();
    }
}
