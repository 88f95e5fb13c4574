/// <summary>
/// Finds the cell onto which a click leads the hero out of the red, whatever picture covers that cell. A flight that
/// wasn't meant costs a blow, but a blow that wasn't meant costs health.
/// </summary>
static class ClickedRefuge
{
    /// <summary>Null if the click is no flight.</summary>
    public static ClickMeaning? Find(RoomClick click) =>
        click.Hero.IsEndangered && !IsAtFace(click) && CellOf(click) is { } refuge ? new ClickedCell(refuge) : null;

    /// <summary>The clicked cell if it saves the hero; else null.</summary>
    public static Grid? CellOf(RoomClick click) =>
        click.Cell is { } cell && Refuge.Towards(cell, click.Own, click.Glance) == cell ? cell : null;

    /// <summary>
    /// Whether the click is further away than beside the hero, where the face of a foe beside him may be, and means
    /// that foe: the player goes on striking him, or can't have seen the red yet.
    /// </summary>
    static bool IsAtFace(RoomClick click) =>
        click.Cell?.StepsTo(click.Own) > 1 && (click.StruckFoe is not null || !click.Glance.MayFlee(click.Own));
}
