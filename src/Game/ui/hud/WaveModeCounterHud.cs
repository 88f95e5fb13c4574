/*
 * Shows the major and minor wave while a wave is fought, written anew at each minor wave and
 * hidden in every other state.
 */
using Engine;

/// <summary>Which wave is being fought: 3-2 is the second part of the third.</summary>
public sealed class WaveModeCounterHud : Component
{
    public required Text counterText;

    protected override void Enabled()
    {
        counterText.Object.IsOn = false;
        WaveModeManager waves = WaveModeManager.Instance;
        waves.MinorWaveStarted += Show;
        waves.StateChanged += StateChanged;
        // If the wave began before this was enabled, its start event has passed, so the numbers
        // are read from the manager.
        if (waves.CurrentState == WaveModeManager.WaveState.InWave)
            Show(waves.CurrentGlobalMajorWave, waves.CurrentMinorWave);
    }

    protected override void Disabled()
    {
        WaveModeManager waves = WaveModeManager.Instance;
        waves.MinorWaveStarted -= Show;
        waves.StateChanged -= StateChanged;
    }

    void Show(int majorWave, int minorWave)
    {
        counterText.Value = $"{majorWave}-{minorWave}";
        counterText.Object.IsOn = true;
    }

    void StateChanged(WaveModeManager.WaveState state)
    {
        // Entering a wave shows nothing here, since the numbers come with MinorWaveStarted.
        if (state != WaveModeManager.WaveState.InWave)
            counterText.Object.IsOn = false;
    }
}
