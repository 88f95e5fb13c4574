/// <content>How far the player is. <see cref="PassKind"/> knows what brings the levels of each pass.</content>
public static partial class PassService
{
    public const int DefaultEquipmentDrawXpPerTier = 10,
        DefaultHiddenMineFloorsPerTier = 20;

    /// <summary>The stage, counted from 0, before which no player knows of the mine.</summary>
    public const int HiddenMinePassUnlockStageIndex = CampUnlocks.Stage5StoneCampUnlockStageIndex;

    /// <summary>The highest level whose rewards the player may take.</summary>
    public static int GetReachedPassLevel(BattlePassDetail? pass) =>
        pass is { tiers.Count: > 0 } ? PassKind.Of(pass).Reached(pass) : 0;

    public static bool HasClaimablePassReward(BattlePassDetail? pass)
    {
        if (pass is null)
            return false;
        int reached = GetReachedPassLevel(pass);
        return pass.freeClaimedLevel < reached || pass.premiumPurchased && pass.premiumClaimedLevel < reached;
    }

    /// <summary>The highest stage that was cleared, counted from 0; -1 for none.</summary>
    public static int GetLocalHighestNormalStageCleared() =>
        SaveLoadDataManager.Instance.Server.highestNormalStageCleared;

    public static int GetLocalHighestNormalStageClearedForMerge() =>
        Math.Max(
            GetLocalHighestNormalStageCleared(),
            CampaignProgressService.GetStoredChapterOneNormalHighestClearedStageIndex(
                SaveLoadDataManager.Instance.Server.campaignProgress
            )
        );

    /// <param name="baseline">How many pieces had been drawn when the pass began.</param>
    public static void ApplyEquipmentDrawPassProgressFromServer(string passId, int baseline, int drawCount)
    {
        if (!string.IsNullOrEmpty(passId) && baseline >= 0 && drawCount >= 0)
            Reads.Draws[passId] = drawCount;
    }
}
