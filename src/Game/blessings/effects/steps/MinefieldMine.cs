using Engine;

/// <summary>A mine as it is seen in the room. It registers itself, so that paths can avoid it.</summary>
public sealed class MinefieldMine : Component
{
    Grid? _cell;

    /// <summary>
    /// Whether a step on the cell would waste a mine, because no enemy is near although some are left. Paths that the
    /// game finds for the hero avoid such cells.
    /// </summary>
    public static bool IsWastedOn(Grid cell)
    {
        if (!LiesOn(cell) || GameManager.Instance.CurrentRoom is not { HasLivingEnemies: true })
            return false;
        foreach (Grid near in new CellSquare(cell, 1))
            if (near.GridEntity is Enemy enemy && CombatTargets.IsFoe(enemy))
                return false;
        return true;
    }

    static bool LiesOn(Grid cell)
    {
        foreach (MinefieldMine mine in Game.Own<Laid>().Mines)
            if (mine._cell == cell)
                return true;
        return false;
    }

    protected override void Enabled()
    {
        _cell = GridRepository.Instance.CellAt(Object.Position);
        Game.Own<Laid>().Mines.Add(this);
    }

    protected override void Disabled() => Game.Own<Laid>().Mines.Remove(this);

    sealed class Laid
    {
        public List<MinefieldMine> Mines { get; } = [];
    }
}
