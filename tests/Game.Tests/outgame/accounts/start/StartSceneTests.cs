/*
 * Checks which scene a start chooses from the files on the disk, and that asking the startup gate
 * doesn't delay the camp, however the line or the server behaves.
 */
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
        driver.StepUntil(() => Whereabouts.IsInCamp, maxSeconds: 10);
        // The choice is made from what lies on the disk, so everything has to be written before it
        // is made again.
        driver.FinishSaving();
        Assert.Equal("1.Game", StartScene.Choose(disk));
    }

    /// <summary>Nobody waits for the gate, whatever has become of it.</summary>
    [Theory]
    [InlineData(LineState.Calm, false)]
    [InlineData(LineState.Calm, true)]
    [InlineData(LineState.Slow, false)]
    [InlineData(LineState.Cut, false)]
    public void His_camp_stands_as_early_as_without_a_gate(LineState line, bool isRefusing)
    {
        // The times are compared exactly, on the game's own clock. On the slow line the answer
        // takes four seconds, so waiting for it even briefly would make the second number larger.
        double usual = SecondsToCamp(static _ => { });
        Assert.Equal(
            usual,
            SecondsToCamp(driver =>
            {
                driver.Server.Behave(line, slowSeconds: 4);
                driver.Server.IsRefusing = isRefusing;
                StartupGateRuntimeMonitor.AskBesideGame().Watch("startup gate");
            })
        );

        static double SecondsToCamp(Action<GameDriver> begin)
        {
            using GameDriver driver = GameDriver.Start("1.Game");
            begin(driver);
            driver.StepUntil(static () => Whereabouts.IsHome, maxSeconds: 10);
            return driver.Game.Clock.RealTime;
        }
    }
}
