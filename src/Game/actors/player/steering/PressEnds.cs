using Engine;

/// <summary>What comes of a press when it ends. <see cref="Wishes"/> do it.</summary>
enum PressEnd
{
    /// <summary>It has had its effect, or another press has replaced it.</summary>
    Nothing,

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
    /// A press that lasts for so many seconds begins to charge. How long eye and hand need before a press is another
    /// matter: see <see cref="Glance"/>.
    /// </summary>
    const float HOLD_THRESHOLD = 0.2f;

    /// <summary>Not every hand is quick: where nobody means to charge, a tap may last for so long.</summary>
    const float SlowTapSeconds = HOLD_THRESHOLD + 0.22f;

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
    /// What comes of that press if it ends now. Quick hands press the next key before they let go of the last one, and
    /// mean two steps. So a press that another has replaced can still be a tap, but nothing else.
    /// </summary>
    public PressEnd Of(Press press) =>
        IsTap(press) ? PressEnd.Tap
        : press != steering.HeldPresses.Now ? PressEnd.Nothing
        : HasSkillReady ? PressEnd.Skill
        : Hero.IsHoldChannelActive ? PressEnd.EndOfBlows
        // Also if he was too busy to charge by it.
        : Skill.IsHeld || press is { IsSpent: false, ReplacedAfter: null } ? PressEnd.Fizzle
        : PressEnd.Nothing;

    /// <summary>Whether that press is a tap if it ends now.</summary>
    public bool IsTap(Press press) =>
        !press.IsSpent
        && !press.HasLasted(TapEndsAfter(press))
        && (press.ReplacedAfter is not { } seconds || IsTapDespiteNewer(press, seconds));

    /// <summary>
    /// Whether the mouse sends the hero to that safe cell if it is let go there now, though he may have charged by it
    /// for long. Whoever has to get away doesn't wait for his skill.
    /// </summary>
    /// <param name="isChosen">
    /// Whether the mouse has come to that cell since the press began. One that has only drifted is maybe on the face of
    /// a foe.
    /// </param>
    public bool IsFlight(Grid refuge, bool isChosen)
    {
        if (isChosen)
            return true;
        // A charge that would hit somebody now counts for more.
        bool wouldHit = Skill.IsOfUse && Hero.ReachesFoe;
        // Two steps away a mouse that rests may be on the face of a foe.
        return !wouldHit && Hero.ThisGrid?.StepsTo(refuge) == 1;
    }

    /// <summary>Whether a press is still a tap though a newer one has replaced it after so many seconds.</summary>
    bool IsTapDespiteNewer(Press press, double seconds)
    {
        const float SlipSeconds = 0.05f;
        // Two that begin at nearly the same time are a slip of the finger: only the later one counts.
        if (seconds < SlipSeconds - Clock.Slack)
            return false;
        // Whoever steps by a key during a click means both, but soon he doesn't think of where he had clicked any more.
        if (press.Click is not null)
            return !press.HasLasted(SlowTapSeconds);
        // Once the newer one is over, this one counts again. But two fingers that leave together mean one step.
        return press != steering.HeldPresses.Now;
    }

    /// <summary>
    /// A press that lasts for so long is no tap any more. That depends on where the hero is: in the red, where nobody
    /// would begin to charge, in a room without foes, or in a fight.
    /// </summary>
    float TapEndsAfter(Press press)
    {
        const float Never = float.PositiveInfinity;
        // He may also hold it under a curse that forbids the skill, but only so that the player sees the curse.
        bool mayCharge = MayHold && !KarmaManager.Instance.IsActiveSkillUseBlocked;
        // A click shows where it leads, so only a charge that is of use already counts for more.
        bool isClearClick = press.Click is not null && !Skill.IsOfUse;
        return !mayCharge ? Never
            : Hero.ThisGrid is { } cell && press.Glance.MayHaveSeenRed(cell) ? SlowTapSeconds
            : isClearClick && !PlayerController.MayFight ? Never
            : isClearClick || !PlayerController.MayFight ? SlowTapSeconds
            // Another press has charged the skill. This one lets it go, in the way in which he looks.
            : HasSkillReady ? 0
            : HOLD_THRESHOLD;
    }
}
