using System.Numerics;
using Engine;

/// <summary>
/// Presses, by keys as well as by a finger or the mouse. When one ends, it becomes a decision: a tap, or a skill that
/// is let go.
/// </summary>
public sealed partial class PlayerController
{
    /// <summary>A press of fewer seconds is a tap.</summary>
    const float HOLD_THRESHOLD = 0.2f;

    /// <summary>
    /// Two keys that are pressed at nearly the same time are a slip of the finger: only the later one counts.
    /// </summary>
    const float SlipSeconds = 0.05f;

    /// <summary>
    /// Not every hand is quick. Where nobody would charge, a press of fewer seconds is still a tap: in a room without
    /// foes, and while something is about to land on the hero.
    /// </summary>
    public const float SlowTapSeconds = 0.42f;

    // The press that is held, and the game time at which it began; null for none.
    double? _pressedAt;
    Direction _pressDirection = Direction.Common;

    /// <summary>
    /// The press was held all the time and counts again, since the one that had replaced it has ended.
    /// </summary>
    bool _isResumed;

    /// <summary>
    /// The press began while another key was charging the skill. Where nobody would charge, a tap then
    /// breaks that charge off, however full it is.
    /// </summary>
    bool _isDuringCharge;

    /// <summary>
    /// The press that was replaced by the one that counts now; null for none. It may still become a tap.
    /// </summary>
    (Direction Way, double PressedAt, Grid? AimedAt)? _earlier;

    /// <summary>
    /// The cell of the foe who stood in the way of the press when the player decided on it; null for none. That press
    /// means a blow, though the foe may have gone by now.
    /// </summary>
    Grid? _aimedAt;

    /// <summary>
    /// The cell on which the mouse is held, to which the hero will go after a short click; null for a key or a foe.
    /// </summary>
    internal Grid? PressedOn { get; set; }

    /// <summary>Whether a direction is held, even if the hero can't do anything with it.</summary>
    public bool IsPressed => _pressedAt is not null;

    /// <summary>The press has lasted for so long that it is no tap any more.</summary>
    public bool IsHolding =>
        _pressedAt is { } since
        && !_isResumed
        && Clock.IsOver(since + HOLD_THRESHOLD)
        && TutorialManager.Instance.IsHoldInputAllowedInTutorial;

    /// <summary>A press by a finger or the mouse, as are the other virtual ones.</summary>
    public void VirtualMoveStart(Direction dir)
    {
        DevTopicUnlockController.NotifyVirtualMoveStart(dir);
        if (IsInputBlocked())
            FlushInputsAndActions();
        else
            BeginPress(dir);
    }

    /// <summary>Called while the finger still moves that way. The press counts as held only once it rests.</summary>
    public void VirtualMoveGoesOn(Direction dir)
    {
        if (_pressedAt is not null && dir == _pressDirection && !Skill.IsHeld)
            _pressedAt = Clock.Time;
    }

    /// <summary>
    /// Turns the press that is held, and the hero who charges by it. The charge goes on. False when there is nothing to
    /// turn, or when a lesson forbids that way.
    /// </summary>
    public bool TryTurn(Direction to)
    {
        if (
            !IsHolding
            || to == Direction.Common
            || to == _pressDirection
            || _restrictedDirection is { } only && only != to
        )
            return false;
        _pressDirection = to;
        PressedOn = null;
        if (Skill.IsHeld)
            Hero.Direction = to;
        return true;
    }

    /// <summary>Only the direction that was pressed can be let go.</summary>
    public void VirtualMoveCancel(Direction dir)
    {
        DevTopicUnlockController.NotifyVirtualMoveCancel(dir);
        if (IsInputBlocked())
            FlushInputsAndActions();
        else if (dir == _pressDirection)
            ReleaseMoveInput();
    }

    /// <summary>Drops the press, which was meant for something else.</summary>
    public void VirtualMoveAbort(Direction dir)
    {
        DevTopicUnlockController.NotifyVirtualMoveCancel(dir);
        if (dir == _pressDirection)
            FlushInputsAndActions();
    }

    /// <summary>
    /// Turns the press that is held into a slow click. Its charge ends without a sign of failure, since the click sends
    /// the hero somewhere.
    /// </summary>
    public void TakeBackCharge()
    {
        if (!Skill.IsHeld && (_pressedAt is not { } since || !Clock.IsOver(since + HOLD_THRESHOLD)))
            return;
        _pressedAt = null;
        Hero.CancelCasting();
        Skill.BreakOff();
    }

    /// <summary>The nearest of the four directions, and <see cref="Direction.Common"/> for none.</summary>
    internal static Direction ConvertInputToDirection(Vector2 value)
    {
        if (value == Vector2.Zero)
            return Direction.Common;
        if (MathF.Abs(value.X) > MathF.Abs(value.Y))
            return value.X > 0 ? Direction.Right : Direction.Left;
        return value.Y > 0 ? Direction.Up : Direction.Down;
    }

    void MoveStarted(Vector2 way)
    {
        if (IsInputBlocked() || IsSlipping)
        {
            FlushInputsAndActions();
            return;
        }
        _earlier =
            _pressedAt is { } since && !_isResumed && !Skill.IsHeld && Clock.IsOver(since + SlipSeconds)
                ? (_pressDirection, since, _aimedAt)
                : null;
        BeginPress(ConvertInputToDirection(way));
    }

    /// <summary>
    /// A key was let go that a later one had replaced. Quick hands press the next key before they let go of the last
    /// one, and mean two steps.
    /// </summary>
    void MovePassed(Vector2 way)
    {
        if (_earlier is not { } earlier || earlier.Way != ConvertInputToDirection(way))
            return;
        _earlier = null;
        if (IsInputBlocked() || IsSlipping || Skill.IsHeld || Clock.IsOver(earlier.PressedAt + HOLD_THRESHOLD))
            return;
        TryBufferIntent(ActionType.Tap, earlier.Way, earlier.PressedAt, earlier.AimedAt);
        // A lesson has ignored the later key. The end of that one would count as a second tap of this press.
        if (_pressDirection == earlier.Way)
            _pressedAt = null;
    }

    /// <summary>
    /// A press counts again, since the key that had replaced it was let go. It may go on to charge, but it is no new
    /// tap: the hero would step twice when two fingers leave together.
    /// </summary>
    void MoveResumed(Vector2 way)
    {
        if (IsInputBlocked() || IsSlipping)
            return;
        BeginPress(ConvertInputToDirection(way));
        _isResumed = true;
    }

    void MoveCanceled(Vector2 way)
    {
        if (IsInputBlocked() || IsSlipping)
            FlushInputsAndActions();
        else
            ReleaseMoveInput();
    }

    void BeginPress(Direction direction)
    {
        KeepNextStep();
        (_errand, _isSent, PressedOn) = (null, false, null);
        if (_restrictedDirection is { } only && only != direction)
            return;
        _pressDirection = direction;
        _pressedAt = Clock.Time;
        _isResumed = false;
        _isDuringCharge = Skill.IsHeld;
        _aimedAt =
            Hero.ThisGrid is { } cell
            && Character.Ahead(cell, direction) is { } ahead
            && (ahead.GridEntity is Enemy || Game.Own<GoneFoes>().StoodOn(ahead))
                ? ahead
                : null;
        Hero.Gather(direction);
        HapticManager.Play(HapticType.HitLight);
    }

    /// <summary>A press that is held long enough charges the skill.</summary>
    void Charge()
    {
        if (!Skill.IsHeld && _pressedAt is { } since && Clock.IsOver(since + HOLD_THRESHOLD))
            TryBeginCharge();
        if (Skill.IsHeld)
            Skill.GoOn();
    }

    /// <summary>
    /// Whether the hero, who was busy until now, is about to take a step that was decided before this press. It may be
    /// one out of danger, and the charge can wait for it.
    /// </summary>
    bool IsStepDue =>
        _bufferedIntent is { Type: ActionType.Tap } step
        && Hero.ThisGrid is { } cell
        && FreeAhead(cell, step.Dir) is not null
        && !WouldHoldUpFlight(step);

    void TryBeginCharge()
    {
        if (
            !Hero.IsActionEnable()
            // The tap that waits is newer than a press that counts again.
            || _isResumed && _bufferedIntent is not null
            || IsStepDue
            || !TutorialManager.Instance.IsHoldInputAllowedInTutorial
            || KarmaManager.Instance.TryRefuseActiveSkill(Hero)
        )
            return;
        if (_pressDirection != Direction.Common)
            Hero.Direction = _pressDirection;
        if (Skill.Begin())
            _bufferedIntent = null;
    }

    void ReleaseMoveInput()
    {
        if (Hero.IsHoldChannelActive)
        {
            Game.Own<HeroBlows>().Strike();
            Hero.CancelCasting();
            _bufferedIntent = null;
            if (_pressedAt is { } begun && IsSlowTap(begun))
                Decide(new(ActionType.Tap, _pressDirection), RealTimeOf(begun), _aimedAt);
        }
        else if (_pressedAt is { } since)
            EndPress(since);
        _pressedAt = null;
        Skill.LetGo();
    }

    void EndPress(double since)
    {
        // A player who hasn't learnt to charge yet only presses the key for longer.
        bool isHold =
            Skill.IsHeld
            || !_isResumed
                && Clock.IsOver(since + HOLD_THRESHOLD)
                && TutorialManager.Instance.IsHoldInputAllowedInTutorial;
        if (isHold)
            ReleaseHold(since, IsSlowTap(since));
        else if (!_isResumed)
        {
            TryBufferIntent(ActionType.Tap, _pressDirection, since, _aimedAt);
            Hero.HideChargeBar(true);
        }
    }

    bool IsSlowTap(double since) => !_isResumed && !Clock.IsOver(since + SlowTapSeconds) && WouldNobodyCharge(since);

    /// <summary>No foe is left, or the player has just seen that something is about to land on the hero.</summary>
    bool WouldNobodyCharge(double since) =>
        GameManager.Instance.CurrentRoom is { HasLivingEnemies: false }
        || Hero.ThisGrid is { } cell && Red.MayBeAnswered(cell, since);

    void ReleaseHold(double since, bool isSlowTap)
    {
        if (Skill.CanBeReleased && !(isSlowTap && _isDuringCharge))
        {
            if (TryBufferIntent(ActionType.HoldAndRelease, _pressDirection, since))
                return;
            Hero.HideChargeBar(true);
        }
        else if (isSlowTap)
            Decide(new(ActionType.Tap, _pressDirection), RealTimeOf(since), _aimedAt);
        else
        {
            // Let go too early. That also takes back an earlier decision that still waits.
            if (!IsDodgeDue)
                _bufferedIntent = null;
            Hero.FizzleOut();
        }
        Hero.CancelCasting();
        Skill.BreakOff();
    }
}
