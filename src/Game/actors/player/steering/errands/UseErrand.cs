/// <summary>He goes to that cell, and uses or breaks what stands there.</summary>
sealed class UseErrand(PlayerController steering, Grid goal, Glance click) : Errand(steering, goal, click)
{
    protected override bool GoOnFrom(Grid cell)
    {
        if (Goal.StepsTo(cell) > 1)
            return Approach(cell);
        if (IsGateAwaited(Goal) || !IsReadyFor(Goal, cell))
            return true;
        if (Goal != cell)
            TryTap(cell, Goal, isMeant: !Goal.IsTrapped);
        return false;
    }

    static bool IsGateAwaited(Grid cell)
    {
        foreach (GridCover cover in cell.GridCovers)
            if (cover is Portal { IsAlive: true, IsAwaited: true })
                return true;
        return false;
    }
}
