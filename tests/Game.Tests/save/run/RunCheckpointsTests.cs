/*
 * Checks which parts of a run reach the disk, and when. Each test loads a SavedGame, begins a run
 * through Runs.Begin and takes a checkpoint, then changes the live run and looks at what was kept.
 * Normal and Classic runs are loaded again from the same disk and compared whole with the state at
 * the checkpoint. For GoldenGhoul the file is read directly: it shows the run as it began, and
 * single counters get there only through their own sync calls.
 */
using Xunit;

public sealed class RunCheckpointsTests
{
    [Theory]
    [InlineData(GameModeType.Normal)]
    [InlineData(GameModeType.Classic)]
    public void A_run_goes_on_as_it_was_at_its_checkpoint(GameModeType mode)
    {
        using SavedGame game = new SavedGame().Load();
        SaveLoadDataManager save = game.Save;
        // Set before Begin, so that the new run starts with a grant. In a normal run the 12 gold
        // from Fill are then saved as 7 and must still come back as 12.
        save.ActiveRun.inventory.karmaShopGrantGold = 5;
        Runs.Begin(save, mode: mode);
        SaveLoadDataManager.RunRuntime run = save.Runtime;
        Fill(run);
        // The runtime is compared as text, so one assertion covers all of its serialized parts. A
        // part that is lost shows only if Fill gave it a value other than its default, so new
        // parts belong in Fill too.
        string asItWas = new WireJson().Write(run);
        save.SaveRuntimeCheckpointAtGateway(immediate: true);

        // What comes later belongs to the next checkpoint, but for single counters that must not be lost.
        run.inventory.gold = 99;
        run.player1.hp = 1;
        // The first number is handed out after the checkpoint. The reloaded game must go on with
        // 2, since giving 1 again would repeat a number, while the gold of 99 and the hp of 1 are
        // dropped.
        Assert.Equal(1, save.AllocatePickupSpawnSeqForActiveRun());
        // The first game has to be done with the disk before the second one loads from it.
        game.Finish();

        using SavedGame next = new SavedGame(game.Disk).Load();
        Assert.Equal(asItWas, new WireJson().Write(next.Save.Runtime));
        Assert.True(next.Save.ActiveRun.runInProgress);
        Assert.Equal((Runs.Id, Runs.Seed), (next.Save.ActiveRun.runId, next.Save.ActiveRun.runSeed));
        Assert.Equal(mode, next.Save.CurrentGameMode);
        Assert.Equal(2, next.Save.AllocatePickupSpawnSeqForActiveRun());
    }

    [Fact]
    public void Another_mode_is_saved_as_it_began_with_what_was_paid_for_it()
    {
        using SavedGame game = new SavedGame().Load();
        Runs.Begin(game.Save, mode: GameModeType.GoldenGhoul);
        // Set after Begin, because its reset starts the progress anew, and before the checkpoint,
        // so that the key is part of what is saved as the beginning.
        game.Save.Progress.pendingEventRefundKeyAmount = 1;
        game.Save.SaveRuntimeCheckpointAtGateway(immediate: true);
        game.Save.Runtime.player1.hp = 5;
        game.Save.Progress.currentFloorInStage = 1;
        // Even this later checkpoint with RuntimeAlways leaves the file of such a run at its
        // beginning: hp 5 and floor 1 must not show up there.
        game.Save.SaveCheckpoint(SaveMode.RuntimeAlways, immediate: true);
        ActiveRunData run = game.OnDisk().activeRun;
        Assert.True(run.runInProgress);
        Assert.Equal(1, run.progress.pendingEventRefundKeyAmount);
        // The wound and the floor came later.
        Assert.Equal(0, run.player.currentHp);
        Assert.Equal(0, run.progress.currentFloorInStage);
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
        // The numbers differ from each other, so a value that lands in the wrong field is noticed.
        // Everything down to the content policy has to reach the file, but the start time, the
        // event count and the next find each do so in only one of the two cases.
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
        // From here on the values must stay out of the file, which keeps 1, false, 0 and 0 from
        // the checkpoint.
        run.runRewardMultiplier = 9;
        run.adReviveUsed = true;
        run.player.currentHp = 9;
        run.progress.currentFloorInStage = 9;
        if (isStart)
            game.Save.RefreshPersistedActiveRunServerSessionSnapshot("test");
        else
            game.Save.SyncPersistedActiveRunRuntimeState("test");
        // The sync calls decide what the persisted run holds. The file is read only after this
        // save, so the test makes no claim that they write by themselves.
        game.Save.SaveGame();
        ActiveRunData kept = game.OnDisk().activeRun;
        Assert.Equal(("run2", 1), (kept.runId, kept.runSeed));
        Assert.Equal(5, kept.continueUsedCount);
        Assert.Equal(6, kept.campaignObjectivePlayerHitCount);
        Assert.Equal(7, kept.karmaRng.seed);
        Assert.True(kept.stageBossDefeated && kept.continueUsed);
        Assert.Equal(8, Assert.Single(kept.owedKarmaChoiceLevels));
        Assert.Single(kept.karmaOfferSnapshots);
        Assert.Equal("policy", kept.runContentPolicy?.revision);
        // At the start the live values 2, 3 and 4 arrive as 2, 3 and 0; later they arrive as 0, 0
        // and 4.
        Assert.Equal(
            (startedAt, events, nextFind),
            (kept.runStartedAtTicks, kept.rngEventSeq, kept.nextPickupSpawnSeq)
        );
        // All else stays as it was at the last checkpoint.
        Assert.Equal(1, kept.runRewardMultiplier);
        Assert.False(kept.adReviveUsed);
        Assert.Equal(0, kept.player.currentHp);
        Assert.Equal(0, kept.progress.currentFloorInStage);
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
        run.player1.isUnhurtOver = true;
        // Fractions such as 0.05 have no exact binary form, so they also show that floats survive
        // the way through text.
        run.player1.revivalAttack = 0.05f;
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
        // The slot names the blessing added above by its instanceId, so that the board and the
        // list of blessings agree. Places 7 and 3 both lie within the 16 of a board of size 4.
        run.bingo[7] = "b";
        run.cursedSlots[3] = true;
        run.karmaLevelPoints = 6;
        run.karmaGaugePoints = 0.25f;
        run.playSeconds = 321;
    }
}
