using System.Collections;
using System.Numerics;
using System.Reflection;
using Engine;
using OutGame.Analytics;
using Xunit;

/// <summary>How lessons begin and end, on their first floor.</summary>
public sealed class LessonTests : IDisposable
{
    /// <summary>Where the room is seen in each window.</summary>
    static readonly Area _room = new(Vector2.Zero, new(CanvasFit.Width, CanvasFit.Height));

    readonly ToldEvents _told = new();
    readonly GameDriver _driver;

    public LessonTests()
    {
        _driver = GameDriver.Start("1.Game", teaches: true, journal: new(_told));
        Newcomer.SkipStory(_driver);
        NewPlayer.Read(_driver, TutorialStepType.WakeUp);
    }

    TutorialManager Lessons => _driver.Find<TutorialManager>();
    GameManager Play => _driver.Find<GameManager>();
    float HudAlpha => _driver.Find<FixedCanvasManager>().canvasGroup.alpha;
    SceneObject Hero => Play.ActivePlayer.Object;
    Area HeroOnCanvas => new(_driver.Game.Drawing.Camera.ToCanvas(Hero.Position) - new Vector2(60, 20), new(120, 140));

    public void Dispose() => _driver.Dispose();

    [Fact]
    public void A_lesson_that_is_begun_twice_goes_on_and_ends_once()
    {
        int ended = 0;
        Assert.True(Lessons.StartTutorialSequence(TutorialStepType.Bless, Hero, onComplete: () => ended++));
        _driver.Run(0.1f);
        Assert.True(_driver.Find<WorldSpaceCanvasRoot>().HasActiveSpeechBubble);
        Assert.True(Lessons.StartTutorialSequence(TutorialStepType.Bless, Hero, onComplete: () => ended += 10));
        // The hero hasn't dodged yet, and the other step is no longer taught.
        Assert.False(Lessons.StartTutorialSequence(TutorialStepType.AfterDodge, Hero));
        Assert.False(Lessons.StartTutorialSequence(TutorialStepType.ClearRoom_NotUse, Hero));
        NewPlayer.Read(_driver, TutorialStepType.Bless);
        Assert.Equal(
            (1, true, TutorialStepType.None),
            (ended, Lessons.IsStepCompleted(TutorialStepType.Bless), Lessons.CurrentStep)
        );
    }

    [Fact]
    public void A_lesson_whose_place_another_one_takes_has_not_been_learnt()
    {
        bool hasEnded = false;
        Lessons.StartTutorialSequence(TutorialStepType.Bless, Hero);
        NewPlayer.Read(_driver, TutorialStepType.Bless);
        Lessons.StartTutorialSequence(TutorialStepType.AfterPickaxe, Hero, onComplete: () => hasEnded = true);
        Lessons.StartTutorialSequence(TutorialStepType.Bless, Hero);
        NewPlayer.Read(_driver, TutorialStepType.Bless);
        Assert.False(hasEnded || Lessons.IsStepCompleted(TutorialStepType.AfterPickaxe));
        Assert.Equal(
            [
                "WakeUp begin",
                "WakeUp completed",
                "Bless begin",
                "Bless completed",
                "AfterPickaxe begin",
                "AfterPickaxe interrupted",
                "Bless begin",
                "Bless completed",
            ],
            _told.Of(AnalyticsEvent.TutorialProgress).Select(one => $"{one["step_key"]} {one["step_status"]}")
        );
        Assert.Equal("1/28", _told.Of(AnalyticsEvent.TutorialProgress).First()["progress_label"]);
        Assert.Single(_told.Of(AnalyticsEvent.TutorialFullBegin));
    }

    /// <summary>Its signal doesn't come again, and he would be locked in.</summary>
    [Fact]
    public void A_lesson_that_opens_a_gate_does_so_even_if_another_one_takes_its_place()
    {
        Lessons.StartTutorialSequence(TutorialStepType.AfterFloorClear, Hero);
        Lessons.StartTutorialSequence(TutorialStepType.Bless, Hero);
        Assert.Equal(
            (true, TutorialStepType.Bless),
            (Lessons.IsStepCompleted(TutorialStepType.AfterFloorClear), Lessons.CurrentStep)
        );
    }

    /// <summary>
    /// Everything that waits for the end of a lesson, as the board of blessings does, would wait for ever. Only one
    /// that opens a gate then counts as taught, or the player would be locked in.
    /// </summary>
    [Theory]
    [InlineData(true, null)]
    [InlineData(false, null)]
    [InlineData(true, RoomType.Tutorial1)]
    [InlineData(false, RoomType.Tutorial1)]
    public void A_lesson_that_fails_or_forgets_to_end_is_broken_off(bool fails, RoomType? opens)
    {
        const TutorialStepType Step = TutorialStepType.AfterFloorClear;
        // All tests read the same content, so only this game gets the lesson.
        var steps =
            (Dictionary<TutorialStepType, TutorialStepData>)
                typeof(TutorialManager)
                    .GetField("_steps", BindingFlags.Instance | BindingFlags.NonPublic)
                    .GetValue(Lessons);
        steps[Step] = new FaultyLesson(Step, fails)
        {
            messages = [_driver.Content.Get<TextRecord>("lesson.lift")],
            opensGateOf = opens,
        };
        Assert.True(Lessons.StartTutorialSequence(Step, Hero));
        _driver.Run(0.5f);
        Assert.Equal(
            (false, opens is not null, 1f, 1f),
            (Lessons.IsRunningSequence, Lessons.IsStepCompleted(Step), _driver.Game.Clock.Scale, HudAlpha)
        );
        Assert.Contains($"{Step}", Assert.Single(_driver.Log.Errors));
        _driver.Log.Errors.Clear();
    }

    /// <summary>Each altar teaches something else, and they begin with the first one again.</summary>
    [Fact]
    public void Lessons_that_begin_anew_count_their_blessings_anew()
    {
        Lessons.IncrementBlessingCount();
        Play.FirstLessons.Begin(_driver.Find<SaveLoadDataManager>());
        Assert.Equal(0, Lessons.BlessingInteractionCount);
    }

    [Fact]
    public void A_step_that_follows_another_at_its_end_keeps_its_own_callback()
    {
        var ended = new List<TutorialStepType>();
        Lessons.OnTutorialStepCompleted += step =>
        {
            if (step == TutorialStepType.Bless)
                Begin(TutorialStepType.AfterFloorClear);
        };
        Begin(TutorialStepType.Bless);
        NewPlayer.Read(_driver, TutorialStepType.Bless);
        NewPlayer.Hear(_driver, TutorialStepType.AfterFloorClear);
        Assert.Equal([TutorialStepType.Bless, TutorialStepType.AfterFloorClear], ended);

        void Begin(TutorialStepType step) =>
            Lessons.StartTutorialSequence(step, Hero, onComplete: () => ended.Add(step));
    }

    /// <summary>No press between two lines is lost without an answer.</summary>
    [Fact]
    public void A_line_that_is_tapped_too_early_stays_and_nods()
    {
        Lessons.StartTutorialSequence(TutorialStepType.Bless, Hero);
        SpeechBubbleUI bubble = _driver.Find<SpeechBubbleUI>();
        _driver.Run(1);
        Assert.Equal(1, bubble.messageText.Object.LocalScale.X);
        _driver.Tap(NewPlayer.Middle);
        _driver.Run(0.1f);
        Assert.InRange(bubble.messageText.Object.LocalScale.X, 1.05f, 1.2f);
        _driver.Run(0.6f);
        Assert.Equal((true, 1), (bubble.IsOpen, bubble.messageText.Object.LocalScale.X));
        _driver.Tap(NewPlayer.Middle);
        Assert.Equal("UI_BingoSlotHover", _driver.NewestSound);
        _driver.Run(0.1f);
        Assert.False(bubble.IsOpen);
    }

    /// <summary>Otherwise the game would stand still for as long as he presses.</summary>
    [Fact]
    public void Words_give_way_to_a_player_who_does_not_stop_pressing()
    {
        Lessons.StartTutorialSequence(TutorialStepType.Bless, Hero);
        for (int press = 0; press < 8; press++)
        {
            Assert.Equal(TutorialStepType.Bless, Lessons.CurrentStep);
            Press();
        }
        for (int press = 0; press < 4; press++)
            Press();
        Assert.Equal(TutorialStepType.None, Lessons.CurrentStep);

        void Press()
        {
            _driver.Press(Key.W);
            _driver.Run(0.3f);
        }
    }

    /// <summary>The gauge was filled by the last blows of a fight, and more of them follow.</summary>
    [Fact]
    public void Blows_that_go_on_do_not_take_the_message_about_cards_away()
    {
        Assert.True(Lessons.StartTutorialSequence(TutorialStepType.Karma, Hero));
        SystemMessageUI message = _driver.Find<PopupCanvasManager>().systemMessageUI;
        for (int blows = 0; blows < 15; blows++)
            Strike();
        Assert.True(message.IsShowing);
        _driver.Run(0.6f);
        Strike();
        Assert.False(message.IsShowing);

        void Strike()
        {
            _driver.Press(Key.W);
            _driver.Run(0.3f);
        }
    }

    /// <summary>The cards are owed. The lesson doesn't count as taught, and comes again with the next cards.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Cards_come_whatever_ends_the_lesson_about_them(bool isReplaced)
    {
        KarmaManager karma = _driver.Find<KarmaManager>();
        Ways.KnowCards();
        for (int level = 1; level <= 2; level++)
        {
            karma.Choices.Owe(level);
            karma.Choices.Resume();
            _driver.StepUntil(() => Lessons.CurrentStep == TutorialStepType.Karma && _driver.Game.Clock.Scale == 0, 3);
            _driver.Run(0.5f);
            Assert.Equal((0f, false), (_driver.Game.Clock.Scale, karma.Choices.IsAsking));
            if (isReplaced)
                Assert.True(Lessons.StartTutorialSequence(TutorialStepType.Bless, Hero));
            else
                Lessons.StopTutorialSequence();
            _driver.StepUntil(() => karma.Choices.IsAsking, 3);
            KarmaSelectUI cards = Popups.Get<KarmaSelectUI>();
            if (isReplaced)
                NewPlayer.Read(_driver, TutorialStepType.Bless);
            _driver.StepUntil(() => cards is { canvasGroup.isLocked: false, footer.isLocked: false }, 3);
            _driver.Click(cards.selectButton);
            _driver.StepUntil(() => !karma.Choices.IsAsking, 3);
            if (level == 1)
                NewPlayer.Hear(_driver, TutorialStepType.AfterKarma);
            _driver.Run(0.5f);
            Assert.Equal(
                (1f, 1f, level, false),
                (
                    _driver.Game.Clock.Scale,
                    HudAlpha,
                    karma.Cards.Gains.Count,
                    _driver.Find<SaveLoadDataManager>().Server.karmaTutorialDone
                )
            );
        }
    }

    /// <summary>The hero goes on to whatever he has seen, which may open a screen.</summary>
    [Fact]
    public void The_lesson_about_cards_waits_for_an_open_screen()
    {
        KarmaManager karma = _driver.Find<KarmaManager>();
        karma.Choices.Owe(1);
        karma.Choices.Resume();
        for (int step = 0; step < 4; step++)
        {
            _driver.Run(0.3f);
            _driver.Press(Key.W);
        }
        PopupUI screen = _driver.OpenPopup<SettingsPopupUI>();
        _driver.Run(5);
        Assert.Equal((TutorialStepType.None, false), (Lessons.CurrentStep, karma.Choices.IsAsking));
        screen.Close();
        _driver.StepUntil(() => Lessons.CurrentStep == TutorialStepType.Karma, 3);
    }

    /// <summary>The next key goes on, and must not skip all lessons.</summary>
    [Fact]
    public void Who_still_walks_when_a_message_comes_does_not_land_on_its_small_button()
    {
        Assert.True(Lessons.StartTutorialSequence(TutorialStepType.Karma, Hero));
        _driver.Run(0.5f);
        Assert.True(Lessons.IsRunningSequence);
        foreach (Key key in (Key[])[Key.W, Key.D])
        {
            _driver.Press(key);
            _driver.Run(0.1f);
        }
        Assert.NotSame(_driver.Find<TutorialSkipFloatingUI>().skipButton, KeyCursor.Instance.At);
    }

    [Theory]
    [InlineData(TutorialStepType.Alter, true)]
    [InlineData(TutorialStepType.AfterFloorClear, false)]
    public void Words_about_something_above_the_hero_hang_below_him(TutorialStepType step, bool isBelow)
    {
        Assert.True(Lessons.StartTutorialSequence(step, Hero));
        _driver.Run(0.5f);
        float words = _driver.Find<SpeechBubbleUI>().bubbleRoot.AreaOnCanvas.Middle.Y;
        Assert.Equal(isBelow, words < _driver.Find<Camera>().ToCanvas(Hero.Position).Y);
    }

    /// <summary>At the lower edge of the room there is no place below him.</summary>
    [Theory]
    [InlineData(540, 960)]
    [InlineData(1024, 768)]
    [InlineData(1280, 720)]
    public void No_words_are_cut_off_by_the_window(int width, int height)
    {
        Area window = _driver.Game.Screens.Window = new CanvasFit(width, height).Window;
        Grid lowest = Play.ActivePlayer.ThisGrid;
        while (
            GridRepository.Instance.GetUnderGrid(lowest, 1) is { } under
            && under.CheckTileState(MovementType.Ground).Result == TileCheckResult.Passable
        )
            lowest = under;
        if (lowest != Play.ActivePlayer.ThisGrid)
            Assert.True(Play.ActivePlayer.PerformTeleportAction(lowest));
        _driver.Run(2.5f);
        Assert.True(Lessons.StartTutorialSequence(TutorialStepType.Floor5Arrival, Hero));
        _driver.Run(0.7f);
        Area words = _driver.Find<SpeechBubbleUI>().bubbleRoot.AreaOnCanvas;
        Assert.True(window.Contains(words.Least) && window.Contains(words.Most), $"{words} reaches out of {window}");
    }

    /// <summary>The hero speaks while his next goal drops in.</summary>
    [Fact]
    public void No_goal_hides_what_is_said_near_the_upper_edge()
    {
        Grid lift = Play.CurrentRoom.portals.Single().ThisGrid;
        Assert.True(Play.ActivePlayer.PerformTeleportAction(GridRepository.Instance.GetUnderGrid(lift, 2)));
        _driver.Run(2.5f);
        Assert.True(Lessons.StartTutorialSequence(TutorialStepType.AfterFloorClear, Hero));
        _driver.Run(0.7f);
        Assert.False(
            _driver
                .Find<SpeechBubbleUI>()
                .bubbleRoot.AreaOnCanvas.Touches(_driver.Find<TutorialMilestoneUI>().baseRect.AreaOnCanvas)
        );
    }

    [Fact]
    public void In_a_tall_window_a_goal_hides_neither_the_pad_nor_who_stands_at_the_way_out()
    {
        _driver.Tap(NewPlayer.Middle);
        TutorialMilestoneUI goal = _driver.Find<PopupCanvasManager>().tutorialMilestoneUI;
        _driver.Find<PopupCanvasManager>().ShowTutorialMilestone(TutorialMilestoneType.InteractAltar);
        _driver.Run(0.5f);
        Assert.False(goal.baseRect.AreaOnCanvas.Touches(_driver.Find<PadOnDemand>().keys.AreaOnCanvas));
        Grid lift = Play.CurrentRoom.portals.Single().ThisGrid;
        Assert.True(Play.ActivePlayer.PerformTeleportAction(GridRepository.Instance.GetUnderGrid(lift)));
        _driver.Find<PopupCanvasManager>().ShowTutorialMilestone(TutorialMilestoneType.GoToNextFloor);
        _driver.Run(2);
        Assert.False(goal.baseRect.AreaOnCanvas.Touches(HeroOnCanvas));
    }

    [Fact]
    public void A_goal_after_that_of_an_altar_stands_at_its_own_place()
    {
        _driver.Tap(NewPlayer.Middle);
        PopupCanvasManager popups = _driver.Find<PopupCanvasManager>();
        popups.ShowTutorialMilestone(TutorialMilestoneType.InteractAltar);
        _driver.Run(0.5f);
        Assert.True(popups.tutorialMilestoneUI.IsBesideItsPlace);
        popups.ShowTutorialMilestone("lesson.hold");
        _driver.Run(0.5f);
        Assert.False(popups.tutorialMilestoneUI.IsBesideItsPlace);
    }

    /// <summary>One foe has fallen, and the next one is struck as the message comes.</summary>
    [Fact]
    public void A_blow_never_goes_on_in_the_middle_of_a_fight_but_the_shown_key_does()
    {
        Play.CurrentRoom.SpawnedEnemies[0].aiMachine.OnEnableAI();
        Assert.True(Lessons.StartTutorialSequence(TutorialStepType.Karma, Hero));
        for (int blow = 0; blow < 3; blow++)
        {
            _driver.Run(1.6f);
            _driver.Press(Key.W);
        }
        TutorialBlockerUI blocker = _driver.Find<TutorialBlockerUI>();
        Assert.NotEqual(TutorialBlockerUI.BlockerMode.Guide, blocker.GetCurrentMode());
        _driver.Press(Key.Space);
        _driver.Run(0.5f);
        Assert.Equal(TutorialBlockerUI.BlockerMode.Guide, blocker.GetCurrentMode());
    }

    [Fact]
    public void Whoever_holds_the_key_while_he_still_reads_has_charged()
    {
        Assert.True(Lessons.StartTutorialSequence(TutorialStepType.SkillActive, Hero));
        _driver.Run(1.6f);
        _driver.Press(Key.W, 2.5f);
        _driver.StepUntil(() => !Lessons.HasRoutine, 1);
    }

    [Fact]
    public void Whoever_never_finds_out_how_to_charge_may_walk_on()
    {
        Assert.True(Lessons.StartTutorialSequence(TutorialStepType.SkillActive, Hero));
        _driver.Run(1.6f);
        NewPlayer.Hear(_driver, TutorialStepType.SkillActive);
        // A key that goes on isn't the one that he is to hold.
        Assert.False(_driver.Find<WorldSpaceCanvasRoot>().CurrentSpeechBubble.clickReadyIndicator.IsActive);
        _driver.Run(18);
        Assert.True(Lessons.HasRoutine);
        _driver.Press(Key.W);
        _driver.StepUntil(() => !Lessons.HasRoutine, 5);
        Grid before = Play.ActivePlayer.ThisGrid;
        _driver.Press(Key.W);
        _driver.Run(0.5f);
        Assert.NotSame(before, Play.ActivePlayer.ThisGrid);
    }

    /// <summary>Karma cards have a way past them, which could be mistaken for the way past the lessons.</summary>
    [Fact]
    public void The_way_past_the_lessons_rests_while_karma_cards_lie_open()
    {
        Group skip = _driver.Find<TutorialSkipFloatingUI>().canvasGroup;
        Assert.Equal(1, skip.alpha);
        _driver
            .Find<PopupCanvasManager>()
            .OpenKarmaSelectPopup(null, [KarmaManager.CreateSkipKarmaChoice()], null, null);
        _driver.Run(0.1f);
        Assert.Equal(0, skip.alpha);
        Popups.Get<KarmaSelectUI>().Close();
        _driver.Run(1);
        Assert.Equal(1, skip.alpha);
    }

    /// <summary>The goal may come before the cards or after them.</summary>
    [Fact]
    public void A_goal_is_not_told_over_karma_cards()
    {
        PopupCanvasManager popups = _driver.Find<PopupCanvasManager>();
        popups.OpenKarmaSelectPopup(null, [KarmaManager.CreateSkipKarmaChoice()], null, null);
        _driver.Run(1);
        popups.ShowTutorialMilestone(TutorialMilestoneType.GoToAlter);
        _driver.Run(0.1f);
        Assert.False(popups.tutorialMilestoneUI.IsActive);
    }

    [Fact]
    public void In_a_wide_window_the_goal_and_the_way_past_the_lessons_hide_neither_room_nor_numbers()
    {
        ShowGoalInWideWindow();
        BattlePanelController panel = _driver.Find<FixedCanvasManager>().panels.battlePanelRoot;
        Component[] lessons =
        [
            _driver.Find<TutorialMilestoneUI>().baseRect,
            _driver.Find<GoalLine>().lessonDisplay,
            _driver.Find<TutorialSkipFloatingUI>(),
        ];
        Component[] numbers =
        [
            panel.hpGroup,
            panel.currencyGroup,
            panel.miscGroup,
            panel.menuGroup,
            panel.mobileStatusInfoPopupP1,
            panel.blessInventoryGroup,
            _driver.Find<BlessEffectVisualizer>(),
        ];
        Assert.All(lessons, one =>
            Assert.False(AreaOf(one).Touches(_room) || numbers.Any(number => AreaOf(one).Touches(AreaOf(number))))
        );
        // The large goal lies over its line.
        Assert.Equal(AreaOf(lessons[0]), AreaOf(lessons[1]));
    }

    [Fact]
    public void In_a_wide_window_the_goal_stays_in_its_place_unless_the_hero_walks_behind_it()
    {
        ShowGoalInWideWindow();
        Box goal = _driver.Find<TutorialMilestoneUI>().baseRect;
        Area place = goal.AreaOnCanvas;
        CameraController.Instance.MoveToWorldPosition(Hero.Position + new Vector2(0, 4), 0);
        _driver.Run(1);
        Assert.Equal(place, goal.AreaOnCanvas);
        // As at the left edge of a wide room.
        Camera camera = _driver.Game.Drawing.Camera;
        CameraController.Instance.MoveToWorldPosition(
            Hero.Position + (_room.Middle - place.Middle) / camera.UnitsPerCell,
            0
        );
        _driver.Run(1);
        Assert.True(place.Contains(camera.ToCanvas(Hero.Position)));
        Assert.False(goal.AreaOnCanvas.Touches(HeroOnCanvas));
    }

    /// <summary>Time stands still in the middle of a dodge.</summary>
    [Fact]
    public void Skipping_in_a_dodge_leads_into_the_camp_and_gives_everything_back()
    {
        Assert.True(Lessons.StartTutorialSequence(TutorialStepType.EnemyEncounter, Hero));
        _driver.StepUntil(() => _driver.Game.Clock.Scale == 0, 6);
        _driver.Run(0.5f);
        TutorialSkipFloatingUI skip = _driver.Find<TutorialSkipFloatingUI>();
        // A press that was meant for the room, and a double click.
        _driver.Click(skip.skipButton);
        _driver.Click(skip.skipButton);
        _driver.Run(6);
        _driver.Click(skip.skipButton);
        _driver.Run(0.5f);
        Assert.Equal(GameManager.GameState.Tutorial, Play.CurrentState);
        double pressed = _driver.Game.Clock.RealTime;
        _driver.Click(skip.skipButton);
        _driver.StepUntil(() => Whereabouts.IsInCamp, 3);
        Assert.InRange(_driver.Game.Clock.RealTime - pressed, 0, 3);
        NewPlayer.Listen(_driver, TutorialStepType.CampArrival);
        _driver.Run(1);
        Assert.Equal(
            (1f, 1f, false, true),
            (
                _driver.Game.Clock.Scale,
                HudAlpha,
                Lessons.HasRoutine,
                _driver.Find<SaveLoadDataManager>().Server.tutorialDone
            )
        );
        Assert.Null(_driver.Game.Scenes.Find<StillRoom>(alsoInactive: true));
    }

    /// <summary>Both may have been meant for the room.</summary>
    [Fact]
    public void A_press_in_one_room_and_one_in_the_next_skip_nothing()
    {
        FixedCanvasManager hud = _driver.Find<FixedCanvasManager>();
        _driver.Click(hud.tutorialSkip.skipButton);
        hud.SuspendTutorialSkipForElevatorTransition();
        _driver.Run(0.5f);
        hud.ShowTutorialSkip();
        _driver.Run(0.5f);
        _driver.Click(hud.tutorialSkip.skipButton);
        _driver.Run(3);
        Assert.Equal(GameManager.GameState.Tutorial, Play.CurrentState);
        _driver.Click(hud.tutorialSkip.skipButton);
        _driver.StepUntil(() => Whereabouts.IsInCamp, 3);
    }

    [Fact]
    public void A_refused_encounter_frees_the_hero()
    {
        Play.ActivePlayer.thisController.SetInputRestriction(Direction.Common, null);
        Lessons.IsTutorialActive = false;
        // The foe of the lesson.
        Enemy ghoul = Play.CurrentRoom.SpawnedEnemies.First(enemy => enemy is TutorialGhoul { hitSignal: not null });
        ghoul.HealthSystem.TakeDamage(Fighters.Hit(5));
        _driver.Run(0.4f);
        Grid before = Play.ActivePlayer.ThisGrid;
        _driver.Press(Key.W);
        _driver.Run(0.4f);
        Assert.NotSame(before, Play.ActivePlayer.ThisGrid);
    }

    [Fact]
    public void Whoever_holds_the_game_in_a_lesson_can_go_on()
    {
        Lessons.StartTutorialSequence(TutorialStepType.Bless, Hero);
        _driver.Run(0.5f);
        _driver.Press(Key.Escape);
        _driver.Run(0.5f);
        SettingsPopupUI settings = Popups.Get<SettingsPopupUI>();
        Assert.True(settings.IsOpen);
        _driver.Press(Key.Escape);
        _driver.StepUntil(() => !settings.IsOpen, 1);
        NewPlayer.Read(_driver, TutorialStepType.Bless);
    }

    void ShowGoalInWideWindow()
    {
        _driver.Game.Screens.Window = new CanvasFit(1280, 720).Window;
        _driver.Find<PopupCanvasManager>().ShowTutorialMilestone(TutorialMilestoneType.InteractAltar);
        _driver.Run(1);
    }

    static Area AreaOf(Component part) => part.Object.Get<Box>().AreaOnCanvas;

    sealed class FaultyLesson : TutorialStepData
    {
        readonly bool _fails;

        public FaultyLesson(TutorialStepType step, bool fails) => (Name, _fails) = ($"{step}", fails);

        public override IEnumerator Teach(LessonHold hold, SceneObject? speaker)
        {
            hold.StopTime();
            Screen.ShowBlocker(fadesHud: true);
            yield return null;
            if (_fails)
                throw new InvalidOperationException("broken");
        }
    }
}
