using Engine;

/// <summary>The hero goes after a foe, wherever that leads, and strikes it once.</summary>
sealed class HuntErrand(PlayerController steering, Grid goal, Ref<Enemy> foe, Glance glance)
    : Errand(steering, goal, glance)
{
    public override Enemy? Quarry => foe.Now is { IsDie: false } living ? living : null;

    public override Grid? LeadsTo(Grid from) => Quarry is null ? null : Goal;

    /// <summary>
    /// The side from which the foe can be struck from that cell; null for none. Large foes cover several.
    /// </summary>
    public static Grid? SideOf(GridEntity foe, Grid from)
    {
        foreach (Vector2Int side in Grid.Sides)
            if (GridRepository.Instance.GetGridAt(from.pos + side) is { } beside && beside.GridEntity == foe)
                return beside;
        return null;
    }

    /// <summary>Where that foe is met. Large ones cover several cells: the one beside the hero comes first.</summary>
    public static Grid? CellOf(Enemy? foe, Grid from) => foe is null ? null : SideOf(foe, from) ?? foe.ThisGrid;

    protected override bool GivesWayToDanger => false;

    protected override Errand? GoOnFrom(Grid cell)
    {
        // A foe that has dived stands nowhere.
        if (CellOf(Quarry, cell) is not { } stands)
            return null;
        Goal = stands;
        return base.GoOnFrom(cell);
    }

    protected override Errand? Finish(Grid cell) => TapOn(Goal);
}
