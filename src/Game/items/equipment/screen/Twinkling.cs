using Engine;

/// <summary>
/// A gleam that comes and goes, even while the game is paused. Each one begins at a random moment, so that they don't
/// gleam together.
/// </summary>
public sealed class Twinkling : Component
{
    public float everySeconds = 4,
        seconds = 0.8f;

    float _after;

    protected override void Enabled()
    {
        _after = everySeconds * Game.Of<IChance>().Part();
        Shine();
    }

    protected override void LateUpdate() => Shine();

    void Shine()
    {
        float part = (float)((Clock.RealTime + _after) % everySeconds) / seconds;
        Object.LocalScale = new(part < 1 ? MathF.Sin(part * MathF.PI) : 0);
    }
}
