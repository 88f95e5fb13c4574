using Engine;

/// <summary>Something heavy lands: whoever is under it makes room, and it takes the cell.</summary>
public sealed class KingSlimePushModule : BaseEffectModule
{
    const int MaxSteps = 5;

    public override void Execute(EffectContext context)
    {
        if (context.Caster is not { } caster || GridRepository.Instance?.GetGridAt(context.effectPosition) is not { } middle) return;
        foreach (Character character in GridQuery.GetRowCharacters(middle, 1))
        {
            // Large ones are in the list once for each cell and may have gone already.
            if (character == caster || character.ThisGrid is not { } cell || !IsUnder(cell)) continue;
            if (character.MoveSystem is { } move && GridQuery.GetAvailableGridAround(cell, MaxSteps, grid => !IsUnder(grid)) is { } aside) move.PushMoveTo(aside, caster);
        }
        if (caster is Enemy { IsVanished: true } diver) diver.ComeBack(middle);
        else caster.TeleportToGrid(middle);

        bool IsUnder(Grid grid) => grid.y == middle.y && Math.Abs(grid.x - middle.x) <= 1;
    }
}
