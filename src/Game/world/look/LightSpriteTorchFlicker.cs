using System.Collections;
using Engine;

/// <summary>
/// Lets the light of a torch breathe. No torch of this game uses it: their lights flicker by themselves.
/// </summary>
public sealed class LightSpriteTorchFlicker : Component
{
    public bool shakeRadius = true;
    public float radiusMinMultiplier = 0.95f;
    public float radiusMaxMultiplier = 1.05f;
    public float radiusSpeed = 3;

    /// <summary>In seconds.</summary>
    public float updateInterval = 0.05f;

    float _baseRadius,
        _radiusOffset;

    RoomLight Light => field ??= Object.Need<RoomLight>();

    protected override void Created()
    {
        _baseRadius = Light.radius;
        // Two torches lit together must not breathe together.
        _radiusOffset = Game.Of<IChance>().Between(0, 100);
    }

    protected override void Enabled() => Run(Co_Flicker());

    IEnumerator Co_Flicker()
    {
        try
        {
            while (true)
            {
                float part = Math.Clamp(Noise.At((float)Clock.Time * radiusSpeed, _radiusOffset), 0, 1);
                Light.radius =
                    _baseRadius * (shakeRadius ? float.Lerp(radiusMinMultiplier, radiusMaxMultiplier, part) : 1);
                // A new wait each time would allocate, and torches burn in every calm room.
                double next = Clock.Time + updateInterval;
                while (!Clock.IsOver(next))
                    yield return null;
            }
        }
        finally
        {
            Light.radius = _baseRadius;
        }
    }
}
