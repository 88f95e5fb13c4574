using System.Numerics;

/// <summary>How much stronger karma makes the enemies of a run.</summary>
public partial class KarmaManager
{
    public EnemyKarma Enemies { get; } = new();

    public float EnemyAttackMultiplier
    {
        get => Enemies.Factors.X;
        set => Enemies.Factors = Enemies.Factors with { X = value };
    }
    public float EnemyHealthMultiplier
    {
        get => Enemies.Factors.Y;
        set => Enemies.Factors = Enemies.Factors with { Y = value };
    }
    public float EnemyAttackSpeedMultiplier
    {
        get => Enemies.Factors.Z;
        set => Enemies.Factors = Enemies.Factors with { Z = value };
    }
    public float EnemyMoveSpeedMultiplier
    {
        get => Enemies.Factors.W;
        set => Enemies.Factors = Enemies.Factors with { W = value };
    }

    /// <summary>Fractions: 0.1 for a tenth more. They replace what the same source said before.</summary>
    public void ApplyEnemyStatModifiers(
        object source,
        float attackPercent,
        float healthPercent,
        float attackSpeedPercent,
        float moveSpeedPercent
    ) => Enemies.Set(source, new Vector4(attackPercent, healthPercent, attackSpeedPercent, moveSpeedPercent));

    public void RemoveEnemyStatModifiers(object source) => Enemies.Remove(source);
}
