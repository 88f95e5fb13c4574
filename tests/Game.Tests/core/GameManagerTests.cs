/*
 * Tests the game manager with a bare game and a few managers in place of a full scene. The
 * constructor adds the managers, sets the state to InRun and makes one step, so the tests begin in
 * a running game. They cover the phases of a combat room, the lookup of heroes and the memory that
 * steps of play take.
 */
using Engine;
using Xunit;

public sealed class GameManagerTests : IDisposable
{
    readonly Game _game = new(log: new TestLog());
    readonly SceneObject _managers = new("Managers");
    readonly EventManager _events;
    readonly GameManager _manager;

    public GameManagerTests()
    {
        _events = _managers.Add<EventManager>();
        _managers.Add<SaveLoadDataManager>();
        _manager = _managers.Add<GameManager>();
        _manager.SetState(GameManager.GameState.InRun);
        _game.Step();
    }

    public void Dispose() => _game.Dispose();

    [Fact]
    public void The_first_action_wakes_a_room_that_has_living_enemies()
    {
        var room = new Room(default, RoomType.CombatNoSecret, 10, 0, 0);
        RoomController controller = new SceneObject("Room").Add(new RoomController { roomData = room });
        List<string> told = [];
        _events.OnRoomPhaseChanged += phase => told.Add($"{phase}");
        // Reads the phase at the moment of the call, which shows that the phase is set before the
        // start is told.
        _events.OnRoomStart += _ => told.Add($"start in {_manager.CurrentRoomPhase}");
        _events.OnCombatEngaged += engaged => told.Add(engaged == room ? "engaged" : "wrong room");

        _manager.CurrentRoom = controller;
        _manager.BroadcastRoomStart(room);
        // The room has no enemies yet, so its start made it Active at once and there is nothing
        // left to wake.
        Assert.False(_manager.TryAdvanceCombatRoomFromEntryToActive("Move"));
        _manager.BroadcastRoomExit(room);
        var body = new SceneObject("Foe") { IsOn = false };
        Enemy foe = body.Add(new Enemy { data = new() });
        Bodies.Complete(body);
        // With a living enemy registered, the same room now starts in Entry and waits for the
        // hero's first action.
        controller.RegisterSpawnedEnemy(foe, countTowardsClear: true);
        _manager.BroadcastRoomStart(room);
        Assert.True(_manager.TryAdvanceCombatRoomFromEntryToActive("Move"));
        Assert.False(_manager.TryAdvanceCombatRoomFromEntryToActive("Attack"));
        // The first two entries come from the empty room and None from leaving it. The rest comes
        // from the second start and the move. The attack adds nothing, as the room is already
        // awake.
        Assert.Equal(["Active", "start in Active", "None", "Entry", "start in Entry", "Active", "engaged"], told);
    }

    [Fact]
    public void Only_heroes_in_play_are_found()
    {
        Assert.Null(_manager.ActivePlayer);
        var hero = new Player { data = new() };
        GameManager.AllPlayers.Add(hero);
        // An index outside the list gives null, below as well as above.
        Assert.Equal(
            (null, hero, null),
            (_manager.GetCharacterByIndex(-1), _manager.GetCharacterByIndex(0), _manager.GetCharacterByIndex(1))
        );
    }

    [Fact]
    public void A_step_of_play_leaves_no_garbage()
    {
        // A first round outside the measurement, so that what is allocated just once, such as
        // caches, does not count as garbage.
        Play(20);
        Assert.Equal(0, Garbage.Of(() => Play(20)));
    }

    void Play(float seconds)
    {
        for (int steps = (int)MathF.Round(seconds * Clock.StepsPerSecond); steps > 0; steps--)
            _game.Step();
    }
}
