/*
 * Moves the executor straight ahead and, when a tick is due, lets Fire choose between a plain hit,
 * an attack on the spot and a new executor. Timer and overrides are stored in the executor,
 * because flights share the module.
 */
using System.Numerics;

/// <summary>Drifts straight ahead and starts another attack at regular intervals.</summary>
public sealed class MovingAttackBehaviorModule : BaseBehaviorModule
{
    /// <summary>Seconds between two attacks; 0 for none.</summary>
    public float tickInterval = 1;

    /// <summary>The attack that it starts. Without one, the executor itself hits.</summary>
    public AttackData? tickAttackData;
    public bool rotateToDirection = true;

    public override void Execute(ModuleExecutor module)
    {
        GoStraight(module, module.speed);
        module.TakeWarningAlong();
        if (rotateToDirection)
            Face(module, module.direction);
        // An override of 0 or less leaves the module's own interval in force.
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
        // Once the attacker is destroyed, this flight goes on but starts no more attacks.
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
        // The tick is already spent, so a refused place means waiting another interval.
        if (!attack.behaviorModule.CanBeginAt(module.Position))
            return;
        // The target position lies ahead along the flight's direction, which gives the new attack
        // its heading.
        system.CreateModuleExecutor(
            attack,
            module.Context.OriginalGridEntity,
            targetTransform: null,
            module.Position + module.direction,
            spawnPositionOverride: module.Position
        );
    }
}
