using System.Numerics;
using Engine;

/// <summary>
/// The second scene of the opening film: deep below the camp two eyes open, and light fills the gate between them.
/// </summary>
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

    /// <param name="isHigh">Whether the window also shows the night above the gate.</param>
    public void Show(float at, bool isHigh)
    {
        float open = Math.Clamp((at - EyesAt) / EyesSeconds, 0, 1),
            light = Math.Clamp((at - LightAt) / LightSeconds, 0, 1);
        eyes.Object.LocalScale = new Vector2(1, open);
        shade.tint = shade.tint.WithAlpha(OpeningFilm.NightAbove(at, OpeningFilm.FirstFall, isHigh));
        dark.alpha = 1 - light;
        shining.alpha = light;
        gate.filled = light;
    }
}
