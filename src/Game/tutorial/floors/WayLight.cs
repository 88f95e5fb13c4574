using Engine;

/// <summary>One of the lights that run over the floor towards a goal.</summary>
public sealed class WayLight : Component
{
    const float RunSeconds = 1.5f,
        BetweenSeconds = 0.15f,
        ShiningPart = 0.6f,
        LeastAlpha = 0.45f;

    public required Sprite glow,
        arrow;

    /// <summary>The shine runs upwards, since all goals of the lessons lie above the hero.</summary>
    protected override void Update()
    {
        double runs = (Clock.RealTime - Object.Position.Y * BetweenSeconds) / RunSeconds;
        float part = (float)(runs - Math.Floor(runs)),
            alpha = LeastAlpha + (1 - LeastAlpha) * Math.Max(0, 1 - part / ShiningPart);
        (glow.tint, arrow.tint) = (glow.tint.WithAlpha(alpha), arrow.tint.WithAlpha(alpha));
    }
}
