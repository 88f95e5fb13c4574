/*
 * Tests the rules of campaign progress: which stages are open and what they pay, what counts as a
 * star, and how reads, starts and sweeps change the save. Most tests put known tracks into the
 * save with Know, prepare answers on the InstantServer, call the service and then compare the save
 * and the requests that were sent. The service and its backend clients are static, so the
 * constructor signs a player in and sets the clients again for each test.
 */
using OutGame.Backend;
using Xunit;
using Progress = CampaignProgressService;

public sealed class CampaignProgressServiceTests : IDisposable
{
    const CampaignDifficulty Normal = CampaignDifficulty.Normal,
        Hard = CampaignDifficulty.Hard;

    readonly GameDriver _driver = GameDriver.Start("dim");
    readonly InstantServer _server = new() { Usual = """{"ok":true,"data":{"ok":true,"counts":[]}}""" };
    readonly SaveLoadDataManager _save;

    public CampaignProgressServiceTests()
    {
        _save = _driver.Find<SaveLoadDataManager>();
        _driver.SignIn("somebody");
        // The three clients share one server, so its list of requests holds the calls of all of
        // them. Tests that look for a certain call therefore pick it out by its function name.
        BackendClients.SetCampaign(new FirebaseCampaignBackendClient(_server));
        BackendClients.SetStageBossKills(new FirebaseStageBossKillBackendClient(_server));
        BackendClients.SetWallet(new FirebaseWalletBackendClient(_server));
    }

    public void Dispose() => _driver.Dispose();

    /// <summary>
    /// A stage five or more below the highest cleared one pays half. With 12 cleared, stage 8 is
    /// four below and pays in full, while stage 7 is five below and pays half. A count of 60 is cut
    /// to 49, the last index, so stage 44 is five below it and pays half too.
    /// </summary>
    [Theory]
    [InlineData(-1, 0, true, false, 1)]
    [InlineData(-1, 1, false, false, 1)]
    [InlineData(8, 9, true, false, 1)]
    // Before the tenth stage is cleared nobody goes back.
    [InlineData(8, 3, false, true, 0.5f)]
    [InlineData(12, 13, true, false, 1)]
    [InlineData(12, 8, true, true, 1)]
    [InlineData(12, 7, true, true, 0.5f)]
    [InlineData(12, 14, false, false, 1)]
    [InlineData(60, 44, true, true, 0.5f)]
    public void The_next_stage_is_open_and_those_before_it_once_there_is_a_choice(
        int cleared,
        int stage,
        bool mayEnter,
        bool isReplay,
        float scale
    )
    {
        // The track itself knows of no clear and is locked, so whatever is open below can only
        // come from the older count in highestNormalStageCleared.
        Know(Track(Progress.Chapter1Id, Normal, -1, unlocked: false));
        _save.Server.highestNormalStageCleared = cleared;
        Assert.Equal((mayEnter, isReplay, scale, Math.Min(cleared, 49)), Tell(Progress.GetEntryState(Stage(stage))));
        // The older count says nothing about the second chapter. With no track of its own that
        // chapter stays shut, and its highest cleared stage reads as -1.
        Assert.Equal((false, false, 1f, -1), Tell(Progress.GetEntryState(Stage(0, "main_002"))));
        // Asking for the state must not write the lifted count back into the saved track.
        Assert.Equal(-1, _save.Server.campaignProgress.tracks[0].highestClearedStageIndex);

        static (bool, bool, float, int) Tell(Progress.EntryState state) =>
            (state.CanEnter, state.IsReplay, state.RewardScale, state.HighestClearedStageIndex);
    }

    [Fact]
    public void The_older_count_lifts_only_the_first_chapter()
    {
        // This is asked of the fresh save, before tracks or an older count have been set.
        Assert.False(Progress.NeedsLegacyHnscSynchronization());
        Know(Track(Progress.Chapter1Id, Normal, 20), Track(Progress.Chapter1Id, Hard, 1), Track("main_002", Normal, 2));
        _save.Server.highestNormalStageCleared = 60;
        // The older count of 60 lifts the track from 20 to 49 and no further. The hard track and
        // the second chapter keep their own 1 and 2.
        Assert.Equal(49, Highest(Progress.Chapter1Id, Normal));
        Assert.Equal(1, Highest(Progress.Chapter1Id, Hard));
        Assert.Equal(2, Highest("main_002", Normal));
        Assert.True(Progress.IsStageSelectionUnlocked());
        Assert.True(Progress.NeedsLegacyHnscSynchronization());
        Assert.True(Progress.CanOpenStageSelection());
        // The older count stays at 60 while the track falls to 5. The overload that is handed the
        // progress sees only the 5, and the one without arguments also sees the 60.
        Know(Track(Progress.Chapter1Id, Normal, 5));
        // The progress alone opens no choice, and the older count does.
        Assert.False(Progress.IsStageSelectionUnlocked(_save.Server.campaignProgress));
        Assert.True(Progress.IsStageSelectionUnlocked());

        // A missing track gives -2, which keeps it apart from the -1 of a track where nothing has
        // been cleared.
        static int Highest(string chapter, CampaignDifficulty difficulty) =>
            Progress.TryGetTrack(chapter, difficulty, out CampaignTrackProgress? track)
                ? track.highestClearedStageIndex
                : -2;
    }

    [Fact]
    public void Only_stars_of_normal_stages_count()
    {
        KnowStars();
        // No state is saved for stage 0. Its single star and the mask of 1 follow from the track,
        // which is cleared up to stage 4. Stage 5 lies beyond that and has none.
        Assert.Equal((1, 1), StarsOf(Stage(0)));
        // The saved maxStars of 5 comes out as 3, which is also the number of bits set in the mask
        // 7.
        Assert.Equal((3, 7), StarsOf(Stage(1)));
        Assert.Equal((0, 0), StarsOf(Stage(5)));
        CampaignStageRoute hard = Stage(1);
        hard.difficulty = Hard;
        Assert.Equal((0, 0), StarsOf(hard));
        // The hard stage counts as cleared, since its track reaches 3, although it brings no
        // stars.
        Assert.True(Progress.IsStageCleared(hard));
        // Stages 0 to 4 are cleared. Stage 1 gives three stars and the other four give one each,
        // which makes 7. The three stars saved for the hard stage are left out.
        Assert.Equal(7, Progress.GetTotalNormalStars());

        static (int, int) StarsOf(CampaignStageRoute stage) =>
            (Progress.GetMaxStars(stage), Progress.GetCompletedObjectiveMask(stage));
    }

    [Fact]
    public void Stars_of_another_campaign_bring_no_gift()
    {
        KnowStars();
        var other = new CampaignCatalogData
        {
            starRewardMilestones =
            [
                new()
                {
                    rewardId = "a",
                    requiredStars = 1,
                    shineCrystalAmount = 1,
                },
            ],
        };
        // Seven stars are saved and the milestone asks for only 1, so the refusal has to come from
        // the catalogue, which was given no chapters whose stars could count.
        Assert.False(CampaignStarRewardPopupUI.HasClaimableReward(other));
    }

    [Fact]
    public void The_server_may_change_what_a_stage_asks_for()
    {
        CampaignChapterDefinition chapter = CampaignCatalogData.LoadDefault().GetChapter(Progress.Chapter1Id);
        Assert.Empty(Progress.GetObjectiveDefinitions(chapter, Hard, 0));
        Assert.NotEmpty(Progress.GetObjectiveDefinitions(chapter, Normal, 0));
        // The override names no difficulty in its route, and is expected to hold for the normal
        // stage 3.
        _server.Answer(
            """
            {
                "ok":true,"campaignProgress":{"legacyMigrationCompleted":true},
                "objectiveCatalog":{
                    "defaultObjectives":[{"type":0},{"type":2,"intValue":-4}],
                    "stageOverrides":[
                        {"route":{"chapterId":"main_001","stageIndex":3},"objectives":[{"type":1,"intValue":9}]}
                    ]
                }
            }
            """
        );
        // The same chapter object is passed before and after this refresh, so any change in the
        // goals comes from the catalogue that the server sent.
        _driver.Ask(ct => Progress.RefreshAsync(ct));
        // A negative number from the server is raised to 0, here from -4.
        Assert.Equal(0, Progress.GetObjectiveDefinitions(chapter, Normal, 0)[1].intValue);
        // An override takes the place of the default goals instead of being added to them, so
        // stage 3 has one goal and not three.
        Assert.Equal(9, Assert.Single(Progress.GetObjectiveDefinitions(chapter, Normal, 3)).intValue);
    }

    /// <summary>
    /// The keys fit 1,000,000 plus 10,000 for each chapter number, plus 5,000 for hard, plus the
    /// stage: chapter 2, hard, stage 7 gives 1,025,007. A stage of 5000 would run into the numbers
    /// of the hard stages, so it has no key. Chapter 100000 is the highest accepted, and a chapter
    /// name without a number has no key either.
    /// </summary>
    [Theory]
    [InlineData("chapter_2", Hard, 7, 1_025_007)]
    [InlineData("chapter_2", Normal, 5000, 0)]
    [InlineData("chapter_100000", Normal, 1, 1_001_000_001)]
    [InlineData("chapter_100001", Normal, 1, 0)]
    [InlineData("chapter", Normal, 1, 0)]
    [InlineData("chapter_x", Normal, 1, 0)]
    public void Each_stage_of_the_campaign_has_its_own_record(
        string chapter,
        CampaignDifficulty difficulty,
        int stage,
        int expected
    )
    {
        bool isKnown = Progress.TryGetSurvivalStageKey(
            new()
            {
                chapterId = chapter,
                difficulty = difficulty,
                stageIndex = stage,
            },
            out int key
        );
        // An expected 0 stands for a refusal: the method must return false and leave the key at 0.
        Assert.Equal((expected > 0, expected), (isKnown, key));
    }

    [Fact]
    public void The_next_run_goes_on_where_the_player_was_last()
    {
        CampaignCatalogData catalog = CampaignCatalogData.LoadDefault();
        Know(
            Track(Progress.Chapter1Id, Normal, 49),
            Track(Progress.Chapter1Id, Hard, 6),
            Track("main_002", Normal, -1)
        );
        // No route was entered yet. The normal track of the first chapter is finished at 49, the
        // hard one could go on at 7 and the second chapter at 0, and the hard one is chosen.
        Assert.True(Progress.TryResolveDefaultNextRoute(catalog, out CampaignStageRoute? route));
        Assert.Equal(("main_001", Hard, 7), (route.chapterId, route.difficulty, route.stageIndex));
        // The last entered route now decides what the camp shows, even though the hard track could
        // still go on.
        _save.Local.lastEnteredCampaignRoute = Stage(0, "main_002");
        Assert.True(Progress.TryResolveCampDisplayRoute(catalog, out route));
        Assert.Equal(("main_002", Normal, 0), (route.chapterId, route.difficulty, route.stageIndex));
    }

    [Fact]
    public void The_route_of_a_run_that_has_ended_is_forgotten_once()
    {
        // Stage 30 lies below the highest cleared 49, which makes the route of the active run a
        // completed one.
        Know(Track(Progress.Chapter1Id, Normal, 49));
        _save.ActiveRun.campaignRoute = Stage(30);
        Assert.True(Progress.ClearCompletedActiveRoute());
        Assert.Null(_save.ActiveRun.campaignRoute);
        // The old stage index is reset together with the route, so the two can't disagree.
        Assert.Equal(-1, _save.ActiveRun.normalStageIndex);
        // With no route left there is nothing to clear, and the second call says so.
        Assert.False(Progress.ClearCompletedActiveRoute());
    }

    [Fact]
    public void A_read_that_a_clear_has_overtaken_closes_no_stage()
    {
        Know(Track(Progress.Chapter1Id, Normal, 2));
        var answered = new TaskCompletionSource();
        // The answers are held back until this task ends, which gives the test time to cancel one
        // caller and to take in a newer clear.
        _server.Until = answered.Task;
        _server.Answer(Told(2));
        _server.Answer(Told(3));
        using var impatient = new CancellationTokenSource();
        // Two callers wait at the same time, each with a token of its own. Cancelling the first
        // must end only its own wait.
        Task<CampaignGetProgressResponse> read = Progress.RefreshAsync(impatient.Token),
            other = Progress.RefreshAsync(TestContext.Current.CancellationToken);
        impatient.Cancel();
        _driver.StepUntil(() => read.IsCompleted, maxSeconds: 1);
        Assert.True(read.IsCanceled);
        Assert.False(other.IsCompleted);
        Assert.Equal("gameCampaignGetProgress", _server.Asked);
        // The clear of stage 3 comes in while the read is still out. Its ticket is captured now,
        // so it is newer than the read, whose answer of 2 must not undo it.
        Progress.Take(
            new() { legacyMigrationCompleted = true, tracks = [Track(Progress.Chapter1Id, Normal, 3)] },
            RewardSettlement.CaptureReadTicket()
        );
        answered.SetResult();
        _driver.StepUntil(() => other.IsCompleted, maxSeconds: 5);
        // Neither the track nor the older count may fall back to the 2 of the overtaken answer.
        Assert.Equal(3, _save.Server.campaignProgress.tracks[0].highestClearedStageIndex);
        Assert.Equal(3, _save.Server.highestNormalStageCleared);
        // Two reads went out in all: the one that was overtaken and one more that fetches the
        // newer state. The filter drops calls to other functions.
        Assert.Equal(
            "gameCampaignGetProgress gameCampaignGetProgress",
            string.Join(
                ' ',
                _server
                    .Requests.Select(asked => asked.Function)
                    .Where(name => name.StartsWith("gameCampaign", StringComparison.Ordinal))
            )
        );

        static string Told(int cleared) =>
            $$$"""{"ok":true,"campaignProgress":{"legacyMigrationCompleted":true"""
            + $$$""","tracks":[{"chapterId":"main_001","highestClearedStageIndex":{{{cleared}}} }]}}""";
    }

    [Fact]
    public void What_a_late_answer_knew_is_asked_for_until_the_server_is_back()
    {
        // The order of these two captures matters: the clear gets the older ticket. Its answer
        // comes in after that of the read, so it is the late one.
        RewardSettlement.ReadTicket clear = RewardSettlement.CaptureReadTicket(),
            read = RewardSettlement.CaptureReadTicket();
        Tell(3, read);
        // The read that the late answer sets off is refused, so that the debt stays open.
        _server.AnswerRaw("""{"ok":false,"error":{"code":"NOT_FOUND"}}""");
        // The late answer says 4, but its ticket is older than what was already taken, so the save
        // keeps 3 and a new read is owed instead.
        Tell(4, clear);
        _driver.Run(0.5f);
        Assert.True(Progress.IsReadOwed);
        Assert.Equal(3, _save.Server.campaignProgress.tracks[0].highestClearedStageIndex);
        _server.Answer(
            """{"ok":true,"campaignProgress":{"legacyMigrationCompleted":true"""
                + ""","tracks":[{"chapterId":"main_002","highestClearedStageIndex":4}]}}"""
        );
        _server.Answer("""{"ok":true,"counts":[]}""");
        // A read that succeeds pays the debt, and only now does the 4 reach the save.
        _driver.Ask(ct => Progress.RefreshAsync(ct));
        Assert.False(Progress.IsReadOwed);
        Assert.Equal(4, _save.Server.campaignProgress.tracks[0].highestClearedStageIndex);

        static void Tell(int cleared, RewardSettlement.ReadTicket asked) =>
            Progress.Take(
                new() { legacyMigrationCompleted = true, tracks = [Track(Progress.Chapter2Id, Normal, cleared)] },
                asked
            );
    }

    [Fact]
    public void A_clear_that_the_server_hasnt_heard_of_yet_counts()
    {
        // A confirmation for stage 6 waits in the queue, under the uid of the player who was
        // signed in by the constructor.
        DurableOutboundQueue.Enqueue(
            new()
            {
                uid = "somebody",
                type = QueueItemType.RunConfirmClear,
                idempotencyKey = "confirmClear:b",
                payloadJson = """{"runId":"b","clearedStageIndex":6}""",
            }
        );
        // The server confirms only 5, but the queued clear of 6 is higher and wins. Later it
        // confirms 8, which is higher than the queued one, and then 8 wins.
        Progress.ApplyConfirmedHighestNormalStageCleared(5);
        Assert.Equal(6, _save.Server.highestNormalStageCleared);
        Progress.ApplyConfirmedHighestNormalStageCleared(8);
        Assert.Equal(8, _save.Server.highestNormalStageCleared);
    }

    /// <summary>
    /// The first text is put at the end of the answer, where a repeated field replaces the one
    /// before it. So the rows spoil the seed, the route or the success of an answer that otherwise
    /// fits.
    /// </summary>
    [Theory]
    [InlineData("", "")]
    [InlineData(""","runSeed":1""", "ERR_CAMPAIGN_RUN_SESSION_MISMATCH")]
    [InlineData(""","route":{"chapterId":"main_001","stageIndex":1}""", "ERR_CAMPAIGN_RUN_SESSION_MISMATCH")]
    [InlineData(""","ok":false,"error":"ERR_NOT_ENOUGH_SATIETY" """, "ERR_NOT_ENOUGH_SATIETY")]
    public void A_run_is_opened_by_an_answer_that_fits_it(string otherwise, string refusal)
    {
        Know(Track(Progress.Chapter1Id, Normal, -1));
        _save.Server.satiety = 50;
        // The id and the seeds of the run are only known once StartRunAsync has made them, so the
        // answer is written when the request arrives and copies them from the active run.
        _server.Meanwhile = () =>
        {
            if (_server.Requests[^1].Function != "gameCampaignStartRun")
                return;
            ActiveRunData run = _save.ActiveRun;
            _server.Answer(
                $$"""
                {
                    "ok":true,"satiety":40,"maxSatiety":50,"runStartedAtTicks":5,"rewardScale":1.7,
                    "runId":"{{run.runId}}","runSeed":{{run.runSeed}},"karmaRngSeed":{{run.karmaRng.seed}},
                    "route":{"chapterId":"main_001"},
                    "campaignProgress":{"legacyMigrationCompleted":true,"tracks":[{"chapterId":"main_001"}]}
                    {{otherwise}}
                }
                """
            );
        };
        bool isOpened = refusal.Length == 0;
        Assert.Equal(refusal, _driver.Ask(ct => Progress.StartRunAsync(Stage(0), 8, ct)).error);
        // An accepted answer brings the server's 40 and starts the tracker. After a refusal the 50
        // stay and nothing is tracked.
        Assert.Equal((isOpened ? 40 : 50, isOpened), (_save.Server.satiety, CampaignRunObjectiveTracker.IsTracking));
        // The request is the same in all rows: the stake of 8 counts as 4, which costs 40. The run
        // keeps its id also after a refusal, since the key that was sent still fits it.
        Assert.Contains(
            $"\"amount\":40,\"selectedCharacterType\":0,\"idempotencyKey\":\"campaignStart:{_save.ActiveRun.runId}\"",
            _server.Requests.First(asked => asked.Function == "gameCampaignStartRun").Body
        );
        // The stake of 8 and the reward scale of 1.7 are cut to the highest that there are.
        if (isOpened)
            Assert.Equal(
                (4, 1f, 0),
                (
                    _save.ActiveRun.runRewardMultiplier,
                    _save.ActiveRun.runRewardScale,
                    _save.Local.lastEnteredCampaignRoute?.stageIndex
                )
            );
    }

    [Fact]
    public void A_locked_stage_is_never_asked_for()
    {
        Know(Track(Progress.Chapter1Id, Normal, -1));
        // With nothing cleared only stage 0 is open. Stage 2 throws before a request goes out,
        // unlike a refusal by the server, which comes back as an error in the answer.
        Assert.Throws<InvalidOperationException>(() => _driver.Ask(ct => Progress.StartRunAsync(Stage(2), 1, ct)));
        Assert.DoesNotContain(_server.Requests, static asked => asked.Function == "gameCampaignStartRun");
    }

    [Fact]
    public void Only_what_was_cleared_can_be_swept_and_never_the_challenge()
    {
        Know(Track(Progress.Chapter1Id, Normal, 4));
        // Stage 5 is the next one and could be entered, but it hasn't been cleared, so it can't be
        // swept.
        Assert.Throws<InvalidOperationException>(() => _driver.Ask(ct => Progress.SweepAsync(Stage(5), 1, 6, 10, ct)));
        // The stage may be swept, but a stage of 0 floors is out of range.
        Assert.Throws<ArgumentOutOfRangeException>(() => _driver.Ask(ct => Progress.SweepAsync(Stage(4), 1, 5, 0, ct)));
        Assert.Throws<ArgumentOutOfRangeException>(() =>
            _driver.Ask(ct => Progress.SweepEventAsync(GameModeType.Classic, 1, 1, ct))
        );
        Assert.Empty(_server.Requests);
    }

    [Fact]
    public void A_sweep_of_a_stage_brings_exact_counts_and_opens_no_run()
    {
        Know(Track(Progress.Chapter1Id, Normal, 4));
        _server.Answer(
            """{"ok":true,"satiety":31,"maxSatiety":50,"starSeedBalanceAfter":77,"accelerationTicketBalanceAfter":3}"""
        );
        // The multiplier of -2 is raised to 1 before it is sent. The balances in the answer
        // replace those in the save, so the star seeds become exactly 77.
        _driver.Ask(ct => Progress.SweepAsync(Stage(4), -2, 5, 10, ct));
        Assert.Equal((31, 77, ""), (_save.Server.satiety, _save.Server.starSeed, _save.ActiveRun.runId));
        Assert.Contains(
            "\"rewardMultiplier\":1,\"rewardStageOrder\":5,\"stageTotalFloors\":10",
            _server.Requests.First(asked => asked.Function == "campaignSweep").Body
        );
    }

    [Fact]
    public void A_sweep_of_a_mode_counts_only_what_went_into_the_wallet()
    {
        _server.Answer(
            """
            {
                "ok":true,"goldenKey":2,"dimensionKey":1,
                "grantedRewards":[
                    {"itemId":"StarSeed","count":5,"channel":"wallet","finalCount":90},
                    {"itemId":"StarGem","count":5,"channel":"mail","finalCount":4000},
                    {"itemId":"Grindstone","count":5,"channel":"wallet","finalCount":-1}
                ]
            }
            """
        );
        // The gems are noted first, because those in the answer go by mail and their final count
        // of 4000 must not reach the wallet.
        int gems = _save.Server.starGem;
        _driver.Ask(ct => Progress.SweepEventAsync(GameModeType.GoldenGhoul, 2, 3, ct));
        Assert.Equal(2, _save.Server.goldenKey);
        Assert.Equal(1, _save.Server.dimensionKey);
        // The final count is the new balance itself, so the 5 that were granted aren't added to
        // it.
        Assert.Equal(90, _save.Server.starSeed);
        Assert.Equal(gems, _save.Server.starGem);
    }

    /// <summary>
    /// Clears normal stages up to 4 and hard ones up to 3, and saves stars for stage 1 in both. The
    /// normal state holds more stars than the three bits of its mask, and the hard one holds stars
    /// that must not count.
    /// </summary>
    void KnowStars()
    {
        Know(Track(Progress.Chapter1Id, Normal, 4), Track(Progress.Chapter1Id, Hard, 3));
        _save.Server.campaignProgress.stageStates.AddRange([
            new()
            {
                chapterId = Progress.Chapter1Id,
                stageIndex = 1,
                maxStars = 5,
                completedObjectiveMask = 7,
            },
            new()
            {
                chapterId = Progress.Chapter1Id,
                difficulty = Hard,
                stageIndex = 1,
                maxStars = 3,
            },
        ]);
    }

    /// <summary>
    /// Replaces the whole progress, with any stage states in it. States therefore have to be added
    /// after this call, as KnowStars does. The older count beside it is left alone.
    /// </summary>
    void Know(params CampaignTrackProgress[] tracks) =>
        _save.Server.campaignProgress = new() { legacyMigrationCompleted = true, tracks = [.. tracks] };

    static CampaignTrackProgress Track(
        string chapter,
        CampaignDifficulty difficulty,
        int cleared,
        bool unlocked = true
    ) =>
        new()
        {
            chapterId = chapter,
            difficulty = difficulty,
            highestClearedStageIndex = cleared,
            unlocked = unlocked,
        };

    /// <summary>
    /// The difficulty is left at its default, which the tests expect to be normal. A hard route has
    /// to be set by the caller.
    /// </summary>
    static CampaignStageRoute Stage(int index, string chapter = Progress.Chapter1Id) =>
        new() { chapterId = chapter, stageIndex = index };
}
