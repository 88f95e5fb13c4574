using System.Collections;
using Engine;
using OutGame.Backend;

/// <summary>
/// Lets the hero into a run once it is paid. A stage of the map is begun by the server, which also takes the price.
/// Without the map, or if the server can't be reached, the game takes it, and the server learns of it later.
/// </summary>
sealed class GatePayment(StairGate gate)
{
    const float LongestStartSeconds = 8;

    /// <summary>Begins a run without the map, on the stage that the save names or on the next one.</summary>
    public void EnterListed(Player player, int multiplier)
    {
        GameManager game = GameManager.Instance;
        if (game.onTransition)
            return;
        SaveLoadDataManager.Instance.Identity.PrepareListed(StageManager.Instance.NormalStages.Start, multiplier);
        Pay(player, multiplier, game.RunEntry.Scale, () => EnterListed(player, multiplier));
    }

    public void EnterCampaign(Player player, CampaignStageRoute route, int multiplier)
    {
        if (!GameManager.Instance.onTransition && route.IsValid)
            gate.Run(Co_Start(player, route, multiplier));
        else
            PopupCanvasManager.Instance.CompleteCampaignStageEntryRequest(false);
    }

    /// <summary>
    /// Asks the server to begin the run. If it can't be reached, the run begins all the same, and the server learns of
    /// it later.
    /// </summary>
    IEnumerator Co_Start(Player player, CampaignStageRoute route, int multiplier)
    {
        GameManager game = GameManager.Instance;
        PopupCanvasManager popups = PopupCanvasManager.Instance;
        int price = RunEntry.PriceOf(multiplier);
        var told = new CampaignEntryEvents(route, price);
        if (UserCurrencyManager.Instance.Stamina.IsKnownShortage(price))
        {
            told.TellHunger();
            popups.CompleteCampaignStageEntryRequest(false);
            popups.OpenSatietyChargePopup(() => EnterCampaign(player, route, multiplier), price);
            yield break;
        }
        popups.BeginCampaignStageEntryRequest();
        float scale = CampaignProgressService.GetEntryState(route).RewardScale;
        using var patience = new CancellationTokenSource();
        Task<CampaignStartRunResponse> start;
        using (gate.HoldHero())
        {
            told.BeginWait();
            start = CampaignRuns.Start(route, multiplier, patience.Token);
            try
            {
                yield return Wait.Ended(start, LongestStartSeconds);
            }
            finally
            {
                // A later answer would begin the run again while it is being played.
                patience.Cancel();
            }
        }
        CampaignStartRunResponse? answer = start.IsCompletedSuccessfully ? start.Result : null;
        bool isAway = answer is null && IsNobodyThere(start.Exception?.InnerException);
        told.EndWait(answer, isAway);
        popups.CompleteCampaignStageEntryRequest(isAway || answer is { ok: true });
        if (isAway)
            Pay(player, multiplier, scale, () => EnterCampaign(player, route, multiplier));
        else if (answer is { ok: true })
        {
            game.RunEntry.MarkPaid(multiplier);
            gate.Open(player);
        }
        else
            TellRefusal(answer?.error, () => EnterCampaign(player, route, multiplier), price);
    }

    static void TellRefusal(string? error, Action again, int price)
    {
        StairGate.ShowHud();
        if (error == "ERR_NOT_ENOUGH_SATIETY")
            PopupCanvasManager.Instance.OpenSatietyChargePopup(again, price);
        else
            SystemMessages.Refuse("run.entry_refused", SystemMessages.ShortSeconds);
    }

    /// <summary>The server couldn't be reached, or has failed. When it refuses the run, that is an answer.</summary>
    static bool IsNobodyThere(Exception? problem) =>
        problem is null or BackendCallException or BackendApiException { IsForGood: false };

    /// <param name="again">Called when a player who lacked food for the run has got some.</param>
    void Pay(Player player, int multiplier, float scale, Action again)
    {
        if (GameManager.Instance.RunEntry.TryPay(multiplier, scale, "camp_dungeon_entry"))
        {
            gate.Open(player);
            return;
        }
        StairGate.ShowHud();
        RunEntry.TellRefusal(again, RunEntry.PriceOf(multiplier));
    }
}
