using Engine;

/// <summary>
/// Something for which the hero goes by himself, since the player has clicked on it. At each cell he taps on the next
/// one, as a key would. Each kind has a class that says how it ends, and <see cref="Wishes.TrySend"/> lets him set out.
/// It may also be made only to find out where it would lead, so its constructor changes nothing.
/// </summary>
/// <param name="goal">The cell to which he goes, or on which he uses or strikes something.</param>
abstract class Errand(PlayerController steering, Grid goal, Glance glance) : IWish
{
    public Grid Goal { get; protected set; } = goal;

    /// <summary>What the player had seen when clicking.</summary>
    public Glance Glance => glance;

    /// <summary>
    /// Whether a single step to the goal is all that he has to do. It is decided at once, as by a key, and the errand
    /// ends with it.
    /// </summary>
    public virtual bool IsOnlyStep => false;

    /// <summary>The foe that he follows or strikes; null for none.</summary>
    public virtual Enemy? Quarry => null;

    public abstract Grid? LeadsTo(Grid from);

    public void TakeBy(Wishes wishes) => wishes.TrySend(this);

    /// <summary>
    /// Whether he gives up what he does in the end once something is about to hit him, since it would only hold him up.
    /// </summary>
    protected abstract bool GivesWayToDanger { get; }

    protected Player Hero => steering.Hero;

    /// <summary>
    /// Call it in each step. Returns the errand with which he goes on: this one, another, or null once he has nothing
    /// more to do.
    /// </summary>
    public Errand? GoOn() => Hero.ThisGrid is { } cell && Hero.IsFreeToStep ? GoOnFrom(cell) : this;

    /// <summary>Like <see cref="GoOn"/>, once the hero can step.</summary>
    /// <param name="cell">The cell on which he stands.</param>
    protected virtual Errand? GoOnFrom(Grid cell) =>
        Goal.StepsTo(cell) > 1 ? Approach(cell)
        : GivesWayToDanger && Hero.IsEndangered ? null
        : Finish(cell);

    /// <summary>
    /// What he does in the end, from a cell beside the goal or on it: <see cref="TapOn"/>, <see cref="Strike"/>,
    /// <see cref="StopBefore"/> or <see cref="Do"/>. They wait until he can, and ask the lesson first. Returns the
    /// errand with which he goes on: this one while he waits, and null once nothing follows.
    /// </summary>
    protected abstract Errand? Finish(Grid cell);

    /// <summary>
    /// Strikes or uses what is on that cell. One click means a cracked wall until it is open, also if he was sent to
    /// somebody behind it.
    /// </summary>
    protected Errand? TapOn(Grid next)
    {
        if (!CanTap(next))
            return this;
        return TryTap(next) && next.GridEntity is Wall { CurrentDurability: > 1 } wall
            ? new WallErrand(steering, next, wall, glance)
            : null;
    }

    /// <summary>Strikes what is on that cell, or the air.</summary>
    protected Errand? Strike(Grid next) => Do(next, steering.Taps.Strike);

    /// <summary>Shows that something bars the way to that cell.</summary>
    protected Errand? StopBefore(Grid next) => Do(next, Bump);

    /// <summary>
    /// Does anything else towards that cell, once his last blow is over, or it would be lost. Nothing that leads him to
    /// another cell: that is what <see cref="TapOn"/> is for.
    /// </summary>
    protected Errand? Do(Grid next, Action<Direction> deed)
    {
        if (!Hero.IsActionEnable())
            return this;
        steering.Wishes.TryDo(next, deed);
        return null;
    }

    /// <summary>
    /// Goes nearer to a goal that isn't beside him yet. The first of these that is true of the next cell says how:
    /// <list type="number">
    /// <item>The quarry is there, and comes nearer by itself: he waits.</item>
    /// <item>It is red, or his last blow has to end first, which only a step may cut short: he waits.</item>
    /// <item>It is free: he steps there.</item>
    /// <item>He has stopped before it already, and the player has sent him that way once more: he breaks it.</item>
    /// <item>
    /// Only a wound or a blow leads on, or nothing does: he stops, and the player decides. By the time another foe has
    /// gone from there, he wants something else.
    /// </item>
    /// </list>
    /// </summary>
    Errand? Approach(Grid cell)
    {
        Grid? next = FindNext(cell);
        if (Quarry is { } quarry && (next?.GridEntity ?? next?.ReservedBy) == quarry)
            return this;
        if (!CanTap(next))
            return this;
        if (next is not null && IsOpen(next))
            return TryTap(next) ? this : null;
        Barrier barrier = steering.Errands.Barrier;
        if (next is not null && next == barrier.Cell)
            return TapOn(next);
        barrier.Tell(next, this);
        return StopBefore(next ?? Goal);
    }

    /// <summary>
    /// The next cell of the way. It is looked for anew at each step, since somebody may have got in between. The first
    /// of these that there is:
    /// <list type="number">
    /// <item>A way that doesn't come from below, where the hero would hide a low thing.</item>
    /// <item>Any way.</item>
    /// <item>What bars his way: of several such things he breaks the one before which he has stopped.</item>
    /// <item>A way past all that can be broken, hurts or may leave.</item>
    /// </list>
    /// </summary>
    /// <returns>Null if no way leads there.</returns>
    Grid? FindNext(Grid cell)
    {
        GridRepository cells = GridRepository.Instance;
        Grid? below = Goal.GridEntity is IInteractable { IsLow: true } ? cells.GetUnderGrid(Goal) : null,
            bar = steering.Errands.Barrier.Cell is { } known && known.StepsTo(cell) == 1 ? known : null;
        Grid? open = (below is null ? null : Find(shunned: below)) ?? Find();
        // Nobody breaks into a corner that he takes for solid wall.
        if (open is not null || RoomController.IsGridInClosedSecretZone(Goal))
            return open;
        return bar ?? Find(seesPast: true);

        Grid? Find(Grid? shunned = null, bool seesPast = false) =>
            cells.PathSearch.FindHunt(
                cell,
                Goal,
                Quarry,
                heading: DirUtil.Turn(new(0, 1), Hero.Direction),
                isCareful: true,
                shunned,
                seesPast,
                isFighting: PlayerController.MayFight
            );
    }

    /// <summary>
    /// Whether the hero can tap on that cell now. Until then he only waits, and nothing is decided: his way may change.
    /// Only a step may cut short a blow.
    /// </summary>
    bool CanTap(Grid? next) =>
        next is not null && IsOpen(next) && Hero.ThisGrid is { } cell
            ? StepIntoRed.IsAllowedAlone(cell, next, isAtFoe: HuntErrand.CellOf(Quarry, next)?.StepsTo(next) == 1)
            : Hero.IsActionEnable();

    /// <summary>
    /// Whether he steps there by himself. That is never a trap, unless he has got into the midst of them: on lava he
    /// would burn on, and from among ice only a slide leads away.
    /// </summary>
    protected bool IsOpen(Grid next) =>
        next.IsFree && (!next.IsTrapped || Hero.ThisGrid is { } cell && (cell.IsTrapped || IceTrap.LiesAround(cell)));

    bool TryTap(Grid next) => steering.Wishes.TryTap(next, glance.OfHero);

    void Bump(Direction way)
    {
        Hero.Direction = way;
        Hero.Bump(way);
    }
}
