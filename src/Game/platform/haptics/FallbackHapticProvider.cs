/// <summary>For devices that don't vibrate, such as a desktop.</summary>
public sealed class FallbackHapticProvider : IHapticProvider
{
    // True, since doing nothing always works.
    public bool IsSupported => true;

    public void Play(HapticType type) { }

    public void PlayContinuous(float durationSeconds, float intensity, float sharpness) { }

    public void Stop() { }
}
