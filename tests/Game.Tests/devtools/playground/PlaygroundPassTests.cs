using Xunit;

public sealed class PlaygroundPassTests
{
    /// <summary>The server accepts no victory so soon after the start, so the screen asks again and again.</summary>
    [Fact]
    public void Nobody_asks_for_a_victory_after_the_screen_is_gone()
    {
        using var driver = GameDriver.Start("playground-pass", isDeveloper: true, server: new OwnServer());
        driver.SignInWithPurse();
        PlaygroundPass screen = driver.Find<PlaygroundPass>();
        screen.stage.Press();
        driver.StepUntil(() => Asked() > 1, maxSeconds: 10);
        screen.Object.Destroy();
        driver.Run(1);
        int before = Asked();
        driver.Run(3);
        Assert.Equal(before, Asked());

        int Asked() => driver.Server.Calls.Count(static call => call.Function == "gameCampaignConfirmClear");
    }
}
