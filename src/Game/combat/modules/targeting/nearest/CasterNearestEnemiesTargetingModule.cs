/// <summary>
/// Requires a range of at least 1, and leaves the search to the inherited FoesAround.
/// </summary>
public sealed class CasterNearestEnemiesTargetingModule : NearestEnemiesTargetingModule
{
    public override void Check(ContentCheck check) => check.That(range >= 1, range);

    public override TargetingResult? FindTargets(TargetingContext context) => FoesAround(context.caster);
}
