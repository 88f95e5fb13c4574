using OutGame.Boot;
using Xunit;

/// <summary>Somebody who has played before stands in his camp sooner than the server has answered.</summary>
public sealed class GiftArrivalTests
{
    [Fact]
    public void The_board_comes_with_the_answer_and_he_walks_about_until_then()
    {
        using GameDriver driver = GameDriver.Start("1.Game", tellsNews: true);
        driver.SignIn();
        GameManager play = driver.Find<GameManager>();
        driver.StepUntil(() => play is { CurrentState: GameManager.GameState.Camp, onTransition: false, Arrival.Hold.IsHeld: false } && !play.InGamePlayPauseCheck(), 20);
        driver.Run(1);
        Assert.False(driver.Find<CampArrivalFlowManager>().IsIdle);
        driver.Ask(async _ => { await new DailyGiftPreloadItem().RunAsync(); return true; });
        double answered = driver.Game.Clock.RealTime;
        driver.StepUntil(static () => Popups.Get<DailyGiftPopup>().IsOpen, 3);
        Assert.InRange(driver.Game.Clock.RealTime - answered, 0, 1);
        Assert.True(play.InGamePlayPauseCheck());
        // Closed without taking it, nothing is lost: its door stays.
        driver.Run(0.5f);
        driver.Press(Engine.Key.Escape);
        driver.StepUntil(static () => Popups.Get<DailyGiftDudiPopup>().IsOpen, 3);
    }
}
