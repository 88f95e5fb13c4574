/*
 * Checks when gates and elevators let the hero through. A gate takes time to open, its room has a
 * say in whether it may, and a hero who has just struck must rest his hands before he rides. Put
 * builds a bare gate at (4, 4) with the fields that a test wants, while elevators come from their
 * template. IsShut asks whether the gate blocks walking, which can still be so when IsOpen is
 * already true.
 */
using System.Numerics;
using Engine;
using Xunit;

public sealed class PortalTests : IDisposable
{
    readonly WallClock _wall = new();
    readonly GameDriver _driver;

    public PortalTests()
    {
        _driver = GameDriver.Start(wallClock: _wall);
        // The clock is needed to start the driver, and can follow the game only once the driver
        // has one. From then on a test can also move it ahead by itself.
        _wall.Follow(_driver.Game);
    }

    public void Dispose() => _driver.Dispose();

    [Fact]
    public void A_gate_lets_nobody_through_before_it_has_opened()
    {
        Portal gate = Put(new Portal { blockerPrefab = _driver.Content.Get<Template>("gate-blocker") });
        Assert.Equal((true, true), (IsShut(gate), _driver[4, 4].GridEntity is ElevatorGridEntity));
        // With the game's clock paused, the gate has to open on time that a pause doesn't stop.
        _driver.Game.Clock.Pause(this);
        gate.SetGateState(true, immediate: true);
        _driver.Run(0.75f);
        // After 0.75 seconds the gate counts as open and its cell is free of the blocker, but it
        // still lets nobody through. That comes by 0.85.
        Assert.Equal((true, true, false), (gate.IsOpen, IsShut(gate), _driver[4, 4].HasMainObject()));
        _driver.Run(0.1f);
        Assert.False(IsShut(gate));
        _driver.Game.Clock.Release(this);

        gate.Lock();
        Assert.True(IsShut(gate));
        gate.SetGateState(true, immediate: false);
        _driver.Run(0.5f);
        // Locks the gate half a second into its opening. It is still shut a second later, so the
        // opening under way must have been dropped.
        gate.Lock();
        _driver.Run(1);
        Assert.True(IsShut(gate));
    }

    /// <summary>Each room is built before the hero comes, and sleeps until then.</summary>
    [Fact]
    public void No_shot_flies_into_a_shut_gate_whose_room_has_slept()
    {
        RoomController room = _driver.MakeRoom(RoomType.CombatNoSecret);
        Portal gate = Put(new Portal { blockerPrefab = _driver.Content.Get<Template>("gate-blocker") }, room);
        room.Object.IsOn = false;
        _driver.Run(0.1f);
        room.Object.IsOn = true;
        // The sleep must not take the blocker off the cell, since it is what a shot would meet.
        Assert.Equal((true, true), (IsShut(gate), _driver[4, 4].GridEntity is ElevatorGridEntity));
    }

    [Fact]
    public void A_gate_that_was_switched_off_while_it_opened_opens_again()
    {
        RoomController room = _driver.MakeRoom(RoomType.Pot);
        Portal gate = Put(new Portal(), room);
        _driver.Run(0.3f);
        // The room goes to sleep 0.3 seconds into the opening, before the gate lets anybody
        // through.
        room.Object.IsOn = false;
        _driver.Run(1);
        room.Object.IsOn = true;
        // Long enough for a whole opening from the start, so it doesn't matter whether the first
        // 0.3 seconds still count.
        _driver.Run(0.9f);
        Assert.False(IsShut(gate));
    }

    [Fact]
    public void An_elevator_that_is_open_from_the_start_looks_open()
    {
        var elevator = _driver.Put<Portal>("golden-elevator", 4, 4);
        _driver.Run(2);
        Assert.Equal((true, "Opened"), (elevator.IsOpen, elevator.portalAnimator.State.name));
    }

    [Fact]
    public void An_elevator_from_the_pool_promises_no_shop_that_an_earlier_one_led_to()
    {
        ZerizsSign first = Hang(4);
        first.sign.Object.IsOn = true;
        Pool.Return(first.Object);
        ZerizsSign second = Hang(6);
        // That both are the same object shows that the pool has given the first one out again.
        // Otherwise a sign that is off would prove nothing.
        Assert.Equal((first, false), (second, second.sign.Object.IsOn));

        ZerizsSign Hang(int column) => _driver.Put<Portal>("golden-elevator", column, 4).Object.Need<ZerizsSign>();
    }

    /// <summary>
    /// In a fight the gate goes by its own lock, except that one to a specific floor stands open in
    /// spite of it. Blessing and pot rooms open even a locked gate, while boss rooms and the lobby
    /// keep even an unlocked one shut.
    /// </summary>
    [Theory]
    [InlineData(RoomType.CombatNoSecret, true, PortalType.ToNextFloor, false)]
    [InlineData(RoomType.CombatNoSecret, false, PortalType.ToNextFloor, true)]
    [InlineData(RoomType.Boss, false, PortalType.ToNextFloor, false)]
    [InlineData(RoomType.Blessing, true, PortalType.ToNextFloor, true)]
    [InlineData(RoomType.Pot, true, PortalType.ToNextFloor, true)]
    [InlineData(RoomType.Lobby, false, PortalType.ToNextFloor, false)]
    [InlineData(RoomType.CombatWithSecret, true, PortalType.ToSpecificFloor, true)]
    public void The_room_decides_which_gates_stand_open(RoomType type, bool isLocked, PortalType leads, bool isOpen)
    {
        Portal gate = Put(new Portal { lockedByDefault = isLocked, portalType = leads }, _driver.MakeRoom(type));
        Assert.Equal(isOpen, gate.IsOpen);
        gate.PortalInitialize(PortalType.ToNextStage);
        // A gate to a specific floor keeps its type, and the others take the new one.
        Assert.Equal(leads == PortalType.ToSpecificFloor ? leads : PortalType.ToNextStage, gate.Type);
    }

    [Theory]
    [InlineData(RoomType.CombatWithSecret, true, PortalType.ToSpecificFloor)]
    [InlineData(RoomType.CombatNoSecret, false, PortalType.ToNextFloor)]
    [InlineData(RoomType.Pot, true, PortalType.ToNextFloor)]
    public void Nobody_slips_out_of_a_fight_through_a_gate_that_was_open(RoomType type, bool isLocked, PortalType leads)
    {
        RoomController room = _driver.MakeRoom(type);
        Portal gate = Put(new Portal { lockedByDefault = isLocked, portalType = leads }, room);
        Assert.True(gate.IsOpen);
        Enemy foe = _driver.Put<Enemy>("panic", 1, 1);
        room.RegisterSpawnedEnemy(foe, countTowardsClear: true);
        // The lock has to outlast the room's sleep and a direct Unlock while the foe lives. Once
        // it is dead, the room itself can open the gate.
        room.LockAllPortals(true);
        room.Object.IsOn = false;
        room.Object.IsOn = true;
        gate.Unlock();
        Assert.False(gate.IsOpen);
        foe.HealthSystem.ForceKill();
        room.LockAllPortals(false);
        Assert.True(gate.IsOpen);
    }

    /// <summary>Otherwise the first press after the sleep would do nothing.</summary>
    [Fact]
    public void Hands_have_rested_while_the_machine_slept()
    {
        Player hero = _driver.Put<Player>("warrior", 4, 4);
        Enemy foe = _driver.Put<Enemy>("panic", 4, 5);
        Portal elevator = _driver.Put<Portal>("golden-elevator", 5, 4);
        _driver.Run(1);
        _driver.Press(Key.W);
        _driver.Run(0.3f);
        foe.HealthSystem.ForceKill();
        // Only 0.3 seconds after the blow at the foe above, this press towards the elevator must
        // do nothing.
        _driver.Press(Key.D);
        _driver.Run(0.3f);
        Assert.NotEqual(elevator.ThisGrid, hero.ThisGrid);
        // Moves the wall clock alone by five seconds, while hardly any game time passes. The next
        // press rides, so the rest is also measured by the wall clock.
        _wall.Begin += TimeSpan.FromSeconds(5);
        _driver.Press(Key.D);
        _driver.Run(0.3f);
        Assert.Equal(elevator.ThisGrid, hero.ThisGrid);
    }

    [Fact]
    public void A_ride_takes_the_hero_and_play_goes_on_after_it()
    {
        GameManager game = _driver.Find<GameManager>();
        Player hero = _driver.Put<Player>("warrior", 3, 4);
        Portal elevator = _driver.Put<Portal>("golden-elevator", 4, 4);
        _driver.Run(1);
        _driver.Press(Key.D);
        _driver.Run(0.4f);
        // The ride has begun: he stands in the elevator, the game is stopped and the door is shut
        // behind him.
        Assert.Equal((elevator.ThisGrid, true, true), (hero.ThisGrid, game.onGameStop, IsShut(elevator)));
        _driver.Run(2);
        // An alpha of 1 means that he can be seen again in full.
        Assert.Equal((false, 1f), (game.onGameStop, hero.Renderer.tint.A));
    }

    /// <summary>The last blows that were meant for a foe before the door go on when he has fallen.</summary>
    [Theory]
    [InlineData("keys")]
    [InlineData("pad")]
    [InlineData("swipe")]
    [InlineData("dash")]
    public void Whoever_has_struck_goes_through_no_door_before_his_hands_have_rested(string hand)
    {
        _driver.Open<FixedCanvasManager>();
        // The setting is static, so each case sets it, also to turn it off.
        SwipeInputSettings.Enabled = hand == "swipe";
        Player hero = _driver.Put<Player>("warrior", 4, 4);
        Enemy foe = _driver.Put<Enemy>("panic", 5, 4);
        Portal elevator = _driver.Put<Portal>("golden-elevator", 6, 4);
        // The first touch brings up the pad, whose button Strike clicks.
        _driver.Tap(_driver.Find<Camera>().ToCanvas(new(5, 2)));
        _driver.Run(1);
        Strike();
        foe.HealthSystem.ForceKill();
        if (hand == "dash")
            _driver.Press(Key.D, 0.8f);
        for (int blows = 0; blows < 4; blows++)
            Strike();
        // One of these blows has moved him onto the fallen foe's cell, and the rest have not taken
        // him into the elevator at (6, 4).
        Assert.Equal(new Vector2Int(5, 4), hero.ThisGrid.pos);
        // With the 0.25 seconds at the end of Strike his hands have rested for about 0.75.
        _driver.Run(0.5f);
        Strike();
        Assert.Equal(elevator.ThisGrid, hero.ThisGrid);

        void Strike()
        {
            if (hand == "pad")
                _driver.Click(_driver.Find<VirtualController>().rightButton);
            else if (hand == "swipe")
                _driver.Drag(new Vector2(400, 1000), new Vector2(600, 1000), 0.05f);
            else
                _driver.Press(Key.D);
            _driver.Run(0.25f);
        }
    }

    /// <summary>A hero who has struck at the other end of the room and walks on isn't held up at the door.</summary>
    [Theory]
    [InlineData(0.25f)]
    [InlineData(0.65f)]
    public void Whoever_walks_on_for_two_seconds_goes_through_the_door_at_once(float pause)
    {
        Player hero = _driver.Put<Player>("warrior", 1, 4);
        Enemy foe = _driver.Put<Enemy>("panic", 2, 4);
        Portal elevator = _driver.Put<Portal>("golden-elevator", 3, 4);
        // Keeps the foe alive through three blows, so that the time of the last one is known.
        foe.HealthSystem.SetCheatImmortal(true);
        for (int blows = 0; blows < 3; blows++)
            Press();
        // Press lets the pause go by after its key, so the blow itself lies that much earlier.
        double struck = _driver.Game.Clock.RealTime - pause;
        foe.HealthSystem.SetCheatImmortal(false);
        foe.HealthSystem.ForceKill();
        while (hero.ThisGrid != elevator.ThisGrid)
            Press();
        // He can get in only at a press, and is seen there only after its pause, so up to two
        // pauses come on top of the two seconds. With 0.25 the latest is 2.7 seconds, with 0.65 it
        // is 3.5.
        Assert.InRange(_driver.Game.Clock.RealTime - struck, 2, 2 + 2 * pause + 0.2);

        void Press()
        {
            _driver.Press(Key.D);
            _driver.Run(pause);
        }
    }

    static bool IsShut(Portal gate) => gate.BlocksMovement(MovementType.Ground);

    Portal Put(Portal gate, RoomController? room = null)
    {
        // The object stays off until it has its room, its place and the gate, so that the gate
        // doesn't wake before these are set. Initialize then ties it to its cell. Without a room
        // the gate stands on its own.
        var place = new SceneObject("Gate") { IsOn = false };
        if (room is not null)
            place.SetParent(room.Object);
        place.Position = new(4, 4);
        place.Add(gate);
        place.IsOn = true;
        Assert.True(gate.Initialize(_driver[4, 4]));
        return gate;
    }
}
