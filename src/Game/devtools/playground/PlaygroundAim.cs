/// <summary>Lands on cells around whoever strikes, given for somebody who looks up.</summary>
public sealed class PlaygroundAim : BaseTargetingModule
{
    public required Vector2Int[] cells;

    public override TargetingResult? FindTargets(TargetingContext context)
    {
        if (context.caster?.Get<Character>() is not { ThisGrid: { } from } caster) return null;
        return new([.. cells.Select(cell => GridQuery.GetGridFromLocalOffset(from, caster.Direction, cell)).OfType<Grid>().Select(cell => cell.vector3Pos)]);
    }
}
