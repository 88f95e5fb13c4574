/*
 * Checks what comes back when the game ends during a run and starts again: room, wounds, gold,
 * foes, karma and the question whether to go on. The server and the files outlive each driver, so
 * a new driver finds what the last one left. The constructor puts each test on floor 1 with 77
 * health, a shield of 5 and 123 gold, and later checks count on these numbers. Restart saves where
 * saving is allowed and drops the driver, Close lets the application quit first, and the power
 * cuts set CallsLeft to 0 before the driver goes. Afterwards Run and Save lead to the new game,
 * while objects taken before belong to the old one.
 */
using System.Collections;
using Engine;
using OutGame.Backend;
using OutGame.Boot;
using Xunit;

/// <summary>The game is closed in the midst of a run and started again, on the same server.</summary>
public sealed class InterruptedRunTests : IDisposable
{
    readonly OwnServer _server = new();
    readonly ForgetfulFiles _files = new();
    /// <summary>
    /// Replaced at each new start, so a manager or popup that a test has kept from the former
    /// driver must be fetched again.
    /// </summary>
    GameDriver _driver;

    public InterruptedRunTests()
    {
        _driver = Start();
        _driver.WaitForPlay();
        // Set in the camp, before BeginRun. One test below expects it to be 0 once the run is
        // over.
        Save.ActiveRun.inventory.karmaShopPermHp = 2; // Bought before the run.
        _driver.BeginRun();
        GoDown();
        Run.ActivePlayer.HealthSystem.SetCurrentHealth(77, 5);
        Save.Runtime.inventory.gold = 123;
        _driver.Run(12); // So that the run has lasted for some seconds.
    }

    static GameManager Run => GameManager.Instance;
    static SaveLoadDataManager Save => SaveLoadDataManager.Instance;
    /// <summary>
    /// Gives null for a popup that is missing as well as for one that is closed, so Assert.Null
    /// means that nobody is being asked.
    /// </summary>
    static ContinuePopup? Question => Popups.Get<ContinuePopup>() is { IsOpen: true } open ? open : null;

    /// <summary>
    /// The driver goes first, because its game still talks to the server.
    /// </summary>
    public void Dispose()
    {
        _driver.Dispose();
        _server.Dispose();
    }

    [Fact]
    public void It_goes_on_once_in_the_same_room_with_the_same_wounds()
    {
        Save.AddConsumableMaxHpBonusPercent(0.1f); // As food on the way does it.
        // The bonus is put on the hero too, so that the description taken next already has the
        // higher maximum.
        Save.ReapplyConsumableMaxHpBonus(Run.ActivePlayer);
        string before = Describe();
        int seconds = Save.Runtime.playSeconds;
        Restart();
        _driver.WaitForOldRun();
        Assert.Contains("1", Question.descriptionText?.Value);
        _driver.Click(Question.confirmButton);
        _driver.StepUntil(() => Run.CurrentState == GameManager.GameState.InRun, 5);
        // The cover is still closed.
        Assert.False(_driver.Find<HudPanels>().IsCampShown);
        WaitForHero();
        Assert.Equal(before, Describe());
        // The clock goes on from the saved seconds. It neither starts at 0 nor counts the time he
        // was being asked, with two seconds allowed for the start.
        Assert.InRange(Run.PlayClock.Seconds, seconds, seconds + 2);
        Restart();
        _driver.WaitForPlay();
        // An old run can be taken up once. After the second break he is in the camp, nobody asks
        // him, and saving is allowed.
        Assert.Equal((GameManager.GameState.Camp, null, true), (Run.CurrentState, Question, Save.CanSave));
    }

    [Theory]
    [InlineData(0, 1)]
    [InlineData(3, 0)]
    public void Who_was_hurt_before_the_break_fells_no_boss_unhurt_after_it(int damage, int felledUnhurt)
    {
        // He is hurt before the restart, so what counts afterwards must have come through the
        // save.
        if (damage > 0)
            Run.ActivePlayer.HealthSystem.TakeDamage(Fighters.Hit(damage));
        Restart();
        _driver.GoOnWithOldRun();
        // The boss's death is announced by hand, without a fight in which he could be hurt after
        // the break.
        EventManager.Instance.OnEnemyDied?.Invoke(_driver.Make(new EnemyBoss { data = Fighters.Body() }));
        Assert.Equal(
            felledUnhurt,
            AchievementManager.Instance.GetTotalProgress(AchievementTriggerType.KillBossWithoutHit)
        );
    }

    [Fact]
    public void What_a_revival_has_added_to_his_attack_stays_with_him()
    {
        // Enough for the gift that does it.
        Save.Server.astraAttackLevel = Save.Server.astraHpLevel = AstraLevels.MostOfOne;
        // Attack applies the permanent upgrades before it reads the value, so all three readings
        // are made in the same way and can be compared.
        float plain = Attack();
        EventManager.Instance.BroadcastPlayerRevived(Run.ActivePlayer);
        float raised = Attack();
        // If the revival raised nothing, the last check would pass without proving anything.
        Assert.True(raised > plain);
        Restart();
        _driver.GoOnWithOldRun();
        Assert.Equal(raised, Attack());

        static float Attack()
        {
            AstraManager.Instance.ApplyPermanentUpgradesTo(Run.ActivePlayer.AttributeSystem);
            return Run.ActivePlayer.AttributeSystem.GetCalculateStat(StatType.Attack);
        }
    }

    [Theory]
    [InlineData(PlayerType.Dudi, 1f, 1.5f)]
    [InlineData(PlayerType.Shaman, 1f, -1f)]
    [InlineData(PlayerType.Silvia, 40f)]
    [InlineData(PlayerType.E100, 10f)]
    public void What_he_has_gathered_for_his_skill_is_there_again(PlayerType type, params float[] gathered)
    {
        // The place is read before the heroes are despawned, since it comes from the one who is
        // about to go.
        CharacterSpawnData here = new((int)type, Run.ActivePlayer.ThisGrid.vector3Pos, "");
        Run.DespawnAllPlayers();
        Run.currentPlayerType = type;
        Run.SpawnPlayerAt(here, -1);
        // How many values there are depends on the hero, two for Dudi and one for Silvia, and they
        // must come back in the same order.
        Run.ActivePlayer.Gathered = gathered;
        Restart();
        _driver.GoOnWithOldRun();
        Assert.Equal(gathered, Run.ActivePlayer.Gathered);
    }

    [Fact]
    public void The_question_stays_until_it_is_answered()
    {
        Restart();
        _driver.WaitForOldRun();
        _driver.Press(Key.Escape);
        Assert.NotNull(Question);
        UIManager.Instance.ForceCloseAll();
        // A forced close goes past the popup's own answer to Escape. What counts is that the
        // question is there a second later.
        _driver.Run(1);
        Assert.NotNull(Question);
    }

    /// <summary>An update has given the stage another place, and each place rooms of its own.</summary>
    [Fact]
    public void It_goes_on_where_it_began_and_its_stage_is_won()
    {
        CampaignStageRoute stage = new() { chapterId = StageManager.FirstChapterId, stageIndex = 32 };
        Save.ActiveRun.campaignRoute = stage;
        // Collected into an array before the change, so that its length can be compared after the
        // restart.
        RoomMinimalSave[] old = [.. Save.Progress.rooms.Where(room => room.type == RoomType.CombatNoSecret)];
        // The entries are changed in the save itself. Rooms drawn anew from the stage would not
        // carry these names.
        foreach (RoomMinimalSave room in old)
            (room.prefabName, room.prefabRoomNumber, room.prefabStageCode) = ("guard-room", 1, 0);
        Save.SaveCheckpoint(SaveMode.RuntimeAlways, immediate: true);
        Restart();
        _driver.GoOnWithOldRun();
        Assert.Equal(StageType.Prison, Save.CurrentStage);
        // The restart has kept the saved rooms, as many as were renamed.
        Assert.Equal(old.Length, Save.Progress.rooms.Count(static room => room.prefabName == "guard-room"));
        while (!Run.FinalFloor.IsHere)
            GoDown();
        _driver.ClearRoom();
        _driver.StepUntil(TransitionCanvasManager.Instance.IsResultPanelVisible, 20);
        // The win is booked on the route with which the run began.
        Assert.True(CampaignProgressService.IsStageCleared(stage));
    }

    /// <summary>While a slow server is asked about his run, the buttons of the camp can be pressed.</summary>
    [Fact]
    public void Nobody_loses_it_to_another_mode_before_he_was_asked()
    {
        Restart();
        // Waits for the camp alone and not for the question, so that he can act before he is
        // asked.
        _driver.StepUntil(static () => Run.CurrentState == GameManager.GameState.Camp, 10);
        PopupCanvasManager.Instance.OpenEventModePopup();
        _driver.Run(3);
        // The open list of modes holds the question back, but the old run is still waiting.
        Assert.Equal((null, true), (Question, Save.Continues.IsNormalWaiting));
        // Starting a challenge is refused here, since it would take the place of the run that
        // waits.
        Assert.False(Run.TryStartSpecialModeFromLobby(GameModeType.Classic, 1, 1, "", 0));
        _driver.Press(Key.Escape);
        _driver.GoOnWithOldRun();
        // The 77 health from the constructor shows that it is the old run and not a new one.
        Assert.Equal((GameModeType.Normal, 77), (Save.CurrentGameMode, Run.ActivePlayer.CurrentHp));
    }

    [Fact]
    public void Whoever_looks_at_the_heroes_before_he_was_asked_reads_why_he_can_try_none()
    {
        Restart();
        _driver.StepUntil(static () => Run.CurrentState == GameManager.GameState.Camp, 10);
        PopupCanvasManager.Instance.OpenCharacterSelectPopup();
        _driver.Run(3);
        _driver.Click(_driver.Find<CharacterSelectUIController>().experienceButton);
        // The try doesn't begin, and the message tells him that a run is still waiting.
        Assert.Equal((false, Game.Of<Texts>().Get("continue.title")), (Run.onTransition, _driver.Message));
    }

    [Fact]
    public void A_hero_who_was_chosen_before_the_answer_is_there_when_the_other_one_comes_home()
    {
        Restart();
        _driver.StepUntil(static () => Run.CurrentState == GameManager.GameState.Camp, 10);
        // The choice is made while the old run, which belongs to a Warrior, waits for its answer.
        Assert.True(Run.TryChangePlayer(PlayerType.Mage, -1));
        _driver.GoOnWithOldRun();
        Assert.Equal(PlayerType.Warrior, Run.ActivePlayer.playerType);
        // Going home ends the Warrior's run, and the Mage chosen in the camp must be there instead
        // of him.
        Run.ReturnToCamp(restoreHubPreparation: false, suppressDailyGiftAutoOpen: true);
        _driver.WaitForCamp();
        Assert.Equal(PlayerType.Mage, Run.ActivePlayer.playerType);
    }

    /// <summary>He has won it in an earlier run, and the server hears of that only now.</summary>
    [Fact]
    public void A_blessing_of_a_boss_that_comes_while_he_thinks_waits_for_him_at_home()
    {
        int won = DataManager.Instance.ItemDB.All.First(static item => item is Bless { IsBossBlessing: true }).itemID;
        Restart();
        _driver.WaitForOldRun();
        // Added while the question is open, so it comes after the run was saved and before it is
        // loaded.
        Save.CampPriorities.Add([won]);
        _driver.GoOnWithOldRun();
        // Both lists still hold the blessing: the run has neither used it up nor announced it.
        Assert.Equal([won], Save.CampPriorities.Waiting);
        Assert.Equal([won], Save.CampPriorities.Untold);
    }

    /// <summary>Coins of events belong to the account, though they lie among the things of a run.</summary>
    [Fact]
    public void Coins_that_come_while_he_thinks_are_still_his_in_the_run()
    {
        const ItemIDType Coins = ItemIDType.HalloweenEventCurrency;
        ItemManager.Instance.AddItem(Coins, 7);
        Restart();
        _driver.WaitForOldRun();
        // 7 coins are in the saved run and 3 come in the camp. If the run's things simply replaced
        // those of the camp, 7 would be left instead of 10.
        ItemManager.Instance.AddItem(Coins, 3);
        _driver.GoOnWithOldRun();
        Assert.Equal(10, ItemManager.Instance.GetItemCount(Coins));
    }

    /// <summary>The pad lies where he had last touched, so a tap there is a step again.</summary>
    [Fact]
    public void Who_steered_with_the_pad_finds_it_there_when_he_goes_on()
    {
        _driver.Tap(new(540, 1400));
        Restart();
        _driver.GoOnWithOldRun();
        // Taken after the restart, so the change can come from this tap alone.
        Grid before = Run.ActivePlayer.ThisGrid;
        _driver.Click(_driver.Find<VirtualController>().upButton);
        _driver.Run(0.5f);
        Assert.NotSame(before, Run.ActivePlayer.ThisGrid);
    }

    /// <summary>The player has fallen once, so a lesson waits for him in the camp.</summary>
    [Fact]
    public void No_lesson_of_the_camp_comes_before_the_answer()
    {
        ServerAuthorityData known = Save.Server;
        known.tutorialDone = true;
        known.campTutorialDone = true;
        known.deathTutorialDone = true;
        known.karmaTutorialDone = true;
        // The other lessons count as learnt, which leaves this one as the lesson that is due.
        known.campWakeUpTutorialDone = false;
        Restart(teaches: true);
        _driver.StepUntil(() => Question is not null, 10);
        _driver.Run(3);
        TutorialManager lessons = _driver.Find<TutorialManager>();
        // Three seconds with the question open bring no lesson. It starts once the run is given
        // up, so it was held back and not lost.
        Assert.Equal((true, TutorialStepType.None), (Question is not null, lessons.CurrentStep));
        _driver.GiveUpOldRun();
        _driver.StepUntil(() => lessons.CurrentStep == TutorialStepType.CampWakeUp, 15);
    }

    /// <summary>Only the server can say that he has learnt the camp, and he has no line.</summary>
    [Fact]
    public void A_newcomer_whose_way_out_nobody_has_heard_of_goes_on_without_a_question()
    {
        Save.Server.tutorialDone = true;
        Save.MarkCampBonfireInteractCompleted();
        string before = Describe();
        Restart(teaches: true);
        // The line is cut after the new game has signed in, so the start itself still reaches the
        // server.
        _driver.Server.IsCut = true;
        // The premise: for this game the lesson of the camp is still open.
        Assert.False(Save.IsCampTutorialDone);
        _driver.StepUntil(
            static () =>
            {
                // Checked at each step, so that a question which opens just for a moment is caught
                // too.
                Assert.Null(Question);
                return Run.CurrentState == GameManager.GameState.InRun;
            },
            15
        );
        WaitForHero();
        Assert.Equal(before, Describe());
    }

    [Fact]
    public void Who_gives_up_comes_home_with_the_pay_for_all_floors_that_he_has_cleared()
    {
        _driver.ClearRoom();
        // Stage and order are read before he gives up, so that they describe the run and not the
        // camp he returns to.
        StageType stage = Save.CurrentStage;
        // A negative index counts as the first stage: -1 and 0 both give 1, and 2 gives 3.
        int order = Math.Max(0, Save.ActiveRun.normalStageIndex) + 1;
        Run.GiveUpFromSettingsToKarmaShop();
        TransitionCanvasManager covers = _driver.Find<TransitionCanvasManager>();
        ResultPanel result = covers.resultPanel;
        _driver.StepUntil(covers.IsResultPanelVisible, 10);
        _driver.Run(3);
        // He stands on floor 1 with its room cleared, so floors 0 and 1 make two cleared floors,
        // both for the pay and for the record.
        Assert.Equal(
            ("모험 종료", $"x{StarSeedReward.Amount(order, 2, 1, 1)}", 2),
            (result.defeat.lossTitle.Value, result.defeatRewardSlots[0].amountText.Value, Save.BestFloors.Of(stage))
        );
    }

    /// <summary>He can spend it as if he had read the result to its end.</summary>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void Who_closes_the_game_at_his_result_comes_to_Hazel_with_his_karma(bool isWon)
    {
        Save.Runtime.karmaLevelPoints = 4;
        if (isWon)
            Run.GameClear();
        else
            Run.ActivePlayer.ForceKill();
        _driver.StepUntil(TransitionCanvasManager.Instance.IsResultPanelVisible, 10);
        // Quits while the result is still open and nobody has confirmed it.
        Close();
        _driver.WaitForPlay();
        // He wakes in the karma shop with his 4 points and with the outcome remembered. The health
        // bought before the run, 2 in the constructor, is used up.
        Assert.Equal(
            (RoomType.KarmaShop, 4, !isWon, 0),
            (
                Run.CurrentRoom?.Type,
                Save.Runtime.karmaLevelPoints,
                !Run.Waking.HasWon,
                Save.ActiveRun.inventory.karmaShopPermHp
            )
        );
    }

    /// <summary>As of the slime, whose pieces fight on.</summary>
    [Fact]
    public void A_boss_who_has_fallen_but_left_others_lets_nobody_go_on_a_second_time()
    {
        // The one continuation counts as spent, so nothing but a won run could still be taken up.
        Save.ActiveRun.continueUsed = true;
        while (!Run.FinalFloor.IsHere)
            GoDown();
        // The boss is noted as beaten, but the room isn't cleared. That note alone must not count
        // as a win.
        Save.RecordStageBossDefeated();
        Restart();
        _driver.WaitForPlay();
        Assert.Equal((GameManager.GameState.Camp, null), (Run.CurrentState, Question));
    }

    /// <summary>The game is closed between the boss's fall and the result.</summary>
    /// <param name="isNewcomer">Any other run would be given up, since he has to learn the camp first.</param>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Who_has_felled_the_last_boss_reads_his_result_though_his_run_was_continued_before(bool isNewcomer)
    {
        Save.ActiveRun.continueUsed = true;
        while (!Run.FinalFloor.IsHere)
            GoDown();
        // Clearing the room is what makes the run a won one, in contrast to the test before.
        _driver.ClearRoom();
        Save.Server.tutorialDone = true;
        Save.MarkCampBonfireInteractCompleted();
        Restart(teaches: isNewcomer);
        // Makes sure that the two cases differ: the lesson of the camp is open for the newcomer
        // and for nobody else.
        Assert.Equal(isNewcomer, !Save.IsCampTutorialDone);
        // The checks run at each step on the way to the result. No question may open, and while
        // the state is Camp the cover must hide it.
        _driver.StepUntil(
            static () =>
            {
                Assert.Null(Question);
                if (Run.CurrentState == GameManager.GameState.Camp)
                    Assert.True(TransitionCanvasManager.Instance.IsCovered);
                return TransitionCanvasManager.Instance.IsResultPanelVisible();
            },
            20
        );
        Assert.Equal(0, Save.Server.highestNormalStageCleared);
    }

    /// <summary>He has their karma already, and would get it once more.</summary>
    [Fact]
    public void Foes_that_have_fallen_in_the_midst_of_a_fight_stay_so()
    {
        Run.CurrentRoom.SpawnedEnemies[0].HealthSystem.ForceKill();
        _driver.Run(1);
        string[] left = Living();
        // With no foe left alive, two empty lists would be equal and prove nothing.
        Assert.NotEmpty(left);
        Restart();
        _driver.GoOnWithOldRun();
        Assert.Equal(left, Living());

        // Foes are told apart by their loot key, since the restart builds new objects for them.
        static string[] Living() =>
            [.. Run.CurrentRoom.SpawnedEnemies.Where(static foe => !foe.IsDie).Select(static foe => foe.LootObjectKey)];
    }

    /// <summary>Whoever has come out of a foe isn't there again, so it stands in for them.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_foe_comes_back_until_its_offspring_has_fallen_and_brings_no_second_karma(bool hasFallen)
    {
        Enemy parent = Run.CurrentRoom.SpawnedEnemies[0];
        string key = parent.LootObjectKey;
        // Gives the foe a bat that comes out when it dies, whatever kind of foe the room has.
        parent.Object.Add(new Offspring { kind = EnemyType.Bat });
        parent.HealthSystem.ForceKill();
        _driver.Run(1);
        // Single fails unless exactly one summoned foe is there, so it also checks that the bat
        // has come.
        if (hasFallen)
            Run.CurrentRoom.SpawnedEnemies.Single(static foe => foe.isSummonedEnemy).HealthSystem.ForceKill();
        Restart();
        _driver.GoOnWithOldRun();
        Enemy? again = Run.CurrentRoom.SpawnedEnemies.FirstOrDefault(foe => foe.LootObjectKey == key);
        // While the bat lives, its parent comes back. Once both have fallen, the parent stays
        // away.
        Assert.Equal(hasFallen, again is null);
        float karma = Save.Runtime.karmaGaugePoints;
        again?.HealthSystem.ForceKill();
        // Killing the parent a second time must not move the gauge, since its karma was already
        // given before the break. Where it hasn't come back, nothing happens here.
        Assert.Equal(karma, Save.Runtime.karmaGaugePoints);
    }

    /// <param name="isPowerCut">
    /// Otherwise an error ends it, and what was to be saved soon is saved when the room has gone already.
    /// </param>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void A_floor_that_was_cleared_is_found_as_it_was_whatever_ends_the_program(bool isPowerCut)
    {
        LeaveTracesInRoom();
        _driver.ClearRoom();
        // The clear must be in the file within a tenth of a second. A file that isn't there yet
        // reads as empty and counts as not saved.
        _driver.StepUntil(
            () =>
                System.Text.Encoding.UTF8.GetString(_files.Read("gameSave.json") ?? []).Contains("\"isCleared\": true"),
            0.1f
        );
        _driver.Run(3);
        _driver.FinishSaving();
        // Something must lie on the floor, or the comparison would say nothing about dropped
        // things.
        Assert.NotEmpty(Run.CurrentRoom.SpawnedTrackedItems);
        string before = DescribeThings();
        // With no file calls left, the end of the driver can't write anything more. In the other
        // case a save is still pending when the driver goes.
        if (isPowerCut)
            _files.CallsLeft = 0;
        else
            Save.SaveAccountSoon();
        _driver.Dispose();
        // The files are restarted after the old driver has gone and before the new one reads them.
        if (isPowerCut)
            _files.Restart(new(1));
        _driver = Start();
        _driver.GoOnWithOldRun();
        // The room counts as cleared and brings back no foe that would have to be beaten for it.
        Assert.Equal(
            (true, 0),
            (Run.CurrentRoom?.IsCleared, Run.CurrentRoom?.SpawnedEnemies.Count(enemy => enemy.CountTowardsClear))
        );
        Assert.Equal(before, DescribeThings());
    }

    /// <summary>Each load gives him that shield anew, so the save must not hold it.</summary>
    [Theory, InlineData(true, false), InlineData(false, false), InlineData(true, true), InlineData(false, true)]
    public void What_shields_him_by_his_equipment_or_karma_comes_back_once(bool isClosed, bool isBought)
    {
        if (isBought)
        {
            Save.ActiveRun.inventory.karmaShopPermShield = 2;
            // Puts the bought shield on the hero now, as the upgrade was written straight into the
            // save.
            KarmaManager.Instance.LoadFromRuntime(Run.ActivePlayer);
        }
        else
            EquipmentManager.Instance.ApplyServerList([
                new()
                {
                    InstanceId = "a",
                    ItemId = 13104,
                    EquippedSlot = "Necklace",
                },
            ]);
        string before = Describe();
        int worn = isBought
            ? KarmaManager.Instance.GetKarmaShieldContributionForSave()
            : EquipmentManager.Instance.GetEquipmentShieldContributionForSave();
        // The total is what he wears plus the 5 from the constructor. The check that worn is above
        // 0 keeps the test from passing without any such shield.
        Assert.Equal((true, worn + 5), (worn > 0, Run.ActivePlayer.CurrentShield));
        if (isClosed)
            Close();
        else
            Restart();
        _driver.GoOnWithOldRun();
        // If the save held the worn part too, loading would add it again and give worn + worn + 5.
        Assert.Equal(before, Describe());
    }

    [Theory]
    [InlineData(StageType.Sewer)]
    [InlineData(StageType.Camp)]
    public void A_developer_who_jumps_away_is_asked_no_more(StageType goal)
    {
        Restart();
        // Set after the restart, because the new game has an application of its own.
        _driver.Game.Application.IsDeveloper = true;
        _driver.WaitForOldRun();
        if (goal == StageType.Camp)
            Run.TransitionToKarmaShop();
        else
            Run.CheatJumpToStageFirstFloor(goal);
        _driver.Run(3);
        // The jump answers the question for him: it is gone, play isn't paused, and saving is
        // allowed again.
        Assert.Equal(
            (goal, null, false, true),
            (Save.CurrentStage, Question, Run.InGamePlayPauseCheck(), Save.CanSave)
        );
    }

    [Fact]
    public void Until_he_has_answered_the_file_keeps_the_run_and_who_gives_up_plays_in_the_camp()
    {
        Restart();
        _driver.StepUntil(() => Question is not null, 10);
        // Closed again without an answer. The run must still be in the file, though another start
        // lies between.
        Restart();
        _driver.WaitForOldRun();
        // The player is asked whether he is sure, and isn't.
        _driver.Click(Question.cancelButton);
        _driver.Run(1);
        _driver.Click(Popups.Get<GiveUpPopup>().cancelButton);
        // Saying no to giving up brings the first question back within three seconds.
        _driver.StepUntil(() => Question is not null, 3);
        _driver.Run(1);
        _driver.GiveUpOldRun();
        _driver.WaitForPlay();
        Assert.Equal(
            (GameManager.GameState.Camp, true, false),
            (Run.CurrentState, Save.CanSave, Save.ActiveRun.runInProgress)
        );
        // Having given up is saved as well, so the next start has nothing to ask.
        Restart();
        _driver.WaitForPlay();
        Assert.Null(Question);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_run_that_is_refused_while_he_thinks_takes_the_question_along(bool isAskedWhetherSure)
    {
        Restart();
        _driver.WaitForOldRun();
        // In one case the second question, whether he is sure, is what has to close.
        if (isAskedWhetherSure)
            _driver.Click(Question.cancelButton);
        _driver.Run(1);
        // Stands in for the refusal, which takes the waiting run away without any answer from him.
        Save.Continues.Forget();
        _driver.Run(2);
        Assert.Equal((null, true), (UIManager.Instance.CurrentOpenPopup, Save.CanSave));
    }

    [Theory]
    [InlineData(true, GameManager.GameState.InRun)]
    [InlineData(false, GameManager.GameState.Camp)]
    public void The_server_may_know_that_it_has_ended_but_without_a_line_it_goes_on(
        bool isCut,
        GameManager.GameState expected
    )
    {
        string run = Save.ActiveRun.runId;
        _driver.TellAll();
        // Ends the run at the server behind the game's back, so the save still takes it for one
        // under way.
        _driver.Ask(ct => BackendClients.Save.AbortRoomInstantiateFailureAsync(new() { runId = run }, ct));
        Restart();
        _driver.WaitForOldRun();
        // Cut after the question is open and before he confirms, so it is the check of his answer
        // that finds no line.
        _driver.Server.IsCut = isCut;
        _driver.Click(Question.confirmButton);
        // The question has closed and play isn't paused, so the outcome has settled in the run or
        // in the camp.
        _driver.StepUntil(() => Question is null && !Run.InGamePlayPauseCheck(), 20);
        Assert.Equal((expected, true), (Run.CurrentState, Save.CanSave));
    }

    [Fact]
    public void A_classic_run_waits_for_the_entry_of_its_mode()
    {
        BeginChallenge();
        string before = Describe();
        Restart();
        _driver.WaitForPlay();
        Assert.Null(Question);
        Assert.True(Run.TryGetChallengeContinueInfo(out GameManager.ChallengeContinueInfo? info));
        // The floor is given from 1, so floor 1 reads as 2. Three continuations are left before he
        // goes on.
        Assert.Equal((2, 3), (info.currentFloor1Based, info.remainingContinueCount));
        Assert.True(Run.ContinueChallengeFromEventModePopup());
        _driver.StepUntil(() => Run.CurrentState == GameManager.GameState.InRun && !Run.InGamePlayPauseCheck(), 15);
        // Going on has used one of the three, and a second call while he plays is refused.
        Assert.Equal(
            (before, false, 2),
            (Describe(), Run.ContinueChallengeFromEventModePopup(), Continues.Left(Save.ActiveRun))
        );
    }

    /// <summary>They wait until he has closed the list of modes, from which he goes there.</summary>
    [Fact]
    public void News_of_the_camp_open_in_no_challenge_that_goes_on()
    {
        BeginChallenge();
        Restart();
        // Waits until the camp has nothing more to show, so that the news queued below is the next
        // thing due.
        _driver.StepUntil(static () => CampArrivalFlowManager.Instance.IsIdle && !Run.InGamePlayPauseCheck(), 15);
        Popups.Open<EventModePopupUI>();
        bool isTold = false;
        // Queued while the list of modes is open, which keeps it from being shown at once.
        CampArrivalFlowManager.Instance.Enqueue(CampArrivalFlowManager.Step.Notice, () =>
            Run.Arrival.News.Co_Show(new(Co_Tell))
        );
        _driver.Run(1);
        Assert.True(Run.ContinueChallengeFromEventModePopup());
        _driver.StepUntil(static () => Whereabouts.IsInRun, 15);
        _driver.Run(1);
        Assert.False(isTold);

        // The body of an iterator runs when it is first stepped, so isTold becomes true when the
        // news is shown and not when it is queued.
        IEnumerator Co_Tell()
        {
            isTold = true;
            yield break;
        }
    }

    /// <summary>He buys it while the challenge waits, and closes the game in that once more.</summary>
    /// <param name="isBuilt">Whether he is in the challenge by then, or still on the way there.</param>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void What_lies_ready_in_the_camp_stays_though_an_old_challenge_goes_on(bool isBuilt)
    {
        BeginChallenge();
        Restart();
        _driver.WaitForPlay();
        // Both purchases are made in the camp after the restart, so the saved challenge knows
        // nothing of them.
        Save.ActiveRun.inventory.karmaShopPermAttack = 2;
        Save.Progress.paidCampPriorityBlessItemIds = [(int)ItemIDType.LongSword];
        Assert.True(Run.ContinueChallengeFromEventModePopup());
        if (isBuilt)
            _driver.StepUntil(() => Run.CurrentState == GameManager.GameState.InRun && !Run.InGamePlayPauseCheck(), 15);
        // Must hold in both cases, on the way as well as in the challenge: loading the old run may
        // not overwrite what was bought since.
        Assert.Equal(2, Save.ActiveRun.inventory.karmaShopPermAttack);
        Restart();
        _driver.WaitForPlay();
        Assert.Equal(2, Save.ActiveRun.inventory.karmaShopPermAttack);
        Assert.Equal([(int)ItemIDType.LongSword], Save.Progress.paidCampPriorityBlessItemIds);
    }

    /// <summary>
    /// A challenge can be continued until the game is closed once more. The next start says once that it is gone.
    /// </summary>
    [Fact]
    public void A_challenge_that_went_with_the_game_is_told_of()
    {
        BeginChallenge();
        // After the first restart the challenge can still be continued and nothing is said. The
        // second start tells of its loss, and the third is silent again.
        foreach (bool isLost in (bool[])[false, true, false])
        {
            Restart();
            _driver.WaitForPlay();
            _driver.Run(1);
            Assert.Equal(
                isLost ? Game.Of<Texts>().Get("continue.challenge_lost") : "",
                PopupCanvasManager.Instance.systemMessageUI.messageText.Value
            );
        }
    }

    [Fact]
    public void Who_lay_dead_is_asked_again_whether_he_rises()
    {
        Run.ActivePlayer.HealthSystem.TakeDamage(Fighters.Hit(100_000));
        // The break comes while the offer is open, so the save holds a hero with no health who
        // hasn't decided yet.
        _driver.StepUntil(() => PopupCanvasManager.Instance.IsRevivalOffered, 10);
        Restart();
        _driver.WaitForOldRun();
        _driver.Click(Question.confirmButton);
        _driver.StepUntil(
            () => Run.CurrentState == GameManager.GameState.InRun && PopupCanvasManager.Instance.IsRevivalOffered,
            15
        );
        // He is back as he lay. Going on with the run must not heal him.
        Assert.Equal(0, Run.ActivePlayer.CurrentHp);
    }

    /// <summary>The power fails as he gets up, before the run is saved.</summary>
    [Fact]
    public void Whoever_has_paid_to_rise_does_so_after_a_break_without_paying_again()
    {
        // Fetches the balance from the server first, so that the number of gems read next is a
        // true starting point.
        _driver.Ask(static _ => UserCurrencyManager.Instance.Currencies.Read());
        int gems = Save.Server.starGem;
        Run.ActivePlayer.HealthSystem.TakeDamage(Fighters.Hit(100_000));
        Rise();
        // Rise returns as soon as his health is above 0. From here nothing more is written, so the
        // file still has him dead though the gems are spent.
        _files.CallsLeft = 0;
        _driver.Dispose();
        _files.Restart(new(1));
        _driver = Start();
        _driver.WaitForOldRun();
        _driver.Click(Question.confirmButton);
        Rise();
        _driver.Run(1);
        // He has pressed the button twice, but the price is taken off once.
        Assert.Equal(gems - ResurrectPopupController.GEM_REVIVE_COST, Save.Server.starGem);

        // Saving is finished before the click, so the file holds the state just before he pays.
        void Rise()
        {
            _driver.StepUntil(static () => PopupCanvasManager.Instance.IsRevivalOffered, 15);
            _driver.Run(1.2f);
            _driver.FinishSaving();
            _driver.Click(Popups.Get<ResurrectPopupUI>().GemReviveButton);
            _driver.StepUntil(static () => Run.ActivePlayer.CurrentHp > 0, 5);
        }
    }

    [Fact]
    public void The_server_stops_it_between_two_floors_and_it_goes_on_at_the_next_one()
    {
        // Changes the gate on the server while the game is running, so that the game learns of it
        // on the way.
        _driver.Ask(_ => _server.ReplaceStartupGate("""{"forceRestartRevision":7}"""));
        StartupGateRuntimeMonitor.RecordBootResult(null, BackendEndpoints.Url("startup-gate-prod.json"));
        Run.MoveToNextFloor();
        TransitionCanvasManager covers = _driver.Find<TransitionCanvasManager>();
        _driver.StepUntil(() => covers.IsNetworkDisconnectOpen, maxSeconds: 5);
        _driver.Run(3);
        _driver.Click(covers.Prompts.networkDisconnectOverlay.confirmButton);
        // Confirming asks for a restart through the application, and Close then ends and starts
        // the game as that request would.
        _driver.StepUntil(() => _driver.Game.Application.RestartScene is not null, maxSeconds: 1);
        Close();
        _driver.GoOnWithOldRun();
        // He left floor 1 and goes on at floor 2, with the health and gold from the constructor.
        Assert.Equal(
            (2, 77, 123),
            (Run.CurrentRoom.roomData.floor, Run.ActivePlayer.CurrentHp, Save.Runtime.inventory.gold)
        );
    }

    /// <summary>Waits until the hero can walk in a room of his run.</summary>
    void WaitForHero() => _driver.StepUntil(() => Whereabouts.IsInRun && !Run.InGamePlayPauseCheck(), 15);

    /// <summary>
    /// One text to compare before and after a break: room, floor, health, shield, gold, hero, and
    /// each foe with its SpawnGrid. A value that isn't in it, such as the time played, needs a
    /// check of its own.
    /// </summary>
    static string Describe() =>
        $"{Run.CurrentRoom} {Run.CurrentRoom.roomData.floor} "
        + $"{Run.ActivePlayer.CurrentHp}/{Run.ActivePlayer.MaxHp} {Run.ActivePlayer.CurrentShield} "
        + $"{Save.Runtime.inventory.gold} {Run.currentPlayerType} "
        + string.Join(
            " ",
            Run.CurrentRoom?.SpawnedEnemies.Select(enemy => $"{enemy.enemyType}{enemy.SpawnGrid}") ?? []
        );

    /// <summary>
    /// Inactive objects are included, so that a thing which is merely switched off is still found.
    /// The list is new on each call, so callers may break things while they go through it.
    /// </summary>
    static List<T> Things<T>()
        where T : Component
    {
        var found = new List<T>();
        Run.CurrentRoom.Object.GetAllInChildren(found, alsoInactive: true);
        return found;
    }

    /// <summary>
    /// The lines are sorted, because a room that was loaded may hold its children in another order.
    /// Gold, kills and unsettled shells are added since they too must outlast the break.
    /// </summary>
    static string DescribeThings() =>
        string.Join(
            "\n",
            Things<GridFeature>()
                .Select(thing => $"{thing.Object.Name} {thing.ThisGrid}")
                .Concat(
                    Things<SecretWallSparkle>()
                        .Select(light => $"light {light.ThisGrid} {light.sparkleParticles?.Object.IsOn}")
                )
                .Concat(
                    Run.CurrentRoom.SpawnedTrackedItems.Select(item => $"{item.thisItemData?.Name} {item.ThisGrid}")
                )
                .Order()
        )
        + $"\n{Save.Runtime.inventory.gold} {Run.RunKills} {RunSessionReportBuffer.GetUnsettledEventShellDropTotal()}";

    /// <summary>
    /// Goes to a room with a secret, breaks all that can break there, and drops something that isn't picked up.
    /// </summary>
    void LeaveTracesInRoom()
    {
        // Rooms are passed until one has a sparkle, which marks a secret wall here.
        while (Things<SecretWallSparkle>().Count == 0)
            GoDown();
        // The shells are put in by hand and must all be accepted, as DescribeThings adds their
        // unsettled total.
        Assert.Equal(4, RunSessionReportBuffer.AddEventShellDrop(4, "a foe"));
        foreach (Wall wall in Things<Wall>())
            wall.BreakObstacle();
        foreach (Pot pot in Things<Pot>())
            pot.BreakObstacle();
        // Coins fly to him; the rest lies where it fell.
        Assert.NotNull(
            ItemEntity.Drop(
                _driver.Content.All<Item>().First(item => item is ConsumableItem { autoMagnetOnDrop: false }),
                Run.CurrentRoom,
                Things<GridTile>()[0].ThisGrid.vector3Pos,
                "a pot"
            )
        );
        // Gives the coins time to reach the hero, so that the gold has settled before it is
        // described.
        _driver.Run(3);
    }

    /// <summary>Begins the classic challenge, and goes to its second floor.</summary>
    void BeginChallenge()
    {
        // The run from the constructor has to end first, since a challenge is started from the
        // camp.
        Run.ReturnToCamp(restoreHubPreparation: false, suppressDailyGiftAutoOpen: true);
        _driver.WaitForCamp();
        Assert.True(Run.TryStartSpecialModeFromLobby(GameModeType.Classic, 1, 1, "", 0));
        _driver.StepUntil(() => Whereabouts.IsInRun, 15);
        GoDown();
    }

    /// <summary>
    /// The target floor is worked out before the way begins. Waiting for that floor, and not just
    /// for the end of the way, keeps a way that ends elsewhere from passing as an arrival. The room
    /// may be missing in between, hence the null check.
    /// </summary>
    void GoDown()
    {
        int next = Run.CurrentRoom.roomData.floor + 1;
        Run.MoveToNextFloor();
        _driver.StepUntil(() => !Run.onTransition && Run.CurrentRoom?.roomData.floor == next, 15);
    }

    /// <summary>The game ends in good order, by the player or by itself, and begins again.</summary>
    void Close()
    {
        Task ends = _driver.Game.Application.Quit();
        // The quit is a task that the game has to finish, so the driver keeps stepping until it is
        // done.
        _driver.StepUntil(() => ends.IsCompleted, maxSeconds: 5);
        _driver.Dispose();
        _driver = Start();
    }

    /// <summary>
    /// Saves just where the game itself may save. While he is being asked, the file must keep the
    /// old run, and a save here would go against that. The driver then goes without a quit.
    /// </summary>
    void Restart(bool teaches = false)
    {
        if (Save.CanSave)
            Save.SaveRuntimeCheckpointAtGateway(immediate: true);
        _driver.Dispose();
        _driver = Start(teaches);
    }

    /// <summary>
    /// Each start wraps the same server anew and gets the same files. It signs in but doesn't wait,
    /// so callers wait for the camp, the question or the run, whichever they expect.
    /// </summary>
    GameDriver Start(bool teaches = false)
    {
        GameDriver driver = GameDriver.Start(
            "1.Game",
            files: _files,
            server: new LastingServer(_server),
            teaches: teaches
        );
        driver.SignIn();
        return driver;
    }
}
