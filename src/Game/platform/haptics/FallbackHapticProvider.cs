/// <summary>For devices that don't vibrate, such as a desktop.</summary>
public sealed class FallbackHapticProvider : IHapticProvider
{
    // Such devices need no other way.
    public bool IsSupported => true;

    public void Play(HapticType type) { }

    public void PlayContinuous(float durationSeconds, float intensity, float sharpness) { }

    public void Stop() { }
}
