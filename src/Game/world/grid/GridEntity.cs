using System.Diagnostics.CodeAnalysis;
using System.Numerics;
using Engine;

/// <summary>What occupies a cell: characters and features. At most one stands on each.</summary>
public abstract class GridEntity : Component, IGridEntity, IBlocker
{
    public Direction direction = Direction.Down;

    /// <summary>Where the entity was placed. Later steps don't change it.</summary>
    public virtual Vector2Int GridPosition { get; protected set; }
    public virtual Vector3 Vector3Pos { get; protected set; }
    public virtual Grid? ThisGrid { get; protected set; }

    /// <summary>The cell before this one; during a step the one that is being left.</summary>
    public virtual Grid? PrevGrid { get; protected set; }

    public virtual Direction Direction
    {
        get => direction;
        set => direction = value;
    }

    public virtual bool Initialize(Grid? newGrid)
    {
        if (!SetGrid(newGrid))
            return false;
        PrevGrid = newGrid;
        GridPosition = newGrid.pos;
        return true;
    }

    /// <summary>False for every occupied cell, even if it is this entity itself that stands there.</summary>
    public virtual bool SetGrid([NotNullWhen(true)] Grid? newGrid)
    {
        if (newGrid is null || newGrid.HasMainObject())
            return false;
        ThisGrid = newGrid;
        Vector3Pos = newGrid.vector3Pos;
        newGrid.GridEntity = this;
        return true;
    }

    public virtual bool GridClear()
    {
        Leave(ThisGrid);
        Leave(PrevGrid);
        ThisGrid = PrevGrid = null;
        return true;
    }

    public virtual bool BlocksMovement(MovementType moveType) => true;

    void Leave(Grid? grid)
    {
        if (grid?.GridEntity == this)
            grid.ClearMainEntity();
    }
}
