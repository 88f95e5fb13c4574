/// <summary>All blessings get new tags, and old lines break.</summary>
public sealed class KarmaNegativeAllBlessingTagsChangeEffect : KarmaNegativeLossEffect
{
    public required float oblivionChance;

    protected override bool CanBePaid => BingoManager.Instance.HasBlessings;

    protected override void Take(Player player)
    {
        if (player.currentPlayerBlesses.MyArtifacts is not { Count: > 0 } owned)
            return;
        IChance draws = Draws;
        // A fixed order by ID lets the same draws meet the same blessings, however the dictionary
        // lists them.
        foreach (
            BlessInstance blessing in owned.Values.OrderBy(blessing => blessing.InstanceID, StringComparer.Ordinal)
        )
            blessing.RerollTagsLikeAltar(oblivionChance, draws);
        BingoManager board = BingoManager.Instance;
        // The blessings keep their slots; the board gets its own state again because their tags
        // have changed under it.
        board.UpdateBoardState(board.GetCurrentBoardState());
        // Comes after the reroll, so that the new tags are synced.
        SaveLoadDataManager.Instance.SyncBlessingsFromPlayer(player);
    }
}
