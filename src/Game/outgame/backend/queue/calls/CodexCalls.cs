/*
 * Claims one reward of the hero codex, and writes the confirmed ids and the star gem balance into
 * local state before it tells the listeners. An unusable payload or answer ends as a dead letter
 * with nothing written. A refusal comes as an exception instead, and QueueCalls uses IsRefused to
 * turn it into Rejected.
 */
using Engine;
using static OutGame.Backend.DurableOutboundQueue;

namespace OutGame.Backend;

/// <summary>Rewards of the hero codex.</summary>
static class CodexCalls
{
    const string NotReached = "ERR_HERO_DICTIONARY_REQUIREMENTS_NOT_MET";

    public static async Task<ExecuteResult> Claim(QueueItem item, HeroDictionaryClaimPayload said, CancellationToken ct)
    {
        if (string.IsNullOrWhiteSpace(said.achievementId))
            return ExecuteResult.DeadLetter;
        HeroDictionaryClaimResponse answer = await BackendClients.HeroDictionary.ClaimRewardAsync(
            new() { achievementId = said.achievementId, idempotencyKey = item.idempotencyKey },
            ct
        );
        // The answer must name the claimed id and also list it as claimed.
        if (
            !answer.ok
            || answer.starGemBalance < 0
            || answer.achievementId != said.achievementId
            || !answer.claimedAchievementIds.Contains(said.achievementId)
        )
            return ExecuteResult.DeadLetter;
        SaveLoadDataManager.Instance.MergeHeroDictionaryCompletedIds(answer.claimedAchievementIds);
        // A repeated answer still sets the balance, but isn't a fresh grant.
        RewardSettlement.ApplyConfirmed(
            [RewardSettlement.Entry.Of(ItemIDType.StarGem, answer.starGemBalance, answer.rewardAmount)],
            freshGrant: !answer.idempotent
        );
        Game.Own<QueueListeners>().EntryClaimed.Tell(item.uid, item.idempotencyKey, answer, "queue");
        return ExecuteResult.Success;
    }

    public static bool IsRefused(BackendApiException refusal) =>
        refusal.Code == "FAILED_PRECONDITION" && refusal.RawBody.Contains(NotReached, StringComparison.Ordinal);
}
