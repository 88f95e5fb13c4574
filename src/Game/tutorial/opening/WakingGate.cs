using System.Numerics;
using Engine;

/// <summary>Deep below, two eyes open, and light fills the gate between them.</summary>
public sealed class WakingGate : Component
{
    const float EyesAt = 5.5f,
        EyesSeconds = 0.3f,
        LightAt = 5.8f,
        LightSeconds = 1.2f;

    public required Box eyes;
    public required Group dark,
        shining;
    public required Image gate,
        shade;

    /// <param name="isHigh">There is night above it.</param>
    public void Show(float at, bool isHigh)
    {
        float open = Math.Clamp((at - EyesAt) / EyesSeconds, 0, 1),
            light = Math.Clamp((at - LightAt) / LightSeconds, 0, 1);
        eyes.Object.LocalScale = new Vector2(1, open);
        // It comes out of the night above it.
        shade.tint = shade.tint.WithAlpha(
            isHigh ? 1 : 1 - Math.Clamp((at - OpeningFilm.FirstFall - 0.6f) / OpeningFilm.FallSeconds, 0, 1)
        );
        (dark.alpha, shining.alpha, gate.filled) = (1 - light, light, light);
    }
}
