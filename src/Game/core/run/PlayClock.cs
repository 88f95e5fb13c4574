using Engine;
using OutGame.Analytics;

/// <summary>Counts how long is played: in this run, and ever.</summary>
public sealed class PlayClock(GameManager game)
{
    const int SecondsBetweenSaves = 5;

    // In steps, since a sum of their fractions drifts away over the hours.
    long _runSteps;
    int _stepsSinceSave;

    /// <summary>Of the lifetime total, which is kept in whole milliseconds.</summary>
    double _remainderMs;

    static SaveLoadDataManager Save => SaveLoadDataManager.Instance;

    /// <summary>Played in this run.</summary>
    public int Seconds => (int)Math.Round(_runSteps / (double)Clock.StepsPerSecond);

    bool IsPlayerThere =>
        game.Game.Application is { IsPaused: false, HasFocus: true }
        && game.Clock.Scale > 0
        && game.CurrentState
            is (GameManager.GameState.Tutorial or GameManager.GameState.Camp or GameManager.GameState.InRun);

    /// <summary>
    /// At the start of each run, with what a continued one was played before. Time in the camp belongs to no run.
    /// </summary>
    public void Begin(int playSeconds = 0)
    {
        Save.Runtime.playSeconds = Math.Max(0, playSeconds);
        _runSteps = Save.Runtime.playSeconds * (long)Clock.StepsPerSecond;
        _stepsSinceSave = 0;
    }

    /// <summary>At the end of each run, won, lost or given up: its time joins the lifetime total, once.</summary>
    public void Fold()
    {
        Save.Runtime.playSeconds = Seconds;
        Save.AccumulateAndClearRuntimePlayTime();
        // Counting on from the old value would add this run to the next one too.
        _runSteps = 0;
        _stepsSinceSave = 0;
    }

    /// <summary>Into the save, and into its file when there is something new or at once.</summary>
    public void Keep(bool immediate)
    {
        if (Seconds != Save.Runtime.playSeconds)
        {
            Save.Runtime.playSeconds = Seconds;
            Save.SaveCheckpoint(SaveMode.AutoRuntimeIfInRun, immediate);
        }
        else if (immediate)
            Save.SaveCheckpoint(SaveMode.MetaOnly, immediate: true);
    }

    /// <summary>Once for each step in which play doesn't wait.</summary>
    public void CountStep()
    {
        if (IsPlayerThere)
            CountForever();
        _runSteps++;
        if (++_stepsSinceSave < SecondsBetweenSaves * Clock.StepsPerSecond)
            return;
        _stepsSinceSave = 0;
        Keep(immediate: false);
    }

    void CountForever()
    {
        LocalData local = Save.Local;
        if (!local.analyticsCumulativePlayTimeInitialized)
        {
            SaveLoadDataManager.EnsureAnalyticsCumulativePlayTimeInitialized(Save.CurrentGameData);
            _remainderMs = 0;
        }
        double milliseconds = Clock.StepSeconds * 1000.0 + _remainderMs;
        long whole = (long)milliseconds;
        _remainderMs = milliseconds - whole;
        local.analyticsCumulativePlayTimeMs = AnalyticsCumulativePlayTime.AddMilliseconds(
            local.analyticsCumulativePlayTimeMs,
            whole
        );
    }
}
