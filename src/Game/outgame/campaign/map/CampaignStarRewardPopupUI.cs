using Engine;
using OutGame.Auth;
using OutGame.Backend;

/// <summary>
/// The gifts for stars. A gift counts as taken as soon as it is tapped, and the server hears of it later.
/// </summary>
public sealed class CampaignStarRewardPopupUI : PopupUI
{
    public required Rows gifts;
    public required Button claimAllButton;
    public required Text totalText;

    /// <summary>Gems that came while the popup was closed.</summary>
    int _untoldGems;

    public static bool HasClaimableReward(CampaignCatalogData catalog) => new StarGifts(catalog).Open.Any();

    protected override void Created()
    {
        base.Created();
        claimAllButton.Clicked += () => Claim([.. new StarGifts().Open]);
        // Stays subscribed while the popup is closed: gems that come then are shown at the next opening.
        ClaimPendingOverlay.OnCampaignStarRewardsGranted += HandleCampaignStarRewardsGranted;
    }

    protected override void Enabled()
    {
        base.Enabled();
        ClaimPendingOverlay.OnChanged += Refresh;
        Game.Own<CampaignAnswers>().Told += Refresh;
        Refresh();
        gifts.GoTo(0);
        if (_untoldGems > 0)
            ShowGrant(_untoldGems);
        _untoldGems = 0;
        if (ClaimPendingOverlay.GetPendingCampaignStarRewardIds().Count > 0)
            DurableOutboundQueue.TryFlushAsync(AuthRuntimeContext.Uid).Watch("asking for gifts");
    }

    protected override void Disabled()
    {
        ClaimPendingOverlay.OnChanged -= Refresh;
        Game.Own<CampaignAnswers>().Told -= Refresh;
        base.Disabled();
    }

    protected override void Destroyed()
    {
        ClaimPendingOverlay.OnCampaignStarRewardsGranted -= HandleCampaignStarRewardsGranted;
        base.Destroyed();
    }

    /// <summary>Lists the taken gifts last.</summary>
    void Refresh()
    {
        var known = new StarGifts();
        totalText.Value = $"{known.Stars}";
        gifts.Show(
            [.. known.All.OrderBy(known.IsTaken)],
            (CampaignStarRewardSlotUI row, CampaignStarRewardMilestoneDefinition gift) =>
                row.Show(gift, known, () => Claim([gift.rewardId]))
        );
        claimAllButton.isPressable = known.Open.Any();
    }

    /// <summary>Gifts that are taken together are one claim.</summary>
    static void Claim(List<string> rewardIds) => Take(rewardIds).Watch("taking gifts for stars");

    static async Task Take(List<string> rewardIds)
    {
        if (StarGiftMessage.Of(AuthRuntimeContext.Uid, rewardIds) is not { } claim)
            return;
        // As long as the claim waits, its gifts look so.
        if (await RewardClaim.WhenPaid(claim) is ClaimFate.Refused or ClaimFate.Lost)
            Refusals.TellUnclaimed();
    }

    void HandleCampaignStarRewardsGranted(string uid, int amount)
    {
        if (IsActive)
            ShowGrant(amount);
        else
            _untoldGems += amount;
    }

    static void ShowGrant(int amount) => PopupCanvasManager.Instance.OpenRewardPopup([new(ItemIDType.StarGem, amount)]);
}
