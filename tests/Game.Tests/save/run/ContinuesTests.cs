/*
 * Checks when a run may go on after its end and what the save holds while it waits. The
 * constructor begins a run, and most tests then follow one order: Take sets it aside,
 * ResetRunProgress may clear the active run, TryBegin uses up a continue or refuses, and PutBack
 * makes the run active again. Until then a snapshot for the file still contains the waiting run.
 * The last test covers altar offers in the form of older saves.
 */
using Xunit;

public sealed class ContinuesTests : IDisposable
{
    readonly GameDriver _driver = GameDriver.Start("ground");
    readonly SaveLoadDataManager _save;

    public ContinuesTests()
    {
        _save = _driver.Find<SaveLoadDataManager>();
        _save.InitializeFromLocal();
        Runs.Begin(_save);
    }

    /// <summary>
    /// Looked up at each use, so it follows when a reset or PutBack changes the active run.
    /// </summary>
    ActiveRunData Run => _save.ActiveRun;

    public void Dispose() => _driver.Dispose();

    /// <summary>
    /// A normal run has one continue, and continueUsed alone uses it up, even with a count of 0. A
    /// classic run goes by the count: after 1 there are 2 left, and after 5 there are 0, not fewer.
    /// GoldenGhoul has none.
    /// </summary>
    [Theory]
    [InlineData(GameModeType.Normal, 0, false, 1)]
    [InlineData(GameModeType.Normal, 0, true, 0)]
    [InlineData(GameModeType.Normal, 1, true, 0)]
    [InlineData(GameModeType.Classic, 1, true, 2)]
    [InlineData(GameModeType.Classic, 5, true, 0)]
    [InlineData(GameModeType.GoldenGhoul, 0, false, 0)]
    public void Each_mode_says_how_often_a_run_goes_on(GameModeType mode, int used, bool wasUsed, int left)
    {
        Run.progress.gameMode = mode;
        Run.continueUsedCount = used;
        Run.continueUsed = wasUsed;
        Assert.Equal((left, left > 0), (Continues.Left(Run), Continues.MayGoOn(Run)));
        _save.Continues.Take();
        // TryBegin must refuse in just those cases where Left gives 0.
        Assert.Equal(left > 0, _save.Continues.TryBegin());
        _save.Continues.PutBack();
        if (left > 0)
            Assert.Equal((left - 1, true), (Continues.Left(Run), Run.continueUsed));
    }

    [Fact]
    public void Only_a_run_with_a_name_and_a_room_goes_on()
    {
        // Each step spoils one condition and mends it before the next, so that every refusal has a
        // single cause. A missing id stops a normal run but not a classic one.
        string name = Run.runId;
        Run.runId = "";
        Assert.False(Continues.MayGoOn(Run));
        Run.progress.gameMode = GameModeType.Classic;
        Assert.True(Continues.MayGoOn(Run));
        Run.runId = name;
        Run.progress.gameMode = GameModeType.Normal;
        Run.progress.currentFloorInStage = 2;
        Assert.False(Continues.MayGoOn(Run)); // The stage has only two rooms.
        Run.progress.currentFloorInStage = 1;
        Run.progress.currentStage = StageType.Tutorial;
        Assert.False(Continues.MayGoOn(Run));
        Run.progress.currentStage = StageType.Prison;
        Run.runInProgress = false;
        Assert.False(Continues.MayGoOn(Run));
    }

    [Fact]
    public void What_the_account_wins_while_a_run_waits_stays()
    {
        _save.Continues.Take();
        _save.ResetRunProgress(saveNow: false, startFloor: 1, keepKarma: false, karmaShopHubZeroRunCurrency: true);
        // Won after the run was set aside. PutBack may bring back the run, but not the account as
        // it was at Take.
        _save.Server.starGem += 7;
        int gems = _save.Server.starGem;
        Assert.True(_save.CreateGameDataSnapshot().activeRun.runInProgress); // The file keeps it.
        Assert.True(_save.Continues.TryBegin());
        // The used continue is in the snapshot even before PutBack, so a game that is closed in
        // between doesn't get it back on loading.
        Assert.True(_save.CreateGameDataSnapshot().activeRun.continueUsed);
        _save.Continues.PutBack();
        Assert.Equal((gems, true, null), (_save.Server.starGem, Run.runInProgress, _save.Continues.Waiting));
    }

    [Fact]
    public void What_a_newer_version_has_saved_outlives_a_run_that_goes_on()
    {
        // Cuts the opening brace off the written save and puts another in front with "moons", a
        // member that stands for something this version doesn't know. It must survive reading,
        // Take, PutBack and writing.
        GameSaveData newer = _save.Text.Read("""{"moons":2,""" + _save.Text.Write(_save.CurrentGameData)[1..]);
        _save.RestoreGameDataSnapshot(newer, validate: false);
        _save.Continues.Take();
        Assert.True(_save.Continues.TryBegin());
        _save.Continues.PutBack();
        Assert.Contains("\"moons\":2", _save.Text.Write(_save.CurrentGameData), StringComparison.Ordinal);
    }

    [Fact]
    public void A_run_that_waits_goes_with_its_save()
    {
        _save.Continues.Take();
        // The waiting run has to go as well, or the next snapshot would write it into the fresh
        // save as a run in progress.
        _save.ResetLocalToDefault(validate: true, writeToDisk: false);
        Assert.False(_save.CreateGameDataSnapshot().activeRun.runInProgress);
    }

    [Fact]
    public void A_new_run_is_saved_though_an_old_one_still_waits()
    {
        _save.Continues.Take();
        Assert.False(_save.CanSave);
        _save.ResetRunProgress(saveNow: false, startFloor: 0, keepKarma: false, karmaShopHubZeroRunCurrency: false);
        Run.runId = "new";
        // BeginRun lets go of the old run. If it still waited, saving would stay blocked and the
        // snapshot could hold the old run instead of "new".
        _save.BeginRun();
        Assert.Equal((true, "new"), (_save.CanSave, _save.CreateGameDataSnapshot().activeRun.runId));
    }

    [Fact]
    public void Offers_of_older_saves_become_whole_ones_once()
    {
        // Keys and item ids belong together by position. "a" gets 1101, the empty key gives no
        // offer although 1102 stands beside it, and "b" has no id, so one offer remains of three
        // keys.
        RoomMinimalSave room = new()
        {
            floorIndex = StageManager.GetStableRoomSaveKeyForLinearFloor(0, Run.progress),
            altarBlessCommitObjectKeys = ["a", "", "b"],
            altarBlessCommitItemIds = [1101, 1102],
        };
        Run.progress.rooms.Add(room);
        OldAltarOffers.Renew(_save);
        // The second call must find nothing left to convert, or there would be two offers and
        // Single would fail.
        OldAltarOffers.Renew(_save);
        AltarBlessOfferSave offer = Assert.Single(room.altarBlessOffers);
        Assert.Equal(
            ("a", 1101, 0, false),
            (offer.objectKey, offer.blessing?.itemId, offer.stateVersion, offer.resolved)
        );
    }
}
