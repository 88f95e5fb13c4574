/// <summary>Fights with its own attacks and no rules of its own.</summary>
public sealed class PlayerTsubaki : Player
{
    public PlayerTsubaki() => playerType = PlayerType.Tsubaki;
}
