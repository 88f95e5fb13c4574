/*
 * Poses the camp purely from the film time it is given, with no clock of its own. OpeningFilm
 * calls Show for sleepers, fire and lamp, and adds Tremble to the shift of the whole strip.
 * TrembleAt also times the burning down and the lamp.
 */
using System.Numerics;
using Engine;

/// <summary>
/// The first scene of the opening film: a fire burns down beside three sleepers. Then the ground trembles, and a lamp
/// goes out.
/// </summary>
public sealed class SleepingCamp : Component
{
    const float BreathSeconds = 2,
        BreathHeight = 0.01f,
        SecondBreath = 0.35f,
        ThirdBreath = 0.7f;
    const float TrembleAt = 3.5f,
        TrembleSeconds = 0.35f,
        TrembleUnits = 6,
        TrembleSpeed = 60;

    /// <summary>How much of the fire has gone when the ground trembles.</summary>
    const float BurntDown = 0.3f;
    const float Flicker = 0.03f,
        FlickerSpeed = 11,
        SmallFlicker = 0.02f,
        SmallFlickerSpeed = 23;
    const float FireAlpha = 0.8f,
        LampAlpha = 0.56f,
        LampFadeSeconds = 0.2f;

    public required Box sleeper1,
        sleeper2,
        sleeper3,
        fire;
    public required Image fireLight,
        lamp,
        lampLight;
    public required Picture lampOut;

    /// <summary>
    /// Sine and fading factor make the shift zero at both ends, so the strip doesn't jump; halfway,
    /// at 3.675, it is at most 3 units.
    /// </summary>
    public float Tremble(float at) =>
        at < TrembleAt || at > TrembleAt + TrembleSeconds
            ? 0
            : TrembleUnits * MathF.Sin((at - TrembleAt) * TrembleSpeed) * (1 - (at - TrembleAt) / TrembleSeconds);

    public void Show(float at)
    {
        Breathe(sleeper1, at, 0);
        Breathe(sleeper2, at, SecondBreath);
        Breathe(sleeper3, at, ThirdBreath);
        // The fire sinks to 0.7 by 3.5 seconds and stays there, give or take 0.05 of flicker.
        float left = 1 - BurntDown * Math.Clamp(at / TrembleAt, 0, 1),
            flicker = Flicker * MathF.Sin(at * FlickerSpeed) + SmallFlicker * MathF.Sin(at * SmallFlickerSpeed);
        fire.Object.LocalScale = new Vector2(1, left + flicker);
        fireLight.tint = fireLight.tint.WithAlpha(FireAlpha * left + flicker);
        // Clamped to 1 before the tremble; at 3.6 it is 0.5, so the glow's alpha is 0.28.
        float light = Math.Clamp(1 - (at - TrembleAt) / LampFadeSeconds, 0, 1);
        lampLight.tint = lampLight.tint.WithAlpha(LampAlpha * light);
        if (light <= 0)
            lamp.picture = lampOut;
    }

    /// <summary>
    /// The phase is a share of a breath: 0.35 runs 0.7 seconds ahead.
    /// </summary>
    static void Breathe(Box sleeper, float at, float phase) =>
        sleeper.Object.LocalScale = new Vector2(
            1,
            1 + BreathHeight * MathF.Sin((at / BreathSeconds + phase) * MathF.Tau)
        );
}
