using Engine;
using OutGame.Auth;

namespace OutGame.Backend;

/// <summary>
/// A reward counts as taken from the tap on: the claim waits in the queue, and screens add what it will bring until the
/// server has answered. The caller that takes a reward also starts the sending.
/// </summary>
public static partial class ClaimPendingOverlay
{
    internal const string StarGem = "StarGem";

    const string AccelerationTicket = "acceleration_ticket";

    /// <summary>A reward was taken, paid or refused.</summary>
    public static event Action? OnChanged
    {
        add => Claims.Changed += value;
        remove => Claims.Changed -= value;
    }

    /// <summary>The stars of the campaign were paid. Tells the account and the number of gems.</summary>
    public static event Action<string, int>? OnCampaignStarRewardsGranted
    {
        add => Claims.StarRewardsGranted += value;
        remove => Claims.StarRewardsGranted -= value;
    }

    static PendingClaims Claims => Game.Own<PendingClaims>();

    /// <summary>
    /// Sends the claim that was left last, and whose rewards the player sees already. If he had them on another device,
    /// they are taken out of the popup again. The server is asked about that first: the key of a claim is the same on
    /// all devices, so its answer wouldn't tell.
    /// </summary>
    /// <param name="wasHad">Whether the server has paid these rewards before.</param>
    public static async Task Send(string uid, IReadOnlyList<RewardPopup.RewardItemData> shown, Task<bool> wasHad)
    {
        QueueItem? claim = DurableOutboundQueue
            .SnapshotForUid(uid)
            .LastOrDefault(static item => DurableOutboundQueue.IsClaimType(item.type));
        bool isPaid = await wasHad;
        // The queue may have sent the claim meanwhile, and then the server speaks of this very one.
        if (isPaid && DurableOutboundQueue.IsStillQueued(claim))
            PopupCanvasManager.Instance.rewards.Withdraw(shown);
        await DurableOutboundQueue.TryFlushAsync(uid);
    }

    /// <summary>The key of today's gift.</summary>
    public static string BuildDailyGiftIdempotencyKey(string seasonId, int day) => ClaimKeys.DailyGift(seasonId, day);

    /// <summary>Forgets all claims, because another account plays from now on.</summary>
    public static void ClearAccountScopedCache() => Claims.Forget();

    // Called when the server has answered.

    /// <summary>Takes a claim out of the queue.</summary>
    /// <param name="isPaid">The gems of a paid claim stay in sight until the server tells the balance.</param>
    /// <returns>Whether the reward was taken since the game began.</returns>
    internal static bool End(QueueItem claim, bool isPaid) => Claims.End(claim, isPaid);

    /// <summary>What is counted as owned because of this claim.</summary>
    internal static IEnumerable<ItemIDType> ShownOf(QueueItem item) => Claims.ShownOf(item);

    /// <summary>The server has told the balance of star gems.</summary>
    internal static void CountStarGems() => Claims.CountGems();

    internal static void NotifyChanged() => Claims.Tell();

    internal static void NotifyAchievementGranted(List<AchievementGrantedRewardFb> granted) =>
        Claims.TellAchievements(granted);

    internal static void NotifyCampaignStarRewardsGranted(string uid, int serverRewardAmount) =>
        Claims.TellStars(uid, serverRewardAmount);

    internal static string CatalogOf(string? catalogId) =>
        string.IsNullOrEmpty(catalogId) ? AchievementManager.Catalog : catalogId;
}
