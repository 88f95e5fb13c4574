using Engine;

/// <summary>What comes of a press when it ends. <see cref="Wishes"/> do it.</summary>
enum PressEnd
{
    /// <summary>It has had its effect, or another press has replaced it.</summary>
    Nothing,

    /// <summary>
    /// It has led the hero out of the red while it was down. If he has begun to charge by it since, he stops.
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
/// stands here. What happens then, <see cref="Wishes.End"/> says.
/// </summary>
sealed class PressEnds(PlayerController steering)
{
    /// <summary>
    /// The hero charges by a press that lasts for so many seconds, and from then on the mouse can be let go elsewhere
    /// (<see cref="MousePress.IsNewClick"/>). Where a tap may be slower, it can still be one: then that breaks off the
    /// charge.
    /// </summary>
    const float HOLD_THRESHOLD = 0.2f;

    /// <summary>
    /// How long a tap may last where the player may mean to charge. If it ended before the charge begins, a press in
    /// between would come to nothing; if it ended later, each slow tap would show the beginning of a charge.
    /// </summary>
    const float TapSeconds = HOLD_THRESHOLD;

    /// <summary>
    /// A player who hasn't learnt to charge yet, or whose hero has nothing to charge, only presses the key for longer.
    /// </summary>
    public bool MayHold => TutorialManager.Instance.IsHoldInputAllowedInTutorial && Hero.CanHold;

    Player Hero => steering.Hero;

    SkillCharge Skill => steering.Skill;

    /// <summary>Whether a stage of the skill is full. A hero who shoots in place of a charge has none.</summary>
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
        if (press.Spent is SpentBy.Flight or SpentBy.Throw && !press.HasLasted(HandSpeed.SlowTapSeconds))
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
        // A player who has gone on to another press soon forgets where a click was, and to get out of the red each key.
        bool isReplaced = (steering.HeldPresses.Now ?? press) != press,
            isForgotten = isReplaced && (press.IsClick || Hero.IsEndangered);
        return press.Spent is null
            && !press.HasLasted(LongestTap(press))
            && !(isForgotten && press.HasLasted(HandSpeed.SlowTapSeconds));
    }

    /// <summary>
    /// Whether a press may be a step out of the red, where nobody would begin to charge. If that is too new to be seen,
    /// a step may still save the hero, and costs nothing unless a skill is full.
    /// </summary>
    public bool MayLeaveRed(Glance glance) =>
        Hero.ThisGrid is { } cell
        && (glance.MayHaveSeenRed(cell, orGone: true) || Red.Endangers(cell) && !HasSkillReady);

    /// <summary>
    /// For so long that press may last and still be a tap, in seconds. The first of these that is true counts:
    /// <code>
    ///                                                  key    click
    /// nobody can charge: a lesson, a curse, the hero   ever   ever
    /// it may be a step out of the red                  0.42   0.42
    /// the charge is of no use yet                             0.42   or ever, where no foe is left
    /// no foe is left, or he lacks what the skill needs 0.42   0.42
    /// a stage of the skill is full                     0      0      the press lets it go, whoever has charged it
    /// none of these                                    0.2    0.2
    /// </code>
    /// A click may be slower, since it shows where it leads. For one that is forgotten 0.42 is the most
    /// (<see cref="IsTap"/>).
    /// <para>
    /// This is also asked while the press is down, and the answer may change until it ends: for so long a press out of
    /// the red spares the hero (<see cref="Flight"/>), and for so long the mouse doesn't turn him
    /// (<see cref="MousePress.Turn"/>).
    /// </para>
    /// </summary>
    float LongestTap(Press press)
    {
        const float Ever = float.PositiveInfinity;
        // Under a curse the hero may also begin to charge, but only to show it.
        if (!MayHold || KarmaManager.Instance.IsActiveSkillUseBlocked)
            return Ever;
        if (MayLeaveRed(press.Glance))
            return HandSpeed.SlowTapSeconds;
        if (press.IsClick && !Skill.IsOfUse)
            return PlayerController.MayFight ? HandSpeed.SlowTapSeconds : Ever;
        if (!PlayerController.MayFight || !Hero.HasWhatSkillNeeds)
            return HandSpeed.SlowTapSeconds;
        return HasSkillReady ? 0 : TapSeconds;
    }
}
