using Engine;
using OutGame.Backend;

/// <summary>
/// Sweeping: a stage that was cleared before gives its reward without a run, for a ticket and the usual satiety.
/// </summary>
public static class StageSweep
{
    /// <param name="seeds">How many seeds the player will get.</param>
    /// <param name="isFree">Asked once the player has agreed. False while another request is under way.</param>
    /// <param name="show">Called with true when the request begins, and with false when it has ended.</param>
    public static void Ask(
        CampaignCatalogData catalog,
        CampaignStageRoute route,
        int multiplier,
        int seeds,
        Func<bool> isFree,
        Action<bool> show
    )
    {
        if (!CampaignProgressService.IsStageCleared(route))
            return;
        int price = RunEntry.PriceOf(multiplier);
        SweepPopup.Ask(
            WishOf(route, multiplier),
            () => SatietyPurse.ShortageFor(price),
            () => isFree() ? Take(catalog, route, multiplier, show) : Task.CompletedTask,
            string.Create(Texts.Writing, $"<sprite=icons/star-seed> +{seeds:N0}   <sprite=icons/meat> -{price}")
        );
    }

    /// <summary>Takes over what the server has paid. The caller shows it.</summary>
    /// <param name="rewardStageOrder">See <see cref="CampaignChapterDefinition.GetStarSeedRewardOrder"/>.</param>
    /// <exception cref="InvalidOperationException">The stage isn't cleared.</exception>
    public static async Task<ServerAnswer<CampaignSweepResponse>> Request(
        CampaignStageRoute route,
        int rewardMultiplier,
        int rewardStageOrder,
        int stageTotalFloors,
        CancellationToken ct
    )
    {
        if (!CampaignProgressService.IsStageCleared(route))
            throw new InvalidOperationException("Only a cleared campaign stage can be swept.");
        ArgumentOutOfRangeException.ThrowIfLessThan(rewardStageOrder, 1);
        ArgumentOutOfRangeException.ThrowIfLessThan(stageTotalFloors, 1);
        var request = new CampaignSweepRequest
        {
            route = route.Copy(),
            rewardMultiplier = UserCurrencyManager.Rules.stamina.Limit(rewardMultiplier),
            rewardStageOrder = rewardStageOrder,
            stageTotalFloors = stageTotalFloors,
            clearOrphanedActiveRun = OrphanedRun.MayEnd,
        };
        ServerAnswer<CampaignSweepResponse> said = await BackendClient.Pay(
            request,
            (wish, _) => BackendClients.Campaign.SweepAsync(wish, ct),
            wish: WishOf(route, request.rewardMultiplier),
            newKey: $"campaignSweep:{Guid.NewGuid():N}"
        );
        // The price may be paid, and the player must see what is left before he tries again.
        if (said.IsUnanswered)
            await RewardSettlement.RequestRefresh(
                RewardSettlement.ReplayRecoveryDomains | RewardSettlement.Domain.Satiety
            );
        if (said.Granted is not { } answer)
            return said;
        UserCurrencyManager.Instance.Stamina.TakeChange(answer.ToWalletSatietyResponse(), said.Asked);
        RewardSettlement.TakeOver(
            [
                RewardSettlement.Entry.Of(ItemIDType.StarSeed, answer.starSeedBalanceAfter),
                RewardSettlement.Entry.Of(ItemIDType.AccelerationTicket, answer.accelerationTicketBalanceAfter),
            ],
            said.Asked,
            answer.idempotent
        );
        return said;
    }

    static async Task Take(CampaignCatalogData catalog, CampaignStageRoute route, int multiplier, Action<bool> show)
    {
        // The player may have taken a while to answer.
        if (!CampaignProgressService.IsStageCleared(route))
            return;
        if (!catalog.TryResolve(route, out CampaignChapterDefinition? chapter, out StageSetting? setting))
        {
            Refusals.Tell();
            return;
        }
        int order = chapter.GetStarSeedRewardOrder(route.difficulty, route.stageIndex);
        show(true);
        ServerAnswer<CampaignSweepResponse> answer;
        try
        {
            using var wait = new SlowWait(SlowWait.UsualSeconds);
            answer = await Request(route, multiplier, order, setting.totalFloors, CancellationToken.None);
        }
        finally
        {
            show(false);
        }
        if (answer.Granted is { } granted)
            SweepPopup.ShowGranted(granted.grantedRewards);
        else
            Refusals.Tell(answer.Refused, Refusals.Unanswered);
    }

    static string WishOf(CampaignStageRoute route, int multiplier) =>
        $"campaignSweep:{route.chapterId}:{route.difficulty}:{route.stageIndex}:{multiplier}";
}
