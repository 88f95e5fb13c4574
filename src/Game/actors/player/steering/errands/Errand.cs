using Engine;

/// <summary>
/// Something for which the hero goes by himself, since the player has clicked on it. At each cell he taps the next one,
/// as a key would. Each kind says how it ends.
/// </summary>
/// <param name="goal">The cell to which he goes, or on which he uses or strikes something.</param>
abstract class Errand(PlayerController steering, Grid goal, Glance glance)
{
    /// <summary>The red cell before which he has stopped.</summary>
    Grid? _waitsBefore;

    protected Grid Goal { get; set; } = goal;

    protected Glance Glance => glance;

    /// <summary>The foe whom he follows; null for none.</summary>
    protected virtual Enemy? Quarry => null;

    protected PlayerController Steering => steering;

    protected Player Hero => steering.Hero;

    /// <summary>Call it in each step. False once he has nothing more to do.</summary>
    public bool GoOn()
    {
        // A lesson can hold the hero for a while. Afterwards he goes on, if it lets him go this way.
        if (steering.Allowed.PermitsNoWay)
            return true;
        if (Hero.ThisGrid is not { } cell || !Hero.IsActionEnable() && !Hero.CanInterruptAttackWithMove())
            return true;
        return GoOnFrom(cell);
    }

    /// <summary>The hero stands on that cell, and can step or strike. False once he has nothing more to do.</summary>
    protected virtual bool GoOnFrom(Grid cell)
    {
        if (Goal.StepsTo(cell) > 1)
            return Approach(cell);
        if (!IsReadyFor(Goal, cell))
            return true;
        Finish(cell);
        return false;
    }

    /// <summary>
    /// What he does in the end, from a cell beside the goal. He does it through <see cref="Errands"/>, which ask the
    /// lesson first.
    /// </summary>
    protected abstract void Finish(Grid cell);

    /// <summary>Goes nearer to a goal that isn't beside him yet. False if he has to stop.</summary>
    bool Approach(Grid cell)
    {
        Grid? next = FindNext(cell);
        if (next is not null && (next.GridEntity ?? next.ReservedBy) is Character other)
        {
            // By the time that foe has gone, the player wants something else.
            bool isBarred = Quarry is null && other is Enemy;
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
            steering.Errands.Barrier.Tell(next, Goal, isHunt: Quarry is not null);
        return TryTap(cell, next ?? Goal, isMeant: isOpen || isToldOf) && isOpen;
    }

    /// <summary>Whether the hero can go on now. Only a step may cut short a blow.</summary>
    bool IsReadyFor(Grid? next, Grid cell)
    {
        if (next is not { IsFree: true })
            return Hero.IsActionEnable();
        if (StepIntoRed.IsAllowedAlone(cell, next, hasWaited: next == _waitsBefore))
            return true;
        _waitsBefore = next;
        return false;
    }

    /// <summary>
    /// Taps that cell. False if a lesson forbids it, or if the player doesn't mean it: then the hero only bumps against
    /// it.
    /// </summary>
    protected bool TryTap(Grid cell, Grid next, bool isMeant)
    {
        Direction way = PlayerController.WayTo(cell, next);
        if (!isMeant)
        {
            steering.Errands.Bump(way);
            return false;
        }
        if (!steering.Errands.TryTap(way, glance.OfHero))
            return false;
        // One click means a cracked wall until it is open, also if he was sent to somebody behind it.
        if (next.GridEntity is Wall { CurrentDurability: > 1 } wall)
            steering.Errands.Replace(this, new WallErrand(steering, next, wall, glance));
        return true;
    }

    /// <summary>
    /// The next cell of the way; null if there is none. It is looked for anew at each step, since somebody may have got
    /// in between.
    /// </summary>
    Grid? FindNext(Grid cell)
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
                Quarry,
                new((int)ahead.X, (int)ahead.Y),
                isCareful: true,
                shunned,
                seesPast,
                isFighting: PlayerController.MayFight
            );
    }
}
