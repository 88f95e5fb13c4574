/// <summary>
/// Finds the cell onto which a click leads the hero out of the red, whatever picture covers that cell. It may be the
/// face of a foe whom the player means. A flight that wasn't meant costs a blow, but a blow that wasn't meant costs
/// health.
/// </summary>
static class ClickedRefuge
{
    /// <summary>
    /// For a press that begins there. Two steps away it is a blow if the player goes on striking, or can't have seen
    /// the red yet. Null if it is no flight.
    /// </summary>
    /// <param name="again">What it means if it goes on with the last click; null if it doesn't.</param>
    public static ClickMeaning? Find(RoomClick click, ClickMeaning? again)
    {
        if (!click.Hero.IsEndangered || CellOf(click) is not { } refuge)
            return null;
        bool isAtFace = !click.IsBeside(refuge) && (again is { IsBlow: true } || !click.Glance.MayHaveSeenRed(click.Own));
        return isAtFace ? null : new ClickedCell(refuge);
    }

    /// <summary>
    /// Whether a press that ends there leads him out, however long he has charged by it: whoever has to get away
    /// doesn't wait for his skill. But if the mouse has only drifted there, a charge that would hit somebody now counts
    /// for more, and two steps away it is at that foe.
    /// </summary>
    /// <param name="isChosen">Whether the mouse was moved to that cell since the press began.</param>
    public static bool IsAtEnd(RoomClick click, bool isChosen)
    {
        PlayerController steering = click.Hero.thisController;
        if (!steering.PressEnds.MayLeaveRed(click.Glance) || CellOf(click) is not { } refuge)
            return false;
        bool wouldHit = steering.Skill.IsOfUse && click.Hero.ReachesFoe;
        return isChosen || !wouldHit && click.IsBeside(refuge);
    }

    /// <summary>The clicked cell if it saves the hero; else null.</summary>
    static Grid? CellOf(RoomClick click) =>
        click.Cell is { } cell && Refuge.Towards(cell, click.Own, click.Glance) == cell ? cell : null;
}
