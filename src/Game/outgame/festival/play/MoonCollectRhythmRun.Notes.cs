using System.Collections.Immutable;

/// <summary>What can be asked about each note of the chart. All times are seconds of the song.</summary>
public sealed partial class MoonCollectRhythmRun
{
    internal NoteKind KindOf(int index) => _notes[index].Kind;

    /// <summary>
    /// The strikes that it needs, the earliest first. Those on the same beat have to be made together.
    /// </summary>
    public ImmutableArray<SongStrike> StrikesOf(int index) => _notes[index].Strikes;

    /// <summary>Whether the note is a heart.</summary>
    public bool IsRecovery(int index) => _notes[index].Kind is HeartNote;

    /// <summary>Whether the note is a skeleton, which needs two strikes. False also if there is no such note.</summary>
    public bool IsDoubleHit(int index) => (uint)index < (uint)_notes.Length && _notes[index].Kind is SkeletonNote;

    /// <summary>Whether the note is a pair, which has to be struck from both sides.</summary>
    public bool IsOppositeHit(int index) => _notes[index].Kind is PairNote;

    /// <summary>Whether a pair was already struck from that side.</summary>
    public bool PairSideHit(int index, MoonCollectDirection direction) =>
        IsOppositeHit(index) && _notes[index].IsDoneOn(direction);

    public bool MatchesDirection(int index, MoonCollectDirection direction) => _notes[index].IsOn(direction);

    /// <summary>Whether a skeleton has had the first of its two strikes.</summary>
    public bool IsGuardBroken(int index) => _notes[index] is { Waits: true, FirstStruck: not null };

    public bool IsAwaitingFollowup(int index) =>
        IsGuardBroken(index) && !_notes[index].IsSpoiled && States[index] == MoonCollectNoteState.Active;

    /// <summary>When the first of two strikes was made; 0 before it.</summary>
    public double GuardInputTime(int index) => _notes[index].FirstStruck ?? 0;

    public double SpawnTime(int index) => Chart.TimeAtBeat(Chart.SpawnBeat(index));

    public double HitTime(int index) => Chart.TimeAtBeat(Chart.notes[index].hitBeat);

    public double FollowupTime(int index) => Chart.TimeAtBeat(Chart.FollowupBeat(index));

    /// <summary>When the foe should be struck next.</summary>
    public double TargetTime(int index) => Chart.TimeAtBeat(_notes[index].Next.Beat);

    /// <summary>When the foe reaches the hero.</summary>
    public double ImpactTime(int index) => Chart.TimeAtBeat(_notes[index].Strikes[^1].Beat + 1);

    public double HalfBeatSeconds(int index) => FollowupTime(index) - HitTime(index);

    /// <summary>How long a blow at this foe takes. It is quicker if another has to follow.</summary>
    internal double BlowSeconds(int index, double usual) =>
        _notes[index].Waits ? Math.Min(usual, HalfBeatSeconds(index)) : usual;

    public float RemainingCells(int index, float beat) =>
        MoonCollectDoubleHitPattern.RemainingCells(Chart, _notes[index].Waits, index, beat);

    public bool IsInHitWindow(int index, double songTime)
    {
        if (States[index] != MoonCollectNoteState.Active || _notes[index].IsSpoiled)
            return false;
        if (Math.Abs(songTime - TargetTime(index)) > _goodWindow || songTime >= ImpactTime(index))
            return false;
        if (_notes[index].FirstStruck is not { } first)
            return true;
        // A strike on a later beat has to be another press than the first; one on the same beat has to follow quickly.
        double since = songTime - first;
        return _notes[index].Waits ? since > Same : since <= PairWindowSeconds + Same;
    }

    /// <summary>
    /// Whether a strike would be the second one at a skeleton or a pair. The hero can make it at once, without resting
    /// after the first.
    /// </summary>
    public bool CanFollowup(MoonCollectDirection direction, double time)
    {
        for (int i = 0; i < States.Length; i++)
            if (_notes[i].FirstStruck is not null && !_notes[i].IsDoneOn(direction) && IsInHitWindow(i, time))
                return true;
        return false;
    }

    /// <summary>Whether two presses are the two strikes that one pair needs.</summary>
    public bool IsPairInput(
        MoonCollectDirection first,
        double firstTime,
        MoonCollectDirection second,
        double secondTime
    )
    {
        if (
            second != MoonCollectEnemyVisual.Opposite(first)
            || Math.Abs(secondTime - firstTime) > PairWindowSeconds + Same
        )
            return false;
        for (int i = 0; i < States.Length; i++)
            if (
                IsOppositeHit(i)
                && MatchesDirection(i, first)
                && IsInHitWindow(i, firstTime)
                && IsInHitWindow(i, secondTime)
            )
                return true;
        return false;
    }
}
