using Engine;

/// <summary>A gleam that comes and goes. No two of them together.</summary>
public sealed class Twinkles : Component
{
    const float Seconds = 2.2f,
        Faintest = 0.15f;

    Sprite? _gleam;
    float _begin;

    protected override void Created() =>
        (_gleam, _begin) = (Object.Get<Sprite>(), Game.Of<IChance>().Between(0, Seconds));

    protected override void Update()
    {
        if (_gleam is not null)
            _gleam.tint = Color.White.WithAlpha(
                float.Lerp(Faintest, 1, MathF.Pow(MathF.Sin((_begin + (float)Clock.RealTime) / Seconds * MathF.PI), 2))
            );
    }
}
