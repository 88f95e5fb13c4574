using System.Numerics;

/// <summary>Drifts straight on and lets go of another attack again and again.</summary>
public sealed class MovingAttackBehaviorModule : BaseBehaviorModule
{
    /// <summary>Seconds between two of them; 0 for none.</summary>
    public float tickInterval = 1;

    /// <summary>The attack that strikes on the way. Without it the mover hits by itself.</summary>
    public AttackData? tickAttackData;
    public bool rotateToDirection = true;

    public override void Execute(ModuleExecutor module)
    {
        GoStraight(module, module.speed);
        // The effect that announced it goes along.
        module.MoveTo(module.Position);
        if (rotateToDirection)
            Face(module, module.direction);
        if (TryTick(module, module.tickIntervalOverride > 0 ? module.tickIntervalOverride : tickInterval))
            Fire(module);
        Age(module);
    }

    void Fire(ModuleExecutor module)
    {
        if ((module.tickAttackDataOverride ?? tickAttackData) is not { } attack)
        {
            module.RequestColliderGeneration(module.Position);
            return;
        }
        if (module.OwnerSystem is not { } system)
            return;
        if (attack.behaviorModule is null)
        {
            system.GenerateAttack(
                attack,
                module.Context.OriginalGridEntity,
                targetingResult: new([module.Position]),
                visualPositionOverride: module.Position
            );
            return;
        }
        if (!attack.behaviorModule.CanBeginAt(module.Position))
            return;
        system.CreateModuleExecutor(
            attack,
            module.Context.OriginalGridEntity,
            targetTransform: null,
            module.Position + module.direction,
            spawnPositionOverride: module.Position
        );
    }
}
