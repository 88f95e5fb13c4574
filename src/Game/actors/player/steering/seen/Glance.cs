using Engine;

/// <summary>
/// What the player had seen when deciding to press. Fights are quicker than hands, so a press answers the room as it
/// was a moment ago. All moments are in real time, since players also look while play pauses.
/// </summary>
/// <remarks>
/// How sure it must be that the player had seen the red on a cell depends on what a mistake would cost:
/// <code>
/// Asked               The red came              For
/// SawRed              an ordinary hand before   a step into it: the hero will be hit, so it must be meant
/// MayHaveSeenRed      a quick hand before       a press that leads out of it, and might be meant for a foe
/// WasRed              before the press          a step from red into red
/// Red.Endangers       at any time               the hero who goes by himself, and where only a blow is at stake
/// </code>
/// Who gets the hero out of the red, <see cref="StepsOut"/> list; <see cref="StepIntoRed"/> says when he steps into it.
/// </remarks>
/// <param name="PressedAt">When the press began.</param>
/// <param name="SeenAt">
/// The moment that the player saw when deciding on it. Whatever is newer can't have been meant.
/// </param>
readonly record struct Glance(double PressedAt, double SeenAt)
{
    /// <summary>For a press that begins now.</summary>
    public static Glance Now => new(Clock.RealTime, Clock.RealTime - HandSpeed.ReactionSeconds);

    /// <summary>For a hero who was sent somewhere, and looks before each step himself.</summary>
    public Glance OfHero => this with { SeenAt = Clock.RealTime };

    /// <summary>Whether the player knew on which cell the hero stands.</summary>
    public bool SawHero => Game.Own<Sight>().HasSeenHero(SeenAt);

    static Clock Clock => Game.Current.Clock;

    /// <summary>The last moment that the quickest hand can have seen.</summary>
    double LastSeenAt => PressedAt - HandSpeed.QuickReactionSeconds;

    /// <summary>Whether the player had seen the red that lies on that cell now.</summary>
    public bool SawRed(Grid cell) => Red.LayOn(cell, SeenAt);

    /// <summary>Whether a quick player can have seen the red that lies on that cell now.</summary>
    /// <param name="orGone">Also if it has gone since.</param>
    public bool MayHaveSeenRed(Grid cell, bool orGone = false) =>
        orGone ? Red.HasLainOn(cell, SeenAt, LastSeenAt) : Red.LayOn(cell, LastSeenAt);

    /// <summary>Whether the red that lies on that cell now was there when the player pressed.</summary>
    public bool WasRed(Grid cell) => Red.LayOn(cell, PressedAt);

    /// <summary>
    /// Whether the player may have meant a step there: the cell is free, or a foe has got there too late to be seen.
    /// Whoever strikes that foe already doesn't want to go there.
    /// </summary>
    public bool MayHaveSeenFree(Grid cell) =>
        cell.IsFree || !Game.Own<HeroBlows>().IsStillStrikingOn(cell) && Game.Own<Sight>().HasComeTo(cell, SeenAt);
}
