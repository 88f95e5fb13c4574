/// <summary>What makes a device vibrate. A platform that can do it adds its own to the game.</summary>
public interface IHapticProvider
{
    /// <summary>Nothing reads it: where nothing vibrates, there is <see cref="FallbackHapticProvider"/>.</summary>
    bool IsSupported { get; }

    void Play(HapticType type);

    /// <param name="durationSeconds">Of one vibration.</param>
    /// <param name="intensity">From 0 to 1, as is the sharpness.</param>
    void PlayContinuous(float durationSeconds, float intensity, float sharpness);

    void Stop();
}
