using Engine;
using OutGame.Backend;
using Xunit;

/// <summary>What a run has brought on either device counts, and only once.</summary>
public sealed class GainsOnTwoDevicesTests : TwoDevices
{
    const int BossBlessing = 1171;

    /// <summary>
    /// The run that waits at home keeps the laptop's save away, and when it goes on, its copy replaces that one on the
    /// server.
    /// </summary>
    [Fact]
    public void What_he_has_won_elsewhere_is_at_home_though_his_old_run_goes_on_there()
    {
        GoToAndFro();
        Driver.Server.IsCut = true;
        Enter();
        Climb(1);
        GoTo(Laptop);
        WinBlessings();
        GoTo(Home);
        AwaitQuestion();
        Assert.True(GameCloudSaveAdapter.Instance.BuildLastPullResult().skippedByLocalActiveRun);
        Continue();
        AwaitCopy();
        // A banner tells him of it in the camp.
        Assert.Equal([BossBlessing], Save.CampPriorities.Untold);
        GiveUp();
        GoTo(Home);
        CheckBlessings();
    }

    /// <summary>
    /// The run at home was open all the time, without a line. Its last copy is the first of which the server hears.
    /// </summary>
    [Fact]
    public void What_he_has_won_elsewhere_is_at_home_though_he_closes_his_old_run_there()
    {
        GoToAndFro();
        Driver.Server.IsCut = true;
        Enter();
        Climb(1);
        GameDriver atHome = Driver;
        Driver = Start(Laptop);
        WinBlessings();
        Devices.Close(Driver);
        Play(atHome);
        Driver.Server.IsCut = false;
        GoTo(Home);
        Assert.Equal(1, Continue().Floor);
        CheckBlessings();
    }

    /// <summary>The player has seen the victory, and may have played on since then.</summary>
    [Fact]
    public void A_stage_that_was_won_without_a_line_stays_open_though_he_falls_elsewhere()
    {
        Enter();
        Climb(1);
        Devices.Clock.Begin += TimeSpan.FromMinutes(20);
        Driver.Server.IsCut = true;
        Win();
        Driver.StepUntil(() => !Save.ActiveRun.runInProgress, 30);
        Driver.Run(5);
        GoTo(Laptop);
        Continue();
        GiveUp();
        Driver.Run(5);
        foreach (ForgetfulFiles device in (ForgetfulFiles[])[Home, Laptop])
        {
            GoTo(device);
            Assert.Equal(
                (0, 0),
                (
                    Save.Server.highestNormalStageCleared,
                    Driver
                        .Ask(static ct => BackendClients.Save.GetSnapshotAsync(ct))
                        .serverFields.highestNormalStageCleared
                )
            );
        }
    }

    /// <summary>
    /// At home he can't go on with the run any more, so the sweep takes it for one that nobody plays.
    /// </summary>
    [Fact]
    public void A_stage_that_was_won_without_a_line_stays_open_though_he_sweeps_elsewhere()
    {
        Enter();
        WinLater();
        GoTo(Home);
        Enter();
        Climb(1);
        GoTo(Laptop);
        Continue();
        AwaitCopy();
        Driver.Server.IsCut = true;
        WinLater();
        GoTo(Home);
        Sweep();
        GoTo(Laptop);
        Driver.TellAll();
        Driver.Run(5);
        Assert.Equal(1, Save.Server.highestNormalStageCleared);
    }

    /// <summary>
    /// As long as the map stands open on the laptop, its camp can't follow and ask him about the run.
    /// </summary>
    [Fact]
    public void A_run_that_he_plays_at_home_goes_on_though_he_sweeps_on_a_map_that_he_had_left_open()
    {
        Enter();
        WinLater();
        GoTo(Laptop);
        Driver.WaitForPlay();
        Driver.OpenPopup<CampaignStageSelectionPopupUI>();
        GameDriver onLaptop = Driver;
        Driver = Start(Home);
        Enter();
        Climb(2);
        AwaitCopy();
        GameDriver atHome = Driver;
        Play(onLaptop);
        ComeBack();
        Driver.Run(3);
        Sweep();
        Play(atHome);
        WinLater();
        Assert.Equal(1, Save.Server.highestNormalStageCleared);
        Devices.Stop(onLaptop);
    }

    /// <summary>
    /// The hero whom he has left standing at home may fall meanwhile. That takes nothing from what he wins on the
    /// laptop.
    /// </summary>
    [Theory]
    [InlineData("home falls, laptop wins", "x500 x50", 500)]
    [InlineData("home falls, laptop falls", "x100", 150)]
    [InlineData("laptop falls, home falls", null, 150)]
    [InlineData("laptop wins, home falls", null, 500)]
    [InlineData("laptop wins, home wins", null, 500)]
    public void A_run_that_ends_on_two_devices_pays_its_better_end_once(string ends, string? shown, int seeds)
    {
        GameDriver atHome = LeaveOn(),
            onLaptop = Driver;
        Climb(3);
        Devices.Clock.Begin += TimeSpan.FromMinutes(20);
        foreach (string end in ends.Split(", "))
        {
            Play(end.StartsWith("home", StringComparison.Ordinal) ? atHome : onLaptop);
            if (end.EndsWith("falls", StringComparison.Ordinal))
                Run.GiveUpFromSettingsToKarmaShop();
            else
                Win();
            Driver.Run(8);
        }
        TransitionCanvasManager covers = TransitionCanvasManager.Instance;
        if (shown is null)
            Assert.Equal(
                (false, Game.Of<Texts>().Get("gm_continue_authority_mismatch")),
                (covers.IsResultPanelVisible(), Told)
            );
        else
            Assert.Equal(
                shown,
                string.Join(
                        ' ',
                        covers
                            .resultPanel.victoryRewardSlots.Concat(covers.resultPanel.defeatRewardSlots)
                            .Where(static slot => slot.Object.IsOn)
                            .Select(static slot => slot.amountText.Value)
                    )
                    .Trim()
            );
        Driver.Ask(static _ => UserCurrencyManager.Instance.SyncBalancesAsync(silent: true));
        Assert.Equal((seeds, seeds == 500 ? 350 : 300), (Save.Server.starSeed, Save.Server.starGem));
        Devices.Stop(Driver == atHome ? onLaptop : atHome);
    }

    /// <summary>The server hears of the run only when he is on it, or has won it.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Whoever_has_spent_his_satiety_elsewhere_reads_why_his_run_does_not_count(bool isOver)
    {
        Driver.WaitForPlay();
        Driver.Ask(static ct =>
            BackendClients.Wallet.SpendSatietyAsync(
                new()
                {
                    amount = Save.Server.satiety - 5,
                    suppressRunIdAssignment = true,
                    idempotencyKey = "elsewhere",
                },
                ct
            )
        );
        Driver.Server.IsCut = true;
        Enter();
        Climb(1);
        if (isOver)
        {
            Win();
            Driver.StepUntil(static () => !Save.ActiveRun.runInProgress, 30);
            Driver.Run(8);
            Assert.Equal((500, 0), (Save.Server.starSeed, Save.Server.highestNormalStageCleared));
        }
        Driver.Server.IsCut = false;
        AwaitWords(isOver ? "run.reward_refused" : "refused.ERR_NOT_ENOUGH_SATIETY", 40);
        Driver.Run(8);
        Assert.Equal(
            (0, -1, 5, false),
            (
                Save.Server.starSeed,
                Save.Server.highestNormalStageCleared,
                Save.Server.satiety,
                Save.ActiveRun.runInProgress
            )
        );
        Assert.Contains("the server refuses it for good", Assert.Single(Driver.Log.Errors), StringComparison.Ordinal);
        Driver.Log.Errors.Clear();
    }

    /// <summary>Quests and all else that is told with the run count from both, as blessings do.</summary>
    [Fact]
    public void Each_device_tells_of_its_part_of_a_run()
    {
        int[] blessings = [.. Driver.Content.All<Bless>().Select(static blessing => blessing.itemID).Order().Take(2)];
        Enter();
        RunSessionReportBuffer.AddBlessDiscovered(blessings[0]);
        Climb(1);
        AwaitCopy();
        GoTo(Laptop);
        Continue();
        RunSessionReportBuffer.AddBlessDiscovered(blessings[1]);
        GiveUp();
        GoTo(Home);
        Driver.Run(5);
        Assert.Equal(
            blessings,
            Driver
                .Ask(static ct => BackendClients.Bless.GetUnlocksAsync(forceRefresh: true, ct))
                .discoveredBlessItemIds.Order()
        );
    }

    /// <summary>The server takes one that it knows for the same report, told again.</summary>
    [Fact]
    public void All_reports_of_a_run_that_goes_to_and_fro_have_numbers_of_their_own()
    {
        GameDriver[] devices = [Driver, Start(Laptop)];
        var numbers = new HashSet<int>();
        for (int breaks = 0; breaks <= Continues.LimitOf(GameModeType.Classic); breaks++)
        {
            Play(devices[breaks % 2]);
            RunSessionReportBuffer.BeginRun("me", "challenge", breaks);
            RunSessionReportBuffer.AddBlessDiscovered(1001);
            Assert.True(numbers.Add(RunSessionReportBuffer.FinalizeActive("").reportSeq));
        }
        Devices.Stop(devices[0]);
    }

    /// <summary>
    /// The server knows his end when it is told again, though it was no other device that has told it.
    /// </summary>
    [Theory]
    [InlineData(LineState.Twice, false)]
    [InlineData(LineState.Twice, true)]
    [InlineData(LineState.Lost, false)]
    [InlineData(LineState.Lost, true)]
    public void Whoever_has_one_device_sees_his_result_on_a_bad_line_and_no_other_word(LineState line, bool isVictory)
    {
        Enter();
        Climb(3);
        Devices.Clock.Begin += TimeSpan.FromMinutes(20);
        Driver.Server.Troubled = ["gameRunRecordDeath", "gameRunConfirmClear"];
        Driver.Server.Behave(line);
        if (isVictory)
            Win();
        else
            Run.GiveUpFromSettingsToKarmaShop();
        Driver.Run(8);
        Assert.True(TransitionCanvasManager.Instance.IsResultPanelVisible());
        Driver.Run(60);
        Assert.Equal("", Told);
    }

    /// <summary>What a foe has dropped may lie there again, with the same shells.</summary>
    [Fact]
    public void What_he_has_found_and_felled_counts_on_the_other_device_too_and_once()
    {
        Enter();
        Assert.True(PickUp("a foe", 2));
        Fell();
        GoTo(Laptop);
        Continue();
        Assert.Equal((1, 2, false, true), (Run.RunKills, ShellsToday(), PickUp("a foe", 2), PickUp("another", 1)));
        Fell();
        // Whoever fell may have had one, too.
        Driver.Run(2);
        int found = ShellsToday();
        Assert.InRange(found, 3, 4);
        GiveUp();
        GoTo(Home);
        Driver.Run(5);
        Assert.Equal(found, ShellsToday());

        void Fell()
        {
            int before = Run.RunKills;
            // A skeleton gets up again.
            Run.CurrentRoom.SpawnedEnemies.First(static foe =>
                    foe is { CurrentHp: > 0, enemyType: not EnemyType.Skeleton }
                )
                .HealthSystem.TakeDamage(Fighters.Hit(100_000));
            Driver.StepUntil(() => Run.RunKills == before + 1, 3);
        }

        bool PickUp(string foe, int shells) =>
            ShellsToday() >= 0
            && Driver.Ask(ct => ShellCollectEventService.Instance.GrantMonsterDropAsync(shells, foe, ct));
        int ShellsToday() =>
            Driver
                .Ask(static ct => ShellCollectEventService.Instance.GetStatusAsync(ct, forceRefresh: true))
                .DailyDropCount;
    }

    /// <summary>Both camps stand open, and the server hears only of claims.</summary>
    [Fact]
    public void What_he_has_done_for_his_quests_in_either_camp_counts_in_both()
    {
        GameDriver atHome = Driver;
        Driver = Start(Laptop);
        GameDriver onLaptop = Driver;
        string[] quests = [.. DailyQuestManager.Instance.SelectedQuests];
        Do(quests[0]);
        Play(atHome);
        Do(quests[1]);
        Play(onLaptop);
        Devices.Close(onLaptop);
        Play(atHome);
        ComeBack();
        Driver.StepUntil(() => Driver.Game.Application.RestartScene is not null, 10);
        GoTo(Home);
        Assert.Equal([1, 1], quests[..2].Select(DailyQuestManager.Instance.GetQuestProgress));

        void Do(string quest)
        {
            DailyQuestManager.Instance.ReportProgress(
                DailyQuestManager.Instance.Config.GetQuestById(quest).questType,
                1
            );
            Driver.Run(1);
        }
    }

    /// <summary>Each device tells of those that it has seen, as soon as it is on again.</summary>
    [Fact]
    public void Lanterns_of_both_parts_of_a_run_count_and_none_twice()
    {
        Devices.Clock.Begin = LanternNight.Begin.AddHours(1);
        GoTo(Home);
        Enter();
        Assert.Equal(2, PickUp("a", "b"));
        GoTo(Laptop);
        Continue();
        Assert.Equal(1, PickUp("b", "c"));
        GiveUp();
        // Otherwise the laptop might tell of its lantern only when it is on again.
        Driver.Run(5);
        GoTo(Home);
        Driver.Run(5);
        Assert.Equal(3, ItemManager.Instance.GetItemCount((ItemIDType)Lantern().itemID));

        static Item Lantern() => Game.Of<Content>().Get<Item>(LanternNight.Currency);

        int PickUp(params string[] keys)
        {
            GenericEventRuntime.BeginCurrentRun();
            Driver.StepUntil(
                static () =>
                    GenericEventRuntime.HasActiveMonsterDrop(
                        DataManager.Instance.LootDB.GetLootTable(LootTableID.Monster_Common)
                    ),
                10
            );
            return keys.Count(static key => GenericEventRuntime.TryRecordPickup(Lantern(), 1, 0, key));
        }
    }

    /// <summary>Both devices know each other's save.</summary>
    void GoToAndFro()
    {
        Save.Server.deathTutorialStarted = Save.Server.deathTutorialDone = true;
        Save.Local.initialCharacterSelected = true;
        GoTo(Laptop);
        GoTo(Home);
    }

    /// <summary>Wins one of a boss, and finds another one.</summary>
    static void WinBlessings()
    {
        Save.CampPriorities.Add([BossBlessing]);
        Save.Server.discoveredBlessingItemIds.Add(1003);
    }

    static void CheckBlessings()
    {
        Assert.Equal([BossBlessing], Save.Local.unlockedBossBlessingItemIds);
        // The altar of the camp offers it before all others.
        Assert.Equal([BossBlessing], Save.CampPriorities.Waiting);
        Assert.Contains(1003, Save.Server.discoveredBlessingItemIds);
    }

    void WinLater()
    {
        Devices.Clock.Begin += TimeSpan.FromMinutes(20);
        Win();
        Driver.StepUntil(static () => !Save.ActiveRun.runInProgress, 30);
        Driver.Run(8);
    }

    void Sweep()
    {
        Driver.Ask(static ct =>
            FirebaseHttpClient.Instance.PostAsync<InventoryGrantRequest, InventoryResponse>(
                "gameInventoryGrantItems",
                new()
                {
                    grants = [new() { itemId = "acceleration_ticket", count = 1 }],
                    reason = "found",
                    idempotencyKey = "ticket",
                },
                ct
            )
        );
        Driver.Ask(static ct =>
            CampaignProgressService.SweepAsync(new() { chapterId = StageManager.FirstChapterId }, 1, 1, 10, ct)
        );
    }
}
