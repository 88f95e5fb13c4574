using System.Numerics;
using Engine;

/// <summary>A hare whose stick meets the drum on every second beat.</summary>
public sealed class SongDrummer : OnBeat
{
    const float StruckSeconds = 0.16f,
        NoteBeats = 1.4f,
        NoteCells = 1.1f,
        NoteAsideCells = 0.25f;

    /// <summary>In beats or seconds: long enough after a stroke for drum and note to be at rest again.</summary>
    const float LongAgo = 2;

    public required Figure hare;
    public required Sprite drum,
        note;

    /// <summary>0 if the hare drums on even beats, 1 if on odd ones.</summary>
    public int beat;
    public string clip = "attack";

    /// <summary>The moment of the clip at which the stick meets the drum.</summary>
    public float hitSeconds = 0.18f;

    Vector2 _noteFrom;

    protected override void Created() => _noteFrom = note.Object.LocalPosition;

    public override void Show(double? now, double beatSeconds)
    {
        if (now is not { } at || hare.picture?.Figure?.Build?.Clips.GetValueOrDefault(clip) is not { } blow)
        {
            hare.HeldPose = null;
            Ring(LongAgo, LongAgo);
            return;
        }
        // Strokes are two beats apart. Counted in strokes, in seconds since the last one and until the next one:
        double own = (at - beat) / 2,
            since = (own - Math.Floor(own)) * 2 * beatSeconds,
            until = 2 * beatSeconds - since;
        bool hasBegun = at >= beat;
        // Before the song he only lifts his stick for the first stroke.
        double moment =
            own >= -1 && until < hitSeconds ? hitSeconds - until
            : hasBegun ? hitSeconds + since
            : blow.Length;
        hare.HeldPose = new FigurePose
        {
            Clip = blow,
            Time = (float)Math.Min(moment, blow.Length),
            Arrived = 1,
            Face = Face.Calm,
        };
        if (hasBegun)
            Ring((float)(since / beatSeconds), (float)since);
        else
            Ring(LongAgo, LongAgo);
    }

    /// <summary>The drum gives way for a moment, and a note rises from it.</summary>
    void Ring(float beats, float seconds)
    {
        float dent = Math.Max(0, 1 - seconds / StruckSeconds),
            part = Math.Min(1, beats / NoteBeats);
        drum.Object.LocalScale = new(1 + 0.06f * dent, 1 - 0.12f * dent);
        note.Object.LocalPosition = _noteFrom + new Vector2(MathF.Sin(part * 5) * NoteAsideCells, part * NoteCells);
        note.tint = Color.White.WithAlpha(MathF.Min(1, part * 8) * (1 - part * part));
    }
}
