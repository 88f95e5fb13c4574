using Engine;
using OutGame.Auth;
using OutGame.Backend;

/// <summary>What stars are worth. It is his at the tap; the server hears of it in order.</summary>
public sealed class CampaignStarRewardPopupUI : PopupUI
{
    public required Rows gifts;
    public required Button claimAllButton;
    public required Text totalText;

    int _pendingGrantedRewardAmount;
    string _pendingGrantedRewardUid = "";

    public static bool HasClaimableReward(CampaignCatalogData catalog) => new StarGifts(catalog).Open.Any();

    protected override void Created()
    {
        base.Created();
        claimAllButton.Clicked += () => Claim([.. new StarGifts().Open]);
        // Also while it is closed: what came then is told at the next opening.
        ClaimPendingOverlay.OnCampaignStarRewardsGranted += HandleCampaignStarRewardsGranted;
    }

    protected override void Enabled()
    {
        base.Enabled();
        ClaimPendingOverlay.OnChanged += Refresh;
        Game.Own<CampaignAnswers>().Told += Refresh;
        Refresh();
        gifts.GoTo(0);
        if (_pendingGrantedRewardAmount > 0 && _pendingGrantedRewardUid == AuthRuntimeContext.Uid)
            ShowGrant(_pendingGrantedRewardAmount);
        _pendingGrantedRewardAmount = 0;
        _pendingGrantedRewardUid = "";
        if (AuthRuntimeContext.Uid.Length > 0 && ClaimPendingOverlay.GetPendingCampaignStarRewardIds().Count > 0)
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

    /// <summary>What was taken goes to the end.</summary>
    void Refresh()
    {
        var known = new StarGifts();
        if (known.All.Count == 0)
            Log.Error("[CampaignStarRewardPopupUI] CampaignCatalog에 유효한 별 보상 구간이 없습니다.");
        totalText.Value = $"{known.Stars}";
        gifts.Show(
            [.. known.All.OrderBy(known.IsTaken)],
            (CampaignStarRewardSlotUI row, CampaignStarRewardMilestoneDefinition gift) =>
                row.Show(gift, known, () => Claim([gift.rewardId]))
        );
        claimAllButton.isPressable = known.Open.Any();
    }

    /// <summary>All that are taken at once are one claim.</summary>
    void Claim(List<string> rewardIds)
    {
        if (rewardIds.Count > 0)
            Send().Watch("taking gifts for stars");

        async Task Send()
        {
            string uid = AuthRuntimeContext.Uid;
            if (!await ClaimPendingOverlay.EnqueueCampaignStarRewardsClaim(uid, rewardIds))
                return;
            if (IsActive)
                Refresh();
            await DurableOutboundQueue.TryFlushAsync(uid);
        }
    }

    void HandleCampaignStarRewardsGranted(string uid, int amount)
    {
        if (amount < 1 || uid.Length == 0 || uid != AuthRuntimeContext.Uid)
            return;
        if (IsActive)
            ShowGrant(amount);
        else
        {
            _pendingGrantedRewardAmount = (uid == _pendingGrantedRewardUid ? _pendingGrantedRewardAmount : 0) + amount;
            _pendingGrantedRewardUid = uid;
        }
    }

    static void ShowGrant(int amount) => PopupCanvasManager.Instance.OpenRewardPopup([new(ItemIDType.StarGem, amount)]);
}
