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
    /// Puts a claim into the queue. Until it is answered, screens add what it will bring to the balances. The caller
    /// must also start the sending of the queue; <see cref="RewardClaim"/> does all that.
    /// </summary>
    /// <param name="claim">Null for a claim for nothing.</param>
    /// <returns>
    /// True once the claim can't get lost. If the same one is already under way, nothing happens, and the task is
    /// complete with false at once.
    /// </returns>
    public async Task<bool> Take(QueueItem? claim)
    {
        if (
            claim is not { uid.Length: > 0 }
            || DurableOutboundQueue.HasPending(claim.uid, claim.type, claim.idempotencyKey)
        )
            return false;
        _worth[claim] = _paid.Contains(claim.idempotencyKey)
            ? []
            : new Dictionary<string, int>(
                RewardSettlement.SumOf(RewardSettlement.From(PromisedBy(claim))),
                StringComparer.Ordinal
            );
        Task<bool> isKept = DurableOutboundQueue.TryEnqueuePersisted(claim);
        // The player sees the reward at once, however slow the disk is.
        Tell();
        if (await isKept)
            return true;
        // The disk is full, and the claim would be lost with the game. So the server has to pay now.
        if (await OutboundCall.Send(claim, CancellationToken.None) == ExecuteResult.Success)
            return true;
        await Messages.Of(claim).Undo(claim);
        return false;
    }

    /// <summary>What the player was shown. All payloads of claims with such a field have it by the same name.</summary>
    public static List<QuestRewardEntryFb> PromisedBy(QueueItem claim) =>
        claim.Payload<Preview>()?.previewRewards ?? [];

    /// <summary>Removes a claim from the queue, because it was answered.</summary>
    /// <param name="isPaid">If so, its gems are still added to the balance until the server tells the new one.</param>
    /// <returns>Whether the reward was claimed since the game was started.</returns>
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

    /// <summary>
    /// Called when the server has told the balance of star gems, which includes those of all paid claims.
    /// </summary>
    public void CountGems() => _uncountedGems = 0;

    /// <summary>Whether the server has paid it since the game was started.</summary>
    public bool IsPaid(QueueItem claim) => _paid.Contains(claim.idempotencyKey);

    public int WorthOf(string uid, string what)
    {
        if (uid.Length == 0)
            return 0;
        int sum = what == StarGem ? _uncountedGems : 0;
        long now = DurableOutboundQueue.NowUnixMs();
        foreach ((QueueItem claim, Dictionary<string, int> worth) in _worth)
            if (claim.uid == uid && IsShown(claim, now))
                sum += worth.GetValueOrDefault(what);
        return sum;
    }

    /// <summary>The items that screens already count as owned because of this claim.</summary>
    public IEnumerable<ItemIDType> ShownOf(QueueItem item) =>
        _worth.TryGetValue(item, out Dictionary<string, int>? worth) && IsShown(item, DurableOutboundQueue.NowUnixMs())
            ? worth.Keys.Select(AccountItems.ItemOf).OfType<ItemIDType>()
            : [];

    public bool Has(string? uid, Predicate<QueueItem> isMeant) =>
        _worth.Keys.Any(claim => claim.uid == uid && isMeant(claim));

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

    sealed class Preview
    {
        public List<QuestRewardEntryFb> previewRewards = [];
    }
}
