/*
 * Checks how a classic run is cut into segments of one stage each: which saved stages survive, how
 * the run moves from boss to boss, and how a challenge chapter brings stages of its own. The tests
 * work on the saved run in the progress, let the segments of the StageManager prepare or advance
 * it, and read the outcome back from that same progress. The constructor starts a driver for each
 * case and selects the Classic mode first, because choosing a mode also changes what the progress
 * holds.
 */
using Xunit;

public sealed class ClassicSegmentsTests : IDisposable
{
    readonly GameDriver _driver = GameDriver.Start();
    readonly StageManager _stages;
    readonly ProgressSave _progress;

    public ClassicSegmentsTests()
    {
        _stages = _driver.Find<StageManager>();
        _progress = _driver.Find<SaveLoadDataManager>().Progress;
        _stages.SetSelectedGameMode(GameModeType.Classic, saveImmediately: false);
    }

    public void Dispose() => _driver.Dispose();

    /// <summary>
    /// A saved stage fits if its theme is the one its place calls for. Prison is of Theme1, so
    /// "Sewer Prison ..." fails at its second place and all four are drawn anew. The two stages
    /// "Sewer Library" are redrawn at segment 0, but at segment 1 they stay and the run is filled
    /// up to four.
    /// </summary>
    [Theory]
    [InlineData("", 0, true)]
    [InlineData("Sewer Library", 0, true)]
    [InlineData("Sewer Library", 1, false)]
    [InlineData("Sewer Prison Garden Gate", 2, true)]
    [InlineData("Prison Harbor Garden Gate", 2, false)]
    public void A_run_keeps_its_stages_as_long_as_they_fit(string saved, int segment, bool isDrawnAnew)
    {
        StageType[] known = [.. saved.Split(' ', StringSplitOptions.RemoveEmptyEntries).Select(Enum.Parse<StageType>)];
        _progress.classicRun = new() { selectedStages = [.. known], currentSegmentIndex = segment };
        ClassicRunState run = _stages.Segments.Prepare();
        Assert.Equal(
            [ThemeGroup.Theme1, ThemeGroup.Theme2, ThemeGroup.Theme3, ThemeGroup.Theme4],
            run.selectedStages.Select(StageTypeConverter.GetThemeGroup)
        );
        // The saved run is made without a seed, so a seed other than 0 shows that stages were
        // drawn. A new draw also puts the run back to segment 0.
        Assert.Equal((isDrawnAnew, isDrawnAnew ? 0 : segment), (run.selectionSeed != 0, run.currentSegmentIndex));
        if (!isDrawnAnew)
            Assert.Equal(known, run.selectedStages.Take(known.Length));
    }

    [Fact]
    public void A_run_goes_from_boss_to_boss()
    {
        GameManager.Instance.SetState(GameManager.GameState.InRun);
        for (int segment = 0; segment < 4; segment++)
        {
            StageType played = _stages.GetUpcomingRunStartStage();
            _stages.BeginStage(played);
            // Index 9 is the boss floor of a ten-floor stage. In segment 2 it is shown as 2 * 10 +
            // 9 + 1 = 30 of 40.
            _progress.currentFloorInStage = 9;
            int floors = _stages.GetActiveFloorCount();
            _stages.SyncFromProgress();
            Assert.Equal(
                (10, segment * 10 + 10, 40),
                (floors, _stages.GetDisplayedCurrentFloor(), _stages.GetDisplayedTotalFloors())
            );
            // The tuple is evaluated from left to right, so the call has filled floor before it is
            // read. The last boss leaves no checkpoint, and floor is then 0.
            Assert.Equal(
                (segment < 3, segment < 3 ? segment * 10 + 10 : 0),
                (_stages.Segments.TryGetBossCheckpoint(out int floor), floor)
            );
            Assert.Equal(segment < 3, _stages.Segments.TryPeekNext(out StageType next));
            if (segment == 3)
                break;
            _stages.Segments.Advance();
            Assert.Equal(
                (next, segment * 10 + 10),
                (_stages.GetUpcomingRunStartStage(), _progress.classicRun.currentGlobalFloorIndex)
            );
        }
    }

    [Fact]
    public void A_chapter_may_lead_through_the_same_stage_twice()
    {
        // With the same stage in both places its type can't tell where the run stands. The saved
        // index has to decide: segment 1 starts at global floor 10 and has nothing after it.
        _progress.classicRun = new()
        {
            chapterId = _driver.Content.All<ChallengeChapterDefinition>().First().ChapterId,
            selectedStages = [StageType.ForbiddenForest, StageType.ForbiddenForest],
            currentSegmentIndex = 1,
        };
        _stages.BeginStage(StageType.ForbiddenForest);
        Assert.Equal(
            (1, 10, false),
            (
                _progress.classicRun.currentSegmentIndex,
                _progress.classicRun.currentGlobalFloorIndex,
                _stages.Segments.TryPeekNext(out _)
            )
        );
    }

    [Fact]
    public void A_challenge_chapter_brings_stages_of_its_own()
    {
        Assert.False(_stages.Segments.Prepare(null, forceReset: true));
        ChallengeChapterDefinition chapter = _driver.Content.All<ChallengeChapterDefinition>().First();
        Assert.True(_stages.Segments.Prepare(chapter, forceReset: true));
        // An index past the end is pulled back to the last segment by the next Prepare, which
        // without arguments also keeps the chapter.
        _progress.classicRun.currentSegmentIndex = 99;
        Assert.Equal(
            (chapter.Segments.Count, chapter.Segments.Count - 1, chapter.ChapterId),
            (ClassicSegments.Count, _stages.Segments.Prepare().currentSegmentIndex, _progress.classicRun.chapterId)
        );
    }
}
