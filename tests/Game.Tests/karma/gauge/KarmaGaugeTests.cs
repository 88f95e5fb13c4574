/*
 * Adds karma points and checks the level and the points that stay in the gauge. Points go into
 * KarmaManager by a kill, a chest or directly, and its Gauge turns them into levels by the grade
 * table. The constructor sets a small table and a run in a normal stage on bare ground; tests
 * change the save or the table from there.
 */
using Xunit;

public sealed class KarmaGaugeTests : IDisposable
{
    readonly GameDriver _ground = GameDriver.Start("ground");
    readonly KarmaManager _karma;
    readonly SaveLoadDataManager _save;

    public KarmaGaugeTests()
    {
        (_karma, _save) = (_ground.Find<KarmaManager>(), _ground.Find<SaveLoadDataManager>());
        _ground.Find<GameManager>().SetState(GameManager.GameState.InRun);
        _save.Progress.currentStage = StageType.Prison;
        // The first level needs 3 points, the second 4 and the third 5. Each level takes its
        // points out of the gauge.
        _karma.gradeTable = new() { requirements = [3, 4, 5] };
    }

    (int Level, float Points) Gauge => (_karma.Gauge.Level, MathF.Round(_karma.Gauge.Points, 3));

    public void Dispose() => _ground.Dispose();

    /// <summary>
    /// In the first case 2.5 and 3 make 5.5; the level takes 3, and 2.5 stay. A kill in the classic
    /// mode counts 1.5. In the camp and the daily stage the points stay as they were.
    /// </summary>
    [Theory]
    [InlineData(GameModeType.Normal, StageType.Prison, 2.5f, 1, 2.5f)] // A kill counts 3.
    [InlineData(GameModeType.Classic, StageType.Prison, 0, 0, 1.5f)]
    [InlineData(GameModeType.Normal, StageType.Tutorial, 9, 1, 2)]
    [InlineData(GameModeType.Normal, StageType.StoneDaily, 1, 0, 1)]
    [InlineData(GameModeType.Normal, StageType.Camp, 1, 0, 1)]
    public void The_fallen_fill_it(GameModeType mode, StageType stage, float before, int level, float after)
    {
        (_save.Progress.gameMode, _save.Progress.currentStage) = (mode, stage);
        _save.Runtime.karmaGaugePoints = before;
        // Stays at -1 when no event is raised, which a level of 0 couldn't show.
        int told = -1;
        _karma.OnKarmaChanged += now => told = now;
        _karma.NotifyEnemyKilled();
        Assert.Equal((level, after), Gauge);
        Assert.Equal(stage is StageType.Camp or StageType.StoneDaily ? -1 : level, told);
    }

    [Fact]
    public void Somebody_who_has_fallen_earns_nothing_more()
    {
        Player hero = _ground.Put<Player>("warrior", 3, 3);
        // 12 is 3, 4 and 5, so three levels are reached at once with nothing left over.
        _karma.AddKarmaProgress(12, save: true, emitEvent: true);
        Assert.Equal((3, 0), Gauge);
        hero.ForceKill();
        _karma.NotifyChestOpened();
        Assert.Equal((3, 0), Gauge);
    }

    [Fact]
    public void It_never_looks_full_before_the_level_is_reached()
    {
        // 2.99 of 3 would be shown as nearly 0.997, but the display stops at 0.985.
        _karma.AddKarmaProgress(2.99f, save: false, emitEvent: false);
        Assert.Equal(0.985f, _karma.CurrentFractionalPoints);
        _karma.gradeTable = null;
        // Without a table there is no level, and each one is said to need a single point.
        Assert.Equal((0, 1), (_karma.Gauge.Level, _karma.Gauge.NeededAt(7)));
    }

    /// <summary>Old saves held all points of the run in the gauge.</summary>
    [Theory]
    [InlineData(12, 0.125f, 5)]
    [InlineData(6, 0.15f, 6)]
    [InlineData(50, 1, 39.9999f)]
    public void The_gauge_of_an_old_save_is_counted_anew_once(float before, float shown, float after)
    {
        _save.ActiveRun.runtimeKarmaGaugeIsOfLevel = false;
        _karma.gradeTable = new() { requirements = [3, 4, 40] };
        (_save.Runtime.karmaLevelPoints, _save.Runtime.karmaGaugePoints) = (2, before);
        Assert.Equal(shown, _karma.CurrentFractionalPoints);
        // The two levels cost 3 and 4, so 12 becomes 5, which is 0.125 of the next 40. 6 is less
        // than those 7 and stays; 50 leaves 43 and is held just under 40. The second pass must not
        // take the 7 off again.
        for (int load = 0; load < 2; load++)
            _karma.Gauge.Settle(save: false, emitEvent: false);
        Assert.Equal((2, after), (_karma.Gauge.Level, _karma.Gauge.Points));
    }
}
