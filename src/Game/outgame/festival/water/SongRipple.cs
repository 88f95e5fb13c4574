using System.Numerics;
using Engine;

/// <summary>A ring that runs over the water from the middle, one for each second beat.</summary>
public sealed class SongRipple : OnBeat
{
    const float LastsBeats = 2;

    public required Sprite ring;

    /// <summary>0 or 1: the beats on which it begins.</summary>
    public int beat;
    public float scale = 0.5f,
        scaleAtEnd = 3;
    public Color color = Color.White;

    public override void Show(double? now, double beatSeconds)
    {
        // The ring that would have begun before the song is left out.
        float part = now is { } at && at >= beat ? (float)((at - beat) / LastsBeats % 1) : 1;
        ring.tint = color.WithAlpha(color.A * (1 - part) * (1 - part));
        ring.Object.LocalScale = new Vector2(float.Lerp(scale, scaleAtEnd, 1 - (1 - part) * (1 - part)));
    }
}
