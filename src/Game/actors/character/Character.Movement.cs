using System.Numerics;

/// <summary>
/// The one place where a character changes its cell. A step takes the new cell at its start, leaves the old one at half
/// time and arrives at its end. Whatever cuts it short settles it, so that no cell keeps somebody who has gone on.
/// </summary>
public abstract partial class Character
{
    public SortingOrder SortOrder = SortingOrder.UnderFeature;

    Grid? _blowFrom;

    /// <summary>During a blow the cell that the blow comes from.</summary>
    public override Grid? ThisGrid
    {
        get => _blowFrom ?? base.ThisGrid;
        protected set => (_blowFrom, base.ThisGrid) = (null, value);
    }

    /// <summary>Halfway between two cells it holds both.</summary>
    public virtual bool IsLeavingGrid => PrevGrid is { } old && old != ThisGrid && old.GridEntity == this;

    /// <summary>
    /// Breaks what only has to be touched. When the cell is still taken it stays where it is: look at
    /// <see cref="ThisGrid"/>.
    /// </summary>
    public virtual void StartMoveToGrid(Grid newGrid)
    {
        SettleMove();
        Grid? from = ThisGrid;
        if (newGrid == from)
            return;
        ClearWay(newGrid);
        // The cell that it left, or the thing that it touched, may have killed it.
        if (!IsDie && SetGrid(newGrid))
            PrevGrid = from;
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

    /// <summary>Ends a step that goes no further: the old cell is free, and nothing stays reserved.</summary>
    public void SettleMove()
    {
        // A blow that moves it leaves the cell on which it really stands.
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

    /// <summary>Off its cell and onto another at once. False, and it stays, when that one is taken.</summary>
    internal bool BePushedTo(Grid newGrid)
    {
        if (IsDie || ThisGrid is not { } from || newGrid == from)
            return false;
        ClearWay(newGrid);
        // Asked before it leaves anything: the step that it is in goes on if it can't be pushed.
        if (IsDie || !FitsOn(newGrid))
            return false;
        GridClear();
        return SetGrid(newGrid);
    }

    /// <summary>Whether it could stand there if it left where it stands.</summary>
    protected virtual bool FitsOn(Grid grid) => grid.GridEntity is not { } other || other == this;

    /// <summary>Breaks what only has to be touched.</summary>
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

    /// <summary>False when something on the cell has killed it, or sent it elsewhere.</summary>
    /// <param name="reached">Where it stands now.</param>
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

    /// <summary>The picture goes where the cell is.</summary>
    internal void Land()
    {
        if (ThisGrid is { } cell)
            Object.Position = PlaceOf(cell);
        LiftSprite(0);
    }

    internal static Vector2 PlaceOf(Grid cell) => new(cell.x, cell.y);

    /// <summary>To the side first, unless it is so wide that the cell lies before or behind it.</summary>
    Direction WayTo(Grid cell) =>
        ThisGrid is not { } from ? Direction.Up
        : cell.x < from.x - (data.gridSize.x - 1) / 2 ? Direction.Left
        : cell.x > from.x + data.gridSize.x / 2 ? Direction.Right
        : cell.y < from.y ? Direction.Down
        : Direction.Up;

    /// <summary>A copy, since a cover may go away when it is stepped on.</summary>
    static GridCover[] CoversOf(Grid cell) =>
        cell.GridCovers.Count == 0 ? [] : [.. cell.GridCovers.Where(cover => cover.IsAlive)];
}
