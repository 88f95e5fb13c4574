/// <summary>A step, a blow or a touch that way: <see cref="Taps"/> see what is there.</summary>
/// <param name="IsChosen">He has pointed at what the hero is to touch. It isn't just in the way.</param>
sealed record BufferedTap(Direction Dir, Glance Glance, bool IsChosen = false) : BufferedIntent(Glance)
{
    public override PlayerController.ActionType Type => PlayerController.ActionType.Tap;

    public override bool MayCutBlow => true;

    public override bool GivesWayToFlight => true;

    public override Grid? GoalFrom(Grid cell) => Character.Ahead(cell, Dir);

    /// <summary>A click names the place that the player wants, so it is kept however early it comes.</summary>
    public override bool IsTooEarly(Player hero) => !IsChosen && !InputBufferSettings.Keeps(hero);

    public override bool TryDo(PlayerController steering) => steering.Taps.TryDo(this);
}
