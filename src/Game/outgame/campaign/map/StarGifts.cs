using OutGame.Backend;

/// <summary>What the stars of all normal stages together are worth, and what of it was taken.</summary>
public sealed class StarGifts
{
    readonly HashSet<string> _claimed =
            new(SaveLoadDataManager.Instance.Server.campaignProgress.claimedStarRewardIds, StringComparer.Ordinal),
        _pending = ClaimPendingOverlay.GetPendingCampaignStarRewardIds();

    /// <param name="catalog">Left out, the game's own.</param>
    public StarGifts(CampaignCatalogData? catalog = null)
    {
        Stars = CampaignProgressService.GetTotalNormalStars(catalog);
        All =
        [
            .. (catalog ?? CampaignCatalogData.LoadDefault())
                .starRewardMilestones.Where(static gift =>
                    !string.IsNullOrWhiteSpace(gift.rewardId) && gift is { requiredStars: > 0, shineCrystalAmount: > 0 }
                )
                .DistinctBy(static gift => gift.rewardId)
                .OrderBy(static gift => gift.requiredStars)
                .ThenBy(static gift => gift.rewardId, StringComparer.Ordinal),
        ];
    }

    public int Stars { get; }

    /// <summary>Those for fewer stars come first.</summary>
    public IReadOnlyList<CampaignStarRewardMilestoneDefinition> All { get; }

    /// <summary>Those that can be taken now.</summary>
    public IEnumerable<string> Open => All.Where(CanTake).Select(static gift => gift.rewardId);

    public bool IsTaken(CampaignStarRewardMilestoneDefinition gift) => _claimed.Contains(gift.rewardId);

    /// <summary>The server hasn't answered yet.</summary>
    public bool IsPending(CampaignStarRewardMilestoneDefinition gift) =>
        _pending.Contains(gift.rewardId) && !IsTaken(gift);

    public bool CanTake(CampaignStarRewardMilestoneDefinition gift) =>
        Stars >= gift.requiredStars && !IsTaken(gift) && !IsPending(gift);
}
