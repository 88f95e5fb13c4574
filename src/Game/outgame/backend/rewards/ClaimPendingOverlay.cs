using Engine;
using OutGame.Auth;

namespace OutGame.Backend;

/// <summary>
/// Lets players claim a reward without waiting for the server: the claim goes into the queue, and until it is answered,
/// screens add what it will bring to what the player owns. The caller must also start the sending of the queue.
/// </summary>
public static partial class ClaimPendingOverlay
{
    internal const string StarGem = "StarGem";

    const string AccelerationTicket = "acceleration_ticket";

    /// <summary>What the server's answer means for a claim.</summary>
    public enum ReconcileOutcome
    {
        Committed = 0,

        /// <summary>
        /// The reward was paid before: either the answer to this claim was lost, or another device has claimed it.
        /// </summary>
        AlreadyDone = 1,
        Rejected = 2,

        /// <summary>The answer doesn't prove that the reward was paid, so the claim is sent again.</summary>
        Retry = 3,
    }

    /// <summary>A reward was claimed, paid or refused.</summary>
    public static event Action? OnChanged
    {
        add => Claims.Changed += value;
        remove => Claims.Changed -= value;
    }

    /// <summary>The server has paid for stars of the campaign. Gives the account's id and the number of gems.</summary>
    public static event Action<string, int>? OnCampaignStarRewardsGranted
    {
        add => Claims.StarRewardsGranted += value;
        remove => Claims.StarRewardsGranted -= value;
    }

    internal static PendingClaims Claims => Game.Own<PendingClaims>();

    /// <summary>The answer to a claim for nothing.</summary>
    internal static Task<bool> Refused => Task.FromResult(false);

    /// <summary>
    /// Sends the newest claim, whose rewards the player already sees in a popup. If he has got them on another device
    /// before, they are removed from the popup. That must be known before the claim is sent: its key is the same on all
    /// devices, so the answer would look as if it had been sent twice from here.
    /// </summary>
    /// <param name="wasHad">Asks the server whether it has paid these rewards before.</param>
    public static async Task Send(string uid, IReadOnlyList<RewardPopup.RewardItemData> shown, Task<bool> wasHad)
    {
        QueueItem? claim = DurableOutboundQueue
            .SnapshotForUid(uid)
            .LastOrDefault(static item => Messages.Of(item).IsClaim);
        bool isPaid = await wasHad;
        // If the queue has already sent the claim, the server may mean this very payment.
        if (isPaid && DurableOutboundQueue.IsStillQueued(claim))
            PopupCanvasManager.Instance.rewards.Withdraw(shown);
        await DurableOutboundQueue.TryFlushAsync(uid);
    }

    /// <summary>Forgets all claims, because another account plays from now on.</summary>
    public static void ClearAccountScopedCache() => Claims.ForgetAccount();

    // Called when the server has answered.

    /// <summary>Removes a claim from the queue.</summary>
    /// <param name="isPaid">If so, its gems are still added to the balance until the server tells the new one.</param>
    /// <returns>Whether the reward was claimed since the game was started.</returns>
    internal static bool End(QueueItem claim, bool isPaid) => Claims.End(claim, isPaid);

    /// <summary>The items that screens already count as owned because of this claim.</summary>
    internal static IEnumerable<ItemIDType> ShownOf(QueueItem item) => Claims.ShownOf(item);

    /// <summary>
    /// Called when the server has told the balance of star gems, which includes those of all paid claims.
    /// </summary>
    internal static void CountStarGems() => Claims.CountGems();

    internal static void NotifyChanged() => Claims.Tell();

    internal static void NotifyAchievementGranted(List<AchievementGrantedRewardFb> granted) =>
        Claims.TellAchievements(granted);

    internal static void NotifyCampaignStarRewardsGranted(string uid, int serverRewardAmount) =>
        Claims.TellStars(uid, serverRewardAmount);
}
