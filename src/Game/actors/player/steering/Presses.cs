using System.Numerics;
using Engine;

/// <summary>
/// The press that counts now, by a key as well as by a finger or the mouse, and what it means when it ends: a tap, or a
/// skill that is let go.
/// </summary>
sealed class Presses(PlayerController steering)
{
    /// <summary>A press of fewer seconds is a tap.</summary>
    const float HOLD_THRESHOLD = 0.2f;

    /// <summary>
    /// Two keys that are pressed at nearly the same time are a slip of the finger: only the later one counts.
    /// </summary>
    const float SlipSeconds = 0.05f;

    /// <summary>The press that was replaced by the one that counts now; null for none. It may still become a tap.</summary>
    Press? _earlier;

    /// <summary>Null for none.</summary>
    public Press? Held { get; private set; }

    /// <summary>It has lasted for so long that it is no tap any more.</summary>
    public bool IsHolding => Held is { IsResumed: false } press && Lasts(press, HOLD_THRESHOLD) && MayHold;

    static bool MayHold => TutorialManager.Instance.IsHoldInputAllowedInTutorial;

    Player Hero => steering.Hero;

    SkillCharge Skill => steering.Skill;

    Clock Clock => steering.Clock;

    public void Listen()
    {
        InputDirection keys = Game.Of<PlayerInputAction>().Move;
        keys.Began += BeginKey;
        keys.Resumed += ResumeKey;
        keys.Ended += EndKey;
        keys.Passed += EndEarlierKey;
    }

    public void StopListening()
    {
        InputDirection keys = Game.Of<PlayerInputAction>().Move;
        keys.Began -= BeginKey;
        keys.Resumed -= ResumeKey;
        keys.Ended -= EndKey;
        keys.Passed -= EndEarlierKey;
    }

    public void Begin(Direction way, bool isResumed = false)
    {
        steering.Errands.Now = null;
        if (!steering.Allowed.Permits(way))
            return;
        Held = Start(way) with { IsResumed = isResumed, IsDuringCharge = Skill.IsHeld };
        Hero.Gather(way);
        HapticManager.Play(HapticType.HitLight);
    }

    /// <summary>A finger that still moves isn't held yet: the press begins anew.</summary>
    public void BeginAnew()
    {
        if (Held is { } press && !Skill.IsHeld)
            Held = Start(press.Way);
    }

    /// <summary>Call it when the mouse is held on a cell, to which the hero will go after a short click.</summary>
    public void PointAt(Grid goal) => Held = Held is { } press ? press with { On = goal } : null;

    /// <summary>
    /// Turns the press, and the hero who charges by it. The charge goes on. False when there is nothing to turn, or when
    /// a lesson forbids that way.
    /// </summary>
    public bool TryTurn(Direction to)
    {
        if (
            Held is not { } press
            || !IsHolding
            || to == Direction.Common
            || to == press.Way
            || !steering.Allowed.Permits(to)
        )
            return false;
        Held = press with { Way = to, On = null };
        if (Skill.IsHeld)
            Hero.Direction = to;
        return true;
    }

    public void End()
    {
        if (Hero.IsHoldChannelActive)
            EndShots();
        else if (Held is { } press && !(press.IsResumed && !Skill.IsHeld))
            End(press);
        Held = null;
        Skill.LetGo();
    }

    /// <summary>The press was a click, which sends the hero somewhere. What it has charged ends without a sign.</summary>
    public void Spend()
    {
        Held = null;
        if (!Skill.IsHeld)
            return;
        Hero.CancelCasting();
        Skill.BreakOff();
    }

    /// <summary>The press has already led to a step. From now on it can only charge.</summary>
    public void Resume()
    {
        Held = Held is { } press ? press with { IsResumed = true } : null;
        // Otherwise the end of the press would only end the shots, and take the step back.
        if (Hero.IsHoldChannelActive)
            Hero.CancelCasting();
        Skill.BreakOff();
    }

    public void Forget() => Held = _earlier = null;

    /// <summary>Call it in each step: a press that is held long enough charges the skill.</summary>
    public void Charge()
    {
        if (
            !Skill.IsHeld
            && Held is { } press
            && Lasts(press, HOLD_THRESHOLD)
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

    void BeginKey(Vector2 way)
    {
        if (!steering.HearsKeys)
        {
            steering.FlushInputsAndActions();
            return;
        }
        _earlier = Held is { IsResumed: false } press && !Skill.IsHeld && Lasts(press, SlipSeconds) ? press : null;
        Begin(PlayerController.ConvertInputToDirection(way));
    }

    /// <summary>A press counts again, since the key that had replaced it was let go.</summary>
    void ResumeKey(Vector2 way)
    {
        if (steering.HearsKeys)
            Begin(PlayerController.ConvertInputToDirection(way), isResumed: true);
    }

    void EndKey(Vector2 way)
    {
        if (steering.HearsKeys)
            End();
        else
            steering.FlushInputsAndActions();
    }

    /// <summary>
    /// A key was let go that a later one had replaced. Quick hands press the next key before they let go of the last
    /// one, and mean two steps.
    /// </summary>
    void EndEarlierKey(Vector2 way)
    {
        if (_earlier is not { } earlier || earlier.Way != PlayerController.ConvertInputToDirection(way))
            return;
        _earlier = null;
        if (!steering.HearsKeys || Skill.IsHeld || Lasts(earlier, HOLD_THRESHOLD))
            return;
        TryDecide(PlayerController.ActionType.Tap, earlier);
        // A lesson has ignored the later key. The end of that one would count as a second tap of this press.
        if (Held?.Way == earlier.Way)
            Held = null;
    }

    void End(Press press)
    {
        bool isTap = IsTap(press),
            isSkill = Skill.CanBeReleased && !(isTap && press.IsDuringCharge);
        if (isSkill && TryDecide(PlayerController.ActionType.HoldAndRelease, press))
            return;
        if (isTap && !isSkill)
            TryDecide(PlayerController.ActionType.Tap, press);
        if (isTap || isSkill)
            Hero.HideChargeBar(true);
        else
        {
            // Let go too early. That also takes back an earlier decision that still waits.
            if (!steering.Flight.IsDue)
                steering.Intents.Clear();
            Hero.FizzleOut();
        }
        if (isTap && !Skill.IsHeld)
            return;
        Hero.CancelCasting();
        Skill.BreakOff();
    }

    void EndShots()
    {
        Game.Own<HeroBlows>().Strike();
        Hero.CancelCasting();
        steering.Intents.Clear();
        if (Held is { } press && IsSlowTap(press))
            TryDecide(PlayerController.ActionType.Tap, press);
    }

    /// <summary>
    /// While another key charges, only a slow tap counts. A player who hasn't learnt to charge yet only presses the key
    /// for longer.
    /// </summary>
    bool IsTap(Press press) =>
        !press.IsResumed && !Skill.IsHeld && (!Lasts(press, HOLD_THRESHOLD) || !MayHold) || IsSlowTap(press);

    /// <summary>
    /// Not every hand is quick. Where nobody would charge, a longer press is still a tap: in a room without foes, and if
    /// the player has just seen that something is about to land on the hero.
    /// </summary>
    bool IsSlowTap(Press press) =>
        !press.IsResumed
        && !Lasts(press, PlayerController.SlowTapSeconds)
        && (
            GameManager.Instance.CurrentRoom is { HasLivingEnemies: false }
            || Hero.ThisGrid is { } cell && Red.HasLainOn(cell, press.SeenAt)
        );

    /// <summary>False when it comes too early in a step or blow, and is dropped.</summary>
    bool TryDecide(PlayerController.ActionType type, Press press)
    {
        float threshold = InputBufferSettings.Threshold;
        bool isKept = Hero.CurrentState is CharacterState.Moving or CharacterState.Attacking
            ? InputBufferSettings.CanBufferDuringAction(Hero.TimeInCurrentAction, Hero.CurrentActionDuration, threshold)
            : threshold == 0 || Hero.CurrentState == CharacterState.Casting || Hero.IsActionEnable();
        if (isKept)
            steering.Intents.Decide(new(type, press.Way, press.PressedAt, press.SeenAt));
        return isKept;
    }

    bool Lasts(Press press, float seconds) => Clock.IsOver(press.Since + seconds);

    Press Start(Direction way) => new(way, Clock.Time, Clock.RealTime, Game.Own<HeroBlows>().SeenAt);
}
