/// <summary>Fights with its own attacks and no rules of its own.</summary>
public sealed class PlayerKaen : Player
{
    protected override void Created()
    {
        base.Created();
        playerType = PlayerType.Kaen;
    }
}
