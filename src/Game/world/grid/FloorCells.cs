using System.Numerics;
using Engine;

/// <summary>
/// One picture repeated on each cell of a square, but never beyond the walls, where nobody can stand.
/// </summary>
public sealed class FloorCells : TiledSprite
{
    protected override bool Covers(Vector2 place) => GridRepository.Instance.CellAt(place)?.GridTile is not null;
}
