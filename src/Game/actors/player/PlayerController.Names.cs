using System.Numerics;
using Engine;

/// <summary>The names by which other subjects steer a hero, lock him, and ask for his charge.</summary>
public sealed partial class PlayerController
{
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

    public bool isCharging => Skill.IsHeld;
    public float MinSkillCastingTime => Skill.StageSeconds;
    public float CurrentTotalChargeProgress => Skill.Total;

    /// <summary>Whether a direction is held, even if the hero can't do anything with it.</summary>
    public bool IsPressed => HeldPress.Now is not null;

    /// <summary>The press has lasted for so long that it is no tap any more.</summary>
    public bool IsHolding => HeldPress.IsHolding;

    public bool IsOnErrand => Errands.Current is not null;

    public int GetMaxChargeLevel() => Skill.MostStages;

    public bool IsChargeSkillReadyToRelease() => Skill.CanBeReleased;

    public void AddChargeProgress(float progressDelta) => Skill.Gain(progressDelta);

    public void AddChargeProgressSeconds(float seconds) => Skill.GainSeconds(seconds);

    /// <inheritdoc cref="Errands.Use"/>
    public void Use(Grid goal) => Errands.Use(goal, Glance.Now);

    /// <inheritdoc cref="Errands.Hunt"/>
    public void Hunt(Ref<Enemy> foe) => Errands.Hunt(foe, Glance.Now);

    /// <inheritdoc cref="Errands.Speak"/>
    public void Speak() => Errands.Speak();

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

    public void UnlockInputAfterDeathRecovery() => Locks.IsDead = false;

    /// <summary>Lets the player steer a hero who has just taken another's place, whatever had locked him.</summary>
    public void EnableInputAfterPartySwap()
    {
        Locks.Open();
        UnlockInputAfterDeathRecovery();
        FlushInputsAndActions();
    }

    public void OnGameplayPausedExternally() => FlushInputsAndActions();

    /// <summary>A press by a finger or the mouse, as are the other virtual ones.</summary>
    /// <param name="on">The cell on which the mouse is held; null for a finger or a foe.</param>
    public void VirtualMoveStart(Direction dir, Grid? on = null)
    {
        DevTopicUnlockController.NotifyVirtualMoveStart(dir);
        if (Listens)
            HeldPress.Begin(new(dir, Glance.Now) { IsVirtual = true, On = on });
        else
            FlushInputsAndActions();
    }

    /// <summary>Called while the finger still moves that way. The press counts as held only once it rests.</summary>
    public void VirtualMoveGoesOn(Direction dir)
    {
        if (IsHeldVirtually(dir))
            HeldPress.BeginAnew();
    }

    /// <summary>Only the direction that was pressed can be let go.</summary>
    /// <param name="isClick">It was a click, which sends the hero somewhere, and no tap.</param>
    public void VirtualMoveCancel(Direction dir, bool isClick = false)
    {
        DevTopicUnlockController.NotifyVirtualMoveCancel(dir);
        if (!Listens)
            FlushInputsAndActions();
        else if (IsHeldVirtually(dir) && isClick)
            HeldPress.EndAsClick();
        else if (IsHeldVirtually(dir))
            HeldPress.End();
    }

    /// <summary>Drops the press, which was meant for something else.</summary>
    public void VirtualMoveAbort(Direction dir)
    {
        DevTopicUnlockController.NotifyVirtualMoveCancel(dir);
        if (IsHeldVirtually(dir))
            FlushInputsAndActions();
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

    internal static Direction WayTo(Grid cell, Grid next) =>
        ConvertInputToDirection(new(next.x - cell.x, next.y - cell.y));

    bool IsHeldVirtually(Direction dir) => HeldPress.Now is { IsVirtual: true } press && press.Way == dir;
}
