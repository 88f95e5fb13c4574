/// <summary>
/// Flies after its target, and straight ahead when that is gone. It only does damage through the attack's end effects.
/// </summary>
public sealed class ChaseBehaviorModule : BaseBehaviorModule
{
    /// <summary>In cells per second.</summary>
    public float speed;
    public bool rotateToTirection = true;

    public override void Execute(ModuleExecutor module)
    {
        if (module.Context.TargetTransform is { } target)
        {
            module.direction = Unit(PlaceOf(target) - module.Position);
            if (rotateToTirection)
                Face(module, module.direction);
        }
        GoStraight(module, speed);
        Age(module);
    }
}
