/*
 * Checks the stage guides from their rules up to the running game. StageGuidePolicy decides
 * whether a guide may start, and StageGuideRecords keeps for each account which guides it has seen
 * to their end. In the game, TutorialManager registers guides, starts them by call or on arrival
 * at a floor, and reports how the last one ended. Completed and Skipped count as seen, while an
 * interrupted guide may come again.
 */
using Xunit;

public sealed class StageGuideTests
{
    /// <summary>
    /// A context in which nothing stands against a start. Each case below spoils it in one or two
    /// places, so a new condition in the policy has to be met here too, or the Started cases fail.
    /// </summary>
    static StageGuideContext InRun =>
        new()
        {
            stage = StageType.Prison,
            gameMode = GameModeType.Normal,
            chapterId = "main_001",
            hasCampaignRoute = true,
            stageIndex = 2,
            floorInStage = 1,
            runId = "run",
            ownerUid = "a",
            hostActive = true,
            runReady = true,
            playerReady = true,
            uiReady = true,
            saveReady = true,
        };

    /// <summary>
    /// The plain guide asks for no stage index, so it fits any. The fields left out keep their
    /// defaults, and the fingerprint test spells these out, so that a changed default shows there.
    /// </summary>
    static StageGuideDefinition Guide => new() { id = "g1", messageKey = "K" };

    /// <summary>
    /// InRun stands at stage index 2, so ForStage(2) fits it and ForStage(3) does not.
    /// </summary>
    static StageGuideDefinition ForStage(int index, bool showOnce = true) =>
        new()
        {
            id = "g1",
            messageKey = "K",
            requiredStageIndex = index,
            showOnce = showOnce,
        };

    /// <summary>What comes first decides.</summary>
    [Fact]
    public void Each_reason_has_its_answer()
    {
        (
            StageGuideStartResult Expected,
            StageGuideDefinition? Guide,
            StageGuideContext Context,
            StageGuideOutcome Seen
        )[] cases =
        [
            (StageGuideStartResult.NotConfigured, new() { id = "g1", messageKey = " " }, InRun, default),
            (
                StageGuideStartResult.AlreadyRunning,
                Guide,
                InRun with
                {
                    stageGuideRunning = true,
                    transitioning = true,
                },
                default
            ),
            (StageGuideStartResult.TutorialBusy, Guide, InRun with { standaloneGuideActive = true }, default),
            (StageGuideStartResult.NotReady, Guide, InRun with { timePaused = true }, default),
            (StageGuideStartResult.StageNotAllowed, Guide, InRun with { stage = StageType.Camp }, default),
            (StageGuideStartResult.StageNumberMismatch, ForStage(3), InRun, default),
            (StageGuideStartResult.StageNumberMismatch, ForStage(2), InRun with { hasCampaignRoute = false }, default),
            (StageGuideStartResult.RunNotReady, Guide, InRun with { runReady = false, playerReady = false }, default),
            (StageGuideStartResult.PlayerNotReady, Guide, InRun with { playerReady = false }, default),
            (StageGuideStartResult.UiUnavailable, Guide, InRun with { uiReady = false }, default),
            (StageGuideStartResult.SaveNotReady, Guide, InRun with { saveReady = false }, default),
            (StageGuideStartResult.AlreadySeen, Guide, InRun, StageGuideOutcome.Skipped),
            (StageGuideStartResult.Started, Guide, InRun, StageGuideOutcome.Interrupted),
            (StageGuideStartResult.Started, ForStage(2, showOnce: false), InRun, StageGuideOutcome.Completed),
        ];
        // Some cases break two rules at once to pin down the order. A running guide is named
        // before the transition, and a run that isn't ready before the player who isn't.
        // ForStage(2) without a campaign route is a mismatch although the index is 2, as the
        // number counts only on a route. Of the last three, Skipped bars the guide, Interrupted
        // doesn't, and Completed doesn't either once showOnce is false.
        foreach (var one in cases)
            Assert.Equal(one.Expected, StageGuidePolicy.ResolveStart(one.Guide, one.Context, one.Seen));
    }

    /// <summary>By this text a guide is known again.</summary>
    [Fact]
    public void The_fingerprint_of_a_guide_holds_all_of_its_fields() =>
        Assert.Equal("g1|K|0|0|0||0|0|-1|-1|1", Guide.Fingerprint());

    [Fact]
    public void An_account_remembers_what_it_has_seen_to_its_end()
    {
        List<StageGuideRecordSave> seen = [];
        // Upsert returns whether the list has changed: true for the first entry, false for the
        // same one again.
        Assert.True(StageGuideRecords.Upsert(seen, "g1", "a", StageGuideOutcome.Completed));
        Assert.False(StageGuideRecords.Upsert(seen, "g1", "a", StageGuideOutcome.Completed));
        // An interrupted guide isn't written down at all, which is why account b resolves to None
        // below.
        Assert.False(StageGuideRecords.Upsert(seen, "g1", "b", StageGuideOutcome.Interrupted));
        Assert.Equal(
            (StageGuideOutcome.Completed, StageGuideOutcome.None),
            (StageGuideRecords.Resolve(seen, "g1", "a"), StageGuideRecords.Resolve(seen, "g1", "b"))
        );
        // Both lists have an entry for the same guide and account. The merge keeps one, and the
        // Skipped of the second list wins over the Completed in seen.
        List<StageGuideRecordSave> merged = StageGuideRecords.MergeMissingFromBaseline(
            seen,
            [
                new()
                {
                    guideId = "g1",
                    ownerUid = "a",
                    outcome = StageGuideOutcome.Skipped,
                },
            ]
        );
        Assert.Equal(StageGuideOutcome.Skipped, Assert.Single(merged).outcome);
        // Without a second list the entries stay as they are.
        Assert.Single(StageGuideRecords.MergeMissingFromBaseline(seen, null));
        // True means that an entry was there to remove, so neither merge has taken it out of seen.
        Assert.True(StageGuideRecords.Remove(seen, "g1", "a"));
    }

    /// <summary>In a run, with a real tap.</summary>
    [Theory]
    [InlineData(StageGuideDisplayKind.SpeechBubble)]
    [InlineData(StageGuideDisplayKind.SystemMessage)]
    public void A_guide_is_read_once_and_a_transition_ends_it(StageGuideDisplayKind kind)
    {
        using var driver = GameDriver.Start("stage");
        GameManager play = driver.Find<GameManager>();
        TutorialManager lessons = driver.Find<TutorialManager>();
        driver.StepUntil(() => Whereabouts.IsInRun, 20);
        driver.Run(0.5f);
        var guide = new StageGuideDefinition
        {
            id = "g1",
            messageKey = "lesson.lift",
            displayKind = kind,
        };
        // The tuple is worked out from left to right, so the count is read after both calls: the
        // second is refused and adds nothing.
        Assert.Equal(
            (true, false, 1),
            (lessons.RegisterStageGuide(guide), lessons.RegisterStageGuide(guide), lessons.RegisteredStageGuideCount)
        );
        Assert.Equal(StageGuideStartResult.Started, lessons.TryStartStageGuide(guide));
        driver.Run(0.2f);
        // The transition has to end the guide within 0.1 seconds. The flag is then taken back, or
        // it would stand in the way of the second start.
        play.onTransition = true;
        driver.StepUntil(() => !lessons.IsStageGuideRunning, 0.1f);
        play.onTransition = false;
        Assert.Equal(StageGuideOutcome.Interrupted, lessons.LastStageGuideOutcome);
        driver.Run(0.5f);
        // The interruption wasn't recorded as seen, so the same guide starts once more.
        Assert.Equal(StageGuideStartResult.Started, lessons.TryStartStageGuide(guide));
        driver.Run(1);
        // The first tap doesn't end the guide, which still runs 0.2 seconds later. Only the second
        // one closes it.
        driver.Tap(NewPlayer.Middle);
        driver.Run(0.2f);
        Assert.True(lessons.IsStageGuideRunning);
        driver.Run(0.5f);
        driver.Tap(NewPlayer.Middle);
        driver.StepUntil(() => !lessons.IsStageGuideRunning, 1);
        Assert.Equal(StageGuideOutcome.Completed, lessons.LastStageGuideOutcome);
        // This guide leaves showOnce at its default, and so its completion bars another start.
        Assert.Equal(StageGuideStartResult.AlreadySeen, lessons.TryStartStageGuide(guide));
    }

    /// <summary>Nobody is held up by a guide that has ended, however that came about.</summary>
    [Theory]
    [InlineData(StageGuideDisplayKind.SpeechBubble)]
    [InlineData(StageGuideDisplayKind.SystemMessage)]
    public void A_guide_comes_by_itself_on_each_floor_until_it_was_seen(StageGuideDisplayKind kind)
    {
        using var driver = GameDriver.Start("stage");
        GameManager play = driver.Find<GameManager>();
        TutorialManager lessons = driver.Find<TutorialManager>();
        driver.StepUntil(() => Whereabouts.IsInRun, 20);
        // The guide is only registered here. Arriving at a floor has to start it without a call
        // from the test.
        lessons.RegisterStageGuide(
            new()
            {
                id = "g1",
                messageKey = "lesson.lift",
                displayKind = kind,
            }
        );
        GoDown();
        Assert.True(lessons.IsStageGuideRunning);
        GoDown(); // He goes on without having read it.
        // It runs again on the new floor, while the last outcome still tells of the floor he has
        // left.
        Assert.Equal(
            (true, StageGuideOutcome.Interrupted),
            (lessons.IsStageGuideRunning, lessons.LastStageGuideOutcome)
        );
        Assert.False(CanBePressed());
        // Skipping has to take the blocker away as well, or the hero could not be moved any more.
        Assert.True(lessons.SkipStageGuide());
        driver.Run(1);
        Assert.True(CanBePressed());
        // Skipped counts as seen, so the next floor begins without the guide.
        GoDown();
        Assert.Equal((false, StageGuideOutcome.Skipped), (lessons.IsStageGuideRunning, lessons.LastStageGuideOutcome));

        // Waits until the transition is over and then one second more, since the guide comes only
        // after the arrival.
        void GoDown()
        {
            play.MoveToNextFloor();
            driver.StepUntil(() => !play.onTransition, 10);
            driver.Run(1);
        }
        // True if there is no blocker at all, and also if there is one that isn't active.
        bool CanBePressed() => LessonScreen.BlockerOrNone is not { Object.IsActive: true };
    }

    [Theory]
    [InlineData(StageGuideDisplayKind.SpeechBubble)]
    [InlineData(StageGuideDisplayKind.SystemMessage)]
    public void A_guide_ends_when_the_game_is_closed(StageGuideDisplayKind kind)
    {
        using var driver = GameDriver.Start("stage");
        TutorialManager lessons = driver.Find<TutorialManager>();
        driver.StepUntil(() => Whereabouts.IsInRun, 20);
        driver.Run(0.5f);
        var guide = new StageGuideDefinition
        {
            id = "g1",
            messageKey = "lesson.lift",
            displayKind = kind,
        };
        Assert.Equal(StageGuideStartResult.Started, lessons.TryStartStageGuide(guide));
        driver.Run(0.2f);
        // The game is closed by hand so that the outcome can still be read from the manager
        // afterwards. The using closes it again at the end, so Dispose has to bear a second call.
        driver.Dispose();
        Assert.Equal(StageGuideOutcome.Interrupted, lessons.LastStageGuideOutcome);
    }
}
