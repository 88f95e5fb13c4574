/*
 * Plays the tutorial rooms, the camp and the first runs through a Newcomer, whose Until goes on
 * until a condition holds or its seconds run out. Each test wakes a game of its own and disposes
 * of it at the end, so no state passes between them. Where earlier rooms don't matter, a test
 * skips them with MoveToNextFloor, and sometimes counts the blessings that they would have given,
 * before the newcomer takes over. FightGiant and Strike serve the fights with the last foe, while
 * Fall ends a run, follows the hero until IsInRun holds again and reports what opened on the way.
 */
using Engine;
using OutGame.Boot;
using Xunit;

/// <summary>From his first words to his fifth run, by somebody who does only what he is shown.</summary>
public sealed class GuidedWayTests
{
    /// <summary>The second floor has an altar before its wall and one behind it.</summary>
    [Fact]
    public void Whoever_takes_the_second_altar_first_is_led_back_and_learns_as_much()
    {
        using GameDriver driver = Newcomer.Wake();
        GameManager play = driver.Find<GameManager>();
        TutorialManager lessons = driver.Find<TutorialManager>();
        play.MoveToNextFloor();
        driver.StepUntil(() => play is { onTransition: false, CurrentRoom.roomData.floor: 1 }, 10);
        var newcomer = new Newcomer(driver, new(1));
        newcomer.Until(() => lessons.IsStepCompleted(TutorialStepType.WakeUp2), 20);
        var altars = new List<Alter>();
        play.CurrentRoom.Object.GetAllInChildren(altars);
        // Sorted from the lowest up: with altars at y 4 and 11 the difference is -7, so altars[0]
        // is the one before the wall and altars[1] the one behind it.
        altars.Sort((one, other) => one.ThisGrid.y - other.ThisGrid.y);
        // Opens the wall and puts the hero two cells above the second altar, so he has passed the
        // first without using it.
        play.CurrentRoom.Object.GetInChildren<Wall>().BreakObstacle();
        Grid above = GridRepository.Instance.GetGridAt(altars[1].ThisGrid.x, altars[1].ThisGrid.y + 2);
        play.RelocatePlayer(play.ActivePlayer, new((int)PlayerType.Warrior, above.vector3Pos, ""));
        // The arrival lesson must refuse to start for a hero who is already this far up.
        Assert.False(lessons.StartTutorialSequence(TutorialStepType.Floor2Arrival, play.ActivePlayer.Object));
        driver.StepUntil(() => altars[1].Object.Get<BlessingAltarController>().IsInteractable, 5);
        // Called directly, because the newcomer would choose his own way. The wait before it is
        // needed, as the altar isn't ready at once.
        altars[1].Interact(play.ActivePlayer);
        newcomer.Until(() => lessons.IsStepCompleted(TutorialStepType.Bless), 30);
        // The goal's panel may be hidden at this moment, so inactive objects are searched too.
        Assert.Equal("제단으로 가기", driver.Find<TutorialMilestoneUI>(alsoInactive: true).messageText.Value);
        // All three must hold at once: one blessing is counted, the arrow leads back to the first
        // altar, and the board is closed. Otherwise the next wait for an open board could end on
        // the one that is still open.
        newcomer.Until(
            () =>
                lessons.BlessingInteractionCount == 1
                && play.ActivePlayer.exitDirectionGuide.blessingPointer.Target == altars[0].Object
                && !BlessBoardIsOpen(),
            30
        );
        // The Text is fetched once and its Value read twice. With one blessing the open board
        // leaves the goal in place, and with the second the goal must be empty.
        Text goal = driver.Find<GoalLine>().lessonDisplay.description;
        newcomer.Until(BlessBoardIsOpen, 10);
        Assert.Equal("제단으로 가기", goal.Value);
        newcomer.Until(() => lessons.BlessingInteractionCount == 2 && BlessBoardIsOpen(), 60);
        Assert.Equal("", goal.Value);
        newcomer.Until(() => play.CurrentRoom?.roomData.floor == 2, 90);
        // The wall is already broken, so a lesson about the pickaxe would be pointless after the
        // blessing. One seen before the first Bless entry is allowed.
        Assert.DoesNotContain(newcomer.Seen, seen =>
            seen.Step == TutorialStepType.Pickaxe
            && seen.At > newcomer.Seen.Find(one => one.Step == TutorialStepType.Bless).At
        );

        static bool BlessBoardIsOpen() => UIManager.Instance.CurrentOpenPopup is BlessBingoPopup;
    }

    /// <summary>A lesson speaks of the curse, and he carries the blessing there before he has tapped at all.</summary>
    [Theory]
    [InlineData(0.4f)]
    [InlineData(2.5f)]
    public void Whoever_lays_the_blessing_while_it_is_explained_is_taken_at_his_word(float afterSeconds)
    {
        using GameDriver driver = Newcomer.Wake();
        GameManager play = driver.Find<GameManager>();
        TutorialManager lessons = driver.Find<TutorialManager>();
        // Stands in for the two blessings of the altars that the loop below skips.
        lessons.IncrementBlessingCount();
        lessons.IncrementBlessingCount();
        // While CurrentRoom is null the comparison is true as well, so the loop goes on until the
        // wanted room is there.
        while (play.CurrentRoom?.roomData.roomType != RoomType.Tutorial3)
        {
            play.MoveToNextFloor();
            driver.StepUntil(() => !play.onTransition, 10);
        }
        new Newcomer(driver, new(1)).Until(() => lessons.CurrentStep == TutorialStepType.UnlockCurseSlot, 60);
        BlessBingoPopup board = Popups.Get<BlessBingoPopup>();
        // The board takes no drag while its group is locked. Only from here does afterSeconds
        // count, so 0.4 falls early in the explanation and 2.5 later.
        driver.StepUntil(() => !board.canvasGroup.isLocked, 3);
        driver.Run(afterSeconds);
        BingoSlotUI cursed = board.CurrentBoard.slots[2];
        driver.Drag(
            board.SourceBlessSlot.Object.Get<Box>().AreaOnCanvas.Middle,
            cursed.Object.Get<Box>().AreaOnCanvas.Middle
        );
        driver.Run(0.2f);
        Assert.NotNull(cursed.GetCurrentBless());
        // Laying the blessing has to complete the lesson by itself: no tap is made, and 0.2
        // seconds later no step is current.
        Assert.Equal(
            (true, TutorialStepType.None),
            (lessons.IsStepCompleted(TutorialStepType.UnlockCurseSlot), lessons.CurrentStep)
        );
    }

    /// <summary>Any press goes on with the words about his board, so there is nothing to choose.</summary>
    [Fact]
    public void No_frame_is_drawn_around_the_whole_window()
    {
        using GameDriver driver = Newcomer.Wake();
        GameManager play = driver.Find<GameManager>();
        TutorialManager lessons = driver.Find<TutorialManager>();
        for (int blessings = 0; blessings < 3; blessings++)
            lessons.IncrementBlessingCount();
        while (play.CurrentRoom?.roomData.roomType != RoomType.Tutorial4)
        {
            play.MoveToNextFloor();
            driver.StepUntil(() => !play.onTransition, 10);
        }
        new Newcomer(driver, new(1)).Until(() => lessons.CurrentStep == TutorialStepType.BingoComplete, 90);
        Box frame = KeyCursor.Instance.frame;
        // Without an open popup the loop would not run once, and the test would pass without
        // having looked at a frame.
        Assert.NotNull(UIManager.Instance.CurrentOpenPopup);
        while (UIManager.Instance.CurrentOpenPopup is not null)
        {
            driver.Press(Key.Enter);
            // After each Enter the frame is looked at 15 times, 0.05 seconds apart, so one that
            // shows only briefly in those 0.75 seconds is noticed.
            for (int step = 0; step < 15; step++)
            {
                driver.Run(0.05f);
                // A frame may be shown, but not one as wide as the canvas.
                Assert.False(frame.Object.IsOn && frame.size.X >= CanvasFit.Width);
            }
        }
    }

    /// <summary>He was tapping his way to the altar, and there is nobody whom he could mean to strike.</summary>
    [Fact]
    public void Whoever_taps_on_without_a_pause_ends_a_line_as_soon_as_it_can_have_been_read()
    {
        using GameDriver driver = Newcomer.Wake();
        GameManager play = driver.Find<GameManager>();
        TutorialManager lessons = driver.Find<TutorialManager>();
        play.MoveToNextFloor();
        driver.StepUntil(() => play is { onTransition: false, CurrentRoom.roomData.floor: 1 }, 10);
        driver.StepUntil(() => lessons.IsStepCompleted(TutorialStepType.WakeUp2), 10);
        // He must already be tapping when the lesson begins, so these five come first and take
        // about two seconds.
        Tap(5);
        lessons.StartTutorialSequence(TutorialStepType.Bless, play.ActivePlayer.Object);
        Tap(3);
        // Three taps take about 1.17 seconds and must not end the line. Two more bring it to about
        // 1.95, and by then it must be over.
        Assert.Equal(TutorialStepType.Bless, lessons.CurrentStep);
        Tap(2);
        Assert.True(lessons.IsStepCompleted(TutorialStepType.Bless));

        // The pause comes before the tap, so after a lesson starts the first tap falls 0.3 seconds
        // later and the next ones follow 0.39 apart.
        void Tap(int times)
        {
            for (; times > 0; times--)
            {
                driver.Run(0.3f);
                driver.Tap(new(540, 1500), seconds: 0.09f);
            }
        }
    }

    /// <summary>The floor of the last altar begins without words.</summary>
    [Fact]
    public void Where_nobody_speaks_an_arrow_still_leads_to_the_altar()
    {
        using GameDriver driver = Newcomer.Wake();
        GameManager play = driver.Find<GameManager>();
        while (play.CurrentRoom?.roomData.roomType != RoomType.Tutorial4)
        {
            play.MoveToNextFloor();
            driver.StepUntil(() => !play.onTransition, 10);
        }
        // Checked as soon as the transition ends, without a wait, so the arrow has to be set by
        // then.
        Assert.Equal(
            BlessingAltarController.FindUnused(play.CurrentRoom).Object,
            play.ActivePlayer.exitDirectionGuide.blessingPointer.Target
        );
    }

    /// <summary>The lesson about keys comes only on the next floor.</summary>
    [Fact]
    public void Whoever_finds_a_key_before_its_lesson_sees_his_purse()
    {
        using GameDriver driver = Newcomer.Wake();
        driver.StepUntil(() => driver.Find<TutorialManager>().IsStepCompleted(TutorialStepType.WakeUp), 10);
        BattlePanelController panel = driver.Find<BattlePanelController>();
        // The purse must be hidden first, or its showing later would prove nothing.
        Assert.Equal(0, panel.currencyGroup.alpha);
        // Calls the pickup itself, so no key has to lie in the room.
        driver.Content.Get<Item>("Key").OnPickup(driver.Find<GameManager>().ActivePlayer, 1, 1, "");
        driver.Run(1);
        Assert.Equal((1f, "4"), (panel.currencyGroup.alpha, driver.Find<ItemDisplayUI>().keyText.Value));
    }

    /// <summary>Enough to learn from, and nothing that anybody calls unfair.</summary>
    [Fact]
    public void The_last_foe_of_the_lessons_takes_a_fifth_of_the_heros_health_at_once()
    {
        using GameDriver driver = Newcomer.Wake();
        (Player hero, Enemy giant) = FightGiant(driver, new(driver, new(1)));
        // FightGiant returns at the first loss, so this measures a single blow: of 100 health, 75
        // to 85 must be left. If the giant had died first, the hero would still have all of it and
        // the check would fail.
        Assert.InRange(hero.CurrentHp, hero.MaxHp * 0.75f, hero.MaxHp * 0.85f);
        // With the blessings of his lessons he strikes half as hard again.
        Assert.InRange(giant.CurrentHp, giant.MaxHp * 0.4f, giant.MaxHp);
    }

    /// <summary>The hero can't fall in the lessons, but here he says how soon he would.</summary>
    [Fact]
    public void The_last_foe_of_the_lessons_spares_the_heros_life()
    {
        using GameDriver driver = Newcomer.Wake();
        var newcomer = new Newcomer(driver, new(1));
        (Player hero, Enemy giant) = FightGiant(driver, newcomer);
        // With 2 health left, a blow of a fifth would kill him. The next hit must leave exactly 1
        // and bring up the line about being spared.
        hero.HealthSystem.SetCurrentHealth(2, 0);
        while (hero.CurrentHp == 2 && !giant.IsDie)
            Strike(driver, hero, giant);
        Assert.Equal(
            (1, Game.Of<Texts>().Get("lesson.spared")),
            (hero.CurrentHp, WorldSpaceCanvasRoot.Instance.CurrentSpeechBubble?.messageText.Value)
        );
        // Health is filled up again before the newcomer finishes the fight, and it must be full
        // when the giant is dead.
        hero.HealthSystem.RestoreFullHealth();
        newcomer.Until(() => giant.IsDie, 30);
        Assert.Equal(hero.MaxHp, hero.CurrentHp);
    }

    /// <summary>
    /// He has each lesson, in the order of their files, with the camp at the end. One that he never comes to begins for
    /// nobody.
    /// </summary>
    [Fact]
    public void Whoever_does_what_he_is_shown_learns_it_all()
    {
        using GameDriver driver = Newcomer.Wake(tellsNews: true);
        driver.Ask(static _ => new DailyGiftPreloadItem().RunAsync());
        GameManager play = driver.Find<GameManager>();
        SaveLoadDataManager save = driver.Find<SaveLoadDataManager>();
        // The order of the content is the order in which the lessons are expected at the end,
        // apart from where it starts.
        TutorialStepType[] all = [.. driver.Content.All<TutorialStepData>().Select(static lesson => lesson.stepType)];
        var newcomer = new Newcomer(driver, new(1));
        newcomer.Until(() => play.CurrentState == GameManager.GameState.Camp, 200);
        Assert.Equal([BlessTag.Power, BlessTag.Power, BlessTag.Power], newcomer.Line);
        newcomer.Until(IsInRun, 100);
        // Hazel, and then one new thing each time.
        Assert.Equal("", Fall(driver, newcomer));
        Assert.True(save.Server.deathTutorialDone);
        // For each tour the hero clears three floors and falls, and exactly that tour must open. A
        // second name in the result, such as "news", would fail.
        foreach (TutorialStepType tour in all.Where(HomecomingLessons.IsTour))
        {
            // What he had at first is enough for five runs.
            UserCurrencyManager.Instance.Refills.TryFillForAd(RunEntry.Price);
            Assert.Equal($"{tour}", Fall(driver, newcomer, clearedFloors: 3));
        }
        // The content lists some lessons before WakeUp that he meets last, so the list is turned
        // round. With [A, B, WakeUp, C] the index is 2, and [WakeUp, C, A, B] is expected.
        // Equality also means that none is missed or seen twice.
        int first = Array.IndexOf(all, TutorialStepType.WakeUp);
        Assert.Equal([.. all[first..], .. all[..first]], newcomer.Seen.Select(static seen => seen.Step));
        Assert.Equal(
            (true, true, true, true),
            (
                save.Server.campTutorialDone,
                save.Server.astraContentUnlockTutorialDone,
                save.Server.karmaTutorialDone,
                save.GetCharacterProgress(PlayerType.Archer).isUnlocked
            )
        );
        Assert.Empty(newcomer.Lost);
    }

    /// <summary>A winner comes into the same room as a fallen hero, and has to find its way out, too.</summary>
    [Fact]
    public void Who_wins_his_first_run_is_led_to_Hazel_and_on()
    {
        using GameDriver driver = Newcomer.Wake();
        GameManager play = driver.Find<GameManager>();
        play.SkipTutorialAndStartPrison();
        var newcomer = new Newcomer(driver, new(1));
        newcomer.Until(IsInRun, 60);
        play.OnStageClear();
        newcomer.Until(() => driver.Find<WorldSpaceCanvasRoot>().HasActiveSpeechBubble, 20);
        Assert.Equal(Game.Of<Texts>().Get("lesson.hazel.won"), driver.Find<SpeechBubbleUI>().messageText.Value);
        // Waits for any target at all and then asks what it is, so an arrow that led somewhere
        // else before Hazel would be caught.
        newcomer.Until(() => Way() is not null, 20);
        Assert.Same(driver.Find<Npc_Hazel>().Object, Way());
        // The portal must be open and be the arrow's target at the same moment, so he isn't sent
        // to a closed one.
        newcomer.Until(() => driver.Find<KarmaShopPortal>() is { IsOpen: true } portal && Way() == portal.Object, 20);
        newcomer.Until(IsInRun, 40);

        SceneObject? Way() => play.ActivePlayer?.exitDirectionGuide?.elevatorPointer.Target;
    }

    /// <summary>Only the server can say that he has learnt the camp, and Hazel greets nobody before that.</summary>
    [Fact]
    public void Who_falls_without_a_line_in_his_first_run_is_led_to_Hazel_and_on()
    {
        using GameDriver driver = Newcomer.Wake();
        GameManager play = driver.Find<GameManager>();
        // Cut before the run starts, so neither the run nor the homecoming can rely on an answer
        // from the server.
        driver.Server.IsCut = true;
        play.SkipTutorialAndStartPrison();
        var newcomer = new Newcomer(driver, new(1));
        newcomer.Until(IsInRun, 60);
        play.ActivePlayer.ForceKill();
        newcomer.Until(static () => Whereabouts.IsHome, 60);
        driver.WaitForPlay();
        Assert.Equal((driver.Find<Npc_Hazel>().Object, "Quest_GameOver_Title"), Goal());
        // Asks the manager and not its Server data, which the other test reads, because the server
        // is cut here.
        newcomer.Until(static () => SaveLoadDataManager.Instance.IsDeathTutorialDone, 40);
        Assert.Equal(driver.Find<KarmaShopPortal>().Object, Goal().Way);

        (SceneObject? Way, string Words) Goal() =>
            (
                play.ActivePlayer.exitDirectionGuide.elevatorPointer.Target,
                driver.Find<PopupCanvasManager>().tutorialMilestoneUI.GetCurrentStageClearQuestKey()
            );
    }

    /// <summary>Goes to the last foe of the lessons, and strikes it until it strikes back.</summary>
    static (Player Hero, Enemy Giant) FightGiant(GameDriver driver, Newcomer newcomer)
    {
        // Skips to the room of the last foe, where Single demands exactly one enemy. The newcomer
        // finds the way and lands the first hit; after that only Strike is used. The second loop
        // also ends if the giant dies, so it can't run on without a foe.
        GameManager play = driver.Find<GameManager>();
        while (play.CurrentRoom?.roomData.roomType != RoomType.Tutorial6)
        {
            play.MoveToNextFloor();
            driver.StepUntil(() => !play.onTransition, 10);
        }
        Enemy giant = play.CurrentRoom.SpawnedEnemies.Single();
        newcomer.Until(() => giant.CurrentHp < giant.MaxHp, 20);
        Player hero = play.ActivePlayer;
        while (hero.CurrentHp == hero.MaxHp && !giant.IsDie)
            Strike(driver, hero, giant);
        return (hero, giant);
    }

    /// <summary>
    /// Looks at the rows first: a foe at (2, 1) from the hero is struck with W, and D or A is
    /// chosen only in the same row.
    /// </summary>
    static void Strike(GameDriver driver, Player hero, Enemy foe) =>
        driver.Press(
            (foe.ThisGrid.pos - hero.ThisGrid.pos) switch
            {
                { y: > 0 } => Key.W,
                { y: < 0 } => Key.S,
                { x: > 0 } => Key.D,
                _ => Key.A,
            }
        );

    /// <returns>What opened by itself before he played again.</returns>
    static string Fall(GameDriver driver, Newcomer newcomer, int clearedFloors = 0)
    {
        // Serves both as the limit of the wait and as the bound of the check after it.
        const float LongestWaySeconds = 40;
        GameManager play = driver.Find<GameManager>();
        // With the default of 0 nothing is cleared and he falls on the floor where he stands.
        for (; clearedFloors > 0; clearedFloors--)
        {
            // No server believes in floors that take no time.
            driver.Run(3);
            play.MoveToNextFloor();
            driver.StepUntil(() => !play.onTransition, 10);
        }
        play.ActivePlayer.ForceKill();
        // Time is taken only once the defeat button can be pressed, so the fall itself isn't part
        // of the way home.
        newcomer.Until(
            () =>
                driver.Find<TransitionCanvasManager>().resultPanel
                    is { defeatConfirmButton: { IsActive: true, isPressable: true } },
            20
        );
        double fell = driver.Game.Clock.RealTime;
        // The condition below runs many times while the same thing is open, and a set keeps its
        // name once. If nothing opened, the result is an empty string.
        var opened = new HashSet<string>();
        newcomer.Until(
            () =>
            {
                // Notes what is open before it asks whether the run has begun, so the last look
                // counts too.
                TutorialStepType step = driver.Find<TutorialManager>().CurrentStep;
                if (HomecomingLessons.IsTour(step))
                    opened.Add($"{step}");
                if (UIManager.Instance.CurrentOpenPopup is DailyGiftPopup or NoticePopupUI)
                    opened.Add("news");
                return IsInRun();
            },
            LongestWaySeconds
        );
        Assert.InRange(driver.Game.Clock.RealTime - fell, 0, LongestWaySeconds);
        return string.Join(", ", opened);
    }

    /// <summary>
    /// False while there is no GameManager, during a transition and while play is paused, so a wait
    /// on it ends only when the hero can act.
    /// </summary>
    static bool IsInRun() =>
        GameManager.Instance is { CurrentState: GameManager.GameState.InRun, onTransition: false } play
        && !play.InGamePlayPauseCheck();
}
