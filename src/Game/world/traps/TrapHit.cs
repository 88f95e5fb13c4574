using System.Numerics;

/// <summary>
/// The damage of traps: a tenth of a character's health, or one point of a thing's durability. Enemies ignore hits that
/// are marked as coming from a trap.
/// </summary>
static class TrapHit
{
    const float Part = 0.1f,
        HalfCell = 0.5f;

    public static DamageInfo On(IDamageable victim) =>
        new()
        {
            DamageAmount = victim is HealthSystem health ? health.GetAmountFromMaxHpPercent(Part) : 1,
            IsFromTrap = true,
        };

    /// <summary>
    /// Whether a hero has just left the line along which something comes. His body may still be in its way, but his
    /// player was in time.
    /// </summary>
    public static bool HasLeft(IDamageable victim, Vector2 from, Vector2 way)
    {
        if (victim.Object.Get<Player>() is not { MoveSystem.IsMoving: true, ThisGrid: { } cell })
            return false;
        Vector2 there = new Vector2(cell.x, cell.y) - from;
        return way != default && Math.Abs(there.X * way.Y - there.Y * way.X) > HalfCell;
    }
}
