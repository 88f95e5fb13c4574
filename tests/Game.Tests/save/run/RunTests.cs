using Engine;
using Xunit;

public sealed class RunTests
{
    [Theory]
    [InlineData(GameModeType.Normal)]
    [InlineData(GameModeType.Classic)]
    public void A_run_goes_on_as_it_was_at_its_checkpoint(GameModeType mode)
    {
        using SavedGame game = new SavedGame().Load();
        SaveLoadDataManager save = game.Save;
        save.ActiveRun.inventory.karmaShopGrantGold = 5;
        Runs.Begin(save, mode: mode);
        SaveLoadDataManager.RunRuntime run = save.Runtime;
        Fill(run);
        string asItWas = new WireJson().Write(run);
        save.SaveRuntimeCheckpointAtGateway(immediate: true);

        // What comes later belongs to the next checkpoint, but for single counters that must not be lost.
        run.inventory.gold = 99;
        run.player1.hp = 1;
        Assert.Equal(1, save.AllocatePickupSpawnSeqForActiveRun());
        game.Finish();

        using SavedGame next = new SavedGame(game.Disk).Load();
        Assert.Equal(asItWas, new WireJson().Write(next.Save.Runtime));
        Assert.Equal(
            (true, "run", 4711L, mode),
            (
                next.Save.ActiveRun.runInProgress,
                next.Save.ActiveRun.runId,
                next.Save.ActiveRun.runSeed,
                next.Save.CurrentGameMode
            )
        );
        Assert.Equal(2, next.Save.AllocatePickupSpawnSeqForActiveRun());
    }

    [Theory]
    [InlineData(GameModeType.Normal, 12, 7, 12)]
    [InlineData(GameModeType.Normal, 3, 0, 3)] // Spent grants don't come back.
    [InlineData(GameModeType.Classic, 12, 12, 12)]
    public void Gold_that_was_bought_with_karma_is_not_saved_as_earned(
        GameModeType mode,
        int held,
        int saved,
        int reloaded
    )
    {
        using SavedGame game = new SavedGame().Load();
        game.Save.ActiveRun.inventory.karmaShopGrantGold = 5;
        Runs.Begin(game.Save, mode: mode);
        game.Save.Runtime.inventory.gold = held;
        game.Save.CommitRuntimeIntoSave();
        game.Save.LoadSaveIntoRuntime();
        Assert.Equal((saved, reloaded), (game.Save.ActiveRun.inventory.gold, game.Save.Runtime.inventory.gold));
    }

    [Theory]
    [InlineData("[]", "[]", 0, 3)]
    [InlineData("""["","a","b"]""", "[]", 0, 4)]
    [InlineData("""["a"]""", """["a","b"]""", 4, 3)]
    public void Boards_of_any_length_fit(string large, string small, int size, int played)
    {
        using SavedGame game = new SavedGame(
            file: $$$$"""{"activeRun":{"player":{"bingoSize":{{{{size}}}},"bingoBoard":{{{{large}}}}"""
                + $$$$""","cursedSlots":[],"bingoBoard3x3":{{{{small}}}},"cursedSlots3x3":[true,false,true,true,"""
                + $$$$"""true,true,true,true,true,true,true]}}}"""
        ).Load();
        SaveLoadDataManager.RunRuntime run = game.Save.Runtime;
        Assert.Equal(
            (16, 16, 9, 9),
            (run.bingo.Length, run.cursedSlots.Length, run.bingo3x3.Length, run.cursedSlots3x3.Length)
        );
        Assert.Equal((played, played), (run.bingoSize, game.Save.Player1.bingoSize));
    }

    [Fact]
    public void Another_mode_is_saved_as_it_began_with_what_was_paid_for_it()
    {
        using SavedGame game = new SavedGame().Load();
        Runs.Begin(game.Save, mode: GameModeType.GoldenGhoul);
        game.Save.Progress.pendingEventRefundKeyAmount = 1;
        game.Save.SaveRuntimeCheckpointAtGateway(immediate: true);
        game.Save.Runtime.player1.hp = 5;
        game.Save.Progress.currentFloorInStage = 1;
        game.Save.SaveCheckpoint(SaveMode.RuntimeAlways, immediate: true);
        ActiveRunData run = game.OnDisk().activeRun;
        Assert.Equal(
            (true, 1, 0, 0),
            (
                run.runInProgress,
                run.progress.pendingEventRefundKeyAmount,
                run.player.currentHp,
                run.progress.currentFloorInStage
            )
        );
    }

    /// <summary>
    /// At its start a run also saves when it began and how many events it has drawn. Later it saves the number of its
    /// next find instead.
    /// </summary>
    [Theory]
    [InlineData(true, 2, 3, 0)]
    [InlineData(false, 0, 0, 4)]
    public void Single_counters_of_another_mode_reach_the_file_at_once(
        bool isStart,
        long startedAt,
        int events,
        int nextFind
    )
    {
        using SavedGame game = new SavedGame().Load();
        Runs.Begin(game.Save, mode: GameModeType.GoldenGhoul);
        game.Save.SaveRuntimeCheckpointAtGateway(immediate: true);
        ActiveRunData run = game.Save.ActiveRun;
        run.runId = "run2";
        run.runSeed = 1;
        run.runStartedAtTicks = 2;
        run.rngEventSeq = 3;
        run.nextPickupSpawnSeq = 4;
        run.continueUsedCount = 5;
        run.campaignObjectivePlayerHitCount = 6;
        run.stageBossDefeated = true;
        run.continueUsed = true;
        run.karmaRng.seed = 7;
        run.owedKarmaChoiceLevels = [8];
        run.karmaOfferSnapshots = [new()];
        run.runContentPolicy = new() { revision = "policy" };
        run.runRewardMultiplier = 9;
        run.adReviveUsed = true;
        run.player.currentHp = 9;
        run.progress.currentFloorInStage = 9;
        if (isStart)
            game.Save.RefreshPersistedActiveRunServerSessionSnapshot("test");
        else
            game.Save.SyncPersistedActiveRunRuntimeState("test");
        game.Save.SaveGame();
        ActiveRunData kept = game.OnDisk().activeRun;
        Assert.Equal(("run2", 1, 7), (kept.runId, kept.runSeed, kept.karmaRng.seed));
        Assert.Equal((5, 6), (kept.continueUsedCount, kept.campaignObjectivePlayerHitCount));
        Assert.True(kept.stageBossDefeated && kept.continueUsed);
        Assert.Equal(8, Assert.Single(kept.owedKarmaChoiceLevels));
        Assert.Single(kept.karmaOfferSnapshots);
        Assert.Equal("policy", kept.runContentPolicy?.revision);
        Assert.Equal(
            (startedAt, events, nextFind),
            (kept.runStartedAtTicks, kept.rngEventSeq, kept.nextPickupSpawnSeq)
        );
        Assert.Equal(
            (1, false, 0, 0),
            (kept.runRewardMultiplier, kept.adReviveUsed, kept.player.currentHp, kept.progress.currentFloorInStage)
        );
    }

    [Fact]
    public void A_new_run_forgets_the_old_one_but_not_what_was_bought()
    {
        using SavedGame game = new SavedGame().Load();
        SaveLoadDataManager save = game.Save;
        Runs.Begin(save);
        save.ActiveRun.adReviveUsed = true;
        save.ActiveRun.inventory.karmaShopPermHp = 4;
        save.ActiveRun.inventory.karmaShopGrantKeys = 1;
        save.Runtime.karmaLevelPoints = 8;
        save.Runtime.bingoSize = 4;
        save.Player1.playerType = PlayerType.Mage;
        save.ResetRunProgress(saveNow: false, startFloor: 1, keepKarma: true, karmaShopHubZeroRunCurrency: false);
        Assert.Equal(
            (false, "", true, 1),
            (save.ActiveRun.runInProgress, save.ActiveRun.runId, save.ActiveRun.adReviveUsed, save.CurrentFloorInStage)
        );
        Assert.Equal(
            (4, 2, 4, 10),
            (
                save.ActiveRun.inventory.karmaShopPermHp,
                save.ActiveRun.inventory.keys,
                save.Runtime.inventory.keys,
                save.Runtime.inventory.pickaxes
            )
        );
        Assert.Equal(
            (8, 4, PlayerType.Mage),
            (save.Runtime.karmaLevelPoints, save.Runtime.bingoSize, save.Player1.playerType)
        );

        save.Runtime.player1.isDefeated = save.Runtime.player1.isReviveUsed = true;
        Runs.Begin(save);
        Assert.False(save.Runtime.player1.isDefeated || save.Runtime.player1.isReviveUsed);
        save.SaveRuntimeCheckpointAtGateway(immediate: true);
        save.ResetLocalToDefault(validate: true, writeToDisk: true);
        Assert.False(game.OnDisk().activeRun.runInProgress);
    }

    [Fact]
    public void Fruit_makes_every_hero_of_the_run_stronger_once()
    {
        using SavedGame game = new SavedGame().Load();
        game.Game.Add(GameDriver.SharedContent);
        var at = new SceneObject("Hero") { IsOn = false };
        Player hero = at.Add(new Player { data = new() { maxHp = 200 } });
        Bodies.Complete(at);
        at.IsOn = true;
        AttributeSystem stats = hero.AttributeSystem;
        stats.Initialize(hero);
        foreach (float percent in (float[])[0.1f, 0, -0.1f, float.NaN])
        {
            game.Save.AddConsumableMaxHpBonusPercent(percent);
            game.Save.ReapplyConsumableMaxHpBonus(hero);
        }
        Assert.Equal(220, stats.GetCalculateStat(StatType.Hp), 3);
        game.Save.ClearAcquiredKarmaCards();
        game.Save.ReapplyConsumableMaxHpBonus(hero);
        Assert.Equal(200, stats.GetCalculateStat(StatType.Hp), 3);
    }

    [Fact]
    public void The_camp_comes_back_after_a_run_of_another_mode()
    {
        using SavedGame game = new SavedGame().Load();
        SaveLoadDataManager save = game.Save;
        save.Progress.currentStage = StageType.Camp;
        save.Progress.campBlessSeed = 12;
        save.Runtime.player1.hp = 60;
        save.Runtime.player1.playerType = PlayerType.Kaen;
        save.Runtime.bingo3x3[4] = "s";
        save.Runtime.blessings.Add(new() { instanceId = "s", itemId = 1066 });
        SaveLoadDataManager.HubPreparationSnapshot camp = save.CreateHubPreparationSnapshot(includeBlessings: true);
        Runs.Begin(save, mode: GameModeType.GoldenGhoul);
        save.ActiveRun.runRewardMultiplier = 3;
        save.ActiveRun.runRewardScale = 1.5f;
        save.RestoreHubPreparationSnapshot(camp);
        Assert.Equal((3, 1.5f), (save.ActiveRun.runRewardMultiplier, save.ActiveRun.runRewardScale));
        Assert.Equal(
            (GameModeType.Normal, StageType.Camp, 1, "", 12),
            (
                save.CurrentGameMode,
                save.CurrentStage,
                save.CurrentFloorInStage,
                save.ActiveRun.runId,
                save.Progress.campBlessSeed
            )
        );
        Assert.Equal(
            (60, PlayerType.Kaen, "s", PlayerType.Kaen),
            (
                save.Runtime.player1.hp,
                save.Runtime.player1.playerType,
                save.Runtime.bingo3x3[4],
                save.Local.selectedPlayerType
            )
        );
        Assert.Equal(1066, Assert.Single(save.Runtime.blessings).itemId);
    }

    [Theory]
    [InlineData("PlayerTypeshaman", 3, PlayerType.Shaman)]
    [InlineData("PlayerType99", 3, PlayerType.Warrior)]
    [InlineData("Nobody", 3, PlayerType.Dwarf)]
    [InlineData("", 13, PlayerType.Warrior)]
    public void Old_names_of_heroes_are_understood(string id, int type, PlayerType hero)
    {
        using SavedGame game = new SavedGame(
            file: $$$$"""{"activeRun":{"player":{"playerId":"{{{{id}}}}","playerType":{{{{type}}}}}}}"""
        ).Load();
        Assert.Equal(hero, game.Save.Runtime.player1.playerType);
    }

    /// <summary>Changes something in each part of a run.</summary>
    static void Fill(SaveLoadDataManager.RunRuntime run)
    {
        run.inventory.gold = 12;
        run.inventory.keys = 3;
        run.inventory.pickaxes = 4;
        run.inventory.items.Add(
            new()
            {
                itemId = 2001,
                quantity = 3,
                instanceId = "i",
                affixes = [new() { id = "a", value = 1.5f }],
            }
        );
        run.player1.hp = 90;
        run.player1.shield = 10;
        run.player1.energy = 40;
        run.player1.bingoClampedHp = 5;
        run.player1.playerType = PlayerType.Archer;
        run.player1.isPassiveReviveUsed = true;
        run.consumableMaxHpBonusPercent = 0.25f;
        run.karmaBlessingDestroyedAttackStacks = 2;
        run.blessings.Add(
            new()
            {
                instanceId = "b",
                itemId = 1003,
                baseGrade = 2,
                activeTags = [BlessTag.Time],
                customStateValue = 0.5f,
                maxHpRecovery = new(),
            }
        );
        run.acquiredKarmaCards.Add(
            new()
            {
                positiveId = "p",
                negativeId = "n",
                grade = 1,
            }
        );
        run.bingoSize = 4;
        run.bingo[7] = "b";
        run.cursedSlots[3] = true;
        run.karmaLevelPoints = 6;
        run.karmaGaugePoints = 0.25f;
        run.playSeconds = 321;
    }
}
