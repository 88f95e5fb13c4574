using System.Numerics;
using Audio.SFX;
using Engine;
using Xunit;

public sealed class MousePressesTests : MouseGround
{
    [Fact]
    public void A_click_beside_the_hero_is_a_step_or_a_blow_and_brings_no_pad()
    {
        Click(4, 5);
        Assert.Equal(new Vector2Int(4, 5), Cell);
        Enemy foe = Driver.Put<Enemy>("panic", 5, 5);
        int before = foe.CurrentHp;
        // The head of a foe reaches into the row behind it.
        Click(5, 5.7f);
        Assert.True(foe.CurrentHp < before);
        Assert.Equal((new Vector2Int(4, 5), false), (Cell, Driver.Find<VirtualController>().upButton.IsActive));
    }

    /// <summary>A lesson allows only the way of the key.</summary>
    [Fact]
    public void A_click_that_a_lesson_forbids_leaves_a_key_that_is_held_alone()
    {
        Hero.thisController.SetInputRestriction(Direction.Right, null);
        Driver.KeyDown(Key.D);
        Driver.Touch(InputEvent.Mouse, PlaceOf(4, 5));
        Driver.Run(0.05f);
        Driver.Lift(InputEvent.Mouse, PlaceOf(4, 5));
        Driver.Run(0.05f);
        Driver.KeyUp(Key.D);
        Driver.Run(0.5f);
        Assert.Equal(new Vector2Int(5, 4), Cell);
    }

    /// <summary>He walks by keys and strikes by the mouse, and the next key is down before the button is up.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Who_presses_a_key_before_his_click_is_over_gets_the_blow_and_the_step(bool isPadShown)
    {
        Enemy foe = Stand(5, 4);
        int blows = 0;
        foe.HealthSystem.OnDamaged += _ => blows++;
        if (isPadShown)
            Driver.Tap(PlaceOf(4, 7));
        Assert.Equal(isPadShown, Driver.Find<VirtualController>().upButton.IsActive);
        ClickAndPress(PlaceOf(5, 4), Key.W);
        Driver.Run(0.8f);
        Assert.Equal((1, new Vector2Int(4, 5)), (blows, Cell));
    }

    /// <summary>He has changed his mind, and doesn't go on to where he had clicked.</summary>
    [Fact]
    public void A_key_that_is_pressed_before_a_click_is_over_ends_the_way_to_there()
    {
        ClickAndPress(PlaceOf(8, 4), Key.W);
        Driver.Run(1);
        Assert.Equal((new Vector2Int(5, 5), false), (Cell, Hero.thisController.IsOnErrand));
    }

    /// <summary>He has stepped by a key while the button was down, and two presses that end together are one.</summary>
    [Theory]
    [InlineData(0.03f)]
    [InlineData(0.5f)]
    public void A_button_that_is_let_go_after_a_step_by_key_sends_him_nowhere(float secondsAfter)
    {
        Driver.Find<GameManager>().EnterRoom(Driver.MakeRoom(RoomType.Combat));
        Vector2 place = PlaceOf(8, 4);
        Driver.Touch(InputEvent.Mouse, place);
        Driver.Run(0.06f);
        Driver.Press(Key.W, 0.06f);
        Driver.Run(secondsAfter);
        Driver.Lift(InputEvent.Mouse, place);
        Driver.Run(3);
        Assert.Equal(new Vector2Int(4, 5), Cell);
    }

    /// <summary>
    /// The key counts again once the click is over. But the click is newer, also where he waits before the red.
    /// </summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Whoever_holds_a_key_while_he_clicks_gets_there_and_charges_then(bool isRedBetween)
    {
        for (int y = 0; isRedBetween && y < 9; y++)
            DangerArea.Show(Driver[6, y], 2);
        Driver.KeyDown(Key.W);
        Driver.Run(0.3f);
        Click(8, 4, 4);
        Assert.Equal(
            (new Vector2Int(8, 4), Direction.Up, true),
            (Cell, Hero.Direction, Hero.thisController.isCharging)
        );
    }

    /// <summary>Another window has come to the front.</summary>
    [Fact]
    public void A_button_that_is_lost_cuts_no_blow_short()
    {
        Enemy foe = Stand(5, 4);
        int health = foe.CurrentHp;
        Click(5, 4, 0.02f);
        Driver.Touch(InputEvent.Mouse, PlaceOf(5, 4));
        Driver.Step();
        Driver.LiftAll();
        Driver.Run(0.8f);
        Assert.True(foe.CurrentHp < health);
    }

    /// <summary>Here the click is the newer wish.</summary>
    [Fact]
    public void A_key_that_is_let_go_after_a_click_leaves_the_way_to_there()
    {
        Driver.KeyDown(Key.W);
        Driver.Run(0.06f);
        Driver.Tap(PlaceOf(8, 4), 0.06f, InputEvent.Mouse);
        Driver.Run(0.03f);
        Driver.KeyUp(Key.W);
        Driver.Run(3);
        Assert.Equal(new Vector2Int(8, 4), Cell);
    }

    /// <summary>He waits before the red, and the player uses the skill instead.</summary>
    [Fact]
    public void A_key_that_is_held_on_after_a_click_ends_the_way_to_there_too()
    {
        for (int y = 0; y < 9; y++)
            DangerArea.Show(Driver[5, y], 2);
        ClickAndPress(PlaceOf(8, 4), Key.W, heldOnSeconds: 1);
        Driver.Run(3);
        // The skill has led him up.
        Assert.Equal(new Vector2Int(4, 7), Cell);
    }

    /// <summary>Only a key that is held for so long does nothing, and says so.</summary>
    [Fact]
    public void A_slow_click_during_a_blow_is_the_next_blow()
    {
        Enemy foe = Stand(4, 5);
        int blows = 0;
        foe.HealthSystem.OnDamaged += _ => blows++;
        List<string?> heard = Driver.Listen();
        Click(4, 5, 0.05f);
        Driver.Tap(PlaceOf(4, 5), 0.25f, InputEvent.Mouse);
        Driver.Run(0.8f);
        Assert.Equal((2, false), (blows, heard.Contains(nameof(SfxId.UI_Cancel))));
    }

    [Fact]
    public void A_press_that_began_in_another_room_leads_nowhere()
    {
        Vector2 place = PlaceOf(4, 6);
        Driver.Touch(InputEvent.Mouse, place);
        EventManager events = Driver.Find<EventManager>();
        Room room = new(default, RoomType.Combat, 80, 0, 1);
        events.OnRoomExit?.Invoke(room);
        events.OnRoomStart?.Invoke(room);
        Driver.Run(0.1f);
        Driver.Lift(InputEvent.Mouse, place);
        Driver.Run(1);
        Assert.Equal(new Vector2Int(4, 4), Cell);
    }

    /// <summary>With the second click he is on his way already, and may stand beside it.</summary>
    [Theory]
    [InlineData(2, 0.2f)]
    [InlineData(2, 0.5f)]
    [InlineData(5, 0.3f)]
    public void Impatient_clicks_send_him_no_further_than_before_a_trap(int clicks, float pause)
    {
        Driver.Put<TrapLava>("lava", 4, 6);
        for (int click = 0; click < clicks; click++)
            Click(4, 6, pause);
        Driver.Run(1);
        Assert.Equal(new Vector2Int(4, 5), Cell);
    }

    /// <summary>Over ice he goes click by click, and not everybody pauses in between.</summary>
    [Theory]
    [InlineData(0.8f, 1)]
    [InlineData(0.3f, 5)]
    public void Steady_clicks_lead_onto_a_trap_beside_him(float pause, int clicks)
    {
        Driver.Put<TrapLava>("lava", 6, 4);
        Click(4, 5, pause);
        Click(4, 4, pause);
        Click(5, 4, pause);
        for (int click = 0; click < clicks; click++)
            Click(6, 4, pause);
        Assert.Equal(new Vector2Int(6, 4), Cell);
    }

    /// <summary>A trap may lie in the only way out.</summary>
    [Fact]
    public void A_click_on_a_trap_beside_him_leads_onto_it()
    {
        Driver.Put<TrapSpike>("spikes", 4, 5);
        Click(4, 5);
        Driver.Run(1);
        Assert.Equal(new Vector2Int(4, 5), Cell);
    }

    [Theory]
    [InlineData(0.3f, 4)]
    [InlineData(0.5f, 5)]
    public void A_single_step_leads_into_the_red_if_the_player_has_seen_it(float since, int row)
    {
        DangerArea.Show(Driver[4, 5], 2);
        Driver.Run(since);
        Click(4, 5);
        Assert.Equal(new Vector2Int(4, row), Cell);
    }

    [Fact]
    public void A_single_step_leads_into_slime_and_out_again()
    {
        Driver.Put<SlimeTrap>("slime-pool", 4, 5);
        Click(4, 5);
        Assert.Equal(new Vector2Int(4, 5), Cell);
        // Slime takes the first step away.
        Click(4, 6, 0.7f);
        Assert.Equal(new Vector2Int(4, 6), Cell);
    }

    /// <summary>By keys and by mouse alike, and whoever else is left.</summary>
    [Theory]
    [InlineData(false, false)]
    [InlineData(false, true)]
    [InlineData(true, false)]
    [InlineData(true, true)]
    public void One_press_too_many_strikes_the_air(bool byMouse, bool isLast)
    {
        RoomController room = Driver.MakeRoom(RoomType.Combat);
        Enemy foe = Stand(5, 4);
        room.RegisterSpawnedEnemy(foe, countTowardsClear: true);
        if (!isLast)
            room.RegisterSpawnedEnemy(Stand(8, 8), countTowardsClear: true);
        Driver.Find<GameManager>().EnterRoom(room);
        foe.HealthSystem.SetCurrentHealth(1, 0);
        Press();
        Driver.Run(0.3f);
        Assert.True(foe.IsDie);
        Press();
        Driver.Run(0.02f);
        Assert.Equal((CharacterState.Attacking, new Vector2Int(4, 4)), (Hero.CurrentState, Cell));
        // By now he has seen it.
        Driver.Run(1.2f);
        Press();
        Driver.Run(0.6f);
        Assert.Equal(new Vector2Int(5, 4), Cell);

        void Press()
        {
            if (byMouse)
                Driver.Tap(PlaceOf(5, 4), 0.09f, InputEvent.Mouse);
            else
                Driver.Press(Key.D, 0.09f);
        }
    }

    /// <summary>The player can't have meant what words hide, and using it may cost him something.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_click_on_words_closes_them_and_leads_behind_them_but_uses_nothing(bool isChestThere)
    {
        WorldSpaceCanvasRoot bubbles = Driver.Find<WorldSpaceCanvasRoot>();
        bubbles.ShowSpeechBubble(Hero.Object, "x");
        Driver.Run(1);
        Vector2 words = Driver.Game.Drawing.Camera.ToWorld(bubbles.CurrentSpeechBubble.bubbleRoot.AreaOnCanvas.Middle);
        Grid behind = GridRepository.Instance.CellAt(words);
        if (isChestThere)
            Driver.Put<GridEntity>("chest", behind.x, behind.y);
        Click(words.X, words.Y);
        Driver.Run(2);
        Assert.Equal((false, !isChestThere), (bubbles.HasActiveSpeechBubble, Hero.ThisGrid == behind));
        Assert.Equal(isChestThere, Cell == new Vector2Int(4, 4));
    }

    /// <summary>The wall that he has struck before isn't meant any more, though the mouse hasn't moved since.</summary>
    [Fact]
    public void A_second_click_leads_to_what_words_had_hidden()
    {
        ItemManager.Instance.AddPickaxes(9);
        Wall wall = Driver.Put<Wall>("breakable-wall", 5, 4);
        Click(5, 4, 1);
        float durability = wall.CurrentDurability;
        WorldSpaceCanvasRoot bubbles = Driver.Find<WorldSpaceCanvasRoot>();
        bubbles.ShowSpeechBubble(Hero.Object, "x");
        Driver.Run(1);
        Vector2 place = bubbles.CurrentSpeechBubble.bubbleRoot.AreaOnCanvas.Middle;
        Grid behind = GridRepository.Instance.CellAt(Driver.Game.Drawing.Camera.ToWorld(place));
        Driver.Put<GridEntity>("chest", behind.x, behind.y);
        for (int clicks = 0; clicks < 2; clicks++)
        {
            Driver.Tap(place, finger: InputEvent.Mouse);
            Driver.Run(1);
        }
        Assert.Equal((durability, false), (wall.CurrentDurability, Cell == new Vector2Int(4, 4)));
    }

    /// <summary>He is on his way to a foe, and only a click stops him there.</summary>
    [Theory]
    [InlineData(0.1f, false)]
    [InlineData(0.3f, false)]
    [InlineData(1.5f, true)]
    public void Held_on_the_hero_himself_it_charges_where_he_looks_but_a_click_stops_him(float seconds, bool isSkill)
    {
        Enemy foe = Stand(4, 1);
        int health = foe.CurrentHp;
        Click(4, 1, 0.1f);
        Assert.Equal(new Vector2Int(4, 3), Cell);
        Driver.Tap(PlaceOf(4, 3), seconds, InputEvent.Mouse);
        Driver.Run(1);
        Assert.Equal((isSkill, false), (foe.CurrentHp < health, Hero.thisController.IsOnErrand));
    }

    /// <summary>The key goes down while the button is, and up after it.</summary>
    void ClickAndPress(Vector2 place, Key key, float heldOnSeconds = 0.06f)
    {
        Driver.Touch(InputEvent.Mouse, place);
        Driver.Run(0.06f);
        Driver.KeyDown(key);
        Driver.Run(0.03f);
        Driver.Lift(InputEvent.Mouse, place);
        Driver.Run(heldOnSeconds);
        Driver.KeyUp(key);
    }
}
