/// <summary>The caster lands on a cell, and everybody under it is pushed aside.</summary>
public sealed class KingSlimePushModule : BaseEffectModule
{
    const int MaxSteps = 5;

    public override void Execute(EffectContext context)
    {
        if (
            context.Caster is not { } caster
            || GridRepository.Instance.GetGridAt(context.effectPosition) is not { } middle
        )
            return;
        // Half the caster's size, rounded down: a width of 3 gives 1. A width of 1 would give 0
        // and is raised to 1, while the height may stay 0.
        int aside = Math.Max(1, caster.Data.gridSize.x / 2),
            ahead = caster.Data.gridSize.y / 2;
        // The square spans the longer half, and IsUnder then cuts it down to the caster's
        // rectangle.
        foreach (Grid under in new CellSquare(middle, Math.Max(aside, ahead)))
        {
            if (
                !IsUnder(under)
                || under.GridEntity is not Character { ThisGrid: { } cell } character
                || character == caster
            )
                continue;
            // The new cell must lie outside the rectangle. Whoever has none within reach stays.
            // All this happens before the caster lands.
            if (GridQuery.GetAvailableGridAround(cell, MaxSteps, grid => !IsUnder(grid)) is { } free)
                character.MoveSystem.MakeRoomFor(caster, under, free);
        }
        if (caster is Enemy { IsVanished: true } diver)
            diver.ComeBack(middle);
        else
            caster.TeleportToGrid(middle);

        bool IsUnder(Grid grid) => Math.Abs(grid.x - middle.x) <= aside && Math.Abs(grid.y - middle.y) <= ahead;
    }
}
