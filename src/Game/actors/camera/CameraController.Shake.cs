using System.Collections;
using System.Numerics;
using Engine;

/// <summary>Shaking, also while the game is paused.</summary>
public partial class CameraController
{
    /// <summary>
    /// How often the camera sways in a second. It flows instead of jumping, so that it looks the same at any number of
    /// pictures.
    /// </summary>
    const float ShakesPerSecond = 28;

    /// <summary>How far apart two shakes lie in the noise, and the sideways and the upright part of one.</summary>
    const float NextTrack = 7.3f,
        UprightTrack = 50;

    Routine? _shake;
    int _shakes;

    /// <summary>
    /// Shakes for so many seconds and by so many cells, less and less. A new shake takes the place of the old one.
    /// </summary>
    public void ShakeCamera(float duration, float magnitude)
    {
        StopShake();
        if (duration > 0)
            _shake = Run(Co_Shake(duration, magnitude));
    }

    void StopShake()
    {
        _shake?.Stop();
        _shake = null;
    }

    IEnumerator Co_Shake(float duration, float magnitude)
    {
        double start = Clock.RealTime;
        float track = ++_shakes * NextTrack;
        try
        {
            while (!Clock.IsRealOver(start + duration))
            {
                float seconds = (float)(Clock.RealTime - start),
                    strength = magnitude * (1 - seconds / duration);
                Lens.Shift = new Vector2(Sway(seconds, track), Sway(seconds, track + UprightTrack)) * strength;
                yield return null;
            }
        }
        finally
        {
            Lens.Shift = Vector2.Zero;
        }
    }

    /// <summary>
    /// From -1 to 1. The noise seldom comes near its ends, so it is stretched beyond them. At whole numbers it rests,
    /// so a shake begins between two.
    /// </summary>
    static float Sway(float seconds, float track) =>
        Math.Clamp((Noise.At(seconds * ShakesPerSecond + 0.5f, track) - 0.5f) * 2.5f, -1, 1);
}
