using System.Numerics;

/// <summary>
/// The way in which a press that is held charges: <see cref="Direction.Common"/> for none. The mouse points from the
/// hero's chest.
/// </summary>
static class ChargeAim
{
    /// <summary>How high his chest is, in cells.</summary>
    const float Chest = 0.3f;

    /// <summary>At the foe, or else to the mouse. None on the hero himself.</summary>
    /// <param name="foe">The cell of the foe who is under the mouse; null for none.</param>
    /// <param name="seen">Where the mouse is, in the world.</param>
    /// <param name="own">The cell on which the hero stands.</param>
    public static Direction At(Grid? foe, Vector2 seen, Player hero, Grid own) =>
        foe is not null ? ToCell(foe, seen, hero, own)
        : GridRepository.Instance.CellAt(seen) == own ? Direction.Common
        : ToMouse(seen, hero);

    /// <summary>Of the two ways to a diagonal cell, the mouse chooses.</summary>
    public static Direction ToCell(Grid cell, Vector2 seen, Player hero, Grid own) =>
        Math.Abs(cell.x - own.x) == Math.Abs(cell.y - own.y) ? ToMouse(seen, hero) : DirUtil.WayTo(own, cell);

    public static Direction ToMouse(Vector2 seen, Player hero) =>
        DirUtil.ConvertInputToDirection(seen - hero.Object.Position - new Vector2(0, Chest));
}
