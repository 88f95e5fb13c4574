/// <summary>Fights with its own attacks and no rules of its own.</summary>
public sealed class PlayerKaen : Player
{
    public PlayerKaen() => playerType = PlayerType.Kaen;
}
