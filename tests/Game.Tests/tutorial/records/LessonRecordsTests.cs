/*
 * Signs in to a driven game and checks how finished or skipped lessons reach the server, and what
 * is kept for a later try. Each test gets its own game from the constructor. A lesson is finished
 * through LessonRecords, time passes for the calls to go out, and then the save, the stored text
 * "tutorial_untold" or the server itself is asked.
 */
using Engine;
using OutGame.Backend;
using Xunit;

public sealed class LessonRecordsTests : IDisposable
{
    readonly GameDriver _driver = GameDriver.Start("1.Game");

    public LessonRecordsTests()
    {
        _driver.SignIn();
        _driver.WaitForPlay();
    }

    GameManager Play => _driver.Find<GameManager>();
    SaveLoadDataManager Save => _driver.Find<SaveLoadDataManager>();

    public void Dispose() => _driver.Dispose();

    [Fact]
    public void Who_skips_the_first_lessons_is_in_the_camp_and_server_and_save_know_it()
    {
        Play.SkipTutorialAndStartPrison();
        // The camp has no first lessons to skip.
        Assert.Equal((false, false), (Play.onTransition, Save.Server.tutorialDone));
        // The same call as above takes effect once the stage is the tutorial.
        Save.Progress.currentStage = StageType.Tutorial;
        Play.SkipTutorialAndStartPrison();
        _driver.StepUntil(
            () => Save.Server is { tutorialDone: true, karmaTutorialDone: true } && !Play.InGamePlayPauseCheck(),
            10
        );
        _driver.Run(1);
        Assert.True(Game.Own<UntaughtPresses>().Has(UntaughtPresses.Press.Hold));
        // The server answers that nothing changed, so it had the record already.
        Assert.Equal(
            (StageType.Camp, false),
            (Save.CurrentStage, _driver.Ask(BackendClients.Save.SetKarmaTutorialDoneAsync).changed)
        );
    }

    [Fact]
    public void A_lesson_that_only_a_newer_version_knows_holds_up_no_other()
    {
        KeyValueStore store = Game.Of<KeyValueStore>();
        // Two names parted by a space: "first" can be told and goes, "dancing" is unknown and must
        // stay.
        store.SetText("tutorial_untold", "dancing first");
        Play.LessonRecords.Untold.Resume();
        _driver.Run(1);
        Assert.Equal("dancing", store.GetText("tutorial_untold"));
    }

    [Fact]
    public void The_server_can_be_told_of_every_lesson()
    {
        Play.LessonRecords.FinishAll();
        _driver.Run(2);
        Assert.Equal("", Game.Of<KeyValueStore>().GetText("tutorial_untold"));
    }

    [Fact]
    public void The_lesson_of_the_first_defeat_begins_once()
    {
        Play.LessonRecords.Finish(TaughtLesson.Defeat);
        Assert.True(Save.IsDeathTutorialStarted);
        _driver.Run(1);
        Assert.False(_driver.Ask(BackendClients.Save.SetDeathTutorialStartedAsync).changed);
    }

    [Fact]
    public void A_mailbox_that_could_not_be_read_is_looked_into_again_for_the_letter()
    {
        _driver.Run(2);
        // Without this the letters could come from the cache, and no call would be counted.
        MailService.InvalidateInboxCachePublic();
        _driver.Server.Refuse("mailListMailbox");
        Play.LessonRecords.Finish(TaughtLesson.Waking);
        _driver.StepUntil(() => Reads() > 0, 5);
        _driver.Server.IsRefusing = false;
        // Calls are counted up to here, so the next wait ends at a new try and not at the refused
        // one.
        int refused = Reads();
        _driver.StepUntil(() => Reads() > refused, 5);

        int Reads() => _driver.Server.Calls.Count(static call => call.Function == "mailListMailbox");
    }
}
