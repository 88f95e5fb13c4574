using Engine;

/// <summary>Sends the hero where the player has clicked, or to whom he wants to speak.</summary>
sealed class Errands(PlayerController steering)
{
    /// <summary>The way on which he is; null for none. Each press ends it.</summary>
    public Errand? Current { get; private set; }

    public Barrier Barrier { get; } = new();

    Player Hero => steering.Hero;

    bool MaySend =>
        steering.Listens && !steering.Allowed.PermitsNoWay && steering.Allowed.Permits(PlayerController.ActionType.Tap);

    /// <summary>Call it in each step. Out of the red the hero steps first.</summary>
    public void GoOn()
    {
        if (steering.Intents.LeadsOutOfRed)
            return;
        Errand? errand = Current,
            next = errand?.GoOn();
        // A lesson that hears of his step may have sent him elsewhere.
        if (Current == errand)
            Current = next;
    }

    public void End() => Current = null;

    /// <summary>Whether he is on a way on which the player has sent him after that press had begun.</summary>
    public bool AreNewerThan(Press press) => Current?.Glance.PressedAt > press.Glance.PressedAt;

    /// <summary>Takes up an errand that was ended with everything else.</summary>
    public void Resume(Errand? errand) => Current = errand;

    /// <summary>Sends the hero off, in place of all that he was to do. False where a lesson keeps him.</summary>
    public bool Send(Errand errand)
    {
        if (!MaySend)
            return false;
        steering.Wishes.TakeBack();
        Barrier.ForgetUnlessBefore(errand.Goal);
        steering.Flight.NoteClick(errand.Goal, errand.Glance);
        Current = errand;
        return true;
    }

    /// <summary>
    /// Sends the hero to that cell, or to use what stands there. On his own cell he stays where he is. False where a
    /// lesson keeps him.
    /// </summary>
    public bool GoTo(Grid goal, Glance glance)
    {
        if (!Send(new UseErrand(steering, goal, glance)))
            return false;
        if (Hero.ThisGrid is { } cell && goal.IsFree && goal.StepsTo(cell) == 1)
        {
            // A single step is decided at once, as by a key.
            End();
            TryTap(DirUtil.WayTo(cell, goal), glance);
        }
        return true;
    }

    /// <summary>
    /// Talks to a person beside the hero, as if he had walked into that person. The one in front of him comes first.
    /// </summary>
    public void Speak()
    {
        if (!steering.Listens || Hero.ThisGrid is not { } cell || !Hero.IsActionEnable())
            return;
        foreach (
            Direction way in (ReadOnlySpan<Direction>)
                [Hero.Direction, Direction.Up, Direction.Left, Direction.Right, Direction.Down]
        )
        {
            if (
                !steering.Allowed.Permits(way)
                || GridRepository.Instance.GetGridInDirection(cell, way)?.CheckTileState(MovementType.Ground).Entity
                    is not NamedFeature
            )
                continue;
            steering.Wishes.TakeBack();
            Decide(way, Glance.Now);
            return;
        }
    }

    /// <summary>Taps that way, as a key does. False if a lesson forbids it.</summary>
    public bool TryTap(Direction way, Glance glance)
    {
        if (!TryTellLesson(way))
            return false;
        Decide(way, glance);
        return true;
    }

    /// <summary>Strikes that way, whoever is there, unless a lesson forbids it.</summary>
    public void Swing(Direction way)
    {
        if (TryTellLesson(way))
            steering.Taps.Swing(way);
    }

    /// <summary>Shows that the hero doesn't go on that way, unless a lesson forbids it.</summary>
    public void Bump(Direction way)
    {
        if (!TryTellLesson(way))
            return;
        Hero.Direction = way;
        Hero.Bump(way);
    }

    /// <summary>False if a lesson forbids that way. One that waits for it hears of it, as of a key.</summary>
    bool TryTellLesson(Direction way)
    {
        if (!steering.Allowed.Permits(way))
            return false;
        if (steering.Allowed.Way is not null)
            Game.Own<ScreenPresses>().TellSent(way);
        return true;
    }

    void Decide(Direction way, Glance glance) => steering.Intents.Decide(new SentTap(way, glance));
}
