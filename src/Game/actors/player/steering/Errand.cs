using Engine;

/// <summary>
/// A way on which the hero goes by himself, since the player has clicked on a cell, a thing or a foe. At each cell he
/// taps the next one, as a key would. He strikes a foe once, and a cracked wall until it is open.
/// </summary>
/// <param name="quarry">The foe whom he is to strike; null for none. He may have fallen by now.</param>
sealed class Errand(PlayerController steering, Grid goal, Ref<Enemy>? quarry, Glance click)
{
    /// <summary>A foe who stood beside the hero isn't followed: by then the player wants something else.</summary>
    readonly bool _staysBeside = quarry is not null && steering.Hero.ThisGrid?.StepsTo(goal) == 1;

    Ref<Enemy>? _quarry = quarry;

    /// <summary>The cracked wall that he has struck already; null for none.</summary>
    Ref<Wall>? _opens;

    /// <summary>The red cell before which he has stopped.</summary>
    Grid? _waitsBefore;

    /// <summary>The cell to which he goes, or on which he uses or strikes something.</summary>
    public Grid Goal { get; private set; } = goal;

    Player Hero => steering.Hero;

    /// <summary>
    /// The side from which the foe can be struck from that cell; null for none. Large foes cover several.
    /// </summary>
    public static Grid? SideOf(GridEntity foe, Grid from)
    {
        foreach (Vector2Int side in Grid.Sides)
            if (GridRepository.Instance.GetGridAt(from.pos + side) is { } beside && beside.GridEntity == foe)
                return beside;
        return null;
    }

    /// <summary>Call it in each step. False once he has nothing more to do.</summary>
    public bool GoOn()
    {
        // A lesson can hold the hero for a while. Afterwards he goes on, if it lets him go this way.
        if (steering.Allowed.Way == Direction.Common)
            return true;
        if (Hero.ThisGrid is not { } cell || !Hero.IsActionEnable() && !Hero.CanInterruptAttackWithMove())
            return true;
        Enemy? foe = _quarry?.Now;
        if (_quarry is not null && (foe is not { IsDie: false } || _staysBeside && Goal.GridEntity != foe))
            return Miss(cell);
        if (foe is { ThisGrid: { } stands })
            Goal = SideOf(foe, cell) ?? stands;
        return Goal.StepsTo(cell) > 1 ? Approach(foe, cell) : Use(cell, isFoe: foe is not null);
    }

    /// <summary>
    /// The foe has gone. A blow that was meant for him beside the hero strikes the air, as by a key; but nobody who has
    /// to get away is held up by that.
    /// </summary>
    bool Miss(Grid cell)
    {
        if (!_staysBeside || Goal.StepsTo(cell) != 1 || Red.Endangers(cell))
            return false;
        if (!Hero.IsActionEnable())
            return true;
        Direction way = PlayerController.WayTo(cell, Goal);
        if (steering.Errands.MayGo(way))
            steering.Taps.Strike(way);
        return false;
    }

    /// <summary>Uses what is there once, or strikes the wall there until it is open.</summary>
    bool Use(Grid cell, bool isFoe)
    {
        // The hero waits for a gate to open, unless the click was only one blow too many.
        bool waitsForGate = IsGateOpening(Goal) && !Game.Own<HeroBlows>().IsStillStriking;
        if (waitsForGate || !IsReadyFor(Goal, cell))
            return true;
        return Goal != cell
            && (_opens is not { } struck || MayOpen(struck.Now, cell))
            && TryTap(cell, Goal, isMeant: isFoe || !Goal.IsTrapped)
            && GoesOnWith(Goal);
    }

    /// <summary>
    /// Whether the next blow, which costs a pickaxe, opens the wall and is still meant. It isn't when the hero has to
    /// get away, or when the click only went on with a fight.
    /// </summary>
    static bool MayOpen(Wall? wall, Grid cell) =>
        wall is { CurrentDurability: 1 }
        && Wall.IsPaidFor
        && !Red.Endangers(cell)
        && !Game.Own<HeroBlows>().IsStillFighting;

    bool Approach(Enemy? foe, Grid cell)
    {
        Grid? next = FindNext(foe, cell);
        if (next is not null && (next.GridEntity ?? next.ReservedBy) is Character other)
        {
            // By the time that foe has gone, the player wants something else.
            bool isBarred = foe is null && other is Enemy;
            if (isBarred)
                Hero.Bump(PlayerController.WayTo(cell, next));
            return !isBarred;
        }
        if (!IsReadyFor(next, cell))
            return true;
        // Where only a wound or a blow leads on, the hero stops, and the player decides. A second click means that he
        // shall strike.
        bool isOpen = next is { IsTrapped: false, IsFree: true },
            isToldOf = next is not null && next == steering.Errands.Barrier.Cell;
        if (!isToldOf)
            steering.Errands.Barrier.Tell(next, Goal, isHunt: foe is not null);
        return TryTap(cell, next ?? Goal, isMeant: isOpen || isToldOf) && (isOpen || GoesOnWith(next));
    }

    /// <summary>
    /// The next cell of the way; null if there is none. It is looked for anew at each step, since somebody may have got
    /// in between.
    /// </summary>
    Grid? FindNext(Enemy? foe, Grid cell)
    {
        GridRepository cells = GridRepository.Instance;
        System.Numerics.Vector3 ahead = DirUtil.DirectionToVector3(Hero.Direction);
        // From below the hero would hide a low thing, so he comes from another side if he can.
        Grid? below = Goal.GridEntity is IInteractable { IsLow: true } ? cells.GetUnderGrid(Goal) : null;
        return (below is null ? null : Find(shunned: below)) ?? Find() ?? Find(seesPast: true);

        Grid? Find(Grid? shunned = null, bool seesPast = false) =>
            cells.PathSearch.FindHunt(
                cell,
                Goal,
                foe,
                new((int)ahead.X, (int)ahead.Y),
                isCareful: true,
                shunned,
                seesPast,
                isFighting: SeenFoes.MayBeLeft
            );
    }

    /// <summary>
    /// Whether the hero can go on now. Only a step may cut short a blow, and by himself he steps into no danger, unless
    /// he stands in it already.
    /// </summary>
    bool IsReadyFor(Grid? next, Grid cell)
    {
        if (next is not { IsFree: true })
            return Hero.IsActionEnable();
        // What he has waited for lands sooner than what has appeared at his feet since.
        if (!Red.Endangers(next) || Red.Endangers(cell) && next != _waitsBefore)
            return true;
        _waitsBefore = next;
        return false;
    }

    /// <summary>
    /// Taps that cell. False if a lesson forbids it, or if the player doesn't mean it: then the hero only bumps against
    /// it.
    /// </summary>
    bool TryTap(Grid cell, Grid next, bool isMeant)
    {
        Direction way = PlayerController.WayTo(cell, next);
        if (!steering.Errands.MayGo(way))
            return false;
        if (isMeant)
            steering.Errands.Decide(way, click.OfHero);
        else
        {
            Hero.Direction = way;
            Hero.Bump(way);
        }
        return isMeant;
    }

    /// <summary>
    /// Whether the hero has just struck a wall that needs more blows. From now on that is his errand, also if he was
    /// sent to a foe behind it.
    /// </summary>
    bool GoesOnWith(Grid? struck)
    {
        if (struck?.GridEntity is not Wall { CurrentDurability: > 1 } wall)
            return false;
        (Goal, _quarry, _opens) = (struck, null, wall);
        return true;
    }

    static bool IsGateOpening(Grid cell)
    {
        foreach (GridCover cover in cell.GridCovers)
            if (cover is Portal { IsAlive: true, IsOpening: true })
                return true;
        return false;
    }
}
