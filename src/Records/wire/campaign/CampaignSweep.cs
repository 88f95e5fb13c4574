/// <summary>Takes the reward of a cleared stage without playing it again.</summary>
public sealed class CampaignSweepRequest
{
    public string idempotencyKey = "";
    public CampaignStageRoute? route;
    public int rewardMultiplier = 1;

    /// <summary>Counted from 1, as star seeds are paid.</summary>
    public int rewardStageOrder;
    public int stageTotalFloors;

    /// <summary>Lets the server end a run that is still open there.</summary>
    public bool clearOrphanedActiveRun;
}

public sealed class CampaignSweepResponse
{
    public bool ok;
    public string error = "";
    public bool idempotent;
    public List<RoutedRewardEntryDto>? grantedRewards;
    public int accelerationTicketBalanceAfter;
    public CampaignStageRoute? route;
    public int rewardMultiplier;
    public float rewardScale;
    public int satietyCost;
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
    public int starSeedBalanceAfter;

    /// <summary>The fields of a run stay empty, since a sweep begins none.</summary>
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
            idempotent = idempotent,
        };
}
