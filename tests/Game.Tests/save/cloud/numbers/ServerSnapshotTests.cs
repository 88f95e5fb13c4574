/*
 * Feeds hand-made server answers to ServerSnapshot.Apply and checks which numbers of the local
 * save give way to them. The constructor loads the save, cuts the driver's server off, signs in
 * and stamps the save with Owner, so a test starts from numbers that were counted without the
 * server. The tests then change the shared Save and Server objects, apply an answer and compare.
 * The last argument of Apply is a uid; some tests pass null or a stranger there, to show what
 * counts without the right owner.
 */
using Engine;
using OutGame.Backend;
using Xunit;

/// <summary>What the server counts comes into the save of somebody who has played on without it.</summary>
public sealed class ServerSnapshotTests : IDisposable
{
    const string Owner = "somebody";

    readonly GameDriver _driver = GameDriver.Start("1.Game");

    public ServerSnapshotTests()
    {
        Save.InitializeFromLocal();
        // Cut before the sign-in, so that signing in already happens without the server. The test
        // of the floors lifts this and signs in again, because it has to ask the server at its
        // end.
        _driver.Server.IsCut = true;
        _driver.SignIn(Owner);
        // Stamped in memory only. The answers that are applied for Owner below then meet a save of
        // the same owner.
        Save.StampLocalOwnerUid(Owner, writeToDisk: false);
    }

    /// <summary>
    /// Both are looked up at each use, so a test reads the current object even if a load or an
    /// Apply has put another in its place.
    /// </summary>
    static SaveLoadDataManager Save => SaveLoadDataManager.Instance;
    static ServerAuthorityData Server => Save.Server;

    /// <summary>
    /// xUnit makes an instance of the class for each test and disposes it afterwards, so no test
    /// goes on with the driver of another.
    /// </summary>
    public void Dispose() => _driver.Dispose();

    [Fact]
    public void Lower_numbers_count_once_nothing_of_a_run_waits()
    {
        Server.highestNormalStageCleared = 4;
        Server.clearCount = 7;
        Server.classicChallengeLevel = 3;
        // A clear of this owner is still to be sent, so the lower numbers of the server may simply
        // lack it. While it waits, the answer changes nothing: 4, 7 and 3 stay, although it says
        // -5 and 2 and has the flag for the classic level.
        DurableOutboundQueue.Enqueue(
            new()
            {
                uid = Owner,
                type = QueueItemType.RunConfirmClear,
                idempotencyKey = "confirmClear:a",
                payloadJson = """{"runId":"a","clearedStageIndex":4}""",
            }
        );
        ServerSnapshot.Apply(Told(), appliesHighest: true, Owner);
        Assert.Equal(
            (4, 7, 3, true),
            (
                Server.highestNormalStageCleared,
                Server.clearCount,
                Server.classicChallengeLevel,
                StageManager.Instance.IsNormalStageSelectable(5)
            )
        );
        // With nothing waiting for this owner, the same answer lowers clearCount from 7 to 2 and
        // the classic level from 3 to 1. The answer sets only the flag for that level, and 1 comes
        // out. The highest stage stays 4, since appliesHighest is false.
        DurableOutboundQueue.RemoveWhere(Owner, _ => true);
        ServerSnapshot.Apply(Told(), appliesHighest: false, Owner);
        Assert.Equal((4, 2, 1), (Server.highestNormalStageCleared, Server.clearCount, Server.classicChallengeLevel));
        // Now the highest stage gives way too. The answer says -5, but -1 is what ends up in the
        // save.
        ServerSnapshot.Apply(Told(), appliesHighest: true, Owner);
        Assert.Equal(-1, Server.highestNormalStageCleared);

        // Makes a new answer for each call, so that one Apply can't influence the next through a
        // shared object.
        static SaveSnapshotResponse Told() =>
            new()
            {
                serverFields = new()
                {
                    highestNormalStageCleared = -5,
                    hasHighestNormalStageCleared = true,
                    runStats = new() { clearCount = 2, highestChapterCleared = -3 },
                    hasServerProgress = true,
                    hasClassicChallengeLevel = true,
                    hasHighestStardustCleared = true,
                    highestStardustCleared = -1,
                },
            };
    }

    /// <summary>Only this device has counted these floors.</summary>
    [Fact]
    public void Floors_that_the_server_never_heard_of_are_kept_and_told()
    {
        _driver.Server.IsCut = false;
        _driver.SignIn();
        // Both numbers are higher than those in the answer, which has 3 for level 2 and 2 for the
        // sewer. Level 1 and the prison are in the answer only.
        Save.BestFloors.RecordChallenge(2, 30);
        Save.BestFloors.Record(StageType.Sewer, 5);
        ServerSnapshot.Apply(
            new()
            {
                serverFields = new()
                {
                    hasServerProgress = true,
                    hasChallengeBestFloors = true,
                    challengeBestFloors =
                    [
                        new() { challengeLevel = 1, bestFloor1Based = 12 },
                        new() { challengeLevel = 2, bestFloor1Based = 3 },
                    ],
                    bestSurviveFloorsByStage =
                    [
                        new() { stageType = (int)StageType.Sewer, bestFloor1Based = 2 },
                        new() { stageType = (int)StageType.Prison, bestFloor1Based = 9 },
                    ],
                },
            },
            appliesHighest: true,
            Owner
        );
        // The higher floor wins for each entry by itself: 30 over 3 and 5 over 2 stay from here,
        // while 12 and 9 are taken over from the answer.
        Assert.Equal(
            (12, 30, 5, 9),
            (
                Save.GetChallengeBestFloor(1),
                Save.GetChallengeBestFloor(2),
                Save.BestFloors.Of(StageType.Sewer),
                Save.BestFloors.Of(StageType.Prison)
            )
        );
        // The server is told in the course of the game's steps, so it is asked again until it
        // lists floor 30 for level 2. An answer that is null or has no serverFields counts as not
        // yet.
        SaveSnapshotResponse? known = null;
        _driver.StepUntil(
            () =>
                (known = _driver.Ask(_ => ServerSnapshot.FetchAsync()))?.serverFields?.challengeBestFloors.Exists(
                    best => best is { challengeLevel: 2, bestFloor1Based: 30 }
                ) == true,
            5
        );
    }

    [Fact]
    public void An_account_that_was_set_back_loses_the_run_of_before_and_no_later_one()
    {
        Save.BestFloors.Record(StageType.Sewer, 5);
        Begin("before");
        // Version 7 is new to this save. The run ends and loses its id, and the floors are
        // replaced instead of merged: the sewer falls from 5 to 1, unlike in the test above, where
        // the higher one stays. It works with null as uid.
        ServerSnapshot.Apply(SetBack(7), appliesHighest: false, null);
        Assert.Equal(
            (false, "", 7, 1, 1),
            (
                Save.ActiveRun.runInProgress,
                Save.ActiveRun.runId,
                Server.adminProgressRollbackVersion,
                Save.BestFloors.Of(StageType.Sewer),
                Save.Local.bestSurviveFloorsByStage.Count
            )
        );
        Begin("later");
        // Version 7 is already noted in the save, so the same answer leaves a run alone that has
        // begun since.
        ServerSnapshot.Apply(SetBack(7), appliesHighest: false, null);
        Assert.Equal("later", Save.ActiveRun.runId);
        // An old copy of the save brings it back.
        Begin("before");
        // The version is the same as for the later run, and only the id differs. The run that was
        // taken away must therefore be known by its id, or an old copy could bring it back.
        ServerSnapshot.Apply(SetBack(7), appliesHighest: false, null);
        Assert.False(Save.ActiveRun.runInProgress);

        static void Begin(string run) => (Save.ActiveRun.runInProgress, Save.ActiveRun.runId) = (true, run);
    }

    [Fact]
    public void An_account_that_was_set_back_loses_an_interrupted_run_too()
    {
        Runs.Begin(Save);
        // Take comes before the reset, since the reset clears the active run. From here on the run
        // exists only in Continues, which the next assertion makes sure of.
        Save.Continues.Take();
        Save.ResetRunProgress(saveNow: false, startFloor: 1, keepKarma: false, karmaShopHubZeroRunCurrency: false);
        Assert.True(Save.Continues.IsNormalWaiting);
        // Clearing the active run wouldn't be enough here: the run that waits could still be put
        // back, with the progress of before.
        ServerSnapshot.Apply(SetBack(8), appliesHighest: false, null);
        Assert.Null(Save.Continues.Waiting);
    }

    [Fact]
    public void Lessons_count_wherever_they_were_learnt()
    {
        // One lesson is known here, one comes with the answer and one is known to neither. What
        // either side knows counts as learnt, even with the uid of a stranger.
        Server.tutorialDone = true;
        Server.campTutorialDone = false;
        Server.karmaTutorialDone = false;
        Server.highestNormalStageCleared = 0;
        ServerSnapshot.Apply(
            new() { serverFields = new() { tutorialFlags = new() { campTutorialDone = true } } },
            appliesHighest: false,
            "a stranger"
        );
        Assert.Equal((true, true, false), (Server.tutorialDone, Server.campTutorialDone, Server.karmaTutorialDone));
        // The player has played before there was karma, and is never taught it. The server learns both.
        ServerSnapshot.Apply(new() { serverFields = new() }, appliesHighest: false, Owner);
        // The lessons that the server hasn't heard of wait in the key value store as one text,
        // with spaces between their names.
        Assert.Equal(
            (true, "first camp karma"),
            (Server.karmaTutorialDone, Game.Of<KeyValueStore>().GetText("tutorial_untold"))
        );
        // Karma is given only once in this way. After it is set to false again, the same answer
        // leaves it false.
        Server.karmaTutorialDone = false;
        ServerSnapshot.Apply(new() { serverFields = new() }, appliesHighest: false, Owner);
        Assert.False(Server.karmaTutorialDone);
    }

    [Fact]
    public void Whoever_missed_karma_in_his_first_lessons_and_fell_is_still_taught_it()
    {
        _driver.Find<GameManager>().FirstLessons.Finish();
        Server.deathTutorialDone = true;
        // Applied twice, because the first answer must not leave anything behind that makes the
        // second one count karma as learnt.
        for (int times = 0; times < 2; times++)
            ServerSnapshot.Apply(new() { serverFields = new() }, appliesHighest: false, Owner);
        Assert.Equal((true, false), (Server.tutorialDone, Server.karmaTutorialDone));
    }

    /// <param name="version">How often the account was set back so far.</param>
    static SaveSnapshotResponse SetBack(long version) =>
        new()
        {
            serverFields = new()
            {
                adminProgressRollbackVersion = version,
                hasAdminProgressRollbackVersion = true,
                hasBestSurviveFloorsByStage = true,
                bestSurviveFloorsByStage = [new() { stageType = (int)StageType.Sewer, bestFloor1Based = 1 }],
            },
        };
}
