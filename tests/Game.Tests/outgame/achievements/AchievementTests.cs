/*
 * Drives the achievements of a signed-in player through the game's own manager, tab and popups,
 * with a server that answers. Tests raise a total with UpdateProgress or by playing, open the tab
 * so that the game and the server agree on the totals, and then claim and look at score, gems and
 * buttons. Some hand a made-up server answer straight to ReplaceState, to reach a state that would
 * take long to play. The constructor signs in before each test, and all helpers work on that one
 * driver.
 */
using Engine;
using Xunit;

/// <summary>What a player achieves, as the real server counts and pays it.</summary>
public sealed class AchievementTests : IDisposable
{
    readonly GameDriver _driver = GameDriver.Start(language: "en");
    readonly AchievementManager _achievements;

    public AchievementTests()
    {
        _driver.SignInWithPurse();
        _achievements = _driver.Find<AchievementManager>();
    }

    /// <summary>Two steps for the rooms, and one for each of the two heroes with whom everybody begins.</summary>
    int GemsAfter200Rooms =>
        GemsOf("clear_room", 1) + GemsOf("clear_room", 2) + GemsOf("hero_own_count", 1) + GemsOf("hero_own_count", 2);

    public void Dispose() => _driver.Dispose();

    /// <summary>
    /// Slow, doubled and lost answers must all end in the same score and the same gems as a calm
    /// line.
    /// </summary>
    [Theory]
    [InlineData(LineState.Calm)]
    [InlineData(LineState.Slow)]
    [InlineData(LineState.Twice)]
    [InlineData(LineState.Lost)]
    public void A_reward_is_paid_once_on_any_line(LineState line)
    {
        // 210 rooms reach the first two steps of clear_room, so one can be claimed alone and the
        // other is left for the button that claims all.
        _achievements.UpdateProgress(AchievementTriggerType.ClearRoom, 210);
        int gems = _driver.Find<UserCurrencyManager>().StarGem,
            reward = GemsOf("clear_room", 1);
        AchievementTab tab = Open();
        Assert.Equal("clear_room", _driver.RowOf<AchievementSlotUI>(tab.achievementList, 0).AchievementId);
        Assert.True(tab.claimAllAchievementsButton.isPressable);
        Assert.Equal("0 / 1,000", tab.scoreText.Value);
        // Set only now, so that signing in and opening the tab still run on a good line and the
        // claim is what meets the bad one.
        _driver.Server.Behave(line);
        _driver.Click(_driver.RowOf<AchievementSlotUI>(tab.achievementList, 0).claimButton);
        // He clears one more room while the answer is on its way.
        _achievements.UpdateProgress(AchievementTriggerType.ClearRoom, 1);
        // A lost answer is noticed only after a wait and then has to be asked for again, so this
        // case gets 40 seconds instead of 8.
        _driver.Run(line == LineState.Lost ? 40 : 8);
        // 210 and the one room cleared meanwhile: the answer to the claim must not put back the
        // older total.
        Assert.Equal(211, _achievements.GetTotalProgress(AchievementTriggerType.ClearRoom));
        Assert.True(_achievements.IsClaimed("CLEAR_ROOM", 1));
        Assert.Equal(reward, _achievements.Score);
        Assert.Equal(gems + reward, _driver.Find<UserCurrencyManager>().StarGem);
        Assert.True(Popups.Get<RewardPopup>().IsOpen);
        CloseGifts();
        // Pays what is left, the second room step and the two hero steps. The first step was paid
        // already, so score and gems end at the sum of all four and not above it.
        _driver.Click(tab.claimAllAchievementsButton);
        _driver.Run(8);
        Assert.Equal(GemsAfter200Rooms, _achievements.Score);
        Assert.Equal(gems + GemsAfter200Rooms, _driver.Find<UserCurrencyManager>().StarGem);
        Assert.False(tab.claimAllAchievementsButton.isPressable);
    }

    /// <summary>
    /// Fail is added before the counting listener. A plain call of the event would stop at the
    /// exception, so heard would stay 0 and the second report might never go out.
    /// </summary>
    [Fact]
    public void A_screen_that_fails_keeps_nobody_from_hearing_or_telling_more()
    {
        _achievements.OnProgressChanged += Fail;
        int heard = 0;
        _achievements.OnProgressChanged += () => heard++;
        _driver.Ask(_ => _achievements.ForceFlushProgressAsync());
        _driver.Ask(_ => _achievements.ForceFlushProgressAsync());
        Assert.Equal(2, _driver.Server.Calls.Count(static call => call.Function == "gameAchievementReportProgress"));
        Assert.True(heard > 0);
        _achievements.OnProgressChanged -= Fail;
        // Nothing but the thrown exception may be in the log; it is expected here and therefore
        // cleared.
        Assert.All(_driver.Log.Errors, static error => Assert.Contains("a broken screen", error));
        _driver.Log.Errors.Clear();

        static void Fail() => throw new InvalidOperationException("a broken screen");
    }

    /// <param name="told">In milliseconds since 1970; 0 from a server that doesn't know it.</param>
    [Theory]
    [InlineData(0)]
    [InlineData(1)]
    public void The_save_keeps_when_a_reward_was_claimed_if_the_server_tells_it(long told)
    {
        _achievements.ReplaceState(
            new()
            {
                ok = true,
                definitionEntries = [new()],
                claimStates =
                [
                    new()
                    {
                        achievementId = "clear_room",
                        tierOrder = 1,
                        claimedAtMs = told,
                    },
                ],
            }
        );
        // With 1 the save must hold the ticks of 1970 plus 10,000, as a millisecond has 10,000
        // ticks. With 0 it must hold 0 and not the ticks of 1970, which would pass for a real
        // time.
        long ticks = told == 0 ? 0 : DateTime.UnixEpoch.AddMilliseconds(told).Ticks;
        Assert.Equal(ticks, _driver.Find<SaveLoadDataManager>().Server.achievementClaimStates.Single().claimedAtTicks);
    }

    /// <summary>
    /// The score alone decides the rank. With 1,250 points the player has passed the 1,000 of the
    /// second rank and is on the way to 2,000, so the bar is filled to 1,250 / 2,000 = 0.625.
    /// </summary>
    [Fact]
    public void A_thousand_points_lift_the_banner()
    {
        AchievementTab tab = Open();
        Assert.Equal(("Greenhorns", "Lantern Bearers"), (tab.gradeNameText.Value, tab.nextNameText.Value));
        _achievements.ReplaceState(
            new()
            {
                ok = true,
                achievementScore = 1250,
                definitionEntries = [new()],
            }
        );
        _driver.Run(0.1f);
        Assert.Equal("Lantern Bearers", tab.gradeNameText.Value);
        Assert.Equal("1,250 / 2,000", tab.scoreText.Value);
        Assert.Equal(0.625f, tab.filling.filled);
        _driver.Click(tab.gradeListButton);
        _driver.Run(0.5f);
        AchievementRanksPopupUI ranks = Popups.Get<AchievementRanksPopupUI>();
        List<Image> banners = [];
        ranks.banners.Object.GetAllInChildren(banners);
        // Ten ranks are listed, and the two that 1,250 points have reached show their banner in
        // its own colours, as a white tint changes nothing.
        Assert.Equal((10, 2), (banners.Count, banners.Count(banner => banner.tint == Color.White)));
    }

    [Fact]
    public void The_profile_knows_what_was_won_on_another_device()
    {
        // Claims at the server without going through this game's manager, as another device would.
        // The score here therefore stays 0 until the profile is opened and asks for the state.
        _driver.Ask(static ct => AchievementManager.ExecuteQueuedClaimAsync("", 0, "default", "another device", ct));
        _driver.Run(2);
        Assert.Equal(0, _achievements.Score);
        Popups.Open<UserProfilePopupUI>();
        _driver.Run(2);
        Assert.True(_achievements.Score > 0);
    }

    /// <summary>
    /// First the server's lower number wins over the game's own, and rewards are paid only up to
    /// it. Once an answer confirms the higher number, the further steps can be claimed.
    /// </summary>
    [Fact]
    public void What_the_server_does_not_believe_waits_until_it_has_heard_of_all_runs()
    {
        _achievements.UpdateProgress(AchievementTriggerType.ClearRoom, 900);
        AchievementTab tab = Open();
        // Nobody clears 900 rooms in the first lessons, and the server believes 240 of them.
        Assert.Equal(240, _achievements.GetTotalProgress(AchievementTriggerType.ClearRoom));
        Assert.True(tab.claimAllAchievementsButton.isPressable);
        _driver.Click(tab.claimAllAchievementsButton);
        _driver.Run(3);
        CloseGifts();
        // 240 rooms reach the same two steps as 200 do, so the sum is the same.
        Assert.Equal(GemsAfter200Rooms, _achievements.Score);
        Assert.False(tab.claimAllAchievementsButton.isPressable);
        List<AchievementProgressEntryFb> sent =
        [
            new() { triggerType = (int)AchievementTriggerType.ClearRoom, progress = 900 },
        ];
        // The same entries are passed as the server's answer and as what the game had sent, so the
        // answer confirms all 900 rooms.
        _achievements.ReplaceState(
            new()
            {
                ok = true,
                definitionEntries = [new()],
                progressEntries = sent,
            },
            sent
        );
        _driver.Run(0.1f);
        Assert.Equal(900, _achievements.GetTotalProgress(AchievementTriggerType.ClearRoom));
        Assert.True(tab.claimAllAchievementsButton.isPressable);
    }

    /// <summary>Damage to the shield counts as well, and each run counts for one boss.</summary>
    [Fact]
    public void A_boss_counts_when_it_falls_unhurt_or_at_the_last_breath()
    {
        Player hero = _driver.Put<Player>("warrior", 0, 0);
        HealthSystem health = hero.HealthSystem;
        EventManager.Instance.OnPlayerSpawned?.Invoke(hero);
        // The first boss falls unhurt and counts. The second falls in the same run, so the total
        // stays at 1.
        Meet(damage: 0);
        Meet(damage: 0, isNewRun: false);
        Assert.Equal((1, 0), Counted());
        health.AddShield(5);
        // The shield takes all 3 points and no health is lost, yet the boss doesn't count as
        // unhurt. The hero is also far from death, so neither total moves.
        Meet(damage: 3);
        Assert.Equal((1, 0), Counted());
        // Takes everything but one point of health and shield together, which counts as the last
        // breath.
        Meet(damage: health.CurrentHp + health.CurrentShield - 1);
        Assert.Equal((1, 1), Counted());
        // Unhurt and in a new run, but bosses of the classic mode don't count.
        Meet(damage: 0, mode: GameModeType.Classic);
        Assert.Equal((1, 1), Counted());

        void Meet(int damage, bool isNewRun = true, GameModeType mode = GameModeType.Normal)
        {
            // A new run forgets the hits and the boss of the run before. Without it the earlier
            // damage would still spoil an unhurt win.
            if (isNewRun)
                _driver.Find<SaveLoadDataManager>().Live.Begin(keepsBlessings: true);
            if (damage > 0)
                health.TakeDamage(Fighters.Hit(damage));
            _driver.Find<SaveLoadDataManager>().Progress.gameMode = mode;
            _driver.Fell(_driver.PutEnemy(3, 0, enemy: new EnemyBoss { data = Fighters.Body() }));
            // A hero who was hurt can't be hurt again for a moment.
            _driver.Run(2);
        }

        (int Unhurt, int LastBreath) Counted() =>
            (
                _achievements.GetTotalProgress(AchievementTriggerType.KillBossWithoutHit),
                _achievements.GetTotalProgress(AchievementTriggerType.KillBossNearDeath)
            );
    }

    [Fact]
    public void Each_step_is_told_once_and_a_step_of_the_game_is_written_once()
    {
        SaveLoadDataManager save = _driver.Find<SaveLoadDataManager>();
        // Writes left over from signing in must be done before the counting begins, or they would
        // be counted below.
        _driver.FinishSaving();
        List<string> told = [];
        int writes = 0;
        _achievements.OnAchievementCompleted += told.Add;
        save.OnLocalSaved += _ => writes++;
        // 600 single coins make 600 changes of the total. They cross one step, which must be told
        // once, and they must be gathered into at most three writes.
        for (int coin = 0; coin < 600; coin++)
            _driver.Find<ItemManager>().AddGold(1);
        _driver.Run(1);
        _driver.FinishSaving();
        // Reading the state again with events on must not tell the step a second time.
        _achievements.RefreshFromSaveCache(emitEvents: true);
        Assert.Equal(["collect_gold_1"], told);
        Assert.InRange(writes, 1, 3);
        // Money that is spent or read from the save was not found.
        _driver.Find<ItemManager>().SpendGold(100);
        _driver.Find<ItemManager>().BootFromSave(emitEvents: true);
        // Spending leaves 500 in the purse, and reading the save sets the purse anew. Counting
        // either as found gold would move the total away from 600.
        Assert.Equal(600, _achievements.GetTotalProgress(AchievementTriggerType.CollectGold));
    }

    /// <summary>
    /// Throws if the id is missing or there twice, so a renamed achievement fails here and not with
    /// a wrong sum.
    /// </summary>
    int GemsOf(string achievement, int step) => _achievements.All.Single(one => one.id == achievement).GemsOf(step);

    /// <summary>
    /// Ends with the achievements showing and the server's answer in. The driver runs after each
    /// step, as the popup and the tab need time to fill.
    /// </summary>
    AchievementTab Open()
    {
        Popups.Open<DailyQuestPopupUI>();
        _driver.Run(1);
        AchievementTab tab = _driver.Find<AchievementTab>();
        tab.tabs.Choose(1);
        _driver.Run(1);
        return tab;
    }

    void CloseGifts()
    {
        // Several gifts may come one after the other, so the popup is looked up anew after each
        // closing, until none is open.
        while (Popups.Get<RewardPopup>() is { IsOpen: true } gifts)
        {
            gifts.Close();
            _driver.Run(0.5f);
        }
    }
}
