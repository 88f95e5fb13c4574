using Engine;

/// <summary>
/// The hero was sent to that cell: by a click, to a person with whom he speaks, or out of the red at the last moment.
/// So whatever is there is meant, and he gets there also if something has taken him elsewhere meanwhile.
/// </summary>
/// <param name="Goal">That cell. It lay beside him then.</param>
sealed record SentTap(Grid Goal, Direction Dir, Glance Glance) : BufferedTap(Dir, Glance)
{
    public override bool IsTooEarly(Player hero) => false;

    /// <summary>Null if he has been pushed away since, and that way leads elsewhere.</summary>
    public override Grid? LeadsTo(Grid from) => base.LeadsTo(from) == Goal ? Goal : null;

    public override IntentResult TryDo(PlayerController steering) =>
        steering.Hero.ThisGrid is { } cell && LeadsTo(cell) is null ? IntentResult.Strays : base.TryDo(steering);

    public override Errand WayThere(PlayerController steering) => new UseErrand(steering, Goal, Glance);

    /// <summary>A click says itself whom it means.</summary>
    public override bool IsBlowTooLate(Grid cell) => false;

    public override void Use(IInteractable thing, Player hero)
    {
        // A popup that opens without having been called may surprise a player who still presses keys to walk.
        Game.Own<RestingHands>().Call();
        thing.Interact(hero);
    }
}
