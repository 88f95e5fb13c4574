/// <summary>
/// Flies and hits as TrapProjectile does; only the starting moveSpeed differs.
/// </summary>
public sealed class ArrowProjectileByTrap : TrapProjectile
{
    public ArrowProjectileByTrap() => moveSpeed = 8;
}
