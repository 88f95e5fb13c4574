using Engine;

/// <summary>A key, a button or a swipe that is held.</summary>
/// <param name="Since">The game time at which it began.</param>
/// <param name="PressedAt">The real time at which it began.</param>
/// <param name="SeenAt">The real time of what the player saw when he decided on it.</param>
/// <param name="IsResumed">
/// It was held all the time and counts again, since the one that had replaced it has ended. It can go on to charge, but
/// it is no new tap: the hero would step twice when two fingers leave together.
/// </param>
/// <param name="IsDuringCharge">It began while another key was charging the skill.</param>
/// <param name="On">The cell on which the mouse is held; null for a key or a foe.</param>
readonly record struct Press(
    Direction Way,
    double Since,
    double PressedAt,
    double SeenAt,
    bool IsResumed = false,
    bool IsDuringCharge = false,
    Grid? On = null
)
{
    /// <summary>A press that lasts for so many seconds is no tap any more.</summary>
    const float HOLD_THRESHOLD = 0.2f;

    public bool IsLong => Lasts(HOLD_THRESHOLD);

    public static Press Begin(Direction way)
    {
        Clock clock = Game.Current.Clock;
        return new(way, clock.Time, clock.RealTime, Game.Own<HeroBlows>().SeenAt);
    }

    public bool Lasts(float seconds) => Game.Current.Clock.IsOver(Since + seconds);
}
