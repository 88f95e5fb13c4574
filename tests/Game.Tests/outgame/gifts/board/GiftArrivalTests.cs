using OutGame.Boot;
using Xunit;

/// <summary>Somebody who has played before stands in his camp sooner than the server has answered.</summary>
public sealed class GiftArrivalTests
{
    [Fact]
    public void The_board_comes_with_the_answer_and_he_walks_about_until_then()
    {
        using GameDriver driver = GameDriver.Start("1.Game", tellsNews: true);
        GameManager play = ComeHome(driver);
        driver.Run(1);
        Assert.False(driver.Find<CampArrivalFlowManager>().IsIdle);
        driver.Ask(_ => new DailyGiftPreloadItem().RunAsync());
        double answered = driver.Game.Clock.RealTime;
        driver.StepUntil(static () => Popups.Get<DailyGiftPopup>().IsOpen, 3);
        Assert.InRange(driver.Game.Clock.RealTime - answered, 0, 1);
        Assert.True(play.InGamePlayPauseCheck());
        // Closed without taking it, nothing is lost: its door stays.
        driver.Run(0.5f);
        driver.Press(Engine.Key.Escape);
        driver.StepUntil(static () => Popups.Get<DailyGiftDudiPopup>().IsOpen, 3);
    }

    /// <summary>A board that came over it would take his next press.</summary>
    [Fact]
    public void The_board_waits_for_whoever_has_opened_something_meanwhile()
    {
        using GameDriver driver = GameDriver.Start("1.Game", tellsNews: true);
        ComeHome(driver);
        Popups.Get<EquipUI>().Open();
        driver.Run(0.5f);
        driver.Ask(_ => new DailyGiftPreloadItem().RunAsync());
        driver.Run(2);
        Assert.False(Popups.Get<DailyGiftPopup>().IsOpen);
        Popups.Get<EquipUI>().Close();
        driver.Run(0.1f);
        Assert.True(Popups.Get<DailyGiftPopup>().IsOpen);
    }

    /// <summary>The gold button closes a board at once, and the answer takes its time.</summary>
    [Fact]
    public void What_the_gold_button_brings_is_seen_before_anything_else_opens()
    {
        using GameDriver driver = GameDriver.Start("1.Game", tellsNews: true);
        ComeHome(driver);
        driver.Ask(_ => new DailyGiftPreloadItem().RunAsync());
        driver.Server.Troubled = ["dailyClaimReward"];
        driver.Server.DelaySeconds = 1.5;
        RewardPopup reward = Popups.Get<RewardPopup>();
        PopupUI[] order = [Popups.Get<DailyGiftPopup>(), Popups.Get<DailyGiftDudiPopup>(), Popups.Get<NoticePopupUI>()];
        for (int i = 0; i < order.Length - 1; i++)
        {
            driver.StepUntil(() => order[i].IsOpen, 4);
            driver.Run(0.5f);
            driver.Click(((DailyGiftPopup)order[i]).skipButton);
            driver.StepUntil(() => reward.IsOpen || order[i + 1].IsOpen, 5);
            driver.Run(0.5f);
            Assert.Equal((true, false), (reward.IsOpen, order[i + 1].IsOpen));
            driver.Click(reward.confirmButton);
        }
        // It follows at once: in a pause the player would think that he may walk about.
        driver.Run(0.1f);
        Assert.True(order[^1].IsOpen);
    }

    static GameManager ComeHome(GameDriver driver)
    {
        driver.SignIn();
        GameManager play = driver.Find<GameManager>();
        driver.StepUntil(
            () =>
                play is { CurrentState: GameManager.GameState.Camp, onTransition: false, Arrival.Hold.IsHeld: false }
                && !play.InGamePlayPauseCheck(),
            20
        );
        driver.Find<SaveLoadDataManager>().Server.deathCount = 10;
        return play;
    }
}
