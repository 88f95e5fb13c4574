using System.Numerics;
using Engine;

/// <summary>
/// Turns presses into what a hero does. Keys, pad, swipes and the mouse all go the same way, and each station of it has
/// a class:
/// <list type="number">
/// <item><see cref="Presses"/>: when a press ends, it is a tap that way, or a skill that is let go.</item>
/// <item><see cref="Intents"/>: what was decided so waits until the hero is free, and the newest decision counts.</item>
/// <item><see cref="Taps"/>: what is on the cell ahead makes a tap a step, a blow or a touch.</item>
/// </list>
/// After a click the hero may have to go further than one step: that is an <see cref="Errand"/>, which taps at each cell.
/// <see cref="Flight"/> sees to it that whoever presses in time to leave the red isn't hit.
/// </summary>
/// <remarks>
/// Fights are quicker than hands. So nothing asks what is there when a tap is done, but what the player can have seen
/// when he decided on it: see <see cref="BufferedIntent.SeenAt"/>, <see cref="Sight"/> and <see cref="Red"/>.
/// </remarks>
public sealed class PlayerController : Component
{
    /// <summary>A slow press may last so long and still be a tap, where nobody would charge.</summary>
    public const float SlowTapSeconds = 0.42f;

    /// <summary>Whether the hero was locked in the last step.</summary>
    bool _wasInputBlocked;

    public enum ActionType
    {
        None = 0,
        Tap = 1,
        HoldAndRelease = 2,
    }

    public event Action<float, float, int>? OnChargeProgressIncreased
    {
        add => Skill.Increased += value;
        remove => Skill.Increased -= value;
    }

    public SkillCharge Skill => field ??= new(Hero);
    public bool isCharging => Skill.IsHeld;
    public float MinSkillCastingTime => Skill.StageSeconds;
    public float CurrentTotalChargeProgress => Skill.Total;

    /// <summary>Whether a direction is held, even if the hero can't do anything with it.</summary>
    public bool IsPressed => Presses.Held is not null;

    /// <summary>The press has lasted for so long that it is no tap any more.</summary>
    public bool IsHolding => Presses.IsHolding;

    public bool IsOnErrand => Errands.Current is not null;

    /// <summary>Where the hero looks, or the only way that a lesson allows.</summary>
    public Direction Ahead => Allowed.Way is { } only and not Direction.Common ? only : Hero.Direction;

    internal Player Hero => field ??= Object.Need<Player>();
    internal HeldKeys Keys => field ??= new(this);
    internal Presses Presses => field ??= new(this);
    internal Intents Intents => field ??= new(this);
    internal Taps Taps => field ??= new(this);
    internal Flight Flight => field ??= new(this);
    internal Errands Errands => field ??= new(this);
    internal InputLocks Locks => field ??= new(this);
    internal Allowed Allowed { get; private set; }
    internal bool HearsKeys => !Locks.AreShut && !IsSlipping;

    bool IsSlipping => Hero.MoveSystem.isIceSlipping;

    /// <summary>The nearest of the four directions, and <see cref="Direction.Common"/> for none.</summary>
    internal static Direction ConvertInputToDirection(Vector2 value)
    {
        if (value == Vector2.Zero)
            return Direction.Common;
        if (MathF.Abs(value.X) > MathF.Abs(value.Y))
            return value.X > 0 ? Direction.Right : Direction.Left;
        return value.Y > 0 ? Direction.Up : Direction.Down;
    }

    internal static Direction WayTo(Grid cell, Grid next) =>
        ConvertInputToDirection(new(next.x - cell.x, next.y - cell.y));

    public int GetMaxChargeLevel() => Skill.MostStages;

    public bool IsChargeSkillReadyToRelease() => Skill.CanBeReleased;

    public void AddChargeProgress(float progressDelta) => Skill.Gain(progressDelta);

    public void AddChargeProgressSeconds(float seconds) => Skill.GainSeconds(seconds);

    /// <summary>
    /// Lets a lesson allow only one direction, and only one kind of action; null allows all of them. The start of a
    /// room allows everything again.
    /// </summary>
    public void SetInputRestriction(Direction? onlyAllowDir, ActionType? onlyAllowAction) =>
        Allowed = new(onlyAllowDir, onlyAllowAction);

    public void SetExternalInputLock(bool locked)
    {
        Locks.IsHeldByOthers = locked;
        if (locked)
            FlushInputsAndActions();
    }

    public void LockInputForDeath()
    {
        Locks.IsDead = true;
        FlushInputsAndActions();
    }

    public void UnlockInputAfterDeathRecovery() => _wasInputBlocked = Locks.IsDead = false;

    /// <summary>Lets the player steer a hero who has just taken another's place, whatever had locked him.</summary>
    public void EnableInputAfterPartySwap()
    {
        Locks.Open();
        UnlockInputAfterDeathRecovery();
        FlushInputsAndActions();
    }

    public void OnGameplayPausedExternally() => FlushInputsAndActions();

    /// <summary>Forgets presses, decisions and charges, and ends what the hero does.</summary>
    public void FlushInputsAndActions()
    {
        Keys.Forget();
        Presses.Forget();
        Intents.Clear();
        Errands.Current = null;
        Skill.Forget();
        if (Locks.IsDead)
        {
            Hero.CancelCurrentAction();
            Hero.HideChargeBar(true);
        }
        else if (!IsSlipping)
            Hero.CancelCurrentActionAndIdle(false, true);
        else if (Hero.CurrentState == CharacterState.Casting)
            Hero.CancelCasting();
    }

    /// <summary>
    /// Like <see cref="FlushInputsAndActions"/>, but a hero who was sent somewhere goes on as soon as he can.
    /// </summary>
    public void Halt()
    {
        Errand? errand = Errands.Current;
        FlushInputsAndActions();
        Errands.Current = errand;
    }

    /// <summary>A press by a finger or the mouse, as are the other virtual ones.</summary>
    public void VirtualMoveStart(Direction dir)
    {
        DevTopicUnlockController.NotifyVirtualMoveStart(dir);
        if (Locks.AreShut)
            FlushInputsAndActions();
        else
            Presses.Begin(dir);
    }

    /// <summary>Called while the finger still moves that way. The press counts as held only once it rests.</summary>
    public void VirtualMoveGoesOn(Direction dir)
    {
        if (Presses.Held?.Way == dir)
            Presses.BeginAnew();
    }

    /// <summary>Only the direction that was pressed can be let go.</summary>
    public void VirtualMoveCancel(Direction dir)
    {
        DevTopicUnlockController.NotifyVirtualMoveCancel(dir);
        if (Locks.AreShut)
            FlushInputsAndActions();
        else if (Presses.Held?.Way == dir)
            Presses.End();
    }

    /// <summary>Drops the press, which was meant for something else.</summary>
    public void VirtualMoveAbort(Direction dir)
    {
        DevTopicUnlockController.NotifyVirtualMoveCancel(dir);
        if (Presses.Held?.Way == dir)
            FlushInputsAndActions();
    }

    /// <inheritdoc cref="Errands.Use"/>
    public void Use(Grid goal, double? clickedAt = null) => Errands.Use(goal, clickedAt);

    /// <inheritdoc cref="Errands.Hunt"/>
    public void Hunt(Ref<Enemy> foe, double? clickedAt = null, Grid? stood = null) =>
        Errands.Hunt(foe, clickedAt, stood);

    /// <inheritdoc cref="Errands.Speak"/>
    public void Speak() => Errands.Speak();

    protected override void Enabled()
    {
        Keys.Listen();
        Locks.Listen();
        Skill.Listen();
    }

    protected override void Disabled()
    {
        Keys.StopListening();
        FlushInputsAndActions();
        Locks.StopListening();
        Skill.StopListening();
    }

    protected override void Update()
    {
        if (!HearsKeys)
        {
            if (!_wasInputBlocked)
                FlushInputsAndActions();
            _wasInputBlocked = true;
            return;
        }
        _wasInputBlocked = false;
        Flight.LeaveStruckCell();
        if (!Flight.IsDue)
            Errands.Current?.GoOn();
        Intents.CarryOut();
        Presses.Charge();
        if (Hero.CurrentState == CharacterState.Casting && !IsPressed && Intents.Next is null or { IsTap: true })
            Hero.CancelCasting();
    }

    protected override void LateUpdate() => Flight.TellFoes();
}
