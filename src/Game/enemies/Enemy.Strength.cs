/// <summary>How strong it begins.</summary>
public partial class Enemy
{
    /// <summary>The source of what its spawner adds.</summary>
    public static readonly object SpawnStatSource = new();

    float _spawnHealthMultiplier = 1, _spawnAttackMultiplier = 1;

    public override float BaseAttackSpeed => data.AttackSpeed;

    /// <summary>As <see cref="Initialize"/>, for a stronger or weaker one.</summary>
    public bool InitializeWithSpawnMultipliers(Grid? newGrid, float healthMultiplier, float attackMultiplier)
    {
        (_spawnHealthMultiplier, _spawnAttackMultiplier) = (Sound(healthMultiplier), Sound(attackMultiplier));
        try { return Initialize(newGrid); }
        finally { (_spawnHealthMultiplier, _spawnAttackMultiplier) = (1, 1); }

        static float Sound(float multiplier) => float.IsFinite(multiplier) && multiplier > 0 ? multiplier : 1;
    }

    protected override void InitializeSpawnStats()
    {
        Multiply(StatType.Hp, _spawnHealthMultiplier);
        Multiply(StatType.Attack, _spawnAttackMultiplier);
    }

    void Multiply(StatType stat, float multiplier)
    {
        if (multiplier != 1) AttributeSystem?.AddModifier(stat, new(multiplier - 1, ModifierType.Percent, SpawnStatSource, StatModifierLayer.Etc));
    }
}
