using System.Numerics;
using Engine;

/// <summary>
/// Errands: after a click on a foe, a thing or a cell the hero goes there by himself, step by step as keys would lead
/// him. Pressing a key ends the errand, and so does everything that ends a press.
/// </summary>
public partial class PlayerController
{
    /// <summary>The cell to which the hero is on his way; null for none.</summary>
    Grid? _errand;

    /// <summary>The foe that the hero is to strike, wherever it goes; null for none.</summary>
    Ref<Enemy>? _quarry;

    /// <summary>
    /// The hero stood beside the cell when it was clicked on, so the player has decided on this very step.
    /// </summary>
    bool _isOneStep;

    /// <summary>
    /// The cracked wall that the hero has struck on this errand. One click on it means the wall until it is open.
    /// </summary>
    Ref<Wall>? _opens;

    /// <summary>The real time at which the player has sent the hero.</summary>
    double _sentAt;

    /// <summary>The red cell before which the hero has stopped on this errand.</summary>
    Grid? _waitsBefore;

    /// <summary>
    /// What the player was told to break because it bars the way, and the cell to which that way led.
    /// </summary>
    (Ref<GridFeature> Thing, Grid? Goal) _bar;

    /// <summary>The cell of what bars the way to where the player has sent the hero last; null for none.</summary>
    internal Grid? Bar => _bar.Thing.Now?.ThisGrid;

    public bool IsOnErrand => _errand is not null;

    /// <summary>
    /// The free cell beside him to which the player has sent the hero, while a blow or a step still holds him up; null
    /// for none.
    /// </summary>
    internal Grid? NextStep =>
        _isOneStep
        && _quarry is null
        && _errand is { IsFree: true } goal
        && !Hero.IsActionEnable()
        && _restrictedDirection is null
            ? goal
            : null;

    /// <summary>
    /// Sends the hero to that cell, or to use what stands there. On his own cell he stays where he is.
    /// </summary>
    /// <param name="clickedAt">The real time at which that click began; null for now.</param>
    public void Use(Grid goal, double? clickedAt = null) => Send(goal, null, clickedAt);

    /// <summary>
    /// Sends the hero to strike a foe once, as soon as he stands beside it. One who was beside him isn't followed.
    /// </summary>
    /// <param name="clickedAt">The real time at which that click began; null for now.</param>
    /// <param name="stood">The cell on which the foe was struck at then; null for where it is now.</param>
    public void Hunt(Ref<Enemy> foe, double? clickedAt = null, Grid? stood = null) =>
        Send(foe.Now is { } there ? stood ?? there.ThisGrid : null, foe, clickedAt);

    /// <summary>
    /// Like <see cref="FlushInputsAndActions"/>, but a hero who was sent somewhere goes on as soon as he can.
    /// </summary>
    public void Halt()
    {
        Grid? goal = _errand;
        FlushInputsAndActions();
        _errand = goal;
    }

    /// <summary>
    /// The cell beside the given one on which the foe can be struck from there; null for none. Large foes cover several
    /// cells.
    /// </summary>
    internal static Grid? SideOf(Enemy foe, Grid from)
    {
        foreach (Vector2Int side in Grid.Sides)
            if (GridRepository.Instance.GetGridAt(from.pos + side) is { } beside && beside.GridEntity == foe)
                return beside;
        return null;
    }

    void Send(Grid? goal, Ref<Enemy>? quarry, double? clickedAt)
    {
        if (IsInputBlocked() || _pressedAt is not null)
            return;
        if (_restrictedDirection == Direction.Common || _restrictedActionType == ActionType.HoldAndRelease)
            return;
        if (goal != _bar.Goal)
            _bar = default;
        _errand = goal;
        _sentAt = clickedAt ?? Clock.RealTime;
        _quarry = quarry;
        _opens = null;
        _waitsBefore = null;
        _isOneStep =
            goal is not null
            && Hero.ThisGrid is { } cell
            && GridRepository.Instance.GetManhattanDistance(cell, goal) <= 1;
        _isSent = true;
        if (quarry is null || !IsDodgeDue)
            _bufferedIntent = null;
    }

    /// <summary>
    /// A press ends the errand, but a step that was clicked on before still comes, as it would after a key. Otherwise
    /// whoever clicks out of danger and charges at once would stay there.
    /// </summary>
    void KeepNextStep()
    {
        if (NextStep is { } next && Hero.ThisGrid is { } cell)
            Decide(new(ActionType.Tap, WayTo(cell, next)), _sentAt);
    }

    void GoOn(Grid goal)
    {
        // A lesson can hold the hero for a while. Afterwards he goes on, if it lets him go this way.
        if (_restrictedDirection == Direction.Common)
            return;
        Enemy? foe = _quarry?.Now;
        if (_quarry is not null)
        {
            // The click or a blow may have lasted until the foe beside him had gone.
            bool hasLeftSide = _isOneStep && goal.GridEntity != foe;
            if (foe is not { IsDie: false, ThisGrid: { } stands } || hasLeftSide)
            {
                _errand = null;
                return;
            }
            goal = stands;
        }
        if (Hero.ThisGrid is not { } cell || !Hero.IsActionEnable() && !Hero.CanInterruptAttackWithMove())
            return;
        if (foe is not null)
            goal = SideOf(foe, cell) ?? goal;
        if (GridRepository.Instance.GetManhattanDistance(cell, goal) > 1)
            Approach(goal, foe, cell);
        else
            UseFrom(cell, goal, isFoe: foe is not null);
    }

    /// <summary>Uses the cell once, or strikes the wall there until it is open.</summary>
    void UseFrom(Grid cell, Grid goal, bool isFoe)
    {
        // The hero waits for a gate to open, unless the click was only one blow too many.
        if (IsGateOpening(goal) && !Game.Own<HeroBlows>().IsStillStriking)
            return;
        // A single step was the player's own decision, even into danger.
        bool isOwnStep = _isOneStep && goal.IsFree;
        if (!isOwnStep && !IsReadyFor(goal, cell))
            return;
        _errand = null;
        if (goal != cell && (_opens is not { } struck || MayOpen(struck.Now, cell)))
            Press(cell, goal, isMeant: isFoe || _isOneStep || !goal.IsTrapped);
    }

    /// <summary>
    /// Whether the next blow opens the wall and is still meant. It isn't when the hero has to get away, or when the
    /// click only went on with a fight.
    /// </summary>
    static bool MayOpen(Wall? wall, Grid cell) =>
        wall is { CurrentDurability: 1 }
        && Wall.IsPaidFor
        && !Red.LiesOn(cell)
        && !Game.Own<HeroBlows>().IsStillFighting;

    void Approach(Grid goal, Enemy? foe, Grid cell)
    {
        GridRepository cells = GridRepository.Instance;
        Vector3 ahead = DirUtil.DirectionToVector3(Hero.Direction);
        // From below the hero would hide a low thing, so he comes from another side if he can.
        Grid? below = goal.GridEntity is IInteractable { IsLow: true } ? cells.GetUnderGrid(goal) : null;
        // The way is looked for anew at each step, since somebody may have got in between.
        Grid? next = Find(shunned: below);
        if (next is null && below is not null)
            next = Find(shunned: null);
        next ??= Find(shunned: null, seesPast: true);
        if (next is not null && (next.GridEntity ?? next.ReservedBy) is Character other)
        {
            // By the time that foe has gone, the player wants something else.
            if (foe is null && other is Enemy)
            {
                _errand = null;
                Hero.Bump(WayTo(cell, next));
            }
            return;
        }
        if (!IsReadyFor(next, cell))
            return;
        // Where only a wound or a blow leads on, the hero stops, and the player decides. A second click means that he
        // shall strike.
        bool isOpen = next is { IsTrapped: false, IsFree: true },
            isToldOf = next is not null && next == Bar;
        if (!isOpen)
            _errand = null;
        if (!isToldOf)
            TellWhatBars(next, goal, foe);
        Press(cell, next ?? goal, isMeant: isOpen || isToldOf);

        Grid? Find(Grid? shunned, bool seesPast = false) =>
            cells.PathSearch.FindHunt(
                cell,
                goal,
                foe,
                new((int)ahead.X, (int)ahead.Y),
                isCareful: true,
                shunned,
                seesPast,
                isFighting: ClickedFoes.MayBeLeft
            );
    }

    /// <summary>
    /// Shows a message over the goal if no way leads there, or over what stands before the hero if he can break it. A
    /// wall needs no words, and neither does a foe, who may still come nearer.
    /// </summary>
    void TellWhatBars(Grid? next, Grid goal, Enemy? foe)
    {
        if (next?.GridEntity is GridFeature bar)
        {
            _bar = (bar, goal);
            Tell("UI_Way_Barred", next);
        }
        else if (
            next is null
            && foe is null
            && (SeenThings.LookOf(goal) ?? goal.GridEntity?.Object.GetInChildren<Sprite>()) is { IsActive: true }
        )
            Tell("UI_No_Way", goal);

        static void Tell(string words, Grid over) =>
            InGameMessageManager.Instance.ShowLocalizedMessage(words, over.vector3Pos, InGameMessageManager.Warning);
    }

    /// <summary>
    /// Whether the hero can go on now. Only a step may cut short a blow, and on an errand he steps into no danger,
    /// unless he stands in it already.
    /// </summary>
    bool IsReadyFor(Grid? next, Grid cell)
    {
        if (next is not { IsFree: true })
            return Hero.IsActionEnable();
        // What he has waited for lands sooner than what has appeared at his feet since.
        if (!Red.LiesOn(next) || Red.LiesOn(cell) && next != _waitsBefore)
            return true;
        _waitsBefore = next;
        return false;
    }

    /// <summary>
    /// Decides on a tap that way, as a key would, if the player means that cell. Otherwise the hero only bumps against
    /// it.
    /// </summary>
    void Press(Grid cell, Grid next, bool isMeant)
    {
        Direction way = WayTo(cell, next);
        if (_restrictedDirection is { } only)
        {
            if (only != way)
            {
                _errand = null;
                return;
            }
            VirtualController.TellSent(way);
        }
        if (isMeant)
        {
            Decide(new(ActionType.Tap, way), _sentAt);
            // From now on the errand is the wall, also for a hero who was sent to a foe behind it.
            if (next.GridEntity is Wall { CurrentDurability: > 1 } wall)
                (_errand, _quarry, _opens) = (next, null, wall);
        }
        else
        {
            Hero.Direction = way;
            Hero.Bump(way);
        }
    }

    internal static Direction WayTo(Grid cell, Grid next) =>
        ConvertInputToDirection(new(next.x - cell.x, next.y - cell.y));

    static bool IsGateOpening(Grid cell)
    {
        foreach (GridCover cover in cell.GridCovers)
            if (cover is Portal { IsAlive: true, IsOpening: true })
                return true;
        return false;
    }
}
