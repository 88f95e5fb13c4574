/*
 * Brings a player home to the camp and checks when the daily gift board opens by itself, and in
 * what order it, the reward and the news follow one another. Each test starts a driver with news
 * switched on, lets ComeHome wait until he may walk about, and then runs DailyGiftPreloadItem,
 * whose end is the moment the server has answered. After that the test only steps game time,
 * presses what the player would press and looks at which popup is open. The order matters: with
 * the preload before ComeHome, nobody would be walking about yet when the answer comes.
 */
using OutGame.Boot;
using Server;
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
        // He can walk already, but the arrival isn't over, since the gifts are still to come.
        Assert.False(driver.Find<CampArrivalFlowManager>().IsIdle);
        driver.Ask(_ => new DailyGiftPreloadItem().RunAsync());
        // Read after the preload has ended, so the second allowed below covers only the way from
        // the answer to the open board.
        double answered = driver.Game.Clock.RealTime;
        driver.StepUntil(static () => Popups.Get<DailyGiftPopup>().IsOpen, 3);
        Assert.InRange(driver.Game.Clock.RealTime - answered, 0, 1);
        // ComeHome returned with this check false, so it is the board that has paused the game.
        Assert.True(play.InGamePlayPauseCheck());
        // Closed without taking it, nothing is lost: its door stays.
        driver.Run(0.5f);
        driver.Press(Engine.Key.Escape);
        // The next season's board follows although nothing was claimed on the one before.
        driver.StepUntil(static () => Shows(DailyAttendanceSeasonIds.DudiWelcome), 3);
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
        // Twice as long as the board may take in the test above, so a closed board here is one
        // that waits, not one that is late.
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
        // Only the claim is slowed by the delay below. The other calls answer as usual.
        driver.Server.Troubled = ["dailyClaimReward"];
        driver.Server.DelaySeconds = 1.5;
        RewardPopup reward = Popups.Get<RewardPopup>();
        NoticePopupUI news = Popups.Get<NoticePopupUI>();
        DailyGiftPopup board = Popups.Get<DailyGiftPopup>();
        // The order of this list is the order in which the boards must come.
        foreach (string season in (string[])[DailyAttendanceSeasonIds.Normal, DailyAttendanceSeasonIds.DudiWelcome])
        {
            driver.StepUntil(() => Shows(season), 4);
            driver.Run(0.5f);
            driver.Click(board.skipButton);
            // Ends with whichever popup opens first, so one that jumps the queue fails the
            // comparison below instead of going unseen.
            driver.StepUntil(() => reward.IsOpen || board.IsOpen || news.IsOpen, 5);
            driver.Run(0.5f);
            Assert.Equal((true, false, false), (reward.IsOpen, board.IsOpen, news.IsOpen));
            driver.Click(reward.confirmButton);
        }
        // It follows at once: in a pause the player would think that he may walk about.
        driver.Run(0.1f);
        Assert.True(news.IsOpen);
    }

    /// <summary>It is a file of ten days, and nothing else knows of it.</summary>
    [Fact]
    public void A_new_season_comes_before_the_usual_gift_and_is_paid_too()
    {
        const string Season = "daily_snow";
        using var folder = new TestFolder();
        string home = ContentFolder.Find();
        // The new season joins a full copy of the content, and the real folder stays as it is.
        foreach (string file in Directory.EnumerateFiles(home, "*.json", SearchOption.AllDirectories))
        {
            string copy = folder[Path.GetRelativePath(home, file)];
            Directory.CreateDirectory(Path.GetDirectoryName(copy)!); // Each lies in a folder.
            File.Copy(file, copy);
        }
        File.WriteAllText(
            folder[$"gifts/{Season}.json"],
            $$"""
            { "priority": 3, "days": [{{string.Join(
                ", ",
                Enumerable.Repeat("""{ "item": "StarGem", "count": 70 }""", 10)
            )}}] }
            """
        );
        using GameDriver driver = GameDriver.Start(
            "1.Game",
            tellsNews: true,
            server: new OwnServer(content: ServerContent.Read(folder.FullPath))
        );
        ComeHome(driver);
        driver.Ask(_ => new DailyGiftPreloadItem().RunAsync());
        DailyGiftPopup board = Popups.Get<DailyGiftPopup>();
        driver.StepUntil(static () => Shows(Season), 4);
        driver.Run(0.5f);
        // The slots are shared by the seasons, and those beyond the tenth day are switched off.
        Assert.Equal(10, board.daySlots.Count(static day => day.Object.IsActive));
        driver.Click(board.daySlots.First().claimButton);
        RewardPopup reward = Popups.Get<RewardPopup>();
        driver.StepUntil(() => reward.IsOpen, 5);
        // The claim is kept under the id from the file name, for which there is no constant.
        Assert.True(DailyService.HasSessionClaimedToday(Season));
        driver.Run(0.5f);
        driver.Click(reward.confirmButton);
        driver.StepUntil(static () => Shows(DailyAttendanceSeasonIds.Normal), 4);
        // The slots that the short season had hidden are back for the fourteen days of the usual
        // one.
        Assert.Equal(14, board.daySlots.Count(static day => day.Object.IsActive));
    }

    /// <summary>
    /// One popup serves the seasons in turn, so being open doesn't tell whose board it is.
    /// </summary>
    static bool Shows(string season) =>
        Popups.Get<DailyGiftPopup>() is { IsOpen: true } board && board.Controller.boundSeasonId == season;

    /// <summary>
    /// Steps until the camp stands, no transition runs, the arrival no longer holds him and nothing
    /// pauses the game. Without the last condition a test couldn't tell a pause made by the board.
    /// </summary>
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
