using System.Collections;
using Engine;

/// <summary>Lets the light of a torch breathe.</summary>
public sealed class LightSpriteTorchFlicker : Component
{
    public bool shakeRadius = true;
    public float radiusMinMultiplier = 0.95f;
    public float radiusMaxMultiplier = 1.05f;
    public float radiusSpeed = 3;

    /// <summary>In seconds.</summary>
    public float updateInterval = 0.05f;

    RoomLight? _light;
    float _baseRadius,
        _radiusOffset;

    protected override void Created()
    {
        _light = Object.Get<RoomLight>();
        _baseRadius = _light?.radius ?? 0;
        // Two torches lit together must not breathe together.
        _radiusOffset = Game.Of<IChance>().Between(0, 100);
    }

    protected override void Enabled()
    {
        if (_light is not null)
            Run(Co_Flicker(_light));
    }

    IEnumerator Co_Flicker(RoomLight light)
    {
        try
        {
            while (true)
            {
                float part = Math.Clamp(Noise.At((float)Clock.Time * radiusSpeed, _radiusOffset), 0, 1);
                light.radius =
                    _baseRadius * (shakeRadius ? float.Lerp(radiusMinMultiplier, radiusMaxMultiplier, part) : 1);
                // Without a wait of its own each time: a calm room allocates nothing.
                double next = Clock.Time + updateInterval;
                while (!Clock.IsOver(next))
                    yield return null;
            }
        }
        finally
        {
            light.radius = _baseRadius;
        }
    }
}
