/// <summary>What a hero carries from room to room.</summary>
public partial class Player
{
    /// <summary>Health that the board owed while there was no hero.</summary>
    public void CompletePendingBingoHealthRestore() { }
}
