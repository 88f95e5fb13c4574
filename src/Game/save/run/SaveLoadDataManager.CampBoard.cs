/// <summary>The board of the camp. Stones of resonance keep their places on it when the game is closed.</summary>
public partial class SaveLoadDataManager
{
    /// <summary>A blessing that was bought in the karma shop to stay on the board.</summary>
    public static bool IsKarmaPurchasedResonanceStoneOnBoard(BlessSaveData? blessing) =>
        blessing is not null && (blessing.fromKarmaShopResonanceGrant || blessing.itemId is >= 1065 and <= 1068);

    /// <summary>
    /// True as soon as one kept blessing has an instance id. No placement, an empty list, or
    /// blessings without an id all give false.
    /// </summary>
    public static bool CampHubPersistHasResonancePlacement(CampHubBingoPlacementSave? placement) =>
        placement?.resonanceBlessings.Exists(blessing => !string.IsNullOrEmpty(blessing.instanceId)) == true;

    /// <summary>
    /// Replaces the kept placement as a whole. It reads the saved player and not the live run, so
    /// the live boards must have been committed before, as CommitHubPreparationIntoSave does.
    /// </summary>
    public void CaptureCampHubBingoPlacementPersist()
    {
        PlayerSave player = Player1;
        Progress.campHubBingoPlacement = new()
        {
            bingoSize = player.bingoSize == 4 ? 4 : 3,
            bingoBoard = Board(player.bingoBoard, 16),
            cursedSlots = Board(player.cursedSlots, 16),
            bingoBoard3x3 = Board(player.bingoBoard3x3, 9),
            cursedSlots3x3 = Board(player.cursedSlots3x3, 9),
            resonanceBlessings = BlessSaveDataUtility.CloneList(player.ownedBlessings.FindAll(IsKarmaPurchasedResonanceStoneOnBoard)),
            campBlessSeed = Progress.campBlessSeed,
            campTempleBlessingConsumedThisCycle = Progress.campTempleBlessingConsumedThisCycle,
        };
    }

    public void OverlayCampHubTempleCycleFromPersist()
    {
        if (Progress.campHubBingoPlacement is not { } kept) return;
        // A kept seed of 0 counts as none and leaves the present seed alone, while the consumed
        // flag is taken over either way.
        if (kept.campBlessSeed != 0) Progress.campBlessSeed = kept.campBlessSeed;
        Progress.campTempleBlessingConsumedThisCycle = kept.campTempleBlessingConsumedThisCycle;
    }

    public void OverlayCampHubBingoPlacementPersist(PlayerSave? target)
    {
        if (target is null || Progress.campHubBingoPlacement is not { } kept) return;
        OverlayCampHubTempleCycleFromPersist();
        // The seed and the flag are already taken over here. Without a kept stone the target's own
        // boards stay, so an empty placement can't wipe them.
        if (!CampHubPersistHasResonancePlacement(kept)) return;
        target.bingoSize = kept.bingoSize == 4 ? 4 : 3;
        (target.bingoBoard, target.cursedSlots) = (Board(kept.bingoBoard, 16), Board(kept.cursedSlots, 16));
        (target.bingoBoard3x3, target.cursedSlots3x3) = (Board(kept.bingoBoard3x3, 9), Board(kept.cursedSlots3x3, 9));
        // Removing first keeps a repeated overlay from doubling the stones: two on the target and
        // two kept leave two, not four. Other blessings stay.
        target.ownedBlessings.RemoveAll(IsKarmaPurchasedResonanceStoneOnBoard);
        target.ownedBlessings.AddRange(BlessSaveDataUtility.CloneList(kept.resonanceBlessings));
    }
}
