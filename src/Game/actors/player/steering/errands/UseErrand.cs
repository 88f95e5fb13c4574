using Engine;

/// <summary>The hero goes to that cell, and uses or breaks what stands there.</summary>
sealed class UseErrand(PlayerController steering, Grid goal, Glance glance) : Errand(steering, goal, glance)
{
    /// <summary>A player who still clicks on a trap so long after the hero has stopped before it wants it.</summary>
    const float InsistsSeconds = 1.5f;

    readonly bool _beganBeside = steering.Hero.ThisGrid?.StepsTo(goal) == 1;

    public override bool IsOnlyStep =>
        Goal.IsFree && Hero.ThisGrid?.StepsTo(Goal) == 1 && (!Goal.IsTrapped || IsTrapMeant);

    public override Grid? LeadsTo(Grid from) => Goal;

    /// <summary>To a person beside the hero. The one in front of him comes first; null for nobody.</summary>
    public static UseErrand? ToNeighbour(PlayerController steering)
    {
        Player hero = steering.Hero;
        foreach (
            Direction way in (ReadOnlySpan<Direction>)
                [hero.Direction, Direction.Up, Direction.Left, Direction.Right, Direction.Down]
        )
            if (
                hero.ThisGrid is { } cell
                && Character.Ahead(cell, way) is { } beside
                && beside.CheckTileState(MovementType.Ground).Entity is NamedFeature
            )
                return new(steering, beside, Glance.Now);
        return null;
    }

    protected override bool GivesWayToDanger => false;

    /// <summary>
    /// Whether the player knew that the hero stands beside the trap. Many click more than once to send him there, and
    /// then he stops before it.
    /// </summary>
    bool IsTrapMeant => Hero.IsEndangered || Glance.SawHero && !IsOneMoreClick;

    bool IsOneMoreClick =>
        Hero.thisController.Errands.LastGoal == Goal
        && !Game.Own<RestingHands>().HavePaused
        && Hero.MoveSystem.HasMovedWithin(InsistsSeconds);

    protected override Errand? GoOnFrom(Grid cell) => IsGateAwaited(cell) ? this : base.GoOnFrom(cell);

    protected override Errand? Finish(Grid cell) =>
        Goal == cell ? null
        : Goal.IsTrapped && !IsOpen(Goal) ? StopBefore(Goal)
        // Nobody can tell yet from which side he would push it, and one push too many may spoil its puzzle.
        : Goal.GridEntity is SokobanBox && !_beganBeside ? Do(Goal, way => Hero.Direction = way)
        : TapOn(Goal);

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
