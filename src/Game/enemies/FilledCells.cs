using System.Numerics;
using Engine;

/// <summary>
/// Shades the cells that a large foe fills. Its picture stands behind some of them and reaches up over others, so
/// nobody could tell where to strike it, or how near it is.
/// </summary>
public sealed class FilledCells : TiledSprite
{
    Enemy _foe = null!; // Set when it is created.

    public override void Draw(SpriteList into, in View view)
    {
        // Whoever has vanished to appear elsewhere still holds its cells.
        if (size != Vector2.One && _foe.Renderer is not Figure { IsSeen: false })
            base.Draw(into, view);
    }

    protected override void Created()
    {
        _foe = Object.NeedInParents<Enemy>();
        Vector2Int cells = _foe.data.gridSize;
        size = new(cells.x, cells.y);
    }

    /// <summary>It fills none while it is in the air or below the ground.</summary>
    protected override bool Covers(Vector2 place) => GridRepository.Instance.CellAt(place)?.GridEntity == _foe;
}
