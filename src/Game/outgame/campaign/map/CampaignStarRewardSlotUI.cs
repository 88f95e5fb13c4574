using Engine;

/// <summary>One gift in the list: how many stars it takes, how many the player has, and what it brings.</summary>
public sealed class CampaignStarRewardSlotUI : Component
{
    public required Text descriptionText,
        progressText,
        rewardAmountText;
    public required Image progressBar;
    public required Button claimButton;
    public required Box completedBadge;

    public void Show(CampaignStarRewardMilestoneDefinition gift, StarGifts known, Action claim)
    {
        int required = gift.requiredStars,
            stars = Math.Min(known.Stars, required);
        bool canTake = known.CanTake(gift);
        descriptionText.Show("UI_BatchSweep_AchievedCount_Format", required);
        progressText.Value = $"{stars}/{required}";
        progressBar.filled = stars / (float)required;
        rewardAmountText.Value = gift.shineCrystalAmount.ToString("N0", Texts.Writing);
        claimButton.Object.IsOn = canTake || known.IsPending(gift);
        claimButton.isPressable = canTake;
        completedBadge.Object.IsOn = known.IsTaken(gift);
        // The cell may have shown another gift before.
        claimButton.ClearClicked();
        claimButton.Clicked += claim;
    }
}
