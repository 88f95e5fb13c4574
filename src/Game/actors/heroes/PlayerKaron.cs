/// <summary>A Karon without rules of his own. The hero of the catalog is a <see cref="PlayerWolf"/>.</summary>
public sealed class PlayerKaron : Player
{
    protected override void Created()
    {
        base.Created();
        playerType = PlayerType.Karon;
    }
}
