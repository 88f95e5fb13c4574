/*
 * Ties a piece of ground to one cell, with a link in each direction. Initialize claims the cell
 * through Take and copies its position only if that succeeds; SetGrid claims without copying, and
 * GridClear frees the cell.
 */
using System.Diagnostics.CodeAnalysis;
using System.Numerics;
using Engine;

/// <summary>The ground of a cell.</summary>
public abstract class GridTile : Component, IGridEntity
{
    public TerrainType terrainType;

    public virtual Vector2Int GridPosition { get; protected set; }
    public virtual Vector3 Vector3Pos { get; protected set; }

    /// <summary>Stays set after <see cref="GridClear"/>, since a tile never moves.</summary>
    public virtual Grid? ThisGrid { get; protected set; }
    public virtual Grid? PrevGrid { get; protected set; }

    public TerrainType ThisTerrainType
    {
        get => terrainType;
        protected set => terrainType = value;
    }

    /// <summary>
    /// Doesn't follow from terrainType, so a subclass that turns into a hole must override it too.
    /// </summary>
    public virtual bool IsWalkable => true;
    public virtual bool IsFlyable => true;

    public virtual bool SetGrid(Grid? newGrid) => Take(newGrid);

    public virtual bool GridClear()
    {
        // By now the cell may hold another tile, which must stay.
        if (ThisGrid?.GridTile == this)
            ThisGrid.GridTile = null;
        return true;
    }

    public virtual bool Initialize(Grid? newGrid)
    {
        if (!Take(newGrid))
            return false;
        GridPosition = newGrid.pos;
        Vector3Pos = newGrid.vector3Pos;
        PrevGrid = newGrid;
        return true;
    }

    public virtual void OnCharacterEnter(Character character) { }

    public virtual void OnCharacterLeave(Character character) { }

    /// <summary>
    /// Fails on null or a cell that has a tile, even this one, and then changes nothing.
    /// </summary>
    bool Take([NotNullWhen(true)] Grid? newGrid)
    {
        if (newGrid is not { GridTile: null })
            return false;
        ThisGrid = newGrid;
        newGrid.GridTile = this;
        return true;
    }
}

/// <summary>
/// Values run from 0 without gaps, so another terrain would take 4 and move Total to 5.
/// </summary>
public enum TerrainType
{
    Normal = 0,
    Ice = 1,
    WoodTrap = 2,
    Hole = 3,

    /// <summary>The number of terrains, not a terrain itself.</summary>
    Total = 4,
}
