using System.Numerics;
using Engine;

/// <summary>The fire burns down over three sleepers. Then the ground trembles, and one lamp goes out.</summary>
public sealed class SleepingCamp : Component
{
    const float BreathSeconds = 2,
        BreathHeight = 0.01f,
        TrembleAt = 3.5f,
        TrembleSeconds = 0.35f,
        TrembleUnits = 6;

    public required Box sleeper1,
        sleeper2,
        sleeper3,
        fire;
    public required Image fireLight,
        lamp,
        lampLight;
    public required Picture lampOut;

    public float Tremble(float at) =>
        at < TrembleAt || at > TrembleAt + TrembleSeconds
            ? 0
            : TrembleUnits * MathF.Sin((at - TrembleAt) * 60) * (1 - (at - TrembleAt) / TrembleSeconds);

    public void Show(float at)
    {
        Breathe(sleeper1, at, 0);
        Breathe(sleeper2, at, 0.35f);
        Breathe(sleeper3, at, 0.7f);
        float left = 1 - 0.3f * Math.Clamp(at / TrembleAt, 0, 1),
            flicker = 0.03f * MathF.Sin(at * 11) + 0.02f * MathF.Sin(at * 23);
        fire.Object.LocalScale = new Vector2(1, left + flicker);
        fireLight.tint = fireLight.tint.WithAlpha(0.8f * left + flicker);
        float light = Math.Clamp(1 - (at - TrembleAt) / 0.2f, 0, 1);
        lampLight.tint = lampLight.tint.WithAlpha(0.56f * light);
        if (light <= 0)
            lamp.picture = lampOut;
    }

    static void Breathe(Box sleeper, float at, float phase) =>
        sleeper.Object.LocalScale = new Vector2(
            1,
            1 + BreathHeight * MathF.Sin((at / BreathSeconds + phase) * MathF.Tau)
        );
}
