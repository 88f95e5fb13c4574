/*
 * Pins the numbers under which rooms of a run and stages of the campaign are saved, with no game
 * running. The numbers are keys in saves, so a change to them would lose track of what players
 * have stored.
 */
using Xunit;

public sealed class FloorTests
{
    /// <summary>
    /// Normal mode ignores the segment. In Classic, floor 3 of segment 2 becomes 2 × 10 + 3 = 23,
    /// while 12 stays as it is, 40 comes down to 39 and -1 passes through.
    /// </summary>
    [Theory]
    [InlineData(GameModeType.Normal, 3, 2, 3)]
    [InlineData(GameModeType.Classic, 3, 2, 23)]
    [InlineData(GameModeType.Classic, 12, 2, 12)]
    [InlineData(GameModeType.Classic, 40, 9, 39)]
    [InlineData(GameModeType.Classic, -1, 2, -1)]
    public void Each_room_of_a_run_is_kept_under_its_own_number(GameModeType mode, int floor, int segment, int key) =>
        Assert.Equal(
            key,
            StageManager.GetStableRoomSaveKeyForLinearFloor(
                floor,
                new()
                {
                    gameMode = mode,
                    classicRun = new() { currentSegmentIndex = segment },
                }
            )
        );

    /// <summary>
    /// The first key is 1,000,000 + 2 × 10,000 + 5,000 for Hard + 7. Stage 5,000 on Normal would
    /// land where the numbers of Hard begin, and it is refused. So are chapters above 100,000 and
    /// names without a number.
    /// </summary>
    [Theory]
    [InlineData("chapter_2", CampaignDifficulty.Hard, 7, 1_025_007)]
    [InlineData("chapter_2", CampaignDifficulty.Normal, 5000, 0)]
    [InlineData("chapter_100000", CampaignDifficulty.Normal, 1, 1_001_000_001)]
    [InlineData("chapter_100001", CampaignDifficulty.Normal, 1, 0)]
    [InlineData("chapter", CampaignDifficulty.Normal, 1, 0)]
    [InlineData("chapter_x", CampaignDifficulty.Normal, 1, 0)]
    public void Each_stage_of_the_campaign_has_its_own_record(
        string chapter,
        CampaignDifficulty difficulty,
        int stage,
        int expected
    )
    {
        bool isKnown = CampaignProgressService.TryGetSurvivalStageKey(
            new()
            {
                chapterId = chapter,
                difficulty = difficulty,
                stageIndex = stage,
            },
            out int key
        );
        // An expected 0 stands for a refusal, which must both return false and leave the key at 0.
        Assert.Equal((expected > 0, expected), (isKnown, key));
    }
}
