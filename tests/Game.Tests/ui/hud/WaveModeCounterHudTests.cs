/*
 * Checks that the counter of the wave mode is hidden before a wave, shows its number during it,
 * and is hidden again while the manager waits.
 */
using Engine;
using Xunit;

public sealed class WaveModeCounterHudTests : IDisposable
{
    readonly GameDriver _driver = GameDriver.Start("ground");

    public void Dispose() => _driver.Dispose();

    [Fact]
    public void The_number_of_a_wave_is_seen_while_it_runs()
    {
        _driver.Open<FixedCanvasManager>();
        Text number = _driver.Find<WaveModeCounterHud>().counterText;
        WaveModeManager waves = _driver.Find<WaveModeManager>();
        Assert.False(number.IsActive);
        // Two different numbers, since a counter that swapped them would show 2-3.
        waves.BeginMinorWave(3, 2);
        Assert.Equal((true, "3-2"), (number.IsActive, number.Value));
        waves.SetState(WaveModeManager.WaveState.Waiting);
        Assert.False(number.IsActive);
    }
}
