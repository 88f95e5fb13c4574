/// <summary>
/// Finds the cell onto which a click leads the hero out of the red, whatever picture covers that cell. It may be the
/// face of a foe, and that may be meant. But a flight that wasn't meant only costs a blow, and a blow that wasn't meant
/// costs health.
/// </summary>
static class ClickedRefuge
{
    /// <summary>
    /// So much of a cell a face hides that reaches up from below. Above that, a player sees the floor.
    /// </summary>
    const float HiddenPart = 0.25f;

    /// <summary>
    /// For a press that begins there. Two steps away it is a blow if the player goes on striking, can't have seen the
    /// red yet, or points at the face of a foe beside the hero, or where one has just been. Null if it is no flight.
    /// </summary>
    /// <param name="again">What it means if it goes on with the last click; null if it doesn't.</param>
    public static ClickMeaning? Find(RoomClick click, ClickMeaning? again)
    {
        if (CellOf(click) is not { } refuge || !StepIntoRed.IsFlight(click.Own, refuge))
            return null;
        bool isAtFace =
            !click.IsBeside(refuge)
            && (
                again is { IsBlow: true }
                || !click.Glance.MayHaveSeenRed(click.Own)
                || MissedFoe.At(click) is not null
                || IsAtNeighbour(click, refuge) && Refuge.IsBeside(click.Own)
            );
        return isAtFace ? null : new ClickedCell(refuge);
    }

    /// <summary>
    /// Whether a press that ends there leads the hero out, however long he has charged by it: nobody waits for a skill
    /// who has to get away. But if the mouse rests or has only drifted there, a skill counts for more that would hit a
    /// foe now, or if the step saves nobody, and two steps away the mouse is on that foe.
    /// </summary>
    /// <param name="isChosen">Whether the mouse was moved to that cell since the press began.</param>
    public static bool IsAtEnd(RoomClick click, bool isChosen)
    {
        PlayerController steering = click.Hero.thisController;
        if (!steering.PressEnds.MayLeaveRed(click.Glance) || CellOf(click) is not { } refuge)
            return false;
        // Once the red has gone, its blow has come down, and no step saves him from that.
        bool isSaved = Red.LiesOn(click.Own) && StepIntoRed.IsFlight(click.Own, refuge),
            isSkillWorthMore = steering.Skill.IsOfUse && (click.Hero.ReachesFoe || !isSaved);
        return isChosen || !isSkillWorthMore && click.IsBeside(refuge);
    }

    /// <summary>
    /// Whether it is on the face of a foe beside the hero, which reaches up into that cell. Nobody flees behind a foe
    /// who can also step aside, unless there was time to look for such a way.
    /// </summary>
    static bool IsAtNeighbour(RoomClick click, Grid refuge) =>
        GridRepository.Instance.GetUnderGrid(refuge)?.GridEntity is Enemy foe
        && foe.Renderer.Bounds.Contains(click.Seen)
        && HuntErrand.SideOf(foe, click.Own) is not null
        && (!click.Glance.SawRed(click.Own) || click.Seen.Y < refuge.y - 0.5f + HiddenPart);

    /// <summary>The clicked cell if it saves the hero; else null.</summary>
    static Grid? CellOf(RoomClick click) =>
        click.Cell is { } cell && Refuge.Towards(cell, click.Own, click.Glance) == cell ? cell : null;
}
