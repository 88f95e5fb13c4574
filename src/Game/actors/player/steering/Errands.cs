using Engine;

/// <summary>Sends the hero where the player has clicked, or to whom he wants to speak.</summary>
sealed class Errands(PlayerController steering)
{
    /// <summary>The way on which he is; null for none. Each press ends it.</summary>
    public Errand? Current { get; set; }

    public Barrier Barrier { get; } = new();

    Player Hero => steering.Hero;

    double Time => Hero.Clock.RealTime;

    bool MaySend =>
        !steering.Locks.AreShut
        && !steering.IsPressed
        && steering.Allowed.Way != Direction.Common
        && steering.Allowed.Permits(PlayerController.ActionType.Tap);

    /// <summary>Does what the player has clicked on.</summary>
    /// <param name="clickedAt">The real time at which that click began.</param>
    public void Follow(ClickMeaning click, double clickedAt)
    {
        if (click is { Foe: null, HasOpened: false })
            Use(click.Goal, clickedAt);
        else
            Hunt(click.Foe ?? default, clickedAt, click.Goal);
    }

    /// <summary>
    /// Sends the hero to that cell, or to use what stands there. On his own cell he stays where he is.
    /// </summary>
    /// <param name="clickedAt">The real time at which that click began; null for now.</param>
    public void Use(Grid goal, double? clickedAt = null)
    {
        if (MaySend)
            Go(goal, clickedAt ?? Time);
    }

    /// <summary>
    /// Sends the hero to strike a foe once, as soon as he stands beside it. One who was beside him isn't followed, and
    /// for one who has fallen he stays where he is.
    /// </summary>
    /// <param name="clickedAt">The real time at which that click began; null for now.</param>
    /// <param name="stood">The cell on which the foe was struck at then; null for where it is now.</param>
    public void Hunt(Ref<Enemy> foe, double? clickedAt = null, Grid? stood = null)
    {
        if (!MaySend)
            return;
        Grid? goal = foe.Now is { } there ? stood ?? there.ThisGrid : null;
        // Out of the red he steps first, and then he strikes.
        if (!steering.Flight.IsDue)
            steering.Intents.Clear();
        Barrier.ForgetUnlessBefore(goal);
        Current = goal is null ? null : new(steering, goal, foe, clickedAt ?? Time);
        // The next press ends the errand, but he has pressed in time.
        if (goal is not null && Hero.ThisGrid is { } cell && Flight.HasJustBeenTaken(goal, clickedAt ?? Time))
            steering.Flight.NoteBarred(cell, goal, clickedAt ?? Time);
    }

    /// <summary>
    /// Talks to a person beside the hero, as if he had walked into that person. The one in front of him comes first.
    /// </summary>
    public void Speak()
    {
        if (steering.Locks.AreShut || Hero.ThisGrid is not { } cell || !Hero.IsActionEnable())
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
            Current = null;
            Tap(way, Time, Time);
            return;
        }
    }

    /// <summary>A step beside the hero is decided at once, as by a key. All else is an errand.</summary>
    public void Go(Grid goal, double clickedAt)
    {
        Barrier.ForgetUnlessBefore(goal);
        Current = null;
        if (Hero.ThisGrid is { } cell && goal.IsFree && goal.StepsTo(cell) == 1)
        {
            Direction way = PlayerController.WayTo(cell, goal);
            if (MayGo(way))
                Tap(way, clickedAt, clickedAt - Sight.HandSeconds);
            return;
        }
        steering.Intents.Clear();
        Current = new(steering, goal, quarry: null, clickedAt);
    }

    /// <summary>Whether a lesson lets the hero go that way. It hears of that.</summary>
    public bool MayGo(Direction way)
    {
        if (steering.Allowed.Way is null)
            return true;
        if (steering.Allowed.Way != way)
            return false;
        VirtualController.TellSent(way);
        return true;
    }

    /// <summary>Decides on a tap that way, as a key would.</summary>
    public void Tap(Direction way, double clickedAt, double seenAt) =>
        steering.Intents.Decide(new(PlayerController.ActionType.Tap, way, clickedAt, seenAt, IsChosen: true));
}
