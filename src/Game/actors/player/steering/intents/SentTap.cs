using Engine;

/// <summary>
/// The hero was sent to that cell: by a click, to a person with whom he speaks, or out of the red at the last moment.
/// So whatever is there is meant, and he is to get there.
/// </summary>
sealed record SentTap(Direction Dir, Glance Glance) : BufferedTap(Dir, Glance)
{
    /// <summary>Whatever has sent him knows the whole way, and <see cref="Flight"/> was told of it then.</summary>
    public override bool LeadsStepByStep => false;

    public override bool GoesOnInSlime => true;

    public override bool IsTooEarly(Player hero) => false;

    /// <summary>A click says itself whom it means.</summary>
    public override bool IsBlowTooLate(Grid cell) => false;

    public override void Use(IInteractable thing, Player hero)
    {
        // What opens without having been called may surprise a player who still presses keys to walk.
        Game.Own<RestingHands>().Call();
        thing.Interact(hero);
    }
}
