using Engine;

/// <summary>Lies where a step of the hero sets off a blow at foes, so he goes there only if the player wants it.</summary>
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
