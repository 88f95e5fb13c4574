using Engine;
using Xunit;

public sealed class LessonGatewayTests : IDisposable
{
    readonly GameDriver _driver = GameDriver.Start("1.Game");

    GameManager Play => _driver.Find<GameManager>();
    ServerAuthorityData Known => _driver.Find<SaveLoadDataManager>().Server;
    TransitionCanvasManager Covers => _driver.Find<TransitionCanvasManager>();

    public LessonGatewayTests()
    {
        _driver.SignIn();
        _driver.StepUntil(() => Play is { CurrentState: GameManager.GameState.Camp, onTransition: false }, 10);
        Covers.EnsureFadeCover();
    }

    public void Dispose() => _driver.Dispose();

    [Fact]
    public void The_camp_opens_when_the_server_knows_of_the_lessons()
    {
        RoomController? before = Play.CurrentRoom;
        Play.Run(Play.Lessons.Co_TutorialDoneGatewayThenCampEnter());
        _driver.StepUntil(() => Known.tutorialDone && !Covers.IsCovered, 10);
        Assert.NotSame(before, Play.CurrentRoom);
        _driver.StepUntil(() => !Play.InGamePlayPauseCheck(), 3);
    }

    [Fact]
    public void Who_wakes_up_after_his_first_defeat_is_spared_the_news()
    {
        _driver.Game.Add<INoticeBoard>(new Unread());
        Covers.Uncover(TransitionType.Fade);
        Routine entry = Play.Run(Play.Lessons.Co_CampEntryAfterDeathTutorial());
        _driver.StepUntil(() => entry.HasEnded && Play.Arrival.Hold.IsHeld, 1);
        _driver.StepUntil(() => !Play.InGamePlayPauseCheck() && _driver.Find<CampArrivalFlowManager>().IsIdle, 5);
    }

    [Fact]
    public void Without_a_server_the_player_may_try_again_behind_the_cover()
    {
        _driver.Server.IsCut = true;
        Play.Run(Play.Lessons.Co_TutorialDoneGatewayThenCampEnter());
        Button again = Covers.networkReconnectRetryButton!; // Part of its template.
        _driver.StepUntil(() => again.IsActive, 200);
        Assert.Equal((false, true), (Known.tutorialDone, Covers.IsCovered));
        _driver.Server.IsCut = false;
        _driver.Click(again);
        _driver.StepUntil(() => Known.tutorialDone && !Covers.IsCovered, 20);
        Assert.False(again.IsActive);
    }

    sealed class Unread : INoticeBoard
    {
        public System.Collections.IEnumerator Co_OpenAutomaticallyAndWaitUntilClosed() => throw new InvalidOperationException("Nobody wants to read that now.");
        public void Close() { }
    }
}
