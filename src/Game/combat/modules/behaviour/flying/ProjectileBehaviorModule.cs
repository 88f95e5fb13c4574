using Engine;

/// <summary>
/// Flies straight and hits what it touches. Blessings and karma can make it home in on enemies (Homing).
/// </summary>
public sealed partial class ProjectileBehaviorModule : BaseBehaviorModule, IChecked
{
    public bool rotateToDirection = true;

    /// <summary>Flies on after a hit.</summary>
    public bool isPierce;

    /// <summary>Seconds that it waits in the air before it flies. It can't hit anybody there.</summary>
    public float launchDelay;

    /// <summary>Spins instead of pointing to where it flies.</summary>
    public bool autoRotate;

    /// <summary>In degrees per second.</summary>
    public float rotationSpeed;

    public void Check(ContentCheck check) => check.That(launchDelay >= 0, launchDelay);

    public override void Initialize(ModuleExecutor module, AttackExecutionContext context)
    {
        Turn(module);
        module.IsTouching = launchDelay == 0;
    }

    public override void Execute(ModuleExecutor module)
    {
        module.lifetime += module.Clock.Delta;
        if (module.lifetime + Clock.Slack < launchDelay)
            return;
        module.IsTouching = true;
        if (module.projectileHomingEnabled && IsSteering(module))
            Steer(module);
        GoStraight(module, module.speed);
        Turn(module);
        if (autoRotate)
            Spin(module, rotationSpeed);
        if (module.lifetime + Clock.Slack >= module.duration + launchDelay)
            module.GenerateOnEndEffect();
    }

    public override void OnTriggerRequest(ModuleExecutor module, Shape other)
    {
        if (Struck(module, other) is not { } target || IsAside(module, target))
            return;
        module.projectileHomingReleasedOnHit = true;
        HitOnWay(module, other, target, isPierce);
    }

    bool IsAside(ModuleExecutor module, IDamageable target) =>
        module.OwnerCharacter is Enemy
        && StraightWay.Spares(
            target,
            module.Object.Position,
            new(module.direction.X, module.direction.Y),
            left: (module.duration + launchDelay - module.lifetime) * module.speed
        );

    void Turn(ModuleExecutor module)
    {
        if (!autoRotate && rotateToDirection)
            Face(module, module.direction);
    }
}
