/*
 * Flies straight ahead until its time is over or a hit stops it, and takes an effect from the pool
 * for each cell it enters. The last cell is remembered in the executor.
 */
using Engine;

/// <summary>A projectile that leaves an effect on every cell that it enters.</summary>
public sealed class GridTrailProjectileBehaviorModule : BaseBehaviorModule
{
    public bool rotateToDirection = true;

    /// <summary>Flies on after a hit.</summary>
    public bool isPierce = true;
    public Template? pathEffectPrefab;

    /// <summary>
    /// Remembering the starting cell keeps it free of an effect.
    /// </summary>
    public override void Initialize(ModuleExecutor module, AttackExecutionContext context) =>
        module.gridHomingCurrentGrid = CellUnder(module);

    public override void Execute(ModuleExecutor module)
    {
        GoStraight(module, module.speed);
        if (rotateToDirection)
            Face(module, module.direction);
        if (EnterNextCell(module) is { } cell && pathEffectPrefab is not null)
            Pool.Get(pathEffectPrefab, new(cell.x, cell.y));
        // Comes last, since it may end the flight.
        Age(module);
    }

    public override void OnTriggerRequest(ModuleExecutor module, Shape other)
    {
        if (Struck(module, other) is { } target)
            HitOnWay(module, other, target, isPierce);
    }
}
