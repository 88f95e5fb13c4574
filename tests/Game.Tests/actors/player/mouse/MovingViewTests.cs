using System.Numerics;
using Engine;
using Xunit;

/// <summary>Clicks while the view goes with the hero, or while foes come and go.</summary>
public sealed class MovingViewTests : MouseGround
{
    /// <summary>He was sent from afar, and the view has moved under the mouse.</summary>
    [Theory]
    [InlineData(6, 0.25f, true)]
    [InlineData(6, 0.4f, true)]
    [InlineData(8, 0.25f, true)]
    [InlineData(8, 0.25f, false)]
    public void One_click_too_many_after_a_walk_leads_nowhere(int x, float pause, bool othersLive)
    {
        FollowHero();
        RoomController room = Driver.MakeRoom(RoomType.Combat);
        Enemy foe = Stand(x, 4);
        room.RegisterSpawnedEnemy(othersLive ? Stand(2, 12) : foe, countTowardsClear: true);
        Driver.Find<GameManager>().EnterRoom(room);
        Driver.Run(0.5f);
        Vector2 place = PlaceOf(x, 4.2f);
        for (int clicks = 0; clicks < 40 && !foe.IsDie; clicks++)
            ClickAt(place, pause);
        ClickAt(place, 2);
        Assert.Equal((true, new Vector2Int(x - 1, 4)), (foe.IsDie, Cell));
    }

    [Theory]
    [InlineData(0, 7, 5)]
    [InlineData(0.1f, 7, 3)]
    [InlineData(0.1f, 8, 5)]
    public void A_click_on_a_foe_right_after_a_run_is_a_blow(float since, int x, int y)
    {
        FollowHero();
        Enemy foe = Stand(x, y);
        int health = foe.CurrentHp;
        Driver.Run(0.5f);
        for (int steps = 0; steps < 3; steps++)
        {
            Driver.Press(Key.D, 0.05f);
            Driver.Run(0.15f);
        }
        Driver.Run(since);
        Click(x, y, 1);
        Assert.True(foe.CurrentHp < health);
    }

    /// <summary>His face reached into that free cell beside the hero. He has dashed off.</summary>
    [Theory]
    [InlineData(0.1f)]
    [InlineData(0.35f)]
    public void A_step_to_where_a_face_was_leads_nobody_across_the_room(float since)
    {
        Enemy foe = Stand(5, 3);
        foe.ChildTransform.LocalScale *= 1.5f;
        Driver.Run(1);
        foe.TeleportToGrid(Driver[8, 1]);
        Driver.Run(since);
        Click(5, 4, 2);
        Assert.Equal(new Vector2Int(5, 4), Cell);
    }

    /// <summary>He hops to the hero's side and back, while the hero still ends his last blow.</summary>
    [Fact]
    public void A_click_on_a_foe_who_hops_in_and_out_leads_nobody_after_him()
    {
        Enemy foe = Stand(6, 4);
        Driver.Run(0.5f);
        foe.PerformMoveAction(Driver[5, 4]);
        Driver.StepUntil(() => !foe.MoveSystem.IsMoving, 2);
        Driver.Run(0.1f);
        Hero.BeginAction(CharacterState.Attacking, 0.5f);
        Click(5, 4.1f, 0);
        foe.PerformMoveAction(Driver[6, 4]);
        Driver.Run(2);
        Assert.Equal(new Vector2Int(4, 4), Cell);
    }

    /// <summary>A step still waits for the end of his blow, and the view goes with it.</summary>
    [Fact]
    public void A_charge_after_a_step_that_waits_flies_at_the_foe()
    {
        FollowHero();
        Enemy foe = Stand(6, 6);
        int health = foe.CurrentHp;
        Driver.Run(0.5f);
        Hero.BeginAction(CharacterState.Attacking, 0.4f);
        Driver.Run(0.05f);
        Driver.Press(Key.D, 0.05f);
        Driver.Run(0.02f);
        Vector2 place = PlaceOf(6, 6);
        Driver.Touch(InputEvent.Mouse, place);
        Driver.Run(1.4f);
        Driver.Lift(InputEvent.Mouse, place);
        Driver.Run(1);
        Assert.True(foe.CurrentHp < health);
    }

    /// <summary>The view goes with him, and by the next click the mouse is on the floor behind.</summary>
    [Theory]
    [InlineData("chest", 2, false, 6)]
    [InlineData("chest", 4, false, 6)]
    [InlineData("chest", 4, true, 6)]
    [InlineData("golden-elevator", 2, false, 7)]
    public void Impatient_clicks_on_a_thing_lead_to_it_and_not_past_it(
        string thing,
        int clicks,
        bool isFight,
        int column
    )
    {
        FollowHero();
        if (isFight)
            BeginFight();
        else
            Driver.EnterRoom();
        Driver.Put<Component>(thing, 7, 4);
        Driver.Run(1);
        Vector2 place = PlaceOf(7, 4);
        for (int click = 0; click < clicks; click++)
            ClickAt(place, 0.2f);
        Driver.Run(2);
        Assert.Equal(new Vector2Int(column, 4), Cell);
    }

    /// <summary>His cell turns red beside the chest, and the mouse is on the floor behind by now.</summary>
    [Fact]
    public void Clicks_that_go_on_in_the_red_lead_away_from_a_thing()
    {
        FollowHero();
        BeginFight();
        Driver.Put<Component>("chest", 6, 4);
        Driver.Run(1);
        Vector2 place = PlaceOf(6, 4);
        ClickAt(place, 0.2f);
        Driver.StepUntil(() => Cell.x == 5, maxSeconds: 1);
        DangerArea.Show(Driver[5, 4], 1);
        for (int click = 0; click < 3; click++)
            ClickAt(place, 0.2f);
        Assert.NotEqual(new Vector2Int(5, 4), Cell);
    }

    /// <summary>The hand aims at its head or feet, and until it is there he has hopped aside, up or down.</summary>
    [Theory]
    [InlineData(0, 1, 0.8f, 0.1f)]
    [InlineData(0, -1, 0.8f, 0.1f)]
    [InlineData(1, 0, 0.8f, 0.1f)]
    [InlineData(0, -1, 0.8f, 0.2f)]
    [InlineData(-1, 0, 0.1f, 0.1f)]
    [InlineData(1, 0, 0.1f, 0)]
    public void A_click_on_a_foe_means_him_though_he_hops_away(int right, int up, float height, float since)
    {
        FollowHero();
        RoomController room = Driver.MakeRoom(RoomType.Combat);
        Enemy foe = Stand(8, 7);
        room.RegisterSpawnedEnemy(foe, countTowardsClear: true);
        Driver.Find<GameManager>().EnterRoom(room);
        Driver.Run(0.5f);
        int health = foe.CurrentHp;
        Vector2 place = PlaceOf(8, 6.6f + height);
        foe.PerformMoveAction(Driver[8 + right, 7 + up]);
        Driver.StepUntil(() => !foe.MoveSystem.IsMoving, 2);
        Driver.Run(since);
        ClickAt(place, 3);
        Assert.True(foe.CurrentHp < health);
    }

    /// <summary>The view still follows the hero, and the mouse has slid off its lid onto bare floor by now.</summary>
    [Fact]
    public void A_click_on_a_thing_means_it_though_the_view_glides_on()
    {
        FollowHero();
        Driver.EnterRoom();
        Driver.Put<Component>("chest", 9, 7);
        Driver.Run(1);
        Click(4, 9, 0.5f);
        Vector2 place = PlaceOf(9, 7.8f);
        Driver.Run(0.15f);
        ClickAt(place, 3);
        Assert.Equal(1, Math.Abs(Cell.x - 9) + Math.Abs(Cell.y - 7));
    }

    /// <summary>The mouse rests ahead of him, and comes upon a chest on the way.</summary>
    [Theory]
    [InlineData(0.4f)]
    [InlineData(0.8f)]
    public void Whoever_walks_by_steady_clicks_gets_past_a_thing(float pause)
    {
        FollowHero();
        Driver.EnterRoom();
        Driver.Put<Component>("chest", 8, 4);
        Driver.Run(1);
        Vector2 place = PlaceOf(6, 4);
        for (int click = 0; click < 8; click++)
            ClickAt(place, pause);
        Assert.True(Cell.x > 8);
    }

    /// <summary>
    /// The first foe stands where he was, but the view has moved, and another one is under the mouse.
    /// </summary>
    [Theory]
    [InlineData(0.7f)]
    [InlineData(1.2f)]
    public void A_slow_second_click_strikes_the_same_foe(float pause)
    {
        FollowHero();
        Enemy foe = Stand(7, 4);
        Stand(9, 4);
        int health = foe.CurrentHp;
        Driver.Run(0.5f);
        Vector2 place = PlaceOf(7, 4.2f);
        Driver.Tap(place, 0.08f, InputEvent.Mouse);
        Driver.StepUntil(() => foe.CurrentHp < health, 4);
        health = foe.CurrentHp;
        Driver.Run(pause);
        ClickAt(place, 3);
        Assert.Equal((true, new Vector2Int(6, 4)), (foe.CurrentHp < health, Cell));
    }

    /// <summary>No foe is left. He has held the button for long, and goes on by keys.</summary>
    [Fact]
    public void A_button_that_is_let_go_during_a_key_sends_him_nowhere()
    {
        Driver.Find<GameManager>().EnterRoom(Driver.MakeRoom(RoomType.Combat));
        Driver.Run(0.5f);
        Vector2 place = PlaceOf(8, 4);
        Driver.Touch(InputEvent.Mouse, place);
        Driver.Run(0.6f);
        Driver.KeyDown(Key.W);
        Driver.Run(0.1f);
        Driver.Lift(InputEvent.Mouse, place);
        Driver.Run(0.05f);
        Driver.KeyUp(Key.W);
        Driver.Run(3);
        Assert.Equal(new Vector2Int(4, 5), Cell);
    }

    void FollowHero()
    {
        Driver.LayFloor(16, 16);
        Driver.Find<CameraController>().PrepareFollowTargetImmediate(Hero.Object);
        Driver.Run(1);
    }

    void ClickAt(Vector2 place, float secondsAfter)
    {
        Driver.Tap(place, 0.08f, InputEvent.Mouse);
        Driver.Run(secondsAfter);
    }
}
