/*
 * Draws a run as rows of coloured strips, with notes as squares on top. Draw sets up a Pen that
 * turns beats and lanes into places on the canvas, lays down the grid beat by beat, and then goes
 * through the notes, so that they cover the grid. Nothing is kept between frames but Song, and
 * without one nothing is drawn.
 */
using System.Numerics;
using Engine;

/// <summary>
/// A whole song at a glance: four bars in each row, and in them the lanes. Opposite lanes lie side by side.
/// </summary>
public sealed class ChartPicture : Shown
{
    const int BeatsInBar = 4,
        BeatsInRow = 4 * BeatsInBar,
        Lanes = 4;
    /// <summary>
    /// Four lanes of 32 take up 128 of the 152, which leaves a gap of 24 between rows.
    /// </summary>
    const float LaneHeight = 32,
        RowHeight = 152,
        Mark = 24,
        Link = 6;

    static readonly Color _dark = new(0.16f, 0.11f, 0.25f),
        _light = new(0.21f, 0.16f, 0.32f),
        _beat = new(1, 1, 1, 0.07f),
        _bar = new(1, 1, 1, 0.25f);
    static readonly Color _plain = new(1, 0.96f, 0.88f),
        _quick = new(0.47f, 0.85f, 0.35f),
        _skeleton = new(0.35f, 0.88f, 1),
        _pair = new(0.78f, 0.55f, 1),
        _heart = new(1, 0.3f, 0.36f);

    public MoonCollectRhythmRun? Song { get; set; }

    public override void Draw(SpriteList into, in Area area, in Matrix3x2 place, float alpha)
    {
        if (Song is not { } run)
            return;
        // The origin moves to the upper left corner, from which rows go down as negative heights.
        // Sixteen beats fill the width, and M11 scales the thickness of lines, which the transform
        // of their ends does not touch.
        var pen = new Pen(
            into,
            Matrix3x2.CreateTranslation(area.Least.X, area.Most.Y) * place,
            area.Size.X / BeatsInRow,
            place.M11
        );
        // Rounds down and adds one, so a beat that has only begun is drawn too: an end at beat
        // 63.4 gives beats 0 to 63.
        int last = (int)run.Chart.BeatAtTime(run.Chart.PlaybackDuration) + 1;
        for (int beat = 0; beat < last; beat++)
            DrawBeat(pen, beat);
        for (int i = 0; i < run.States.Length; i++)
            DrawNote(pen, run, i);
    }

    static void DrawBeat(in Pen pen, int beat)
    {
        for (int lane = 0; lane < Lanes; lane++)
            pen.Line(beat, lane, beat + 1, lane, LaneHeight, lane < Lanes / 2 ? _dark : _light);
        bool beginsBar = beat % BeatsInBar == 0;
        // Lane numbers stand for the middles of lanes, so -0.5 to 3.5 reaches from the upper edge
        // of the first to the lower edge of the last.
        pen.Line(beat, -0.5f, beat, Lanes - 0.5f, beginsBar ? 3 : 2, beginsBar ? _bar : _beat);
    }

    static void DrawNote(in Pen pen, MoonCollectRhythmRun run, int i)
    {
        const float Tail = 0.6f,
            SecondMark = 0.7f * Mark,
            HeartMark = 1.2f * Mark;
        MoonCollectNote note = run.Chart.notes[i];
        float lane = LineOf(note.direction);
        Color color = ColorOf(run.KindOf(i));
        foreach (SongStrike strike in run.StrikesOf(i))
        {
            // Ties each strike to the note's own beat and lane. A strike at that very place gets a
            // link without length, and a later one a smaller square.
            pen.Line(note.hitBeat, lane, strike.Beat, LineOf(strike.Lane), Link, color);
            pen.Square(strike.Beat, LineOf(strike.Lane), strike.Beat > note.hitBeat ? SecondMark : Mark, color);
        }
        if (note.fastApproach)
            pen.Line(note.hitBeat - Tail, lane, note.hitBeat, lane, Link, color);
        if (run.IsRecovery(i))
            pen.Square(note.hitBeat, lane, HeartMark, color);
    }

    static Color ColorOf(NoteKind kind) =>
        kind switch
        {
            HeartNote => _heart,
            SkeletonNote => _skeleton,
            PairNote => _pair,
            FastNote => _quick,
            _ => _plain,
        };

    /// <summary>
    /// Gives the row of a lane within the picture; whatever is not Up, Down or Left goes to the
    /// last one.
    /// </summary>
    static int LineOf(MoonCollectDirection lane) =>
        lane switch
        {
            MoonCollectDirection.Up => 0,
            MoonCollectDirection.Down => 1,
            MoonCollectDirection.Left => 2,
            _ => 3,
        };

    /// <summary>Draws at places that are given as beats and lanes.</summary>
    readonly struct Pen(SpriteList into, Matrix3x2 place, float beatWidth, float scale)
    {
        public void Line(float beat, float lane, float toBeat, float toLane, float width, Color color)
        {
            // A line that reaches the end of a row stays in that row.
            int row = (int)(Math.Min(beat, toBeat) / BeatsInRow);
            // Both ends use the row of the earlier beat: from 15 to 16 the line ends at the right
            // edge of row 0 instead of jumping to row 1.
            into.Add(SpriteRecord.Line(At(beat, lane, row), At(toBeat, toLane, row), width * scale, color));
        }

        public void Square(float beat, float lane, float size, Color color)
        {
            // A square goes by its own beat alone, so one at beat 16 opens row 1. It is drawn as a
            // line as thick as it is long.
            Vector2 middle = At(beat, lane, (int)(beat / BeatsInRow)),
                half = new(size * scale / 2, 0);
            into.Add(SpriteRecord.Line(middle - half, middle + half, size * scale, color));
        }

        /// <summary>
        /// Beat 18 in lane 1 of row 1 lies two beat widths from the left and 152 + 48 = 200 down.
        /// </summary>
        Vector2 At(float beat, float lane, int row) =>
            Vector2.Transform(
                new((beat - row * BeatsInRow) * beatWidth, -row * RowHeight - (lane + 0.5f) * LaneHeight),
                place
            );
    }
}
