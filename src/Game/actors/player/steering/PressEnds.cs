using Engine;

/// <summary>What comes of a press when it ends. <see cref="Wishes"/> do it.</summary>
enum PressEnd
{
    /// <summary>It has had its effect, or another press has replaced it.</summary>
    Nothing,

    /// <summary>
    /// It has led him out of the red while it was down. If he has begun to charge by it since, he stops.
    /// </summary>
    Done,

    /// <summary>The hero steps, strikes or touches, or does what a click means.</summary>
    Tap,

    /// <summary>He uses the skill that he has charged.</summary>
    Skill,

    /// <summary>He stops striking. Some heroes do that for as long as a press is held, in place of a charge.</summary>
    EndOfBlows,

    /// <summary>It was too long for a tap, and too short for a skill.</summary>
    Fizzle,
}

/// <summary>
/// Says what comes of a press, by how long it was and by what the hero has charged. All that tells a tap from a charge
/// stands here.
/// </summary>
sealed class PressEnds(PlayerController steering)
{
    /// <summary>
    /// The hero charges by a press that lasts for so many seconds. It may still be a tap: then that breaks off the
    /// charge.
    /// </summary>
    const float HOLD_THRESHOLD = 0.2f;

    /// <summary>
    /// How long a tap may last: at least until the hero charges, or a press between the two would come to nothing. It
    /// may be as slow as <see cref="HandSpeed.SlowTapSeconds"/> where nobody means to charge.
    /// </summary>
    const float TapSeconds = HOLD_THRESHOLD;

    /// <summary>
    /// Whoever hasn't learnt to charge yet, or has nothing to charge, only presses the key for longer.
    /// </summary>
    public bool MayHold => TutorialManager.Instance.IsHoldInputAllowedInTutorial && Hero.CanHold;

    Player Hero => steering.Hero;

    SkillCharge Skill => steering.Skill;

    /// <summary>Whether a stage of the skill is full. Who shoots in place of a charge has none to let go.</summary>
    bool HasSkillReady => Skill.CanBeReleased && !Hero.IsHoldChannelActive;

    public static bool IsLongEnoughToCharge(Press press) => press.HasCounted(HOLD_THRESHOLD);

    /// <summary>
    /// What comes of that press if it ends now. While a newer one counts in its place it can only be a tap: see
    /// <see cref="Press.GiveWay"/>.
    /// </summary>
    public PressEnd Of(Press press)
    {
        if (IsTap(press))
            return PressEnd.Tap;
        if (press != steering.HeldPresses.Now)
            return PressEnd.Nothing;
        if (press.Spent == SpentBy.Flight && !press.HasLasted(HandSpeed.SlowTapSeconds))
            return PressEnd.Done;
        if (HasSkillReady)
            return PressEnd.Skill;
        if (Hero.IsHoldChannelActive)
            return PressEnd.EndOfBlows;
        // Also if he was too busy to charge by it.
        bool wasToCharge = Skill.IsHeld || press.Spent is null && IsLongEnoughToCharge(press);
        return wasToCharge ? PressEnd.Fizzle : PressEnd.Nothing;
    }

    /// <summary>Whether that press is a tap if it ends now.</summary>
    public bool IsTap(Press press)
    {
        // Whoever has gone on to a key soon doesn't think of where he had clicked any more.
        bool isForgotten = press.IsClick && (steering.HeldPresses.Now ?? press) != press;
        return press.Spent is null
            && !press.HasLasted(
                isForgotten ? Math.Min(HandSpeed.SlowTapSeconds, TapEndsAfter(press)) : TapEndsAfter(press)
            );
    }

    /// <summary>
    /// Whether a press may be a step out of the red, where nobody would begin to charge. If that is too new to be seen,
    /// a step may still save the hero, and costs nothing unless a skill is full.
    /// </summary>
    public bool MayLeaveRed(Glance glance) =>
        Hero.ThisGrid is { } cell && (glance.MayHaveSeenRed(cell, orGone: true) || Red.Endangers(cell) && !HasSkillReady);

    /// <summary>
    /// A press that lasts for so long is no tap any more. A place where taps are slower gets its line here. This is
    /// also asked while the press is down, and the answer may change until it ends: for so long a press out of the red
    /// spares the hero (<see cref="Flight"/>).
    /// </summary>
    float TapEndsAfter(Press press)
    {
        const float Never = float.PositiveInfinity;
        // He may also hold it under a curse that forbids the skill, but only so that the player sees the curse.
        if (!MayHold || KarmaManager.Instance.IsActiveSkillUseBlocked)
            return Never;
        if (MayLeaveRed(press.Glance))
            return HandSpeed.SlowTapSeconds;
        // A click shows where it leads, so only a charge that is of use already counts for more.
        if (press.IsClick && !Skill.IsOfUse)
            return PlayerController.MayFight ? HandSpeed.SlowTapSeconds : Never;
        // Without foes there is nobody to charge at, and some skills cost what the hero hasn't got.
        if (!PlayerController.MayFight || !Hero.HasWhatSkillNeeds)
            return HandSpeed.SlowTapSeconds;
        // Another press has charged the skill. This one lets it go, in the way in which he looks.
        return HasSkillReady ? 0 : TapSeconds;
    }
}
