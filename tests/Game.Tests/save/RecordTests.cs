/*
 * Exercises the records that the save keeps of a player: best floors, claimed checkpoints, raid
 * scores, stage guides, seen banners, language, launches and play time. The tests call the save
 * manager of a loaded SavedGame, then read back through its getters or its Local data, and in one
 * place from the disk. Guides and banners also depend on the session, which SignIn sets before
 * they are read or written. The language test builds a second game of its own, because what lies
 * in the file and the key-value store must be there before loading.
 */
using Engine;
using OutGame.Auth;
using Xunit;

public sealed class RecordTests : IDisposable
{
    /// <summary>
    /// xUnit makes a new instance of the class for each test case, so records made in one test are
    /// not found in the next.
    /// </summary>
    readonly SavedGame _game = new SavedGame().Load();
    SaveLoadDataManager Save => _game.Save;

    public void Dispose() => _game.Dispose();

    /// <summary>
    /// The third argument keeps separate bests for one stage. After 7 and 5 under 100, the best is
    /// 7, and a plain Of finds it. The later 3, recorded without that argument, stands apart: 100
    /// still answers 7, plain Of now answers 3, and 101, under which nothing was recorded, answers
    /// 0.
    /// </summary>
    [Fact]
    public void The_best_floor_of_a_stage_stays()
    {
        Save.BestFloors.Record(StageType.Prison, 7, 100);
        Save.BestFloors.Record(StageType.Prison, 5, 100);
        Assert.Equal(7, Save.BestFloors.Of(StageType.Prison));
        Save.BestFloors.Record(StageType.Prison, 3);
        Save.BestFloors.Record(StageType.Camp, 9);
        Assert.Equal(
            (7, 0, 3),
            (
                Save.BestFloors.Of(StageType.Prison, 100),
                Save.BestFloors.Of(StageType.Prison, 101),
                Save.BestFloors.Of(StageType.Prison)
            )
        );
        // The 9 recorded for Camp above leaves no trace, so this stage keeps no best floor.
        Assert.Equal(0, Save.BestFloors.Of(StageType.Camp));
    }

    [Theory]
    [InlineData(2, 0, 40, false)]
    [InlineData(1, 20, 20, true)]
    [InlineData(1, 40, 40, false)]
    public void A_cleared_challenge_counts_as_paid(int cleared, int claimed, int through, bool remains)
    {
        // Challenge 2 counts as claimed through 40 once it is cleared, even with 0 claimed. While
        // only challenge 1 is cleared, the claimed value decides: 20 leaves rewards, 40 leaves
        // none.
        Save.Server.highestClassicChallengeCleared = cleared;
        Save.ApplyClassicCheckpointClaimedThrough(2, claimed);
        Assert.Equal(
            (through, remains),
            (Save.GetClassicCheckpointClaimedThrough(2), Save.HasRemainingClassicCheckpointRewards(2))
        );
    }

    [Fact]
    public void Of_two_equal_raids_the_quicker_one_counts()
    {
        // The first score is taken as there is nothing to beat. The same score of 10 in the same
        // 500 ms is refused, and 400 ms replaces the entry, difficulty included.
        Assert.True(Save.TryRecordBorderBlockadeBestScore("e", BorderBlockadeDifficulty.Easy, 10, 500));
        Assert.False(Save.TryRecordBorderBlockadeBestScore("e", BorderBlockadeDifficulty.Hard, 10, 500));
        Assert.True(Save.TryRecordBorderBlockadeBestScore("e", BorderBlockadeDifficulty.Hard, 10, 400));
        Assert.Equal(
            (BorderBlockadeDifficulty.Hard, 400),
            (
                _game.OnDisk().local.borderBlockadeBestScores[0].difficulty,
                Save.Local.borderBlockadeBestScores[0].clearTimeMilliseconds
            )
        );
        // The cached leaderboard score only rises, so 6 after 8 changes nothing. It is held apart
        // from the player's own best of 10, and an unknown raid answers null rather than 0.
        Save.CacheBorderBlockadeLeaderboardBestScore("e", 8);
        Save.CacheBorderBlockadeLeaderboardBestScore("e", 6);
        Assert.Equal((10L, 8L, null), (Save.Raids.BestOf("e"), Save.Raids.ShownOf("e"), Save.Raids.BestOf("other")));
    }

    [Fact]
    public void Guides_and_banners_belong_to_an_account()
    {
        SignIn("a");
        // An outcome without a uid is refused though someone is signed in. Recording the same
        // outcome again returns false.
        Assert.False(Save.RecordStageGuideOutcome("g", StageGuideOutcome.Interrupted, null));
        Assert.True(Save.RecordStageGuideOutcome("g", StageGuideOutcome.Completed, "a"));
        Assert.False(Save.RecordStageGuideOutcome("g", StageGuideOutcome.Completed, "a"));
        var banner = new DimensionBannerData
        {
            Name = " Mage ",
            CharacterType = "Mage",
            EndUtc = -5,
        };
        // The key trims the name and raises the negative end time to 0.
        Assert.Equal("Mage|0|Mage", SeenBanners.KeyOf(banner));
        Assert.True(
            Save.IsPickupBannerNew(banner) && Save.AcknowledgePickupBanner(banner) && !Save.IsPickupBannerNew(banner)
        );

        // The same guide and banner look untouched to the second account, and an outcome that
        // names the first account is refused while the second is signed in.
        SignIn("b");
        Assert.Equal(StageGuideOutcome.None, Save.GetStageGuideOutcome("g"));
        Assert.False(Save.RecordStageGuideOutcome("g", StageGuideOutcome.Skipped, "a"));
        Assert.True(Save.IsPickupBannerNew(banner));
    }

    [Theory]
    [InlineData("EN-us", "ko-KR", "EN-us", "EN-us")]
    [InlineData("xx", "en-US", "en-US", null)]
    public void The_device_knows_the_language_better_than_the_save(
        string stored,
        string saved,
        string expected,
        string? left
    )
    {
        // Three dollar signs make triple braces the placeholder, so the braces of the JSON can
        // stand as they are.
        using var game = new SavedGame(file: $$$"""{"local":{"preferredLocaleCode":"{{{saved}}}"}}""");
        KeyValueStore store = Game.Of<KeyValueStore>();
        // Must come before Load, which compares this text with the saved code. A known language
        // wins over the saved one and stays; "xx" gives way to the saved one and is removed.
        store.SetText("pref_locale_code", stored);
        game.Load();
        Assert.Equal((expected, left ?? ""), (game.Save.Local.preferredLocaleCode, store.GetText("pref_locale_code")));
    }

    [Fact]
    public void Launches_count_once_for_each_start_and_anew_each_day()
    {
        // A date other than today's restarts the daily count, so 9 becomes 1, while the total goes
        // from 20 to 21. The second call changes neither.
        Save.Local.lastLaunchCounterResetDate = "2001-01-01";
        Save.Local.launchCountToday = 9;
        Save.Local.launchCountTotal = 20;
        Save.IncrementLaunchCountOncePerProcess();
        Save.IncrementLaunchCountOncePerProcess();
        Assert.Equal((1, 21), (Save.Local.launchCountToday, Save.Local.launchCountTotal));
    }

    [Fact]
    public void Play_time_neither_runs_over_nor_goes_back()
    {
        // The sum would be 2,147,484,000, which is 353 more than an int holds, so it stops at
        // int.MaxValue. The runtime seconds are cleared so that they are not added twice.
        Save.Local.totalPlaySeconds = 2_147_483_000;
        Save.Runtime.playSeconds = 1000;
        Save.AccumulateAndClearRuntimePlayTime();
        Assert.Equal((int.MaxValue, 0), (Save.Local.totalPlaySeconds, Save.Runtime.playSeconds));
        GameSaveData older = Save.CreateGameDataSnapshot();
        // Set after the snapshot was taken, so restoring the snapshot would lose it if the current
        // value were not kept.
        Save.Local.analyticsCumulativePlayTimeMs = 5000;
        Save.RestoreGameDataSnapshot(older, validate: true);
        Assert.Equal(5000, Save.Local.analyticsCumulativePlayTimeMs);
    }

    static void SignIn(string uid) =>
        AuthRuntimeContext.Instance.SetSession(new() { FirebaseUser = new(uid, _ => Task.FromResult<string?>(null)) });
}
