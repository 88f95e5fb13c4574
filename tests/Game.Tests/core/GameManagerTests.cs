using Engine;
using Xunit;

public sealed class GameManagerTests : IDisposable
{
    readonly Game _game = new(log: new TestLog());
    readonly SceneObject _managers = new("Managers");
    readonly EventManager _events;
    readonly SaveLoadDataManager _save;
    readonly GameManager _manager;

    public GameManagerTests()
    {
        _events = _managers.Add<EventManager>();
        _save = _managers.Add<SaveLoadDataManager>();
        _manager = _managers.Add<GameManager>();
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
        _game.Application.SetFocus(false);
        Assert.Equal(102, _save.EnsureRuntime().playSeconds);
    }

    [Fact]
    public async Task Closing_the_game_keeps_the_time_since_the_last_save()
    {
        _manager.PlayClock.Begin();
        Play(3.5f);
        await _game.Application.Quit();
        Assert.Equal(4, _save.EnsureRuntime().playSeconds);
    }

    [Fact]
    public void The_first_action_wakes_a_room_that_has_living_enemies()
    {
        var room = new Room(default, RoomType.CombatNoSecret, 10, 0, 0);
        RoomController controller = new SceneObject("Room").Add(new RoomController { roomData = room });
        List<string> told = [];
        _events.OnRoomPhaseChanged += phase => told.Add($"{phase}");
        _events.OnRoomStart += _ => told.Add($"start in {_manager.CurrentRoomPhase}");
        _events.OnCombatEngaged += engaged => told.Add(engaged == room ? "engaged" : "wrong room");

        _manager.CurrentRoom = controller;
        _manager.BroadcastRoomStart(room);
        Assert.False(_manager.TryAdvanceCombatRoomFromEntryToActive("Move"));
        _manager.BroadcastRoomExit(room);
        var body = new SceneObject("Foe") { IsOn = false };
        Enemy foe = body.Add(new Enemy { data = new() });
        Bodies.Complete(body);
        controller.RegisterSpawnedEnemy(foe, countTowardsClear: true);
        _manager.BroadcastRoomStart(room);
        Assert.True(_manager.TryAdvanceCombatRoomFromEntryToActive("Move"));
        Assert.False(_manager.TryAdvanceCombatRoomFromEntryToActive("Attack"));
        Assert.Equal(["Active", "start in Active", "None", "Entry", "start in Entry", "Active", "engaged"], told);
    }

    [Fact]
    public void Only_heroes_in_play_are_found()
    {
        Assert.Null(_manager.ActivePlayer);
        var hero = new Player { data = new() };
        GameManager.AllPlayers.Add(hero);
        Assert.Equal(
            (null, hero, null),
            (_manager.GetCharacterByIndex(-1), _manager.GetCharacterByIndex(0), _manager.GetCharacterByIndex(1))
        );
    }

    [Fact]
    public void A_step_of_play_leaves_no_garbage()
    {
        Play(20);
        Assert.Equal(0, Garbage.Of(() => Play(20)));
    }

    void Play(float seconds)
    {
        for (int steps = (int)MathF.Round(seconds * Clock.StepsPerSecond); steps > 0; steps--)
            _game.Step();
    }
}
