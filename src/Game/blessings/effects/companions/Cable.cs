using System.Numerics;
using Engine;

/// <summary>A cable between two places, drawn as a row of links.</summary>
public sealed class Cable : Sprite
{
    const float Sag = 0.35f,
        SecondsToTighten = 0.15f;

    /// <summary>In cells, from one link to the next.</summary>
    public float linkLength = 0.2f;

    /// <summary>1 lets it hang through, 0 pulls it tight. The picture follows within a moment.</summary>
    public float slack = 1;

    float _length,
        _seenSlack;

    public void Span(Vector2 from, Vector2 to)
    {
        Object.Position = from;
        Vector2 way = to - from;
        _length = way.Length();
        Object.Angle = Angles.Of(way);
        _seenSlack += Math.Clamp(slack - _seenSlack, -Clock.Delta / SecondsToTighten, Clock.Delta / SecondsToTighten);
    }

    public override void Draw(SpriteList into, in View view)
    {
        int links = (int)(_length / linkLength);
        (float sin, float cos) = MathF.SinCos(Object.Angle * MathF.PI / 180);
        for (int i = 0; i < links; i++)
        {
            // A curve that is lowest in the middle.
            float part = (i + 0.5f) / links,
                hangs = -4 * Sag * _seenSlack * part * (1 - part);
            // It hangs straight down, in whatever direction the cable leads.
            picture?.Draw(into, Look(view, new Vector2(part * _length + hangs * sin, hangs * cos)));
        }
    }
}
