/*
 * Turns achievement claims into queue items and carries their answers into the save. Both ways of
 * making an item end in the private Of, which fills in a missing catalog; a claim of everything
 * has an empty achievement id and tier 0. Ask sends the payload under the item's own key, and
 * Settle turns the answer into a verdict and hands the writing of state and rewards to Finish.
 */
using System.Globalization;
using OutGame.Backend;
using static OutGame.Backend.RewardSettlement;
using Payload = OutGame.Backend.DurableOutboundQueue.AchievementClaimPayload;

/// <summary>
/// Claims one tier of an achievement, or all that are reached. The game asks the server directly instead, but older
/// releases have left such claims.
/// </summary>
sealed class AchievementMessage : ClaimMessage<Payload, AchievementStateResponse>
{
    /// <summary>
    /// The same catalog, achievement and tier give the same key in any culture, such as
    /// claim:achTier:main:boss:2.
    /// </summary>
    public static string KeyOf(string catalogId, string achievementId, int tierOrder) =>
        string.Create(CultureInfo.InvariantCulture, $"claim:achTier:{catalogId}:{achievementId}:{tierOrder}");

    public static string CatalogOf(string? catalogId) =>
        string.IsNullOrEmpty(catalogId) ? AchievementManager.Catalog : catalogId;

    /// <summary>
    /// The key gets the filled-in catalog too, so null and the default's own name lead to one key.
    /// </summary>
    public static QueueItem Of(
        string? uid,
        string? catalogId,
        string achievementId,
        int tierOrder,
        List<QuestRewardEntryFb>? rewards
    ) => Of(uid, KeyOf(CatalogOf(catalogId), achievementId, tierOrder), catalogId, achievementId, tierOrder, rewards);

    /// <param name="signature">Identifies the set of claimed tiers.</param>
    public static QueueItem OfAll(string? uid, string? catalogId, int signature, List<QuestRewardEntryFb>? rewards) =>
        Of(
            uid,
            string.Create(CultureInfo.InvariantCulture, $"claim:achAll:{CatalogOf(catalogId)}:{signature}"),
            catalogId,
            achievementId: "",
            tierOrder: 0,
            rewards
        );

    public override ClaimVerdict Settle(QueueItem item, AchievementStateResponse answer, ReadTicket asked)
    {
        // Success is looked at first; a refusal counts as done already if its error contains the
        // code anywhere, in upper or lower case.
        ClaimVerdict verdict =
            answer.ok ? ClaimVerdict.Committed
            : answer.error.Contains("ALREADY_CLAIMED", StringComparison.OrdinalIgnoreCase) ? ClaimVerdict.AlreadyDone
            : ClaimVerdict.Rejected;
        List<Entry> paid = From(answer.grantedRewards);
        bool isOld = answer.idempotent || IsOvertaken(paid, asked);
        return Finish(item, verdict, Write);

        void Write()
        {
            // Comes before the rewards, and after a refusal too. As no sent report is passed,
            // doubts about counted totals stay as they are.
            AchievementManager.Instance.ReplaceState(answer);
            if (answer.ok)
                ApplyConfirmed(paid, freshGrant: !isOld);
            RecoverAuthority(UntoldOf(item, paid));
            if (answer.ok)
                Claims.TellAchievements(answer.grantedRewards);
        }
    }

    /// <summary>
    /// A repeated attempt carries the item's stored key again, not a new one.
    /// </summary>
    protected override Task<AchievementStateResponse> Ask(QueueItem item, Payload said, CancellationToken ct) =>
        AchievementManager.ExecuteQueuedClaimAsync(
            said.achievementId,
            said.tierOrder,
            CatalogOf(said.catalogId),
            item.idempotencyKey,
            ct
        );

    /// <summary>A tier is shown as taken only once the server has paid it.</summary>
    protected override void Reread(QueueItem item) { }

    static QueueItem Of(
        string? uid,
        string key,
        string? catalogId,
        string achievementId,
        int tierOrder,
        List<QuestRewardEntryFb>? rewards
    ) =>
        QueueItem.Of(
            uid,
            QueueItemType.AchievementClaim,
            key,
            new Payload
            {
                achievementId = achievementId,
                tierOrder = tierOrder,
                catalogId = CatalogOf(catalogId),
                previewRewards = rewards ?? [],
            }
        );
}
