/// <summary>Base class for effects that gather stacks while the hero holds his skill back.</summary>
public abstract class HeldSkillEffect<T>(Player player, BlessInstance instance, T buff)
    : GatheringEffect<T>(player, instance, buff),
        IUpdatableBuff
    where T : GatheringBuff
{
    BlessingClock _clock;
    bool _isHeld;

    protected StackCounter Stacks { get; } = new(player);
    protected int MostStacks { get; set; }

    /// <summary>The time from one stack to the next, in the time of blessings. 0 means never.</summary>
    protected float SecondsToStack { get; set; }

    public void Update(float deltaTime)
    {
        if (Hero.IsHoldingActiveSkill != _isHeld)
        {
            _isHeld = !_isHeld;
            _clock.Restart();
            if (_isHeld)
                BeginHold();
            else
                EndHold();
        }
        bool canGain = _isHeld && Stacks.Count < MostStacks;
        if (!canGain || !_clock.Tick(deltaTime, SecondsToStack))
            return;
        Stacks.Gain(MostStacks);
        Apply();
        TellGain(Stacks.Count);
    }

    protected virtual void BeginHold() { }

    /// <summary>Called when the skill was used or given up. Stacks that went into the skill are gone by then.</summary>
    protected virtual void EndHold()
    {
        if (Stacks.Clear())
            Fall();
    }

    /// <summary>Gives the hero what the stacks are worth now.</summary>
    protected abstract void Apply();

    /// <summary>Call this after stacks were lost. The next one takes its whole time again.</summary>
    protected void Fall()
    {
        _clock.Restart();
        Apply();
        TellLoss();
    }
}
