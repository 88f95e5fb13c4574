/// <summary>The board of the camp. Stones of resonance keep their places on it when the game is closed.</summary>
public sealed class CampBoard(SaveLoadDataManager save)
{
    /// <summary>A blessing that was bought in the karma shop to stay on the board.</summary>
    public static bool IsStoneOfResonance(BlessSaveData blessing) => blessing.fromKarmaShopResonanceGrant || blessing.itemId is >= 1065 and <= 1068;

    /// <summary>
    /// Reads the saved hero, not the live one, so CampPreparation.Commit calls CommitHero first;
    /// otherwise older boards would be kept.
    /// </summary>
    public void Keep()
    {
        PlayerSave player = save.Player1;
        // The record is replaced as a whole, so a stone that the hero no longer owns drops out of
        // it. Both boards go in, whichever size is in use, and any size but 4 counts as 3.
        save.Progress.campHubBingoPlacement = new()
        {
            bingoSize = player.bingoSize == 4 ? 4 : 3,
            bingoBoard = SavedBoards.Fit(player.bingoBoard, 16),
            cursedSlots = SavedBoards.Fit(player.cursedSlots, 16),
            bingoBoard3x3 = SavedBoards.Fit(player.bingoBoard3x3, 9),
            cursedSlots3x3 = SavedBoards.Fit(player.cursedSlots3x3, 9),
            resonanceBlessings = BlessSaveDataUtility.CloneList(player.ownedBlessings.FindAll(IsStoneOfResonance)),
            campBlessSeed = save.Progress.campBlessSeed,
            campTempleBlessingConsumedThisCycle = save.Progress.campTempleBlessingConsumedThisCycle,
        };
    }

    public void LoadTempleCycle()
    {
        if (save.Progress.campHubBingoPlacement is not { } kept) return;
        // A kept seed of 0 leaves the present one alone, while the flag below is taken over either
        // way.
        if (kept.campBlessSeed != 0) save.Progress.campBlessSeed = kept.campBlessSeed;
        save.Progress.campTempleBlessingConsumedThisCycle = kept.campTempleBlessingConsumedThisCycle;
    }

    /// <summary>
    /// CampPreparation.Restore sets the seed and the temple flag from its snapshot after this call,
    /// so there the snapshot's values win.
    /// </summary>
    public void LoadInto(PlayerSave player)
    {
        LoadTempleCycle();
        // Without at least one stone that has an instanceId, the player's own boards and blessings
        // stay, though the temple cycle is already loaded.
        if (save.Progress.campHubBingoPlacement is not { } kept || !kept.resonanceBlessings.Exists(blessing => !string.IsNullOrEmpty(blessing.instanceId))) return;
        player.bingoSize = kept.bingoSize == 4 ? 4 : 3;
        (player.bingoBoard, player.cursedSlots) = (SavedBoards.Fit(kept.bingoBoard, 16), SavedBoards.Fit(kept.cursedSlots, 16));
        (player.bingoBoard3x3, player.cursedSlots3x3) = (SavedBoards.Fit(kept.bingoBoard3x3, 9), SavedBoards.Fit(kept.cursedSlots3x3, 9));
        // Stones found in both lists would otherwise be owned twice. With one stone and one other
        // blessing here, and two stones kept, he ends up with three blessings.
        player.ownedBlessings.RemoveAll(IsStoneOfResonance);
        player.ownedBlessings.AddRange(BlessSaveDataUtility.CloneList(kept.resonanceBlessings));
    }
}
