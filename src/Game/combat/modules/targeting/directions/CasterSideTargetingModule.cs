using System.Numerics;

/// <summary>The two cells beside the caster, as far as there are any.</summary>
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
