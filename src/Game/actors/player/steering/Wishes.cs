using Engine;

/// <summary>
/// The newest wish of the player counts. Whatever he wants comes through here: a press, a decision
/// (<see cref="Intents"/>) or an errand. While the hero doesn't listen, none is taken. Whatever stops him calls one of
/// these, by its cause:
/// <code>
///                                            errand     decisions      charge      presses    what he does
/// TryFollow      a press begins              ends
/// LetGo          a press ends as a tap       ends       go on (5)      ends (2)
/// Send           he wants something else     replaced   end (1)        ends (2)
/// TakeBack       he wants nothing more       ends       end (1)        ends (2)
/// DropForbidden  a lesson forbids it         (3)        end            ends (2)    end
/// Interrupt      play is interrupted         ends (4)   end            ends        end        ends
/// </code>
/// (1) Only out of the red he still steps first. (2) What steps and blows have gained is left. (3) Waits while the
/// lesson allows no way at all, and ends at a step that it forbids. (4) Unless he shall go on afterwards.
/// (5) Several taps may lead out of the red together: <see cref="Intents.Decide"/> says which stay. Something else that
/// can wait gets a column here.
/// </summary>
sealed class Wishes(PlayerController steering)
{
    SkillCharge Skill => steering.Skill;

    /// <summary>
    /// Call it when a press begins, or begins to charge. It may still become anything, so only the errand ends. False
    /// if the press doesn't count: then what was held before goes on, and so does an errand.
    /// </summary>
    public bool TryFollow(Press press)
    {
        if (steering.Listens && steering.Allowed.Permits(press.HeldWay))
        {
            steering.Errands.End();
            return true;
        }
        // It doesn't count afterwards either, or he would step by himself. But where only a lesson forbids the way in
        // which he would charge, a click may still lead him on another one.
        if (!steering.Listens || press.Click is null)
            press.Spend();
        return false;
    }

    /// <summary>A press is over.</summary>
    public void LetGo(Press press, PressEnd end)
    {
#pragma warning disable CS8524 // Every end has a name, and the compiler asks here for a new one.
        Action? follow = end switch
        {
            PressEnd.Nothing => null,
            PressEnd.Tap => () => Tap(press),
            PressEnd.Skill => () => UseSkill(press.Glance),
            PressEnd.EndOfBlows => EndBlows,
            PressEnd.Fizzle => FizzleOut,
        };
#pragma warning restore CS8524
        follow?.Invoke();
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
        if (errand is not null && steering.Listens)
            steering.Errands.Begin(errand);
    }

    public void TakeBack()
    {
        steering.Errands.End();
        Skill.BreakOff();
        if (!steering.Intents.LeadsOutOfRed)
            steering.Intents.Forget();
    }

    /// <summary>Call it in each step, since a lesson can begin at any time.</summary>
    public void DropForbidden()
    {
        bool dropsPress = steering.HeldPresses.TryDropForbidden(),
            dropsDecision = steering.Intents.TryDropForbidden();
        if (dropsPress || dropsDecision)
            Skill.BreakOff();
    }

    /// <param name="keepsErrand">Whether a hero who was sent somewhere goes on afterwards.</param>
    public void Interrupt(bool keepsErrand = false)
    {
        if (!keepsErrand)
            steering.Errands.End();
        steering.HeldPresses.Forget();
        steering.Intents.Forget();
        Skill.Forget();
        Player hero = steering.Hero;
        if (steering.Locks.IsDead)
            hero.CancelCurrentAction();
        // Ice carries him on.
        else if (!hero.MoveSystem.isIceSlipping)
            hero.CancelCurrentActionAndIdle(false, true);
    }

    void Tap(Press press)
    {
        if (press.Click is { } click)
        {
            Click(click, press.Glance);
            return;
        }
        // Not TakeBack: this may be the next of several steps out of the red.
        steering.Errands.End();
        Skill.BreakOff();
        Decide(new KeyTap(press.HeldWay, press.Glance));
    }

    void UseSkill(Glance glance)
    {
        Decide(new BufferedSkill(steering.Hero.Direction, glance));
        Skill.LetGo();
    }

    void EndBlows()
    {
        Game.Own<HeroBlows>().Note();
        TakeBack();
    }

    void FizzleOut()
    {
        // Before the charge ends, since he shows how far it was.
        steering.Hero.FizzleOut();
        TakeBack();
        // The player may have meant a step.
        Game.Own<Sight>().ExpectStep();
    }

    /// <summary>Of the decisions that wait, <see cref="Intents.Decide"/> says which stay.</summary>
    void Decide(BufferedIntent intent)
    {
        if (steering.Listens)
            steering.Intents.Decide(intent);
    }
}
