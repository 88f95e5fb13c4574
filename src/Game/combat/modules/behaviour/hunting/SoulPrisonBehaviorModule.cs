using System.Numerics;
using Engine;

/// <summary>Hunts enemies and hits the first one that it touches. With nobody near it hovers and waits.</summary>
public sealed class SoulPrisonBehaviorModule : BaseBehaviorModule
{
    const float SearchSeconds = 0.1f;

    public bool rotateToDirection = true;

    /// <summary>In cells.</summary>
    public int searchRadius = 3;

    /// <summary>Ends at once when there is no target, instead of waiting for one.</summary>
    public bool destroyIfNoTarget;

    /// <summary>Seconds before it can hit anybody.</summary>
    public float colliderActivationDelay = 0.15f;

    public override void Initialize(ModuleExecutor module, AttackExecutionContext context)
    {
        module.IsTouching = colliderActivationDelay <= 0;
        // The first search comes at once, the next ones at intervals.
        module.retargetSearchTimer = SearchSeconds;
    }

    public override void Execute(ModuleExecutor module)
    {
        if (module.tickTimer + Clock.Slack < colliderActivationDelay)
        {
            module.tickTimer += module.Clock.Delta;
            if (module.tickTimer + Clock.Slack >= colliderActivationDelay)
                module.IsTouching = true;
        }
        if (Retarget(module) is { } target)
        {
            module.direction = Unit(PlaceOf(target) - module.Position);
            GoStraight(module, module.speed);
            if (rotateToDirection)
                Face(module, module.direction);
            Age(module);
        }
        else if (destroyIfNoTarget)
            module.GenerateOnEndEffect();
        else
            Hover(module);
    }

    public override void OnTriggerRequest(ModuleExecutor module, Shape other)
    {
        if (Struck(module, other) is not { Faction: Faction.Enemy, CurrentDurability: > 0 })
            return;
        module.RequestColliderGeneration(PlaceOf(other.Object));
        module.DespawnWithoutEndEffects();
    }

    /// <summary>Waits for a target until its time is over, then disappears without having hit anybody.</summary>
    static void Hover(ModuleExecutor module)
    {
        module.lifetime += module.Clock.Delta;
        if (module.lifetime + Clock.Slack < module.duration)
            return;
        if (module.Context.AttackData.visualData.attackEffectPrefab is { } landing)
            Pool.Get(landing, module.Object.Position);
        module.DespawnWithoutEndEffects();
    }

    /// <summary>Keeps its target while that can be fought, then looks for another one.</summary>
    SceneObject? Retarget(ModuleExecutor module)
    {
        if (Quarry(module) is { } known)
            return known;
        module.targetTransform = null;
        module.retargetSearchTimer += module.Clock.Delta;
        if (module.retargetSearchTimer + Clock.Slack < SearchSeconds)
            return null;
        SceneObject? nearest = FindOther(module);
        module.targetTransform = nearest;
        module.retargetSearchTimer = nearest is null ? 0 : SearchSeconds;
        return nearest;
    }

    /// <summary>The nearest enemy except the one at whom the attack was aimed.</summary>
    SceneObject? FindOther(ModuleExecutor module)
    {
        SceneObject? nearest = null;
        float least = float.MaxValue;
        using var foes = new Crowd(CellUnder(module), module.OwnerCharacter, searchRadius, onlyFighting: true);
        for (int i = 0; i < foes.Count; i++)
        {
            SceneObject foe = foes[i].Object;
            float distance = Vector3.Distance(PlaceOf(foe), module.Position);
            if (distance < least && foe != module.Context.TargetTransform && CombatTargets.IsFoe(foe))
                (nearest, least) = (foe, distance);
        }
        return nearest;
    }
}
