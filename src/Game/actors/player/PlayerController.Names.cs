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

    /// <summary>The one that <see cref="VirtualMoveStart"/> has begun last; null for none.</summary>
    Press? _virtual;

    public event Action<float, float, int>? OnChargeProgressIncreased
    {
        add => Skill.Increased += value;
        remove => Skill.Increased -= value;
    }

    public bool isCharging => Skill.IsHeld;
    public float MinSkillCastingTime => Skill.StageSeconds;
    public float CurrentTotalChargeProgress => Skill.Total;

    /// <summary>Whether a direction is held, even if the hero can't do anything with it.</summary>
    public bool IsPressed => HeldPresses.Now is not null;

    /// <inheritdoc cref="HeldPresses.IsHolding"/>
    public bool IsHolding => HeldPresses.IsHolding;

    public bool IsOnErrand => Errands.Current is not null;

    public int GetMaxChargeLevel() => Skill.MostStages;

    public bool IsChargeSkillReadyToRelease() => Skill.CanBeReleased;

    public void AddChargeProgress(float progressDelta) => Skill.Gain(progressDelta);

    public void AddChargeProgressSeconds(float seconds) => Skill.GainSeconds(seconds);

    /// <summary>
    /// Sends the hero to that cell, or to use what stands there. The player's own press counts for more.
    /// </summary>
    public void Use(Grid goal)
    {
        if (!IsPressed)
            Wishes.TrySend(new UseErrand(this, goal, Glance.Now));
    }

    /// <summary>Sends the hero to strike that foe once. The player's own press counts for more.</summary>
    public void Hunt(Ref<Enemy> foe)
    {
        if (!IsPressed && foe.Now?.ThisGrid is { } stands)
            Wishes.TrySend(new HuntErrand(this, stands, foe, Glance.Now));
    }

    /// <summary>
    /// Talks to a person beside the hero, as if the player had clicked there. Not when the key was only pressed twice
    /// to end the words of a lesson.
    /// </summary>
    public void Speak()
    {
        bool isMeant = !TutorialManager.Instance.Taps.HasJustEndedLine;
        if (isMeant && Hero.IsActionEnable() && UseErrand.ToNeighbour(this) is { } errand)
            Wishes.TrySend(errand);
    }

    /// <summary>
    /// Lets a lesson allow only one direction, and only one kind of action; null allows all of them. Lessons do that by
    /// <see cref="LessonHold.Allow"/>; whoever else needs the hero to stay where he is calls <see cref="Lock"/>. The
    /// start of a room allows everything again, unless a lesson goes on there.
    /// </summary>
    public void SetInputRestriction(Direction? onlyAllowDir, ActionType? onlyAllowAction)
    {
        Allowed = new(onlyAllowDir, onlyAllowAction);
        if (Allowed != default)
            Wishes.Restrict();
    }

    /// <summary>Lets a press count that is still down from before, if a lesson allows it by now.</summary>
    public void TakeUpPress() => HeldPresses.Resume();

    /// <summary>
    /// Keeps the player from steering until the same owner lets him, or a room starts. Several may do that at once.
    /// </summary>
    public void Lock(object owner)
    {
        Locks.Lock(owner);
        FlushInputsAndActions();
    }

    public void Unlock(object owner) => Locks.Unlock(owner);

    /// <summary>For those who know of no other owner: see <see cref="Lock"/>.</summary>
    public void SetExternalInputLock(bool locked)
    {
        if (locked)
            Lock(this);
        else
            Unlock(this);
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

    /// <summary>Presses as a finger does, for those who steer the hero without one. One counts at a time.</summary>
    public void VirtualMoveStart(Direction dir)
    {
        if (_virtual is { } older)
            HeldPresses.Abort(older);
        HeldPresses.Begin(_virtual = new(dir));
    }

    /// <summary>Only the direction that is pressed can be let go.</summary>
    public void VirtualMoveCancel(Direction dir)
    {
        if (_virtual is { } press && press.BegunWay == dir)
            HeldPresses.End(press);
    }

    /// <summary>
    /// Drops the press, which was meant for something else, and all that the hero does. Also for one of another hand.
    /// </summary>
    public void VirtualMoveAbort(Direction dir)
    {
        if (HeldPresses.Now?.HeldWay == dir)
            FlushInputsAndActions();
        if (_virtual is { } press && press.BegunWay == dir)
            HeldPresses.Abort(press);
    }
}
