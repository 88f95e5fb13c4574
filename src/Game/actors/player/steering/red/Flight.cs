using Engine;

/// <summary>
/// Whether the hero counts as gone from the red. He does if the player has pressed in time, though the key, a blow or a
/// step still holds him up: the player has seen the danger and could do no more.
/// </summary>
sealed class Flight(PlayerController steering)
{
    /// <summary>
    /// For so long after the press a step counts that the hero hasn't taken yet. Else a key that is held down would
    /// save whoever only waits for the blow.
    /// </summary>
    const float WaitingSeconds = 0.8f;

    /// <summary>
    /// The cells to which the player has sent the hero last, and what he had seen; null once the hero has got to a safe
    /// one. They stay though a foe got there first, and the step became a blow. They also count for red that comes only
    /// afterwards: he was on his way already.
    /// </summary>
    (Grid[] Cells, Glance Glance)? _sentTo;

    /// <summary>
    /// The safe cell on which the hero counts as standing already, since the player has just sent him there out of the
    /// red; null for none, or if something holds him where he is.
    /// </summary>
    public Grid? CountsAsOn => Hero is { IsEndangered: true, IsHeldFast: false } ? PressedRefuge ?? RecentRefuge : null;

    /// <summary>
    /// The cell to which he has to step now, since the blow comes down before the press is over; null for none. Whoever
    /// has pressed in time is spared, and must step, or a press that is held on would parry the blow.
    /// </summary>
    public Grid? DueRefuge => Hero.ThisGrid is { } cell && Red.IsHitting(cell) ? PressedRefuge : null;

    Player Hero => steering.Hero;

    Clock Clock => steering.Clock;

    /// <summary>
    /// The safe cell to which a press leads that isn't over yet; null for none, or if something holds him. Whoever
    /// holds it for longer wants to charge, stays where he is, and is hit.
    /// </summary>
    Grid? PressedRefuge =>
        Hero is { ThisGrid: { } cell, IsHeldFast: false }
        && steering.HeldPresses.Now is { } press
        && IsRecent(press.Glance.PressedAt)
        && steering.PressEnds.GoalOf(press) is { } goal
            ? Refuge.Towards(goal, cell, press.Glance)
            : null;

    /// <summary>The safe cell to which the player has sent the hero a moment ago; null for none.</summary>
    Grid? RecentRefuge =>
        _sentTo is var (cells, glance) && IsRecent(glance.PressedAt) ? Refuge.FirstSafe(cells, glance) : null;

    /// <summary>
    /// Call it when the player has sent the hero to one of these cells. Whether they are safe is asked only when the
    /// blow lands, since red that lies there now may have gone by then.
    /// </summary>
    /// <param name="cells">Those that he saw to be free. None for a blow, which takes no flight back.</param>
    public void Note(Grid[] cells, Glance glance)
    {
        if (cells.Length > 0)
            _sentTo = (cells, glance);
    }

    /// <summary>Call it in each step, once the hero has moved. Foes wait for a moment after a flight.</summary>
    public void GoOn()
    {
        // Ice or his own dash may carry him on into other red, and a blow there must hit him.
        if (_sentTo is var (cells, _) && !Hero.IsEndangered && cells.Contains(Hero.ThisGrid))
            _sentTo = null;
        if (Hero is { IsLeavingGrid: true, PrevGrid: { } left } && Red.Endangers(left))
            Game.Own<LastFlight>().Note(Clock);
    }

    bool IsRecent(double pressedAt) => !Clock.IsRealOver(pressedAt + WaitingSeconds);
}
