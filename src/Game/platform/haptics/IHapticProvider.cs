/// <summary>Makes a device vibrate. A platform that can do so adds its own provider to the game.</summary>
public interface IHapticProvider
{
    /// <summary>Nothing reads it: where nothing vibrates, there is <see cref="FallbackHapticProvider"/>.</summary>
    bool IsSupported { get; }

    void Play(HapticType type);

    /// <param name="durationSeconds">The length of the vibration.</param>
    /// <param name="intensity">From 0 to 1, as is the sharpness.</param>
    void PlayContinuous(float durationSeconds, float intensity, float sharpness);

    void Stop();
}
