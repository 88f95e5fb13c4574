using Engine;
using OutGame.Backend;

/// <summary>Tells the server that a run on the campaign begins, and how it has ended.</summary>
static class CampaignRuns
{
    static SaveLoadDataManager Save => SaveLoadDataManager.Instance;

    /// <summary>
    /// The server takes the price and opens the run. An answer that belongs to another run counts as a refusal.
    /// </summary>
    /// <exception cref="InvalidOperationException">The stage may not be entered now.</exception>
    public static async Task<CampaignStartRunResponse> Start(
        CampaignStageRoute route,
        int rewardMultiplier,
        CancellationToken ct
    )
    {
        CampaignStartRunRequest request = await Prepare(route, rewardMultiplier);
        ActiveRunData run = Save.ActiveRun;
        ServerAnswer<CampaignStartRunResponse> said = await BackendClient.Ask(
            BackendClients.Campaign.StartRunAsync(request, ct)
        );
        // The price may have been taken all the same.
        if (said.Problem is not null)
            ReadSatiety();
        CampaignStartRunResponse answer = said.OrFail();
        bool isOfThisRun = IsAnswerTo(request, answer) && Save.ActiveRun == run && run.runId == request.clientRunId;
        if (answer.ok && !isOfThisRun)
        {
            answer.ok = false;
            answer.error = "ERR_CAMPAIGN_RUN_SESSION_MISMATCH";
        }
        if (!answer.ok)
        {
            ReadSatiety();
            return answer;
        }
        UserCurrencyManager.Instance.Runs.Take(answer.ToWalletSatietyResponse(), said.Asked);
        CampaignProgressService.Take(answer.campaignProgress, said.Asked);
        Save.Local.lastEnteredCampaignRoute = route.Copy();
        run.campaignRoute = route.Copy();
        run.normalStageIndex = route.stageIndex;
        run.runRewardMultiplier = request.rewardMultiplier;
        run.runRewardScale = Math.Clamp(answer.rewardScale, StarSeedReward.LeastScale, 1);
        CampaignRunObjectiveTracker.BeginRun(route);
        Save.SaveCheckpoint(SaveMode.MetaOnly, immediate: true);
        return answer;

        static void ReadSatiety() => UserCurrencyManager.Instance.Stamina.Read().Watch("reading the satiety");
    }

    public static bool IsAnswerTo(CampaignStartRunRequest request, CampaignStartRunResponse response) =>
        response.ok
        && response.runId == request.clientRunId
        && response.runSeed == request.clientRunSeed
        && response.karmaRngSeed == request.clientKarmaRngSeed
        && request.route?.IsSame(response.route) == true;

    /// <summary>Tells the server of a clear. Its answer has the stars, and the stages that are open now.</summary>
    /// <param name="measured">What was measured when the run ended; null for what is measured now.</param>
    public static async Task<CampaignConfirmClearResponse> ConfirmClear(
        string runId,
        CampaignStageRoute route,
        CampaignStageClearMetrics? measured,
        CancellationToken ct
    )
    {
        if (string.IsNullOrEmpty(runId) || route is not { IsValid: true })
            throw new ArgumentException("A runId and valid campaign route are required.");
        await StageBossKillService.RecordBeforeSettlementAsync(runId, StageBossKillService.WasBossDefeated(runId), ct);
        ReadTicket asked = RewardSettlement.CaptureReadTicket();
        CampaignConfirmClearResponse answer = await BackendClients.Campaign.ConfirmClearAsync(
            new()
            {
                runId = runId,
                route = route.Copy(),
                metrics = measured ?? CampaignRunObjectiveTracker.CreateSnapshot(route),
            },
            ct
        );
        if (answer is not { ok: true, campaignProgress: { } progress })
            return answer;
        CampaignProgressService.Take(progress, asked, saveImmediately: true);
        if (measured is null)
            CampaignRunObjectiveTracker.CompleteRun(route);
        return answer;
    }

    /// <summary>Gives the run its id and its seeds, and writes them to the disk before anything is paid.</summary>
    static async Task<CampaignStartRunRequest> Prepare(CampaignStageRoute route, int rewardMultiplier)
    {
        if (route is not { IsValid: true })
            throw new ArgumentException("A valid campaign route is required.", nameof(route));
        if (!ClearedStages.Now.EntryOf(route).CanEnter)
            throw new InvalidOperationException("Campaign route is currently locked.");
        if (Save.CurrentGameMode != GameModeType.Normal)
            throw new InvalidOperationException("Normal run state is not ready.");
        int hero = (int)GameManager.Instance.currentPlayerType;
        Save.PrepareClientRunSessionForCampaignEntry(route.Copy(), hero);
        ActiveRunData run = Save.ActiveRun;
        if (run.runId.Length == 0 || run.runSeed < 1 || run.karmaRng.seed < 1)
            throw new InvalidOperationException("Campaign client run session could not be prepared.");
        // If the game is closed before the answer comes, the next start knows the id of the run that may have been
        // paid.
        Save.SaveAccountSoon();
        await Save.SaveToDisk();
        int multiplier = UserCurrencyManager.Rules.stamina.Limit(rewardMultiplier);
        return new()
        {
            route = route.Copy(),
            amount = RunEntry.PriceOf(multiplier),
            selectedCharacterType = hero,
            idempotencyKey = "campaignStart:" + run.runId,
            clientRunId = run.runId,
            clientRunSeed = run.runSeed,
            clientKarmaRngSeed = run.karmaRng.seed,
            rewardMultiplier = multiplier,
        };
    }
}
