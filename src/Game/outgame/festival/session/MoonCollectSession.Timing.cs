using Engine;

/// <summary>How much later than the music this player hears, sees and presses, and how that is measured.</summary>
public sealed partial class MoonCollectSession
{
    public const string TimingPreference = "MoonCollect.LocalTimingMs.v1";

    public static int SavedTimingOffsetMs =>
        Math.Clamp(
            Game.Of<KeyValueStore>().GetInt(TimingPreference),
            -MoonCollectCalibrationTrial.MaxOffsetMs,
            MoonCollectCalibrationTrial.MaxOffsetMs
        );

    /// <summary>
    /// How much later than the music this player presses; below 0 if earlier. A change counts from the next play on.
    /// </summary>
    public int TimingOffsetMs { get; private set; }

    /// <summary>Whether the play that is under way or has just ended is a measurement.</summary>
    public bool IsCalibration => _play?.Trial is not null;
    public bool CalibrationFinished => _play is { Trial: not null, EndedAt: not null };

    /// <summary>Whether the last measurement has found an offset, which is stored by now.</summary>
    public bool CalibrationApplied { get; private set; }
    public int CalibrationSamples => _play?.Trial?.Count ?? 0;
    public string CalibrationResult { get; private set; } = "";

    public bool TimingDetails { get; set; }
    public string TimingSummary =>
        _play?.Trial is { } trial
            ? _texts.Format("festival.tally.measure", trial.Count, trial.Expected)
            : _tally.Summary(_texts);

    /// <summary>How many presses the game heard of only when their moment had already been judged.</summary>
    public int LateInputCount => _play?.Timeline.RejectedLateInputs ?? 0;

    /// <summary>
    /// Which beat of its set the measurement is at, such as "2/4", or words for the pauses between sets.
    /// </summary>
    public string CalibrationBeatLabel
    {
        get
        {
            if (_play is not { Trial: { } trial, Run: var run })
                return "";
            float beat = run.Chart.BeatAtTime(PlayTime);
            for (int set = 0; set < MoonCollectCalibrationTrial.SetCount; set++)
            {
                int first = trial.HitBeat(set * trial.BeatsPerSet);
                if (beat < first)
                    return _texts.Get(set == 0 ? "festival.measure.ready" : "festival.measure.rest");
                if (beat < first + trial.BeatsPerSet)
                    return $"{(int)(beat - first) + 1}/{trial.BeatsPerSet}";
            }
            return _texts.Get("festival.measure.done");
        }
    }

    /// <summary>Tells in a sentence how far the measurement is and how many presses it has.</summary>
    public string CalibrationProgress
    {
        get
        {
            if (_play is not { Trial: { } trial, Run: var run })
                return "";
            if (run.Finished)
                return _texts.Get(CalibrationApplied ? "festival.measure.saved" : "festival.measure.kept");
            for (int set = 0; set < MoonCollectCalibrationTrial.SetCount; set++)
            {
                double first = run.HitTime(set * trial.BeatsPerSet),
                    last = run.HitTime((set + 1) * trial.BeatsPerSet - 1);
                if (PlayTime < first - MoonCollectCalibrationTrial.CaptureWindowSeconds)
                    return _texts.Format(
                        "festival.measure.soon",
                        _texts.Get(set == 0 ? "festival.measure.ready" : "festival.measure.resting"),
                        set + 1,
                        Math.Ceiling(first - PlayTime)
                    );
                if (PlayTime <= last + MoonCollectCalibrationTrial.CaptureWindowSeconds)
                    return _texts.Format(
                        "festival.measure.set",
                        set + 1,
                        trial.SamplesInSet(set),
                        trial.BeatsPerSet,
                        trial.Count,
                        trial.Expected
                    );
            }
            return _texts.Format("festival.measure.counting", trial.Count, trial.Expected);
        }
    }

    public string TimingReport() =>
        _texts.Format(
            "festival.tally.report",
            Theme,
            SelectedDifficulty.level,
            SongTally.Signed(TimingOffsetMs),
            TimingSummary,
            LateInputCount
        ) + _tally.Report(_texts);

    /// <summary>Stores the offset. False, and nothing changes, during a play.</summary>
    public bool SetTimingOffset(int milliseconds)
    {
        if (_play is { IsActive: true })
            return false;
        TimingOffsetMs = Math.Clamp(
            MoonCollectCalibrationTrial.Rounded(milliseconds),
            -MoonCollectCalibrationTrial.MaxOffsetMs,
            MoonCollectCalibrationTrial.MaxOffsetMs
        );
        KeyValueStore store = Game.Of<KeyValueStore>();
        store.SetInt(TimingPreference, TimingOffsetMs);
        store.Flush();
        return true;
    }

    /// <summary>Begins a measurement: three sets of presses along a plain beat.</summary>
    /// <param name="beats">The presses in each set: 4 or 8.</param>
    public void StartCalibration(int beats)
    {
        if (beats is not (4 or 8))
            throw new ArgumentOutOfRangeException(nameof(beats));
        CalibrationApplied = false;
        CalibrationResult = "";
        StartRun(beats);
    }

    /// <summary>Counts how early or late a good strike was, for the measurement or for the song's report.</summary>
    void Count(SongPlay play, int note, MoonCollectJudgement judgement)
    {
        if (judgement is not (MoonCollectJudgement.Perfect or MoonCollectJudgement.Good))
            return;
        double errorMs = (play.Run.LastResolvedTime - play.Run.LastResolvedTargetTime) * 1000;
        if (play.Trial is not { } trial)
        {
            _tally.Add(
                judgement == MoonCollectJudgement.Perfect,
                play.Run.HitTime(note) / play.Run.Chart.PlaybackDuration,
                errorMs
            );
            return;
        }
        trial.Record(note, errorMs);
        Say(
            "festival.measure.set",
            note / trial.BeatsPerSet + 1,
            trial.SamplesInSet(note / trial.BeatsPerSet),
            trial.BeatsPerSet,
            trial.Count,
            trial.Expected
        );
    }

    void CompleteCalibration(MoonCollectCalibrationTrial trial)
    {
        bool isMeasured = trial.TryResult(out int milliseconds, out string reason);
        CalibrationApplied = isMeasured && SetTimingOffset(milliseconds);
        Say(
            CalibrationApplied ? "festival.measure.result" : "festival.measure.no-result",
            reason,
            SongTally.Signed(TimingOffsetMs)
        );
        CalibrationResult = JudgementText;
        Log.Info("[MoonCollectCalibration] " + CalibrationResult.ReplaceLineEndings(" "));
    }
}
