/// <summary>What can be asked about each foe. Times are seconds of the song.</summary>
public sealed partial class MoonCollectRhythmRun
{
    public bool IsRecovery(int index)
    {
        foreach (int heart in RecoveryNoteIndices)
            if (heart == index)
                return true;
        return false;
    }

    public bool IsDoubleHit(int index) => (uint)index < (uint)_doubleHits.Length && _doubleHits[index];

    public bool IsOppositeHit(int index) => Chart.notes[index].oppositeHit && !_doubleHits[index];

    public bool PairSideHit(int index, MoonCollectDirection direction) =>
        (_pairInputs[index] & 1 << (int)direction) != 0;

    public bool MatchesDirection(int index, MoonCollectDirection direction) =>
        Chart.notes[index].direction == direction
        || IsOppositeHit(index) && MoonCollectEnemyVisual.Opposite(Chart.notes[index].direction) == direction;

    public bool IsGuardBroken(int index) => _guardBroken[index];

    public bool IsAwaitingFollowup(int index) =>
        _guardBroken[index] && !_spoiled[index] && States[index] == MoonCollectNoteState.Active;

    public double GuardInputTime(int index) => _guardInputTime[index];

    public double SpawnTime(int index) => Chart.TimeAtBeat(Chart.SpawnBeat(index));

    public double HitTime(int index) => Chart.TimeAtBeat(Chart.notes[index].hitBeat);

    public double FollowupTime(int index) => Chart.TimeAtBeat(Chart.FollowupBeat(index));

    /// <summary>When the foe should be struck next.</summary>
    public double TargetTime(int index) => _guardBroken[index] ? FollowupTime(index) : HitTime(index);

    /// <summary>When the foe reaches the hero.</summary>
    public double ImpactTime(int index) =>
        Chart.TimeAtBeat((_doubleHits[index] ? Chart.FollowupBeat(index) : Chart.notes[index].hitBeat) + 1);

    public double HalfBeatSeconds(int index) => FollowupTime(index) - HitTime(index);

    public float RemainingCells(int index, float beat) =>
        MoonCollectDoubleHitPattern.RemainingCells(Chart, _doubleHits[index], index, beat);

    public bool IsInHitWindow(int index, double songTime)
    {
        if (States[index] != MoonCollectNoteState.Active || _spoiled[index])
            return false;
        if (Math.Abs(songTime - TargetTime(index)) > _goodWindow || songTime >= ImpactTime(index))
            return false;
        if (_pairInputs[index] != 0 && songTime - _pairInputTime[index] > PairWindowSeconds + Same)
            return false;
        // The blow that broke the guard is never the second one too.
        return !_guardBroken[index] || songTime - _guardInputTime[index] > Same;
    }

    /// <summary>The second blow at a skeleton, or the second side of a pair, which need not wait.</summary>
    public bool CanFollowup(MoonCollectDirection direction, double time)
    {
        for (int i = 0; i < States.Length; i++)
        {
            if (!_guardBroken[i] && _pairInputs[i] == 0 || !IsInHitWindow(i, time))
                continue;
            if (_guardBroken[i] && Chart.notes[i].direction == direction)
                return true;
            if (_pairInputs[i] != 0 && MatchesDirection(i, direction) && !PairSideHit(i, direction))
                return true;
        }
        return false;
    }

    /// <summary>Two presses that belong to one pair.</summary>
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
