/// <summary>The hero himself: a click stops him, and a press that is held charges the way in which he looks.</summary>
sealed record ClickedHero(Grid Goal, Direction Aim = Direction.Common) : ClickMeaning(Goal, Aim)
{
    public override bool IsBlow => false;

    public override bool MeansSameOnTheWay => true;

    /// <summary>
    /// He charges where he looks, or the only way that a lesson allows. One that teaches to walk would take any way for
    /// a step.
    /// </summary>
    public static ClickedHero At(RoomClick click)
    {
        PlayerController steering = click.Hero.thisController;
        Direction way = steering.Allowed.Way is { } only and not Direction.Common ? only : click.Hero.Direction;
        return new(click.Own, steering.PressEnds.MayHold ? way : Direction.Common);
    }

    public override Errand? ErrandOf(PlayerController steering, Glance glance) => null;
}
