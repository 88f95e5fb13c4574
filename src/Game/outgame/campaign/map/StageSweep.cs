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
        if (Blocked(multiplier) is { } why)
            Tell(why);
        else
            SweepPopup.Ask(
                () =>
                {
                    if (isFree())
                        Take(catalog, route, multiplier, show).Watch("taking a reward without a run");
                },
                string.Create(
                    Texts.Writing,
                    $"<sprite=icons/star-seed> +{seeds:N0}   <sprite=icons/meat> "
                        + $"-{DungeonEntryUiDataProvider.GetSatietyCost(multiplier)}"
                )
            );
    }

    static async Task Take(CampaignCatalogData catalog, CampaignStageRoute route, int multiplier, Action<bool> show)
    {
        // Checked again, because the player may have taken a while to answer.
        if (!CampaignProgressService.IsStageCleared(route))
            return;
        if (Blocked(multiplier) is { } why)
        {
            Tell(why);
            return;
        }
        if (
            !CampaignProgressService.TryGetStarSeedRewardOrder(route, out int order)
            || !catalog.TryResolve(route, out _, out StageSetting? setting)
        )
        {
            Tell("UI_Auth_RequestFailed_Info");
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
            Tell(Refusals.Find(answer.Refused ?? "") ?? "UI_Auth_RequestFailed_Info");
    }

    /// <summary>The key of what is missing; null when nothing is.</summary>
    static string? Blocked(int multiplier)
    {
        if (SweepPopup.Tickets < 1)
            return "UI_SweepMode_NotEnoughAccelerationTicket_Text";
        int price = DungeonEntryUiDataProvider.GetSatietyCost(multiplier);
        return UserCurrencyManager.Instance.Satiety < price ? "UI_NotEnoughSatiety_Name" : null;
    }

    static void Tell(string key) => PopupCanvasManager.Instance.ShowSystemMessage(key, SystemMessages.UsualSeconds);
}
