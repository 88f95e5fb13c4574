/*
 * Enabling restarts the effect from an empty, opaque ring, and disabling ends both tweens through
 * their shared target.
 */
using Engine;

/// <summary>A ring that is drawn once around, and then fades.</summary>
public sealed class SweptRing : Component
{
    public required Image ring;
    public float roundSeconds = 0.5f,
        fadeSeconds = 0.35f;

    protected override void Enabled()
    {
        (ring.filled, ring.tint) = (0, ring.tint.WithAlpha(1));
        Game.Tweens.Run(ring, roundSeconds, part => ring.filled = part).With(Ease.InOutSine);
        // Starts when the sweep ends: by default it fades from 0.5 s to 0.85 s.
        Game.Tweens.ValueTo(ring, () => ring.tint.A, alpha => ring.tint = ring.tint.WithAlpha(alpha), 0, fadeSeconds)
            .After(roundSeconds);
    }

    protected override void Disabled() => Game.Tweens.Kill(ring);
}
