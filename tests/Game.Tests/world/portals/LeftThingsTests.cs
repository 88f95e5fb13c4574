/*
 * Checks that the hero is warned before he rides away from something useful, and isn't held up by
 * what he can't use. WinBesideElevator ends a fight next to an elevator at (5, 1), and
 * WalkToElevator leads past an open one at (5, 2); both leave one thing at (2, 6). Tests then
 * press towards the elevator with StepRight and compare the message, its words and the hero's
 * cell. The time between presses matters, because quick ones after the warning don't count as an
 * answer.
 */
using System.Numerics;
using Engine;
using Xunit;

public sealed class LeftThingsTests
{
    /// <summary>
    /// The chest comes with a key, since one that he can't open wouldn't hold him up.
    /// </summary>
    [Theory]
    [InlineData("altar", 0, "제단이 아직 남아 있습니다! 한 번 더 누르면 나갑니다.")]
    [InlineData("chest", 1, "상자가 아직 남아 있습니다! 한 번 더 누르면 나갑니다.")]
    public void After_a_fight_nobody_rides_before_he_has_read_what_he_leaves_behind(string left, int keys, string words)
    {
        using RunRoom room = WinBesideElevator(left, keys, out Portal gate);
        // Whoever presses on has read nothing, and is told again when the words are gone.
        for (int presses = 0; presses < 15; presses++)
            StepRight(room.Driver);
        // Fifteen presses, each followed by 0.25 seconds, make almost four seconds in which he
        // doesn't get through.
        SystemMessageUI message = room.Driver.Find<PopupCanvasManager>().systemMessageUI;
        Assert.Equal(
            (true, words, false),
            (message.IsShowing, message.messageText.Value, gate.ThisGrid == room.Hero.ThisGrid)
        );
        // Together with the 0.25 seconds after the last press this is a pause of about 0.95, and
        // then one press is enough.
        room.Driver.Run(0.7f);
        StepRight(room.Driver);
        Assert.Equal(gate.ThisGrid, room.Hero.ThisGrid);
    }

    /// <summary>
    /// In the first case he has no key. In the second he has one, but walls stand on all four cells
    /// next to the chest at (2, 6).
    /// </summary>
    [Theory]
    [InlineData(0, false)]
    [InlineData(1, true)]
    public void A_chest_that_he_has_no_key_or_pickaxe_for_keeps_nobody_at_the_golden_elevator(int keys, bool isWalledUp)
    {
        using RunRoom room = WinBesideElevator("chest", keys, out Portal gate);
        if (isWalledUp)
            foreach ((int x, int y) in new[] { (1, 6), (3, 6), (2, 5), (2, 7) })
                room.Place<Wall>("breakable-wall", x, y);
        // Without a pickaxe he can't break the walls, so the key is of no use to him.
        room.Save.Runtime.inventory.pickaxes = 0;
        room.Driver.Run(0.2f);
        for (int presses = 0; presses < 3; presses++)
            StepRight(room.Driver);
        Assert.Equal(
            (false, gate.ThisGrid),
            (room.Driver.Find<PopupCanvasManager>().systemMessageUI.IsShowing, room.Hero.ThisGrid)
        );
    }

    /// <summary>
    /// The cases cover each way to step and both kinds of thing. The words follow the hand, asking
    /// for a click with the mouse and for a press otherwise, and an item is named after a colon.
    /// </summary>
    [Theory]
    [InlineData("keys", "altar", "제단이 아직 남아 있습니다! 한 번 더 누르면 나갑니다.")]
    [InlineData("mouse", "golden-pot", "황금 항아리가 아직 남아 있습니다! 한 번 더 클릭하면 나갑니다.")]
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
        // He has already walked past the elevator with the thing still lying there, so passing by
        // alone must not bring up the message.
        Assert.False(message.IsShowing);
        StepRight(driver, hand);
        Assert.Equal(
            (true, words, false),
            (message.IsShowing, message.messageText.Value, gate.ThisGrid == room.Hero.ThisGrid)
        );
        // Blows and quick steps go on.
        for (int presses = 0; presses < 5; presses++)
            StepRight(driver, hand);
        // Five more presses, 0.25 seconds apart, neither take him through nor change the words.
        Assert.Equal((words, false), (message.messageText.Value, gate.ThisGrid == room.Hero.ThisGrid));
        // Makes the pause about 0.85 seconds, long enough for the next press to count as his
        // answer.
        driver.Run(0.6f);
        Assert.True(message.IsShowing);
        StepRight(driver, hand);
        Assert.Equal((false, gate.ThisGrid), (message.IsShowing, room.Hero.ThisGrid));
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
        // Two things are left, the key at (2, 6) and the jar at (0, 6), to show that the arrow
        // goes on from one to the other.
        ItemEntity key = ItemEntity.Drop(driver.Content.Get<Item>("Key"), room.Room, new(2, 6, 0), "");
        GridFeature jar = room.Place<GridFeature>("golden-pot", 0, 6);
        room.Enter();
        driver.Run(2);
        driver.Press(Key.D);
        // Twenty seconds show that neither the words nor the arrow run out while he stands there.
        driver.Run(20);
        SystemMessageUI message = driver.Find<PopupCanvasManager>().systemMessageUI;
        DirectionPointer arrow = room.Hero.exitDirectionGuide.blessingPointer;
        Assert.Equal(
            (true, "아직 남아 있습니다: 열쇠! 한 번 더 누르면 나갑니다.", key.Object),
            (message.IsShowing, message.messageText.Value, arrow.Target)
        );
        // Stepping away takes the words down, but the arrow still points at the key.
        driver.Press(Key.A);
        driver.Run(1);
        Assert.Equal((false, key.Object), (message.IsShowing, arrow.Target));
        key.BeCollected(room.Hero);
        driver.Run(0.2f);
        Assert.Equal(jar.Object, arrow.Target);
        // With the jar gone nothing is left, so the arrow has no target any more.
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
        KarmaRuntimeModifiers.Tune(this, run => run.PickaxeExtraCost = 1);
        Portal gate = room.Place<Portal>("golden-elevator", 5, 1);
        Wall wall = room.Place<Wall>("breakable-wall", 2, 6);
        room.Enter();
        driver.Run(2);
        // Only a struck wall counts as left. Without this blow he would get through anyway, and
        // the test would show nothing about the price.
        wall.TakeDamage(new() { DestroyWall = true });
        driver.Run(0.2f);
        driver.Press(Key.D);
        driver.Run(0.3f);
        // The wall still stands with a durability of 1, and a single press has been enough to
        // ride.
        Assert.Equal((1f, gate.ThisGrid), (wall.CurrentDurability, room.Hero.ThisGrid));
    }

    /// <summary>A hero has won a fight right beside the golden elevator, and something is left in the room.</summary>
    static RunRoom WinBesideElevator(string left, int keys, out Portal elevator)
    {
        var room = new RunRoom(type: RoomType.CombatWithSecret);
        room.Save.Runtime.inventory.keys = keys;
        room.Place<GridEntity>(left, 2, 6);
        // The foe counts towards clearing the room, so its death is what opens the elevator.
        room.Room.RegisterSpawnedEnemy(room.Driver.Put<Enemy>("panic", 1, 6), countTowardsClear: true);
        // A lambda can't capture an out parameter, so the wait below needs this local.
        Portal gate = elevator = room.Place<Portal>("golden-elevator", 5, 1);
        room.Enter();
        room.Driver.Run(0.5f);
        room.Room.KillAllEnemies();
        room.Driver.StepUntil(() => gate.IsOpen, 3);
        // IsOpen turns true before the gate lets anybody through, so the delay has to pass as
        // well.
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
        // One pickaxe pays for the cracked wall, which would not hold him up otherwise.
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
        // He goes from (4, 1) up past the elevator's row to (4, 3) and back to (4, 2), right
        // beside it.
        foreach (Key step in (Key[])[Key.W, Key.W, Key.S])
        {
            driver.Press(step);
            driver.Run(0.3f);
        }
        return room;
    }

    /// <summary>
    /// Each way of stepping ends with the same 0.25 seconds, on which the pauses in the tests are
    /// reckoned. The pad has to be on the screen before its button can be clicked, and the mouse
    /// aims at the cell to the right of where the hero is now.
    /// </summary>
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
            default:
                driver.Press(Key.D);
                break;
        }
        driver.Run(0.25f);
    }
}
