using System.Globalization;
using Engine;
using OutGame.Analytics;
using OutGame.Auth;
using OutGame.Backend;

/// <summary>
/// The upgrades that an account buys for all its heroes. What may be bought, what the server says to it and what it
/// does in a run have files of their own.
/// </summary>
public sealed partial class AstraManager : Singleton<AstraManager>
{
    bool _isBuying;

    /// <summary>A level has changed, or what the levels do for the hero.</summary>
    public event Action? OnAstraChanged;

    /// <summary>A gift was reached. Tells how many there are now.</summary>
    public event Action<int>? OnAstraStageReached;

    static SaveLoadDataManager Save => SaveLoadDataManager.Instance;
    static UserCurrencyManager Purse => UserCurrencyManager.Instance;

    /// <summary>Once the save is loaded and somebody is signed in.</summary>
    public void Initialize()
    {
        NormalizeServerData();
        // The sign-in may have brought the levels along.
        GameCloudSaveAdapter pull = GameCloudSaveAdapter.Instance;
        if (!pull.IsPullCompleted || !pull.LastPullHadAstraLevels || pull.LastPullFirebaseUid != AuthRuntimeContext.Uid)
            SyncFromServerInBackground("initialize");
    }

    /// <summary>
    /// Buys a level. It counts as soon as the message to the server is on the disk, also without a line. False, and
    /// nothing has changed, when it can't be bought or the disk refuses.
    /// </summary>
    public async Task<bool> TryUpgradeStatAsync(AstraStatType stat)
    {
        if (_isBuying)
            return false;
        if (GetUpgradeUnavailableReason(stat) is { Length: > 0 } reason)
        {
            Log.Warning($"[Astra] upgrade blocked. reason='{reason}'");
            return false;
        }
        string uid = AuthRuntimeContext.Uid;
        if (uid.Length == 0)
            return false;
        var item = new QueueItem
        {
            uid = uid,
            type = QueueItemType.AstraUpgradeStat,
            idempotencyKey = string.Create(
                CultureInfo.InvariantCulture,
                $"astra.upgrade.{stat}.{Clock.GetUtcNow().UtcTicks}.{PurseCalls.NewKey[..8]}"
            ),
            payloadJson = Game.Own<WireJson>()
                .Write(
                    new DurableOutboundQueue.AstraUpgradeStatPayload
                    {
                        statType = stat == AstraStatType.Attack ? "attack" : "hp",
                    }
                ),
        };
        _isBuying = true;
        try
        {
            bool isKept = await DurableOutboundQueue.TryEnqueuePersisted(item);
            if (!isKept)
                return false;
        }
        finally
        {
            _isBuying = false;
        }
        RetentionTelemetry.BindPendingAstraOp(uid, item.idempotencyKey);
        Raise(stat, item);
        DurableOutboundQueue.TryFlushAsync(uid).Watch("telling the server of an upgrade");
        return true;
    }

    /// <summary>Takes all levels away, for developers. The seeds stay spent.</summary>
    public bool ResetProgress()
    {
        Save.Server.astraAttackLevel = 0;
        Save.Server.astraHpLevel = 0;
        Save.Server.astraAcknowledgedMilestoneTotalLevel = 0;
        _runReviveAttackBonusFraction = 0;
        Save.SaveCheckpoint(SaveMode.MetaOnly, immediate: true);
        AchievementManager.Instance.RefreshFromSaveCache(emitEvents: true);
        OnAstraChanged.Tell("astra");
        Purse.NotifySatietyChanged();
        return true;
    }

    void Raise(AstraStatType stat, QueueItem item)
    {
        _bought++;
        int reached = GetReachedStageIndex(),
            price = GetUpgradeCostForStatLevel(GetLevel(stat) + 1),
            left = Math.Max(0, Purse.StarSeed - price);
        if (stat == AstraStatType.Attack)
            Save.Server.astraAttackLevel++;
        else
            Save.Server.astraHpLevel++;
        NormalizeServerData();
        UntoldChanges.Expect(item, "StarSeed", -price);
        Save.Server.starSeed = left;
        Save.SaveAccountSoon();
        AchievementManager.Instance.RefreshFromSaveCache(emitEvents: true);
        BingoManager.Instance.Curses.ReconcileStartingCurseReductionForCurrentCamp();
        OnAstraChanged.Tell("astra");
        Purse.NotifyStarSeedChanged();
        // One of the gifts raises how much satiety grows back.
        Purse.NotifySatietyChanged();
        int reachedNow = GetReachedStageIndex();
        if (reachedNow > reached)
            OnAstraStageReached.Tell(reachedNow, "astra");
    }

    static void NormalizeServerData()
    {
        ServerAuthorityData server = Save.Server;
        server.astraAttackLevel = Math.Clamp(server.astraAttackLevel, 0, MaxStatLevel);
        server.astraHpLevel = Math.Clamp(server.astraHpLevel, 0, MaxStatLevel);
    }
}
