/*
 * Writes karma points straight into the data of the run, pauses the clock and checks that the
 * gauge still moves to its new value, and that an owed choice shows it full.
 */
using Xunit;

public sealed class KarmaGaugeUITests : IDisposable
{
    readonly GameDriver _driver = GameDriver.Start("dim");

    public void Dispose() => _driver.Dispose();

    [Fact]
    public void It_fills_also_while_play_waits()
    {
        KarmaGaugeUIController gauge = _driver
            .Open<BattlePanelController>()
            .Object.GetInChildren<KarmaGaugeUIController>();
        KarmaManager karma = _driver.Manager<KarmaManager>();
        SaveLoadDataManager.RunRuntime run = _driver.Find<SaveLoadDataManager>().Runtime;
        (run.karmaLevelPoints, run.karmaGaugePoints) = (2, karma.Gauge.NeededAt(2) / 2);
        _driver.Game.Clock.Pause(this);
        karma.NotifyKarmaChanged();
        _driver.Run(gauge.animDuration / 2);
        Assert.InRange(gauge.slider.value, 0.2f, 0.3f);
        _driver.Run(gauge.animDuration);
        Assert.Equal((0.5f, "2"), (gauge.slider.value, gauge.gradeText.Value));
        // The points still stand at half; the choice owed for level 2 alone makes the gauge full.
        _driver.Find<SaveLoadDataManager>().ActiveRun.owedKarmaChoiceLevels.Add(2);
        gauge.Refresh(animated: false);
        Assert.Equal(1, gauge.slider.value);
    }
}
