/// <summary>Fights with its own attacks and no rules of its own.</summary>
public sealed class PlayerTsubaki : Player
{
    protected override void Created()
    {
        base.Created();
        playerType = PlayerType.Tsubaki;
    }
}
