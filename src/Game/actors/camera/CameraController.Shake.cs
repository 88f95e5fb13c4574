using System.Collections;
using System.Numerics;
using Engine;

/// <summary>Shaking, also while the game is paused.</summary>
public partial class CameraController
{
    /// <summary>
    /// Sways in a second. Flowing instead of jumping, so that it looks the same at any number of pictures.
    /// </summary>
    const float ShakesPerSecond = 28;

    Routine? _shake;
    int _shakes;

    /// <summary>In seconds and cells, fading to nothing. A new one takes the place of the old one.</summary>
    public void ShakeCamera(float duration, float magnitude)
    {
        StopShake();
        if (duration > 0)
            _shake = Run(Co_Shake(Lens, duration, magnitude));
    }

    void StopShake()
    {
        _shake?.Stop();
        _shake = null;
    }

    IEnumerator Co_Shake(Camera camera, float duration, float magnitude)
    {
        double start = Clock.RealTime;
        float track = ++_shakes * 7.3f;
        try
        {
            while (!Clock.IsRealOver(start + duration))
            {
                float seconds = (float)(Clock.RealTime - start),
                    strength = magnitude * (1 - seconds / duration);
                camera.Shift = new Vector2(Sway(seconds, track), Sway(seconds, track + 50)) * strength;
                yield return null;
            }
        }
        finally
        {
            camera.Shift = Vector2.Zero;
        }
    }

    /// <summary>From -1 to 1.</summary>
    static float Sway(float seconds, float track) =>
        Math.Clamp((Noise.At(seconds * ShakesPerSecond + 0.5f, track) - 0.5f) * 2.5f, -1, 1);
}
