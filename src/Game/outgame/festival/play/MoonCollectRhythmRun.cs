/// <summary>
/// The rules of one play. Its owner says how far the song is and when the player struck which lane; it answers with
/// judgements, hearts, combo and score. It knows nothing of clocks, keys or pictures. A foe is a note of the chart and
/// is named by its place there. Which strikes it needs, its <see cref="NoteKind"/> says.
/// </summary>
public sealed partial class MoonCollectRhythmRun
{
    public const double PairWindowSeconds = 0.1;

    /// <summary>Times that differ by less are the same moment.</summary>
    internal const double Same = 1e-6;
    const int PerfectScore = 100,
        GoodScore = 70;

    /// <summary>A strike that reaches nobody is a mistake only while a foe is at most this near.</summary>
    const float NearCells = 2;

    public readonly MoonCollectRhythmChart Chart;
    public readonly MoonCollectNoteState[] States;

    readonly double _goodWindow,
        _perfectWindow;

    readonly PlayedNote[] _notes;

    /// <param name="halfHearts">How many the hero begins with, and the most he can have.</param>
    /// <param name="recoveryHeart">Whether two of the notes are hearts instead of foes.</param>
    /// <param name="practice">Whether the hero loses no hearts.</param>
    public MoonCollectRhythmRun(
        MoonCollectRhythmChart chart,
        int halfHearts,
        double goodSeconds,
        double perfectSeconds,
        bool recoveryHeart,
        bool practice,
        int difficultyLevel
    )
        : this(
            new SongRoles(Checked(chart), difficultyLevel, recoveryHeart, roster: null),
            halfHearts,
            goodSeconds,
            perfectSeconds,
            practice
        ) { }

    internal MoonCollectRhythmRun(
        SongRoles roles,
        int halfHearts,
        double goodSeconds,
        double perfectSeconds,
        bool practice
    )
    {
        if (!(goodSeconds >= perfectSeconds && halfHearts >= 1 && goodSeconds > 0 && perfectSeconds >= 0))
            throw new ArgumentException("하트/타격 판정 범위 설정 오류");
        Chart = roles.Chart;
        States = new MoonCollectNoteState[Chart.notes.Length];
        Practice = practice;
        _goodWindow = goodSeconds;
        _perfectWindow = perfectSeconds;
        HalfHearts = MaxHalfHearts = halfHearts;
        RecoveryNoteIndices = roles.Hearts;
        _notes = [.. States.Select((_, note) => new PlayedNote(roles[note], roles[note].StrikesOf(Chart, note)))];
        DoubleHitCount = _notes.Count(static note => note.Kind is SkeletonNote);
    }

    public event Action<int>? Spawned;
    public event Action<int, MoonCollectJudgement>? Resolved;
    public event Action<int>? GuardBroken;

    /// <summary>How many foes are skeletons.</summary>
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

    /// <summary>The notes that are hearts.</summary>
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

    /// <summary>Every foe was struck without a mistake, though the song may still go on.</summary>
    public bool IsFlawless => MonsterCount > 0 && Kills == MonsterCount && !ComboBroken;
    public bool FullCombo => Completed && IsFlawless;

    /// <summary>
    /// Lets foes appear, and lets those that weren't struck reach the hero. An earlier time than before changes
    /// nothing.
    /// </summary>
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

        if (FindInReach(direction, songTime, isOnThisLane: true) is { } struck)
            return Strike(struck, direction, songTime);
        if (FindInReach(direction, songTime, isOnThisLane: false) is not { } missed)
            return IsMonsterNear(songTime) ? BreakCombo(MoonCollectJudgement.Empty) : Judge(MoonCollectJudgement.None);
        // Striking another lane while a heart comes does no harm.
        if (IsRecovery(missed))
            return Judge(MoonCollectJudgement.None);
        _notes[missed].IsSpoiled = true;
        return BreakCombo(MoonCollectJudgement.WrongDirection);
    }

    static MoonCollectRhythmChart Checked(MoonCollectRhythmChart chart)
    {
        chart.ValidateOrThrow();
        return chart;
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
    /// Of the notes that can be struck at that time, finds the one nearest to its moment. Of two equally near ones the
    /// first in the chart counts.
    /// </summary>
    /// <param name="isOnThisLane">False to look on the other lanes.</param>
    int? FindInReach(MoonCollectDirection direction, double time, bool isOnThisLane)
    {
        float beat = Chart.BeatAtTime(time);
        int? nearest = null;
        double least = double.MaxValue;
        for (int i = 0; i < States.Length; i++)
        {
            if (States[i] != MoonCollectNoteState.Active || _notes[i].IsSpoiled)
                continue;
            if (MatchesDirection(i, direction) != isOnThisLane)
                continue;
            if (!IsInHitWindow(i, time) && !(IsRecovery(i) && RemainingCells(i, beat) <= NearCells))
                continue;
            double away = Math.Abs(time - TargetTime(i));
            if (away >= least)
                continue;
            nearest = i;
            least = away;
        }
        return nearest;
    }

    MoonCollectJudgement Strike(int note, MoonCollectDirection direction, double time)
    {
        LastResolvedTime = time;
        LastResolvedNote = note;
        LastResolvedTargetTime = TargetTime(note);
        bool isPerfect = Math.Abs(time - LastResolvedTargetTime) <= _perfectWindow;
        PlayedNote struck = _notes[note];
        if (!struck.TryStrike(direction, time, isPerfect))
            return Judge(MoonCollectJudgement.None);
        if (!struck.IsDone)
            return struck.Waits ? BreakGuard(note) : Judge(MoonCollectJudgement.Paired);
        States[note] = MoonCollectNoteState.Hit;
        if (IsRecovery(note))
        {
            LastRecoveredHalfHearts = 0;
            return Resolve(note, MoonCollectJudgement.RecoveryPassed);
        }
        Kills++;
        Combo++;
        MaxCombo = Math.Max(MaxCombo, Combo);
        Score += struck.IsPerfect ? PerfectScore : GoodScore;
        return Resolve(note, struck.IsPerfect ? MoonCollectJudgement.Perfect : MoonCollectJudgement.Good);
    }

    MoonCollectJudgement BreakGuard(int note)
    {
        GuardsBroken++;
        Judge(MoonCollectJudgement.Guarded);
        GuardBroken?.Invoke(note);
        return MoonCollectJudgement.Guarded;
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
