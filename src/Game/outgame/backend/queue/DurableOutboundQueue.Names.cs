using Engine;
using OutGame.Auth;

namespace OutGame.Backend;

/// <summary>Members that each concern one kind of message, and lead to its class.</summary>
public static partial class DurableOutboundQueue
{
    /// <summary>The server has taken a raid's result from the queue. The text is the account's id.</summary>
    public static event Action<string, BorderBlockadeSubmitRunResponse>? OnBorderBlockadeSubmitSucceeded
    {
        add => Listeners.RaidSubmitted += value;
        remove => Listeners.RaidSubmitted -= value;
    }

    /// <summary>
    /// The server has paid a reward of the hero codex. The texts are the account's id and the item's key.
    /// </summary>
    public static event Action<string, string, HeroDictionaryClaimResponse>? OnHeroDictionaryClaimSucceeded
    {
        add => Listeners.EntryClaimed += value;
        remove => Listeners.EntryClaimed -= value;
    }

    static QueueListeners Listeners => Game.Own<QueueListeners>();

    /// <inheritdoc cref="Message.IsClaim"/>
    public static bool IsClaimType(QueueItemType type) => Messages.Of(type).IsClaim;

    public static bool HasPendingAstraUpgradeForUid(string uid) => HasPending(uid, QueueItemType.AstraUpgradeStat);

    // Satiety, and the runs that it pays for.

    public static bool HasPendingSatietyForUid(string uid) =>
        HasPending(uid, QueueItemType.WalletSpendSatiety) || HasPending(uid, QueueItemType.WalletAddSatiety);

    /// <summary>
    /// Whether a payment for a run waits that an older release has added, when the server still named the runs.
    /// </summary>
    public static bool HasPendingLegacyNormalRunStartForUid(string uid) =>
        Has(uid, static item =>
            item.type == QueueItemType.WalletSpendSatiety
            && !IsEventModeSatietySpendKey(item.idempotencyKey)
            && IsLegacyServerIssuedRunPayload(item.payloadJson)
        );

    public static bool IsEventModeSatietySpendKey(string key) => RunPaymentMessage.IsKeyOfSpecialMode(key);

    public static bool IsLegacyServerIssuedRunPayload(string payloadJson) =>
        RunPaymentMessage.IsOfOlderRelease(payloadJson);

    // Stones and the hero codex.

    /// <summary>Whether a stone that the player has earned waits for room in his inventory.</summary>
    public static bool IsWaitingForRoom(string? uid) => Has(uid, StoneMessage.IsWaitingForRoom);

    /// <summary>Called when the inventory has room again.</summary>
    public static void RetryPendingStoneAddsNow(string uid)
    {
        if (MakeDue(uid, static item => item.type == QueueItemType.StoneAdd))
            TryFlushAsync(uid).Watch("sending stones");
    }

    public static void RetryPendingHeroDictionaryClaimNow(string uid, string idempotencyKey) =>
        MakeDue(uid, QueueItemType.HeroDictionaryClaim, idempotencyKey);

    // Results of raids.

    /// <summary>Empty while nobody is signed in.</summary>
    public static string BorderBlockadeAuthenticatedUid() => AuthRuntimeContext.Uid;

    /// <inheritdoc cref="RaidMessage.Leave"/>
    public static Task<bool> PreserveBorderBlockadeResult(
        string uid,
        string eventId,
        string releaseChannel,
        BorderBlockadeSubmitRunRequest request
    ) => RaidMessage.Leave(uid, eventId, releaseChannel, request);

    public static bool HasDueBorderBlockadeResult(string uid) =>
        ReleaseChannelContext.IsResolved
        && !IsFlushInProgress
        && !Flush.IsPausedForAppCheck(uid)
        && Has(uid, static item =>
            item is { type: QueueItemType.BorderBlockadeSubmitRun, retrySuspended: false } && OutboundFlush.IsDue(item)
        );
}
