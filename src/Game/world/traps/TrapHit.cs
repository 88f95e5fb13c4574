/// <summary>
/// The damage of traps: a tenth of a character's health, or one point of a thing's durability. Enemies ignore hits that
/// are marked as coming from a trap.
/// </summary>
static class TrapHit
{
    const float Part = 0.1f;

    public static DamageInfo On(IDamageable victim) =>
        new()
        {
            DamageAmount = victim is HealthSystem health ? health.GetAmountFromMaxHpPercent(Part) : 1,
            IsFromTrap = true,
        };
}
