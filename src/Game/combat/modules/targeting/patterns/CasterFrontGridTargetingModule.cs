/*
 * Targets a block of cells that starts just past the caster's body on the side he looks to. The
 * offsets are computed from his direction and his size, and those for which the map has a cell are
 * collected row by row, the nearest row first.
 */
using System.Numerics;

/// <summary>The cells in front of the caster, beyond those that he covers himself.</summary>
public sealed class CasterFrontGridTargetingModule : BaseTargetingModule
{
    public int width = 3,
        depth = 1;

    public override TargetingResult? FindTargets(TargetingContext context)
    {
        if (EntityOf(context.caster) is not Character { ThisGrid: { } middle } caster)
            return null;
        Vector3 looks = DirUtil.DirectionToVector3(caster.Direction);
        // Swapping the two parts turns the way onto the other axis: (1, 0) gives (0, 1), and (0,
        // -1) gives (-1, 0).
        Vector2Int way = new((int)looks.X, (int)looks.Y),
            side = new(way.y, way.x),
            size = caster.data.gridSize;
        // Half of his size along the way, rounded down. With a size of 3 this is 1, so the first
        // row lies 2 cells from his middle.
        int own = way.x != 0 ? size.x / 2 : size.y / 2;
        List<Vector3> places = [];
        // Integer division rounds towards zero: a width of 3 gives -1 to 1, a width of 4 gives -1
        // to 2. An even width thus has its extra cell on the positive side.
        for (int far = 1; far <= depth; far++)
        for (int aside = (1 - width) / 2; aside <= width / 2; aside++)
            Add(places, CellAt(middle, way * (own + far) + side * aside));
        return ResultOf(places);
    }
}
