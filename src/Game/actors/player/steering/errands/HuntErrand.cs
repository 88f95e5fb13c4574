using Engine;

/// <summary>He strikes a foe once, as soon as he stands beside it.</summary>
sealed class HuntErrand(PlayerController steering, Grid goal, Ref<Enemy> foe, Glance glance)
    : Errand(steering, goal, glance)
{
    /// <summary>
    /// Whether the hero stood beside the foe when he was sent. Then the player wants a blow there at once: a foe who
    /// has left that side isn't followed, and whoever has taken his place is struck.
    /// </summary>
    readonly bool _wasBeside = steering.Hero.ThisGrid?.StepsTo(goal) == 1;

    public override Enemy? Quarry => foe.Now;

    public override Grid? Destination => Quarry is { IsDie: false } ? Goal : null;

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

    protected override Errand? GoOnFrom(Grid cell)
    {
        // A foe who has fallen, or dived, stands nowhere.
        Enemy? quarry = Quarry is { IsDie: false, ThisGrid: not null } living ? living : null;
        Grid? side = quarry is null ? null : SideOf(quarry, cell);
        // If the foe still stands there, only the hero has gone, out of the red.
        bool hasLeft = Goal.GridEntity is Enemy there ? there != quarry : side is null;
        if (_wasBeside && hasLeft)
            return Goal.StepsTo(cell) == 1 ? new StrikeErrand(Steering, Goal, Glance) : null;
        if (quarry is null)
            return null;
        Goal = side ?? quarry.ThisGrid!;
        return base.GoOnFrom(cell);
    }

    protected override Errand? Finish(Grid cell) => TapOn(Goal);
}
