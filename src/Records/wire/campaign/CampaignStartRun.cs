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
    public int rewardMultiplier = 1;
}

/// <summary>Begins with all that <see cref="WalletSatietyResponse"/> tells.</summary>
public sealed class CampaignStartRunResponse
{
    public bool ok;
    public string error = "";
    public int satiety;
    public float satietyRegenTimer;
    public int maxSatiety;
    public long lastSaveTimeTicks;
    public int dailyAdChargeCount;
    public int dailyGemChargeCount;
    public string lastSatietyChargeDate = "";
    public int goldenKey;
    public int dimensionKey;
    public int rootKey;
    public int achievementLifetimeSatietySpent;
    public string runId = "";
    public long runSeed;
    public long runStartedAtTicks;
    public long karmaRngSeed;
    public string karmaCatalogVersion = "";
    public string karmaAlgorithmVersion = "";
    public int karmaPlayerType;
    public bool idempotent;
    public CampaignProgressData? campaignProgress;
    public CampaignStageRoute? route;
    public float rewardScale;
    public string etag = "";

    public WalletSatietyResponse ToWalletSatietyResponse() => new()
    {
        ok = ok, error = error, satiety = satiety, satietyRegenTimer = satietyRegenTimer, maxSatiety = maxSatiety, lastSaveTimeTicks = lastSaveTimeTicks,
        dailyAdChargeCount = dailyAdChargeCount, dailyGemChargeCount = dailyGemChargeCount, lastSatietyChargeDate = lastSatietyChargeDate,
        goldenKey = goldenKey, dimensionKey = dimensionKey, rootKey = rootKey, achievementLifetimeSatietySpent = achievementLifetimeSatietySpent,
        runId = runId, runSeed = runSeed, runStartedAtTicks = runStartedAtTicks, karmaRngSeed = karmaRngSeed,
        karmaCatalogVersion = karmaCatalogVersion, karmaAlgorithmVersion = karmaAlgorithmVersion, karmaPlayerType = karmaPlayerType, idempotent = idempotent,
    };
}
