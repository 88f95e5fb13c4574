/*
 * Ties a thing to a cell without making it the cell's main object. Initialize and SetGrid both go
 * through LieOn, which registers the cover with the cell; GridClear undoes that. Only Initialize
 * also copies the cell's position and sets the drawing order.
 */
using System.Diagnostics.CodeAnalysis;
using System.Numerics;
using Engine;

/// <summary>Lies on a cell without occupying it: portals, traps, pickups. A character can stand on it.</summary>
public abstract class GridCover : Component, IGridEntity, IBlocker
{
    public SortingOrder sortOder = SortingOrder.UnderFeature;

    public virtual Vector2Int GridPosition { get; protected set; }
    public virtual Vector3 Vector3Pos { get; protected set; }
    public virtual Grid? ThisGrid { get; protected set; }
    public virtual Grid? PrevGrid { get; protected set; }

    protected Sprite? thisRenderer { get; private set; }

    public virtual bool SetGrid(Grid? newGrid) => LieOn(newGrid);

    public virtual bool GridClear()
    {
        // PrevGrid stays, so the cell from Initialize is still known afterwards. A second call
        // finds no cell and still returns true.
        ThisGrid?.RemoveGridCover(this);
        ThisGrid = null;
        return true;
    }

    public virtual bool Initialize(Grid? newGrid)
    {
        if (!LieOn(newGrid))
            return false;
        GridPosition = newGrid.pos;
        Vector3Pos = newGrid.vector3Pos;
        PrevGrid = newGrid;
        UpdateSortingOrder();
        return true;
    }

    public virtual void UpdateSortingOrder()
    {
        // In row 3 an UnderFeature gets 10000 - 9 - 30 = 9961, just behind a Feature with 9962.
        if (thisRenderer is not null && ThisGrid is not null)
            thisRenderer.order = sortOder.InRow(ThisGrid.y);
    }

    public abstract void OnCharacterEnter(Character character);
    public abstract void OnCharacterLeave(Character character);

    /// <summary>Whether a step onto this cell, or off it, is allowed.</summary>
    public virtual bool AllowsMove(Grid from, Grid to) => true;

    public virtual bool BlocksMovement(MovementType moveType) => false;

    protected override void Created() => thisRenderer = Object.GetInChildren<Sprite>();

    bool LieOn([NotNullWhen(true)] Grid? newGrid)
    {
        // ThisGrid changes only after the cell accepts the cover, so a refusal leaves it as it
        // was.
        if (newGrid is null || !newGrid.AddGridCover(this))
            return false;
        ThisGrid = newGrid;
        return true;
    }
}
