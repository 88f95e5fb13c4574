using Engine;
using OutGame.Backend;
using static PassService;

/// <content>Claiming all rewards, and buying points or the special side.</content>
public sealed partial class PassUIBattlePassController
{
    /// <inheritdoc cref="PassPromises.SignatureOf"/>
    public static int BuildPassClaimAllSignature(
        BattlePassDetail detail,
        int reachedLevel,
        IReadOnlyList<QuestRewardEntryFb> previewRewards
    ) => PassPromises.SignatureOf(detail, reachedLevel, previewRewards);

    /// <inheritdoc cref="PassPromises.RewardsOf"/>
    public static Dictionary<string, int> BuildClaimAllRewardDict(BattlePassDetail detail, int reachedLevel) =>
        PassPromises.RewardsOf(detail, reachedLevel);

    async Task ClaimAll()
    {
        // The button may be pressed before the pass has come, and while the list of what it has just paid opens.
        if (ClaimUiGate.IsBusy || Pass is not { } pass || !HasClaimablePassReward(pass))
            return;
        int request = _openRequestVersion;
        if (await PassPromises.TryTakeAll(pass, taken: Present))
            return;
        ServerAnswer<PassClaimAllResponse> answer = await PassRewardClaims.TakeAll(pass.passId);
        if (request == _openRequestVersion)
        {
            if (answer.Granted is { claimedLevels.Count: > 0 } paid)
                PopupCanvasManager.Instance.OpenRewardPopup(GrantedThings.Of(RewardSettlement.From(paid.rewards)));
            else
                // The server may also have found nothing to pay.
                Refusals.TellUnclaimed(answer.Granted is null ? answer.Refused : "");
        }
        // Whatever came of it, the rows show what the server has paid.
        await GetBattlePassDetailAsync(pass.passId, forceRefresh: true);
        RefreshPassDiscoveryAfterClaim();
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
            SystemMessages.Refuse(Game.Of<Texts>().Format("pass.more_wait", OpensAt(pass)));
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
}
