using System.Numerics;
using Engine;

/// <summary>
/// Flies straight at its target, or at the nearest enemy at any distance, and through everybody on the way.
/// </summary>
public sealed class HoarfrostBehaviorModule : BaseBehaviorModule
{
    const float Anywhere = 100,
        TooNear = 0.01f;
    const int InFront = 2;

    public bool rotateToDirection = true;

    /// <summary>Flies on after a hit.</summary>
    public bool isPierce = true;

    public override void Initialize(ModuleExecutor module, AttackExecutionContext context)
    {
        Vector3 way = (context.TargetTransform ?? FindNearestEnemy(module, Anywhere)) is { } aim
            ? PlaceOf(aim) - module.Position
            : default;
        if (way.Length() > TooNear)
            module.direction = Vector3.Normalize(way);
        module.visual.Need<Sprite>().order += InFront;
    }

    public override void Execute(ModuleExecutor module)
    {
        GoStraight(module, module.speed);
        if (rotateToDirection)
            Face(module, module.direction);
        Age(module);
    }

    public override void OnTriggerRequest(ModuleExecutor module, Shape other)
    {
        if (Struck(module, other) is { Faction: Faction.Enemy } target)
            HitOnWay(module, other, target, isPierce);
    }
}
