/*
 * Checks when a challenge chapter counts as open, by holding the stage it requires against a
 * number for normal stages and a track for each campaign chapter.
 */
using Xunit;

public sealed class ChallengeChapterUnlockEvaluatorTests
{
    [Theory]
    [InlineData("main_001", 4, true)]
    [InlineData("main_001", 5, false)]
    [InlineData("main_002", 2, true)]
    [InlineData("main_002", 3, false)]
    [InlineData("main_003", 1, false)]
    public void A_clear_in_the_first_chapter_counts_before_the_server_has_heard_of_it(
        string campaign,
        int stage,
        bool isOpen
    )
    {
        using GameDriver driver = GameDriver.Start("dim");
        ServerAuthorityData server = driver.Find<SaveLoadDataManager>().Server;
        // Cleared indexes count from 0: index 1 in main_002 opens stage 2, not 3. In main_001 this
        // 3 outruns the track's 2, and so opens stage 4.
        server.highestNormalStageCleared = 3;
        // main_003 isn't marked as unlocked, so its index of 7 opens not even stage 1.
        server.campaignProgress.tracks =
        [
            new() { chapterId = "main_001", highestClearedStageIndex = 2 },
            new()
            {
                chapterId = "main_002",
                unlocked = true,
                highestClearedStageIndex = 1,
            },
            new() { chapterId = "main_003", highestClearedStageIndex = 7 },
        ];
        var chapter = new ChallengeChapterDefinition
        {
            unlockCondition = new() { campaignChapterId = campaign, requiredNormalStageNumber = stage },
        };
        Assert.Equal(isOpen, ChallengeChapterUnlockEvaluator.IsUnlocked(chapter));
    }
}
