using Engine;

/// <summary>Why the end of a press is no tap any more.</summary>
enum SpentBy
{
    /// <summary>
    /// A newer one began at nearly the same time. That is a slip of the finger, and only the newer one counts.
    /// </summary>
    Slip,

    /// <summary>A newer one ended before it. Two fingers that leave together mean one step.</summary>
    NewerOne,

    /// <summary>The hero didn't listen when it began, or a lesson forbids it.</summary>
    Refusal,

    /// <summary>A popup, a lock, another room or a lesson came while it was down.</summary>
    Interruption,

    /// <summary>It has led the hero out of the red while it was down.</summary>
    Flight,

    /// <summary>Something has thrown the hero elsewhere while it was down.</summary>
    Throw,
}

/// <summary>
/// A key, a finger or the button of the mouse that is held. Whoever begins it keeps this object and ends it with that,
/// so nobody ends the press of another. It remembers what has happened to it, and <see cref="PressEnds"/> say what
/// comes of that.
/// </summary>
class Press(Direction way)
{
    // In real time, since hands are as quick when play is slow. Only the charge grows in game time.
    double _since = Clock.RealTime,
        _countsSince = Clock.RealTime;

    /// <summary>The way in which it began. Whoever was told of that hears of its end by the same name.</summary>
    public Direction BegunWay { get; } = way;

    /// <summary>The way in which the hero looks and charges while it is held. A click may send him elsewhere.</summary>
    public Direction HeldWay { get; private set; } = way;

    /// <summary>What the player had seen when deciding on it.</summary>
    public Glance Glance { get; } = Glance.Now;

    /// <summary>Whether it is the button of the mouse, which shows where it leads.</summary>
    public virtual bool IsClick => false;

    /// <summary>
    /// Why its end is no tap, however short it is; null if it can be one. The hero may still charge by it.
    /// </summary>
    public SpentBy? Spent { get; private set; }

    static Clock Clock => Game.Current.Clock;

    /// <summary>
    /// What it means if it ends as a tap; null if the hero only stops. Also asked while it is down, since a press out
    /// of the red counts from its beginning (<see cref="Flight"/>).
    /// </summary>
    public virtual IWish? WishOf(PlayerController steering) => new KeyTap(HeldWay, Glance);

    /// <summary>
    /// Call it while a finger still moves: it counts as held only once it rests. What the player had seen stays, or a
    /// finger that goes on moving would save the hero from each blow.
    /// </summary>
    public void Move() => _since = _countsSince = Clock.RealTime;

    /// <summary>
    /// Call it when a newer press counts in its place. Quick hands press the next key before they let go of the last
    /// one, and mean two steps. So this one can still end as a tap.
    /// </summary>
    public void GiveWay()
    {
        if (!Clock.IsRealOver(Glance.PressedAt + HandSpeed.SlipSeconds))
            Spend(SpentBy.Slip);
    }

    /// <summary>Call it when it counts again, since the newer one is over.</summary>
    public void Resume()
    {
        _countsSince = Clock.RealTime;
        Spend(SpentBy.NewerOne);
    }

    public void Spend(SpentBy why) => Spent ??= why;

    public void TurnTo(Direction way) => HeldWay = way;

    public bool HasLasted(float seconds) => Clock.IsRealOver(_since + seconds);

    /// <summary>Whether it has lasted for so long since it counts, again or from the start.</summary>
    public bool HasCounted(float seconds) => Clock.IsRealOver(_countsSince + seconds);
}
