/*
 * Checks which parts of the HUD are seen in the camp, in a run, in special modes and in practice.
 * Most tests go through Enter, which puts a room and a game state in place and announces the room,
 * and then read panels, texts and alphas after a set time. The constructor supplies the hero, the
 * room and the opened HUD that the tests share. Special cases such as the raid clock call the HUD
 * directly.
 */
using Engine;
using Xunit;
using static GameManager;

public sealed class FixedCanvasTests : IDisposable
{
    readonly GameDriver _driver = GameDriver.Start("ground");
    readonly FixedCanvasManager _hud;
    readonly GameManager _game;
    readonly SaveLoadDataManager _save;
    readonly RoomController _place;

    public FixedCanvasTests()
    {
        _driver.Put<Player>("warrior", 4, 4);
        _game = _driver.Find<GameManager>();
        _save = _driver.Find<SaveLoadDataManager>();
        _place = new SceneObject("Room").Add(new RoomController());
        _hud = _driver.Open<FixedCanvasManager>();
    }

    bool IsCampShown => _hud.panels.IsCampShown;
    bool IsStageNamed => _hud.stagePanel.dungeonStagePanel.Object.IsOn;
    /// <summary>
    /// A line that is active but wholly transparent counts as no goal, since the player can't read
    /// it.
    /// </summary>
    string Goal =>
        _hud.goal.milestoneDisplay.Object is { IsActive: true } line && line.Get<Group>().alpha > 0
            ? _hud.goal.milestoneDisplay.description.Value
            : "";

    public void Dispose() => _driver.Dispose();

    [Theory]
    [InlineData(GameState.Camp, RoomType.Lobby, false, true)]
    [InlineData(GameState.Camp, RoomType.Lobby, true, false)]
    [InlineData(GameState.Camp, RoomType.KarmaShop, false, false)]
    [InlineData(GameState.InRun, RoomType.Lobby, false, false)]
    [InlineData(GameState.InRun, RoomType.Boss, true, false)]
    public void The_camp_shows_its_own_panel_only_in_a_peaceful_lobby(
        GameState state,
        RoomType type,
        bool hasFoe,
        bool isCamp
    )
    {
        // Without a room nothing changes.
        _hud.SetPanelForState(GameState.Camp);
        Assert.False(IsCampShown);
        // The foe is registered before the room is entered, so that the choice of the panel
        // already takes it into account.
        if (hasFoe)
            _place.RegisterSpawnedEnemy(_driver.Put<Enemy>("panic", 0, 0), countTowardsClear: true);
        Enter(type, state);
        Assert.Equal(
            (isCamp, !isCamp, type == RoomType.Boss),
            (IsCampShown, _hud.panels.battlePanelRoot.IsActive, _hud.bossBar.IsActive)
        );
        // Forcing the camp panel must not outlast the next choice by state, which applies the same
        // rule again.
        _hud.ForceCampPanelVisible();
        _hud.SetPanelForState(state);
        Assert.Equal(isCamp, IsCampShown);
    }

    [Fact]
    public void The_camp_can_look_at_the_panel_of_a_fight_for_five_seconds()
    {
        Enter(RoomType.Lobby, GameState.Camp);
        _driver.Click(_hud.panels.switchButton);
        _driver.Run(0.2f);
        Assert.Equal((false, true), (IsCampShown, _hud.panels.battlePanelRoot.IsActive));
        // With the 0.2 s before, 5.4 s have passed since the click, so the five seconds are over.
        _driver.Run(5.2f);
        Assert.Equal((true, false), (IsCampShown, _hud.panels.battlePanelRoot.IsActive));
        _driver.Click(_hud.panels.switchButton);
        _driver.Run(0.05f);
        // The room is entered 0.05 s after the click, in the middle of the change. The camp panel
        // must come back at full alpha and not stay half faded.
        Enter(RoomType.Lobby, GameState.Camp);
        _driver.Run(0.2f);
        Assert.Equal(
            (true, false, 1),
            (IsCampShown, _hud.panels.battlePanelRoot.IsActive, _hud.panels.campPanelRoot.alpha)
        );
    }

    [Fact]
    public void The_next_stage_is_named_as_soon_as_the_server_opens_it()
    {
        Enter(RoomType.Lobby, GameState.Camp);
        _driver.Run(3.2f);
        Assert.True(IsStageNamed);
        CampaignProgressService.ApplyAuthoritativeProgress(
            new()
            {
                tracks =
                [
                    new()
                    {
                        chapterId = StageManager.FirstChapterId,
                        unlocked = true,
                        highestClearedStageIndex = 1,
                    },
                ],
            },
            saveImmediately: false
        );
        // Stage indexes start at 0: with index 1 cleared, two stages are done and the third is
        // next. No step runs in between, so the name must change within the call that applies the
        // progress.
        Assert.Equal("3. 도서관 I", _hud.stagePanel.dungeonStagePanel.stageNameText.Value);
    }

    /// <summary>Where the player has never been, there is no line about his best floor.</summary>
    [Theory]
    [InlineData(1080, 1920)]
    [InlineData(1280, 720)]
    public void The_panel_of_a_new_stage_is_short_in_each_window(int width, int height)
    {
        // The window gets its size before the room is entered, so the panel is laid out for it
        // from the start.
        _driver.Game.Screens.Window = new CanvasFit(width, height).Window;
        Enter(RoomType.Lobby, GameState.Camp);
        _driver.Run(3.2f);
        DungeonStagePanelController panel = _hud.stagePanel.dungeonStagePanel;
        Assert.Equal(
            (true, false, panel.shortHeight),
            (IsStageNamed, panel.surviveFloorText.IsActive, panel.Object.Need<Box>().size.Y)
        );
    }

    [Fact]
    public void Whoever_stands_still_in_the_camp_reads_where_the_next_run_leads()
    {
        Enter(RoomType.Lobby, GameState.Camp);
        // The three seconds are those of the player, and not of a slowed game.
        _driver.Game.Clock.Slow(this, 0.5f);
        _driver.Run(2.9f);
        Assert.False(IsStageNamed);
        // Now 3.1 s have passed for the player, but only about 1.55 s in the slowed game. A wait
        // on the game's clock would not be over yet.
        _driver.Run(0.2f);
        Assert.True(IsStageNamed);
        Assert.Equal("1. 지하 감옥 I", _hud.stagePanel.dungeonStagePanel.stageNameText.Value);
        _driver.Press(Key.D);
        // Two seconds are enough for the panel to go, and too few for a new wait of three seconds
        // to bring it back.
        _driver.Run(2);
        Assert.False(IsStageNamed);
    }

    [Fact]
    public void The_stage_that_the_gate_has_named_stays_until_play_stops()
    {
        Enter(RoomType.Lobby, GameState.Camp);
        _hud.ShowDungeonStagePanel();
        // Standing still is not what holds this panel: it was asked for, and stays for the whole
        // four seconds until the game stops.
        _driver.Run(4);
        Assert.True(IsStageNamed);
        _game.onGameStop = true;
        _driver.Run(0.5f);
        Assert.False(IsStageNamed);
    }

    [Fact]
    public void On_arrival_the_next_stage_is_named_as_soon_as_play_goes_on()
    {
        Enter(RoomType.Lobby, GameState.Camp);
        _game.onGameStop = true;
        _driver.Run(0.5f);
        // The request comes while play is stopped. It must be kept, not dropped, until play goes
        // on.
        _hud.RequestCampArrivalStagePanel();
        _driver.Run(0.1f);
        Assert.False(IsStageNamed);
        _game.onGameStop = false;
        // A single step is enough, so an arrival skips the three seconds of standing still.
        _driver.Step();
        Assert.True(IsStageNamed);
        _hud.HideDungeonStagePanelImmediate();
        _hud.RequestCampArrivalStagePanel();
        // This time the player acts right after the request, and a second later no stage may be
        // named.
        _driver.Press(Key.A);
        _driver.Run(1);
        Assert.False(IsStageNamed);
    }

    /// <summary>The place of the large goal belongs to the doors there.</summary>
    [Fact]
    public void What_a_lesson_wants_in_the_camp_stands_only_in_the_line_of_the_goal()
    {
        PopupCanvasManager popups = _driver.Find<PopupCanvasManager>();
        popups.ShowTutorialMilestone("Tutorial_Guide_GoddessStatue");
        _driver.Run(0.3f);
        // Outside the camp panel the lesson has its large place. The check makes sure that it was
        // there before the camp takes it away.
        Assert.True(popups.tutorialMilestoneUI.IsActive);
        _hud.ForceCampPanelVisible();
        _driver.Run(0.1f);
        Assert.Equal(
            (false, 0, Game.Of<Texts>().Get("Tutorial_Guide_GoddessStatue")),
            (popups.tutorialMilestoneUI.IsActive, _hud.goal.lessonDisplay.Object.Get<Group>().alpha, Goal)
        );
    }

    [Fact]
    public void A_goal_that_was_taken_away_lets_the_next_one_come_softly()
    {
        PopupCanvasManager popups = _driver.Find<PopupCanvasManager>();
        popups.ShowTutorialMilestone(TutorialMilestoneType.KillEnemy);
        // One second lets the first goal appear, so that there is some alpha that could be left
        // over.
        _driver.Run(1);
        popups.HideTutorialMilestone();
        popups.ShowTutorialMilestone(TutorialMilestoneType.FindExit);
        // Hiding and showing happen without a step between them. The new goal must still start
        // from zero instead of taking over the alpha of the old one.
        Assert.Equal(0, popups.tutorialMilestoneUI.canvasGroup.alpha);
    }

    [Theory]
    [InlineData(GameModeType.Normal, "지하 감옥을 돌파하세요", "Find the door")]
    [InlineData(GameModeType.Classic, "", "")]
    [InlineData(GameModeType.GoldenGhoul, "", "")]
    [InlineData(GameModeType.Stardust, "", "")]
    [InlineData(GameModeType.BorderBlockade, "", "")]
    [InlineData(GameModeType.StoneDaily, "", "")]
    public void The_next_goal_stands_in_the_camp_except_for_special_runs(GameModeType mode, string next, string told)
    {
        // The mode is set before the room is entered, because the goal is chosen on entering.
        _save.Progress.gameMode = mode;
        Enter(RoomType.Lobby, GameState.Camp);
        Assert.Equal(next, Goal);
        // A text given directly replaces the goal in the normal mode, while the special modes keep
        // the line empty even then.
        _hud.ShowMilestoneDescriptionRaw("Find the door");
        Assert.Equal(told, Goal);
        _save.Progress.gameMode = GameModeType.Normal;
        // The mode is normal again here, so it is the run, and not the mode, that empties the
        // line.
        Enter(RoomType.CombatNoSecret, GameState.InRun);
        Assert.Equal("", Goal);
    }

    [Fact]
    public void The_hidden_mine_shows_pickaxes_and_a_way_out_in_place_of_the_rest()
    {
        _save.Progress.gameMode = GameModeType.StoneDaily;
        Enter(RoomType.CombatNoSecret, GameState.InRun);
        Assert.Equal(
            (true, true, 0),
            (
                _hud.exits.stoneBelt.IsActive,
                _hud.exits.mineExitButton.IsActive,
                _hud.panels.battlePanelRoot.hpGroup.alpha
            )
        );
        // Leaving by the button must bring the health display back along with hiding the belt and
        // the button itself.
        _driver.Click(_hud.exits.mineExitButton);
        Assert.Equal(
            (false, false, 1),
            (
                _hud.exits.stoneBelt.IsActive,
                _hud.exits.mineExitButton.IsActive,
                _hud.panels.battlePanelRoot.hpGroup.alpha
            )
        );
        // Practice has its own way out, which must be seen in the lobby too, and without the belt.
        _hud.SetPracticeModeActive(true);
        Enter(RoomType.Lobby, GameState.Camp);
        Assert.Equal((false, true), (_hud.exits.stoneBelt.IsActive, _hud.exits.practiceExitButton.IsActive));
    }

    [Theory]
    [InlineData(12.345f, 30, 0.4115f, "0:12<size=60%>:34</size>")]
    [InlineData(75.5f, 90, 0.8389f, "0:75<size=60%>:50</size>")]
    [InlineData(5, 0, 1, "0:00<size=60%>:01</size>")]
    public void A_raid_counts_down_in_hundredths(float left, float all, float filled, string text)
    {
        _hud.ShowBorderBlockadeCorrosionGauge(left, all);
        RaidClock clock = _hud.raidClock;
        // The gauge shows left / all: 12.345 / 30 gives 0.4115. Hundredths are cut off, not
        // rounded, and 75 seconds don't turn into a minute. With a total of 0 the time left is
        // held to the smallest step, 0.01 s, which reads as a full gauge instead of a division by
        // zero.
        Assert.Equal(
            (filled, text),
            (
                MathF.Round(clock.borderBlockadeCorrosionGauge.uiColor.filled, 4),
                clock.borderBlockadeCorrosionTimeText.Value
            )
        );
        _hud.HideBorderBlockadeCorrosionGauge();
        Assert.False(clock.IsActive);
    }

    [Theory]
    [InlineData(true, "DPS: 30.0")]
    [InlineData(false, null)]
    public void Developers_read_what_their_blows_are_worth(bool isDeveloper, string? shown)
    {
        _driver.Game.Application.IsDeveloper = isDeveloper;
        _save.InitializeFromLocal();
        _game.SetState(GameState.Camp);
        _game.RequestEnterCharacterPractice(PlayerType.Warrior, CharacterPracticeReturnTarget.CharacterInfo, null, 0);
        // The foe is taken from the practice room, so the test waits until practice is active and
        // the transition has ended.
        _driver.StepUntil(() => _game.IsCharacterPracticeActive && !_game.onTransition, 5);
        Text label = _hud.Object.Get<DamageMeter>().dpsDisplayer;
        HealthSystem foe = _game.CurrentRoom.SpawnedEnemies[0].HealthSystem;
        _driver.Step();
        foreach (int amount in (int[])[120, 80, 100])
            Hit(foe, amount, _game.ActivePlayer.Object);
        // A blow without an attacker must not count. The three before it add up to 300, which over
        // ten seconds gives 30.0; with these 50 it would be 35.0.
        Hit(foe, 50, attacker: null);
        _driver.Step();
        Assert.Equal(shown, label.IsActive ? label.Value : null);
        _hud.SetCheatInvincibilityHudActive(true);
        Assert.Equal(isDeveloper, _hud.cheatInvincibilityHudRoot.IsActive);
        // After ten more seconds the blows have dropped out of the measured time.
        _driver.Run(10);
        if (isDeveloper)
            Assert.Equal("DPS: 0.0", label.Value);
    }

    [Fact]
    public void What_a_boss_lost_is_seen_for_a_moment()
    {
        Enter(RoomType.Boss, GameState.InRun);
        _hud.SetBossName(_driver.Content.Get<TextRecord>("Chapter_Gate_Name"));
        BossBar bar = _hud.GetBossHpGroup();
        bar.life.Set(0.7f);
        _driver.Run(0.2f);
        // The life is already at 0.7, but the part that shows the loss still stands at 1 after 0.2
        // s. It has caught up one second after the blow.
        Assert.Equal(("관문", 1, false), (bar.bossName.Value, bar.lost.value, bar.clock.IsActive));
        // The clock was hidden as long as it had no text. Writing the time is what brings it up.
        _hud.GetBossTimerText().Value = "1:42:07";
        _driver.Run(0.8f);
        Assert.Equal((0.7f, true), (bar.lost.value, bar.clock.IsActive));
    }

    [Fact]
    public void The_camera_makes_room_for_the_bar_of_a_boss_only_while_it_is_seen()
    {
        CameraController camera = _driver.Find<CameraController>();
        // The order matters: hiding comes second, so it has to take back the room that the camera
        // made before.
        foreach (bool isShown in (bool[])[true, false])
        {
            _hud.SetBossHpVisible(isShown);
            _driver.Run(0.1f);
            Assert.Equal(isShown, camera.Bar is not null);
        }
    }

    [Fact]
    public void Coming_back_from_an_entrance_the_HUD_stays()
    {
        _hud.FadeCanvasTo(0, 0.5f);
        _driver.Run(0.2f);
        _hud.ShowFullHud();
        // This runs past the 0.5 s of the first fade. If that fade were still going, it would end
        // at alpha 0.
        _driver.Run(0.5f);
        Assert.Equal((1, 1), (_hud.canvasGroup.alpha, _hud.panels.battlePanelRoot.hpGroup.alpha));
    }

    void Enter(RoomType type, GameState state)
    {
        // Room and state are set before the start is broadcast, so whoever listens finds both in
        // place. The step at the end lets the HUD react before the test reads it.
        Room room = new(default, type, 10, 0, 1);
        _place.roomData = room;
        _game.CurrentRoom = _place;
        _game.SetState(state);
        _game.BroadcastRoomStart(room);
        _driver.Step();
    }

    static void Hit(HealthSystem foe, int amount, SceneObject? attacker)
    {
        // Full health before each blow keeps the foe from dying of the earlier ones, so the whole
        // amount can count.
        foe.RestoreFullHealth();
        foe.TakeDamage(new() { DamageAmount = amount, Attacker = attacker });
    }
}
