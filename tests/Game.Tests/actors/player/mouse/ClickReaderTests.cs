using System.Numerics;
using Audio.SFX;
using Engine;
using Xunit;

public sealed class ClickReaderTests : MouseGround
{
    /// <summary>It tells that there is nothing to use, also where it reaches into the cell behind it.</summary>
    [Theory]
    [InlineData(4, 5, 0)]
    [InlineData(4, 3, 0.6f)]
    [InlineData(7, 7, 0.6f)]
    public void Scenery_answers_each_click_at_once_with_a_dull_knock(int x, int y, float up)
    {
        SceneObject cage = Driver.Put<GridFeature>("stone-block", x, y).Object;
        for (int clicks = 0; clicks < 2; clicks++)
        {
            List<string?> heard = Driver.Listen();
            Click(x, y + up, 0.05f);
            Assert.Contains(nameof(SfxId.World_Wall_Hit), heard);
            Assert.NotEqual(0, cage.GetInChildren<Sprite>().Object.LocalAngle);
            Driver.Run(3);
        }
    }

    [Fact]
    public void While_the_view_follows_him_a_click_means_the_cell_that_was_seen_there()
    {
        Hero.TeleportToGrid(Driver[4, 6]);
        Driver.Find<CameraController>().PrepareFollowTargetImmediate(Hero.Object);
        Driver.Run(1);
        Click(4, 1, 0.3f);
        Vector2 place = PlaceOf(2, 3);
        Driver.Run(0.2f);
        float moved = Vector2.Distance(place, PlaceOf(2, 3));
        Assert.True(moved >= Driver.Game.Drawing.Camera.UnitsPerCell / 2, $"the view has moved by {moved} only");
        Driver.Tap(place, finger: InputEvent.Mouse);
        Driver.Run(2);
        Assert.Equal(new Vector2Int(2, 3), Cell);
    }

    /// <summary>The view still follows his last step, and a moment ago he was seen where the mouse is now.</summary>
    [Theory]
    [InlineData(0.3f, 1, 6)]
    [InlineData(0.4f, 0.7f, 6)]
    [InlineData(0.15f, 0, 5)]
    public void A_click_above_his_head_is_a_step_and_a_double_click_only_one(float pause, float up, int row)
    {
        Driver.Find<CameraController>().PrepareFollowTargetImmediate(Hero.Object);
        Vector2 place = PlaceOf(4, 5.4f);
        Driver.Tap(place, finger: InputEvent.Mouse);
        Driver.Run(pause);
        Driver.Tap(up > 0 ? PlaceOf(4, 5 + up) : place, finger: InputEvent.Mouse);
        Driver.Run(1);
        Assert.Equal(new Vector2Int(4, row), Cell);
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

    /// <summary>
    /// Something is about to land at his feet, and the foe that he struck a moment ago has gone from the only way out.
    /// </summary>
    [Theory]
    [InlineData(true, 4.7f)]
    [InlineData(false, 5)]
    public void A_click_out_of_the_red_is_a_step_whoever_was_struck_there(bool hasFallen, float up)
    {
        Enemy foe = Stand(4, 5);
        Click(4, 5, 0.1f);
        DangerArea.Show(Driver[4, 4], 2);
        if (hasFallen)
            foe.HealthSystem.ForceKill();
        else
            foe.TeleportToGrid(Driver[4, 2]);
        Click(4, up, 0.2f);
        Assert.Equal(new Vector2Int(4, 5), Cell);
    }

    /// <summary>No cell beside him is safe, and a foe reaches into the one that is.</summary>
    [Fact]
    public void A_click_out_of_a_red_cross_leads_past_its_arms()
    {
        Stand(5, 4);
        foreach (Vector2Int side in (Vector2Int[])[new(0, 0), .. Grid.Sides])
            DangerArea.Show(Driver[4 + side.x, 4 + side.y], 2);
        Driver.Run(0.42f);
        Click(5, 4.7f, 0.8f);
        Assert.Equal(new Vector2Int(5, 5), Cell);
    }

    /// <summary>He strikes one of them, whose picture reaches into that cell, and the other is about to bite.</summary>
    [Theory]
    [InlineData("warrior")]
    [InlineData("archer")]
    public void Between_two_foes_a_click_aslant_out_of_the_red_is_no_blow(string name)
    {
        Player hero = PutInstead(name);
        hero.AttributeSystem.SetBaseStat(StatType.DefenceRate, 0);
        hero.AttributeSystem.SetBaseStat(StatType.Attack, 1);
        // An archer's blow pushes whoever has room behind.
        Stand(4, 0);
        Stand(4, 1);
        Driver.Put<Enemy>("cursed-book", 4, 3).Direction = Direction.Down;
        int health = hero.CurrentHp;
        while (!Red.LiesOn(Driver[4, 2]))
            Click(4, 1, 0.2f);
        Click(4, 1, 0.2f);
        Click(4.6f, 1.1f, 1);
        Assert.Equal((new Vector2Int(5, 1), health), (hero.ThisGrid.pos, hero.CurrentHp));
    }

    /// <summary>His picture covers the floor around him. Whoever can't have seen the red yet means his face.</summary>
    [Theory]
    [InlineData(3, 0.42f, true)]
    [InlineData(1.5f, 0.42f, true)]
    [InlineData(1.5f, 0, false)]
    public void A_click_out_of_the_red_leads_past_a_large_foe(float scale, float redSeconds, bool isFlight)
    {
        Enemy foe = Stand(5, 4);
        foe.ChildTransform.LocalScale *= scale;
        int health = foe.CurrentHp;
        Driver.Run(0.1f);
        DangerArea.Show(Driver[4, 4], 2);
        Driver.Run(redSeconds);
        Click(5, 5, 0.8f);
        Assert.Equal((isFlight, !isFlight), (Cell == new Vector2Int(5, 5), foe.CurrentHp < health));
    }

    /// <summary>
    /// A tall foe beside him reaches into the free cell above that foe. The hero can go at once, or a skill still holds
    /// him up.
    /// </summary>
    [Theory]
    [InlineData("lich", 6, 4, false)]
    [InlineData("lich", 6, 5, true)]
    [InlineData("cup-cake", 5, 4, true)]
    [InlineData("cup-cake", 5, 5, false)]
    [InlineData("shadow", 5, 4, false)]
    [InlineData("shadow", 5, 5, true)]
    public void A_click_out_of_the_red_is_a_step_whatever_picture_covers_that_cell(
        string name,
        int x,
        int column,
        bool isBusy
    )
    {
        PutTall(name, x);
        DangerArea.Show(Driver[4, 4], 2);
        Driver.Run(0.42f);
        if (isBusy)
            Hero.BeginAction(CharacterState.Attacking, 0.5f);
        Vector2 place = PlaceOf(column, 4.8f);
        // An impatient hand clicks twice.
        Driver.Tap(place, 0.09f, InputEvent.Mouse);
        Driver.Run(0.1f);
        Driver.Tap(place, 0.09f, InputEvent.Mouse);
        Driver.Run(0.8f);
        Assert.Equal(new Vector2Int(column, 5), Cell);
    }
}
