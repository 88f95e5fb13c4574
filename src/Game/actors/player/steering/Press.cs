using Engine;

/// <summary>
/// A key, a finger or the button of the mouse that is held. Whoever begins it keeps this object and ends it with that,
/// so nobody ends the press of another.
/// </summary>
/// <param name="click">What the mouse points at; null for a key or a finger.</param>
sealed class Press(Direction way, ClickMeaning? click = null)
{
    /// <summary>
    /// A press that lasts for so many seconds begins to charge. How long eye and hand need before a press is another
    /// matter: see <see cref="Glance"/>.
    /// </summary>
    public const float HOLD_THRESHOLD = 0.2f;

    /// <summary>Not every hand is quick: where nobody means to charge, a tap may last for so long.</summary>
    public const float SlowTapSeconds = HOLD_THRESHOLD + 0.22f;

    /// <summary>
    /// Two presses that begin at nearly the same time are a slip of the finger: only the later one counts.
    /// </summary>
    const float SlipSeconds = 0.05f;

    /// <summary>In real time, since hands are as quick when play is slow. Only the charge grows in game time.</summary>
    double _since = Game.Current.Clock.RealTime;

    /// <summary>The way in which it began. Whoever was told of that hears of its end by the same name.</summary>
    public Direction BegunWay { get; } = way;

    /// <summary>
    /// The way in which the hero looks and charges while it is held. That says nothing of where a click sends him: see
    /// <see cref="PressEnds.GoalOf"/>.
    /// </summary>
    public Direction HeldWay { get; private set; } = way;

    /// <summary>What the player had seen when he decided on it.</summary>
    public Glance Glance { get; } = Glance.Now;

    public ClickMeaning? Click => click;

    /// <summary>
    /// It has had its effect, or was a slip of the finger: its end is no tap any more. It may still go on to charge.
    /// </summary>
    public bool IsSpent { get; private set; }

    /// <summary>Whether a newer press has counted since.</summary>
    public bool HasGivenWay { get; private set; }

    public bool IsLongEnoughToCharge => HasLasted(HOLD_THRESHOLD);

    /// <summary>
    /// Call it when it counts as held only from now on. What the player had seen stays: a finger that goes on moving
    /// would save the hero from each blow.
    /// </summary>
    public void BeginAnew() => _since = Game.Current.Clock.RealTime;

    /// <summary>Call it when a newer press counts in its place.</summary>
    public void GiveWay()
    {
        HasGivenWay = true;
        if (!Game.Current.Clock.IsRealOver(Glance.PressedAt + SlipSeconds))
            Spend();
    }

    /// <summary>Call it when it counts again, since the newer one is over.</summary>
    public void Resume()
    {
        // Whoever steps by a key during a click means both.
        if (Click is not null && !HasLasted(SlowTapSeconds))
            return;
        // It can go on to charge, but the hero would step twice if two fingers that leave together were two taps.
        _since = Game.Current.Clock.RealTime;
        Spend();
    }

    public void Spend() => IsSpent = true;

    public void TurnTo(Direction way) => HeldWay = way;

    public bool HasLasted(float seconds) => Game.Current.Clock.IsRealOver(_since + seconds);
}
