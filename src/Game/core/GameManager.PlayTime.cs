using Engine;
using OutGame.Analytics;

/// <summary>Counts how long is played: in this run, and ever.</summary>
public partial class GameManager
{
    const int PLAYTIME_SAVE_INTERVAL = 5;

    // In steps, since a sum of their fractions drifts away over the hours.
    long _runPlaySteps;
    int _stepsSinceSave;
    double _analyticsPlayTimeRemainderMs;
    bool _skipAnalyticsPlayTimeFrame;

    /// <summary>
    /// At the start of each run, with what a continued one was played before. Time in the camp belongs to no run.
    /// </summary>
    public void BeginRunPlayTime(int playSeconds = 0)
    {
        (_runPlaySteps, _stepsSinceSave) = (Math.Max(0L, playSeconds) * Clock.StepsPerSecond, 0);
        SaveLoadDataManager.Instance.EnsureRuntime().playSeconds = Math.Max(0, playSeconds);
    }

    /// <summary>At the end of each run, won, lost or given up: its time joins the lifetime total, once.</summary>
    public void FoldRunPlayTime()
    {
        SaveLoadDataManager save = SaveLoadDataManager.Instance;
        save.EnsureRuntime().playSeconds = RunPlaySeconds;
        save.AccumulateAndClearRuntimePlayTime();
        // Counting on from the old value would add this run to the next one too.
        (_runPlaySteps, _stepsSinceSave) = (0, 0);
    }

    public void FlushRunPlaytimeToRuntimeAndMaybeSave(bool immediate)
    {
        // Asked without a search, so that closing the game still finds it.
        SaveLoadDataManager save = SaveLoadDataManager.Instance;
        SaveLoadDataManager.RunRuntime runtime = save.EnsureRuntime();
        int seconds = RunPlaySeconds;
        if (seconds != runtime.playSeconds)
        {
            runtime.playSeconds = seconds;
            save.SaveCheckpoint(SaveMode.AutoRuntimeIfInRun, immediate);
        }
        else if (immediate)
            save.SaveCheckpoint(SaveMode.MetaOnly, immediate);
    }

    public int RunPlaySeconds =>
        Math.Round(_runPlaySteps / (double)Clock.StepsPerSecond) is <= int.MaxValue and var seconds ? (int)seconds : 0;

    /// <summary>Once for each step in which play doesn't wait.</summary>
    void CountPlayTime()
    {
        bool countsForAnalytics =
            !_skipAnalyticsPlayTimeFrame
            && !Game.Application.IsPaused
            && Game.Application.HasFocus
            && Clock.Scale > 0
            && CurrentState is (GameState.Tutorial or GameState.Camp or GameState.InRun);
        _skipAnalyticsPlayTimeFrame = false;
        if (countsForAnalytics)
            AccumulateAnalyticsCumulativePlayTime(Clock.StepSeconds);
        _runPlaySteps++;
        if (++_stepsSinceSave < PLAYTIME_SAVE_INTERVAL * Clock.StepsPerSecond)
            return;
        _stepsSinceSave = 0;
        FlushRunPlaytimeToRuntimeAndMaybeSave(immediate: false);
    }

    void AccumulateAnalyticsCumulativePlayTime(float elapsedSeconds)
    {
        if (!(elapsedSeconds > 0) || float.IsInfinity(elapsedSeconds))
            return;
        SaveLoadDataManager save = SaveLoadDataManager.Instance;
        if (!save.Local.analyticsCumulativePlayTimeInitialized)
        {
            SaveLoadDataManager.EnsureAnalyticsCumulativePlayTimeInitialized(save.CurrentGameData);
            _analyticsPlayTimeRemainderMs = 0;
        }
        double milliseconds = elapsedSeconds * 1000.0 + _analyticsPlayTimeRemainderMs;
        long whole = (long)milliseconds;
        _analyticsPlayTimeRemainderMs = milliseconds - whole;
        save.Local.analyticsCumulativePlayTimeMs = AnalyticsCumulativePlayTime.AddMilliseconds(
            save.Local.analyticsCumulativePlayTimeMs,
            whole
        );
    }
}
