/// <summary>Finds the cells from which an enemy could attack its target.</summary>
static class AttackStands
{
    /// <summary>Fills Stands in the enemy's blackboard. All attacks that are ready count.</summary>
    /// <param name="own">The cell on which the enemy stands now.</param>
    /// <param name="aim">The cell of its target.</param>
    public static void Find(Character owner, Grid own, Grid aim, AIBlackboard known)
    {
        AttackSystem attacks = owner.AttackSystem;
        known.Stands.Clear();
        attacks.GetAvailableActionAttacks(known.Ready);
        foreach (AttackData attack in known.Ready)
        {
            if (attacks.IsExcludedFromPossibleAttack(attack))
                continue;
            if (FullMapAttackRange.IsIncluded(attack.attackRanges) && FullMapAttackRange.ContainsTarget(owner, aim))
            {
                // The enemy can attack from anywhere, so it may stay where it is.
                known.Stands.Clear();
                known.Stands.Add(own);
                return;
            }
            foreach (RangeModule range in attack.attackRanges)
                AddStands(owner, range, aim, known.Stands);
        }
    }

    static void AddStands(Character owner, RangeModule range, Grid aim, List<Grid> stands)
    {
        GridRepository cells = GridRepository.Instance;
        if (range.type == RangeType.FullColumn)
            for (int y = 0; y < cells.mapGridSize.y; y++)
                Add(cells.GetGridAt(aim.x, y));
        else if (range.type == RangeType.FullRow)
            for (int x = 0; x < cells.mapGridSize.x; x++)
                Add(cells.GetGridAt(x, aim.y));
        else
            foreach (Grid cell in new CellSquare(aim, SearchRadius(range)))
                if (cell != aim)
                    Add(cell);

        void Add(Grid? stand)
        {
            if (
                stand is not null
                && AttackRange.Reaches(range, stand, aim, overGaps: true)
                && stand.IsPassable(owner.MoveSystem.MoveType, owner)
                && !stands.Contains(stand)
            )
                stands.Add(stand);
        }
    }

    /// <summary>
    /// How far away a target may be to still be reached, in cells. Not for full rows and columns, which have no end.
    /// </summary>
    static int SearchRadius(RangeModule range) =>
        range.type switch
        {
            RangeType.DirectionalSquare
            or RangeType.WorldSquare
            or RangeType.DirectionalCross
            or RangeType.WorldCross => range.length,
            RangeType.DirectionalRectangle or RangeType.WorldRectangle => Math.Max(range.size.x, range.size.y),
            _ => 0,
        } + Math.Max(Math.Abs(range.offset.x), Math.Abs(range.offset.y));
}
