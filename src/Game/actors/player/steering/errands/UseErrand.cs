/// <summary>He goes to that cell, and uses or breaks what stands there.</summary>
sealed class UseErrand(PlayerController steering, Grid goal, Glance glance) : Errand(steering, goal, glance)
{
    protected override Errand? GoOnFrom(Grid cell) => IsGateAwaited(cell) ? this : base.GoOnFrom(cell);

    protected override Errand? Finish(Grid cell) =>
        Goal == cell ? null
        : Goal.IsTrapped ? StopBefore(cell, Goal)
        : TapOn(cell, Goal);

    /// <summary>Whether he stands before a gate that is about to open.</summary>
    bool IsGateAwaited(Grid cell)
    {
        if (Goal.StepsTo(cell) <= 1)
            foreach (GridCover cover in Goal.GridCovers)
                if (cover is Portal { IsAlive: true, IsAwaited: true })
                    return true;
        return false;
    }
}
