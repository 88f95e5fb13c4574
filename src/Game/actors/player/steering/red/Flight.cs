using Engine;

/// <summary>
/// Spares a hero whose player has pressed in time to leave the red, though the key, a blow or a step still holds him
/// up: nobody could do more. A flight goes like this:
/// <list type="number">
/// <item>
/// A press leads out of the red. As long as it would be a tap, the hero counts as gone (<see cref="CountsAsOn"/>).
/// </item>
/// <item>If the blow comes down before the press is over, he steps at once (<see cref="StepAtOnce"/>).</item>
/// <item>Else he is sent off when it ends (<see cref="Note"/>), and counts as gone until he can step.</item>
/// <item>He has got to a safe cell (<see cref="NoteArrival"/>). From now on he is hit where he stands.</item>
/// </list>
/// </summary>
sealed class Flight(PlayerController steering)
{
    /// <summary>
    /// For so long after the press a step counts that the hero hasn't taken yet. Else a key that is held down would
    /// save him from each blow.
    /// </summary>
    const float WaitingSeconds = 0.8f;

    /// <summary>
    /// The cells to which the player has sent the hero last, and what he had seen; null once the hero has got to a safe
    /// one. They stay though a foe got there first, and the step became a blow. They also count for red that comes only
    /// afterwards: he was on his way already.
    /// </summary>
    (Grid[] Cells, Glance Glance)? _sentTo;

    /// <summary>
    /// The safe cell on which the hero counts as standing already; null for none, or if something holds him where he
    /// is.
    /// </summary>
    public Grid? CountsAsOn => Hero is { IsEndangered: true, IsHeldFast: false } ? Pressed?.Refuge ?? SentRefuge : null;

    Player Hero => steering.Hero;

    Clock Clock => steering.Clock;

    /// <summary>
    /// The newest press that isn't over yet and leads to a safe cell, with that cell; null for none. If it lasts longer
    /// than a tap, the player wants to charge: the hero stays where he is, and is hit.
    /// </summary>
    (Press Press, Grid Refuge)? Pressed
    {
        get
        {
            IReadOnlyList<Press> down = steering.HeldPresses.Down;
            if (Hero.ThisGrid is { } cell)
                for (int i = down.Count - 1; i >= 0; i--)
                    if (RefugeOf(down[i], cell) is { } refuge)
                        return (down[i], refuge);
            return null;
        }
    }

    /// <summary>The safe cell to which the player has sent the hero a moment ago; null for none.</summary>
    Grid? SentRefuge => _sentTo is (var cells, var glance) && IsRecent(glance) ? Refuge.FirstSafe(cells, glance) : null;

    /// <summary>
    /// Call it in each step: the hero steps out of a blow that comes down before the press is over. Otherwise a press
    /// that is held on would parry it.
    /// </summary>
    public void StepAtOnce()
    {
        if (Hero is not { ThisGrid: { } cell, IsHeldFast: false } || !Red.IsHitting(cell))
            return;
        if (Pressed is not (var press, var refuge) || IsLedOutAlready(press))
            return;
        // A click further away still sends him on when it is let go.
        bool isAllOfIt = press.WishOf(steering)?.LeadsTo(cell) == refuge;
        if (steering.Wishes.TrySend(new UseErrand(steering, refuge, press.Glance)) && isAllOfIt)
            press.Spend(SpentBy.Flight);
    }

    /// <summary>
    /// Call it when the player has decided what the hero is to do, by key or click. Whether that leads to safety is
    /// asked only when the blow lands, since red that lies there now may have gone by then. What leaves him where he is
    /// takes no flight back.
    /// </summary>
    public void Note()
    {
        // An errand waits for a step out of the red. Step by step the player may lead the hero as far as he likes.
        if (steering.Intents.Newest is { } intent)
            Keep(steering.Intents.Goal is { } end && intent.Glance.MayHaveSeenFree(end) ? [end] : [], intent.Glance);
        else if (
            Hero.ThisGrid is { } cell
            && steering.Errands.Current is { } errand
            && errand.LeadsTo(cell) is { } goal
        )
            Keep(Refuge.CellsTowards(goal, cell, errand.Glance), errand.Glance);

        void Keep(Grid[] cells, Glance glance)
        {
            if (cells.Length > 0)
                _sentTo = (cells, glance);
        }
    }

    /// <summary>Call it in each step, once the hero has moved. Foes wait for a moment after a flight.</summary>
    public void NoteArrival()
    {
        // Ice or his own dash may carry him on into other red, and a blow there must hit him.
        if (_sentTo is (var cells, _) && !Hero.IsEndangered && cells.Contains(Hero.ThisGrid))
            _sentTo = null;
        if (Hero is { IsLeavingGrid: true, PrevGrid: { } left } && Red.Endangers(left))
            Game.Own<LastFlight>().Note(Clock);
    }

    Grid? RefugeOf(Press press, Grid cell) =>
        IsRecent(press.Glance) && steering.PressEnds.IsTap(press) && press.WishOf(steering)?.LeadsTo(cell) is { } goal
            ? Refuge.Towards(goal, cell, press.Glance)
            : null;

    /// <summary>Whether a newer press leads him out, but he can't step yet.</summary>
    bool IsLedOutAlready(Press press) =>
        steering.Intents is { LeadsOutOfRed: true, Newest.Glance: var newest }
        && newest.PressedAt > press.Glance.PressedAt;

    bool IsRecent(Glance glance) => !Clock.IsRealOver(glance.PressedAt + WaitingSeconds);
}
