using System.Numerics;
using Engine;

/// <summary>Rays that start together at one place and reach the nearest enemies at the same moment.</summary>
public sealed class RainbowPrismShotBehaviorModule : BaseBehaviorModule
{
    const int SearchRadius = 3;
    const float TooNear = 0.01f;

    /// <summary>Seconds until the rays arrive.</summary>
    public float moveTime = 0.1f;

    /// <summary>
    /// A ray. It is drawn pointing right, and returns itself to the pool. The first ray is the effect that warned of
    /// the attack; without this template the others look the same.
    /// </summary>
    public Template? shotEffectPrefab;

    public override void Initialize(ModuleExecutor module, AttackExecutionContext context)
    {
        Rays rays = module.Keep<Rays>();
        int most = TargetsOf(context.AttackData);
        Grid? middle = GridRepository.Instance.CellAt(module.startPosition);
        using (var foes = new Crowd(middle, module.OwnerCharacter, SearchRadius, onlyFighting: true))
            for (int i = 0; i < foes.Count && rays.Targets.Count < most; i++)
                if (CombatTargets.IsFoe(foes[i].Object))
                    rays.Targets.Add(PlaceOf(foes[i].Object));
        foreach (Vector3 target in rays.Targets)
            rays.Seen.Add(SendRay(module, target));
    }

    public override void Execute(ModuleExecutor module)
    {
        Rays rays = module.Keep<Rays>();
        module.lifetime += module.Clock.Delta;
        float part =
            module.lifetime + Clock.Slack < moveTime && rays.Targets.Count > 0 ? module.lifetime / moveTime : 1;
        for (int i = 0; i < rays.Seen.Count; i++)
        {
            Vector3 place = Vector3.Lerp(module.startPosition, rays.Targets[i], part);
            if (rays.Seen[i].Now is { } ray)
                ray.Position = new(place.X, place.Y);
        }
        if (part < 1)
            return;
        // From here on the rays return to the pool by themselves.
        rays.Seen.Clear();
        foreach (Vector3 target in rays.Targets)
        {
            if (Vector3.Distance(target, module.startPosition) > TooNear)
                module.direction = Vector3.Normalize(target - module.startPosition);
            module.Position = target;
            module.RequestColliderGeneration(target);
        }
        module.GenerateOnEndEffect();
    }

    public override void CleanUp(ModuleExecutor module)
    {
        foreach (Ref<SceneObject> ray in module.Keep<Rays>().Seen)
            Pool.Return(ray.Now);
    }

    SceneObject? SendRay(ModuleExecutor module, Vector3 target)
    {
        SceneObject? ray = module.spawnedVisualObject;
        module.spawnedVisualObject = null;
        AttackData attack = module.Context.AttackData;
        ray ??= AttackVisualEffectSpawner.Spawn(
            attack,
            module.startPosition,
            shotEffectPrefab ?? attack.visualData.preparingEffectPrefab,
            attack.visualData.scalePrepareEffectWithColliderRange
        );
        if (ray is null)
            return null;
        Vector3 way = target - module.startPosition;
        ray.Position = new(module.startPosition.X, module.startPosition.Y);
        if (way.Length() > TooNear)
            ray.Angle = Angles.Of(way);
        return ray;
    }

    sealed class Rays
    {
        public readonly List<Vector3> Targets = [];
        public readonly List<Ref<SceneObject>> Seen = [];
    }
}
