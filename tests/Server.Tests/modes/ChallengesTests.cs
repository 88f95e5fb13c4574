/*
 * Tests what a challenge chapter pays for a fall and for a victory. Fall and Win build the two
 * kinds of claim, and Ask sends them for one fixed chapter. An entry and a wait must come before a
 * claim, which StartInChapter does for all tests but the first. The sums show that a checkpoint is
 * paid once, whichever claim reaches it.
 */
using Xunit;

public sealed class ChallengesTests
{
    /// <summary>What the checkpoints on floors 10 and 20 pay.</summary>
    const int TwoCheckpoints = 100 + 100;

    /// <summary>With those on floors 30 and 40.</summary>
    const int AllCheckpoints = TwoCheckpoints + 100 + 300;

    /// <summary>Time enough for all floors of a test. The server believes nobody who was faster.</summary>
    const int MinutesForAllFloors = 10;

    [Fact]
    public async Task Chapters_are_closed_to_whoever_has_not_come_so_far()
    {
        // An ordinary account, where the other tests use a developer's. It enters and waits just
        // as they do, so the refusal isn't due to a run that was too fast.
        await using OneAccount account = await OneAccount.Start();
        await account.Enter(0);
        account.WaitMinutes(MinutesForAllFloors);
        Assert.False((await Fall(account, "a")).ok);
    }

    [Fact]
    public async Task A_fall_pays_the_checkpoints_that_were_reached_once()
    {
        await using OneAccount account = await StartInChapter();
        ChallengeChapterClaimResponse lost = await Fall(account, "a");
        Assert.Equal((true, "checkpoint"), (lost.ok, lost.rewardKind));
        // The best floor is the 24th that was reached, but payment goes only through the last
        // checkpoint below it, floor 20: 100 + 100 = 200.
        Assert.Equal(24, lost.progress.bestFloors[0].bestFloor1Based);
        Assert.Equal(20, lost.progress.checkpointClaims[0].claimedThroughFloor);
        Assert.Equal(TwoCheckpoints, lost.grantedRewards.Sum(reward => reward.count));
        Assert.True((await Fall(account, "a")).idempotent);
    }

    /// <summary>On another device, for example, while this one believed that it was over.</summary>
    [Fact]
    public async Task A_run_that_goes_on_after_its_claim_is_paid_for_what_follows()
    {
        await using OneAccount account = await StartInChapter();
        await Fall(account, "a");
        // The same claim id as the fall, but it now tells of a victory. It's not taken for a
        // repetition, and pays 600 - 200 = 400; only when the same victory is told again is it
        // idempotent.
        ChallengeChapterClaimResponse won = await Win(account, "a", level: 1);
        Assert.Equal(AllCheckpoints - TwoCheckpoints, won.grantedRewards.Sum(reward => reward.count));
        Assert.Equal((false, 1), (won.idempotent, won.progress.highestClearedLevel));
        Assert.True((await Win(account, "a", level: 1)).idempotent);
    }

    [Fact]
    public async Task A_victory_pays_what_is_new_in_it_and_opens_the_next_level()
    {
        await using OneAccount account = await StartInChapter();
        await Fall(account, "a");
        ChallengeChapterClaimResponse won = await Win(account, "b", level: 1);
        // A new claim id doesn't bring back the first two checkpoints: they count as paid for the
        // account and not for the claim.
        Assert.Equal(AllCheckpoints - TwoCheckpoints, won.grantedRewards.Sum(reward => reward.count));
        Assert.Equal((1, 2), (won.progress.highestClearedLevel, won.progress.selectedLevel));
        // Level 1 is cleared, which opens level 2 and no more, so a victory on level 3 is refused.
        Assert.False((await Win(account, "c", level: 3)).ok);
    }

    static async Task<OneAccount> StartInChapter()
    {
        OneAccount account = await OneAccount.StartAsDeveloper();
        await account.Enter(0);
        account.WaitMinutes(MinutesForAllFloors);
        return account;
    }

    /// <summary>On the 24th floor, behind two checkpoints.</summary>
    static Task<ChallengeChapterClaimResponse> Fall(OneAccount account, string claim) =>
        Ask(
            account,
            new()
            {
                claimId = claim,
                challengeLevel = 1,
                reachedFloor1Based = 24,
                clearedCheckpointFloor = 20,
            }
        );

    /// <summary>
    /// Names no floor at all: markCleared alone stands for the whole chapter, with the checkpoints
    /// on floors 30 and 40.
    /// </summary>
    static Task<ChallengeChapterClaimResponse> Win(OneAccount account, string claim, int level) =>
        Ask(
            account,
            new()
            {
                claimId = claim,
                challengeLevel = level,
                markCleared = true,
            }
        );

    /// <summary>
    /// Sets the chapter on the request it's given, so Fall and Win needn't name it.
    /// </summary>
    static Task<ChallengeChapterClaimResponse> Ask(OneAccount account, ChallengeChapterClaimRequest asked)
    {
        asked.chapterId = "classic_002";
        return account.Ask<ChallengeChapterClaimResponse>("gameChallengeClaimChapterReward", asked);
    }
}
