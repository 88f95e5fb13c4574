using Engine;

/// <summary>
/// A song's beats and the foes that come with them. Each hops a cell a beat, lands beside the hero at its hit beat and
/// reaches him a beat later. Charts of the content never change: each play has its own copy.
/// </summary>
[Folder("festival/charts")]
public sealed partial class MoonCollectRhythmChart : ContentRecord, IChecked
{
    /// <summary>The music fades during the last seconds of a play, and no foe is left to strike by then.</summary>
    public const float EndingFadeSeconds = 2;
    internal const float LongestPlaySeconds = 120;

    /// <summary>Counted from its hit beat. A beat after it the foe reaches the hero, and then it fades.</summary>
    internal const float BeatsToLeave = 1.5f;

    /// <summary>The least distance between two foes on one lane: a cell, less what rounding may take.</summary>
    internal const float SafeCells = 0.999f;

    public SoundClip? song;

    /// <summary>The second at which a play ends; 0 for the end of the song.</summary>
    public float playbackEndSeconds;

    /// <summary>For designers to read. The game only uses <see cref="beatTimes"/>.</summary>
    public float approximateBpm = 168;

    /// <summary>
    /// The second of each beat. With fewer than two, which <see cref="Check"/> reports, all times and beats are 0.
    /// </summary>
    public float[] beatTimes = [];
    public MoonCollectNote[] notes = [];

    /// <summary>How many cells a lane has, which is also how many beats a plain foe needs for it.</summary>
    public int travelBeats = 8;

    /// <summary>
    /// The notes themselves say which foes need two strikes. Otherwise <see cref="MoonCollectDoubleHitPattern"/>
    /// chooses them.
    /// </summary>
    public bool authoredEnemyRoles;

    public double PlaybackDuration =>
        song is null ? 0
        : playbackEndSeconds > 0 ? Math.Min(playbackEndSeconds, song.Seconds)
        : song.Seconds;

    /// <summary>
    /// The second of the song at which a beat falls. Before the first and after the last beat, the song is taken to
    /// have the tempo of the nearest one.
    /// </summary>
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

    /// <summary>When a foe that needs two strikes should get the second one.</summary>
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

    /// <summary>How much of its present hop the foe has done, from 0 to 1.</summary>
    public float HopPhase(int index, float beat)
    {
        float gone = travelBeats - RemainingCells(index, beat);
        return gone - MathF.Floor(gone);
    }

    /// <summary>
    /// Whether these two foes never come within a cell of each other on the same lane, if each needs only one strike.
    /// </summary>
    public bool HasSafeLaneSpacing(int first, int second) =>
        MoonCollectDoubleHitPattern.HasSafeLaneSpacing(this, (first, false), (second, false));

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
}
