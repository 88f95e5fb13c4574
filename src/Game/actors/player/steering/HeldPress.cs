using Engine;

/// <summary>
/// The press that counts now, by a key as well as by a finger or the mouse, and what it means when it ends: a tap, or a
/// skill that is let go.
/// </summary>
sealed class HeldPress(PlayerController steering)
{
    /// <summary>
    /// Two presses that begin at nearly the same time are a slip of the finger: only the later one counts. In real
    /// time, since fingers are as quick when play is slow.
    /// </summary>
    const float SlipSeconds = 0.05f;

    /// <summary>Not every hand is quick. Only where no foe is left may a click last longer than this.</summary>
    const float SlowTapSeconds = 0.42f;

    /// <summary>Null for none.</summary>
    public Press? Now { get; private set; }

    /// <summary>The press has lasted for so long that the hero charges by it, as soon as he can.</summary>
    public bool IsHolding => Now is { IsLong: true } && MayHold;

    /// <summary>The press that counts, if it would be a tap when it ended now; else null.</summary>
    public Press? Tap => Now is { } press && IsTap(press) ? press : null;

    static bool MayHold => TutorialManager.Instance.IsHoldInputAllowedInTutorial;

    Player Hero => steering.Hero;

    SkillCharge Skill => steering.Skill;

    /// <summary>Where a lesson forbids that way, what was held before goes on.</summary>
    public void Begin(Press press)
    {
        if (!steering.Listens)
        {
            press.Spend();
            steering.FlushInputsAndActions();
            return;
        }
        steering.Errands.End();
        if (!steering.Allowed.Permits(press.Way))
        {
            // A click may still lead the hero on another way than the one in which he would charge.
            if (press.Click is null)
                press.Spend();
            return;
        }
        if (Now is { } before && !steering.Clock.IsRealOver(before.Glance.PressedAt + SlipSeconds))
            before.Spend();
        Now = press;
        Hero.Gather(press.Way);
        HapticManager.Play(HapticType.HitLight);
    }

    /// <summary>
    /// Quick hands press the next key before they let go of the last one, and mean two steps. So a press that another
    /// has replaced can still be a tap, but nothing else.
    /// </summary>
    public void End(Press press)
    {
        if (!steering.Listens)
        {
            steering.FlushInputsAndActions();
            return;
        }
        bool counts = press == Now;
        if (counts)
            Now = null;
        if (IsTap(press))
        {
            // Also the errand of a click that was let go since this press began.
            if (counts)
                steering.Errands.End();
            DoTap(press);
        }
        else if (counts)
            steering.HeldSkill.LetGo(press);
    }

    /// <summary>Whether that press is a tap if it ends now. If it isn't, it was held to charge.</summary>
    public bool IsTap(Press press)
    {
        if (press.IsSpent)
            return false;
        // Whoever hasn't learnt to charge yet only presses the key for longer.
        if (!MayHold)
            return true;
        bool isShort = !press.Lasts(SlowTapSeconds),
            hasCharged = Skill.CanBeReleased || Hero.IsHoldChannelActive;
        // Nobody means to charge there, and a click shows where it leads.
        if (!PlayerController.MayFight)
            return isShort || press.Click is not null && !hasCharged;
        // Nobody would begin to charge when something is about to land on the hero.
        if (Hero.ThisGrid is { } cell && press.Glance.MayHaveSeenRed(cell))
            return isShort;
        // A key that goes down while the hero charges takes the charge over: its end lets the skill go, in the way in
        // which he looks. A click shows where it leads, so only a charge that is of use already counts for more.
        return press.Click is null ? !press.IsLong && !Skill.IsHeld : isShort && !hasCharged;
    }

    /// <summary>
    /// Turns the press, and the hero who charges by it. The charge goes on. Not where a lesson forbids that way.
    /// </summary>
    public void Turn(Press press, Direction to)
    {
        if (press != Now || !IsHolding || to == Direction.Common || to == press.Way || !steering.Allowed.Permits(to))
            return;
        press.TurnTo(to);
        if (Skill.IsHeld)
            Hero.Direction = to;
    }

    /// <summary>
    /// Call it in each step. Whoever has pressed in time is spared, and must step, or a press that is held on would
    /// parry the blow. Where he arrives it may charge again.
    /// </summary>
    public void LeaveStruckCell()
    {
        if (
            Hero.ThisGrid is not { } cell
            || !Red.IsHitting(cell)
            || Tap is not { } press
            || steering.Flight.RefugeOf(press) is not { } refuge
        )
            return;
        press.Spend();
        // Otherwise the end of the press would only end the shots, and take the step back, and a hero who charges would
        // stay until then if the way is longer than a step.
        if (Hero.IsHoldChannelActive || Hero.CurrentState == CharacterState.Casting)
            Hero.CancelCasting();
        Skill.BreakOff();
        steering.Errands.Use(refuge, press.Glance);
    }

    /// <summary>The press was meant for something else.</summary>
    public void Abort(Press press)
    {
        if (press == Now)
            steering.FlushInputsAndActions();
    }

    public void Forget()
    {
        if (Now is { } press)
            press.Spend();
        Now = null;
    }

    void DoTap(Press press)
    {
        if (Skill.IsHeld)
            steering.HeldSkill.BreakOff();
        Hero.HideChargeBar(true);
        // A click names the place that the player wants, so it is kept however early it comes.
        if (press.Click is { } click)
            click.Follow(steering.Errands, press.Glance);
        else
            steering.Intents.TryDecide(new(PlayerController.ActionType.Tap, press.Way, press.Glance));
    }
}
