using Engine;

/// <summary>Is wasted by a step while no foe is near, so the hero's own way leads around it.</summary>
public sealed class MinefieldMine : Component
{
    Grid? _cell;

    public static bool LiesOn(Grid cell)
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
