using System.Numerics;

/// <summary>The places to the left and right of the target, even where the map has no cells.</summary>
public sealed class TargetSideTargetingModule : SideTargetingModule
{
    public override TargetingResult? FindTargets(TargetingContext context)
    {
        if (EntityOf(context.target) is not { } target)
            return null;
        Vector3 ahead = DirUtil.DirectionToVector3(FacingOf(target, context)),
            middle = new(target.Object.Position, 0);
        Vector3 left = new Vector3(-ahead.Y, ahead.X, 0) * lateralDistance;
        return new([middle + left, middle - left]);
    }
}
