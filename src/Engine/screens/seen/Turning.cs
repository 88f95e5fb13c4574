namespace Engine;

/// <summary>Turns with the clock, also while play waits.</summary>
public sealed class Turning : Component
{
    public float degreesPerSecond = 300;

    protected override void Update() => Object.LocalAngle = (float)(-Clock.RealTime * degreesPerSecond % 360);
}
