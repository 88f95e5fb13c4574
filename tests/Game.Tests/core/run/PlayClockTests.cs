/*
 * Checks how the play clock of GameManager counts the time of a run and what of it reaches the
 * save. The constructor builds a bare game with three managers and takes one step, and Play then
 * moves it on by fixed steps instead of real time. Seconds of the open run stand in playSeconds
 * until Fold moves them into totalPlaySeconds.
 */
using Engine;
using Xunit;

public sealed class PlayClockTests : IDisposable
{
    readonly Game _game = new(log: new TestLog());
    readonly SaveLoadDataManager _save;
    readonly GameManager _manager;

    public PlayClockTests()
    {
        var managers = new SceneObject("Managers");
        managers.Add<EventManager>();
        _save = managers.Add<SaveLoadDataManager>();
        _manager = managers.Add<GameManager>();
        _manager.SetState(GameManager.GameState.InRun);
        _game.Step();
    }

    public void Dispose() => _game.Dispose();

    [Fact]
    public void Two_runs_and_a_rest_in_the_camp_add_up_to_the_time_of_the_runs()
    {
        _manager.PlayClock.Begin();
        Play(6.4f);
        _manager.PlayClock.Fold();
        Assert.Equal((6, 0), (_save.Local.totalPlaySeconds, _save.EnsureRuntime().playSeconds));
        _manager.SetState(GameManager.GameState.Camp);
        Play(11);
        _manager.SetState(GameManager.GameState.InRun);
        _manager.PlayClock.Begin();
        Play(7);
        _manager.PlayClock.Fold();
        Assert.Equal((13, 0), (_save.Local.totalPlaySeconds, _save.EnsureRuntime().playSeconds));
        // 6.4 + 11 + 7 seconds make 24,400 ms: this counter takes in the camp, while the total
        // above leaves its 11 seconds out.
        Assert.InRange(_save.Local.analyticsCumulativePlayTimeMs, 24_390, 24_410);
    }

    [Fact]
    public void Time_stands_still_while_play_waits_and_a_continued_run_counts_on()
    {
        _manager.PlayClock.Begin(100);
        long before = _save.Local.analyticsCumulativePlayTimeMs;
        Action<bool>[] pauses = [v => _manager.onTransition = v, v => _manager.onGameStop = v, _manager.SetPopupPause];
        foreach (Action<bool> pause in pauses)
        {
            pause(true);
            Assert.True(_manager.InGamePlayPauseCheck());
            Play(20);
            pause(false);
        }
        Assert.Equal((1f, before), (_game.Clock.Scale, _save.Local.analyticsCumulativePlayTimeMs));
        Play(2.5f);
        // Losing the focus writes the seconds. 100 + 2.5 reads as 102, without the 60 spent in the
        // three pauses.
        _game.Application.SetFocus(false);
        Assert.Equal(102, _save.EnsureRuntime().playSeconds);
    }

    [Fact]
    public async Task Closing_the_game_keeps_the_time_since_the_last_save()
    {
        _manager.PlayClock.Begin();
        Play(3.5f);
        // Nothing folds the clock here, so quitting itself has to write the 3.5 seconds, which
        // read as 4.
        await _game.Application.Quit();
        Assert.Equal(4, _save.EnsureRuntime().playSeconds);
    }

    void Play(float seconds)
    {
        // Rounded, since a float product just below a whole number would lose a step if it were
        // cut.
        for (int steps = (int)MathF.Round(seconds * Clock.StepsPerSecond); steps > 0; steps--)
            _game.Step();
    }
}
