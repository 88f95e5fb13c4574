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
            () => SatietyPurse.ShortageFor(price),
            () => isFree() ? Take(catalog, route, multiplier, show) : Task.CompletedTask,
            string.Create(Texts.Writing, $"<sprite=icons/star-seed> +{seeds:N0}   <sprite=icons/meat> -{price}")
        );
    }

    static async Task Take(CampaignCatalogData catalog, CampaignStageRoute route, int multiplier, Action<bool> show)
    {
        // The player may have taken a while to answer.
        if (!CampaignProgressService.IsStageCleared(route))
            return;
        if (
            !CampaignProgressService.TryGetStarSeedRewardOrder(route, out int order)
            || !catalog.TryResolve(route, out _, out StageSetting? setting)
        )
        {
            SweepPopup.Tell("UI_Auth_RequestFailed_Info");
            return;
        }
        show(true);
        ServerAnswer<CampaignSweepResponse> answer;
        try
        {
            answer = await BackendClient.Ask(
                CampaignProgressService.SweepAsync(route, multiplier, order, setting.totalFloors),
                showLoading: true
            );
        }
        finally
        {
            show(false);
        }
        if (answer.Granted is { } granted)
            SweepPopup.ShowGranted(granted.grantedRewards);
        else
            SweepPopup.Tell(Refusals.Find(answer.Refused ?? "") ?? "UI_Auth_RequestFailed_Info");
    }
}
