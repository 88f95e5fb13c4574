using Engine;

public sealed class MinefieldMine : Component
{
    Grid? _cell;

    /// <summary>
    /// Whether a step there would waste a mine: no foe is near, but some are left. The hero's own way leads around it.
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
