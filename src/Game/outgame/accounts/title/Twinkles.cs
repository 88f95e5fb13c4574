using Engine;

/// <summary>A gleam that comes and goes, each one in its own time.</summary>
public sealed class Twinkles : Component
{
    const float Seconds = 2.2f,
        Faintest = 0.15f;

    float _begin;

    Sprite Gleam => field ??= Object.Need<Sprite>();

    protected override void Created() => _begin = Game.Of<IChance>().Between(0, Seconds);

    protected override void Update()
    {
        float height = MathF.Sin((_begin + (float)Clock.RealTime) / Seconds * MathF.PI);
        Gleam.tint = Color.White.WithAlpha(float.Lerp(Faintest, 1, height * height));
    }
}
