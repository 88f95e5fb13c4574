using OutGame.Backend;

/// <summary>The gifts for the stars of all normal stages together, and which of them were taken.</summary>
public sealed class StarGifts
{
    readonly HashSet<string> _claimed = [.. SaveLoadDataManager.Instance.Server.campaignProgress.claimedStarRewardIds],
        _pending = ClaimPendingOverlay.GetPendingCampaignStarRewardIds();

    /// <param name="catalog">Left out, the game's own.</param>
    public StarGifts(CampaignCatalogData? catalog = null)
    {
        catalog ??= CampaignCatalogData.LoadDefault();
        Stars = CampaignProgressService.GetTotalNormalStars(catalog);
        All =
        [
            .. catalog
                .starRewardMilestones.OrderBy(static gift => gift.requiredStars)
                .ThenBy(static gift => gift.rewardId, StringComparer.Ordinal),
        ];
    }

    public int Stars { get; }

    /// <summary>Gifts for fewer stars come first.</summary>
    public IReadOnlyList<CampaignStarRewardMilestoneDefinition> All { get; }

    /// <summary>The ids of the gifts that can be taken now.</summary>
    public IEnumerable<string> Open => All.Where(CanTake).Select(static gift => gift.rewardId);

    public bool IsTaken(CampaignStarRewardMilestoneDefinition gift) => _claimed.Contains(gift.rewardId);

    /// <summary>The gift was taken, and the server hasn't answered yet.</summary>
    public bool IsPending(CampaignStarRewardMilestoneDefinition gift) =>
        _pending.Contains(gift.rewardId) && !IsTaken(gift);

    public bool CanTake(CampaignStarRewardMilestoneDefinition gift) =>
        Stars >= gift.requiredStars && !IsTaken(gift) && !IsPending(gift);
}
