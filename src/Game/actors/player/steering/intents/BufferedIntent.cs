using Engine;

/// <summary>What has become of an intent in this step. <see cref="Intents.CarryOut"/> says what follows.</summary>
enum IntentResult
{
    /// <summary>The hero can't do it yet.</summary>
    Waits,

    /// <summary>He sets out to its cell, which counts as his own from now on.</summary>
    Steps,

    /// <summary>He sets out, but slime holds him: he will be back where he was.</summary>
    Sticks,

    /// <summary>He refuses to step into red that the player can't have seen.</summary>
    Refuses,

    /// <summary>
    /// He can't get there, or stops to spare the player a mistake. He has shown it, and ends the way on which he is.
    /// </summary>
    GivesUp,

    /// <summary>He is elsewhere by now, and has to find his way there.</summary>
    Strays,

    /// <summary>It is over without a step: he has done it.</summary>
    Ends,
}

/// <summary>
/// What the player wants the hero to do, from the end of a press until it is done. Each kind has a class, and
/// <see cref="Intents"/> keep it until the hero is free.
/// </summary>
/// <param name="Dir">The way in which he does it.</param>
/// <param name="Glance">What the player had seen when pressing.</param>
abstract record BufferedIntent(Direction Dir, Glance Glance) : IWish
{
    /// <summary>The name by which a lesson allows it.</summary>
    public abstract PlayerController.ActionType Type { get; }

    /// <summary>
    /// Whether the player leads the hero by it from cell to cell. Then it goes on with the steps out of the red that
    /// wait already, and if slime holds him, the player sees that he has to press again.
    /// </summary>
    public virtual bool IsOneOfSeveralSteps => false;

    /// <inheritdoc/>
    /// <remarks>Whatever leads to another cell goes there by <see cref="Taps.SetOut"/>.</remarks>
    public abstract Grid? LeadsTo(Grid from);

    public void TakeBy(Wishes wishes) => wishes.Want(this);

    /// <summary>How he gets there from elsewhere; null for whatever only leads on from where he stood.</summary>
    public virtual Errand? WayThere(PlayerController steering) => null;

    /// <summary>Whether it needs what the hero has charged. Any other intent ends the charge.</summary>
    public virtual bool UsesCharge => false;

    /// <summary>
    /// Whether it comes earlier in a step or blow than the player wants. Asked when he decides on it.
    /// </summary>
    public abstract bool IsTooEarly(Player hero);

    /// <summary>Called in each step for as long as it waits.</summary>
    public abstract IntentResult TryDo(PlayerController steering);
}
