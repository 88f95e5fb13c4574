using Engine;
using static PlayerController;

/// <summary>
/// The press that counts now, by a key as well as by a finger or the mouse, and what it means when it ends: a tap, or a
/// skill that is let go.
/// </summary>
sealed class HeldPress(PlayerController steering)
{
    /// <summary>Null for none.</summary>
    public Press? Now { get; private set; }

    /// <summary>It has lasted for so long that it is no tap any more.</summary>
    public bool IsHolding => Now is { IsResumed: false, IsLong: true } && MayHold;

    static bool MayHold => TutorialManager.Instance.IsHoldInputAllowedInTutorial;

    Player Hero => steering.Hero;

    SkillCharge Skill => steering.Skill;

    /// <summary>Does nothing where a lesson forbids that way. What was held before goes on then.</summary>
    public void Begin(Press press)
    {
        steering.Errands.End();
        if (!steering.Allowed.Permits(press.Way))
            return;
        Now = press;
        Hero.Gather(press.Way);
        HapticManager.Play(HapticType.HitLight);
    }

    /// <summary>A finger that still moves isn't held yet: the press begins anew.</summary>
    public void BeginAnew()
    {
        if (Now is { } press && !Skill.IsHeld)
            Now = new(press.Way, Glance.Now) { IsVirtual = press.IsVirtual };
    }

    /// <summary>
    /// Turns the press, and the hero who charges by it. The charge goes on. False when there is nothing to turn, or
    /// when a lesson forbids that way.
    /// </summary>
    public bool TryTurn(Direction to)
    {
        if (
            Now is not { } press
            || !IsHolding
            || to == Direction.Common
            || to == press.Way
            || !steering.Allowed.Permits(to)
        )
            return false;
        Now = press with { Way = to, On = null };
        if (Skill.IsHeld)
            Hero.Direction = to;
        return true;
    }

    public void End()
    {
        if (Hero.IsHoldChannelActive)
            EndShots();
        else if (Now is { } press && !(press.IsResumed && !Skill.IsHeld))
            End(press);
        Now = null;
        Skill.LetGo();
    }

    /// <summary>Call it when a press ends that a later one had replaced.</summary>
    public void EndEarlier(Press press)
    {
        if (press.IsLong)
            return;
        TryDecide(ActionType.Tap, press);
        // A lesson has ignored the later one. Its end would count as a second tap of this one.
        if (Now?.Way == press.Way)
            Now = null;
    }

    /// <summary>It was a click, which sends the hero somewhere. What it has charged ends without a sign.</summary>
    public void EndAsClick()
    {
        Now = null;
        EndCharge();
    }

    /// <summary>The press has already led to a step. From now on it can only charge.</summary>
    public void Resume()
    {
        Now = Now is { } press ? press with { IsResumed = true } : null;
        // Otherwise the end of the press would only end the shots, and take the step back.
        if (Hero.IsHoldChannelActive)
            Hero.CancelCasting();
        Skill.BreakOff();
    }

    public void Forget() => Now = null;

    /// <summary>
    /// Call it in each step: a press that is held long enough charges the skill. What was decided before comes first.
    /// </summary>
    public void Charge()
    {
        if (
            !Skill.IsHeld
            && Now is { IsLong: true } press
            && steering.Intents.Due is null
            && Hero.IsActionEnable()
            && MayHold
            && !KarmaManager.Instance.TryRefuseActiveSkill(Hero)
        )
        {
            if (press.Way != Direction.Common)
                Hero.Direction = press.Way;
            if (Skill.Begin())
                steering.Intents.Clear();
        }
        if (Skill.IsHeld)
            Skill.GoOn();
    }

    void End(Press press)
    {
        if (IsTap(press))
        {
            TryDecide(ActionType.Tap, press);
            Hero.HideChargeBar(true);
            EndCharge();
        }
        else if (!Skill.CanBeReleased)
            EndTooEarly();
        // Its charge is still needed.
        else if (!TryDecide(ActionType.HoldAndRelease, press))
            EndCharge();
    }

    /// <summary>
    /// Some heroes strike for as long as the press lasts. Its end is no decision, unless it was short.
    /// </summary>
    void EndShots()
    {
        Game.Own<HeroBlows>().Strike();
        Hero.CancelCasting();
        steering.Intents.Clear();
        if (Now is { } press && IsSlowTap(press))
            TryDecide(ActionType.Tap, press);
    }

    /// <summary>The skill isn't ready. That also takes back an earlier decision that still waits.</summary>
    void EndTooEarly()
    {
        if (!steering.Flight.IsDue)
            steering.Intents.Clear();
        Hero.FizzleOut();
        // The player may have meant a step.
        Game.Own<Sight>().ExpectStep();
        Hero.CancelCasting();
        Skill.BreakOff();
    }

    void EndCharge()
    {
        if (!Skill.IsHeld)
            return;
        Hero.CancelCasting();
        Skill.BreakOff();
    }

    /// <summary>A player who hasn't learnt to charge yet only presses the key for longer.</summary>
    bool IsTap(Press press) => IsSlowTap(press) || !press.IsResumed && !Skill.IsHeld && (!press.IsLong || !MayHold);

    /// <summary>
    /// Nobody would charge in a room without foes, or after having just seen that something is about to land on the
    /// hero.
    /// </summary>
    bool IsSlowTap(Press press) =>
        !press.IsResumed
        && !press.Lasts(Press.SlowTapSeconds)
        && (!SeenFoes.MayBeLeft || Hero.ThisGrid is { } cell && press.Glance.MayHaveSeenRed(cell));

    /// <summary>False when it comes too early in a step or blow, and is dropped.</summary>
    bool TryDecide(ActionType type, Press press)
    {
        float threshold = InputBufferSettings.Threshold;
        bool isKept = Hero.CurrentState is CharacterState.Moving or CharacterState.Attacking
            ? InputBufferSettings.CanBufferDuringAction(Hero.TimeInCurrentAction, Hero.CurrentActionDuration, threshold)
            : threshold == 0 || Hero.CurrentState == CharacterState.Casting || Hero.IsActionEnable();
        if (isKept)
            steering.Intents.Decide(new(type, press.Way, press.Glance));
        return isKept;
    }
}
