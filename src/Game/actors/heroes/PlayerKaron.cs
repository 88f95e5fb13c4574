/// <summary>Fights with its own attacks and no rules of its own.</summary>
public sealed class PlayerKaron : Player
{
    protected override void Created()
    {
        base.Created();
        playerType = PlayerType.Karon;
    }
}
