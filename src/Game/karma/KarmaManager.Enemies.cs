/// <summary>How much stronger karma makes the enemies of a run.</summary>
public partial class KarmaManager
{
    public EnemyKarma Enemies { get; } = new();

    public float EnemyAttackMultiplier
    {
        get => Enemies.Factors.Attack;
        set => Enemies.Factors = Enemies.Factors with { Attack = value };
    }
    public float EnemyHealthMultiplier
    {
        get => Enemies.Factors.Health;
        set => Enemies.Factors = Enemies.Factors with { Health = value };
    }
    public float EnemyAttackSpeedMultiplier
    {
        get => Enemies.Factors.AttackSpeed;
        set => Enemies.Factors = Enemies.Factors with { AttackSpeed = value };
    }
    public float EnemyMoveSpeedMultiplier
    {
        get => Enemies.Factors.MoveSpeed;
        set => Enemies.Factors = Enemies.Factors with { MoveSpeed = value };
    }

    /// <summary>Fractions: 0.1 for a tenth more. They replace what the same source said before.</summary>
    public void ApplyEnemyStatModifiers(
        object source,
        float attackPercent,
        float healthPercent,
        float attackSpeedPercent,
        float moveSpeedPercent
    ) => Enemies.Set(source, new(attackPercent, healthPercent, attackSpeedPercent, moveSpeedPercent));

    public void RemoveEnemyStatModifiers(object source) => Enemies.Remove(source);
}
