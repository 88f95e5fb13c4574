using Engine;

/// <summary>A grindstone that each press sets going. It slows down by itself.</summary>
public sealed class GrindWheel : Component
{
    public float degreesPerSecond = 900,
        restSeconds = 1.6f;

    double? _pushedAt;

    public void Push() => _pushedAt = Clock.RealTime;

    protected override void Update()
    {
        float left = _pushedAt is { } since ? 1 - (float)(Clock.RealTime - since) / restSeconds : 0;
        if (left > 0)
            Object.LocalAngle = (Object.LocalAngle - degreesPerSecond * left * left * Clock.StepSeconds) % 360;
    }

    protected override void Disabled() => _pushedAt = null;
}
