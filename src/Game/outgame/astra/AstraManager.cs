using System.Globalization;
using Engine;
using OutGame.Analytics;
using OutGame.Auth;
using OutGame.Backend;

/// <summary>
/// Permanent upgrades for all heroes of an account, seen in the camp as a plant. With star seeds the player buys levels
/// of attack and health; every twenty levels there is a gift, which he has to look at before he can buy more.
/// <para>
/// This file does the buying. "Levels" decides what can be bought, "Tables" says what levels and gifts are worth and
/// adds it to the heroes' stats, and "Server" keeps the levels in step with the server. What else gifts do in a run is
/// in <see cref="AstraGiftsInPlay"/>.
/// </para>
/// </summary>
public sealed partial class AstraManager : Singleton<AstraManager>
{
    bool _isBuying;

    /// <summary>A level has changed, or the bonus that the hero in play gets.</summary>
    public event Action? OnAstraChanged;

    /// <summary>A gift was reached. Tells how many there are now.</summary>
    public event Action<int>? OnAstraStageReached;

    static SaveLoadDataManager Save => SaveLoadDataManager.Instance;
    static UserCurrencyManager Purse => UserCurrencyManager.Instance;

    /// <summary>Called once the save is loaded and the player is signed in.</summary>
    public void Initialize()
    {
        // The sign-in may have brought the levels along.
        GameCloudSaveAdapter pull = GameCloudSaveAdapter.Instance;
        if (!pull.IsPullCompleted || !pull.LastPullHadAstraLevels || pull.LastPullFirebaseUid != AuthRuntimeContext.Uid)
            SyncFromServerInBackground("initialize");
    }

    /// <summary>
    /// Buys a level. It counts as soon as the message to the server is on the disk, so this also works offline. False,
    /// and nothing has changed, if the level can't be bought or the disk is full.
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
        QueueItem message = MessageFor(stat, uid);
        _isBuying = true;
        bool isKept = await DurableOutboundQueue.TryEnqueuePersisted(message);
        _isBuying = false;
        if (!isKept)
            return false;
        RetentionTelemetry.BindPendingAstraOp(uid, message.idempotencyKey);
        Raise(stat, message);
        DurableOutboundQueue.TryFlushAsync(uid).Watch("telling the server of an upgrade");
        return true;
    }

    /// <summary>Takes all levels away, for developers. The seeds stay spent.</summary>
    public bool ResetProgress()
    {
        Save.Server.astraAttackLevel = 0;
        Save.Server.astraHpLevel = 0;
        Save.Server.astraAcknowledgedMilestoneTotalLevel = 0;
        Save.Runtime.player1.revivalAttack = 0;
        Save.SaveCheckpoint(SaveMode.MetaOnly, immediate: true);
        AchievementManager.Instance.RefreshFromSaveCache(emitEvents: true);
        OnAstraChanged.Tell("astra");
        Purse.NotifySatietyChanged();
        return true;
    }

    QueueItem MessageFor(AstraStatType stat, string uid) =>
        QueueItem.Of(
            uid,
            QueueItemType.AstraUpgradeStat,
            string.Create(
                CultureInfo.InvariantCulture,
                $"astra.upgrade.{stat}.{Clock.GetUtcNow().UtcTicks}.{PurseCalls.NewKey[..8]}"
            ),
            new DurableOutboundQueue.AstraUpgradeStatPayload
            {
                statType = stat == AstraStatType.Attack ? "attack" : "hp",
            }
        );

    /// <summary>Counts the new level and takes its price, before the server has heard of either.</summary>
    void Raise(AstraStatType stat, QueueItem message)
    {
        _bought++;
        int reached = GetReachedStageIndex(),
            price = GetUpgradeCostForStatLevel(GetLevel(stat) + 1),
            // The server may have told a lower balance while the message was written.
            left = Math.Max(0, Purse.StarSeed - price);
        if (stat == AstraStatType.Attack)
            Save.Server.astraAttackLevel++;
        else
            Save.Server.astraHpLevel++;
        UntoldChanges.ExpectSeeds(message, -price);
        Save.Server.starSeed = left;
        Save.SaveAccountSoon();
        AchievementManager.Instance.RefreshFromSaveCache(emitEvents: true);
        BingoManager.Instance.Curses.ReconcileStartingCurseReductionForCurrentCamp();
        OnAstraChanged.Tell("astra");
        Purse.Tell(ItemIDType.StarSeed);
        // One of the gifts raises how much satiety grows back.
        Purse.NotifySatietyChanged();
        int reachedNow = GetReachedStageIndex();
        if (reachedNow > reached)
            OnAstraStageReached.Tell(reachedNow, "astra");
    }
}
