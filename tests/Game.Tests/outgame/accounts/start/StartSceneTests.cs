using Engine;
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
        driver.StepUntil(
            () => GameManager.Instance is { CurrentState: GameManager.GameState.Camp, onTransition: false },
            maxSeconds: 10
        );
        driver.FinishSaving();
        Assert.Equal("1.Game", StartScene.Choose(disk));
    }

    /// <summary>Nobody waits for the gate, whatever has become of it.</summary>
    [Fact]
    public void His_camp_stands_as_early_as_without_a_gate()
    {
        double? first = null;
        foreach (string gate in new[] { "none", "quick", "slow", "broken", "away" })
        {
            using GameDriver driver = GameDriver.Start("1.Game");
            driver.Server.DelaySeconds = gate == "slow" ? 4 : 0;
            driver.Server.IsRefusing = gate == "broken";
            driver.Server.IsCut = gate == "away";
            if (gate != "none")
                StartupGateRuntimeMonitor.AskBesideGame().Watch("startup gate");
            driver.StepUntil(
                () =>
                    TransitionCanvasManager.Instance is { IsCovered: false }
                    && GameManager.Instance is { CurrentState: GameManager.GameState.Camp, onTransition: false },
                maxSeconds: 10
            );
            Assert.Equal(first ??= driver.Game.Clock.RealTime, driver.Game.Clock.RealTime);
        }
    }
}
