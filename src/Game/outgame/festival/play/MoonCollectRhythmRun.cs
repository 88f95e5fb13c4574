/// <summary>
/// The rules of one play. Whoever owns it tells how far the song is and which strikes were made when; it answers with
/// judgements, hearts, combo and score. It knows no clock, no key and no picture.
/// </summary>
public sealed partial class MoonCollectRhythmRun
{
    public const double PairWindowSeconds = 0.1;

    /// <summary>Times that differ by less are the same moment.</summary>
    internal const double Same = 1e-6;
    const int PerfectScore = 100,
        GoodScore = 70;

    /// <summary>A blow into the air counts as a mistake only while a foe is so near.</summary>
    const float NearCells = 2;

    public readonly MoonCollectRhythmChart Chart;
    public readonly MoonCollectNoteState[] States;

    readonly double _goodWindow,
        _perfectWindow;

    // For each note: a blow elsewhere has spoiled it, it needs two strikes, and what the first of them was like.
    readonly bool[] _spoiled,
        _doubleHits,
        _guardBroken,
        _guardPerfect,
        _pairPerfect;
    readonly double[] _guardInputTime,
        _pairInputTime;

    /// <summary>A bit for each side from which a pair was struck.</summary>
    readonly int[] _pairInputs;

    /// <param name="halfHearts">How many the hero begins with, and the most he can have.</param>
    /// <param name="recoveryHeart">Two foes are hearts.</param>
    /// <param name="practice">No heart is lost.</param>
    public MoonCollectRhythmRun(
        MoonCollectRhythmChart chart,
        int halfHearts,
        double goodSeconds,
        double perfectSeconds,
        bool recoveryHeart,
        bool practice,
        int difficultyLevel
    )
    {
        chart.ValidateOrThrow();
        if (!(goodSeconds >= perfectSeconds && halfHearts >= 1 && goodSeconds > 0 && perfectSeconds >= 0))
            throw new ArgumentException("하트/타격 판정 범위 설정 오류");
        int count = chart.notes.Length;
        Chart = chart;
        States = new MoonCollectNoteState[count];
        Practice = practice;
        _goodWindow = goodSeconds;
        _perfectWindow = perfectSeconds;
        HalfHearts = MaxHalfHearts = halfHearts;
        RecoveryNoteIndices = recoveryHeart ? FindRecoveryNotes(chart) : [];
        _spoiled = new bool[count];
        _guardBroken = new bool[count];
        _guardPerfect = new bool[count];
        _pairPerfect = new bool[count];
        _guardInputTime = new double[count];
        _pairInputTime = new double[count];
        _pairInputs = new int[count];
        _doubleHits = MoonCollectDoubleHitPattern.Build(chart, difficultyLevel, RecoveryNoteIndex);
        foreach (int heart in RecoveryNoteIndices)
            _doubleHits[heart] = false;
        DoubleHitCount = _doubleHits.Count(needsTwo => needsTwo);
    }

    public event Action<int>? Spawned;
    public event Action<int, MoonCollectJudgement>? Resolved;
    public event Action<int>? GuardBroken;

    public int DoubleHitCount { get; }
    public int GuardsBroken { get; private set; }
    public int LastResolvedNote { get; private set; } = -1;
    public double LastResolvedTargetTime { get; private set; }
    public int HalfHearts { get; private set; }
    public int Score { get; private set; }
    public int Kills { get; private set; }
    public int Combo { get; private set; }
    public int MaxCombo { get; private set; }
    public bool ComboBroken { get; private set; }
    public int MaxHalfHearts { get; }

    /// <summary>The hearts among the notes.</summary>
    public int[] RecoveryNoteIndices { get; }
    public int RecoveryCollected { get; private set; }
    public int LastRecoveredHalfHearts { get; private set; }
    public double LastResolvedTime { get; private set; }
    public bool Practice { get; }
    public bool Completed { get; private set; }
    public double SongTime { get; private set; } = -1;
    public MoonCollectJudgement LastJudgement { get; private set; }

    public bool Failed => HalfHearts < 1;
    public bool Finished => Failed || Completed;
    public int MonsterCount => Chart.notes.Length - RecoveryNoteIndices.Length;
    public int RecoveryNoteIndex => RecoveryNoteIndices is [int first, ..] ? first : -1;

    /// <summary>Every foe was struck and no blow was lost, though the song may still go on.</summary>
    public bool IsFlawless => MonsterCount > 0 && Kills == MonsterCount && !ComboBroken;
    public bool FullCombo => Completed && IsFlawless;

    /// <summary>Plain foes nearest to a third and to two thirds of the song.</summary>
    public static int[] FindRecoveryNotes(MoonCollectRhythmChart chart)
    {
        var found = new List<int>(2);
        for (int third = 1; third <= 2; third++)
        {
            double wanted = chart.PlaybackDuration * third / 3,
                nearest = double.MaxValue;
            int? best = null;
            for (int i = 0; i < chart.notes.Length; i++)
            {
                MoonCollectNote note = chart.notes[i];
                double away = Math.Abs(chart.TimeAtBeat(note.hitBeat) - wanted);
                if (note.fastApproach || note.doubleHit || note.oppositeHit || found.Contains(i) || away >= nearest)
                    continue;
                best = i;
                nearest = away;
            }
            if (best is { } heart)
                found.Add(heart);
        }
        found.Sort();
        return [.. found];
    }

    public static int FindRecoveryNote(MoonCollectRhythmChart chart) =>
        FindRecoveryNotes(chart) is [int first, ..] ? first : -1;

    /// <summary>Brings the foes on and lets those that nobody struck reach the hero. Time never runs back.</summary>
    public void Advance(double songTime)
    {
        if (Finished)
            return;
        SongTime = Math.Max(SongTime, songTime);
        for (int i = 0; i < States.Length; i++)
        {
            if (States[i] == MoonCollectNoteState.Pending && SpawnTime(i) <= SongTime)
            {
                States[i] = MoonCollectNoteState.Active;
                Spawned?.Invoke(i);
            }
            if (States[i] != MoonCollectNoteState.Active || ImpactTime(i) > SongTime)
                continue;
            Land(i);
            if (Failed)
                return;
        }
        Completed = SongTime >= Chart.PlaybackDuration;
    }

    /// <summary>Judges a strike at the moment at which it was made.</summary>
    public MoonCollectJudgement Attack(MoonCollectDirection direction, double songTime)
    {
        Advance(songTime);
        bool isFading =
            Chart.playbackEndSeconds > 0
            && songTime >= Chart.PlaybackDuration - MoonCollectRhythmChart.EndingFadeSeconds;
        if (Finished || songTime < 0 || isFading)
            return MoonCollectJudgement.None;

        (int? match, int? mismatch) = FindInReach(direction, songTime);
        if (match is { } struck)
            return Strike(struck, direction, songTime);
        if (mismatch is not { } spoiled)
            return IsMonsterNear(songTime) ? BreakCombo(MoonCollectJudgement.Empty) : Judge(MoonCollectJudgement.None);
        // A heart is not spoiled by a blow that goes elsewhere.
        if (IsRecovery(spoiled))
            return Judge(MoonCollectJudgement.None);
        _spoiled[spoiled] = true;
        return BreakCombo(MoonCollectJudgement.WrongDirection);
    }

    /// <summary>A foe or a heart has reached the hero.</summary>
    void Land(int note)
    {
        bool isHeart = IsRecovery(note);
        States[note] = isHeart ? MoonCollectNoteState.Hit : MoonCollectNoteState.Miss;
        LastResolvedNote = note;
        LastResolvedTime = ImpactTime(note);
        LastResolvedTargetTime = TargetTime(note);
        if (isHeart)
        {
            LastRecoveredHalfHearts = Math.Min(1, MaxHalfHearts - HalfHearts);
            HalfHearts += LastRecoveredHalfHearts;
            RecoveryCollected++;
            Resolve(note, MoonCollectJudgement.Recover);
            return;
        }
        if (!Practice)
            HalfHearts--;
        BreakCombo(MoonCollectJudgement.Miss);
        Resolve(note, MoonCollectJudgement.Miss);
    }

    /// <summary>
    /// The nearest to its moment that the strike fits, and the nearest that it doesn't fit. Of two equal ones the
    /// first.
    /// </summary>
    (int? Match, int? Mismatch) FindInReach(MoonCollectDirection direction, double time)
    {
        float beat = Chart.BeatAtTime(time);
        int? match = null;
        int? mismatch = null;
        double matchAway = double.MaxValue,
            mismatchAway = double.MaxValue;
        for (int i = 0; i < States.Length; i++)
        {
            if (States[i] != MoonCollectNoteState.Active || _spoiled[i])
                continue;
            if (!IsInHitWindow(i, time) && !(IsRecovery(i) && RemainingCells(i, beat) <= NearCells))
                continue;
            double away = Math.Abs(time - TargetTime(i));
            if (MatchesDirection(i, direction))
            {
                if (away < matchAway)
                {
                    match = i;
                    matchAway = away;
                }
            }
            else if (away < mismatchAway)
            {
                mismatch = i;
                mismatchAway = away;
            }
        }
        return (match, mismatch);
    }

    MoonCollectJudgement Strike(int note, MoonCollectDirection direction, double time)
    {
        LastResolvedTime = time;
        LastResolvedNote = note;
        LastResolvedTargetTime = TargetTime(note);
        bool isPerfect = Math.Abs(time - LastResolvedTargetTime) <= _perfectWindow;
        if (IsOppositeHit(note))
        {
            if (PairSideHit(note, direction))
                return Judge(MoonCollectJudgement.None);
            bool isFirst = _pairInputs[note] == 0;
            _pairInputs[note] |= 1 << (int)direction;
            if (isFirst)
            {
                _pairInputTime[note] = time;
                _pairPerfect[note] = isPerfect;
                return Judge(MoonCollectJudgement.Paired);
            }
            isPerfect &= _pairPerfect[note];
        }
        if (_doubleHits[note])
        {
            if (!_guardBroken[note])
            {
                _guardBroken[note] = true;
                _guardInputTime[note] = time;
                _guardPerfect[note] = isPerfect;
                GuardsBroken++;
                Judge(MoonCollectJudgement.Guarded);
                GuardBroken?.Invoke(note);
                return MoonCollectJudgement.Guarded;
            }
            isPerfect &= _guardPerfect[note];
        }
        States[note] = MoonCollectNoteState.Hit;
        if (IsRecovery(note))
        {
            LastRecoveredHalfHearts = 0;
            return Resolve(note, MoonCollectJudgement.RecoveryPassed);
        }
        Kills++;
        Combo++;
        MaxCombo = Math.Max(MaxCombo, Combo);
        Score += isPerfect ? PerfectScore : GoodScore;
        return Resolve(note, isPerfect ? MoonCollectJudgement.Perfect : MoonCollectJudgement.Good);
    }

    bool IsMonsterNear(double time)
    {
        float beat = Chart.BeatAtTime(time);
        for (int i = 0; i < States.Length; i++)
            if (States[i] == MoonCollectNoteState.Active && !IsRecovery(i) && RemainingCells(i, beat) <= NearCells)
                return true;
        return false;
    }

    MoonCollectJudgement Judge(MoonCollectJudgement judgement) => LastJudgement = judgement;

    MoonCollectJudgement BreakCombo(MoonCollectJudgement why)
    {
        Combo = 0;
        ComboBroken = true;
        return Judge(why);
    }

    MoonCollectJudgement Resolve(int note, MoonCollectJudgement judgement)
    {
        Judge(judgement);
        Resolved?.Invoke(note, judgement);
        return judgement;
    }
}
