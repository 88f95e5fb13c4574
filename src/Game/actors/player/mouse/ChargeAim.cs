using System.Numerics;
using Engine;

/// <summary>
/// The way in which the hero charges by the mouse while it is held: <see cref="Direction.Common"/> for none. It points
/// from his chest.
/// </summary>
static class ChargeAim
{
    /// <summary>How high his chest is, in cells.</summary>
    const float Chest = 0.3f;

    /// <summary>The way for a press that begins with that click: to whom or what it means.</summary>
    /// <param name="seen">Where the mouse is, in the world.</param>
    public static Direction Of(ClickMeaning click, Vector2 seen, RoomView view)
    {
        Player hero = view.Hero;
        if (click.Goal == view.Own)
            return OnHimself(hero);
        // A short press may lead past a foe that is seen there, but one that is held charges at it.
        Enemy? foe = click.Foe ?? (click.Goal.StepsTo(view.Own) == 1 ? null : SeenFoes.At(seen));
        // A step that was decided before comes first, and he charges from there.
        RoomView then = hero.thisController.Intents.Goal is { IsFree: true } next ? view with { Own = next } : view;
        return ToCell(HuntErrand.CellOf(foe, then.Own) ?? click.Goal, seen, then);
    }

    /// <summary>
    /// The way for a press by which he charges already: at the foe, or else to the mouse. None on the hero himself.
    /// </summary>
    /// <param name="foe">The one that is under the mouse; null for none.</param>
    /// <param name="seen">Where the mouse is, in the world.</param>
    public static Direction At(Enemy? foe, Vector2 seen, RoomView view) =>
        HuntErrand.CellOf(foe, view.Own) is { } cell ? ToCell(cell, seen, view)
        : GridRepository.Instance.CellAt(seen) == view.Own ? Direction.Common
        : ToMouse(seen, view.Hero);

    /// <summary>
    /// Where he looks, or the only way that a lesson allows. One that teaches to walk would take any way for a step.
    /// </summary>
    static Direction OnHimself(Player hero)
    {
        PlayerController steering = hero.thisController;
        return !steering.PressEnds.MayHold ? Direction.Common
            : steering.Allowed.Way is { } only and not Direction.Common ? only
            : hero.Direction;
    }

    /// <summary>Of the two ways to a diagonal cell, the mouse chooses.</summary>
    static Direction ToCell(Grid cell, Vector2 seen, RoomView view) =>
        Math.Abs(cell.x - view.Own.x) == Math.Abs(cell.y - view.Own.y)
            ? ToMouse(seen, view.Hero)
            : DirUtil.WayTo(view.Own, cell);

    static Direction ToMouse(Vector2 seen, Player hero) =>
        DirUtil.ConvertInputToDirection(seen - hero.Object.Position - new Vector2(0, Chest));
}
