/// <summary>
/// A step, a blow or a touch that way: <see cref="Taps"/> see what is there. How surely that was meant depends on who
/// leads the hero, and each has a class: the player, tap by tap (<see cref="KeyTap"/>), or what has sent the hero there
/// (<see cref="SentTap"/>).
/// </summary>
abstract record BufferedTap(Direction Dir, Glance Glance) : BufferedIntent(Dir, Glance)
{
    public sealed override PlayerController.ActionType Type => PlayerController.ActionType.Tap;

    public override Grid? LeadsTo(Grid from) => Character.Ahead(from, Dir);

    public override IntentResult TryDo(PlayerController steering) => steering.Taps.TryDo(this);

    /// <summary>Whether it was to strike a foe on that cell that has gone by now.</summary>
    public abstract bool IsBlowTooLate(Grid cell);

    /// <summary>Uses the thing that is there, if that was meant.</summary>
    public abstract void Use(IInteractable thing, Player hero);
}
