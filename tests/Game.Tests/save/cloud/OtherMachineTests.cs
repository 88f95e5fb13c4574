using Engine;
using OutGame.Auth;
using OutGame.Backend;
using Xunit;

/// <summary>Two machines of one player, who goes from one to the other.</summary>
public sealed class OtherMachineTests : IDisposable
{
    readonly Machines _machines = new();
    readonly ForgetfulFiles _home, _laptop;
    ForgetfulFiles _disk;
    GameDriver _driver;

    public OtherMachineTests()
    {
        _disk = _home = _machines.Add();
        _driver = Start(_home);
        _laptop = _machines.Add();
    }

    static GameManager Run => GameManager.Instance!; // Part of every game.
    static SaveLoadDataManager Save => SaveLoadDataManager.Instance!; // As above.
    static string Told => PopupCanvasManager.Instance!.systemMessageUI.messageText!.Value; // As above.
    static ContinuePopup? Question => Popups.Get<ContinuePopup>() is { IsOpen: true } open ? open : null;

    public void Dispose()
    {
        _driver.Dispose();
        _machines.Dispose();
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void The_run_goes_on_where_it_was_left_and_never_a_second_time(bool hasFallen)
    {
        Enter();
        Climb(2);
        string run = Save.ActiveRun.runId;
        GoTo(_laptop);
        Assert.Equal((run, 2), Continue());
        Climb(3);
        _driver.Run(60);
        if (hasFallen)
        {
            Run.GiveUpFromSettingsToKarmaShop();
            _driver.StepUntil(() => !Save.ActiveRun.runInProgress, 30);
        }
        // The disk there still has the second floor.
        GoTo(_home);
        _driver.Run(5);
        Assert.Equal((GameManager.GameState.Camp, null, false, true), (Run.CurrentState, Question, Save.ActiveRun.runInProgress, Save.CanSave));
    }

    /// <summary>Both machines go on from the same save. Neither may take what is played on the other for its own.</summary>
    [Fact]
    public void Whoever_copies_the_folder_finds_what_he_has_played_since_then()
    {
        (Save.Local.runCount, Save.ActiveRun.inventory.karmaShopPermHp) = (5, 2);
        _machines.Close(_driver);
        ForgetfulFiles twin = _machines.Add(_home);
        GameDriver onTwin = Start(twin);
        _driver = Start(_home);
        Save.ActiveRun.inventory.karmaShopPermHp = 3;
        _machines.Close(_driver);
        // This one was on all the time.
        Play(onTwin);
        Save.Copies.Want();
        _driver.Run(31);
        foreach (ForgetfulFiles machine in (ForgetfulFiles[])[_laptop, twin])
        {
            GoTo(machine);
            Assert.Equal(3, Save.ActiveRun.inventory.karmaShopPermHp);
        }
    }

    [Fact]
    public void What_was_played_without_a_line_counts_more_than_an_older_floor()
    {
        Enter();
        Climb(1);
        _driver.Server.IsCut = true;
        Climb(3);
        GoTo(_laptop);
        int floor = Continue().Floor;
        Assert.InRange(floor, 0, 1);
        Climb(floor + 1);
        GoTo(_home);
        Assert.Equal(3, Continue().Floor);
    }

    /// <summary>He has read of his victory, and may have played on behind it.</summary>
    [Fact]
    public void A_stage_that_was_won_without_a_line_stays_open_though_he_falls_elsewhere()
    {
        Enter();
        Climb(1);
        _machines.Clock.Now += TimeSpan.FromMinutes(20);
        _driver.Server.IsCut = true;
        Save.Progress.currentFloorInStage = 9;
        Run.OnStageClear();
        _driver.StepUntil(() => !Save.ActiveRun.runInProgress, 30);
        _driver.Run(5);
        GoTo(_laptop);
        Continue();
        Run.GiveUpFromSettingsToKarmaShop();
        _driver.StepUntil(() => !Save.ActiveRun.runInProgress, 30);
        _driver.Run(5);
        foreach (ForgetfulFiles machine in (ForgetfulFiles[])[_home, _laptop])
        {
            GoTo(machine);
            Assert.Equal((0, 0), (Save.Server.highestNormalStageCleared, _driver.Ask(static ct => BackendClients.Save.GetSnapshotAsync(ct)).serverFields!.highestNormalStageCleared)); // It tells all.
        }
    }

    /// <summary>The question stands on the laptop while he plays on at home.</summary>
    [Fact]
    public void Whoever_answers_late_stands_where_he_is_by_then()
    {
        Enter();
        Climb(1);
        _driver.Run(31);
        (GameDriver atHome, var passage) = (_driver, new AccountPassage());
        _driver = Start(_laptop, passage);
        _driver.StepUntil(() => Question is not null || _driver.Game.Application.RestartScene is not null, 10);
        if (_driver.Game.Application.RestartScene is not null)
        {
            _machines.Close(_driver);
            _driver = Start(_laptop, passage);
            _driver.StepUntil(() => Question is not null, 10);
        }
        GameDriver onLaptop = _driver;
        Play(atHome);
        Climb(2);
        _driver.Run(31);
        Play(onLaptop);
        _driver.Run(1);
        _driver.Click(Question!.confirmButton!); // Open, and part of its template.
        _driver.StepUntil(() => _driver.Game.Application.RestartScene is not null, 20);
        _machines.Close(_driver);
        _driver = Start(_laptop, passage);
        _driver.StepUntil(static () => PopupCanvasManager.Instance!.systemMessageUI.messageText!.Value == Game.Of<Texts>().Get("save.followed"), 5); // Part of every game.
        Assert.Equal(2, Continue().Floor);
        _machines.Stop(atHome);
    }

    [Fact]
    public void Whoever_has_begun_another_run_elsewhere_hears_no_more_of_the_old_one()
    {
        Enter();
        Climb(2);
        GoTo(_laptop);
        _driver.StepUntil(() => Question is not null, 10);
        _driver.Run(1);
        _driver.GiveUpOldRun();
        _driver.Run(1);
        Enter();
        Climb(1);
        string run = Save.ActiveRun.runId;
        GoTo(_home);
        Assert.Equal((run, 1), Continue());
    }

    /// <summary>What he bought for the next run at one machine is neither lost at the other nor there a second time.</summary>
    [Fact]
    public void The_camp_is_as_he_left_it_wherever_that_was()
    {
        Prepare(2, boss: 5);
        GoTo(_laptop);
        Check(2, 5);
        Prepare(4, boss: 6);
        GoTo(_home);
        Check(4, 5, 6);
        Prepare(0, boss: 7);
        GoTo(_laptop);
        Check(0, 5, 6, 7);

        static void Prepare(int levels, int boss)
        {
            (Save.Local.runCount, Save.ActiveRun.inventory.karmaShopPermHp) = (5, levels);
            Save.Local.unlockedBossBlessingItemIds.Add(boss);
        }

        static void Check(int levels, params int[] bosses)
        {
            Assert.Equal(levels, Save.ActiveRun.inventory.karmaShopPermHp);
            Assert.Equal(bosses, Save.Local.unlockedBossBlessingItemIds);
        }
    }

    /// <summary>His save is brought along in a copied folder, for instance. Nothing of it is lost, and nothing of it gets into another account.</summary>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void A_strangers_save_is_put_aside_once_the_own_one_is_there(bool isCut)
    {
        Save.Local.runCount = 5;
        GoTo(_laptop);
        (Save.Local.lastKnownFirebaseUid, Save.Local.runCount, Save.Server.permanentLevels) = ("stranger", 77, [new()]);
        Save.SaveGame();
        _driver.FinishSaving();
        _machines.Stop(_driver);
        _driver = _machines.Start(_laptop);
        _driver.Server.IsCut = isCut;
        _driver.Run(12);
        if (!isCut)
        {
            Assert.Equal("1.Game", _driver.Game.Application.RestartScene);
            _machines.Close(_driver);
            _driver = Start(_laptop);
            _driver.Run(2);
        }
        Assert.Equal(isCut ? ("stranger", 77, 1, false) : (AuthRuntimeContext.Instance.FirebaseUid, 5, 0, true),
            (Save.LocalOwnerUid, Save.Local.runCount, Save.Server.permanentLevels.Count, _laptop.Names().Any(static name => name.StartsWith("gameSave.json.of-", StringComparison.Ordinal))));
    }

    /// <summary>From the first floor on: he would pay for a second run, and wonder which one counts.</summary>
    [Theory]
    [InlineData(0)]
    [InlineData(1)]
    public void Whoever_is_on_a_run_on_both_is_told_and_goes_on(int floor)
    {
        GameDriver atHome = _driver, onLaptop = _driver = Start(_laptop);
        Enter();
        Climb(floor);
        _driver.Run(31);
        Play(atHome);
        Enter();
        Climb(floor);
        _driver.StepUntil(static () => PopupCanvasManager.Instance!.systemMessageUI.messageText!.Value == Game.Of<Texts>().Get("run.elsewhere"), 40); // Part of every game.
        Climb(2);
        Assert.Equal(GameManager.GameState.InRun, Run.CurrentState);
        _machines.Stop(onLaptop);
    }

    /// <summary>Both stand in the camp with one gift for the next run. It counts in the first of them.</summary>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void A_run_that_has_begun_elsewhere_is_asked_about_in_an_open_camp(bool goesOn)
    {
        (Save.Local.runCount, Save.ActiveRun.inventory.karmaShopPermHp) = (5, 2);
        GoTo(_laptop);
        GameDriver onLaptop = _driver, atHome = Start(_home);
        Play(onLaptop);
        Enter();
        string run = Save.ActiveRun.runId;
        _driver.Run(31);
        Play(atHome);
        Assert.Equal(2, Save.ActiveRun.inventory.karmaShopPermHp);
        _driver.Run(25);
        _driver.Press(Key.LeftShift);
        _driver.StepUntil(() => _driver.Game.Application.RestartScene is not null, 10);
        _machines.Close(_driver);
        _driver = Start(_home);
        if (goesOn) Assert.Equal((run, 0), Continue());
        else
        {
            _driver.StepUntil(() => Question is not null, 10);
            _driver.Run(1);
            _driver.GiveUpOldRun();
            _driver.Run(1);
            Enter();
        }
        Assert.Equal(goesOn ? 2 : 0, Save.ActiveRun.inventory.karmaShopPermHp);
        _machines.Stop(onLaptop);
    }

    /// <summary>The laptop has begun with the save from before Hazel gave it to him, and has sent none of its own.</summary>
    [Fact]
    public void A_gift_that_an_open_camp_hears_of_late_counts_in_one_run()
    {
        Enter();
        Run.Waking.Come(hasFallen: false);
        _driver.StepUntil(() => !Run.InGamePlayPauseCheck(), 10);
        Save.Copies.Want();
        _driver.Run(35);
        Save.Server.deathTutorialStarted = true;
        KarmaManager.Instance!.TryBuyStatUpgradeAsync(KarmaShopStatType.Hp); // Part of every game.
        Save.Server.deathTutorialStarted = false;
        GameDriver atHome = _driver;
        Begin(_laptop);
        Assert.Equal(0, Save.ActiveRun.inventory.karmaShopPermHp);
        Follow(atHome);
        Assert.Equal(1, Save.ActiveRun.inventory.karmaShopPermHp);
        // The laptop has told of it, and its camp has changed a little since then, when he uses it up at home.
        Save.Copies.Want();
        _driver.Run(31);
        Save.MarkCampCurseRevealShown();
        GameDriver onLaptop = _driver;
        Begin(_home);
        atHome = _driver;
        Assert.Equal(1, Save.ActiveRun.inventory.karmaShopPermHp);
        KarmaManager.Instance.ClearSessionPermanents();
        Save.Local.runCount++;
        Play(onLaptop);
        Follow(atHome);
        Assert.Equal(0, Save.ActiveRun.inventory.karmaShopPermHp);

        void Begin(ForgetfulFiles disk)
        {
            _driver = Start(disk);
            _driver.Run(3);
            if (_driver.Game.Application.RestartScene is not null) GoTo(disk);
        }

        // Once the other one is closed.
        void Follow(GameDriver other)
        {
            GameDriver here = _driver;
            Play(other);
            _machines.Close(other);
            Play(here);
            _driver.Run(25);
            _driver.Press(Key.LeftShift);
            _driver.StepUntil(() => _driver.Game.Application.RestartScene is not null, 10);
            GoTo(_laptop);
        }
    }

    /// <summary>Both games are on all the time, as on a desk with two machines, and neither window goes to the background.</summary>
    [Theory]
    [InlineData("window")]
    [InlineData("key")]
    [InlineData("mouse")]
    [InlineData("click")]
    public void Whoever_comes_back_to_an_open_camp_finds_what_he_has_done_elsewhere(string with)
    {
        _driver.Ask(static _ => UserCurrencyManager.Instance!.SyncBalancesAsync(silent: true)); // Part of every game.
        (GameDriver atHome, GameDriver onLaptop) = (_driver, _driver = Start(_laptop));
        _driver.Ask(static ct => BackendClients.Wallet.MutateCurrencyAsync(new() { currency = "StarGem", delta = -7, reason = "spent", idempotencyKey = "a" }, ct));
        Assert.NotNull(_driver.Ask(static _ => GachaManager.Instance!.RequestFreeGacha())); // Part of every game.
        string ring = Save.Server.equipment.Single().instanceId!; // The first box holds one.
        Play(atHome);
        Assert.Equal((300, 0), (Save.Server.starGem, Save.Server.equipment.Count));
        if (with == "window") _driver.Game.Application.SetFocus(false);
        _driver.Run(with == "window" ? 5 : 25);
        if (with == "window") _driver.Game.Application.SetFocus(true);
        else if (with == "mouse") _driver.MoveFinger(InputEvent.Mouse, default);
        else if (with == "key") _driver.Press(Key.LeftShift);
        else _driver.Tap(_driver.Find<Camera>().ToCanvas(_driver.Find<CookPot>().Object.Position));
        _driver.StepUntil(static () => PopupCanvasManager.Instance!.systemMessageUI.messageText!.Value == Game.Of<Texts>().Get("save.followed"), 5); // Part of every game.
        Assert.Equal((293, ring, false, false), (Save.Server.starGem, Save.Server.equipment.Single().instanceId, Save.HasPendingCollectionInventoryPin(), Save.HasPendingEquipmentInventoryPin()));
        if (with == "click")
        {
            _driver.StepUntil(static () => UIManager.Instance!.CurrentOpenPopup is SatietyChargePopupUI, 6); // As above.
            UIManager.Instance!.ForceCloseAll();
        }
        // With nothing new nobody is told anything.
        _driver.Run(25);
        int told = PopupCanvasManager.Instance!.systemMessageUI.ShowGeneration; // As above.
        _driver.Press(Key.LeftShift);
        _driver.Run(5);
        Assert.Equal(told, PopupCanvasManager.Instance.systemMessageUI.ShowGeneration);
        // A run asks for nothing.
        Enter();
        _driver.Run(25);
        int calls = _driver.Server.Calls.Count(static call => call.Function == "profileGetMine");
        _driver.Press(Key.LeftShift);
        _driver.Run(3);
        Assert.Equal(calls, _driver.Server.Calls.Count(static call => call.Function == "profileGetMine"));
        _machines.Stop(onLaptop);
    }

    /// <summary>He looks in, goes, and is there again before the server may be asked once more.</summary>
    [Fact]
    public void Whoever_comes_back_too_soon_finds_it_a_little_later()
    {
        _driver.Run(3);
        int before = Asked();
        Leave();
        Leave();
        Assert.Equal(before + 1, Asked());
        for (int second = 0; second < 15; second++)
        {
            _driver.MoveFinger(InputEvent.Mouse, default);
            _driver.Run(1);
        }
        Assert.Equal(before + 2, Asked());

        void Leave()
        {
            _driver.Game.Application.SetFocus(false);
            _driver.Run(5);
            _driver.Game.Application.SetFocus(true);
            _driver.Run(2);
        }

        int Asked() => _driver.Server.Calls.Count(static call => call.Function == "saveGetSnapshot");
    }

    [Fact]
    public void What_the_camp_has_introduced_on_one_machine_is_not_new_on_another()
    {
        Assert.Equal("exchange", Arrive());
        GoTo(_laptop);
        Assert.Equal("pass", Arrive());
        GoTo(_home);
        // Two are enough for a day.
        Assert.Null(Arrive());
        _machines.Clock.Now += TimeSpan.FromDays(1);
        Assert.Equal("membership", Arrive());
        // The laptop would show the same, and hears of it only when he is in its camp already.
        _machines.Close(_driver);
        _driver = _machines.Start(_laptop);
        _driver.Server.DelaySeconds = 0.5f;
        _driver.StepUntil(() =>
        {
            Assert.False(PopupCanvasManager.Instance!.newContent.IsActive); // Part of every game.
            return _driver.Game.Application.RestartScene is not null;
        }, 10);

        string? Arrive()
        {
            (Save.Server.highestNormalStageCleared, Save.Server.deathCount) = (2, 10);
            NewContentPopup news = PopupCanvasManager.Instance!.newContent; // Part of every game.
            Run.Arrival.CampStands();
            _driver.StepUntil(() => news.IsActive || CampArrivalFlowManager.Instance!.IsIdle && !Run.InGamePlayPauseCheck(), 10); // As above.
            if (!news.IsActive) return null;
            _driver.Run(0.5f);
            var features = new List<NewFeature>();
            news.Object.GetAllInChildren(features);
            _driver.Click(news.closeButton);
            _driver.Run(1);
            return features.Single().Object.Name;
        }
    }

    /// <summary>No save has come from there yet, so only the server tells of it. What a camp shows was chosen when it was built.</summary>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void An_open_camp_is_built_anew_for_what_was_learnt_or_won_elsewhere(bool isLesson)
    {
        _driver.Run(3);
        (GameDriver atHome, GameDriver onLaptop) = (_driver, _driver = Start(_laptop));
        if (isLesson) Run.LessonRecords.FinishHeroes();
        _driver.Run(3);
        Play(atHome);
        if (!isLesson) _driver.Server.Instead = new Dictionary<string, string> { ["saveGetSnapshot"] = """{"ok":true,"data":{"ok":true,"serverFields":{"hasHighestNormalStageCleared":true,"highestNormalStageCleared":0}}}""" };
        _driver.Run(25);
        // With this click he comes back, and he reads first.
        _driver.Click(_driver.Find<UserProfileCampButtonBinder>());
        _driver.Run(5);
        Assert.Equal((null, true), (_driver.Game.Application.RestartScene, Popups.Get<UserProfilePopupUI>().IsOpen));
        UIManager.Instance!.ForceCloseAll(); // Part of every game.
        _driver.StepUntil(() => _driver.Game.Application.RestartScene is not null, 5);
        Assert.Equal((isLesson, isLesson ? -1 : 0), (Save.Server.heroPickUpTutorialDone, Save.Server.highestNormalStageCleared));
        // Once is enough.
        _machines.Close(_driver);
        _driver = Start(_home);
        _driver.Run(10);
        Assert.Null(_driver.Game.Application.RestartScene);
        _machines.Stop(onLaptop);
    }

    /// <summary>Only what he has done elsewhere is new to him.</summary>
    [Fact]
    public void An_open_camp_that_follows_keeps_its_volume_its_language_its_name_and_its_peace()
    {
        _driver.Ask(static ct => UserProfileService.Instance.UpdateDisplayNameAsync("Ida", ct));
        (GameDriver atHome, var passage) = (_driver, new AccountPassage());
        GameDriver onLaptop = _driver = Start(_laptop, passage, tellsNews: true);
        _driver.StepUntil(static () => Popups.Get<NoticePopupUI>().IsOpen, 20);
        Popups.Get<NoticePopupUI>().Close();
        (Save.Local.sfxVolume, Save.Local.isBgmOn) = (0.3f, false);
        // It came from the system, and he has never chosen one here.
        Game.Of<KeyValueStore>().Delete("pref_locale_code");
        Play(atHome);
        PreferredLanguage.Choose(LanguageType.German);
        (Save.Local.sfxVolume, Save.Local.runCount) = (0.7f, 5);
        Save.Copies.Want();
        _driver.Run(31);
        Play(onLaptop);
        _driver.Run(25);
        _driver.Press(Key.LeftShift);
        _driver.StepUntil(() => _driver.Game.Application.RestartScene is not null, 10);
        _machines.Close(_driver);
        _driver = _machines.Start(_laptop, accounts: passage, tellsNews: true);
        _driver.Server.IsCut = true;
        _driver.StepUntil(static () => Run is { CurrentState: GameManager.GameState.Camp, onTransition: false, ActivePlayer.ThisGrid: not null }, 30);
        Assert.Equal(("Ida", false), (_driver.Find<UserProfileCampButtonBinder>().summaryDisplayNameText.Value, UserProfileService.Instance.HasFetched));
        _driver.Server.IsCut = false;
        _driver.Run(20);
        Assert.Equal((5, 0.3f, false, "ko-KR", false), (Save.Local.runCount, Save.Local.sfxVolume, Save.Local.isBgmOn, Save.Local.preferredLocaleCode, Popups.Get<NoticePopupUI>().IsOpen));
        _machines.Stop(atHome);
    }

    /// <summary>He has learnt it there, in the same lesson, while this one waited for him.</summary>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void A_lessons_box_that_was_opened_elsewhere_sends_nobody_away(bool isWorn)
    {
        (GameDriver atHome, GameDriver onLaptop) = (_driver, _driver = Start(_laptop));
        EquipmentItem ring = _driver.Ask(static _ => GachaManager.Instance!.RequestFreeGacha())!.Single(); // Part of every game, and the first box holds one.
        if (isWorn)
        {
            EquipmentManager.Instance!.Equip(EquipmentManager.Instance.Inventory.Single()); // As above.
            _driver.Run(3);
        }
        Play(atHome);
        TutorialManager lessons = TutorialManager.Instance!; // As above.
        bool hasEnded = false, isTold = false;
        Assert.True(lessons.StartTutorialSequence(TutorialStepType.CampWakeUp, Run.ActivePlayer!.Object, onComplete: () => hasEnded = true, forceStart: true)); // He stands in his camp.
        new Newcomer(_driver).Until(() =>
        {
            isTold |= PopupCanvasManager.Instance!.messages.systemMessageUIType2.messageText!.Value == Game.Of<Texts>().Get("refused.ERR_FREE_GACHA_COOLDOWN"); // As above.
            return hasEnded;
        }, 60);
        Assert.Equal((true, true, ring.itemID), (isTold, Save.Server.campWakeUpTutorialDone, Save.Runtime.inventory.equipment.Single().itemId));
        Assert.Equal(ring.itemID, EquipmentManager.Instance!.EquippedItems[ring.equipmentType].Data.itemID);
        _machines.Stop(onLaptop);
    }

    [Fact]
    public void Whoever_begins_anew_gets_nothing_back_and_has_begun_anew_everywhere()
    {
        Save.Local.runCount = 5;
        GoTo(_laptop);
        Assert.Equal(5, Save.Local.runCount);
        GameCloudSaveAdapter.ForceLocalFreshStartOnNextPull();
        _machines.Close(_driver);
        _driver = _machines.Start(_laptop, "dim");
        _driver.StepUntil(static () => AuthManager.Instance!.IsServerSessionReady, 30); // Part of every game.
        Assert.Equal((0, true), (Save.Local.runCount, Save.IsLocalOwnedBy(AuthRuntimeContext.Instance.FirebaseUid)));
        GoTo(_home);
        Assert.Equal(0, Save.Local.runCount);
    }

    [Fact]
    public void Whoever_leaves_the_first_lessons_finds_his_hero_elsewhere_while_this_machine_is_on()
    {
        int before = Sent();
        Run.Run(new LessonGateway(Run).Co_TutorialDoneGatewayThenCampEnter());
        _driver.Run(35);
        Assert.InRange(Sent(), before + 1, before + 2);

        int Sent() => _driver.Server.Calls.Count(static call => call.Function == "savePutCopy");
    }

    [Fact]
    public void The_server_inside_the_game_gets_none()
    {
        BackendEndpoints.SetRuntimeOverride(BackendEndpoints.BuiltIn);
        _driver.SignIn();
        Enter();
        Climb(1);
        _machines.Close(_driver);
        Assert.DoesNotContain(_driver.Server.Calls, static call => call.Function == "savePutCopy");
        _driver = Start(_home);
    }

    [Fact]
    public void The_question_says_whether_he_has_played_elsewhere()
    {
        Enter();
        Climb(1);
        foreach (ForgetfulFiles machine in (ForgetfulFiles[])[_laptop, _home])
        {
            GoTo(machine);
            _driver.StepUntil(() => Question is not null, 10);
            Assert.Equal(machine == _laptop, Question!.descriptionText!.Value.EndsWith(Game.Of<Texts>().Get("continue.elsewhere"), StringComparison.Ordinal)); // Open, and part of its template.
        }
    }

    /// <summary>The hero whom he has left standing at home may fall meanwhile. That takes nothing from what he wins on the laptop.</summary>
    [Theory]
    [InlineData("home falls, laptop wins", "x500 x50", 500)]
    [InlineData("home falls, laptop falls", "x100", 150)]
    [InlineData("laptop falls, home falls", null, 150)]
    [InlineData("laptop wins, home falls", null, 500)]
    [InlineData("laptop wins, home wins", null, 500)]
    public void A_run_that_ends_on_two_machines_pays_its_better_end_once(string ends, string? shown, int seeds)
    {
        GameDriver atHome = LeaveOn(), onLaptop = _driver;
        Climb(3);
        _machines.Clock.Now += TimeSpan.FromMinutes(20);
        foreach (string end in ends.Split(", "))
        {
            Play(end.StartsWith("home", StringComparison.Ordinal) ? atHome : onLaptop);
            if (end.EndsWith("falls", StringComparison.Ordinal)) Run.GiveUpFromSettingsToKarmaShop();
            else
            {
                Save.Progress.currentFloorInStage = 9;
                Run.OnStageClear();
            }
            _driver.Run(8);
        }
        TransitionCanvasManager covers = TransitionCanvasManager.Instance!; // Part of every game.
        if (shown is null) Assert.Equal((false, Game.Of<Texts>().Get("gm_continue_authority_mismatch")), (covers.IsResultPanelVisible(), Told));
        else Assert.Equal(shown, string.Join(' ', covers.resultPanel!.victoryRewardSlots.Concat(covers.resultPanel.defeatRewardSlots).Where(static slot => slot.Object.IsOn).Select(static slot => slot.amountText.Value)).Trim()); // Part of its template.
        _driver.Ask(static _ => UserCurrencyManager.Instance!.SyncBalancesAsync(silent: true)); // As above.
        Assert.Equal((seeds, seeds == 500 ? 350 : 300), (Save.Server.starSeed, Save.Server.starGem));
        _machines.Stop(_driver == atHome ? onLaptop : atHome);
    }

    [Fact]
    public void Whoever_comes_back_to_a_run_that_has_ended_elsewhere_is_told_and_led_home_with_what_he_has_won()
    {
        GameDriver atHome = LeaveOn(), onLaptop = _driver;
        Play(atHome);
        Climb(3);
        Play(onLaptop);
        Run.GiveUpFromSettingsToKarmaShop();
        _driver.Run(8);
        Play(atHome);
        _driver.Run(31);
        _driver.Press(Key.LeftShift);
        _driver.StepUntil(() => Told == Game.Of<Texts>().Get("run.elsewhere"), 5);
        Run.MoveToNextFloor();
        _driver.StepUntil(() => Told == Game.Of<Texts>().Get("gm_floor_transition_mismatch") && Run is { CurrentState: GameManager.GameState.Camp, onTransition: false }, 10);
        _driver.Ask(static _ => UserCurrencyManager.Instance!.SyncBalancesAsync(silent: true)); // Part of every game.
        Assert.Equal(150, Save.Server.starSeed);
        _machines.Stop(onLaptop);
    }

    /// <summary>Quests and all else that is told with the run count from both, as blessings do.</summary>
    [Fact]
    public void Each_machine_tells_of_its_part_of_a_run()
    {
        int[] blessings = [.. _driver.Content.All<Bless>().Select(static blessing => blessing.itemID).Order().Take(2)];
        Enter();
        RunSessionReportBuffer.AddBlessDiscovered(blessings[0]);
        Climb(1);
        _driver.Run(31);
        GoTo(_laptop);
        Continue();
        RunSessionReportBuffer.AddBlessDiscovered(blessings[1]);
        Run.GiveUpFromSettingsToKarmaShop();
        _driver.StepUntil(() => !Save.ActiveRun.runInProgress, 30);
        GoTo(_home);
        _driver.Run(5);
        Assert.Equal(blessings, _driver.Ask(static ct => BackendClients.Bless.GetUnlocksAsync(forceRefresh: true, ct)).discoveredBlessItemIds.Order());
    }

    /// <summary>The server knows his end when it is told again, though it was no other machine that has told it.</summary>
    [Theory]
    [InlineData("twice", false)]
    [InlineData("twice", true)]
    [InlineData("lost", false)]
    [InlineData("lost", true)]
    public void Whoever_has_one_machine_sees_his_result_on_a_bad_line_and_no_other_word(string line, bool isVictory)
    {
        Enter();
        Climb(3);
        _machines.Clock.Now += TimeSpan.FromMinutes(20);
        _driver.Server.Troubled = ["gameRunRecordDeath", "gameRunConfirmClear"];
        _driver.Server.Behave(line);
        if (isVictory)
        {
            Save.Progress.currentFloorInStage = 9;
            Run.OnStageClear();
        }
        else Run.GiveUpFromSettingsToKarmaShop();
        _driver.Run(8);
        Assert.True(TransitionCanvasManager.Instance!.IsResultPanelVisible()); // Part of every game.
        _driver.Run(60);
        Assert.Equal("", Told);
    }

    /// <summary>The foes of the room that he has left stand there again, with the same shells.</summary>
    [Fact]
    public void What_he_has_found_and_felled_counts_on_the_other_machine_too_and_once()
    {
        Enter();
        Assert.True(PickUp("a foe", 2));
        Fell();
        GoTo(_laptop);
        Continue();
        Assert.Equal((1, 2, false, true), (Run.RunKills, ShellsToday(), PickUp("a foe", 2), PickUp("another", 1)));
        Fell();
        Run.GiveUpFromSettingsToKarmaShop();
        _driver.StepUntil(() => !Save.ActiveRun.runInProgress, 30);
        GoTo(_home);
        _driver.Run(5);
        Assert.Equal(3, ShellsToday());

        void Fell()
        {
            int before = Run.RunKills;
            Run.CurrentRoom!.SpawnedEnemies.First(static foe => foe.CurrentHp > 0).HealthSystem!.TakeDamage(new() { DamageAmount = 100_000 }); // He is in a fight.
            _driver.StepUntil(() => Run.RunKills == before + 1, 3);
        }

        bool PickUp(string foe, int shells) => ShellsToday() >= 0 && _driver.Ask(ct => ShellCollectEventService.Instance.GrantMonsterDropAsync(shells, foe, ct));
        int ShellsToday() => _driver.Ask(static ct => ShellCollectEventService.Instance.GetStatusAsync(ct, forceRefresh: true)).DailyDropCount;
    }

    /// <summary>Each machine tells of those that it has seen, as soon as it is on again.</summary>
    [Fact]
    public void Lanterns_of_both_parts_of_a_run_count_and_none_twice()
    {
        _machines.Clock.Now = LanternNight.Begin.AddHours(1);
        GoTo(_home);
        Enter();
        Assert.Equal(2, PickUp("a", "b"));
        GoTo(_laptop);
        Continue();
        Assert.Equal(1, PickUp("b", "c"));
        Run.GiveUpFromSettingsToKarmaShop();
        _driver.StepUntil(() => !Save.ActiveRun.runInProgress, 30);
        GoTo(_home);
        _driver.Run(5);
        Assert.Equal(3, ItemManager.CountOwned((ItemIDType)Lantern().itemID));

        static Item Lantern() => Game.Of<Content>().Get<Item>(LanternNight.Currency);

        int PickUp(params string[] keys)
        {
            GenericEventRuntime.BeginCurrentRun();
            _driver.StepUntil(static () => GenericEventRuntime.HasActiveMonsterDrop(DataManager.Instance!.LootDB!.GetLootTable(LootTableID.Monster_Common)!), 10); // Every game has it.
            return keys.Count(static key => GenericEventRuntime.TryRecordPickup(Lantern(), 1, 0, key));
        }
    }

    /// <summary>He has left it open at home, and plays a little there.</summary>
    [Fact]
    public void A_run_that_was_given_up_on_one_machine_is_over_on_all()
    {
        Enter();
        Climb(1);
        _driver.Run(31);
        GameDriver atHome = _driver;
        _driver = Start(_laptop);
        AwaitQuestion();
        _driver.GiveUpOldRun();
        _driver.Run(5);
        GameDriver onLaptop = _driver;
        Play(atHome);
        _driver.Run(5);
        GoTo(_home);
        _driver.Run(5);
        Assert.Equal((GameManager.GameState.Camp, null, false, true), (Run.CurrentState, Question, Save.ActiveRun.runInProgress, Save.CanSave));
        _machines.Stop(onLaptop);
    }

    GameDriver Start(ForgetfulFiles disk, AccountPassage? accounts = null, bool tellsNews = false)
    {
        _disk = disk;
        GameDriver driver = _machines.Start(disk, accounts: accounts, tellsNews: tellsNews);
        driver.StepUntil(static () => AuthManager.Instance!.IsServerSessionReady && Run is { CurrentState: GameManager.GameState.Camp, onTransition: false, ActivePlayer.ThisGrid: not null }, 30); // Part of every game.
        return driver;
    }

    /// <summary>He goes on with his run on the laptop, and has left it open at home.</summary>
    GameDriver LeaveOn()
    {
        _driver.Ask(static _ => UserCurrencyManager.Instance!.SyncBalancesAsync(silent: true)); // Part of every game.
        Enter();
        Climb(1);
        _driver.Run(31);
        GameDriver atHome = _driver;
        _driver = Start(_laptop);
        Continue();
        return atHome;
    }

    /// <summary>Several are on at once.</summary>
    void Play(GameDriver driver)
    {
        (_driver, _machines.Clock.Game) = (driver, driver.Game);
        driver.Game.Enter();
    }

    /// <summary>The game there may begin anew with what it learns.</summary>
    void GoTo(ForgetfulFiles disk)
    {
        _machines.Close(_driver);
        _driver = Start(disk);
        _driver.Run(3);
        if (_driver.Game.Application.RestartScene is null) return;
        _machines.Close(_driver);
        _driver = Start(disk);
        _driver.Run(1);
    }

    void Enter()
    {
        _driver.StepUntil(() => !Run.InGamePlayPauseCheck(), maxSeconds: 10);
        Run.OnStageClear();
        WaitForRoom(0);
    }

    void Climb(int floor)
    {
        for (int next = Save.CurrentFloorInStage + 1; next <= floor; next++)
        {
            Run.MoveToNextFloor();
            WaitForRoom(next);
        }
    }

    void AwaitQuestion()
    {
        // What the game learns from the server may come late, and begins it anew.
        _driver.StepUntil(() => Question is not null || _driver.Game.Application.RestartScene is not null, 10);
        if (Question is null) GoTo(_disk);
        _driver.StepUntil(() => Question is not null, 10);
        _driver.Run(1);
    }

    (string Run, int Floor) Continue()
    {
        AwaitQuestion();
        _driver.Click(Question!.confirmButton!); // Open, and part of its template.
        _driver.StepUntil(() => Run.CurrentState == GameManager.GameState.InRun && !Run.InGamePlayPauseCheck(), 20);
        return (Save.ActiveRun.runId, Save.CurrentFloorInStage);
    }

    void WaitForRoom(int floor) => _driver.StepUntil(() => !Run.onTransition && Run.CurrentRoom?.roomData?.floor == floor && Run.CurrentRoomPhase != GameManager.RoomPhase.None, 15);
}
