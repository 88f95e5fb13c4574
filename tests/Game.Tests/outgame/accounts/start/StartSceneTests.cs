using OutGame.Boot;
using Xunit;

public sealed class StartSceneTests
{
    [Fact]
    public void Who_has_played_here_begins_in_his_camp()
    {
        var disk = new ForgetfulFiles();
        Assert.Equal("0.Boot", StartScene.Choose(disk));
        using GameDriver driver = GameDriver.Start("1.Game", files: disk);
        driver.StepUntil(() => GameManager.Instance is { CurrentState: GameManager.GameState.Camp, onTransition: false }, maxSeconds: 10);
        driver.FinishSaving();
        Assert.Equal("1.Game", StartScene.Choose(disk));
    }
}
