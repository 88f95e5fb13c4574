using System.Globalization;
using Engine;
using OutGame.Auth;
using OutGame.Backend;

/// <summary>Requests to the server around a run: to open it, to settle it, and to reward stages without one.</summary>
public static partial class CampaignProgressService
{
    /// <summary>
    /// The server takes the price and opens the run. An answer that belongs to another run counts as a refusal.
    /// </summary>
    /// <exception cref="InvalidOperationException">The stage may not be entered now.</exception>
    public static async Task<CampaignStartRunResponse> StartRunAsync(
        CampaignStageRoute route,
        int rewardMultiplier,
        CancellationToken ct = default
    )
    {
        CampaignStartRunRequest request = await PrepareRun(route, Normalize(rewardMultiplier));
        ActiveRunData run = Save.ActiveRun;
        ServerAnswer<CampaignStartRunResponse> said = await BackendClient.Ask(
            BackendClients.Campaign.StartRunAsync(request, ct)
        );
        // The price may have been taken all the same.
        if (said.Problem is not null)
            ReadSatiety();
        CampaignStartRunResponse answer = said.OrFail();
        bool isOfThisRun =
            IsMatchingStartRunResponse(request, answer) && Save.ActiveRun == run && run.runId == request.clientRunId;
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
        Take(answer.campaignProgress, said.Asked);
        Save.Local.lastEnteredCampaignRoute = CloneRoute(route);
        run.campaignRoute = CloneRoute(route);
        run.normalStageIndex = route.stageIndex;
        run.runRewardMultiplier = request.rewardMultiplier;
        run.runRewardScale = Math.Clamp(answer.rewardScale, StarSeedReward.LeastScale, 1);
        CampaignRunObjectiveTracker.BeginRun(route);
        Save.SaveCheckpoint(SaveMode.MetaOnly, immediate: true);
        return answer;

        // The run may have been paid all the same.
        static void ReadSatiety() =>
            UserCurrencyManager.Instance.RefreshSatietyFromCloudAsync(showLoading: false).Watch("reading the satiety");
    }

    public static bool IsMatchingStartRunResponse(CampaignStartRunRequest request, CampaignStartRunResponse response) =>
        response.ok
        && response.runId == request.clientRunId
        && response.runSeed == request.clientRunSeed
        && response.karmaRngSeed == request.clientKarmaRngSeed
        && IsSameStage(request.route, response.route);

    /// <summary>
    /// Takes the reward of a cleared stage without playing it. The caller shows what was granted.
    /// </summary>
    /// <param name="rewardStageOrder">See <see cref="TryGetStarSeedRewardOrder"/>.</param>
    public static async Task<CampaignSweepResponse> SweepAsync(
        CampaignStageRoute route,
        int rewardMultiplier,
        int rewardStageOrder,
        int stageTotalFloors,
        CancellationToken ct = default
    )
    {
        if (!IsStageCleared(route))
            throw new InvalidOperationException("Only a cleared campaign stage can be swept.");
        EnsureReward(rewardStageOrder, stageTotalFloors);
        var request = new CampaignSweepRequest
        {
            route = CloneRoute(route),
            rewardMultiplier = Normalize(rewardMultiplier),
            rewardStageOrder = rewardStageOrder,
            stageTotalFloors = stageTotalFloors,
            clearOrphanedActiveRun = CanClearOrphanedServerRunFromCamp(),
        };
        ServerAnswer<CampaignSweepResponse> said = await BackendClient.Pay(
            request,
            (wish, _) => BackendClients.Campaign.SweepAsync(wish, ct),
            wish: $"campaignSweep:{route.chapterId}:{route.difficulty}:{route.stageIndex}:{request.rewardMultiplier}",
            newKey: NewKey("campaignSweep")
        );
        // The price may be paid, and the player must see what is left before he tries again.
        if (said.IsUnanswered)
            await Task.WhenAll(
                RewardSettlement.RequestRefresh(RewardSettlement.ReplayRecoveryDomains),
                UserCurrencyManager.Instance.RefreshSatietyFromCloudAsync(showLoading: false)
            );
        if (said.Granted is not { } answer)
            return said.OrFail();
        UserCurrencyManager.Instance.Stamina.Take(answer.ToWalletSatietyResponse(), said.Asked);
        RewardSettlement.TakeOver(
            [
                RewardSettlement.Entry.Of(ItemIDType.StarSeed, answer.starSeedBalanceAfter),
                TicketsLeft(answer.accelerationTicketBalanceAfter),
            ],
            said.Asked,
            answer.idempotent
        );
        return answer;
    }

    /// <summary>Takes the reward of a special mode's level that was won before, without playing it.</summary>
    public static async Task<EventSweepResponse> SweepEventAsync(
        GameModeType mode,
        int level,
        int rewardMultiplier,
        CancellationToken ct = default
    )
    {
        if (SpecialMode.Of(mode) is not KeyMode)
            throw new ArgumentOutOfRangeException(nameof(mode));
        ArgumentOutOfRangeException.ThrowIfLessThan(level, 1);
        var request = new EventSweepRequest
        {
            mode = $"{mode}",
            level = level,
            rewardMultiplier = Normalize(rewardMultiplier),
            appVersion = Application.Version,
            clearOrphanedActiveRun = CanClearOrphanedServerRunFromCamp(),
        };
        ServerAnswer<EventSweepResponse> said = await BackendClient.Pay(
            request,
            (wish, _) => BackendClients.Campaign.SweepEventAsync(wish, ct),
            wish: $"eventSweep:{mode}:{level}:{request.rewardMultiplier}",
            newKey: NewKey("eventSweep")
        );
        if (said.Granted is not { } answer)
            return said.OrFail();
        UserCurrencyManager purse = UserCurrencyManager.Instance;
        purse.ApplyAuthoritativeEventEntryKeyBalances(answer.goldenKey, answer.dimensionKey, answer.rootKey);
        purse.ApplyAuthoritativeEventModeAdEntryCount($"{mode}", answer.dailyEventModeAdEntryCountAfter);
        IEnumerable<RewardSettlement.Entry> granted = (answer.grantedRewards ?? [])
            .Where(static reward =>
                reward is { finalCount: >= 0, channel: "wallet" or "inventory" }
                && !string.IsNullOrWhiteSpace(reward.itemId)
            )
            .Select(static reward => new RewardSettlement.Entry(
                reward.itemId,
                reward.count,
                reward.channel,
                reward.finalCount
            ));
        RewardSettlement.TakeOver(
            [TicketsLeft(answer.accelerationTicketBalanceAfter), .. granted],
            said.Asked,
            answer.idempotent
        );
        return answer;
    }

    /// <summary>Tells the server of a clear. Its answer has the stars, and the stages that are open now.</summary>
    /// <param name="measured">What was measured when the run ended; left out, what is measured now.</param>
    public static async Task<CampaignConfirmClearResponse> ConfirmClearAsync(
        string runId,
        CampaignStageRoute route,
        CancellationToken ct = default,
        CampaignStageClearMetrics? measured = null
    )
    {
        if (string.IsNullOrEmpty(runId) || route is not { IsValid: true })
            throw new ArgumentException("A runId and valid campaign route are required.");
        await StageBossKillService.RecordBeforeSettlementAsync(runId, StageBossKillService.WasBossDefeated(runId), ct);
        RewardSettlement.ReadTicket asked = RewardSettlement.CaptureReadTicket();
        CampaignConfirmClearResponse answer = await BackendClients.Campaign.ConfirmClearAsync(
            new()
            {
                runId = runId,
                route = CloneRoute(route),
                metrics = measured ?? CampaignRunObjectiveTracker.CreateSnapshot(route),
            },
            ct
        );
        if (answer is not { ok: true, campaignProgress: { } progress })
            return answer;
        Take(progress, asked, saveImmediately: true);
        if (measured is null)
            CampaignRunObjectiveTracker.CompleteRun(route);
        return answer;
    }

    /// <summary>Tells the server of a lost run. The caller takes the reward.</summary>
    public static async Task<RunRecordDeathV3Response> RecordDeathAsync(
        string? runId,
        string? idempotencyKey,
        CampaignStageRoute? route,
        int rewardStageOrder,
        int stageTotalFloors,
        int clearedFloors,
        int rewardMultiplier,
        CancellationToken ct = default
    )
    {
        if (string.IsNullOrEmpty(runId) || string.IsNullOrEmpty(idempotencyKey) || route is not { IsValid: true })
            throw new ArgumentException("A runId, idempotency key, and valid campaign route are required.");
        EnsureReward(rewardStageOrder, stageTotalFloors);
        await StageBossKillService.RecordBeforeSettlementAsync(runId, StageBossKillService.WasBossDefeated(runId), ct);
        return await BackendClients.Campaign.RecordDeathAsync(
            new()
            {
                runId = runId,
                idempotencyKey = idempotencyKey,
                route = CloneRoute(route),
                rewardStageOrder = rewardStageOrder,
                stageTotalFloors = stageTotalFloors,
                clearedFloors = Math.Max(0, clearedFloors),
                rewardMultiplier = Math.Max(1, rewardMultiplier),
            },
            ct
        );
    }

    /// <summary>Asks for all stars of stages that have become too easy for the player.</summary>
    public static async Task<CampaignAutoClearStarsResponse> AutoClearStarsAsync(
        int playerCombatPower,
        List<CampaignAutoClearCandidate> candidates,
        CancellationToken ct = default
    )
    {
        if (candidates is not { Count: > 0 })
            throw new ArgumentException("At least one auto-clear candidate is required.", nameof(candidates));
        RewardSettlement.ReadTicket asked = RewardSettlement.CaptureReadTicket();
        CampaignAutoClearStarsResponse answer = await BackendClients.Campaign.AutoClearStarsAsync(
            new()
            {
                idempotencyKey = NewKey("campaignAutoClear"),
                playerCombatPower = Math.Max(0, playerCombatPower),
                candidates = candidates,
            },
            ct
        );
        if (answer is { ok: true, campaignProgress: { } progress })
            Take(progress, asked, saveImmediately: true);
        return answer;
    }

    /// <summary>For others: takes over what the server has just paid for stars.</summary>
    public static void ApplyClaimStarRewardsResponse(CampaignClaimStarRewardsResponse response)
    {
        ApplyAuthoritativeProgress(response.campaignProgress, saveImmediately: false);
        StarGiftMessage.TakeGems(response, isOld: false);
    }

    /// <summary>Gives the run its id and its seeds, and writes them to the disk before anything is paid.</summary>
    static async Task<CampaignStartRunRequest> PrepareRun(CampaignStageRoute route, int multiplier)
    {
        if (route is not { IsValid: true })
            throw new ArgumentException("A valid campaign route is required.", nameof(route));
        if (!GetEntryState(route).CanEnter)
            throw new InvalidOperationException("Campaign route is currently locked.");
        if (Save.CurrentGameMode != GameModeType.Normal)
            throw new InvalidOperationException("Normal run state is not ready.");
        int hero = (int)GameManager.Instance.currentPlayerType;
        Save.PrepareClientRunSessionForCampaignEntry(CloneRoute(route), hero);
        ActiveRunData run = Save.ActiveRun;
        if (run.runId.Length == 0 || run.runSeed < 1 || run.karmaRng.seed < 1)
            throw new InvalidOperationException("Campaign client run session could not be prepared.");
        // If the game is closed before the answer comes, the next start knows the id of the run that may have been
        // paid.
        Save.SaveAccountSoon();
        await Save.SaveToDisk();
        return new()
        {
            route = CloneRoute(route),
            amount = DungeonEntryUiDataProvider.GetSatietyCost(multiplier),
            selectedCharacterType = hero,
            idempotencyKey = "campaignStart:" + run.runId,
            clientRunId = run.runId,
            clientRunSeed = run.runSeed,
            clientKarmaRngSeed = run.karmaRng.seed,
            rewardMultiplier = multiplier,
        };
    }

    /// <summary>
    /// Whether the server may end a run that it still considers open. That is so when the player can't continue it
    /// here, no message about it waits to be sent, and no save of another device waits, which may be in that run.
    /// </summary>
    static bool CanClearOrphanedServerRunFromCamp() =>
        GameManager.Instance.CurrentState == GameManager.GameState.Camp
        && Save.Continues.Waiting is null
        && !Continues.MayGoOn(Save.ActiveRun)
        && !Save.Identity.MayBePaid
        && !GameCloudSaveAdapter.Instance.IsExchanging
        && DurableOutboundQueue.SnapshotForUid(AuthRuntimeContext.Uid).Count == 0;

    static RewardSettlement.Entry TicketsLeft(int count) =>
        RewardSettlement.Entry.Of(ItemIDType.AccelerationTicket, count);

    static int Normalize(int multiplier) =>
        Math.Clamp(multiplier, 1, UserCurrencyManager.Rules.stamina.highestMultiplier);

    static string NewKey(string what) => string.Create(CultureInfo.InvariantCulture, $"{what}:{Guid.NewGuid():N}");

    static void EnsureReward(int rewardStageOrder, int stageTotalFloors)
    {
        ArgumentOutOfRangeException.ThrowIfLessThan(rewardStageOrder, 1);
        ArgumentOutOfRangeException.ThrowIfLessThan(stageTotalFloors, 1);
    }
}
