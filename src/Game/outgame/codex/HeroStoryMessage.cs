/*
 * Carries the claim of one story through the outbound queue. Of packs the story into an item, Send
 * stops one that names no story, and Ask posts the rest under the item's key. Settle checks the
 * answer, has the completed stories and the star gems written to the save, and then tells the
 * listeners.
 */
using Engine;
using OutGame.Backend;
using static OutGame.Backend.RewardSettlement;
using Payload = OutGame.Backend.DurableOutboundQueue.HeroDictionaryClaimPayload;

/// <summary>
/// Claims the reward of a hero's story. Unlike other claims, it isn't shown before the server has paid.
/// </summary>
sealed class HeroStoryMessage : ClaimMessage<Payload, HeroDictionaryClaimResponse>
{
    const string NotReached = "ERR_HERO_DICTIONARY_REQUIREMENTS_NOT_MET";

    public override bool IsNeverGivenUp => true;

    /// <summary>
    /// Depends on the story alone, so claiming story "a" again gives the same key,
    /// "hero_dictionary_reward_a", which Ask also sends to the server.
    /// </summary>
    public static string KeyOf(string story) => "hero_dictionary_reward_" + story;

    public static QueueItem Of(string uid, string story) =>
        QueueItem.Of(uid, QueueItemType.HeroDictionaryClaim, KeyOf(story), new Payload { achievementId = story });

    public override ClaimVerdict Settle(QueueItem item, HeroDictionaryClaimResponse answer, ReadTicket asked)
    {
        string? story = item.Payload<Payload>()?.achievementId;
        // The answer must name the story that was asked for and also list it as claimed. Otherwise
        // nothing is written and no listener hears of it.
        if (
            !answer.ok
            || answer.starGemBalance < 0
            || answer.achievementId != story
            || !answer.claimedAchievementIds.Contains(story)
        )
            return ClaimVerdict.Rejected;
        Finish(item, ClaimVerdict.Committed, Write);
        Game.Own<QueueListeners>().EntryClaimed.Tell(item.uid, item.idempotencyKey, answer, "queue");
        return ClaimVerdict.Committed;

        void Write()
        {
            SaveLoadDataManager.Instance.MergeHeroDictionaryCompletedIds(answer.claimedAchievementIds);
            TakeOver(
                [Entry.Of(ItemIDType.StarGem, answer.starGemBalance, answer.rewardAmount)],
                asked,
                answer.idempotent
            );
        }
    }

    protected override async Task<ExecuteResult> Send(QueueItem item, Payload said, CancellationToken ct) =>
        string.IsNullOrWhiteSpace(said.achievementId) ? ExecuteResult.DeadLetter : await base.Send(item, said, ct);

    protected override Task<HeroDictionaryClaimResponse> Ask(QueueItem item, Payload said, CancellationToken ct) =>
        BackendClients.HeroDictionary.ClaimRewardAsync(
            new() { achievementId = said.achievementId, idempotencyKey = item.idempotencyKey },
            ct
        );

    /// <summary>
    /// The code alone isn't enough here: FAILED_PRECONDITION is final only if the body also names
    /// the unmet requirements, unless the base class already calls the refusal final.
    /// </summary>
    protected override bool IsForGood(BackendApiException refusal) =>
        base.IsForGood(refusal)
        || refusal.Code == "FAILED_PRECONDITION" && refusal.RawBody.Contains(NotReached, StringComparison.Ordinal);

    /// <summary>The server knows the heroes otherwise than this device, which still offers the reward.</summary>
    protected override void Reread(QueueItem item) => RecoverAuthority(Domain.Character);
}
