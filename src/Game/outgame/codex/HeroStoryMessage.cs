using Engine;
using OutGame.Backend;
using static OutGame.Backend.DurableOutboundQueue;

/// <summary>
/// Claims the reward of a hero's story. Unlike other claims, it isn't shown before the server has paid.
/// </summary>
sealed class HeroStoryMessage : ClaimMessage<HeroDictionaryClaimPayload>
{
    const string NotReached = "ERR_HERO_DICTIONARY_REQUIREMENTS_NOT_MET";

    public override bool IsNeverGivenUp => true;

    protected override async Task<ExecuteResult> Send(
        QueueItem item,
        HeroDictionaryClaimPayload said,
        CancellationToken ct
    )
    {
        if (string.IsNullOrWhiteSpace(said.achievementId))
            return ExecuteResult.DeadLetter;
        (HeroDictionaryClaimResponse answer, RewardSettlement.ReadTicket asked) = await Hear(
            BackendClients.HeroDictionary.ClaimRewardAsync(
                new() { achievementId = said.achievementId, idempotencyKey = item.idempotencyKey },
                ct
            )
        );
        if (
            !answer.ok
            || answer.starGemBalance < 0
            || answer.achievementId != said.achievementId
            || !answer.claimedAchievementIds.Contains(said.achievementId)
        )
            return ExecuteResult.DeadLetter;
        SaveLoadDataManager.Instance.MergeHeroDictionaryCompletedIds(answer.claimedAchievementIds);
        RewardSettlement.TakeOver(
            [RewardSettlement.Entry.Of(ItemIDType.StarGem, answer.starGemBalance, answer.rewardAmount)],
            asked,
            answer.idempotent
        );
        Game.Own<QueueListeners>().EntryClaimed.Tell(item.uid, item.idempotencyKey, answer, "queue");
        return ExecuteResult.Success;
    }

    protected override bool IsForGood(BackendApiException refusal) =>
        base.IsForGood(refusal)
        || refusal.Code == "FAILED_PRECONDITION" && refusal.RawBody.Contains(NotReached, StringComparison.Ordinal);

    /// <summary>The server knows the heroes otherwise than this device, which still offers the reward.</summary>
    protected override void Reread(QueueItem item) =>
        RewardSettlement.RecoverAuthority(RewardSettlement.Domain.Character);
}
