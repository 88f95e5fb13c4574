using Engine;

/// <summary>A key, a button or a swipe that is held.</summary>
/// <param name="Glance">What the player had seen when he decided on it.</param>
readonly record struct Press(Direction Way, Glance Glance)
{
    /// <summary>
    /// Not every hand is quick. Where nobody would charge, a key that was held for fewer seconds is still a tap. So is
    /// a click anywhere, since it shows where it leads.
    /// </summary>
    public const float SlowTapSeconds = 0.42f;

    /// <summary>A press that lasts for so many seconds is no tap any more.</summary>
    const float HOLD_THRESHOLD = 0.2f;

    /// <summary>In game time, as the charge of a skill is.</summary>
    readonly double _since = Game.Current.Clock.Time;

    /// <summary>By the pad, a swipe or the mouse, and not by a key: neither ends a press of the other.</summary>
    public bool IsVirtual { get; init; }

    /// <summary>The cell on which the mouse is held; null for a key or a foe.</summary>
    public Grid? On { get; init; }

    /// <summary>
    /// It was held all the time and counts again, since the one that had replaced it has ended. It can go on to charge,
    /// but it is no new tap: the hero would step twice when two fingers leave together.
    /// </summary>
    public bool IsResumed { get; init; }

    public bool IsLong => Lasts(HOLD_THRESHOLD);

    public bool Lasts(float seconds) => Game.Current.Clock.IsOver(_since + seconds);
}
