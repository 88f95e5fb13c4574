using Xunit;

/// <summary>What a device remembers of its copies, also when an earlier version has written that down.</summary>
public sealed class NewestCopyTests : IDisposable
{
    /// <summary>
    /// A camp, as earlier versions have written it. Each field that these records had in the first one holds something,
    /// so that none can be left out of the fingerprint, or come into it. Below is what was then known of its copy.
    /// </summary>
    const string Camp = """
        "progress":{"currentStage":6,"currentStageIndex":1,"currentFloorInStage":2,"selectedNormalStageIndex":3,
        "currentStageData":{"stageNumber":1},"completedStageIndices":[1],"rooms":[{"stageNumber":1}],
        "selectedEventModeLevel":4,"selectedWaveModeChapterId":"c","pendingEventRefundMode":1,
        "pendingEventRefundKeyType":"k","pendingEventRefundKeyAmount":5,"pendingEventRefundAttemptId":"r",
        "currentEventAttemptId":"e","inSecretRoom":true,"secretRoomType":1,"secretRoomVisitId":6,
        "preparedSecretRoomType":2,"preparedSecretRoomEncounterId":7,"linearStageState":{"stageSeed":1},
        "classicRun":{"selectionSeed":1},"campBlessSeed":9,"campTempleBlessingConsumedThisCycle":true,
        "campRunStartBlessSeed":4,"campRunStartCursedSlots4x4":[true],"campRunStartCursedSlots3x3":[false,true],
        "campRunStartBingoSize":4,"pendingNormalRunCampBlessing":{"instanceId":"a","itemId":1001,"baseGrade":1,
        "activeTags":[1],"customStateValue":0.5,"maxHpRecovery":{"initialized":true,"maximumConstant":1,
        "maximumPercent":2},"sourceOfferKey":"k","fromKarmaShopResonanceGrant":true},
        "pendingNormalRunCampBlessingBoardSize":4,"pendingNormalRunCampBlessingQueue":[{"itemId":1003}],
        "campCurseRevealShownThisCycle":true,"campReturnedFromDungeonThisRun":true,
        "pendingCampPriorityBlessItemIds":[7,5],"paidCampPriorityBlessItemIds":[7],
        "pendingCampBossBlessingUnlockNotificationItemIds":[8],"campHubBingoPlacement":{"bingoSize":4}},
        "player":{"playerId":"h","playerType":1,"currentHp":1,"bingoClampedHp":2,"currentShield":3,"currentEnergy":4,
        "permanentStatPoints":5,"ownedBlessings":[{"instanceId":"b","itemId":1002}],
        "acquiredKarmaCards":[{"positiveId":"p","negativeId":"n","grade":1,"negativeDurationFloors":2,
        "negativeElapsedFloors":3,"negativePurified":true,"negativeLastProgressFloor":4}],"bingoBoard":["c"],
        "cursedSlots":[true],"bingoBoard3x3":["b"],"cursedSlots3x3":[false,true],"bingoSize":4,"isDefeated":true,
        "isReviveUsed":true},
        "inventory":{"gold":1,"keys":2,"pickaxes":3,"items":[{"itemId":1}],"stones":[{"itemId":2}],
        "karmaShopGrantGold":4,"karmaShopGrantKeys":5,"karmaShopGrantPickaxes":6,"karmaShopPermHp":7,
        "karmaShopPermAttack":8,"karmaShopPermDefence":9,"karmaShopPermCritRate":10,"karmaShopPermCritDamage":11,
        "karmaShopPermMoveSpeed":12,"karmaShopPermAttackSpeed":13,"karmaShopPermCooldown":14,"karmaShopPermRange":15,
        "karmaShopPermChargeTime":16,"karmaShopPermDamageReductionRate":17,"karmaShopPermCurseCount":18,
        "karmaShopPermShield":19,"karmaShopSessionShieldAmount":20,"karmaShopPendingResonanceStones":21,
        "karmaShopPendingCurseRemovals":22,"karmaShopSessionCursesRemovedCount":23}
        """;
    const string CampMark = "9f246547180ad9f0 here/1,here/4 3/e385f8c99241cefb/7",
        LaterCampMark = "9f246547180ad9f0 here/1,here/4 n2/e385f8c99241cefb/7";

    const string Run = """
        "runInProgress":true,"runId":"r1","runtimePlaySeconds":60,"continueUsedCount":1,
        "progress":{"currentFloorInStage":3}
        """;
    const string RunMark = "r1/3/60/1 here/4 3/607d4f989fb3ea9f";

    /// <summary>Merging asks the game for its records.</summary>
    readonly SavedGame _game = new SavedGame().Load();

    public void Dispose() => _game.Dispose();

    /// <summary>
    /// The other device has gone on from here and has used up all of it, or has ended the run. None of that comes back
    /// after the update, unless he has played on here since the copy.
    /// </summary>
    [Theory]
    [InlineData(Camp, CampMark, "", true, 0)]
    [InlineData(Camp, LaterCampMark, "", true, 0)]
    [InlineData(Camp, CampMark, "\"campBlessSeed\":9>\"campBlessSeed\":8", false, 8)]
    [InlineData(Camp, CampMark, "\"itemId\":1002>\"itemId\":1002,\"fromKarmaShopResonanceGrant\":true", false, 9)]
    [InlineData(Run, RunMark, "", true, 0)]
    [InlineData(Run, RunMark, "Seconds\":60>Seconds\":61", false, 0)]
    public void A_mark_from_before_an_update_still_fits(
        string run,
        string mark,
        string change,
        bool isLeftBehind,
        int kept
    )
    {
        if (change.Split('>') is [var before, var after])
            run = run.Replace(before, after, StringComparison.Ordinal);
        GameSaveData here = Read(
                $$$"""{"runCount":3,"normalRunCount":2,"serverCopy":{"device":"here","number":4,"run":"{{{mark}}}"}}""",
                run
            ),
            there = Read(
                """{"runCount":3,"normalRunCount":2,"serverCopy":{"device":"there","number":1,"from":"here/4"}}""",
                "\"progress\":{\"currentStage\":6}"
            );
        Assert.True(
            isLeftBehind == new Handover(here, there).IsLeftBehind,
            "The fingerprint of an old camp has changed. A new field of a run's records must be 0, false or empty by "
                + "default, and CampMerge and HazelsGoods must go on copying the same old fields."
        );
        new SaveMerge(here, there).IntoThere(keepsRunEnd: true);
        Assert.Equal(
            (kept, 0, 0, 0),
            (
                there.activeRun.progress.campBlessSeed,
                there.activeRun.inventory.karmaShopPermHp,
                there.activeRun.progress.paidCampPriorityBlessItemIds.Count,
                there.activeRun.player.ownedBlessings.Count
            )
        );
        // From then on, only normal runs are counted, and only those that are over.
        Assert.Equal($"{mark.Split(' ')[0]} there/1 n2/607d4f989fb3ea9f/s0", there.local.serverCopy.run);
    }

    /// <summary>
    /// Saves hold this form by now. If a later one has more values, <see cref="OldMarks"/> must read this one.
    /// </summary>
    [Fact]
    public void A_mark_tells_all_that_lay_ready()
    {
        var local = new LocalData { serverCopy = new() { run = "camp here/4 n2/goods/s3/7" } };
        CopiedThings things = NewestCopy.Of(local).Things;
        Assert.Equal((2, "goods", 3, 7), (things.Runs, things.Goods, things.Stones, Assert.Single(things.Blessings)));
    }

    /// <summary>Otherwise each new field of the save would make all marks unfit.</summary>
    [Fact]
    public void A_field_of_a_later_version_counts_once_it_holds_something()
    {
        string known = Fingerprint.Of(new Earlier { gold = 3 });
        Assert.Equal(known, Fingerprint.Of(new Later { gold = 3 }));
        Assert.NotEqual(known, Fingerprint.Of(new Later { gold = 4 }));
        Assert.NotEqual(known, Fingerprint.Of(new Later { gold = 3, laterBoard = [false, true] }));
    }

    static GameSaveData Read(string local, string run) =>
        new SaveText().Read($$$"""{"local":{{{local}}},"activeRun":{ {{{run}}} }}""");

    sealed class Earlier
    {
        public int gold;
    }

    sealed class Later
    {
        public string laterName = "";
        public int gold;
        public bool[] laterBoard = new bool[9];
        public Earlier laterPurse = new();
    }
}
