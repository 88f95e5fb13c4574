using Engine;

/// <summary>Flares up whenever it is switched on, and goes out by itself.</summary>
public sealed class Spark : Component
{
    public float seconds = 0.45f,
        largest = 1.5f;

    protected override void Enabled() =>
        Game
            .Tweens.Run(Object, seconds, part => Object.LocalScale = new(largest * MathF.Sin(part * MathF.PI)))
            .With(Ease.OutQuad)
            .InRealTime()
            .OnCompleted(() => Object.IsOn = false);

    protected override void Disabled() => Game.Tweens.Kill(Object);
}
