using Engine;
using OutGame.Auth;
using OutGame.Backend;
using static PassService;

/// <content>Claiming all rewards, and buying points or the special side.</content>
public sealed partial class PassUIBattlePassController
{
    /// <summary>
    /// A number for the rewards that can be taken now. It is part of a stored key, so it is the same after a restart.
    /// </summary>
    public static int BuildPassClaimAllSignature(
        BattlePassDetail detail,
        int reachedLevel,
        IReadOnlyList<QuestRewardEntryFb> previewRewards
    )
    {
        const int Start = 17,
            Factor = 31;
        int sum = Start;
        Add(reachedLevel);
        Add(detail.premiumPurchased ? 1 : 0);
        Add(detail.freeClaimedLevel);
        Add(detail.premiumClaimedLevel);
        foreach (BattlePassTierEntry tier in detail.tiers)
        {
            if (tier.tier > reachedLevel)
                continue;
            if (detail.freeClaimedLevel < tier.tier)
                Add(ClaimKeys.HashOf($"free:{tier.tier}"));
            if (detail.premiumPurchased && detail.premiumClaimedLevel < tier.tier)
                Add(ClaimKeys.HashOf($"premium:{tier.tier}"));
        }
        foreach (
            QuestRewardEntryFb reward in previewRewards
                .OrderBy(static reward => reward.itemId, StringComparer.Ordinal)
                .ThenBy(static reward => reward.count)
        )
        {
            Add(ClaimKeys.HashOf(reward.itemId));
            Add(reward.count);
        }
        return sum;

        void Add(int part) => sum = unchecked(sum * Factor + part);
    }

    /// <summary>The amounts of all that can be taken, by the names of the things.</summary>
    public static Dictionary<string, int> BuildClaimAllRewardDict(BattlePassDetail detail, int reachedLevel)
    {
        Dictionary<string, int> sums = [];
        foreach (BattlePassTierEntry tier in detail.tiers.Where(tier => tier.tier <= reachedLevel))
        {
            if (detail.freeClaimedLevel < tier.tier)
                Add(tier.freeRewards);
            if (detail.premiumPurchased && detail.premiumClaimedLevel < tier.tier)
                Add(tier.premiumRewards);
        }
        return sums;

        void Add(List<BattlePassTierReward> rewards)
        {
            foreach (BattlePassTierReward reward in rewards)
                sums[reward.type] = sums.GetValueOrDefault(reward.type) + reward.amount;
        }
    }

    async Task ClaimAll()
    {
        // The button may be pressed before the pass has come.
        if (ClaimUiGate.IsBusy || Pass is not { } pass || !HasClaimablePassReward(pass))
            return;
        int request = _openRequestVersion;
        if (PassKind.Of(pass).HasPoints && await TryClaimAllPassOptimistic(pass))
            return;
        Dictionary<string, int>? paid = (await ClaimAllBattlePassRewardsAsync(pass.passId)).Rewards;
        if (request == _openRequestVersion)
        {
            if (paid is not null)
                ShowRewards(paid);
            else
                Tell("UI_Auth_RequestFailed_Info");
        }
        // Whatever came of it, the rows show what the server has paid.
        await GetBattlePassDetailAsync(pass.passId, forceRefresh: true);
        RefreshPassDiscoveryAfterClaim();
    }

    /// <summary>Shows the rewards at once, while the claim waits in the queue for the server.</summary>
    /// <returns>False when the queue doesn't take the claim.</returns>
    async Task<bool> TryClaimAllPassOptimistic(BattlePassDetail pass)
    {
        int reached = GetReachedPassLevel(pass);
        Dictionary<string, int> rewards = BuildClaimAllRewardDict(pass, reached);
        if (rewards.Count == 0)
            return false;
        string uid = AuthRuntimeContext.Uid;
        List<QuestRewardEntryFb> preview =
        [
            .. rewards
                .Where(static reward =>
                    RewardGrantDictionaryMapper.NormalizeRewardPopupKey(reward.Key) == nameof(ItemIDType.StarGem)
                )
                .Select(static reward => new QuestRewardEntryFb
                {
                    itemId = nameof(ItemIDType.StarGem),
                    count = reward.Value,
                }),
        ];
        Task<bool> isKept = PassClaimMessage.Leave(
            uid,
            pass.passId,
            reached,
            BuildPassClaimAllSignature(pass, reached, preview),
            preview
        );
        // The queue refuses at once if it already has this claim.
        if (isKept.IsCompleted && !await isKept)
            return false;
        MarkPendingPassClaimedLevels(pass.passId, reached, pass.premiumPurchased ? reached : pass.premiumClaimedLevel);
        Game.Own<TakenPassLevels>().PutOn(pass);
        Present(pass);
        List<RewardPopup.RewardItemData> shown = ShowRewards(rewards);
        ClaimPendingOverlay.Send(uid, shown, PassReads.WereHad(pass.passId, reached)).Watch("sending claims");
        if (await isKept)
            return true;
        // The claim couldn't be stored, so nothing was sent.
        RollbackPendingPassClaim(uid, pass.passId);
        PopupCanvasManager.Instance.rewards.Withdraw(shown);
        return false;
    }

    /// <summary>
    /// Shows the sign over the special side: that it is open, that it is for sale, or how it opens. Once the pass has
    /// ended, it can't be opened any more.
    /// </summary>
    void ShowSpecial(BattlePassDetail pass)
    {
        signSpecial.Object.IsOn = pass.tiers.Count > 0 && (pass.premiumPurchased || !PassTimes.IsOver(pass.endDate));
        if (!signSpecial.Object.IsOn)
            return;
        if (pass.premiumPurchased)
        {
            (signSpecial.picture, purchasePassText.style) = (signOpen, openStyle);
            purchasePassText.Show("pass.more");
        }
        else if (pass.iapProductId.Length > 0)
        {
            (signSpecial.picture, purchasePassText.style) = (signSold, soldStyle);
            purchasePassText.Show("pass.more_buy");
        }
        else
        {
            (signSpecial.picture, purchasePassText.style) = (signShut, shutStyle);
            purchasePassText.Show(
                PassKind.Of(pass).HasCountedSigns ? "pass.more_from_count" : "pass.more_from",
                OpensAt(pass)
            );
        }
    }

    /// <summary>The level that opens the special side, as its sign shows it.</summary>
    static int OpensAt(BattlePassDetail pass) =>
        PassKind.Of(pass).SignOf(pass, pass.tiers[PassRules.LevelsToSpecial(pass.tiers.Count) - 1].tier);

    void OnPurchasePassClicked()
    {
        // After the end of a pass, the store would open the special side of the next season.
        if (Pass is not { premiumPurchased: false, tiers.Count: > 0 } pass || PassTimes.IsOver(pass.endDate))
            return;
        if (pass.iapProductId.Length > 0)
            Popups.Get<PurchaseConfirmPopupBattlePassUI>().Controller.Open(pass.passId);
        else
            Tell(Game.Of<Texts>().Format("pass.more_wait", OpensAt(pass)));
    }

    void OnProgressBtnClicked()
    {
        // The button may be pressed before the pass has come.
        if (Pass is not { } pass || pass.tiers.Find(tier => tier.tier > GetReachedPassLevel(pass)) is not { } next)
            return;
        Popups
            .Get<PurchaseConfirmPopupPassPointUI>()
            .Controller.Open(pass, PassKind.Of(pass).CountAt(pass, next.tier) - pass.currentPassXp);
    }

    static List<RewardPopup.RewardItemData> ShowRewards(Dictionary<string, int> rewards)
    {
        List<RewardPopup.RewardItemData> shown = RewardGrantDictionaryMapper.ToMergedRewardPopupList(rewards);
        PopupCanvasManager.Instance.OpenRewardPopup(shown);
        return shown;
    }

    static void Tell(string message) =>
        PopupCanvasManager.Instance.ShowSystemMessageType2(message, SystemMessages.UsualSeconds);
}
