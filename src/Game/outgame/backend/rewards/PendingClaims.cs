using Engine;
using OutGame.Auth;

namespace OutGame.Backend;

/// <summary>
/// The rewards that were claimed since the game was started and that the server hasn't paid yet, with what each will
/// bring.
/// </summary>
public sealed class PendingClaims : IForgetsAccount
{
    const string StarGem = ClaimPendingOverlay.StarGem;

    /// <summary>After that time, a claim may never be paid, so its reward is no longer shown.</summary>
    const long LongestShownMilliseconds = 6 * 60 * 60 * 1000;

    /// <summary>What each claim will bring: the names of the items, and how many of them.</summary>
    readonly Dictionary<QueueItem, Dictionary<string, int>> _worth = [];

    /// <summary>
    /// The keys of paid claims. A screen that hasn't been refreshed yet may let the player claim the same reward again,
    /// which then brings nothing.
    /// </summary>
    readonly HashSet<string> _paid = [];

    /// <summary>
    /// The gems of paid claims that aren't in the known balance yet. Without them, the gems would seem to disappear
    /// between the payment and the next balance.
    /// </summary>
    int _uncountedGems;

    public event Action? Changed;
    public event Action<List<AchievementGrantedRewardFb>>? AchievementGranted;
    public event Action<string, int>? StarRewardsGranted;

    /// <summary>
    /// Claims a reward, which the player sees at once. The task is true once the claim is on the disk. If the same
    /// claim is already under way, nothing happens, and the task is already complete with false. If the disk fails, it
    /// becomes false later. The caller must also start the sending of the queue.
    /// </summary>
    /// <param name="rewards">What the claim will bring. Screens add it to the balances.</param>
    public async Task<bool> Take(
        string? uid,
        QueueItemType type,
        string key,
        List<QuestRewardEntryFb>? rewards,
        object payload
    )
    {
        if (string.IsNullOrEmpty(uid) || DurableOutboundQueue.HasPending(uid, type, key))
            return false;
        var claim = QueueItem.Of(uid, type, key, payload);
        Dictionary<string, int> worth = [];
        if (!_paid.Contains(key))
            foreach (QuestRewardEntryFb reward in rewards ?? [])
                worth[reward.itemId] = worth.GetValueOrDefault(reward.itemId) + reward.count;
        Task<bool> isKept = DurableOutboundQueue.TryEnqueuePersisted(claim);
        // The player sees the reward at once, however slow the disk is.
        _worth[claim] = worth;
        Tell();
        bool isTaken = await isKept;
        if (!isTaken)
        {
            _worth.Remove(claim);
            Tell();
        }
        return isTaken;
    }

    /// <summary>Claims a reward without adding it to what the player seems to own.</summary>
    public async Task<bool> Leave(string uid, QueueItemType type, string key, object payload)
    {
        if (DurableOutboundQueue.HasPending(uid, type, key))
            return false;
        bool isKept = await DurableOutboundQueue.TryEnqueuePersisted(QueueItem.Of(uid, type, key, payload));
        if (isKept)
            Tell();
        return isKept;
    }

    /// <inheritdoc cref="ClaimPendingOverlay.End"/>
    public bool End(QueueItem claim, bool isPaid)
    {
        DurableOutboundQueue.RemoveByIdempotencyKey(claim.uid, claim.type, claim.idempotencyKey);
        if (isPaid)
            _paid.Add(claim.idempotencyKey);
        if (!_worth.Remove(claim, out Dictionary<string, int>? worth))
            return false;
        int gems = worth.GetValueOrDefault(StarGem);
        if (isPaid && gems > 0)
        {
            _uncountedGems += gems;
            // A balance that was asked for before may lack these gems.
            RewardSettlement.MarkExact(RewardSettlement.WalletBarrierKey(StarGem));
        }
        return true;
    }

    /// <inheritdoc cref="ClaimPendingOverlay.CountStarGems"/>
    public void CountGems() => _uncountedGems = 0;

    public int WorthOf(string uid, string what)
    {
        if (uid.Length == 0)
            return 0;
        int sum = what == StarGem ? _uncountedGems : 0;
        long now = DurableOutboundQueue.NowUnixMs();
        if (_worth.Count > 0)
            foreach (QueueItem item in DurableOutboundQueue.SnapshotForUid(uid))
                if (_worth.TryGetValue(item, out Dictionary<string, int>? worth) && IsShown(item, now))
                    sum += worth.GetValueOrDefault(what);
        return sum;
    }

    public IEnumerable<ItemIDType> ShownOf(QueueItem item) =>
        _worth.TryGetValue(item, out Dictionary<string, int>? worth) && IsShown(item, DurableOutboundQueue.NowUnixMs())
            ? worth.Keys.Select(AccountItems.ItemOf).OfType<ItemIDType>()
            : [];

    public bool Has(string? uid, Predicate<QueueItem> isMeant) =>
        _worth.Count > 0
        && DurableOutboundQueue.SnapshotForUid(uid).Any(item => isMeant(item) && _worth.ContainsKey(item));

    public bool Has(string? uid, QueueItemType type, string key) =>
        Has(uid, item => item.type == type && item.idempotencyKey == key);

    public void ForgetAccount()
    {
        _worth.Clear();
        _paid.Clear();
        _uncountedGems = 0;
    }

    public void Tell()
    {
        Changed.Tell("claims");
        UserCurrencyManager.Instance.RefreshCurrencyUI();
    }

    public void TellAchievements(List<AchievementGrantedRewardFb> granted)
    {
        if (granted.Count > 0)
            AchievementGranted.Tell(granted, "claims");
    }

    public void TellStars(string uid, int gems)
    {
        if (gems > 0)
            StarRewardsGranted.Tell(uid, gems, "claims");
    }

    static bool IsShown(QueueItem item, long now) =>
        item.createdAtUnixMs < 1 || now - item.createdAtUnixMs <= LongestShownMilliseconds;
}
