/// <summary>What can be asked about each note of the chart. All times are seconds of the song.</summary>
public sealed partial class MoonCollectRhythmRun
{
    /// <summary>Whether the note is a heart.</summary>
    public bool IsRecovery(int index)
    {
        foreach (int heart in RecoveryNoteIndices)
            if (heart == index)
                return true;
        return false;
    }

    /// <summary>Whether the note is a skeleton, which needs two strikes. False also if there is no such note.</summary>
    public bool IsDoubleHit(int index) => (uint)index < (uint)_doubleHits.Length && _doubleHits[index];

    /// <summary>Whether the note is a pair, which has to be struck from both sides.</summary>
    public bool IsOppositeHit(int index) => Chart.notes[index].oppositeHit && !_doubleHits[index];

    /// <summary>Whether a pair was already struck from that side.</summary>
    public bool PairSideHit(int index, MoonCollectDirection direction) =>
        (_progress[index].SidesStruck & 1 << (int)direction) != 0;

    public bool MatchesDirection(int index, MoonCollectDirection direction) =>
        Chart.notes[index].direction == direction
        || IsOppositeHit(index) && MoonCollectEnemyVisual.Opposite(Chart.notes[index].direction) == direction;

    /// <summary>Whether a skeleton has had the first of its two strikes.</summary>
    public bool IsGuardBroken(int index) => _doubleHits[index] && _progress[index].FirstStrike is not null;

    public bool IsAwaitingFollowup(int index) =>
        IsGuardBroken(index) && !_progress[index].IsSpoiled && States[index] == MoonCollectNoteState.Active;

    /// <summary>When the first of two strikes was made; 0 before it.</summary>
    public double GuardInputTime(int index) => _progress[index].FirstStrike?.Time ?? 0;

    public double SpawnTime(int index) => Chart.TimeAtBeat(Chart.SpawnBeat(index));

    public double HitTime(int index) => Chart.TimeAtBeat(Chart.notes[index].hitBeat);

    public double FollowupTime(int index) => Chart.TimeAtBeat(Chart.FollowupBeat(index));

    /// <summary>When the foe should be struck next.</summary>
    public double TargetTime(int index) => IsGuardBroken(index) ? FollowupTime(index) : HitTime(index);

    /// <summary>When the foe reaches the hero.</summary>
    public double ImpactTime(int index) =>
        Chart.TimeAtBeat((_doubleHits[index] ? Chart.FollowupBeat(index) : Chart.notes[index].hitBeat) + 1);

    public double HalfBeatSeconds(int index) => FollowupTime(index) - HitTime(index);

    public float RemainingCells(int index, float beat) =>
        MoonCollectDoubleHitPattern.RemainingCells(Chart, _doubleHits[index], index, beat);

    public bool IsInHitWindow(int index, double songTime)
    {
        if (States[index] != MoonCollectNoteState.Active || _progress[index].IsSpoiled)
            return false;
        if (Math.Abs(songTime - TargetTime(index)) > _goodWindow || songTime >= ImpactTime(index))
            return false;
        if (_progress[index].FirstStrike is not { } first)
            return true;
        // A skeleton's second strike has to be another press than the first; a pair's has to follow quickly.
        double since = songTime - first.Time;
        return _doubleHits[index] ? since > Same : since <= PairWindowSeconds + Same;
    }

    /// <summary>
    /// Whether a strike would be the second one at a skeleton or a pair. The hero can make it at once, without resting
    /// after the first.
    /// </summary>
    public bool CanFollowup(MoonCollectDirection direction, double time)
    {
        for (int i = 0; i < States.Length; i++)
            if (
                _progress[i].FirstStrike is not null
                && MatchesDirection(i, direction)
                && !PairSideHit(i, direction)
                && IsInHitWindow(i, time)
            )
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
