/// <summary>
/// The account's stamina and keys and, after a spend, the run that was paid with it. Every answer has to hold all of
/// it: what is missing reads as 0, and is shown as 0.
/// </summary>
public class WalletSatietyResponse
{
    public bool ok;
    public string error = "";
    public int satiety;

    /// <summary>Seconds until the next point.</summary>
    public float satietyRegenTimer;
    public int maxSatiety;
    public long lastSaveTimeTicks;
    public int dailyAdChargeCount;
    public int dailyGemChargeCount;

    /// <summary>The day that these counts belong to.</summary>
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
}
