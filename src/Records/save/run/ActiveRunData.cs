/// <summary>The run in progress, and what the camp has prepared for the next one.</summary>
public sealed class ActiveRunData
{
    public bool runInProgress;
    public string runId = "";
    public long runSeed;
    public long runStartedAtTicks;

    /// <summary>The stage on which a normal run began; -1 for none.</summary>
    public int normalStageIndex = -1;
    public CampaignStageRoute? campaignRoute;
    public int campaignObjectivePlayerHitCount;
    public bool stageBossDefeated;
    public bool continueUsed;
    public int continueUsedCount;
    public bool adReviveUsed;
    public int runRewardMultiplier = 1;
    public float runRewardScale = 1;
    public ProgressSave progress = new();
    public PlayerSave player = new();
    public RunInventory inventory = new();
    public int runtimeStageLoop;
    public float runtimeKarmaPoints;
    public float runtimeKarmaGaugePoints;
    public int runtimePlaySeconds;
    public int rngEventSeq;

    /// <summary>The last number given out, not the next one.</summary>
    public long nextPickupSpawnSeq;
    public KarmaRngContract karmaRng = new();
    public List<KarmaOfferSnapshotData> karmaOfferSnapshots = [];
    public List<int> owedKarmaChoiceLevels = [];
    public RunContentPolicyDto? runContentPolicy;

    /// <summary>Off in saves of earlier versions, whose gauge holds the karma of all levels.</summary>
    public bool runtimeKarmaGaugeIsOfLevel;
    public int kills;

    /// <summary>Foes whose drops were counted already: when a run is resumed, they may be met again.</summary>
    public List<string> countedDrops = [];

    /// <summary>
    /// What the karma shop had sold for the next run when this one came from another device. It lies ready when this
    /// one is over.
    /// </summary>
    public RunInventory boughtForLater = new();

    /// <summary>How long the boss of a campaign stage took; 0 while he stands.</summary>
    public int bossMilliseconds;
    public KarmaCounterSave karmaCounter = new();

    /// <summary>What the hero has picked up for the player's account, which has it already.</summary>
    public List<ItemStackSave> finds = [];
}
