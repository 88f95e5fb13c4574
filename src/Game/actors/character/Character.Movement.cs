using System.Numerics;

/// <summary>
/// The one place where a character changes its cell. A step takes the new cell when it begins, gives up the old one
/// halfway, and arrives at its end. If something cuts it short, <see cref="SettleMove"/> tidies up, so that no cell
/// stays taken by a character who has gone on.
/// </summary>
public abstract partial class Character
{
    public SortingOrder SortOrder = SortingOrder.UnderFeature;

    Grid? _blowFrom;

    /// <summary>
    /// The cell on which the character stands. During a blow it is the one from which the blow comes.
    /// </summary>
    public override Grid? ThisGrid
    {
        get => _blowFrom ?? base.ThisGrid;
        protected set => (_blowFrom, base.ThisGrid) = (null, value);
    }

    /// <summary>The cell on which blows, shots and traps find the character.</summary>
    internal virtual Grid? StruckGrid => ThisGrid;

    /// <summary>Whom a hit on that cell finds: nobody who is just leaving it. Null for nobody.</summary>
    internal static Character? StruckOn(Grid? cell) =>
        cell?.GridEntity is Character struck && struck.StruckGrid == cell ? struck : null;

    /// <summary>Whether the character still holds its old cell beside the new one.</summary>
    public virtual bool IsLeavingGrid => PrevGrid is { } old && old != ThisGrid && old.GridEntity == this;

    /// <summary>
    /// Takes the new cell, and breaks what only has to be touched there. If the cell is taken, the character stays on
    /// its old one: <see cref="ThisGrid"/> tells.
    /// </summary>
    public virtual void StartMoveToGrid(Grid newGrid)
    {
        SettleMove();
        Grid? from = ThisGrid;
        if (newGrid == from)
            return;
        ClearWay(newGrid);
        // The cell that it left, or the thing that it touched, may have killed it.
        if (IsDie || !SetGrid(newGrid))
            return;
        PrevGrid = from;
        MoveSystem.IsSticky = false;
    }

    public virtual void ReleasePreviousGrid()
    {
        if (PrevGrid is { } left && IsLeavingGrid)
            Leave(left);
        UpdateSortingOrder();
    }

    public virtual void CompleteMoveToGrid(Grid newGrid)
    {
        newGrid.ReleaseReservation(this);
        if (ThisGrid is { } reached)
            Enter(reached, reached);
    }

    /// <summary>The whole step at once: the new cell is taken, the old one left, and it has arrived.</summary>
    public virtual void TeleportToGrid(Grid? newGrid)
    {
        if (newGrid is null)
            return;
        Grid? from = ThisGrid;
        StartMoveToGrid(newGrid);
        if (ThisGrid == newGrid && from != newGrid)
        {
            ReleasePreviousGrid();
            CompleteMoveToGrid(newGrid);
        }
        Land();
    }

    public virtual void UpdateSortingOrder()
    {
        if (ThisGrid is { } cell)
            Renderer.order = SortOrder.InRow(cell.y);
    }

    /// <summary>Ends a step that goes no further: gives up the old cell, and what was reserved.</summary>
    public void SettleMove()
    {
        // If a blow moves the character, that starts from the cell on which it really stands.
        _blowFrom = null;
        MoveSystem.StopMove();
        if (IsLeavingGrid)
            ReleasePreviousGrid();
        ThisGrid?.ReleaseReservation(this);
    }

    public override bool GridClear()
    {
        _blowFrom = null;
        ThisGrid?.ReleaseReservation(this);
        return base.GridClear();
    }

    /// <summary>
    /// Moves the character from its cell onto another at once. False when that one is taken: then it stays.
    /// </summary>
    internal bool BePushedTo(Grid newGrid)
    {
        if (ThisGrid is not { } from || newGrid == from)
            return false;
        ClearWay(newGrid);
        // Asked before anything changes: if it can't be pushed, a step that has begun goes on.
        if (IsDie || !FitsOn(newGrid))
            return false;
        GridClear();
        MoveSystem.IsSticky = false;
        return SetGrid(newGrid);
    }

    /// <summary>Call it once something has thrown the character elsewhere. Its next steps would lead astray.</summary>
    internal virtual void LoseWay() { }

    /// <summary>Whether the character could stand there if it left its present cell.</summary>
    protected virtual bool FitsOn(Grid grid) => grid.GridEntity is not { } other || other == this;

    /// <summary>Breaks what stands there, if it only has to be touched.</summary>
    protected virtual void ClearWay(Grid newGrid)
    {
        if (newGrid.GridEntity is GridFeature { FeatureBreakType: BreakType.SoftBreakable } feature)
            Touch(feature, WayTo(newGrid));
    }

    protected void Leave(Grid cell)
    {
        cell.GridTile?.OnCharacterLeave(this);
        foreach (GridCover cover in CoversOf(cell))
            cover.OnCharacterLeave(this);
        if (cell.GridEntity == this)
            cell.ClearMainEntity();
    }

    /// <summary>
    /// Tells what lies on the cell that the character has come. False when that has killed it, or sent it elsewhere.
    /// </summary>
    /// <param name="reached">The cell on which the character stands now.</param>
    protected bool Enter(Grid cell, Grid? reached)
    {
        cell.GridTile?.OnCharacterEnter(this);
        foreach (GridCover cover in CoversOf(cell))
        {
            if (ThisGrid != reached)
                return false;
            cover.OnCharacterEnter(this);
        }
        return ThisGrid == reached;
    }

    /// <summary>Puts the picture on the character's cell.</summary>
    internal void Land()
    {
        if (ThisGrid is { } cell)
            Object.Position = PlaceOf(cell);
        LiftSprite(0);
        Shadow.Restore();
    }

    internal static Vector2 PlaceOf(Grid cell) => new(cell.x, cell.y);

    /// <summary>
    /// The way to that cell. The sides count first, unless the character is so wide that the cell lies above or below
    /// it.
    /// </summary>
    Direction WayTo(Grid cell)
    {
        if (ThisGrid is not { } from)
            return Direction.Up;
        if (cell.x < from.x - (data.gridSize.x - 1) / 2)
            return Direction.Left;
        if (cell.x > from.x + data.gridSize.x / 2)
            return Direction.Right;
        return cell.y < from.y ? Direction.Down : Direction.Up;
    }

    /// <summary>A copy, since a cover may go away when it is stepped on.</summary>
    static GridCover[] CoversOf(Grid cell) =>
        cell.GridCovers.Count == 0 ? [] : [.. cell.GridCovers.Where(cover => cover.IsAlive)];
}
