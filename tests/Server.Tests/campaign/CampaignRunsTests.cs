/*
 * Tests what runs of the campaign pay, which stars and tracks a clear brings, and which objectives
 * the game is told. `BeforeLastStage` prepares an account whose highest cleared stage is index 48,
 * so that index 49 is the next to win. A full run goes from `Start` through a wait to `Clear`,
 * both under the same run name. Two tests change the content first and hand it to
 * `OneAccount.Start`, so the server works with the changed chapters.
 */
using Server;
using Xunit;

public sealed class CampaignRunsTests
{
    /// <summary>The last one of the first chapter.</summary>
    const int LastStage = 49;

    /// <summary>
    /// Stage indexes count from zero, so 49 is the fiftieth stage.
    /// </summary>
    static readonly CampaignStageRoute _last = new() { chapterId = "main_001", stageIndex = LastStage };

    [Fact]
    public async Task The_last_stage_gives_stars_for_what_was_shown_and_opens_what_lies_behind_it()
    {
        await using OneAccount account = await BeforeLastStage();
        CampaignStartRunResponse start = await Start(account, _last, "a");
        // The stage is not cleared yet, so it pays at full scale, 1. The run keeps the name that
        // the device gave it.
        Assert.Equal((true, "a", 1f, LastStage), (start.ok, start.runId, start.rewardScale, start.route.stageIndex));
        account.WaitMinutes(5);
        StageBossKillResponse kills = await account.Ask<StageBossKillResponse>(
            "gameStageBossKillRecord",
            new StageBossKillRequest { runId = "a" }
        );
        Assert.Equal(1, Assert.Single(kills.counts).bossKillCount);
        CampaignConfirmClearResponse clear = await Clear(account, "a");
        // The metrics that `Clear` sends, 11 hits and a boss beaten after 60 seconds, are worth
        // two stars. Because this is the last stage, the clear opens two tracks at once: the hard
        // one of this chapter and the normal one of the next.
        Assert.Equal(
            (true, 2, "main_001:Hard main_002:Normal"),
            (clear.ok, clear.awardedStars, string.Join(' ', clear.newlyUnlockedTrackKeys))
        );
        Assert.Equal(
            LastStage,
            (await account.Ask<CampaignGetProgressResponse>("gameCampaignGetProgress"))
                .campaignProgress
                .tracks[0]
                .highestClearedStageIndex
        );
    }

    [Fact]
    public async Task The_device_claims_the_seeds_of_a_run_itself_and_no_more_than_it_held()
    {
        // Each of the ten floors of the fiftieth stage pays 50 times 50, and 300 may lie on it.
        const int Seeds = 10 * (50 * 50 + 300);
        await using OneAccount account = await BeforeLastStage();
        await Start(account, _last, "a");
        account.WaitMinutes(5);
        await Clear(account, "a");
        // The limit is 10 × (2500 + 300) = 28000 seeds. They are asked for after the clear, in
        // requests of their own, so the clear must not close the run's account for them.
        await account.FindAll("StarSeed", Seeds);
    }

    [Fact]
    public async Task An_old_stage_pays_half()
    {
        await using OneAccount account = await BeforeLastStage();
        // Index 3 lies far below the highest cleared stage, 48, so the scale drops to 0.5.
        CampaignStartRunResponse start = await Start(account, new() { chapterId = "main_001", stageIndex = 3 }, "a");
        Assert.Equal((true, 0.5f), (start.ok, start.rewardScale));
    }

    [Fact]
    public async Task The_next_chapter_is_the_next_of_the_catalog_whatever_its_file_is_called()
    {
        Content content = SteadyContent.Read();
        // After the reversal `main_002` stands before `main_001`, so finishing `main_001` must not
        // open it. If the server went by the ids instead of the list, a track of `main_002` would
        // turn up in the answer below.
        content.Get<CampaignRules>(CampaignRules.ResourceName).chapters.Reverse();
        await using OneAccount account = await OneAccount.Start(content: content);
        await account.Server.MarkDeveloper(account.Player.Identity.uid);
        await account.SetHighestCleared(LastStage);
        CampaignGetProgressResponse told = await account.Ask<CampaignGetProgressResponse>("gameCampaignGetProgress");
        Assert.Equal(["main_001", "main_001"], told.campaignProgress.tracks.Select(static track => track.chapterId));
    }

    [Fact]
    public async Task The_game_hears_what_each_chapter_gives_its_stars_for()
    {
        Content content = SteadyContent.Read();
        Chapter first = content.All<Chapter>().Single(static chapter => chapter.chapterId == "main_001"),
            second = content.All<Chapter>().Single(static chapter => chapter.chapterId == "main_002");
        // Sets the two chapters apart: the first has no nodes of its own, while the second has two
        // default objectives and, for stage 3 alone, a list with a single one.
        first.normalStageNodes = [];
        second.defaultObjectives = [new(), new() { type = CampaignStageObjectiveType.HitCountAtMost, intValue = 5 }];
        second.normalStageNodes = [new() { stageIndex = 3, objectives = [new()] }];
        await using OneAccount account = await OneAccount.Start(content: content);
        CampaignStageObjectiveCatalog told = (
            await account.Ask<CampaignGetProgressResponse>("gameCampaignGetProgress")
        ).objectiveCatalog;
        // The defaults of `main_002` have only two entries, so a value at index 2 shows that they
        // did not replace the common defaults.
        Assert.Equal(10, told.defaultObjectives[2].intValue);
        Assert.All(told.stageOverrides, static own => Assert.Equal("main_002", own.route.chapterId));
        // Stages 0 to 24 of the second chapter are listed one by one, because its defaults differ
        // from the common ones. Stage 2 carries those defaults, with 5 at index 1; stage 3 carries
        // its own single objective, which replaces the chapter's two rather than joining them.
        Assert.Equal(Enumerable.Range(0, 25), told.stageOverrides.Select(static own => own.route.stageIndex));
        Assert.Equal(5, told.stageOverrides[2].objectives[1].intValue);
        Assert.Single(told.stageOverrides[3].objectives);
    }

    [Fact]
    public async Task A_run_without_a_name_is_paid_once_for_each_key()
    {
        await using OneAccount account = await OneAccount.Start();
        // Both calls have an empty name and so the same key, "campaignStart:". The second gets the
        // run id and the stamina of the first, which shows that the price was not taken twice.
        CampaignStartRunResponse first = await Start(account, new() { chapterId = "main_001" }, "");
        CampaignStartRunResponse again = await Start(account, new() { chapterId = "main_001" }, "");
        Assert.Equal((true, first.runId, first.satiety), (first.ok, again.runId, again.satiety));
    }

    static async Task<OneAccount> BeforeLastStage()
    {
        OneAccount account = await OneAccount.StartAsDeveloper();
        // Progress is set by request instead of being played. The answer is checked here, so that
        // a failed preparation shows at this point and not as a puzzling error in the test itself.
        MergeHighestNormalStageClearedResponse told = await account.SetHighestCleared(LastStage - 1);
        Assert.Equal(LastStage - 1, told.highestNormalStageCleared);
        return account;
    }

    /// <summary>
    /// The key is built from the run name, so two starts with the same name count as one request.
    /// Seeds and price are the same for all callers.
    /// </summary>
    static Task<CampaignStartRunResponse> Start(OneAccount account, CampaignStageRoute route, string run) =>
        account.Ask<CampaignStartRunResponse>(
            "gameCampaignStartRun",
            new CampaignStartRunRequest
            {
                route = route,
                amount = OneAccount.RunPrice,
                clientRunId = run,
                clientRunSeed = 5,
                clientKarmaRngSeed = 6,
                idempotencyKey = "campaignStart:" + run,
            }
        );

    /// <summary>
    /// The route is fixed to `_last`, so this fits only runs that were started on that stage.
    /// </summary>
    static Task<CampaignConfirmClearResponse> Clear(OneAccount account, string run) =>
        account.Ask<CampaignConfirmClearResponse>(
            "gameCampaignConfirmClear",
            new CampaignConfirmClearRequest
            {
                runId = run,
                route = _last,
                metrics = new()
                {
                    playerHitCount = 11,
                    bossDefeatElapsedMilliseconds = 60_000,
                    metricsComplete = true,
                },
            }
        );
}
