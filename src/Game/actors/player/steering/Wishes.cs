using Engine;

/// <summary>
/// The newest wish of the player counts. Whatever he does comes through here, and this says what becomes of all that he
/// has wanted before: the errand on which the hero is, his charge, and the decisions that wait until he is free
/// (<see cref="Intents"/>). Whoever adds something else that can wait ends it here.
/// </summary>
sealed class Wishes(PlayerController steering)
{
    SkillCharge Skill => steering.Skill;

    /// <summary>
    /// Call it when a press begins, or begins to charge, since it may still become anything, and when the hero has
    /// stopped before something.
    /// </summary>
    public void EndErrand() => steering.Errands.End();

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
    public void Click(ClickMeaning click, Glance glance) => Send(click.ErrandOf(steering, glance));

    /// <summary>
    /// Sends the hero off, in place of all that he was to do. For no errand, and where a lesson keeps him, he only
    /// stops.
    /// </summary>
    public void Send(Errand? errand)
    {
        TakeBack();
        if (errand is not null)
            steering.Errands.Begin(errand);
    }

    /// <summary>
    /// Ends all that he has asked for. Only out of the red the hero still steps first. Call it when the player wants
    /// nothing any more.
    /// </summary>
    public void TakeBack()
    {
        steering.Errands.End();
        Skill.BreakOff();
        if (!steering.Intents.LeadsOutOfRed)
            steering.Intents.Forget();
    }

    /// <summary>
    /// Something else than the player comes between: also what leads out of the red ends, and what the hero has charged
    /// is lost.
    /// </summary>
    /// <param name="keepsErrand">Whether a hero who was sent somewhere goes on afterwards.</param>
    public void Interrupt(bool keepsErrand)
    {
        if (!keepsErrand)
            steering.Errands.End();
        steering.Intents.Forget();
        Skill.Forget();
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
        steering.Intents.Decide(new BufferedSkill(steering.Hero.Direction, press.Glance));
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
