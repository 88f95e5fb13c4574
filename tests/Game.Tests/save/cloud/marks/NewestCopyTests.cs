using Xunit;

/// <summary>What a device remembers of its copies, also when an earlier version has written that down.</summary>
public sealed class NewestCopyTests : IDisposable
{
    /// <summary>A camp, as earlier versions have written it. Below is what they then knew of its copy.</summary>
    const string Camp = """
        "progress":{"currentStage":6,"campBlessSeed":9,"campRunStartBlessSeed":4,"campReturnedFromDungeonThisRun":true,
        "pendingNormalRunCampBlessing":{"instanceId":"a","itemId":1001,"customStateValue":0.5},
        "pendingNormalRunCampBlessingBoardSize":4,"pendingCampPriorityBlessItemIds":[7,5],
        "paidCampPriorityBlessItemIds":[7]},"player":{"ownedBlessings":[{"instanceId":"b","itemId":1002}],
        "bingoBoard3x3":["b"],"cursedSlots3x3":[false,true]},"inventory":{"karmaShopPermHp":2}
        """;
    const string CampMark = "60c83bb0bf042ca0 here/1,here/4 3/5a3c7dddcf91e1de/7";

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
    [InlineData(Camp, CampMark, "\"campBlessSeed\":9>\"campBlessSeed\":8", false, 8)]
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
                + "default."
        );
        SaveMerge.MergeIncomingSnapshotWithAuthorityGuard(here, there, keepsRunEnd: true);
        Assert.Equal(
            (kept, 0, 0),
            (
                there.activeRun.progress.campBlessSeed,
                there.activeRun.inventory.karmaShopPermHp,
                there.activeRun.progress.paidCampPriorityBlessItemIds.Count
            )
        );
        // From then on, only normal runs are counted, and only those that are over.
        Assert.Equal($"{mark.Split(' ')[0]} there/1 n2/607d4f989fb3ea9f", there.local.serverCopy.run);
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
