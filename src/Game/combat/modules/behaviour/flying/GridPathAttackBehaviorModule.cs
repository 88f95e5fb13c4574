using Engine;

/// <summary>Rolls straight ahead and hits every cell that it enters. Bodies don't stop it, walls do.</summary>
public sealed class GridPathAttackBehaviorModule : BaseBehaviorModule, IChecked
{
    public bool rotateToDirection = true;

    /// <summary>Seconds before it starts to move and hit.</summary>
    public float launchDelay;

    /// <summary>Also hits the cell on which it starts.</summary>
    public bool triggerOnSpawnGrid;

    public void Check(ContentCheck check) => check.That(launchDelay >= 0, launchDelay);

    public override void Initialize(ModuleExecutor module, AttackExecutionContext context)
    {
        // The warning ends: from now on the wave itself is visible.
        Pool.Return(module.spawnedVisualObject);
        module.spawnedVisualObject = null;
        module.gridHomingCurrentGrid = triggerOnSpawnGrid ? null : CellUnder(module);
        if (rotateToDirection)
            Face(module, module.direction);
    }

    public override void Execute(ModuleExecutor module)
    {
        module.lifetime += module.Clock.Delta;
        if (module.lifetime + Clock.Slack < launchDelay)
            return;
        GoStraight(module, module.speed);
        if (EnterNextCell(module) is { } cell)
            module.RequestColliderGeneration(cell.vector3Pos);
        if (module.lifetime + Clock.Slack >= module.duration + launchDelay)
            module.GenerateOnEndEffect();
    }

    public override void OnTriggerRequest(ModuleExecutor module, Shape other)
    {
        if (other.Object.Get<IStopsProjectiles>() is not null)
            module.DespawnWithoutEndEffects();
    }
}
