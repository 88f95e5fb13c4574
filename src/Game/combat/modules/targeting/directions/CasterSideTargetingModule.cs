using System.Numerics;

/// <summary>The cells to the left and right of the caster, where the map has them.</summary>
public sealed class CasterSideTargetingModule : SideTargetingModule
{
    public override TargetingResult? FindTargets(TargetingContext context)
    {
        if (EntityOf(context.caster) is not { } caster)
            return null;
        GridRepository cells = GridRepository.Instance;
        Direction facing = FacingOf(caster, context);
        List<Vector3> places = [];
        Add(places, cells.GetGridFrom(caster.ThisGrid, facing, LocalDirection.Left, lateralDistance));
        Add(places, cells.GetGridFrom(caster.ThisGrid, facing, LocalDirection.Right, lateralDistance));
        return ResultOf(places);
    }
}
