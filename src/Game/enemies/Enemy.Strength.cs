/// <summary>
/// How strong an enemy is when it appears: that depends on its own numbers, the stage, the depth of the floor, karma
/// and its spawner.
/// </summary>
public partial class Enemy
{
    /// <summary>The source of the modifiers that its spawner adds.</summary>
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

    /// <summary>A multiple of the speed that its data gives.</summary>
    public override float BaseMoveSpeed =>
        Stage.GetFloorDepthEnemySpeedMultiplier() * (Setting?.enemySpeedMultiplier ?? 1);
    public override float BaseAttackSpeed => BaseMoveSpeed * data.AttackSpeed;

    /// <summary>False for enemies whose health follows that of somebody else.</summary>
    protected virtual bool UseKarmaMaxHpScaling => true;

    protected static EnemyFactors Karma => KarmaManager.Instance.Enemies.Factors;

    internal EnemyFactors KarmaForThis => UseKarmaMaxHpScaling ? Karma : Karma with { Health = 1 };
    KarmaStrength OfKarma => field ??= new(this);

    static StageManager Stage => StageManager.Instance;
    static StageSetting? Setting => Stage.GetStageSetting(Stage.GetActiveStageType());

    /// <summary>Like <see cref="Initialize"/>, but makes the enemy stronger or weaker.</summary>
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

    /// <summary>Remembers its current stats as the base for later changes of karma.</summary>
    public virtual void CaptureKarmaScalingBaseStats(AttributeSystem stats) => OfKarma.Capture(stats);

    /// <summary>Called after karma has changed.</summary>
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
