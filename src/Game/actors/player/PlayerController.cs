using Engine;

/// <summary>
/// Turns presses into what a hero does. A short one steps, strikes or talks when it is let go; a longer one charges the
/// skill. What is decided while the hero is busy waits for its end, and the newest decision counts. This file holds the
/// locks and the order of a step.
/// </summary>
/// <remarks>
/// A key, or a button that is held, ends as a tap or a skill (<see cref="EndPress"/>). A click sends the hero off, and
/// at each cell on his way he taps the next one (<see cref="GoOn"/>). All of that goes through <see cref="Decide"/>. As
/// soon as he can, <see cref="Process"/> carries it out, and what is on the cell ahead makes a tap a step, a blow or a
/// touch (<see cref="Act"/>).
/// <para>
/// Red on his cell changes three things: whoever presses in time to leave it counts as gone (<see cref="Refuge"/>), no
/// later blow or charge takes the place of that step (<see cref="IsDodgeDue"/>), and steps that only lead out together
/// all count (<see cref="GoesOnFleeing"/>).
/// </para>
/// </remarks>
public sealed partial class PlayerController : Component
{
    /// <summary>The newest decision, which waits until the hero can carry it out; null for none.</summary>
    BufferedIntent? _bufferedIntent;

    // Each of these locks the hero by itself: between two rooms, for other parts of the game, and in death.
    bool _canReceiveInput = true,
        _externalInputLocked,
        _isDeathInputLocked;

    /// <summary>Whether the hero was locked in the last step.</summary>
    bool _wasInputBlocked;

    // What a lesson allows; null for everything.
    Direction? _restrictedDirection;
    ActionType? _restrictedActionType;

    public enum ActionType
    {
        None = 0,
        Tap = 1,
        HoldAndRelease = 2,
    }

    public readonly record struct BufferedIntent(ActionType Type, Direction Dir);

    public SkillCharge Skill => field ??= new(Hero);

    /// <summary>Where the hero looks, or the only way that a lesson allows.</summary>
    public Direction Ahead => _restrictedDirection is { } only and not Direction.Common ? only : Hero.Direction;

    Player Hero => field ??= Object.Need<Player>();

    bool IsSlipping => Hero.MoveSystem.isIceSlipping;

    /// <summary>
    /// Lets a lesson allow only one direction, and only one kind of action; null allows all of them. The start of a
    /// room allows everything again.
    /// </summary>
    public void SetInputRestriction(Direction? onlyAllowDir, ActionType? onlyAllowAction) =>
        (_restrictedDirection, _restrictedActionType) = (onlyAllowDir, onlyAllowAction);

    public void SetExternalInputLock(bool locked)
    {
        _externalInputLocked = locked;
        if (locked)
            FlushInputsAndActions();
    }

    /// <summary>Unlike the other locks, this one isn't lifted when a room starts.</summary>
    public void LockInputForDeath()
    {
        _isDeathInputLocked = true;
        FlushInputsAndActions();
    }

    public void UnlockInputAfterDeathRecovery() => _wasInputBlocked = _isDeathInputLocked = false;

    /// <summary>Forgets presses, decisions and charges, and ends what the hero does.</summary>
    public void FlushInputsAndActions()
    {
        _bufferedIntent = null;
        _errand = null;
        _pressedAt = null;
        _pressDirection = Direction.Common;
        _isResumed = false;
        _earlier = null;
        Skill.Forget();
        if (_isDeathInputLocked)
        {
            Hero.CancelCurrentAction();
            Hero.HideChargeBar(true);
        }
        else if (!IsSlipping)
            Hero.CancelCurrentActionAndIdle(false, true);
        else if (Hero.CurrentState == CharacterState.Casting)
            Hero.CancelCasting();
    }

    protected override void Enabled()
    {
        InputDirection keys = Game.Of<PlayerInputAction>().Move;
        keys.Began += MoveStarted;
        keys.Resumed += MoveResumed;
        keys.Ended += MoveCanceled;
        keys.Passed += MovePassed;
        ListenToRooms();
        Skill.Listen();
        _canReceiveInput = true;
    }

    protected override void Disabled()
    {
        InputDirection keys = Game.Of<PlayerInputAction>().Move;
        keys.Began -= MoveStarted;
        keys.Resumed -= MoveResumed;
        keys.Ended -= MoveCanceled;
        keys.Passed -= MovePassed;
        FlushInputsAndActions();
        StopListeningToRooms();
        Skill.StopListening();
    }

    protected override void Update()
    {
        if (IsInputBlocked() || IsSlipping)
        {
            if (!_wasInputBlocked)
                FlushInputsAndActions();
            _wasInputBlocked = true;
            return;
        }
        _wasInputBlocked = false;
        LeaveStruckCell();
        Charge();
        if (_errand is { } goal && !IsDodgeDue)
            GoOn(goal);
        if (_bufferedIntent is { } intent && !WouldHoldUpFlight(intent) && !Process(intent))
            return;
        bool isSkillDue = _bufferedIntent?.Type == ActionType.HoldAndRelease;
        if (Hero.CurrentState == CharacterState.Casting && !IsPressed && !isSkillDue)
            Hero.CancelCasting();
    }

    bool IsInputBlocked() =>
        !_canReceiveInput
        || _externalInputLocked
        || _isDeathInputLocked
        || Clock.Scale == 0
        || GameManager.Instance.InGamePlayPauseCheck()
        // Time may go on behind such a popup, but the keys move between its buttons.
        || UIManager.Instance.CurrentOpenPopup is { Behavior: PopupBehavior.Modal }
        || KeyCursor.Instance.HoldsHero;
}
