using System.Numerics;
using Engine;

/// <summary>
/// A ring that runs over the water from the middle and begins anew on every second beat. Two of them take turns.
/// </summary>
public sealed class SongRipple : OnBeat
{
    const float LastsBeats = 2;

    public required Sprite ring;

    /// <summary>0 to begin on even beats, 1 for odd ones.</summary>
    public int beat;
    public float scale = 0.5f,
        scaleAtEnd = 3;
    public Color color = Color.White;

    public override void Show(double? now, double beatSeconds)
    {
        // Without a song there is no ring, nor before the first beat on which this one begins.
        float part = now is { } at && at >= beat ? (float)((at - beat) / LastsBeats % 1) : 1;
        ring.tint = color.WithAlpha(color.A * (1 - part) * (1 - part));
        ring.Object.LocalScale = new Vector2(float.Lerp(scale, scaleAtEnd, 1 - (1 - part) * (1 - part)));
    }
}
