/// <summary>Pays for a run on a stage of the campaign.</summary>
public sealed class CampaignStartRunRequest
{
    public CampaignStageRoute? route;
    public int amount;
    public int selectedCharacterType;
    public string idempotencyKey = "";
    public string clientRunId = "";
    public long clientRunSeed;
    public long clientKarmaRngSeed;
    /// <summary>
    /// Starts at 1, as in the sweep and death requests, so a request that leaves it alone doesn't
    /// ask for a multiple of 0.
    /// </summary>
    public int rewardMultiplier = 1;

    /// <inheritdoc cref="WalletSpendSatietyRequest.secondsAgo"/>
    public int secondsAgo;
}

public sealed class CampaignStartRunResponse : WalletSatietyResponse
{
    public CampaignProgressData? campaignProgress;
    public CampaignStageRoute? route;
    public float rewardScale;
    public string etag = "";

    /// <summary>
    /// Copies the inherited fields one by one into a new object, so later changes to a field here
    /// don't reach the copy. The campaign's own progress, route, rewardScale and etag are left
    /// behind. Unlike the method of the same name in CampaignSweepResponse, it carries the run's
    /// fields over too, such as runId and runSeed. A field that is added to the base class must be
    /// added here as well, or it keeps its default in the copy.
    /// </summary>
    public WalletSatietyResponse ToWalletSatietyResponse() =>
        new()
        {
            ok = ok,
            error = error,
            satiety = satiety,
            satietyRegenTimer = satietyRegenTimer,
            maxSatiety = maxSatiety,
            lastSaveTimeTicks = lastSaveTimeTicks,
            dailyAdChargeCount = dailyAdChargeCount,
            dailyGemChargeCount = dailyGemChargeCount,
            lastSatietyChargeDate = lastSatietyChargeDate,
            goldenKey = goldenKey,
            dimensionKey = dimensionKey,
            rootKey = rootKey,
            achievementLifetimeSatietySpent = achievementLifetimeSatietySpent,
            runId = runId,
            runSeed = runSeed,
            runStartedAtTicks = runStartedAtTicks,
            karmaRngSeed = karmaRngSeed,
            karmaCatalogVersion = karmaCatalogVersion,
            karmaAlgorithmVersion = karmaAlgorithmVersion,
            karmaPlayerType = karmaPlayerType,
            idempotent = idempotent,
        };
}
