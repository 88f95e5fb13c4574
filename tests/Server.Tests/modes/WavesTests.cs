/*
 * Checks that clearing a level of the waves is paid once and that no level can be skipped. The
 * local function Win always reports a victory, so whether it is accepted depends on the account
 * and its progress.
 */
using Xunit;

public sealed class WavesTests
{
    [Fact]
    public async Task Waves_pay_for_each_level_once_and_in_turn()
    {
        await using OneAccount account = await OneAccount.Start();
        await account.Enter(0);
        account.WaitMinutes(10);
        Assert.False((await Win("a", level: 1)).ok);
        await account.Server.MarkDeveloper(account.Player.Identity.uid);
        // The refused claim has not used up its id: "a" is accepted now.
        WaveModeClaimResponse first = await Win("a", level: 1);
        Assert.Equal(
            (true, 1, 100),
            (first.ok, first.progress.highestClearedLevel, Assert.Single(first.grantedRewards).count)
        );
        // A new claim id does not help: the level itself counts as paid.
        Assert.Empty((await Win("b", level: 1)).grantedRewards);
        // Level 2 has not been won, so level 3 is refused.
        Assert.False((await Win("c", level: 3)).ok);

        Task<WaveModeClaimResponse> Win(string claim, int level) =>
            account.Ask<WaveModeClaimResponse>(
                "gameWaveClaimClearReward",
                new WaveModeClaimRequest
                {
                    claimId = claim,
                    chapterId = "wave_001",
                    challengeLevel = level,
                    markCleared = true,
                }
            );
    }
}
