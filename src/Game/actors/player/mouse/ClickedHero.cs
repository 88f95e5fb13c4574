/// <summary>The hero himself: a click stops him, and a press that is held charges the way in which he looks.</summary>
sealed record ClickedHero(Grid Goal) : ClickMeaning(Goal, Aim: default)
{
    public override bool IsBlow => false;

    public override void Follow(PlayerController steering, Glance glance) => steering.TakeBack();

    /// <summary>A lesson that teaches to walk would take any way for a step.</summary>
    public override Direction ChargeWay(PlayerController steering) =>
        steering.PressEnds.MayHold ? steering.Ahead : Direction.Common;
}
