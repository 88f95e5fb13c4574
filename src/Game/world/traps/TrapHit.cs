/// <summary>
/// What traps take: a part of anybody's health, and one blow's worth of a thing. Enemies are spared by the mark that
/// such hits carry.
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
