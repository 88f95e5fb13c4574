/// <summary>What comes of a press when it ends.</summary>
enum PressEnd
{
    /// <summary>It has had its effect, or another press has replaced it.</summary>
    Nothing,

    /// <summary>The hero steps, strikes or touches, or does what a click means.</summary>
    Tap,

    /// <summary>He uses the skill that he has charged.</summary>
    Skill,

    /// <summary>He stops striking. Some heroes do that for as long as a press is held, in place of a charge.</summary>
    LastBlow,

    /// <summary>It was too long for a tap, and too short for a skill.</summary>
    Fizzle,
}

/// <summary>Says what comes of a press, by how long it was and by what the hero has charged.</summary>
sealed class PressEnds(PlayerController steering)
{
    /// <summary>Not every hand is quick. Only where no foe is left may a click last longer than this.</summary>
    const float SlowTapSeconds = 0.42f;

    /// <summary>Whoever hasn't learnt to charge yet only presses the key for longer.</summary>
    public static bool MayHold => TutorialManager.Instance.IsHoldInputAllowedInTutorial;

    SkillCharge Skill => steering.Skill;

    /// <summary>
    /// What comes of that press if it ends now. Quick hands press the next key before they let go of the last one, and
    /// mean two steps. So a press that another has replaced can still be a tap, but nothing else.
    /// </summary>
    public PressEnd Of(Press press) =>
        IsTap(press) ? PressEnd.Tap
        : press != steering.HeldPress.Now ? PressEnd.Nothing
        : steering.Hero.IsHoldChannelActive ? PressEnd.LastBlow
        : Skill.CanBeReleased ? PressEnd.Skill
        : Skill.IsHeld || !press.IsSpent ? PressEnd.Fizzle
        : PressEnd.Nothing;

    bool IsTap(Press press)
    {
        if (press.IsSpent)
            return false;
        if (!MayHold)
            return true;
        bool isShort = !press.Lasts(SlowTapSeconds);
        // Nobody means to charge there, and a click shows where it leads.
        if (!PlayerController.MayFight)
            return isShort || press.Click is not null && !Skill.IsOfUse;
        // Nobody would begin to charge when something is about to land on the hero.
        if (steering.Hero.ThisGrid is { } cell && press.Glance.MayHaveSeenRed(cell))
            return isShort;
        // A key that goes down while the hero charges takes the charge over: its end lets the skill go, in the way in
        // which he looks. A click shows where it leads, so only a charge that is of use already counts for more.
        return press.Click is null ? !press.IsLong && !Skill.IsHeld : isShort && !Skill.IsOfUse;
    }
}
