/// <summary>A Karon without rules of his own. The hero of the catalog is a <see cref="PlayerWolf"/>.</summary>
public sealed class PlayerKaron : Player
{
    public PlayerKaron() => playerType = PlayerType.Karon;
}
