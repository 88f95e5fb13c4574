/*
 * Checks the save's data classes by themselves, without loading a game: their starting values, the
 * unlocking of modes, the conversion of stone options, the countdown of curses and the copying of
 * blessings. Most tests build one record, call its method and compare the fields. The test of the
 * mode tables also reads the content, to keep the stage numbers in the code and in the tables in
 * step. The copy test goes through the fields by reflection, so it covers fields added later.
 */
using System.Reflection;
using Server;
using Xunit;

public sealed class SaveRecordTests
{
    /// <summary>
    /// A member missing from a file keeps the value that its class starts with. Changing one of
    /// these defaults therefore changes how existing saves are read, not only new ones.
    /// </summary>
    [Fact]
    public void A_new_record_starts_with_the_values_that_old_files_rely_on()
    {
        var save = new GameSaveData();
        Assert.Equal(1, save.version);

        ServerAuthorityData server = save.server;
        Assert.Equal((90, 180), (server.equipmentGachaPityTarget, server.equipmentPickupEventTarget));
        // Stages count from 0, so 0 would mean that the first is cleared; -1 stands for none. The
        // indices below that start at -1 follow the same rule of nothing chosen or reached.
        Assert.Equal((-1, -1), (server.highestNormalStageCleared, server.highestChapterCleared));
        Assert.Equal((1, 1, 1), (server.goldenGhoulRewardLevel, server.classicChallengeLevel, server.stardustLevel));
        Assert.Equal("default", server.achievementCatalogId);
        Assert.Equal(
            (1, -1),
            (
                server.campaignProgress.schemaVersion,
                server.campaignProgress.legacyImportedNormalOneStarThroughStageIndex
            )
        );
        Assert.Equal(-1, new CampaignTrackProgress().highestClearedStageIndex);
        Assert.Equal((-1, 5), (new StoneSaveData().equipSlotIndex, new StoneSaveData().optionLocks.Length));

        ActiveRunData run = save.activeRun;
        Assert.Equal((-1, 1, 1f), (run.normalStageIndex, run.runRewardMultiplier, run.runRewardScale));
        Assert.Equal((-1, 3), (run.progress.selectedNormalStageIndex, run.progress.campRunStartBingoSize));
        // The two boards have their own lengths, 16 for four by four and 9 for three by three,
        // while the size starts at 3.
        Assert.Equal((3, 16, 9), (run.player.bingoSize, run.player.bingoBoard.Length, run.player.bingoBoard3x3.Length));
        Assert.Equal(-1, new KarmaOfferSnapshotData().selectedIndex);

        LocalData local = save.local;
        Assert.Equal((1f, 1f), (local.bgmVolume, local.sfxVolume));
        Assert.True(local.isBgmOn && local.isSfxOn && local.isVibrationOn);
        Assert.False(local.isNoticeOn || local.isNightEventNoticeOn);
        Assert.Equal(60, local.hiddenMineGoldenPickaxe);
    }

    [Theory]
    [InlineData(1, false, false)]
    [InlineData(2, true, false)]
    [InlineData(8, true, false)]
    [InlineData(9, true, true)]
    public void Cleared_stages_open_the_special_modes(int highest, bool goldenGhoul, bool classic)
    {
        // The classic mode starts open, so the cases below 9 prove that the refresh also closes a
        // mode which the cleared stages don't justify.
        var server = new ServerAuthorityData { highestNormalStageCleared = highest, classicModeUnlocked = true };
        server.RefreshEventModeUnlocks();
        Assert.Equal((goldenGhoul, classic), (server.goldenGhoulModeUnlocked, server.classicModeUnlocked));
    }

    /// <summary>The save counts stages from 0, the tables of the modes count them from 1.</summary>
    [Theory]
    [InlineData("golden-ghoul")]
    [InlineData("classic")]
    public void The_save_opens_a_mode_with_the_stage_of_its_table(string table)
    {
        var levels = SteadyContent.Read().Get<ModeLevels>(table);
        // With a mode open from stage 3, stage 2 is index 1 and must leave it closed, and stage 3
        // is index 2 and must open it. Testing both sides pins the exact limit.
        Assert.Equal((false, true), (IsOpenAfter(levels.fromStage - 2), IsOpenAfter(levels.fromStage - 1)));

        bool IsOpenAfter(int highest)
        {
            var server = new ServerAuthorityData { highestNormalStageCleared = highest };
            server.RefreshEventModeUnlocks();
            return levels.mode == GameModeType.Classic ? server.classicModeUnlocked : server.goldenGhoulModeUnlocked;
        }
    }

    /// <summary>
    /// The unknown stat 99 falls back to Hp while modifier, rarity and value are kept, so the
    /// option is not lost. The rarity also survives the way back as 5.
    /// </summary>
    [Fact]
    public void A_stone_option_of_an_unknown_stat_keeps_its_value()
    {
        StoneSubOption option = new StoneSubOptionSave
        {
            statType = 99,
            modifierType = 1,
            optionRarity = 5,
            value = 0.05f,
        }.ToRuntime();
        Assert.Equal(
            (StatType.Hp, ModifierType.Percent, ItemRarity.Mythic, 0.05f),
            (option.statType, option.modifierType, option.optionRarity, option.value)
        );
        Assert.Equal(5, StoneSubOptionSave.FromRuntime(option).optionRarity);
    }

    /// <summary>
    /// The first argument is the number of floors passed, the second the floor reached. The floor
    /// is remembered, so reporting floor 2 again adds nothing.
    /// </summary>
    [Fact]
    public void A_curse_wears_off_with_the_floors_and_none_counts_twice()
    {
        var card = new KarmaCardSaveData { negativeId = "slow", negativeDurationFloors = 3 };
        Assert.True(card.AdvanceNegativeFloor(1, 2));
        Assert.Equal((1, 2), (card.negativeElapsedFloors, card.negativeLastProgressFloor));
        Assert.False(card.AdvanceNegativeFloor(1, 2));
        // One of three floors has passed at floor 2. Floor 3 would make it two, so the curse still
        // holds; floor 4 would make it three, so it is over.
        Assert.True(card.IsNegativeActiveAtFloor(3));
        Assert.False(card.IsNegativeActiveAtFloor(4));

        // Two more floors bring the elapsed count from 1 to 3, the full duration, which marks the
        // curse as purified.
        Assert.True(card.AdvanceNegativeFloor(2, 5));
        Assert.Equal((3, true, false), (card.negativeElapsedFloors, card.negativePurified, card.HasActiveNegative));

        // A duration of 0 means without end, so there is nothing to advance and the call returns
        // false.
        var endless = new KarmaCardSaveData { negativeId = "slow" };
        Assert.False(endless.AdvanceNegativeFloor(1, 2));
        Assert.True(endless.IsNegativeActiveAtFloor(1000));
    }

    /// <summary>
    /// The result stays between 0 and the duration: 7 of 5 floors leaves 0, and -1 counts as none
    /// passed and leaves 5. Null, not 0, stands for a curse without a duration, as 0 would mean
    /// that it has worn off.
    /// </summary>
    [Theory]
    [InlineData(5, 7, 0)]
    [InlineData(5, -1, 5)]
    [InlineData(0, 1, null)]
    public void A_curse_counts_its_floors_down_to_none(int duration, int elapsed, int? left) =>
        Assert.Equal(
            left,
            new KarmaCardSaveData
            {
                negativeDurationFloors = duration,
                negativeElapsedFloors = elapsed,
            }.NegativeFloorsLeft
        );

    [Fact]
    public void A_copied_blessing_shares_nothing_and_misses_nothing()
    {
        // The fields hold values other than their defaults, because a field that the copy forgets
        // shows up only when its value differs from the default.
        var blessing = new BlessSaveData
        {
            instanceId = "a",
            itemId = 1001,
            baseGrade = 2,
            activeTags = [BlessTag.Time],
            customStateValue = 1.5f,
            maxHpRecovery = new()
            {
                initialized = true,
                maximumConstant = 10,
                maximumPercent = 0.1f,
            },
            sourceOfferKey = "altar",
            fromKarmaShopResonanceGrant = true,
        };
        // Files can hold empty places, whatever the list's type promises.
        BlessSaveData copy = Assert.Single(BlessSaveDataUtility.CloneList([null, blessing]));

        Assert.Equivalent(blessing, copy, strict: true);
        // Strings cannot change and may be shared; other objects must be separate. Two nulls count
        // as the same object, so a new field of a class type fails here until the blessing above
        // fills it in and the copy clones it.
        foreach (FieldInfo field in typeof(BlessSaveData).GetFields())
            if (field.FieldType.IsClass && field.FieldType != typeof(string))
                Assert.NotSame(field.GetValue(blessing), field.GetValue(copy));
    }
}
