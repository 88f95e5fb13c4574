/*
 * Plays border fights on a game with a server: heroes are chosen at the wall, blessings are laid
 * on the board, the boss is met and the result confirmed. RaidGame does the usual steps, and they
 * build on each other, so Choose comes before Deploy, and the board has to be left before Meet.
 * Between them the tests cut the line, move the end of the season or let the player turn back.
 * They then check keys, coins, records, open popups and what is left of the pending run.
 */
using Engine;
using OutGame.Analytics;
using Xunit;

/// <summary>Fights at the border, from the wall in the camp to the result.</summary>
public sealed class RaidFightTests : IDisposable
{
    readonly RaidGame _raid = new();

    static BorderBlockadeService Raid => RaidGame.Raid;

    public void Dispose() => _raid.Dispose();

    [Fact]
    public void A_party_is_chosen_and_lays_its_blessings()
    {
        BorderBlockadePopupController wall = _raid.Open();
        Assert.Equal(
            ($"{RaidGame.FirstKeys}/{RaidGame.FirstKeys}", $"{_raid.CoinsForVictory}", true),
            (wall.keyText.Value, wall.coinText.Value, wall.enter.isPressable)
        );
        wall.enter.Press();
        // The second step is open but nobody is chosen yet, so the button is locked and says why.
        Assert.Equal(
            (false, Game.Of<Texts>().Get("raid.choose_hero")),
            (wall.loadout.deploy.isPressable, wall.loadout.deployText.Value)
        );
        // The result is true because there was a step to go back from.
        Assert.True(wall.ShowFirstStep());
        _raid.Choose(wall, 0, PlayerType.Warrior);
        // The place between the two heroes stays empty, which a party may have.
        _raid.Choose(wall, 2, PlayerType.Mage);
        BlessingRaidPopupController board = _raid.Deploy(wall);
        // The key is spent on the way to the board, not at the end of the fight. Without a single
        // blessing the board can't be confirmed.
        Assert.Equal((RaidGame.FirstKeys - 1, false), (_raid.Keys, board.confirmButton.isPressable));
        _raid.LayThree(board);
        // A blessing that is laid onto another one changes places with it.
        _raid.Driver.Drag(board.bingoBoardView_4X4.slots[3], board.bingoBoardView_3X3.slots[3]);
        _raid.Driver.Run(0.5f);
        // Still three, because an exchange adds none.
        Assert.Equal("3/9", board.countText.Value);
        _raid.GoOn(board);
        // The hero in the first place begins, and he has all three blessings.
        Assert.Equal(
            (PlayerType.Warrior, 3),
            (ModeGame.Run.currentPlayerType, ModeGame.Run.ActivePlayer.currentPlayerBlesses.MyArtifacts.Count)
        );
        Assert.Equal([BingoLine.Row1], BingoManager.Instance.CompletedLines);
    }

    /// <summary>Without a mouse, nobody can drag. The text follows what the player does.</summary>
    [Fact]
    public void A_first_press_on_a_game_pad_leads_to_the_first_blessing_and_tells_how_it_is_carried()
    {
        GameDriver driver = _raid.Driver;
        BorderBlockadePopupController wall = _raid.Open();
        _raid.Choose(wall, 0, PlayerType.Warrior);
        BlessingRaidPopupController board = _raid.Deploy(wall);
        Text help = Popups.Get<BlessingRaidPopup>().help;
        Texts texts = Game.Of<Texts>();
        driver.Run(1);
        Assert.Equal(texts.Get("raid.lay_help"), help.Value);
        driver.Press(Key.ControllerSouth);
        driver.Run(0.2f);
        // The first press only sets the cursor onto the first blessing and lifts nothing. The help
        // changes from dragging to lifting.
        Assert.Equal(
            (board.bingoBoardView_4X4.slots[0], texts.Get("board.keys.lift.pad")),
            (KeyCursor.Instance.At, help.Value)
        );
        // This press lifts the blessing and the next one carries it up to the board, so the help
        // now tells how to carry.
        driver.Press(Key.ControllerSouth);
        driver.Press(Key.ControllerUp);
        driver.Run(0.2f);
        Assert.Equal(texts.Get("board.keys.pad"), help.Value);
        driver.Press(Key.ControllerSouth);
        driver.Run(0.2f);
        // One blessing is enough to go on.
        Assert.True(board.confirmButton.isPressable);
    }

    [Fact]
    public void By_keys_one_blessing_is_laid_after_the_other()
    {
        BorderBlockadePopupController wall = _raid.Open();
        _raid.Choose(wall, 0, PlayerType.Warrior);
        BlessingRaidPopupController board = _raid.Deploy(wall);
        // Lifts the first one, lays it into the lowest row, and lifts the next one from the shelf below.
        foreach (
            Key key in (Key[])[Key.Up, Key.Enter, Key.Up, Key.Enter, Key.Down, Key.Right, Key.Enter, Key.Up, Key.Enter]
        )
        {
            _raid.Driver.Press(key);
            _raid.Driver.Run(0.4f);
        }
        // The board is still open, so none of the presses has reached its confirm button.
        Assert.Equal((true, "2/9"), (Popups.Get<BlessingRaidPopup>().IsOpen, board.countText.Value));
    }

    [Fact]
    public void The_board_waits_for_whoever_pauses_as_he_arrives()
    {
        BorderBlockadePopupController wall = _raid.Open();
        _raid.Choose(wall, 0, PlayerType.Warrior);
        _raid.Driver.Click(wall.enter);
        _raid.Driver.Run(0.4f);
        _raid.Driver.Click(wall.loadout.deploy);
        _raid.Game.WaitForRun();
        // The pause has to fall between the lifting of the covers and the opening of the board.
        _raid.Driver.StepUntil(static () => !ModeGame.Covers.IsCovered, 5);
        _raid.Driver.Press(Key.Escape);
        // Eight seconds are more than the board needs to come. It mustn't open above the settings,
        // and it follows once they are closed.
        _raid.Driver.Run(8);
        Assert.IsType<SettingsPopupUI>(UIManager.Instance.CurrentOpenPopup);
        _raid.Driver.Press(Key.Escape);
        _raid.Driver.StepUntil(static () => Popups.Get<BlessingRaidPopup>().IsOpen, 2);
    }

    /// <summary>After a restart, nobody would know that the fight was paid.</summary>
    [Fact]
    public void A_fight_that_the_disk_cannot_note_is_not_paid()
    {
        string season = RaidGame.Season.eventId;
        ForgetfulFiles disk = _raid.Game.Files;
        // Writes that are still under way are finished first, or they would be the ones to fail.
        _raid.Driver.FinishSaving();
        disk.CallsLeft = 0;
        // The refusal comes before the server takes the key, as the count of keys below shows.
        Assert.Equal("ERR_DISK_REFUSES", Assert.Throws<OutGame.Backend.BackendApiException>(() => Begin()).Code);
        disk.CallsLeft = int.MaxValue;
        _raid.Driver.Log.Errors.Clear();
        // The values are read from left to right: the keys before, the start that now succeeds,
        // and the keys after it.
        Assert.Equal((RaidGame.FirstKeys, true, RaidGame.FirstKeys - 1), (_raid.Keys, Begin(), _raid.Keys));

        bool Begin() =>
            _raid
                .Driver.Ask(ct =>
                    Raid.PrepareRunAsync(season, BorderBlockadeDifficulty.Easy, [PlayerType.Warrior], false, ct)
                )
                .ok;
    }

    [Fact]
    public void A_victory_tells_the_health_of_the_boss_the_time_left_and_how_it_was_fought()
    {
        // Two heroes bring 60 seconds, which is the limit expected below.
        EnemyBoss boss = _raid.MeetWithTwoHeroes();
        long health = boss.HealthSystem.MaxHp64;
        BorderBlockadeSeasonConfig season = _raid.Driver.Content.All<BorderBlockadeSeasonConfig>().First();
        Assert.Equal((long)(season.bossHealth * season.difficulties[0].bossHpMultiplier), health);
        // Otherwise the boss could beat the hero during the next six seconds, and the fight would
        // change or end.
        ModeGame.Run.ActivePlayer.HealthSystem.SetCheatImmortal(true);
        _raid.Driver.Run(6);
        float left = boss.Time.Remaining;
        // About 54 of the 60 seconds are left, with some room for the way into the fight.
        Assert.InRange(left, 50, 55);
        RaidGame.Kill(boss);
        _raid.Driver.Run(0.1f);
        BorderBlockadeService.ScoreResult score = Raid.PendingRun.scoreResult;
        // The damage is the whole health of the boss. The time is compared in whole seconds, since
        // the clock runs on between the look at it and the blow.
        Assert.Equal(
            (health, 60_000, MathF.Round(left)),
            (
                score.damage,
                score.timeLimitMilliseconds,
                MathF.Round((score.timeLimitMilliseconds - score.clearTimeMilliseconds) / 1000f)
            )
        );
        BorderBlockadeCombatLog log = Raid.PendingRun.combatLog;
        Assert.Equal((3, 2, true), (log.blessings.Count, log.party.Count, log.battleStarted));
        Assert.InRange(log.battleElapsedMilliseconds, 5000, 9000);
    }

    [Fact]
    public void Whoever_beats_the_boss_is_paid_and_finds_his_record()
    {
        EnemyBoss boss = _raid.MeetWithTwoHeroes();
        _raid.Game.LetTimePass(60);
        RaidGame.Kill(boss);
        _raid.Driver.Run(0.1f);
        // Read before the result is confirmed, because that clears the pending run.
        long score = Raid.PendingRun.scoreResult.finalScore;
        int coins = _raid.CoinsForVictory;
        // The first victory is a record, so the result shows the score, the word for a new one and
        // the coins.
        Assert.Equal($"{ResultNumbers.Grouped(score)} new +{coins}", _raid.Confirm());
        Assert.Equal((coins, RaidGame.FirstKeys - 1, null), (RaidGame.Coins, _raid.Keys, Raid.PendingRun));
        BorderBlockadeSeasonStatus season = RaidGame.Season;
        // The coins count both for the balance and for what the player has got on this day.
        Assert.Equal((coins, coins), (season.rewardBalance, season.dailyDropCount));
        Assert.Equal((true, 1), (season.participationBonusClaimable, season.highestDifficultyCleared));
    }

    /// <summary>Nobody steers him any more, and some blows of the boss land up to two seconds after his end.</summary>
    [Fact]
    public void What_a_beaten_boss_has_left_behind_hurts_nobody()
    {
        EnemyBoss boss = _raid.MeetWithTwoHeroes();
        Player winner = ModeGame.Run.ActivePlayer;
        RaidGame.Kill(boss);
        int health = winner.CurrentHp;
        // Each step deals a blow as large as all his health until the result is shown. One that
        // counted would beat him and bring in the second hero, so both are checked afterwards.
        _raid.Driver.StepUntil(
            () =>
            {
                winner.HealthSystem.TakeDamage(Fighters.Hit(health));
                return ModeGame.Covers.IsResultPanelVisible();
            },
            10
        );
        Assert.Equal((health, winner), (winner.CurrentHp, ModeGame.Run.ActivePlayer));
    }

    /// <summary>Bosses of a nightmare have more health than an <see cref="int"/> can hold.</summary>
    [Fact]
    public void The_nightmare_of_a_later_season_can_be_beaten()
    {
        BorderBlockadeSeasonConfig season = _raid.Driver.Content.All<BorderBlockadeSeasonConfig>().Last();
        // The run is set up by hand, since the way over the wall leads only into the season that
        // the server names. Practice needs no key.
        BorderBlockadeService.PendingRunContext run = Raid.PendingRun = new()
        {
            config = season,
            difficulty = BorderBlockadeDifficulty.Nightmare,
            party = [PlayerType.Warrior],
            practice = true,
        };
        ModeGame.Run.TryStartSpecialModeFromLobby(GameModeType.BorderBlockade, 1, (int)run.difficulty, "", 0);
        _raid.Game.WaitForRun();
        EnemyBoss boss = _raid.Meet();
        long health = boss.HealthSystem.MaxHp64;
        // The product is taken as a double, since a float keeps only about seven digits and would
        // miss the exact health.
        Assert.Equal((long)(season.bossHealth * (double)season.difficulties[^1].bossHpMultiplier), health);
        // A blow is an int, and the whole health wouldn't fit into it, so a quarter is taken.
        RaidGame.Hurt(boss, (int)(health / 4));
        Assert.Equal(health - health / 4, boss.HealthSystem.CurrentHp64);
        RaidGame.Kill(boss);
        _raid.Driver.Run(0.1f);
        Assert.Equal(health, run.scoreResult?.damage);
    }

    [Fact]
    public void What_a_fight_is_about_is_read_below_its_clock_and_its_damage()
    {
        BorderBlockadePopupController wall = _raid.Open();
        _raid.Choose(wall, 0, PlayerType.Warrior);
        BlessingRaidPopupController board = _raid.Deploy(wall);
        // Nobody lays nine blessings in a moment.
        _raid.Driver.Run(20);
        // Goes into the fight without blessings and without the question that a click on the
        // cancel button asks.
        board.Cancel();
        _raid.Driver.Run(2);
        PopupCanvasManager popups = PopupCanvasManager.Instance;
        Assert.Equal(
            (true, true),
            (popups.eventModeDescriptionPopup.IsActive, popups.raidRecord.raidRecordRoot.IsActive)
        );
        // Y grows upwards, so the upper edge of the description has to lie below the lower edges
        // of the record and of the clock.
        float top = popups.eventModeDescriptionPopup.Object.Get<Box>().AreaOnCanvas.Most.Y;
        Assert.InRange(top, 0, popups.raidRecord.raidRecordRoot.AreaOnCanvas.Least.Y);
        Assert.InRange(top, 0, _raid.Driver.Find<RaidClock>().Object.Get<Box>().AreaOnCanvas.Least.Y);
    }

    /// <summary>The next run would be reported as this one otherwise.</summary>
    [Fact]
    public void Whoever_is_called_back_from_the_wall_hears_of_it_and_leaves_no_report_behind()
    {
        BorderBlockadePopupController wall = _raid.Open();
        _raid.Choose(wall, 0, PlayerType.Warrior);
        wall.enter.Press();
        _raid.Driver.Run(0.5f);
        _raid.Driver.Click(wall.loadout.deploy);
        // From here on the entry is noted for the report, but the run hasn't begun. Taking the
        // pending run away at this moment calls the player back.
        _raid.Driver.StepUntil(static () => RetentionTelemetry.PeekPendingEntryOp() is not null, 10);
        Raid.ClearPendingRun();
        _raid.Driver.StepUntil(() => wall.loadout.deploy.isPressable, 5);
        // He is still in the camp, nothing waits to be reported, and a message tells him of it.
        Assert.Equal(
            (GameManager.GameState.Camp, null, true),
            (ModeGame.Run.CurrentState, RetentionTelemetry.PeekPendingEntryOp(), _raid.Driver.Message.Length > 0)
        );
    }

    [Fact]
    public void In_the_list_of_modes_the_time_of_the_season_runs()
    {
        Popups.Open<EventModePopupUI>();
        Popups.Get<EventModePopupUI>().controller.ShowChallengeTab();
        _raid.Driver.Run(3);
        // With half an hour left, the text has to change within two seconds. Refresh is called
        // only once, so the change comes from the window itself.
        RaidGame.Season.endsAtUtcMs = DailyResetPolicy.NowUtcMs + 1_800_000;
        RaidSeasonWindow border = _raid.Driver.Find<RaidSeasonWindow>();
        border.Refresh();
        Text time = border.remainTimeText;
        string before = time.Value;
        _raid.Driver.Run(2);
        Assert.NotEqual(before, time.Value);
    }

    [Fact]
    public void The_wall_closes_with_its_season()
    {
        BorderBlockadePopupController wall = _raid.Open();
        // The end is moved to three seconds from now, and the wall learns of it by the refresh. It
        // is open after 2 seconds and closed after 4.5.
        RaidGame.Season.endsAtUtcMs = DailyResetPolicy.NowUtcMs + 3000;
        wall.Refresh();
        _raid.Driver.Run(2);
        Assert.True(wall.popup.IsOpen);
        _raid.Driver.Run(2.5f);
        Assert.False(wall.popup.IsOpen);
    }

    /// <summary>Without a line, nobody has told him of the next one.</summary>
    [Fact]
    public void The_wall_closes_before_a_fight_in_a_season_that_was_over_when_it_opened()
    {
        // The line is cut before the wall opens, so the game can't learn of another season.
        _raid.Driver.Server.IsCut = true;
        RaidGame.Season.endsAtUtcMs = DailyResetPolicy.NowUtcMs - 1000;
        BorderBlockadePopupController wall = _raid.Open();
        _raid.Choose(wall, 0, PlayerType.Warrior);
        wall.enter.Press();
        _raid.Driver.Run(2);
        // The end lay in the past already when the wall opened, so no moment comes that would
        // close it. It closes at the deploy button, and no run is prepared.
        Assert.True(wall.popup.IsOpen);
        _raid.Driver.Click(wall.loadout.deploy);
        _raid.Driver.Run(1);
        Assert.Equal((false, null), (wall.popup.IsOpen, Raid.PendingRun));
    }

    /// <summary>Else he would read the old places below the name of the new season.</summary>
    [Fact]
    public void An_open_ranking_turns_to_the_next_season()
    {
        BorderBlockadePopupController wall = _raid.Open();
        _raid.Choose(wall, 0, PlayerType.Warrior);
        // Needed for a place in the ranking: only after a victory does the slot of the player
        // show.
        _raid.Deploy(wall).Cancel();
        EnemyBoss boss = _raid.Meet();
        _raid.Game.LetTimePass(60);
        RaidGame.Kill(boss);
        _raid.Confirm();
        PopupCanvasManager.Instance.OpenRankingPopup(LeaderboardService.CategoryBorderBlockade);
        _raid.Driver.Run(2);
        LeaderboardLayout ranking = Popups.Get<LeaderboardPopupUI>().layout;
        Assert.True(ranking.mySlot.IsActive);
        // After thirty days the season is another one. The ranking stays open meanwhile and has to
        // change by the new overview alone.
        _raid.Game.LetTimePass(TimeSpan.FromDays(30).TotalSeconds);
        Raid.RefreshOverviewAfterBoundary();
        _raid.Driver.Run(2);
        Assert.Equal((false, true), (ranking.mySlot.IsActive, ranking.myNotRankedRoot.Object.IsActive));
    }

    [Fact]
    public void Its_rewards_lose_their_dot_with_the_last_bonus()
    {
        BorderBlockadePopupController wall = _raid.Open();
        // The dot stands for the daily bonus here, as no fight has been won that would bring
        // another one.
        Assert.True(wall.news.Object.IsOn);
        _raid.Driver.Click(wall.rewardButton);
        _raid.Driver.Run(0.5f);
        _raid.Driver.Click(Popups.Get<BorderBlockadeRewardPopupUI>().dailyBonus.claim);
        _raid.Driver.Run(2);
        Assert.False(wall.news.Object.IsOn);
    }

    /// <summary>The season is read anew after a fight, which can take a while.</summary>
    [Fact]
    public void Nobody_is_called_back_to_the_wall_who_has_gone_into_a_run_meanwhile()
    {
        // Without an overview the wall has to ask first, and with the line cut it waits. The
        // player enters another mode during that time.
        Raid.InvalidateOverview();
        _raid.Driver.Server.IsCut = true;
        PopupCanvasManager.Instance.modes.OpenRaid();
        Assert.True(_raid.Driver.Ask(static _ => ModeTrial.Enter(GameModeType.Classic, level: 1, multiplier: 1)));
        _raid.Game.WaitForRun();
        _raid.Driver.Run(6);
        // Six seconds later the waiting has had time to end, and it may open neither the wall nor
        // the list over the run.
        Assert.Equal((false, false), (Popups.Get<EventModePopupUI>().IsOpen, Popups.Get<BorderBlockadePopup>().IsOpen));
    }

    /// <summary>Also after a fight.</summary>
    [Theory]
    [InlineData(false), InlineData(true)]
    public void The_way_back_from_the_wall_leads_where_the_player_came_from(bool isFromList)
    {
        // Each way in gives the popup that has to be on top again at the end, or null for the
        // camp.
        ModeGame.Save.Server.highestNormalStageCleared = 9;
        PopupUI? from = isFromList ? ComeFromListOfModes() : ComeFromCamp();
        BorderBlockadePopup wall = Popups.Get<BorderBlockadePopup>();
        // Goes back once without a fight, from the second step over the first one and out.
        GoBack(steps: 2);
        wall.Open();
        _raid.Driver.Run(1);
        _raid.Choose(wall.controller, 0, PlayerType.Warrior);
        _raid.Deploy(wall.controller).Cancel();
        _raid.Meet();
        // He is the only one in the party, so his end is the end of the fight.
        ModeGame.Run.ActivePlayer.ForceKill();
        _raid.Confirm();
        // The wall has opened by itself after the result, at its first step, so one step leads
        // out.
        GoBack(steps: 1);

        void GoBack(int steps)
        {
            // The wall may still be on its way in, above all after a fight, and a click during the
            // change could be lost.
            _raid.Driver.StepUntil(() => wall.IsOpen && !UIManager.Instance.IsTransitioning, 10);
            // Two steps back need the second step to be open. The same close button then leads to
            // the first step and only after that out of the wall.
            if (steps == 2)
                _raid.Driver.Click(wall.controller.enter);
            for (; steps > 0; steps--)
            {
                Assert.Equal(wall, UIManager.Instance.CurrentOpenPopup);
                _raid.Driver.Run(0.5f);
                _raid.Driver.Click(wall.closeButton);
            }
            _raid.Driver.Run(1);
            Assert.Equal(from, UIManager.Instance.CurrentOpenPopup);
        }
    }

    [Fact]
    public void Whoever_turns_back_from_the_board_is_shown_the_way_home()
    {
        BorderBlockadePopupController wall = _raid.Open();
        _raid.Choose(wall, 0, PlayerType.Mage);
        BlessingRaidPopupController board = _raid.Deploy(wall);
        RaidLeavePopup question = Popups.Get<RaidLeavePopup>();
        _raid.Driver.Click(board.cancelButton);
        _raid.Driver.Run(0.5f);
        Assert.Equal(Game.Of<Texts>().Get("raid.leave_message"), question.descriptionText.Value);
        // To decline the question leaves the board as it was.
        _raid.Driver.Click(question.cancelButton);
        _raid.Driver.Run(0.5f);
        Assert.True(Popups.Get<BlessingRaidPopup>().IsOpen);
        _raid.Driver.Click(board.cancelButton);
        // The second click of a double click doesn't throw the key away.
        _raid.Driver.Run(0.3f);
        _raid.Driver.Click(question.giveUpButton);
        // The click came 0.3 seconds after the question and is ignored. At half a second the same
        // button works.
        Assert.True(question.IsOpen);
        _raid.Driver.Run(0.2f);
        _raid.Driver.Click(question.giveUpButton);
        Assert.Equal("0", _raid.Confirm());
        // Giving up brings no coins and doesn't return the key, but the run is cleared.
        Assert.Equal((RaidGame.FirstKeys - 1, 0, null), (_raid.Keys, RaidGame.Coins, Raid.PendingRun));
    }

    [Fact]
    public void Whoever_gives_up_his_first_fight_without_a_line_sets_no_record()
    {
        BorderBlockadePopupController wall = _raid.Open();
        _raid.Choose(wall, 0, PlayerType.Mage);
        BlessingRaidPopupController board = _raid.Deploy(wall);
        _raid.Driver.Click(board.cancelButton);
        _raid.Driver.Run(1);
        // Cut only now, after the fight was paid for, so the result has to be made without the
        // server.
        _raid.Driver.Server.IsCut = true;
        _raid.Driver.Click(Popups.Get<RaidLeavePopup>().giveUpButton);
        // The text is the bare score, without the word for a record, though there is no earlier
        // one to beat.
        Assert.Equal("0", _raid.Confirm());
    }

    [Fact]
    public void Practice_costs_nothing_and_tells_nobody()
    {
        BorderBlockadePopupController wall = _raid.Open();
        _raid.Choose(wall, 0, PlayerType.Mage);
        wall.enter.Press();
        _raid.Driver.Run(0.5f);
        _raid.Driver.Click(wall.loadout.practice);
        // The button shows the price, which practice sets to nothing.
        Assert.Contains("-0", wall.loadout.deployText.Value);
        BlessingRaidPopupController board = _raid.Deploy(wall);
        // One tap doesn't throw the blessings away.
        _raid.Driver.Click(board.cancelButton);
        _raid.Driver.Run(0.5f);
        Assert.True(Popups.Get<BlessingRaidPopup>().IsOpen);
        // This button of the question goes into the fight without blessings, while the other one
        // gives it up.
        _raid.Driver.Click(Popups.Get<RaidLeavePopup>().confirmButton);
        _raid.Driver.WaitForPlay();
        RaidGame.Kill(_raid.Meet());
        Assert.DoesNotContain("new", _raid.Confirm());
        // Even a victory leaves the keys, the coins and the saved best of the season as they were.
        Assert.Equal(
            (RaidGame.FirstKeys, 0, null),
            (_raid.Keys, RaidGame.Coins, ModeGame.Save.Raids.BestOf(RaidGame.Season.eventId))
        );
    }

    /// <summary>
    /// Opens the wall from its entry in the list of modes and returns the list, which has to show
    /// again when the wall closes.
    /// </summary>
    PopupUI ComeFromListOfModes()
    {
        EventModePopupUI list = Popups.Open<EventModePopupUI>();
        list.controller.ShowChallengeTab();
        _raid.Driver.Run(1);
        _raid.Driver.Click(_raid.Driver.Find<RaidSeasonWindow>().slotButton);
        return list;
    }

    /// <returns>Null, since no popup lies between the camp and the wall.</returns>
    PopupUI? ComeFromCamp()
    {
        // The popup of the rewards is only a way to the wall, and the way back mustn't stop at it.
        BorderBlockadePopupController.OpenCalamityRewardPopup();
        _raid.Driver.Run(1);
        _raid.Driver.Click(Popups.Get<BorderBlockadeRewardPopupUI>().borderBlockadeButton);
        return null;
    }
}
