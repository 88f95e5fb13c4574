/*
 * Plays special modes to their various ends and checks what was paid, what was refunded and how
 * the camp looks afterwards. A test goes in through Enter, ends the run by a victory, a death,
 * giving up or a timeout, and reads the amount on the result with _game.Confirm.
 * EventAttemptPendingStore keeps the entries that are not settled yet, and what it holds outlasts
 * _game.Restart, so a reward or refund can still come at the next start. ModeGame.Camp describes
 * the camp in one value, which is taken before the entry and compared at the end.
 */
using Engine;
using OutGame.Backend;
using Xunit;

/// <summary>
/// All ways out of special modes. Whatever happens there, an entry ends in its reward or in its refund, and the camp is
/// as it was.
/// </summary>
public sealed class ModeEndTests : IDisposable
{
    /// <summary>
    /// A new game holds 3 golden keys and no star seeds. An entry costs as many keys as its
    /// multiplier, and a victory at level 1 pays 2000 seeds for each of them.
    /// </summary>
    readonly ModeGame _game = new();

    static SaveLoadDataManager Save => ModeGame.Save;

    public void Dispose() => _game.Dispose();

    /// <summary>He has read what he gets, and must not have to close the game for it.</summary>
    /// <param name="secondsAway">How long he plays something else meanwhile.</param>
    [Theory]
    [InlineData(0)]
    [InlineData(230)]
    public void A_reward_that_was_won_without_a_line_comes_once_the_line_is_back(float secondsAway)
    {
        _game.Enter(GameModeType.GoldenGhoul);
        _game.LetTimePass(60);
        int seeds = Save.Server.starSeed;
        // Cut before the victory, so the claim cannot get through. The result shows the amount
        // nevertheless.
        _game.Driver.Server.IsCut = true;
        ModeGame.Run.GameClear();
        Assert.Equal("x2,000", _game.Confirm(isVictory: true));
        if (secondsAway > 0)
        {
            // The line is still cut here, so the reward that is owed has to outlast another mode
            // that is entered and left.
            _game.Enter(GameModeType.StoneDaily);
            _game.Driver.Run(secondsAway);
            ModeGame.Run.RequestExitSpecialModeToCampImmediate();
        }
        _game.Driver.Server.IsCut = false;
        // Neither a restart nor a new entry helps: the claim has to be repeated by the running
        // game within 40 seconds.
        _game.Driver.StepUntil(() => Save.Server.starSeed == seeds + 2000, maxSeconds: 40);
    }

    [Fact]
    public void A_beaten_ghoul_pays_once_and_opens_the_next_level()
    {
        string blessing = _game.LayBlessing();
        string before = ModeGame.Camp();
        Enter(GameModeType.GoldenGhoul, multiplier: 2);
        // The blessing on the camp's board must not come along into the mode.
        Assert.DoesNotContain(blessing, ModeGame.Run.ActivePlayer.currentPlayerBlesses.MyArtifacts.Keys);
        ModeGame.Run.GameClear();
        ModeGame.Run.GameClear(); // The ghoul's room is won as well, and clears the run a second time.
        Assert.Equal("x4,000", _game.Confirm(isVictory: true));
        _game.Driver.StepUntil(() => Save.Server.starSeed == 4000, 10);
        // Level 1 is cleared, so level 2 is open; no entry is left pending, and 3 keys less the
        // multiplier of 2 leave 1.
        Assert.Equal(
            (1, 2, null, 1),
            (
                Save.Server.highestGoldenGhoulCleared,
                EventModeData.GetUnlockedModeLevel(GameModeType.GoldenGhoul),
                EventAttemptPendingStore.Current,
                _game.GoldenKeys()
            )
        );
        Assert.Equal(before, ModeGame.Camp());
    }

    /// <summary>What he has bought for his board lies there in the camp, whatever he plays meanwhile.</summary>
    /// <param name="isWon">Null when the game is closed while he is still on his way into the mode.</param>
    [Theory]
    [InlineData(null)]
    [InlineData(true)]
    [InlineData(false)]
    public void A_game_that_is_closed_at_the_result_begins_in_the_camp_as_he_left_it(bool? isWon)
    {
        _game.Driver.Lay(
            4,
            new(_game.Driver.Content.Get<Bless>("long-sword"), 1) { FromKarmaShopResonanceGrant = true }
        );
        string before = ModeGame.Camp();
        _game.BeDeveloper();
        // This returns before the run is there. So the null case can close the game on the way in,
        // while the other two have to wait for the run first.
        Assert.True(_game.Driver.Ask(static _ => ModeTrial.Enter(GameModeType.GoldenGhoul, 1, 1)));
        if (isWon is not null)
        {
            _game.WaitForRun();
            if (isWon == true)
                ModeGame.Run.GameClear();
            else
                ModeGame.Run.GiveUpFromSettingsToKarmaShop();
            // Waits for the result only and doesn't confirm it, so going home is left to the next
            // start.
            _game.Driver.StepUntil(ModeGame.Covers.IsResultPanelVisible, 10);
        }
        _game.Driver.FinishSaving();
        _game.Restart();
        Assert.Equal((GameModeType.Normal, before), (Save.CurrentGameMode, ModeGame.Camp()));
    }

    /// <summary>Coins of events lie among the things of a run, and those of the camp come back afterwards.</summary>
    [Fact]
    public void Whoever_comes_home_from_a_mode_has_the_coins_that_he_had_and_has_found_there()
    {
        const int Before = 7,
            Found = 3;
        _game.BeDeveloper();
        Give(Before);
        Enter(GameModeType.GoldenGhoul);
        Give(Found);
        ModeGame.Run.GiveUpFromSettingsToKarmaShop();
        _game.Confirm(isVictory: false);
        // 7 from the camp and 3 from the mode make 10. With 7 the find would be lost, and with 3
        // the camp's coins would not have come back.
        Assert.Equal(Before + Found, ItemManager.Instance.GetItemCount(ItemIDType.HalloweenEventCurrency));

        void Give(int coins) =>
            Assert.True(
                _game.Driver.Ask(_ =>
                    ItemManager.GrantRewardAsync(ItemIDType.HalloweenEventCurrency, coins, "tryout", null)
                )
            );
    }

    /// <summary>Each of these modes keeps its progress in fields of its own, on the server and here.</summary>
    [Fact]
    public void Whoever_has_won_a_level_for_keys_knows_it_at_once_and_after_a_restart()
    {
        // Gathered from the enum, so a new mode with keys is tested without a change here.
        GameModeType[] modes =
        [
            .. Enum.GetValues<GameModeType>().Where(static mode => SpecialMode.Of(mode) is KeyMode),
        ];
        // With an empty list the loop and Assert.All would pass without checking anything.
        Assert.NotEmpty(modes);
        _game.BeDeveloper();
        _game.Driver.Ask(static ct =>
            BackendClients.Wallet.AddKeyAsync(
                new()
                {
                    keyType = "rootKey",
                    amount = 3,
                    source = "cheat",
                    idempotencyKey = "roots",
                },
                ct
            )
        );
        // The keys were added on the server, so the game has to fetch them before it can spend
        // them.
        _game.Driver.Ask(static _ => ModeGame.Purse.RefreshKeysFromCloudAsync(showLoading: false));
        foreach (GameModeType mode in modes)
        {
            // Not open beforehand, which shows that the victory below is what opens it.
            Assert.False(ModeSweep.CanTake(mode, 1));
            Enter(mode);
            ModeGame.Run.GameClear();
            _game.Confirm(isVictory: true);
            _game.Driver.StepUntil(() => ModeSweep.CanTake(mode, 1), 10);
        }
        _game.Restart();
        // After the restart the answer can no longer come from what the last game held in memory.
        Assert.All(modes, static mode => Assert.True(ModeSweep.CanTake(mode, 1)));
    }

    [Fact]
    public void Who_falls_reads_that_his_keys_come_back() =>
        Lose("쓰러졌습니다", static () => ModeGame.Run.ActivePlayer.ForceKill());

    [Fact]
    public void Who_gives_up_reads_that_his_keys_come_back() =>
        Lose("모험 종료", static () => ModeGame.Run.GiveUpFromSettingsToKarmaShop());

    [Fact]
    public void Who_gives_up_while_his_hero_falls_is_not_asked_whether_he_rises()
    {
        Enter(GameModeType.GoldenGhoul);
        // Now and then a hero wards off a blow.
        ModeGame.Run.ActivePlayer.AttributeSystem.SetBaseStat(StatType.DefenceRate, 0);
        ModeGame.Run.ActivePlayer.HealthSystem.TakeDamage(Fighters.Hit(100_000));
        // AskToGiveUp lets two seconds pass, so the hero has already fallen when giving up is
        // confirmed. A second later he must still be at 0 health, with no offer to rise.
        _game.Driver.Click(AskToGiveUp().confirmButton);
        _game.Driver.Run(1);
        Assert.Equal((0, false), (ModeGame.Run.ActivePlayer.CurrentHp, PopupCanvasManager.Instance.IsRevivalOffered));
    }

    /// <summary>Only the campaign pays for single floors.</summary>
    [Theory]
    [InlineData(GameModeType.TrialOfBlasphemer, "정말 포기할까요?")]
    [InlineData(GameModeType.Sokoban, "정말 포기할까요?")]
    [InlineData(GameModeType.Classic, "이번 도전을 포기할까요?\n지금까지 쓰러뜨린 보스의 보상은 받습니다.")]
    [InlineData(GameModeType.GoldenGhoul, "이 전투를 포기할까요?\n입장에 쓴 열쇠는 돌려받습니다.")]
    [InlineData(GameModeType.StoneDaily, "광산을 떠날까요?\n찾은 것은 모두 가져갑니다.")]
    public void Who_wants_to_give_up_reads_what_he_would_really_keep(GameModeType mode, string question)
    {
        Enter(mode);
        // The ghoul's question promises the keys back, the mine's lets him keep his finds, and the
        // classic mode's keeps the rewards of the bosses he has beaten. The other two promise
        // nothing, so they share the bare question.
        Assert.Equal(question, AskToGiveUp().descriptionText!.Value);
    }

    [Fact]
    public void Who_is_too_slow_reads_that_his_keys_come_back() =>
        Lose("시간 초과!", static () => ModeGame.Run.HandleGoldenGhoulTimeoutFailure());

    /// <summary>
    /// The victory counts for good only once it is confirmed. Up to then a timeout turns it into a
    /// defeat, and Lose expects the keys back and no cleared level.
    /// </summary>
    [Fact]
    public void A_victory_that_isnt_confirmed_can_still_be_lost_by_time() => Lose("시간 초과!", () =>
        {
            ModeGame.Run.GameClear();
            _game.WaitForVictory();
            ModeGame.Run.HandleGoldenGhoulTimeoutFailure();
        });

    [Theory]
    [InlineData(LineState.Cut)]
    [InlineData(LineState.Unheard)]
    [InlineData(LineState.Lost)]
    public void Without_an_answer_a_winner_soon_goes_home_and_is_paid_at_the_next_start(LineState line)
    {
        Enter(GameModeType.GoldenGhoul);
        _game.Driver.Server.Behave(line, lost: 50);
        ModeGame.Run.GameClear();
        // The result may not wait for the server: it has to be there within SoonSeconds, whichever
        // way the line fails.
        Assert.Equal("x2,000", _game.Confirm(isVictory: true, ModeGame.SoonSeconds));
        // The victory is noted in the pending entry before the server has confirmed it. The next
        // start claims the reward from this note.
        Assert.True(EventAttemptPendingStore.Current.cleared);
        _game.Restart();
        // The entry is settled, level 1 is cleared, and the key stays spent: 3 less 1 is 2, as a
        // winner gets no refund.
        Assert.Equal(
            (null, 1, 2),
            (EventAttemptPendingStore.Current, Save.Server.highestGoldenGhoulCleared, _game.GoldenKeys())
        );
        _game.Driver.StepUntil(() => Save.Server.starSeed == 2000, 10);
    }

    /// <summary>Whoever enters a mode asks for all that he is owed.</summary>
    [Theory]
    [InlineData(GameModeType.GoldenGhoul)]
    [InlineData(GameModeType.Classic)]
    public void A_reward_that_comes_late_is_paid_once_though_it_was_asked_for_again(GameModeType mode)
    {
        Enter(mode);
        (int seeds, int gems) = (Save.Server.starSeed, Save.Server.starGem);
        // The classic mode has no victory here. It ends in a defeat that still pays 100 gems for
        // the boss on floor 10, while the ghoul pays 2000 seeds.
        bool isVictory = mode == GameModeType.GoldenGhoul;
        _game.Driver.Server.Troubled = ["gameRunClaimEventReward"];
        // A claim is held up for 14 seconds, so the second entry asks for the same reward while
        // the first request is still open.
        _game.Driver.Server.DelaySeconds = 14;
        if (isVictory)
            ModeGame.Run.GameClear();
        else
            ModeGame.FallBehindBossOn(10);
        _game.Confirm(isVictory);
        Enter(mode);
        _game.Driver.Run(30);
        // Makes sure that there really were several claims. With a single one the test would say
        // nothing about paying twice.
        Assert.True(_game.Driver.Server.Calls.Count(static call => call.Function == "gameRunClaimEventReward") > 1);
        (int, int) paid = isVictory ? (seeds + 2000, gems) : (seeds, gems + 100);
        Assert.Equal(paid, (Save.Server.starSeed, Save.Server.starGem));
        // The pending entry is now that of the second visit, so the paid one is no longer the
        // current one.
        Assert.Equal(Save.Progress.currentEventAttemptId, EventAttemptPendingStore.Current.attemptId);
        _game.Restart();
        // The restart reads the balances anew, and a second payment on the server would show here.
        Assert.Equal(paid, (Save.Server.starSeed, Save.Server.starGem));
    }

    [Fact]
    public void A_mode_stays_won_whatever_is_given_up_later()
    {
        Enter(GameModeType.GoldenGhoul);
        // The id is kept because Current will belong to the next mode, and the won entry can then
        // only be found by it.
        string won = Save.Progress.currentEventAttemptId;
        // Replaces the answer to the claim, so the victory stays unpaid while the next mode is
        // played.
        _game.Driver.Server.Instead = new Dictionary<string, string> { ["gameRunClaimEventReward"] = "" };
        ModeGame.Run.GameClear();
        _game.Confirm(isVictory: true);
        Enter(GameModeType.TrialOfBlasphemer);
        for (int floor = 1; floor <= 2; floor++)
        {
            ModeGame.Run.MoveToNextFloor();
            // The floor number alone is not enough: the next call may come only when the
            // transition is over too.
            _game.Driver.StepUntil(
                () => !ModeGame.Run.onTransition && ModeGame.Run.CurrentRoom.roomData.floor == floor,
                15
            );
        }
        Assert.True(EventAttemptPendingStore.Find(won)?.cleared);
        // The delay leaves time to give up between the claim of the second mode and its answer.
        _game.Driver.Server.DelaySeconds = 5;
        ModeGame.Run.GameClear();
        ModeGame.Run.GiveUpFromSettingsToKarmaShop();
        // Giving up may touch the entry of the mode that is being played, but not the older
        // victory.
        Assert.True(EventAttemptPendingStore.Find(won)?.cleared);
        _game.WaitForVictory(); // The waves have been claimed, and the server pays for them.
    }

    [Fact]
    public void A_refund_that_takes_too_long_is_not_promised_and_comes_all_the_same()
    {
        Enter(GameModeType.GoldenGhoul);
        _game.Driver.Server.Troubled = ["gameRunRefundPaidEventEntry"];
        // The answer to the refund gets lost, so the result cannot promise anything and its amount
        // stays empty.
        _game.Driver.Server.LostAnswers = 1;
        ModeGame.Run.ActivePlayer.ForceKill();
        Assert.Equal("", _game.Confirm(isVictory: false));
        // The server has given the key back all the same, 2 and 1 making 3, though the game was
        // never told.
        Assert.Equal(3, _game.GoldenKeys());
        _game.Restart();
        // Still 3 and not 4 after the restart: the refund is not given twice, and the entry is
        // settled.
        Assert.Equal((3, null), (_game.GoldenKeys(), EventAttemptPendingStore.Current));
    }

    /// <summary>It was his last one, so he can't ask for it by entering again.</summary>
    /// <param name="isCut">Else the server answers, but fails for a while.</param>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void A_key_that_can_not_go_back_yet_comes_by_itself(bool isCut)
    {
        // Spends 2 of the 3 keys, so the entry below takes the last one and leaves 0.
        _game.Driver.Ask(static _ => ModeGame.Purse.TrySpendKeyWithServerAsync("golden_key", 2, showLoading: false));
        Enter(GameModeType.GoldenGhoul);
        Assert.Equal(0, Save.Server.goldenKey);
        _game.Driver.Server.IsCut = isCut;
        // Set in both cases. It matters where the line is up and the server answers with an error.
        _game.Driver.Server.Instead = new Dictionary<string, string>
        {
            ["gameRunRefundPaidEventEntry"] = """{"ok":false,"error":{"code":"INTERNAL"}}""",
        };
        ModeGame.Run.ActivePlayer.ForceKill();
        _game.Confirm(isVictory: false);
        // Line and answers are restored before the wait, and the running game has to repeat the
        // refund by itself within 60 seconds.
        _game.Driver.Server.IsCut = false;
        _game.Driver.Server.Instead = null;
        _game.Driver.StepUntil(static () => Save.Server.goldenKey == 1, maxSeconds: 60);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Whoever_goes_down_with_the_ghoul_has_won_unless_his_time_was_over(bool isTimeOver)
    {
        MeetGhoul();
        // What happens first decides: the time runs out, or the hero falls, and only then does the
        // ghoul die.
        if (isTimeOver)
            ModeGame.Run.HandleGoldenGhoulTimeoutFailure();
        else
            ModeGame.Run.ActivePlayer.ForceKill();
        ModeGame.Run.CurrentRoom.KillAllEnemies();
        // The room counts as cleared in both cases, so its state alone cannot tell a victory from
        // a defeat.
        Assert.True(ModeGame.Run.CurrentRoom.IsCleared);
        // After a timeout the amount is the 1 key that comes back, otherwise the 2000 seeds of the
        // victory.
        Assert.Equal(isTimeOver ? "x1" : "x2,000", _game.Confirm(isVictory: !isTimeOver));
    }

    [Fact]
    public void Whoever_has_beaten_the_ghoul_comes_to_his_result_and_chooses_no_card_before()
    {
        Ways.KnowCards();
        MeetGhoul();
        KarmaGauge karma = KarmaManager.Instance.Gauge;
        // Fills the gauge to 99 percent of what the first level needs, so the karma for the ghoul
        // carries it over the edge.
        karma.Add(karma.NeededAt(0) * 0.99f, save: true, emitEvent: true);
        ModeGame.Run.CurrentRoom.KillAllEnemies();
        _game.WaitForVictory();
        // The level was reached, so a choice of cards was due, and yet the result came without
        // anybody choosing.
        Assert.Equal(1, karma.Level);
    }

    /// <summary>His result comes only some seconds later.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Whoever_closes_the_game_as_soon_as_the_ghoul_has_fallen_has_won_unless_he_gave_up(bool isGivenUp)
    {
        MeetGhoul();
        ModeGame.Run.CurrentRoom.KillAllEnemies();
        // Long enough for the victory to be noticed, but too short for the result to appear.
        _game.Driver.Run(0.1f);
        if (isGivenUp)
        {
            ModeGame.Run.GiveUpFromSettingsToKarmaShop();
            Assert.Equal("x1", _game.Confirm(isVictory: false));
        }
        _game.Restart();
        // The restarted game settles the entry on its own time, so the check waits until none is
        // pending.
        _game.Driver.StepUntil(static () => EventAttemptPendingStore.Current is null, 10);
        // Whoever gave up has his key back, 3 in all, and no cleared level. The winner has spent
        // it, keeps 2 and has cleared level 1.
        Assert.Equal(isGivenUp ? (3, 0) : (2, 1), (_game.GoldenKeys(), Save.Server.highestGoldenGhoulCleared));
    }

    /// <summary>He may play on at another device, and never come back to this one.</summary>
    [Theory]
    [InlineData(false, 3, 0)]
    [InlineData(true, 2, 2000)]
    public void Whoever_closes_the_game_has_his_keys_or_his_reward_before_it_starts_again(
        bool isWon,
        int keys,
        int seeds
    )
    {
        MeetGhoul();
        if (isWon)
            ModeGame.Run.CurrentRoom.KillAllEnemies();
        _game.Driver.Run(0.1f);
        // Quitting has to settle the entry by itself, as no restart follows that could make up for
        // it.
        _game.Driver.Ask(_ => _game.Driver.Game.Application.Quit());
        // Without a victory the key comes back, which makes 3 keys and no seeds. With one it stays
        // spent, which makes 2 keys and 2000 seeds.
        Assert.Equal((keys, seeds), (_game.GoldenKeys(), _game.Driver.Balance("StarSeed")));
    }

    [Fact]
    public void Whoever_pays_to_rise_in_the_last_moment_of_the_ghoul_can_still_strike_him()
    {
        MeetGhoul();
        // Shortens the ghoul's time just before the hero falls, so that his death and the timeout
        // come close together.
        _game.Driver.FindAll<EnemyBoss>().Single().Time.Cut(0.1f);
        ModeGame.Run.ActivePlayer.AttributeSystem.SetBaseStat(StatType.DefenceRate, 0);
        ModeGame.Run.ActivePlayer.HealthSystem.TakeDamage(Fighters.Hit(100_000));
        ResurrectPopupUI question = Popups.Get<ResurrectPopupUI>();
        _game.Driver.StepUntil(() => question.IsOpen, 10);
        _game.Driver.Run(1);
        _game.Driver.Click(question.GemReviveButton);
        _game.Driver.StepUntil(static () => ModeGame.Run.ActivePlayer.CurrentHp > 0, 5);
        _game.Driver.Run(2);
        // Two seconds after he has risen the play is still not halted, so he can go on with the
        // fight.
        Assert.False(ModeGame.Run.InGamePlayPauseCheck());
    }

    [Fact]
    public void The_mine_goes_down_until_he_leaves_it()
    {
        _game.LayBlessing();
        string before = ModeGame.Camp();
        ModeGame.Run.RequestReloadHiddenMineFloor(); // There is none in the camp.
        Enter(GameModeType.StoneDaily);
        SpecialMode? mine = ModeGame.Run.Mode;
        // Begins with the id of the first floor. Add returns false for an id that it already
        // holds, so each new floor must bring a new one.
        HashSet<string> floors = [Save.ActiveRun.runId];
        for (int floor = 0; floor < 3; floor++)
        {
            RoomController? left = ModeGame.Run.CurrentRoom;
            ModeGame.Run.RequestReloadHiddenMineFloor();
            // Asked twice in a row on purpose: the second request comes while the first is under
            // way and must not disturb it.
            ModeGame.Run.RequestReloadHiddenMineFloor();
            // The room must differ from the one he left, for right after the request the old one
            // could still meet the other conditions. The phase shows that the new room has begun.
            _game.Driver.StepUntil(
                () =>
                    ModeGame.Run is { onTransition: false, CurrentRoom.IsAlive: true }
                    && ModeGame.Run.CurrentRoom != left
                    && ModeGame.Run.CurrentRoomPhase != GameManager.RoomPhase.None,
                15
            );
            Assert.True(floors.Add(Save.ActiveRun.runId));
            Assert.StartsWith("run_special_StoneDaily_0_", Save.ActiveRun.runId);
        }
        // It may remember things from floor to floor, whoever asks for it.
        Assert.Same(mine, ModeGame.Run.Mode);
        Assert.Same(mine, SpecialMode.Of(GameModeType.StoneDaily));
        _game.Driver.Run(2);
        // Read before he leaves, to be compared with the total below.
        int played = ModeGame.Run.PlayClock.Seconds;
        Assert.InRange(played, 1, 60);
        ModeGame.Run.RequestExitSpecialModeToCampImmediate();
        _game.Driver.StepUntil(() => Whereabouts.IsHome, 20);
        // The total equals the seconds played in the mine, so they are added once, and the camp is
        // as it was.
        Assert.Equal((before, played), (ModeGame.Camp(), Save.Local.totalPlaySeconds));
        Enter(GameModeType.StoneDaily);
        // A new visit gets a mode object of its own, so nothing that the last one remembered is
        // carried into it.
        Assert.NotSame(mine, ModeGame.Run.Mode);
    }

    /// <summary>What he has found is his, so no result tells him of a defeat in which he got nothing.</summary>
    [Fact]
    public void Who_gives_up_in_the_mine_goes_home_as_by_its_exit()
    {
        Enter(GameModeType.StoneDaily);
        // Gives him something to bring home, which the popup at the end then shows.
        HiddenMineLocalState.AddFloorStoneShard(10);
        _game.Driver.Click(AskToGiveUp().confirmButton);
        _game.Driver.StepUntil(
            static () =>
            {
                // Checked at every step of the wait, as a result that appeared only for a moment
                // would be missed by a check at the end.
                Assert.False(ModeGame.Covers.IsResultPanelVisible());
                return ModeGame.Run.CurrentState == GameManager.GameState.Camp && !ModeGame.Covers.IsCovered;
            },
            20
        );
        Assert.IsType<RewardPopup>(UIManager.Instance.CurrentOpenPopup);
    }

    [Fact]
    public void A_hero_who_falls_in_the_mine_goes_home_too()
    {
        Enter(GameModeType.StoneDaily);
        ModeGame.Run.ActivePlayer.ForceKill();
        // No result is confirmed here: a fall in the mine leads home without a click.
        _game.Driver.StepUntil(() => Whereabouts.IsHome, 20);
    }

    [Fact]
    public void Nobody_stays_in_a_mine_whose_next_floor_is_missing()
    {
        Enter(GameModeType.StoneDaily);
        StageManager.Instance.specialMapRegistry = new(); // As if the mine were gone.
        ModeGame.Run.RequestReloadHiddenMineFloor();
        _game.Driver.StepUntil(() => Whereabouts.IsHome, 20);
    }

    [Fact]
    public void The_reward_is_for_the_mode_that_was_won_whatever_was_entered_last()
    {
        Enter(GameModeType.GoldenGhoul);
        // Begins another entry while the ghoul's run is still going, so the current pending entry
        // is no longer the one that gets won.
        EventAttemptPendingStore.BeginNewAttempt(nameof(GameModeType.Sokoban), 1, 1, "", 0, entryViaDailyAdSlot: false);
        // With the saved id gone too, the victory has to be matched to its entry in another way.
        Save.Progress.currentEventAttemptId = "";
        ModeGame.Run.GameClear();
        _game.Confirm(isVictory: true);
        // The ghoul's level is cleared, and the entry for Sokoban is still pending, so it was
        // neither paid nor dropped.
        Assert.Equal(
            (1, nameof(GameModeType.Sokoban)),
            (Save.Server.highestGoldenGhoulCleared, EventAttemptPendingStore.Current.mode)
        );
    }

    [Fact]
    public void Keys_that_the_game_has_spent_by_itself_come_back_too()
    {
        // The keys are spent here and not by the entry. The call below only tells the run what was
        // paid, so that it knows what to give back.
        Assert.True(
            _game.Driver.Ask(_ => ModeGame.Purse.TrySpendKeyWithServerAsync("golden_key", 3, showLoading: false))
        );
        Assert.True(ModeGame.Run.TryStartSpecialModeFromLobby(GameModeType.GoldenGhoul, 1, 1, "golden_key", 3));
        // The first start is under way, so a second one is refused.
        Assert.False(ModeGame.Run.TryStartSpecialModeFromLobby(GameModeType.GoldenGhoul, 1, 1, "golden_key", 3));
        _game.WaitForRun();
        ModeGame.Run.ActivePlayer.ForceKill();
        Assert.Equal("x3", _game.Confirm(isVictory: false));
        Assert.Equal(3, _game.GoldenKeys());
    }

    /// <summary>The hero loses against the ghoul. He reads that title, and gets back what his entry has cost.</summary>
    void Lose(string title, Action how)
    {
        _game.LayBlessing();
        string before = ModeGame.Camp();
        Enter(GameModeType.GoldenGhoul, multiplier: 2);
        // 3 keys less the multiplier of 2 leave 1, so the 3 at the end can only come from the
        // refund.
        Assert.Equal(1, _game.GoldenKeys());
        how();
        // The amount on a defeat is the number of keys that come back, here both of them.
        Assert.Equal("x2", _game.Confirm(isVictory: false));
        Assert.Equal(
            (title, "돌려받았습니다"),
            (ModeGame.Covers.resultPanel.defeat.lossTitle.Value, ModeGame.Covers.resultPanel.defeat.rewards.title.Value)
        );
        // The keys are compared in two places, as a refund that reached only one of them would
        // leave the other at 1. No cleared level and no pending entry may remain.
        Assert.Equal(
            (3, 3, 0, null),
            (
                _game.GoldenKeys(),
                Save.Server.goldenKey,
                Save.Server.highestGoldenGhoulCleared,
                EventAttemptPendingStore.Current
            )
        );
        Assert.Equal(before, ModeGame.Camp());
    }

    /// <summary>
    /// Brings the hero to the point where the ghoul can be fought or killed. Enter alone is not
    /// enough, as the room has no living enemy until he walks up.
    /// </summary>
    void MeetGhoul()
    {
        Enter(GameModeType.GoldenGhoul);
        _game.Driver.StepUntil(
            () =>
            {
                _game.Driver.Press(Key.W);
                return ModeGame.Run.CurrentRoom.HasLivingEnemies;
            },
            20
        );
        // The ghoul's scene plays first. Callers go on only when it is over, so that their blows
        // and timeouts fall into the fight itself.
        _game.Driver.StepUntil(static () => !ModeGame.Run.IsBossCinematicActive, 10);
    }

    /// <summary>
    /// Goes through the settings as a player would, with a second for each popup to open. It
    /// doesn't confirm, so the caller can read the question or click the button.
    /// </summary>
    GiveUpPopup AskToGiveUp()
    {
        SettingsPopupUI settings = Popups.Open<SettingsPopupUI>();
        _game.Driver.Run(1);
        _game.Driver.Click(settings.giveupButton);
        _game.Driver.Run(1);
        return Popups.Get<GiveUpPopup>();
    }

    /// <summary>
    /// Adds time to the bare _game.Enter, so callers do not begin at the very first moment of the
    /// run. A test that needs another span calls _game.Enter and LetTimePass itself.
    /// </summary>
    void Enter(GameModeType mode, int multiplier = 1)
    {
        _game.Enter(mode, multiplier: multiplier);
        _game.LetTimePass(300);
    }
}
