using Engine;

/// <summary>
/// A song's beats and the foes that come with them. Each hops a cell a beat, lands beside the hero at its hit beat and
/// reaches him a beat later. Charts of the content never change: each play has its own copy.
/// </summary>
[Folder("festival/charts")]
public sealed partial class MoonCollectRhythmChart : ContentRecord, IChecked
{
    /// <summary>At the end of a play nobody is left to strike while the music fades.</summary>
    public const float EndingFadeSeconds = 2;
    internal const float LongestPlaySeconds = 120;

    /// <summary>Half a beat behind the hit, a foe is surely gone.</summary>
    internal const float BeatsToLeave = 1.5f;

    /// <summary>Two foes on one lane come no nearer than a cell, but for what rounding takes.</summary>
    internal const float SafeCells = 0.999f;

    public SoundClip? song;

    /// <summary>The second at which a play ends; 0 for the end of the song.</summary>
    public float playbackEndSeconds;

    /// <summary>Only for designers: the game goes by the beats themselves.</summary>
    public float approximateBpm = 168;

    /// <summary>The second of each beat.</summary>
    public float[] beatTimes = [];
    public MoonCollectNote[] notes = [];

    /// <summary>How many cells a lane has.</summary>
    public int travelBeats = 8;

    /// <summary>Who needs two strikes is written in the notes, not chosen.</summary>
    public bool authoredEnemyRoles;

    public double PlaybackDuration =>
        song is null ? 0
        : playbackEndSeconds > 0 ? Math.Min(playbackEndSeconds, song.Seconds)
        : song.Seconds;

    /// <summary>Beyond the first and the last beat the song goes on as fast as there.</summary>
    public double TimeAtBeat(float beat)
    {
        if (beatTimes.Length < 2)
            return 0;
        int i = Math.Clamp((int)MathF.Floor(beat), 0, beatTimes.Length - 2);
        return beatTimes[i] + (beat - i) * ((double)beatTimes[i + 1] - beatTimes[i]);
    }

    public float BeatAtTime(double seconds)
    {
        if (beatTimes.Length < 2)
            return 0;
        int found = Array.BinarySearch(beatTimes, (float)seconds);
        if (found >= 0)
            return found;
        int i = Math.Clamp(~found - 1, 0, beatTimes.Length - 2);
        return (float)(i + (seconds - beatTimes[i]) / ((double)beatTimes[i + 1] - beatTimes[i]));
    }

    /// <summary>When the foe appears at the far end of its lane.</summary>
    public float SpawnBeat(int index) => notes[index].hitBeat - BeatsPerCell(index) * (travelBeats - 1);

    public float FollowupBeat(int index) =>
        notes[index].followupBeat > 0
            ? notes[index].followupBeat
            : notes[index].hitBeat + MoonCollectDoubleHitPattern.FollowupBeats;

    /// <summary>Cells between the foe and the hero: 1 at its hit beat, 0 when it reaches him.</summary>
    public float RemainingCells(int index, float beat)
    {
        float left = notes[index].hitBeat - beat;
        return Math.Clamp((left > 0 ? left / BeatsPerCell(index) : left) + 1, 0, travelBeats);
    }

    /// <summary>Whether these two foes never come within a cell of each other.</summary>
    public bool HasSafeLaneSpacing(int first, int second)
    {
        if (first == second || notes[first].direction != notes[second].direction)
            return true;
        int early = Math.Min(first, second);
        int late = Math.Max(first, second);
        float start = Math.Max(SpawnBeat(early), SpawnBeat(late)),
            end = Math.Min(notes[early].hitBeat, notes[late].hitBeat) + 1;
        // On a lane both foes move evenly between these moments.
        return start >= end
            || IsApart(start) && IsApart(end) && IsApart(notes[early].hitBeat) && IsApart(notes[late].hitBeat);

        bool IsApart(float beat) => GapAt(early, late, Math.Clamp(beat, start, end)) >= SafeCells;
    }

    /// <summary>A copy for one play, without the foes that would still be there at its end.</summary>
    public MoonCollectRhythmChart CreateShortVersion(float duration)
    {
        var copy = new MoonCollectRhythmChart
        {
            Name = Name + "_Short",
            song = song,
            approximateBpm = approximateBpm,
            beatTimes = beatTimes,
            travelBeats = travelBeats,
            authoredEnemyRoles = authoredEnemyRoles,
            playbackEndSeconds = Math.Min(Math.Min(duration, LongestPlaySeconds), (float)(song?.Seconds ?? 0)),
        };
        double end = copy.PlaybackDuration - EndingFadeSeconds;
        copy.notes =
        [
            .. notes.Where(
                (note, i) => TimeAtBeat(note.doubleHit ? FollowupBeat(i) + 1 : note.hitBeat + BeatsToLeave) < end
            ),
        ];
        copy.ValidateOrThrow();
        return copy;
    }

    float BeatsPerCell(int index) => notes[index].fastApproach ? 0.5f : 1;

    float GapAt(int first, int second, float beat) => RemainingCells(second, beat) - RemainingCells(first, beat);
}
