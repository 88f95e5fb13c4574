/// <summary>Handles attacks that reach everybody in the room. So far no attack has this range.</summary>
public static class FullMapAttackRange
{
    public static bool IsIncluded(IReadOnlyList<RangeModule> ranges)
    {
        for (int i = 0; i < ranges.Count; i++)
            if (ranges[i].type == RangeType.FullMap)
                return true;
        return false;
    }

    /// <summary>
    /// Without a current room, the one among the owner's parents counts. Owner and target must both
    /// stand in it.
    /// </summary>
    public static bool ContainsTarget(Character owner, Grid? target) =>
        (GameManager.Instance.CurrentRoom ?? owner.Object.GetInParents<RoomController>(alsoInactive: true)) is { } room
        && ContainsGrid(room, owner.ThisGrid)
        && ContainsGrid(room, target);

    public static bool ContainsGrid(RoomController room, Grid? grid)
    {
        Room data = room.roomData;
        if (grid is null || room.Object.Get<RoomPlan>() is not { } plan)
            return false;
        // Relative to the room: at gridPosition.x 10 with 8 columns, x from 10 to 17 is inside.
        Vector2Int at = grid.pos - data.gridPosition;
        // The position alone isn't enough: the grid context of this room must also hold this very
        // cell there.
        return at.x >= 0
            && at.y >= 0
            && at.x < plan.Columns
            && at.y < plan.Rows
            && GridRepository.Instance.GetGridAt(data.GridContext, grid.pos) == grid;
    }
}
