/// <summary>
/// Starts the fan at the caster, and gives null unless he is alive.
/// </summary>
public sealed class CasterShotgunSpreadTargetingModule : ShotgunSpreadTargetingModule
{
    public override TargetingResult? FindTargets(TargetingContext context) => FanFrom(context.caster, context);
}
