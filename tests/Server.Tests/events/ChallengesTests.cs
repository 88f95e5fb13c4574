/*
 * Plays one account through the rewards for chapters of challenges: a claim is refused, then paid
 * for a lost run, then for a won one. Fall and Win fill in a request, and Ask sends it for one and
 * the same chapter. What a claim pays depends on the claims before it, so the order of the calls
 * matters.
 */
using Xunit;

public sealed class ChallengesTests
{
    [Fact]
    public async Task Chapters_of_challenges_pay_for_what_was_new_in_them()
    {
        await using OneAccount account = await OneAccount.Start();
        await account.Enter(0);
        account.WaitMinutes(10);
        Assert.False((await Fall("a")).ok);
        await account.Server.MarkDeveloper(account.Player.Identity.uid);
        // The name that was just refused is used again and now pays, so a refusal doesn't use it
        // up. Only a paid claim makes the next one of that name idempotent.
        ChallengeChapterClaimResponse lost = await Fall("a");
        Assert.Equal(
            (true, "checkpoint", 24, 20, 200),
            (
                lost.ok,
                lost.rewardKind,
                lost.progress.bestFloors[0].bestFloor1Based,
                lost.progress.checkpointClaims[0].claimedThroughFloor,
                lost.grantedRewards.Sum(reward => reward.count)
            )
        );
        Assert.True((await Fall("a")).idempotent);
        // The win pays 400 on top of the 200 for the lost run and moves the selected level to 2.
        // Level 3 would skip that one, so the claim after it is refused.
        ChallengeChapterClaimResponse won = await Win("b", level: 1);
        Assert.Equal(
            (400, 1, 2),
            (
                won.grantedRewards.Sum(reward => reward.count),
                won.progress.highestClearedLevel,
                won.progress.selectedLevel
            )
        );
        Assert.False((await Win("c", level: 3)).ok);

        Task<ChallengeChapterClaimResponse> Fall(string claim) =>
            Ask(
                new()
                {
                    claimId = claim,
                    challengeLevel = 1,
                    reachedFloor1Based = 24,
                    clearedCheckpointFloor = 20,
                }
            );

        Task<ChallengeChapterClaimResponse> Win(string claim, int level) =>
            Ask(
                new()
                {
                    claimId = claim,
                    challengeLevel = level,
                    markCleared = true,
                }
            );

        Task<ChallengeChapterClaimResponse> Ask(ChallengeChapterClaimRequest asked)
        {
            asked.chapterId = "classic_002";
            return account.Ask<ChallengeChapterClaimResponse>("gameChallengeClaimChapterReward", asked);
        }
    }
}
