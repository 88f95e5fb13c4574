using Engine;
using OutGame.Analytics;

/// <summary>Counts how long is played: in this run, and ever.</summary>
public sealed class PlayClock(GameManager game)
{
    /// <summary>
    /// How much of the time a crash may cost. The whole save is written for that, but even a very large one takes only
    /// 3 ms of a step.
    /// </summary>
    const int SecondsBetweenSaves = 5;

    // Counted in steps, since a sum of fractions of a second would become wrong over the hours.
    long _runSteps;
    int _stepsSinceSave;

    /// <summary>The fraction of a millisecond that the lifetime total, kept in whole ones, doesn't hold yet.</summary>
    double _remainderMs;

    static SaveLoadDataManager Save => SaveLoadDataManager.Instance;

    /// <summary>How long this run has been played.</summary>
    public int Seconds => (int)Math.Round(_runSteps / (double)Clock.StepsPerSecond);

    bool IsPlayerThere =>
        game.Game.Application is { IsPaused: false, HasFocus: true }
        && game.Clock.Scale > 0
        && game.CurrentState
            is (GameManager.GameState.Tutorial or GameManager.GameState.Camp or GameManager.GameState.InRun);

    /// <summary>
    /// Called at the start of each run. Counts from 0 or, in a continued run, from the time that it was played before.
    /// What was counted in the camp is dropped, since it belongs to no run.
    /// </summary>
    public void Begin(int playSeconds = 0)
    {
        Save.Runtime.playSeconds = playSeconds;
        _runSteps = playSeconds * (long)Clock.StepsPerSecond;
        _stepsSinceSave = 0;
    }

    /// <summary>
    /// Called at the end of each run, whether won, lost or given up. Adds its time to the lifetime total.
    /// </summary>
    public void Fold()
    {
        Save.Runtime.playSeconds = Seconds;
        Save.AccumulateAndClearRuntimePlayTime();
        // Counting on from the old value would add this run to the next one too.
        _runSteps = 0;
        _stepsSinceSave = 0;
    }

    /// <summary>
    /// Writes the time into the save. The file follows soon if another second has passed, and at once if that is asked
    /// for.
    /// </summary>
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

    /// <summary>Called in each step in which play doesn't wait.</summary>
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
