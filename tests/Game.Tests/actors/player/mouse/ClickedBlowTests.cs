using System.Numerics;
using Engine;
using Xunit;

public sealed class ClickedBlowTests : MouseGround
{
    /// <summary>The hero goes to the foe wherever on its picture the press was, and strikes it once.</summary>
    [Theory]
    [InlineData(5, 4, 0, 0)]
    [InlineData(4, 7, 0, 0.7f)]
    // At the edge of the room its head is above the last cell.
    [InlineData(4, 8, 0, 0.7f)]
    [InlineData(1, 7, 0.4f, 0.5f)]
    [InlineData(7, 1, -0.4f, 0.2f)]
    public void A_click_on_a_foe_is_one_blow_wherever_it_stands(int x, int y, float right, float up)
    {
        Enemy foe = Stand(x, y);
        int blows = 0;
        foe.HealthSystem.OnDamaged += _ => blows++;
        Click(x + right, y + up);
        Driver.Run(3);
        Assert.Equal((1, 1), (blows, GridRepository.Instance.GetManhattanDistance(Hero.ThisGrid, foe.ThisGrid)));
        Click(x + right, y + up);
        Assert.Equal((2, false), (blows, Hero.thisController.IsOnErrand));
    }

    /// <summary>The first one was taller than its cell, and the mouse has gone on to the one behind.</summary>
    [Theory]
    [InlineData(4.7f)]
    [InlineData(5)]
    [InlineData(5.6f)]
    public void A_click_on_the_next_foe_counts_though_one_has_just_fallen_before_him(float y)
    {
        Enemy first = Stand(5, 4),
            next = Stand(5, 5);
        first.ChildTransform.LocalScale *= 2;
        Click(5, 4, 0.3f);
        int health = next.CurrentHp;
        first.HealthSystem.ForceKill();
        Driver.Run(0.1f);
        Click(5, y, 1.5f);
        Assert.True(next.CurrentHp < health);
    }

    [Fact]
    public void A_click_on_a_foe_that_is_hopping_away_means_that_foe()
    {
        Enemy foe = Stand(4, 7);
        int blows = 0;
        foe.HealthSystem.OnDamaged += _ => blows++;
        foe.PerformMoveAction(Driver[5, 7]);
        Driver.StepUntil(() => foe.Object.Position.X > 4.8f, 1);
        Click(4, 7, 3);
        Assert.Equal(1, blows);
    }

    /// <summary>The hand is slower than a foe that steps aside.</summary>
    [Fact]
    public void A_click_where_the_foe_stood_a_moment_ago_leads_nowhere()
    {
        Hero.TeleportToGrid(Driver[6, 4]);
        Enemy foe = Stand(7, 4);
        Click(7, 4, 0.3f);
        foe.TeleportToGrid(Driver[7, 6]);
        Click(7, 4, 3);
        Assert.Equal(new Vector2Int(6, 4), Cell);
    }

    /// <summary>One click too many must not carry the hero to where his foe stood, nor anywhere beside it.</summary>
    [Theory]
    [InlineData(0.3f, 5, 4, 4, 4)]
    [InlineData(0.3f, 5, 4.7f, 4, 4)]
    [InlineData(0.3f, 4, 6, 4, 6)]
    [InlineData(0.8f, 5, 4, 4, 4)]
    public void A_click_too_many_leads_nowhere(float pause, float x, float y, int column, int row)
    {
        Enemy foe = Stand(5, 4);
        Click(5, 4, pause);
        foe.HealthSystem.ForceKill();
        Click(x, y);
        Assert.Equal(new Vector2Int(column, row), Cell);
    }

    /// <summary>The mouse rests on its face, behind which another one stands.</summary>
    [Fact]
    public void A_click_too_many_at_a_face_leads_nowhere()
    {
        Enemy foe = Stand(5, 4);
        Stand(5, 5);
        Click(5, 4.7f, 0.3f);
        foe.HealthSystem.ForceKill();
        Click(5, 4.7f);
        Assert.Equal(new Vector2Int(4, 4), Cell);
    }

    /// <summary>Its picture reached there, too, and it has moved on since.</summary>
    [Fact]
    public void A_click_at_a_foe_who_has_fallen_leads_after_no_other_one()
    {
        BeginFight();
        Enemy foe = Stand(4, 3),
            other = Stand(5, 3);
        other.ChildTransform.LocalScale *= 1.5f;
        Driver.Run(1);
        foe.HealthSystem.ForceKill();
        Driver.Run(0.2f);
        other.TeleportToGrid(Driver[4, 2]);
        Driver.Run(0.03f);
        Click(4, 3.05f, 2);
        Assert.Equal(new Vector2Int(4, 4), Cell);
    }

    /// <summary>Lightning was quicker than the hand, and the foe stood in lava.</summary>
    [Theory]
    [InlineData(0.1f, 4)]
    [InlineData(0.6f, 5)]
    public void A_click_on_whom_something_else_has_just_killed_leads_nowhere(float since, int column)
    {
        Enemy foe = Stand(5, 4);
        Driver.Run(0.2f);
        foe.HealthSystem.ForceKill();
        Driver.Run(since);
        Click(5, 4);
        Assert.Equal(new Vector2Int(column, 4), Cell);
    }

    /// <summary>The mouse rests where he struck, so this is one blow too many, however slowly he clicks.</summary>
    [Theory]
    [InlineData(0.3f)]
    [InlineData(0.6f)]
    public void One_click_too_many_leads_nowhere_also_when_each_took_its_time(float pause)
    {
        Enemy foe = Stand(5, 4);
        Stand(5, 5);
        for (int blow = 0; blow < 2; blow++)
            Click(5, 4, 0.8f);
        foe.HealthSystem.SetCurrentHealth(1, 0);
        Click(5, 4, pause);
        Assert.True(foe.IsDie);
        Click(5, 4);
        Assert.Equal(new Vector2Int(4, 4), Cell);
    }

    /// <summary>A shot from afar fells several at once, and the hand is still on its way to one of them.</summary>
    [Theory]
    [InlineData(7, 4)]
    [InlineData(7, 4.7f)]
    [InlineData(6, 6)]
    public void After_a_shot_from_afar_a_click_on_the_fallen_leads_nowhere(float x, float y)
    {
        Player mage = PutInstead("mage");
        Grid cell = mage.ThisGrid;
        Enemy[] foes = [Stand(7, 4), Stand(6, 6)];
        Driver.Run(0.2f);
        foreach (Enemy foe in foes)
            foe.HealthSystem.ForceKill();
        Driver.Run(0.2f);
        Click(x, y, 2);
        Assert.Equal(cell, mage.ThisGrid);
    }

    /// <summary>It has hopped away under the hand, and nobody meant the empty cell in the crowd.</summary>
    [Fact]
    public void A_click_on_whom_has_just_moved_on_still_means_that_foe()
    {
        Enemy foe = Stand(7, 4);
        int health = foe.CurrentHp;
        foe.PerformMoveAction(Driver[7, 5]);
        Driver.StepUntil(() => !foe.MoveSystem.IsMoving, 2);
        Driver.Run(0.1f);
        Click(7, 4, 2);
        Assert.True(foe.CurrentHp < health);
    }

    /// <summary>
    /// The hand is still on its way to a foe beside the hero, or strikes on in its rhythm. He steps aside or back.
    /// </summary>
    [Theory]
    [InlineData(4, 5, 0, 0.2f, 1)]
    [InlineData(4, 5, 0, 0.3f, 1)]
    [InlineData(4, 5, 0, 0.4f, 1)]
    [InlineData(4, 5, 0, 0.3f, 3)]
    [InlineData(4, 5, 1, 0.1f, 1)]
    [InlineData(4, 5, 1, 0.3f, 1)]
    [InlineData(4, 5, 1, 0.4f, 1)]
    [InlineData(4, 5, 1, 0.3f, 3)]
    [InlineData(3, 4, 0, 0.2f, 1)]
    [InlineData(3, 4, 0, 0.3f, 1)]
    [InlineData(3, 4, 0, 0.4f, 1)]
    [InlineData(3, 4, 0, 0.3f, 3)]
    [InlineData(3, 4, 1, 0.1f, 1)]
    [InlineData(3, 4, 1, 0.3f, 1)]
    [InlineData(3, 4, 1, 0.4f, 1)]
    [InlineData(3, 4, 1, 0.3f, 3)]
    public void Clicks_at_a_foe_who_has_just_left_his_side_lead_nowhere(
        int x,
        int y,
        int before,
        float pause,
        int after
    )
    {
        Hero.TeleportToGrid(Driver[5, 4]);
        Enemy foe = Stand(4, 4);
        Driver.Run(0.5f);
        Hero.MoveSystem.OnMoveStart += static (_, cell) => Assert.Fail($"He has gone to {cell.pos}.");
        Strike(before, pause: 0.1f);
        foe.PerformMoveAction(Driver[x, y]);
        Driver.Run(pause);
        Strike(after, pause: 0.21f);
        Driver.Run(2);

        void Strike(int clicks, float pause)
        {
            for (int click = 0; click < clicks; click++)
            {
                Driver.Tap(PlaceOf(4, 4), 0.09f, InputEvent.Mouse);
                Driver.Run(pause);
            }
        }
    }

    /// <summary>It reached into the cell above, and the mouse still rests there.</summary>
    [Theory]
    [InlineData(5, 4, 6, 4)]
    [InlineData(4, 5, 3, 5)]
    public void Clicks_at_the_face_of_a_foe_who_has_just_left_his_side_lead_nowhere(int x, int y, int toX, int toY)
    {
        Enemy foe = Stand(x, y);
        Click(x, y + 0.7f, 0.1f);
        foe.PerformMoveAction(Driver[toX, toY]);
        Driver.Run(0.3f);
        Click(x, y + 0.7f, 0.2f);
        Click(x, y + 0.7f, 1);
        Assert.Equal(new Vector2Int(4, 4), Cell);
    }

    /// <summary>
    /// His picture covers the mouse in both cells. Until he can be seen in the new one, it is a blow at where he stood.
    /// </summary>
    [Theory]
    [InlineData(0.3f, false)]
    [InlineData(0.7f, true)]
    public void A_mouse_that_has_gone_with_a_foe_who_left_his_side_sends_him_after_it(float since, bool isStruck)
    {
        Enemy foe = Stand(5, 4);
        int health = foe.CurrentHp;
        foe.PerformMoveAction(Driver[5, 5]);
        Driver.Run(since);
        Click(5, 5.2f, 1);
        Assert.Equal(isStruck, foe.CurrentHp < health);
    }

    /// <summary>The mouse rests, but the view goes with him.</summary>
    [Fact]
    public void Who_has_walked_by_keys_since_the_last_blow_goes_where_the_mouse_points_by_now()
    {
        Driver.Find<CameraController>().PrepareFollowTargetImmediate(Hero.Object);
        Enemy foe = Stand(5, 4);
        Vector2 place = PlaceOf(5, 4);
        Driver.Tap(place, finger: InputEvent.Mouse);
        Driver.Run(0.6f);
        Driver.Press(Key.S);
        Driver.Run(0.5f);
        foe.TeleportToGrid(Driver[4, 2]);
        Driver.Run(1);
        int health = foe.CurrentHp;
        Grid? pointedAt = GridRepository.Instance.CellAt(Driver.Game.Drawing.Camera.ToWorld(place));
        Driver.Tap(place, finger: InputEvent.Mouse);
        Driver.Run(1);
        Assert.Equal((pointedAt, health), (Hero.ThisGrid, foe.CurrentHp));
    }

    [Theory]
    [InlineData(0.05f)]
    [InlineData(0.25f)]
    public void Clicks_at_a_foe_whom_his_own_blow_pushes_away_lead_nowhere(float pause)
    {
        Player archer = PutInstead("archer");
        Enemy foe = Stand(4, 1);
        Driver.Run(0.5f);
        archer.MoveSystem.OnMoveStart += static (_, cell) => Assert.Fail($"She has gone to {cell.pos}.");
        for (int clicks = 0; clicks < 4; clicks++)
            Click(4, 1, pause);
        Driver.Run(2);
        Assert.Equal(new Vector2Int(4, 0), foe.ThisGrid.pos);
    }

    /// <summary>
    /// The mouse still rests there. If all around him is red, he has to run through it then, or at once if it lands so
    /// much later that he gets out of it, too.
    /// </summary>
    /// <param name="later">How much later than at his feet; null for no red.</param>
    [Theory]
    [InlineData(0.3f, null, false)]
    [InlineData(0.8f, null, true)]
    [InlineData(0.3f, 0f, false)]
    [InlineData(0.3f, 0.3f, false)]
    [InlineData(0.3f, 0.6f, true)]
    [InlineData(0.8f, 0f, true)]
    public void A_click_where_the_foe_was_is_a_step_once_he_can_have_seen_it(float since, float? later, bool isStep)
    {
        Enemy foe = Stand(5, 4);
        Click(5, 4, 0.1f);
        if (later is { } seconds)
            foreach (Grid cell in new CellSquare(Hero.ThisGrid, 1))
                DangerArea.Show(cell, cell == Hero.ThisGrid ? 2 : 2 + seconds);
        foe.PerformMoveAction(Driver[5, 5]);
        Driver.Run(since);
        Click(5, 4, 0.3f);
        Assert.Equal(isStep, Cell != new Vector2Int(4, 4));
    }

    /// <summary>
    /// He stands in the middle of a red cross. The foe is beside him or aslant, and stays, has left or is just leaving.
    /// Its face may reach into the red. He may go after it only if he gets out of there.
    /// </summary>
    [Theory]
    [InlineData(5, 5, 5, 5, 0, 0)]
    [InlineData(5, 5, 5, 6, 0, 0)]
    [InlineData(5, 5, 5, 6, 0.35f, 0)]
    [InlineData(5, 4, 6, 4, 0.35f, 0)]
    [InlineData(5, 3, 6, 3, 0.4f, 0.6f)]
    public void A_click_at_a_foe_leads_from_red_into_no_other_red(int x, int y, int toX, int toY, float since, float up)
    {
        BeginFight();
        Enemy foe = Stand(x, y);
        Driver.Find<GameManager>().CurrentRoom!.RegisterSpawnedEnemy(foe, countTowardsClear: true);
        Driver.Run(0.5f);
        foreach (Vector2Int side in (Vector2Int[])[new(0, 0), .. Grid.Sides])
            DangerArea.Show(Driver[4 + side.x, 4 + side.y], 2);
        Driver.LetPlayerSee();
        if (foe.ThisGrid != Driver[toX, toY])
            foe.PerformMoveAction(Driver[toX, toY]);
        Driver.Run(since);
        Click(x, y + up, 1);
        Assert.True(Cell == new Vector2Int(4, 4) || !Red.LiesOn(Hero.ThisGrid), $"{Cell}");
    }

    /// <summary>Another foe stands so that he reaches into the cell which that one has left.</summary>
    [Theory]
    [InlineData("bat")]
    [InlineData("panic")]
    public void A_click_on_whom_steps_aside_strikes_nobody_behind_whom_he_stood(string name)
    {
        Enemy meant = Driver.Put<Enemy>(name, 5, 4),
            other = Stand(5, 3);
        meant.SetAIEnabled(false);
        other.ChildTransform.LocalScale *= 2;
        int health = other.CurrentHp;
        Driver.Run(0.1f);
        meant.PerformMoveAction(Driver[6, 4]);
        Driver.Run(0.4f);
        Click(5, 4.4f, 1);
        Assert.Equal((new Vector2Int(4, 4), health), (Cell, other.CurrentHp));
    }

    /// <summary>The mouse is still on the face of the foe whom the player has just seen there.</summary>
    [Theory]
    [InlineData(0.1f)]
    [InlineData(0.25f)]
    public void A_click_beside_the_last_blow_leads_nobody_after_a_foe_who_is_far_by_now(float since)
    {
        Enemy foe = Stand(5, 4);
        Click(5, 4, 0.2f);
        foe.TeleportToGrid(Driver[8, 4]);
        Driver.Run(since);
        Click(4.8f, 4.6f, 1);
        Assert.Equal(new Vector2Int(4, 4), Cell);
    }

    /// <summary>It rests there for longer than a hand takes to get there.</summary>
    [Fact]
    public void A_click_where_a_bat_has_just_bitten_him_means_that_bat()
    {
        Enemy bat = Driver.Put<Enemy>("bat", 4, 6);
        int health = Hero.CurrentHp;
        Driver.StepUntil(() => Hero.CurrentHp < health, 3);
        Assert.Equal(new Vector2Int(4, 5), bat.ThisGrid.pos);
        Driver.Run(0.5f);
        Click(4, 5, 0);
        health = bat.CurrentHp;
        Driver.StepUntil(() => bat.CurrentHp < health, 1);
    }

    /// <summary>He has struck that face before the red came, and the mouse rests there.</summary>
    [Theory]
    [InlineData("lich", 6, 0.09f)]
    [InlineData("cup-cake", 5, 0.09f)]
    [InlineData("shadow", 5, 0.3f)]
    public void Who_goes_on_clicking_at_a_face_strikes_on_in_the_red(string name, int x, float seconds)
    {
        Enemy foe = PutTall(name, x);
        Vector2 place = PlaceOf(5, 4.6f);
        Driver.Tap(place, 0.09f, InputEvent.Mouse);
        Driver.Run(0.6f);
        int health = foe.CurrentHp;
        DangerArea.Show(Driver[4, 4], 2);
        Driver.LetPlayerSee();
        Driver.Tap(place, seconds, InputEvent.Mouse);
        Driver.Run(0.6f);
        Assert.Equal((new Vector2Int(4, 4), true), (Cell, foe.CurrentHp < health));
    }

    [Theory]
    [InlineData(0.1f, false)]
    [InlineData(0.2f, true)]
    public void The_gap_that_a_foe_leaves_beside_the_hero_is_a_way_out_once_it_can_be_seen(float since, bool isStep)
    {
        Enemy foe = Stand(5, 4);
        foe.PerformMoveAction(Driver[5, 5]);
        Driver.StepUntil(() => !foe.MoveSystem.IsMoving, 2);
        Driver.Run(since);
        Click(5, 4, 1);
        Assert.Equal(isStep, Cell == new Vector2Int(5, 4));
    }
}
