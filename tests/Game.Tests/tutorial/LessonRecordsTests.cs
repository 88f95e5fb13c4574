/*
 * Checks that two facts about a player's lessons, that he skipped the first ones and that the
 * lesson of his first defeat has begun, reach both save and server. Each test has a signed-in game
 * of its own, stepped until play is no longer paused. The server is asked by setting a mark again:
 * `changed` is false if it had it already.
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
        _driver.StepUntil(() => !Play.InGamePlayPauseCheck(), 15);
    }

    GameManager Play => _driver.Find<GameManager>();
    SaveLoadDataManager Save => _driver.Find<SaveLoadDataManager>();

    public void Dispose() => _driver.Dispose();

    [Fact]
    public void Who_skips_the_first_lessons_is_in_the_camp_and_server_and_save_know_it()
    {
        Play.SkipTutorialAndStartPrison();
        Assert.Equal((false, false), (Play.onTransition, Save.Server.tutorialDone)); // There are no lessons in the camp.
        Save.Progress.currentStage = StageType.Tutorial;
        Play.SkipTutorialAndStartPrison();
        _driver.StepUntil(() => Save.Server is { tutorialDone: true, karmaTutorialDone: true } && !Play.InGamePlayPauseCheck(), 10);
        _driver.Run(1);
        Assert.Equal((StageType.Camp, false), (Save.CurrentStage, _driver.Ask(BackendClients.Save.SetKarmaTutorialDoneAsync).changed));
    }

    [Fact]
    public void The_lesson_of_the_first_defeat_begins_once()
    {
        Play.LessonRecords.BeginDeathLesson();
        Assert.True(Save.IsDeathTutorialStarted);
        // The save knows at once, but the request to the server needs this second to arrive.
        _driver.Run(1);
        Assert.False(_driver.Ask(BackendClients.Save.SetDeathTutorialStartedAsync).changed);
    }
}
