/// <summary>
/// Starts the fan at a living target, or else at the caster if fallbackToCaster is set; otherwise
/// gives null.
/// </summary>
public sealed class TargetShotgunSpreadTargetingModule : ShotgunSpreadTargetingModule
{
    public override TargetingResult? FindTargets(TargetingContext context) =>
        FanFrom(
            context.target is { IsAlive: true } target ? target
                : fallbackToCaster ? context.caster
                : null,
            context
        );
}
