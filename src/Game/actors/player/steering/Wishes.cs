using Engine;

/// <summary>
/// The newest wish of the player counts. For whatever he does, this says what becomes of all that he has wanted before:
/// the errand on which the hero is, his charge, and the decisions that wait until he is free (<see cref="Intents"/>).
/// </summary>
/// <remarks>
/// An interruption ends even more, and no wish follows: see <see cref="PlayerController.FlushInputsAndActions"/>.
/// </remarks>
sealed class Wishes(PlayerController steering)
{
    SkillCharge Skill => steering.Skill;

    /// <summary>A press begins, or begins to charge. It may still become anything, so only the errand ends.</summary>
    public void Hold() => steering.Errands.End();

    /// <summary>A press is over.</summary>
    public void LetGo(Press press, PressEnd end)
    {
#pragma warning disable CS8524 // Every end has a name, and the compiler asks here for a new one.
        Action<Press>? follow = end switch
        {
            PressEnd.Nothing => null,
            PressEnd.Tap => Tap,
            PressEnd.Skill => UseSkill,
            PressEnd.EndOfBlows => EndBlows,
            PressEnd.Fizzle => FizzleOut,
        };
#pragma warning restore CS8524
        follow?.Invoke(press);
    }

    /// <param name="glance">What the player had seen when he decided on it.</param>
    public void Click(ClickMeaning click, Glance glance)
    {
        // Whoever sends him somewhere has done that.
        if (!click.Follow(steering, glance))
            TakeBack();
    }

    /// <summary>
    /// Ends all that he has asked for. Only out of the red the hero still steps first. Call it when the player wants
    /// something else, or nothing any more.
    /// </summary>
    public void TakeBack()
    {
        steering.Errands.End();
        Skill.BreakOff();
        if (!steering.Intents.LeadsOutOfRed)
            steering.Intents.Forget();
    }

    /// <summary>Of the decisions that wait, <see cref="Intents.Decide"/> says which stay.</summary>
    void Tap(Press press)
    {
        if (press.Click is { } click)
        {
            Click(click, press.Glance);
            return;
        }
        if (!steering.Errands.AreNewerThan(press))
            steering.Errands.End();
        Skill.BreakOff();
        steering.Intents.Decide(new KeyTap(press.HeldWay, press.Glance));
    }

    void UseSkill(Press press)
    {
        steering.Intents.Decide(new BufferedSkill(press.Glance));
        Skill.LetGo();
    }

    void EndBlows(Press press)
    {
        Game.Own<HeroBlows>().Note();
        TakeBack();
    }

    void FizzleOut(Press press)
    {
        // Before the charge ends, since he shows how far it was.
        steering.Hero.FizzleOut();
        TakeBack();
        // The player may have meant a step.
        Game.Own<Sight>().ExpectStep();
    }
}
