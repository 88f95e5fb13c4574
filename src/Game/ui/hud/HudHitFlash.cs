using System.Collections;
using Engine;

/// <summary>A light at the edges of the screen, whose colour says what has just happened to the hero.</summary>
public static class HudHitFlash
{
    public const float DefaultPeakAlpha = 0.5f,
        ShieldRecoverPeakAlpha = 0.5f,
        SatietyRecoverPeakAlpha = 0.5f;

    public static Color DamageRgb { get; } = Color.Parse("#ff002c");
    public static Color HealRgb { get; } = Color.Parse("#caff00");
    public static Color ShieldRecoverRgb { get; } = Color.Parse("#00d0ff");
    public static Color SatietyRecoverRgb { get; } = Color.Parse("#ffde00");

    /// <summary>In real time, since a hit may have stopped play.</summary>
    public static IEnumerator CoFade(
        Image? hitEffectImage,
        Color rgb,
        float startAlpha,
        float duration,
        Action? onComplete = null
    )
    {
        if (hitEffectImage is { } image)
        {
            float peak = Math.Clamp(startAlpha, 0, 1);
            image.tint = rgb.WithAlpha(peak);
            double start = image.Clock.RealTime;
            try
            {
                while (!image.Clock.IsRealOver(start + duration))
                {
                    yield return null;
                    float part = Math.Min(1, (float)(image.Clock.RealTime - start) / duration);
                    image.tint = rgb.WithAlpha(peak * (1 - part));
                }
            }
            finally
            {
                // If the routine is stopped, the light would otherwise stay until the next one.
                image.tint = rgb.WithAlpha(0);
            }
        }
        onComplete?.Invoke();
    }
}
