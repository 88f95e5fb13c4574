/*
 * Hits enemies directly through the owner's system, without requesting a collider. The base class
 * moves the area and calls Tick at its interval; Tick then walks the cells around the middle and
 * strikes whoever is hostile and can be hit.
 */
using System.Numerics;
using Engine;

/// <summary>Burns all enemies on the cells around its caster, each of them once with each tick.</summary>
public sealed class SunCloakBehaviorModule : CasterAreaBehaviorModule
{
    protected override void Tick(ModuleExecutor module)
    {
        if (module.OwnerSystem is not { } system || CellUnder(module) is not { } middle)
            return;
        AttackExecutionContext context = module.Context;
        List<Ref<SceneObject>> burnt = module.alreadyHitTargets;
        // Emptied at each tick, or nobody could be burnt a second time.
        burnt.Clear();
        // The cast cuts off the fraction, so a range of 3 gives 1. One wave number serves all hits
        // of this tick.
        int half = (int)(context.AttackData.colliderData.colliderRange / 2),
            wave = context.AttackInstance.BeginHitWave();
        foreach (Grid cell in new CellSquare(middle, half))
        {
            if (
                cell.GridEntity is not Enemy { IsDie: false, HealthSystem: { IsHittable: true } health } enemy
                || health.Faction == system.Faction
            )
                continue;
            // Large ones cover several cells.
            if (burnt.Contains(enemy.Object))
                continue;
            burnt.Add(enemy.Object);
            Vector3 place = PlaceOf(enemy.Object),
                way = Unit(place - module.Position);
            // An enemy right at the middle has no direction, so he is hit towards the right.
            system.OnTargetHit(
                health,
                context.AttackData,
                IsZero(way) ? Vector3.UnitX : way,
                place,
                context.OneTimeModifiers,
                module.Position,
                wave
            );
        }
    }
}
