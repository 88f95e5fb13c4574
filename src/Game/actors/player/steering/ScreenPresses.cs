using Engine;

/// <summary>
/// Brings each press of the screen to the hero who plays: by the pad, by a swipe, or by the mouse on the floor. One
/// counts at a time.
/// </summary>
public sealed class ScreenPresses
{
    /// <summary>Whom the newest press steers.</summary>
    Ref<PlayerController> _steered;

    /// <summary>Told of each way in which the player steers on the screen, also by a click.</summary>
    public event Action<Direction>? Begun,
        Ended;

    /// <summary>The one that is down; null for none. A newer key may count in its place.</summary>
    internal Press? Now { get; private set; }

    /// <summary>
    /// Whether a new press counts. A second finger on the screen is mostly a slip, also a thumb on the pad. So is one
    /// tap more at the line of a lesson that has just ended.
    /// </summary>
    internal static bool MayBegin =>
        Game.Of<Input>().PointersDown <= 1 && !TutorialManager.Instance.Taps.HasJustEndedLine;

    /// <summary>Whether another hero plays than when the newest press began.</summary>
    internal bool HasHeroChanged => _steered.Now != PlayingNow;

    static PlayerController? PlayingNow => GameManager.Instance.ActivePlayer?.thisController;

    /// <summary>Steers that way, if it counts.</summary>
    internal void Begin(Press press)
    {
        if (!MayBegin)
            return;
        AbortNow();
        _steered = PlayingNow;
        Now = press;
        _steered.Now?.HeldPresses.Begin(press);
        Begun?.Invoke(press.BegunWay);
    }

    /// <inheritdoc cref="Press.Move"/>
    internal void Move(Press press)
    {
        // A hero who charges by it already goes on.
        if (press == Now && _steered.Now is { isCharging: false })
            press.Move();
    }

    /// <summary>Turns what is held without letting it go. That is no new press, so nobody is told of one.</summary>
    internal void Turn(Press press, Direction to)
    {
        if (press == Now)
            _steered.Now?.HeldPresses.Turn(press, to);
    }

    /// <summary>A press that never counted, or that another has replaced, ends without effect.</summary>
    internal void End(Press press)
    {
        if (!TryLift(press))
            return;
        _steered.Now?.HeldPresses.End(press);
        Ended?.Invoke(press.BegunWay);
    }

    /// <summary>As if it had never been pressed.</summary>
    internal void Abort(Press press)
    {
        if (!TryLift(press))
            return;
        _steered.Now?.HeldPresses.Abort(press);
        Ended?.Invoke(press.BegunWay);
    }

    /// <inheritdoc cref="Abort"/>
    internal void AbortNow()
    {
        if (Now is { } press)
            Abort(press);
    }

    /// <summary>Tells those who wait for the player to steer that a click sends the hero that way.</summary>
    public void TellSent(Direction way)
    {
        Begun?.Invoke(way);
        Ended?.Invoke(way);
    }

    /// <summary>False if the press didn't count.</summary>
    bool TryLift(Press press)
    {
        if (press != Now)
            return false;
        Now = null;
        return true;
    }
}
