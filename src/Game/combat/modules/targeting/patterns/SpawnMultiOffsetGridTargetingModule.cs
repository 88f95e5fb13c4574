/// <summary>A shape around the cell on which an enemy appeared, wherever it is now.</summary>
public sealed class SpawnMultiOffsetGridTargetingModule : OffsetsTargetingModule
{
    public override TargetingResult? FindTargets(TargetingContext context) =>
        EntityOf(context.caster) is Enemy enemy ? Around(enemy.SpawnGrid, enemy.Direction) : null;
}
