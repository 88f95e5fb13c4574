using Engine;

/// <summary>
/// Plays one short sound at many moments of a song. Each is planned ahead on the audio clock, so that it comes in time
/// even if the game is slow for a moment.
/// </summary>
public sealed class MoonCollectCueTrack
{
    const double LookAheadSeconds = 0.35;

    readonly SoundMixer _mixer = Game.Of<SoundMixer>();
    readonly SoundSource[] _sources;
    readonly SoundClip _clip;
    readonly float[] _times;
    readonly bool[] _cancelled;

    // For each source, the cue that it plays or will play, and from when to when.
    readonly int?[] _events;
    readonly double[] _starts,
        _ends;
    int _next;
    bool _enabledBefore,
        _hasToldOfTooFew;

    /// <param name="times">The seconds of the song at which the sound is heard, in ascending order.</param>
    public MoonCollectCueTrack(SoundSource[] sources, SoundClip clip, float[] times)
    {
        _sources = sources;
        _clip = clip;
        _times = times;
        _cancelled = new bool[times.Length];
        _events = new int?[sources.Length];
        _starts = new double[sources.Length];
        _ends = new double[sources.Length];
        Reset(-1);
    }

    public int ScheduledCount { get; private set; }
    public int DroppedLateCount { get; private set; }

    /// <summary>
    /// Drops what was planned and goes on from that second of the song, including a cue at that very moment.
    /// </summary>
    public void Reset(double songTime)
    {
        for (int i = 0; i < _sources.Length; i++)
        {
            _sources[i].Stop();
            Free(i);
        }
        int at = Array.BinarySearch(_times, (float)songTime);
        _next = at >= 0 ? at : ~at;
    }

    /// <summary>Drops a planned cue. One that can be heard already plays on.</summary>
    public void Cancel(int index)
    {
        _cancelled[index] = true;
        // What the mixer has already written into its buffer will be heard, and could only be cut off.
        double begun = Math.Max(_mixer.Time, _mixer.FilledSeconds);
        for (int i = 0; i < _sources.Length; i++)
        {
            if (_events[i] != index || _starts[i] <= begun)
                continue;
            _sources[i].Stop();
            Free(i);
        }
    }

    /// <param name="dspStart">The audio time at which the song began.</param>
    public void Update(double songTime, double dspStart, bool enabled, float volume, bool muted)
    {
        if (enabled != _enabledBefore)
            Reset(songTime);
        _enabledBefore = enabled;
        foreach (SoundSource source in _sources)
            source.Volume = muted ? 0 : volume;
        if (!enabled)
            return;
        double now = _mixer.Time;
        for (; _next < _times.Length && _times[_next] <= songTime + LookAheadSeconds; _next++)
        {
            if (_cancelled[_next])
                continue;
            double start = _times[_next] + dspStart;
            if (now > start + MoonCollectRhythmRun.Same || !Schedule(_next, start, now))
                DroppedLateCount++;
        }
    }

    bool Schedule(int cue, double start, double now)
    {
        int free = 0;
        while (free < _sources.Length && _ends[free] > now)
            free++;
        if (free == _sources.Length)
        {
            // Told once only: a missing click is no reason to end the song.
            if (!_hasToldOfTooFew)
                Log.Warning("[MoonCollectPlay] too few sources for the clicks of a song");
            _hasToldOfTooFew = true;
            return false;
        }
        _sources[free].Clip = _clip;
        _sources[free].PlayAt(start);
        _events[free] = cue;
        _starts[free] = start;
        _ends[free] = start + _clip.Seconds;
        ScheduledCount++;
        return true;
    }

    void Free(int source)
    {
        _events[source] = null;
        _starts[source] = double.NegativeInfinity;
        _ends[source] = double.NegativeInfinity;
    }
}
