using System.Numerics;
using Engine;

/// <summary>
/// The errands of a hero: he goes to a foe, a thing or a cell that was pressed, step by step as keys would lead him
/// there. The first key that is pressed ends his errand, and so does all that ends a press.
/// </summary>
public partial class PlayerController
{
    Grid? _errand;

    /// <summary>The foe that the hero is to strike, wherever it goes; null for none.</summary>
    Ref<Enemy>? _quarry;

    /// <summary>The hero stood beside the cell when it was pressed, so the player knows what lies there.</summary>
    bool _isOneStep;

    /// <summary>What the player was told to break, and the cell that he had pressed.</summary>
    (Ref<GridFeature> Thing, Grid? Goal) _bar;

    /// <summary>The cell of what bars the way to where the player has sent the hero last; null for none.</summary>
    internal Grid? Bar => _bar.Thing.Now?.ThisGrid;

    public bool IsOnErrand => _errand is not null;

    /// <summary>A lesson says where the hero may go, or how.</summary>
    bool IsRestricted => _restrictedDirection is not null || _restrictedActionType is not null;

    /// <summary>Sends the hero against whatever is there, so that he uses it. His own cell lets him stay.</summary>
    public void Use(Grid goal) => Send(goal, null);

    /// <summary>Sends the hero to strike a foe once, as soon as he stands beside it.</summary>
    public void Hunt(Ref<Enemy> foe) => Send(foe.Now?.ThisGrid, foe);

    /// <summary>
    /// As <see cref="FlushInputsAndActions"/>, but a hero who was sent somewhere goes on once he may.
    /// </summary>
    public void Halt()
    {
        Grid? goal = _errand;
        FlushInputsAndActions();
        _errand = goal;
    }

    /// <summary>The cell beside that one where the foe can be struck. Large foes cover several.</summary>
    internal static Grid? SideOf(Enemy foe, Grid from)
    {
        foreach (Vector2Int side in Grid.Sides)
            if (GridRepository.Instance.GetGridAt(from.pos + side) is { } beside && beside.GridEntity == foe)
                return beside;
        return null;
    }

    void Send(Grid? goal, Ref<Enemy>? quarry)
    {
        if (IsInputBlocked() || _pressedAt is not null)
            return;
        if (_restrictedDirection == Direction.Common || _restrictedActionType == ActionType.HoldAndRelease)
            return;
        if (goal != _bar.Goal)
            _bar = default;
        _errand = goal;
        _quarry = quarry;
        _isOneStep =
            goal is not null
            && Hero.ThisGrid is { } cell
            && GridRepository.Instance.GetManhattanDistance(cell, goal) <= 1;
        _isSent = true;
        _bufferedIntent = null;
    }

    void GoOn(Grid goal)
    {
        // While a lesson holds him he waits, and goes on if that is what it lets him do.
        if (_restrictedDirection == Direction.Common)
            return;
        Enemy? foe = _quarry?.Now;
        if (_quarry is not null)
        {
            if (foe is not { IsDie: false, ThisGrid: { } stands })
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

    /// <summary>Uses the cell once. A second blow, which may cost a pickaxe, takes a second press.</summary>
    void UseFrom(Grid cell, Grid goal, bool isFoe)
    {
        // He waits for a gate, unless the press was only one more blow.
        if (IsGateOpening(goal) && !Game.Own<HeroBlows>().StillStrike)
            return;
        // A single step is the player's own decision, wherever it leads.
        bool isOwnStep = _isOneStep && goal.IsFree;
        if (!isOwnStep && !IsReadyFor(goal, cell))
            return;
        _errand = null;
        if (goal != cell)
            Press(cell, goal, isMeant: isFoe || _isOneStep || !goal.IsTrapped);
    }

    void Approach(Grid goal, Enemy? foe, Grid cell)
    {
        GridRepository cells = GridRepository.Instance;
        Vector3 ahead = DirUtil.DirectionToVector3(Hero.Direction);
        Grid? before = goal.GridEntity is IInteractable { IsLow: true } ? cells.GetUnderGrid(goal) : null;
        // The way is looked for at each step: somebody may have come between.
        Grid? next = Find(before) ?? (before is null ? null : Find(null)) ?? Find(null, seesPast: true);
        if ((next?.GridEntity ?? next?.ReservedBy) is Character || !IsReadyFor(next, cell))
            return;
        // Whether the way is worth a wound or a blow the player decides himself, once the hero stands before it. By a
        // second press he wants the blow.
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
                seesPast
            );
    }

    /// <summary>
    /// Says over the thing that was pressed that no way leads there, or over what stands before the hero that he can
    /// break it. A wall alone speaks for itself, and a foe may come by itself.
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
    /// A step may break off a blow, nothing else does. By himself he goes into nothing that is about to come down.
    /// </summary>
    bool IsReadyFor(Grid? next, Grid cell) =>
        next is { IsFree: true } ? !DangerArea.LiesOn(next) || DangerArea.LiesOn(cell) : Hero.IsActionEnable();

    /// <summary>
    /// Presses that way as a key would, if the cell was meant. Otherwise the hero only bumps against it.
    /// </summary>
    void Press(Grid cell, Grid next, bool isMeant)
    {
        Direction way = ConvertInputToDirection(new(next.x - cell.x, next.y - cell.y));
        if (IsRestricted)
        {
            if (_restrictedDirection is { } only && only != way)
            {
                _errand = null;
                return;
            }
            VirtualController.TellSent(way);
        }
        if (isMeant)
            _bufferedIntent = new(ActionType.Tap, way);
        else
        {
            Hero.Direction = way;
            Hero.Bump(way);
        }
    }

    static bool IsGateOpening(Grid cell)
    {
        foreach (GridCover cover in cell.GridCovers)
            if (cover is Portal { IsAlive: true, IsOpening: true })
                return true;
        return false;
    }
}
