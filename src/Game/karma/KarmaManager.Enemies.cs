/// <summary>How much stronger karma makes the enemies of a run.</summary>
public partial class KarmaManager
{
    public EnemyKarma Enemies { get; } = new();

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
