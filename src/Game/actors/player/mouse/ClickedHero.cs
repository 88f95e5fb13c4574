/// <summary>The hero himself: a click stops him, and a press that is held charges the way in which he looks.</summary>
sealed record ClickedHero(Grid Goal) : ClickMeaning(Goal, Aim: default)
{
    public override bool IsBlow => false;

    public override bool MeansSameOnTheWay => true;

    public override Errand? ErrandOf(PlayerController steering, Glance glance) => null;

    /// <summary>
    /// Where he looks, or the only way that a lesson allows. One that teaches to walk would take any way for a step.
    /// </summary>
    public override Direction ChargeWay(PlayerController steering) =>
        !steering.PressEnds.MayHold ? Direction.Common
        : steering.Allowed.Way is { } only and not Direction.Common ? only
        : steering.Hero.Direction;
}
