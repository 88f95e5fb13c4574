using System.Numerics;
using Engine;

/// <summary>Anything that has its place on a cell.</summary>
public interface IGridEntity : ILiving
{
    Vector2Int GridPosition { get; }
    Vector3 Vector3Pos { get; }
    Grid? ThisGrid { get; }
    Grid? PrevGrid { get; }

    /// <summary>Puts it into the world. False when the cell refuses it.</summary>
    bool Initialize(Grid? newGrid);

    /// <summary>
    /// Takes the cell, but doesn't free the old one. False, and nothing changes, when the cell refuses it.
    /// </summary>
    bool SetGrid(Grid? newGrid);

    bool GridClear();
}
