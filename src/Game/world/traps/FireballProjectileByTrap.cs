/// <summary>
/// Leaves all behaviour to TrapProjectile and sets only the inherited moveSpeed.
/// </summary>
public sealed class FireballProjectileByTrap : TrapProjectile
{
    public FireballProjectileByTrap() => moveSpeed = 5;
}
