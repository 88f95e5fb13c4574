using System.Numerics;
using Engine;

/// <summary>Thrown in an arc at its target, which it follows. It hits where it lands.</summary>
public abstract class LobBehaviorModule : BaseBehaviorModule, IChecked
{
    static readonly Vector3 _aimless = new(3, 0, 0);

    /// <summary>The height of the arc, in cells above the straight line.</summary>
    public float arcHeight = 2;
    public float flightDuration = 0.5f;

    /// <summary>How far from the hand it may start, in cells, so that several at once don't cover each other.</summary>
    public float randomOffset = 0.5f;

    public void Check(ContentCheck check) => check.That(flightDuration > 0, flightDuration);

    public override void Initialize(ModuleExecutor module, AttackExecutionContext context)
    {
        module.duration = flightDuration;
        IChance chance = Game.Of<IChance>();
        (float sin, float cos) = MathF.SinCos(chance.Part() * MathF.Tau);
        // The square root spreads the points evenly over the circle.
        module.chainStartPos = module.Position + new Vector3(cos, sin, 0) * (MathF.Sqrt(chance.Part()) * randomOffset);
        module.targetPosition = context.TargetTransform is { } target
            ? PlaceOf(target)
            : context.TargetPosition ?? module.chainStartPos + _aimless;
        module.MoveTo(module.chainStartPos);
    }

    public override void Execute(ModuleExecutor module)
    {
        module.lifetime += module.Clock.Delta;
        if (module.Context.TargetTransform is { } target)
            module.targetPosition = PlaceOf(target);
        float part = module.lifetime + Clock.Slack < module.duration ? module.lifetime / module.duration : 1;
        module.MoveTo(ArcAt(module, part));
        // The shadow stays on the ground.
        module.shadow.Position = PlaceOnGround(module, part);
        Turn(module, part);
        if (part < 1)
            return;
        module.RequestColliderGeneration(module.targetPosition);
        module.GenerateOnEndEffect();
    }

    /// <param name="part">The part of the way that is done, from 0 to 1.</param>
    protected virtual void Turn(ModuleExecutor module, float part) { }

    protected Vector3 ArcAt(ModuleExecutor module, float part) =>
        Vector3.Lerp(module.chainStartPos, module.targetPosition, part)
        + new Vector3(0, 4 * arcHeight * part * (1 - part), 0);

    static Vector2 PlaceOnGround(ModuleExecutor module, float part)
    {
        Vector3 place = Vector3.Lerp(module.chainStartPos, module.targetPosition, part);
        return new(place.X, place.Y);
    }
}
