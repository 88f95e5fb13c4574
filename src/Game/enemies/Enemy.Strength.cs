/// <summary>
/// How strong it begins: by its own numbers, its stage, the depth of its floor, karma and whoever spawns it.
/// </summary>
public partial class Enemy
{
    /// <summary>Marks what its spawner adds to its stats.</summary>
    public static readonly object SpawnStatSource = new();

    float _spawnHealthMultiplier = 1,
        _spawnAttackMultiplier = 1;

    public override float BaseMaxHp => (float)BaseMaxHp64;
    public override double BaseMaxHp64 =>
        data.maxHp * (double)Karma.Health * Stage.GetFloorDepthEnemyHpMultiplier() * (Setting?.enemyHpMultiplier ?? 1);
    public override float BaseAttackDamage =>
        data.attackDamage
        * Karma.Attack
        * Stage.GetFloorDepthEnemyAttackMultiplier()
        * (Setting?.enemyAtkMultiplier is > 0 and var factor ? factor : 1);

    /// <summary>How many times faster it steps than its numbers say.</summary>
    public override float BaseMoveSpeed =>
        Stage.GetFloorDepthEnemySpeedMultiplier() * (Setting?.enemySpeedMultiplier ?? 1);
    public override float BaseAttackSpeed => BaseMoveSpeed * data.AttackSpeed;

    /// <summary>False for those whose health follows somebody else's.</summary>
    protected virtual bool UseKarmaMaxHpScaling => true;

    protected static EnemyFactors Karma => KarmaManager.Instance.Enemies.Factors;

    internal EnemyFactors KarmaForThis => UseKarmaMaxHpScaling ? Karma : Karma with { Health = 1 };
    KarmaStrength OfKarma => field ??= new(this);

    static StageManager Stage => StageManager.Instance;
    static StageSetting? Setting => Stage.GetStageSetting(Stage.GetActiveStageType());

    /// <summary>As <see cref="Initialize"/>, for a stronger or weaker one.</summary>
    public bool InitializeWithSpawnMultipliers(Grid? newGrid, float healthMultiplier, float attackMultiplier)
    {
        _spawnHealthMultiplier = Usable(healthMultiplier);
        _spawnAttackMultiplier = Usable(attackMultiplier);
        try
        {
            return Initialize(newGrid);
        }
        finally
        {
            _spawnHealthMultiplier = 1;
            _spawnAttackMultiplier = 1;
        }

        static float Usable(float multiplier) => float.IsFinite(multiplier) && multiplier > 0 ? multiplier : 1;
    }

    /// <summary>Remembers its stats of this moment: later changes of karma count from them.</summary>
    public virtual void CaptureKarmaScalingBaseStats(AttributeSystem stats) => OfKarma.Capture(stats);

    /// <summary>After karma has changed.</summary>
    public void RefreshKarmaScaling() => OfKarma.Refresh();

    protected override void InitializeSpawnStats()
    {
        Multiply(StatType.Hp, _spawnHealthMultiplier);
        Multiply(StatType.Attack, _spawnAttackMultiplier);
    }

    void Multiply(StatType stat, float multiplier)
    {
        if (multiplier != 1)
            AttributeSystem.AddModifier(
                stat,
                new(multiplier - 1, ModifierType.Percent, SpawnStatSource, StatModifierLayer.Etc)
            );
    }
}
