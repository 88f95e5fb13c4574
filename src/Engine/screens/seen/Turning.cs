namespace Engine;

/// <summary>Turns clockwise, also while the game is paused.</summary>
public sealed class Turning : Component
{
    public float degreesPerSecond = 300;

    protected override void Update() => Object.LocalAngle = (float)(-Clock.RealTime * degreesPerSecond % 360);
}
