using System.Numerics;
using Engine;
using Xunit;

public sealed class PortalTests : IDisposable
{
    readonly GameDriver _driver = GameDriver.Start();

    public void Dispose() => _driver.Dispose();

    [Fact]
    public void A_gate_lets_nobody_through_before_it_has_opened()
    {
        Portal gate = Put(new Portal { blockerPrefab = _driver.Content.Get<Template>("gate-blocker") });
        Assert.Equal((true, true), (IsShut(gate), _driver[4, 4].GridEntity is ElevatorGridEntity));
        _driver.Game.Clock.Pause(this);
        gate.SetGateState(true, immediate: true);
        _driver.Run(0.75f);
        Assert.Equal((true, true, false), (gate.IsOpen, IsShut(gate), _driver[4, 4].HasMainObject()));
        _driver.Run(0.1f);
        Assert.False(IsShut(gate));
        _driver.Game.Clock.Release(this);

        gate.Lock();
        Assert.True(IsShut(gate));
        gate.Unlock();
        _driver.Run(0.5f);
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
        Assert.Equal((true, true), (IsShut(gate), _driver[4, 4].GridEntity is ElevatorGridEntity));
    }

    [Fact]
    public void A_gate_that_was_switched_off_while_it_opened_opens_again()
    {
        RoomController room = _driver.MakeRoom(RoomType.Pot);
        Portal gate = Put(new Portal(), room);
        _driver.Run(0.3f);
        room.Object.IsOn = false;
        _driver.Run(1);
        room.Object.IsOn = true;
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
        Assert.Equal(leads == PortalType.ToSpecificFloor ? leads : PortalType.ToNextStage, gate.Type);
    }

    [Fact]
    public void Nobody_slips_out_of_a_fight_through_the_golden_elevator()
    {
        RoomController room = _driver.MakeRoom(RoomType.CombatWithSecret);
        Portal gate = Put(new Portal { portalType = PortalType.ToSpecificFloor }, room);
        room.RegisterSpawnedEnemy(_driver.Put<Enemy>("panic", 1, 1), countTowardsClear: true);
        gate.Lock();
        gate.SyncWithRoomState(immediate: false);
        Assert.False(gate.IsOpen);
    }

    [Fact]
    public void During_a_fight_the_golden_elevator_says_why_it_is_shut()
    {
        using var room = new RunRoom(type: RoomType.CombatWithSecret);
        room.Room.RegisterSpawnedEnemy(room.Driver.Put<Enemy>("panic", 1, 6), countTowardsClear: true);
        Portal gate = room.Place<Portal>("golden-elevator", 5, 1);
        room.Enter();
        room.Driver.Run(0.5f);
        room.Driver.Press(Key.D);
        Assert.Equal(
            (true, "적부터 물리치세요!", "UI_Error"),
            (gate.IsLocked, room.Driver.Find<InGameMessageView>().Value, room.Driver.NewestSound)
        );
    }

    [Theory]
    [InlineData("altar", 0, "제단이 아직 남아 있습니다! 한 번 더 누르면 나갑니다.")]
    [InlineData("chest", 1, "상자가 아직 남아 있습니다! 한 번 더 누르면 나갑니다.")]
    public void After_a_fight_nobody_rides_before_he_has_read_what_he_leaves_behind(string left, int keys, string words)
    {
        using RunRoom room = WinBesideElevator(left, keys, out Portal gate);
        // Whoever presses on has read nothing, and is told again when the words are gone.
        for (int presses = 0; presses < 15; presses++)
            StepRight(room.Driver);
        SystemMessageUI message = room.Driver.Find<PopupCanvasManager>().systemMessageUI;
        Assert.Equal(
            (true, words, false),
            (message.IsShowing, message.messageText.Value, gate.ThisGrid == room.Hero.ThisGrid)
        );
        room.Driver.Run(0.7f);
        StepRight(room.Driver);
        Assert.Equal(gate.ThisGrid, room.Hero.ThisGrid);
    }

    [Fact]
    public void A_chest_that_he_has_no_key_for_keeps_nobody_at_the_golden_elevator()
    {
        using RunRoom room = WinBesideElevator("chest", keys: 0, out Portal gate);
        for (int presses = 0; presses < 3; presses++)
            StepRight(room.Driver);
        Assert.Equal(
            (false, gate.ThisGrid),
            (room.Driver.Find<PopupCanvasManager>().systemMessageUI.IsShowing, room.Hero.ThisGrid)
        );
    }

    [Theory]
    [InlineData("keys", "altar", "제단이 아직 남아 있습니다! 한 번 더 누르면 나갑니다.")]
    [InlineData("mouse", "golden-pot", "황금 항아리가 아직 남아 있습니다! 한 번 더 누르면 나갑니다.")]
    [InlineData("pad", "Key", "아직 남아 있습니다: 열쇠! 한 번 더 누르면 나갑니다.")]
    [InlineData("keys", "breakable-wall", "금이 간 벽이 아직 남아 있습니다! 한 번 더 누르면 나갑니다.")]
    public void Whoever_wants_through_is_asked_about_what_he_leaves_and_nobody_who_passes_by(
        string hand,
        string left,
        string words
    )
    {
        using RunRoom room = WalkToElevator(left, out Portal gate);
        GameDriver driver = room.Driver;
        // The pad comes with the first touch.
        if (hand == "pad")
            driver.Tap(driver.Game.Drawing.Camera.ToCanvas(new(2, 2)));
        driver.Run(1);
        SystemMessageUI message = driver.Find<PopupCanvasManager>().systemMessageUI;
        Assert.False(message.IsShowing);
        StepRight(driver, hand);
        Assert.Equal(
            (true, words, false),
            (message.IsShowing, message.messageText.Value, gate.ThisGrid == room.Hero.ThisGrid)
        );
        // Blows and quick steps go on.
        for (int presses = 0; presses < 5; presses++)
            StepRight(driver, hand);
        Assert.Equal((words, false), (message.messageText.Value, gate.ThisGrid == room.Hero.ThisGrid));
        driver.Run(0.6f);
        StepRight(driver, hand);
        Assert.Equal(gate.ThisGrid, room.Hero.ThisGrid);
    }

    /// <summary>
    /// The hero is in full health, star dust only helps in a fight, and a thrown sword comes back by itself.
    /// </summary>
    [Theory]
    [InlineData("Carrot")]
    [InlineData("StarDust")]
    [InlineData("EgoSword")]
    public void Nobody_is_asked_about_a_thing_that_he_has_no_use_for(string left)
    {
        using RunRoom room = WalkToElevator(left, out Portal gate);
        room.Driver.Run(1);
        StepRight(room.Driver);
        Assert.Equal(
            (false, gate.ThisGrid),
            (room.Driver.Find<PopupCanvasManager>().systemMessageUI.IsShowing, room.Hero.ThisGrid)
        );
    }

    [Fact]
    public void What_is_left_is_named_and_pointed_at_for_as_long_as_he_stands_there()
    {
        using var room = new RunRoom();
        GameDriver driver = room.Driver;
        room.Place<Portal>("golden-elevator", 5, 1);
        ItemEntity key = ItemEntity.Drop(driver.Content.Get<Item>("Key"), room.Room, new(2, 6, 0), "");
        GridFeature jar = room.Place<GridFeature>("golden-pot", 0, 6);
        room.Enter();
        driver.Run(2);
        driver.Press(Key.D);
        driver.Run(20);
        SystemMessageUI message = driver.Find<PopupCanvasManager>().systemMessageUI;
        DirectionPointer arrow = room.Hero.exitDirectionGuide.blessingPointer;
        Assert.Equal(
            (true, "아직 남아 있습니다: 열쇠! 한 번 더 누르면 나갑니다.", key.Object),
            (message.IsShowing, message.messageText.Value, arrow.Target)
        );
        driver.Press(Key.A);
        driver.Run(1);
        Assert.Equal((false, key.Object), (message.IsShowing, arrow.Target));
        key.BeCollected(room.Hero);
        driver.Run(0.2f);
        Assert.Equal(jar.Object, arrow.Target);
        jar.TakeDamage(new());
        driver.Run(1);
        Assert.Null(arrow.Target);
    }

    /// <summary>A curse makes each wall cost two pickaxes.</summary>
    [Fact]
    public void A_wall_that_he_cant_pay_for_keeps_nobody_at_the_gate()
    {
        using var room = new RunRoom();
        GameDriver driver = room.Driver;
        room.Save.Runtime.inventory.pickaxes = 1;
        driver.Manager<ItemManager>().PickaxeExtraCost = 1;
        Portal gate = room.Place<Portal>("golden-elevator", 5, 1);
        Wall wall = room.Place<Wall>("breakable-wall", 2, 6);
        room.Enter();
        driver.Run(2);
        wall.TakeDamage(new() { DestroyWall = true });
        driver.Run(0.2f);
        driver.Press(Key.D);
        driver.Run(0.3f);
        Assert.Equal((1f, gate.ThisGrid), (wall.CurrentDurability, room.Hero.ThisGrid));
    }

    [Fact]
    public void Before_the_next_wave_comes_the_shut_door_still_says_why()
    {
        using var room = new RunRoom(type: RoomType.TrialOfBlasphemer);
        Portal door = room.Place<Portal>("exit", 5, 1);
        room.Enter();
        room.Driver.Run(1);
        room.Driver.Press(Key.D);
        Assert.Equal(
            (true, false, "적부터 물리치세요!"),
            (door.IsLocked, room.Room.HasLivingEnemies, room.Driver.Game.Scenes.Find<InGameMessageView>()?.Value)
        );
    }

    /// <summary>Otherwise the first press after the sleep would do nothing.</summary>
    [Fact]
    public void Hands_have_rested_while_the_machine_slept()
    {
        var clock = new WallClock();
        using GameDriver driver = GameDriver.Start(wallClock: clock);
        clock.Game = driver.Game;
        Player hero = driver.Put<Player>("warrior", 4, 4);
        Enemy foe = driver.Put<Enemy>("panic", 4, 5);
        Portal elevator = driver.Put<Portal>("golden-elevator", 5, 4);
        driver.Run(1);
        driver.Press(Key.W);
        driver.Run(0.3f);
        foe.HealthSystem.ForceKill();
        driver.Press(Key.D);
        driver.Run(0.3f);
        Assert.NotEqual(elevator.ThisGrid, hero.ThisGrid);
        clock.Begin += TimeSpan.FromSeconds(5);
        driver.Press(Key.D);
        driver.Run(0.3f);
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
        Assert.Equal((elevator.ThisGrid, true, true), (hero.ThisGrid, game.onGameStop, IsShut(elevator)));
        _driver.Run(2);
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
        SwipeInputSettings.Enabled = hand == "swipe";
        Player hero = _driver.Put<Player>("warrior", 4, 4);
        Enemy foe = _driver.Put<Enemy>("panic", 5, 4);
        Portal elevator = _driver.Put<Portal>("golden-elevator", 6, 4);
        _driver.Tap(_driver.Find<Camera>().ToCanvas(new(5, 2)));
        _driver.Run(1);
        Strike();
        foe.HealthSystem.ForceKill();
        if (hand == "dash")
            _driver.Press(Key.D, 0.8f);
        for (int blows = 0; blows < 4; blows++)
            Strike();
        Assert.Equal(new Vector2Int(5, 4), hero.ThisGrid.pos);
        _driver.Run(0.5f);
        Strike();
        Assert.Equal(elevator.ThisGrid, hero.ThisGrid);

        void Strike() => StepRight(_driver, hand);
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
        foe.HealthSystem.SetCheatImmortal(true);
        for (int blows = 0; blows < 3; blows++)
            Press();
        double struck = _driver.Game.Clock.RealTime - pause;
        foe.HealthSystem.SetCheatImmortal(false);
        foe.HealthSystem.ForceKill();
        while (hero.ThisGrid != elevator.ThisGrid)
            Press();
        Assert.InRange(_driver.Game.Clock.RealTime - struck, 2, 2 + 2 * pause + 0.2);

        void Press()
        {
            _driver.Press(Key.D);
            _driver.Run(pause);
        }
    }

    [Fact]
    public void The_portal_of_the_karma_shop_heeds_the_camp_and_not_the_room()
    {
        using var room = new RunRoom(type: RoomType.KarmaShop);
        var gate = room.Place<KarmaShopPortal>("karma-portal", 5, 1);
        gate.SyncWithRoomState(immediate: false);
        Assert.False(gate.IsOpen);
        gate.Unlock();
        gate.SyncWithRoomState(immediate: false);
        Assert.True(gate.IsOpen);
    }

    /// <summary>Some heroes walk to the portal before they have met Hazel.</summary>
    [Fact]
    public void At_the_shut_portal_of_the_karma_shop_Hazel_calls_him()
    {
        using var room = new RunRoom(type: RoomType.KarmaShop);
        var gate = room.Place<KarmaShopPortal>("karma-portal", 5, 1);
        Npc_Hazel hazel = room.Place<Npc_Hazel>("hazel", 2, 3);
        room.Enter();
        room.Driver.Run(0.5f);
        room.Driver.Press(Key.D);
        SpeechBubbleUI words = room.Driver.Find<SpeechBubbleUI>();
        Assert.Equal(
            (true, hazel.Object, "말 걸어. 난 안 움직여."),
            (gate.IsLocked, words.Speaker, words.messageText.Value)
        );
        room.Driver.Run(2.5f);
        Assert.False(words.IsOpen);
    }

    [Fact]
    public void The_portal_of_the_karma_shop_says_what_he_leaves_behind()
    {
        using var room = new RunRoom(type: RoomType.KarmaShop);
        room.Place<GridEntity>("altar", 2, 6);
        var gate = room.Place<KarmaShopPortal>("karma-portal", 5, 1);
        gate.portalType = PortalType.ToSpecificFloor;
        room.Enter();
        gate.Unlock();
        room.Driver.Run(gate.portalUnlockDelay + 0.5f);
        room.Driver.Press(Key.D);
        Assert.True(room.Driver.Find<PopupCanvasManager>().systemMessageUI.IsShowing);
    }

    static bool IsShut(Portal gate) => gate.BlocksMovement(MovementType.Ground);

    /// <summary>A hero has won a fight right beside the golden elevator, and something is left in the room.</summary>
    static RunRoom WinBesideElevator(string left, int keys, out Portal elevator)
    {
        var room = new RunRoom(type: RoomType.CombatWithSecret);
        room.Save.Runtime.inventory.keys = keys;
        room.Place<GridEntity>(left, 2, 6);
        room.Room.RegisterSpawnedEnemy(room.Driver.Put<Enemy>("panic", 1, 6), countTowardsClear: true);
        Portal gate = elevator = room.Place<Portal>("golden-elevator", 5, 1);
        room.Enter();
        room.Driver.Run(0.5f);
        room.Room.KillAllEnemies();
        room.Driver.StepUntil(() => gate.IsOpen, 3);
        room.Driver.Run(gate.portalUnlockDelay);
        return room;
    }

    /// <summary>A hero has walked past an open elevator and back to it, and something is left in the room.</summary>
    /// <param name="left">A template, or an item, whose name begins with a capital.</param>
    static RunRoom WalkToElevator(string left, out Portal elevator)
    {
        var room = new RunRoom();
        GameDriver driver = room.Driver;
        driver.Open<FixedCanvasManager>();
        room.Save.Runtime.inventory.pickaxes = 1;
        elevator = room.Place<Portal>("golden-elevator", 5, 2);
        if (char.IsUpper(left[0]))
            ItemEntity.Drop(driver.Content.Get<Item>(left), room.Room, new(2, 6, 0), "");
        else
            room.Place<GridEntity>(left, 2, 6);
        room.Enter();
        driver.Run(2);
        // Only a wall that was struck already counts as left.
        (driver[2, 6].GridEntity as Wall)?.TakeDamage(new() { DestroyWall = true });
        foreach (Key step in (Key[])[Key.W, Key.W, Key.S])
        {
            driver.Press(step);
            driver.Run(0.3f);
        }
        return room;
    }

    static void StepRight(GameDriver driver, string hand = "keys")
    {
        switch (hand)
        {
            case "pad":
                driver.Click(driver.Find<VirtualController>().rightButton);
                break;
            case "mouse":
                Vector2 next = GameManager.Instance.ActivePlayer.Object.Position + Vector2.UnitX;
                driver.Tap(driver.Game.Drawing.Camera.ToCanvas(next), finger: InputEvent.Mouse);
                break;
            case "swipe":
                driver.Drag(new Vector2(400, 1000), new Vector2(600, 1000), 0.05f);
                break;
            default:
                driver.Press(Key.D);
                break;
        }
        driver.Run(0.25f);
    }

    Portal Put(Portal gate, RoomController? room = null)
    {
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
