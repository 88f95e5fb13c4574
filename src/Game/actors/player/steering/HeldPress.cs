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
    public bool IsHolding => Now is { IsResumed: false } press && press.IsLong && MayHold;

    static bool MayHold => TutorialManager.Instance.IsHoldInputAllowedInTutorial;

    Player Hero => steering.Hero;

    SkillCharge Skill => steering.Skill;

    public void Begin(Direction way, bool isResumed = false)
    {
        steering.Errands.Current = null;
        if (!steering.Allowed.Permits(way))
            return;
        Now = Press.Begin(way) with { IsResumed = isResumed, IsDuringCharge = Skill.IsHeld };
        Hero.Gather(way);
        HapticManager.Play(HapticType.HitLight);
    }

    /// <summary>A finger that still moves isn't held yet: the press begins anew.</summary>
    public void BeginAnew()
    {
        if (Now is { } press && !Skill.IsHeld)
            Now = Press.Begin(press.Way);
    }

    /// <summary>Call it when the mouse is held on a cell, to which the hero will go after a short click.</summary>
    public void PointAt(Grid goal) => Now = Now is { } press ? press with { On = goal } : null;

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

    /// <summary>
    /// The press was a click, which sends the hero somewhere. What it has charged ends without a sign.
    /// </summary>
    public void Spend()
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

    /// <summary>Call it in each step: a press that is held long enough charges the skill.</summary>
    public void Charge()
    {
        if (
            !Skill.IsHeld
            && Now is { } press
            && press.IsLong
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
        switch (MeaningOf(press))
        {
            // Its charge is still needed.
            case ActionType.HoldAndRelease when TryDecide(ActionType.HoldAndRelease, press):
                break;
            case ActionType.Tap:
                TryDecide(ActionType.Tap, press);
                Hero.HideChargeBar(true);
                EndCharge();
                break;
            case ActionType.None:
                // Let go too early. That also takes back an earlier decision that still waits.
                if (!steering.Flight.IsDue)
                    steering.Intents.Clear();
                Hero.FizzleOut();
                Game.Own<Sight>().RememberMissedStep();
                Hero.CancelCasting();
                Skill.BreakOff();
                break;
            default:
                EndCharge();
                break;
        }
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

    void EndCharge()
    {
        if (!Skill.IsHeld)
            return;
        Hero.CancelCasting();
        Skill.BreakOff();
    }

    ActionType MeaningOf(Press press)
    {
        // A player who hasn't learnt to charge yet only presses the key for longer.
        bool isShort = !press.IsResumed && !Skill.IsHeld && (!press.IsLong || !MayHold),
            isTap = isShort || IsSlowTap(press);
        return Skill.CanBeReleased && !(isTap && press.IsDuringCharge) ? ActionType.HoldAndRelease
            : isTap ? ActionType.Tap
            : ActionType.None;
    }

    /// <summary>
    /// Not every hand is quick. Where nobody would charge, a longer press is still a tap: in a room without foes, and
    /// if the player has just seen that something is about to land on the hero.
    /// </summary>
    bool IsSlowTap(Press press) =>
        !press.IsResumed
        && !press.Lasts(PlayerController.SlowTapSeconds)
        && (
            GameManager.Instance.CurrentRoom is { HasLivingEnemies: false }
            || Hero.ThisGrid is { } cell && Red.HasLainOn(cell, press.SeenAt)
        );

    /// <summary>False when it comes too early in a step or blow, and is dropped.</summary>
    bool TryDecide(ActionType type, Press press)
    {
        float threshold = InputBufferSettings.Threshold;
        bool isKept = Hero.CurrentState is CharacterState.Moving or CharacterState.Attacking
            ? InputBufferSettings.CanBufferDuringAction(Hero.TimeInCurrentAction, Hero.CurrentActionDuration, threshold)
            : threshold == 0 || Hero.CurrentState == CharacterState.Casting || Hero.IsActionEnable();
        if (isKept)
            steering.Intents.Decide(new(type, press.Way, press.PressedAt, press.SeenAt));
        return isKept;
    }
}
