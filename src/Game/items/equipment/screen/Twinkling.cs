using Engine;

/// <summary>A gleam that comes and goes, also while play waits.</summary>
public sealed class Twinkling : Component
{
    /// <summary>From one gleam to the next, how long each lasts, and when the first begins.</summary>
    public float everySeconds = 3, seconds = 0.7f, after;

    protected override void Enabled() => Shine();
    protected override void LateUpdate() => Shine();

    void Shine()
    {
        float part = (float)((Clock.RealTime + everySeconds - after) % everySeconds) / seconds;
        Object.LocalScale = new(part < 1 ? MathF.Sin(part * MathF.PI) : 0);
    }
}
