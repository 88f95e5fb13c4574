using System.Numerics;
using Engine;

/// <summary>
/// Turns presses into what a hero does. A short one steps, strikes or talks when it is let go; a longer one charges the
/// skill. What is decided while the hero is busy waits for its end, and the newest decision counts. This file holds
/// presses and locks; carrying decisions out, charging, errands and rooms have files of their own.
/// </summary>
public sealed partial class PlayerController : Component
{
    /// <summary>Shorter is a tap.</summary>
    const float HOLD_THRESHOLD = 0.2f;
    const float SLIP_SECONDS = 0.05f;

    /// <summary>
    /// Not every hand is quick. Where no foe is left, or something is about to land at the hero's feet, who has pressed
    /// for no longer wants to walk.
    /// </summary>
    public const float SlowTapSeconds = 0.35f;

    BufferedIntent? _bufferedIntent;

    /// <summary>Game time of the press that is held; null for none.</summary>
    double? _pressedAt;
    Direction _pressDirection = Direction.Common;
    bool _isResumed;

    /// <summary>Pressed alone before the key that counts now; null for none.</summary>
    (Direction Way, double PressedAt)? _earlier;

    bool _canReceiveInput = true,
        _externalInputLocked,
        _isDeathInputLocked,
        _wasInputBlocked;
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

    public event Action<float, float, int>? OnChargeProgressIncreased
    {
        add => Skill.Increased += value;
        remove => Skill.Increased -= value;
    }

    public bool isCharging => Skill.IsHeld;

    /// <summary>Whether a direction is held, also where nothing comes of it.</summary>
    public bool IsPressed => _pressedAt is not null;
    public float MinSkillCastingTime => Skill.StageSeconds;
    public float CurrentTotalChargeProgress => Skill.Total;

    /// <summary>Where the hero looks, or the only way that a lesson allows.</summary>
    public Direction Ahead => _restrictedDirection is { } only and not Direction.Common ? only : Hero.Direction;

    Player Hero => field ??= Object.Need<Player>();

    bool IsSlipping => Hero.MoveSystem.isIceSlipping;

    public int GetMaxChargeLevel() => Skill.MostStages;

    public bool IsChargeSkillReadyToRelease() => Skill.CanBeReleased;

    public void AddChargeProgress(float progressDelta) => Skill.Gain(progressDelta);

    public void AddChargeProgressSeconds(float seconds) => Skill.GainSeconds(seconds);

    /// <summary>
    /// Lets lessons allow one direction only, and one kind of decision. Null for all; a room's start allows everything
    /// again.
    /// </summary>
    public void SetInputRestriction(Direction? onlyAllowDir, ActionType? onlyAllowAction) =>
        (_restrictedDirection, _restrictedActionType) = (onlyAllowDir, onlyAllowAction);

    public void SetExternalInputLock(bool locked)
    {
        _externalInputLocked = locked;
        if (locked)
            FlushInputsAndActions();
    }

    /// <summary>Outlives the events of rooms.</summary>
    public void LockInputForDeath()
    {
        _isDeathInputLocked = true;
        FlushInputsAndActions();
    }

    public void UnlockInputAfterDeathRecovery() => _wasInputBlocked = _isDeathInputLocked = false;

    public void OnGameplayPausedExternally() => FlushInputsAndActions();

    // A finger or the mouse.

    public void VirtualMoveStart(Direction dir)
    {
        DevTopicUnlockController.NotifyVirtualMoveStart(dir);
        if (IsInputBlocked())
            FlushInputsAndActions();
        else
            BeginPress(dir);
    }

    /// <summary>The finger still moves that way. A press is held only once the hand rests.</summary>
    public void VirtualMoveGoesOn(Direction dir)
    {
        if (_pressedAt is not null && dir == _pressDirection && !Skill.IsHeld)
            _pressedAt = Clock.Time;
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

    /// <summary>The press was meant for something else.</summary>
    public void VirtualMoveAbort(Direction dir)
    {
        DevTopicUnlockController.NotifyVirtualMoveCancel(dir);
        if (dir == _pressDirection)
            FlushInputsAndActions();
    }

    /// <summary>
    /// The press that is held was a slow click. It leads somewhere, so nothing may look as if it had failed.
    /// </summary>
    public void TakeBackCharge()
    {
        if (!Skill.IsHeld)
            return;
        _pressedAt = null;
        Hero.CancelCasting();
        Skill.TakeBack();
        Skill.LetGo();
    }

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

    internal static Direction ConvertInputToDirection(Vector2 value) =>
        value == Vector2.Zero ? Direction.Common
        : MathF.Abs(value.X) > MathF.Abs(value.Y) ? (value.X > 0 ? Direction.Right : Direction.Left)
        : value.Y > 0 ? Direction.Up
        : Direction.Down;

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
        Charge();
        if (_errand is { } goal)
            GoOn(goal);
        if (_bufferedIntent is { } intent && !Process(intent))
            return;
        if (
            !Skill.IsHeld
            && _pressedAt is null
            && Hero.CurrentState == CharacterState.Casting
            && _bufferedIntent?.Type != ActionType.HoldAndRelease
        )
            Hero.CancelCasting();
    }

    bool IsInputBlocked() =>
        !_canReceiveInput
        || _externalInputLocked
        || _isDeathInputLocked
        || Clock.Scale == 0
        || GameManager.Instance.InGamePlayPauseCheck()
        // Time may go on behind it, but the keys lead through its buttons.
        || UIManager.Instance.CurrentOpenPopup is { Behavior: PopupBehavior.Modal }
        || KeyCursor.Instance.HoldsHero;

    void MoveStarted(Vector2 way)
    {
        if (IsInputBlocked() || Hero.MoveSystem.noJumpFlag || IsSlipping)
        {
            FlushInputsAndActions();
            return;
        }
        // Two keys at one time are a slip of the finger, of which only the later counts.
        _earlier =
            _pressedAt is { } since && !_isResumed && !Skill.IsHeld && Clock.IsOver(since + SLIP_SECONDS)
                ? (_pressDirection, since)
                : null;
        BeginPress(ConvertInputToDirection(way));
    }

    /// <summary>Quick hands press the next key before they let go of the last one. Both are steps.</summary>
    void MovePassed(Vector2 way)
    {
        if (_earlier is not { } earlier || earlier.Way != ConvertInputToDirection(way))
            return;
        _earlier = null;
        if (IsInputBlocked() || IsSlipping || Skill.IsHeld || Clock.IsOver(earlier.PressedAt + HOLD_THRESHOLD))
            return;
        TryBufferIntent(ActionType.Tap, earlier.Way);
        // A lesson hasn't heard the later key, whose end would count as a second one of this press.
        if (_pressDirection == earlier.Way)
            _pressedAt = null;
    }

    /// <summary>
    /// The press may go on to charge, but is no new tap: two fingers that leave together would step twice.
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
        (_errand, _isSent) = (null, false);
        if (_restrictedDirection is { } only && only != direction)
            return;
        _pressDirection = direction;
        _pressedAt = Clock.Time;
        _isResumed = false;
        Hero.Gather(direction);
        HapticManager.Play(HapticType.HitLight);
    }

    /// <summary>A press that is held long enough charges the skill.</summary>
    void Charge()
    {
        if (
            _pressedAt is { } since
            && !Skill.IsHeld
            && Clock.IsOver(since + HOLD_THRESHOLD)
            && Hero.IsActionEnable()
            && TutorialManager.Instance.IsHoldInputAllowedInTutorial
            && !KarmaManager.Instance.TryRefuseActiveSkill(Hero)
        )
        {
            if (_pressDirection != Direction.Common)
                Hero.Direction = _pressDirection;
            if (Skill.Begin())
                _bufferedIntent = null;
        }
        if (Skill.IsHeld)
            Skill.GoOn();
    }

    void ReleaseMoveInput()
    {
        if (Hero.IsHoldChannelActive)
        {
            Game.Own<HeroBlows>().Strike();
            Hero.CancelCasting();
            Hero.HideChargeBar(true);
            _bufferedIntent = null;
            Skill.EndChannel();
        }
        else if (_pressedAt is { } since)
        {
            // A player who hasn't learnt to charge yet only presses the key for longer.
            bool isShort =
                !Skill.IsHeld
                && (!Clock.IsOver(since + HOLD_THRESHOLD) || !TutorialManager.Instance.IsHoldInputAllowedInTutorial);
            if (isShort && !_isResumed)
            {
                TryBufferIntent(ActionType.Tap, _pressDirection);
                Hero.HideChargeBar(true);
            }
            else if (!isShort)
                ReleaseHold(isSlowTap: !_isResumed && !Clock.IsOver(since + SlowTapSeconds));
        }
        _pressedAt = null;
        Skill.LetGo();
    }

    void ReleaseHold(bool isSlowTap)
    {
        if (IsChargeSkillReadyToRelease())
        {
            if (TryBufferIntent(ActionType.HoldAndRelease, _pressDirection))
                return;
            Hero.HideChargeBar(true);
        }
        else if (
            isSlowTap
            && (
                GameManager.Instance.CurrentRoom is { HasLivingEnemies: false }
                || Hero.ThisGrid is { } cell && DangerArea.LiesOn(cell)
            )
        )
            _bufferedIntent = new(ActionType.Tap, _pressDirection);
        else
        {
            // Too early: it also takes back what was decided before.
            _bufferedIntent = new(ActionType.Tap, Direction.Common);
            Hero.FizzleOut();
        }
        Hero.CancelCasting();
        Skill.TakeBack();
    }
}
