using Engine;

/// <summary>
/// What the player had seen when he decided to press. Fights are quicker than hands, so a press answers the room as it
/// was a moment ago. All moments are in real time, since he also looks while play pauses.
/// </summary>
/// <remarks>
/// Out of the red comes first, which is the subject of <see cref="StepsOut"/>; <see cref="StepIntoRed"/> says when the
/// hero steps into it. How sure each must be depends on what a mistake would cost, so there are several questions:
/// <list type="bullet">
/// <item>
/// <see cref="Red.Endangers"/>, whatever he saw: where the hero goes by himself, or where only a blow or the beginning
/// of a charge is at stake.
/// </item>
/// <item><see cref="MayFlee"/>: whether a press leads out of the red, and isn't meant for a foe.</item>
/// <item><see cref="MayHaveSeenRed"/>: whether a long press was a slow step, and not a charge.</item>
/// <item><see cref="SawRed"/>: whether he meant a step into the red. He would be hit, so this must be sure.</item>
/// </list>
/// </remarks>
/// <param name="PressedAt">When the press began.</param>
/// <param name="SeenAt">The moment that he saw when he decided on it. Whatever is newer he can't have meant.</param>
readonly record struct Glance(double PressedAt, double SeenAt)
{
    /// <summary>For a press that begins now.</summary>
    public static Glance Now => new(Clock.RealTime, Clock.RealTime - HandSpeed.ReactionSeconds);

    /// <summary>For a hero who was sent somewhere, and looks before each step himself.</summary>
    public Glance OfHero => this with { SeenAt = Clock.RealTime };

    /// <summary>Whether the player knew on which cell the hero stands.</summary>
    public bool SawHero => Game.Own<Sight>().HasSeenHero(SeenAt);

    static Clock Clock => Game.Current.Clock;

    /// <summary>Whether he saw the red that lies on that cell now.</summary>
    public bool SawRed(Grid cell) => Red.LayOn(cell, SeenAt);

    /// <summary>Whether he may have seen red there, which may have gone by now.</summary>
    public bool MayHaveSeenRed(Grid cell) => Red.HasLainOn(cell, SeenAt, PressedAt - HandSpeed.QuickReactionSeconds);

    /// <summary>Whether the press may have been meant to leave the red that lies on that cell now.</summary>
    public bool MayFlee(Grid cell) => Red.LayOn(cell, PressedAt - HandSpeed.QuickReactionSeconds);

    /// <summary>
    /// Whether he may have meant a step there: the cell is free, or a foe has got there too late for him to see it.
    /// Whoever strikes that foe already doesn't want to go there.
    /// </summary>
    public bool MayHaveSeenFree(Grid cell) =>
        cell.IsFree || !Game.Own<HeroBlows>().IsStillStrikingOn(cell) && Game.Own<Sight>().HasComeTo(cell, SeenAt);
}
