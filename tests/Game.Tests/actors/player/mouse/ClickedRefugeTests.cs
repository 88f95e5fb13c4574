using System.Numerics;
using Engine;
using Xunit;

public sealed class ClickedRefugeTests : MouseGround
{
    /// <summary>
    /// Something is about to land at his feet, and the foe that he has just struck has gone from the cell above him.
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

    /// <summary>The player has seen the red at his feet, and the fight goes on.</summary>
    [Fact]
    public void A_click_out_of_the_red_leads_to_where_a_foe_has_fallen_further_off()
    {
        BeginFight();
        Enemy fallen = Stand(6, 4),
            other = Stand(1, 1);
        foreach (Enemy foe in (Enemy[])[fallen, other])
            Driver.Find<GameManager>().CurrentRoom!.RegisterSpawnedEnemy(foe, countTowardsClear: true);
        DangerArea.Show(Driver[4, 4], 2);
        Driver.LetPlayerSee();
        fallen.HealthSystem.ForceKill();
        Driver.Run(0.2f);
        Click(6, 4, 0.8f);
        Assert.Equal(new Vector2Int(6, 4), Cell);
    }

    /// <summary>No cell beside him is safe, and a foe reaches into the one aslant that is.</summary>
    [Fact]
    public void A_click_out_of_a_red_cross_leads_past_its_arms()
    {
        Stand(5, 4);
        foreach (Vector2Int side in (Vector2Int[])[new(0, 0), .. Grid.Sides])
            DangerArea.Show(Driver[4 + side.x, 4 + side.y], 2);
        Driver.LetPlayerSee();
        Click(5, 4.7f, 0.8f);
        Assert.Equal(new Vector2Int(5, 5), Cell);
    }

    /// <summary>
    /// A foe beside him winds up, and its head reaches into the cell behind it. An ordinary hand hasn't answered the
    /// red yet, or has, and then only the floor above that head is a way out.
    /// </summary>
    [Theory]
    [InlineData(0.3f, 4.6f, true)]
    [InlineData(0.3f, 4.9f, true)]
    [InlineData(0.45f, 4.6f, true)]
    [InlineData(0.45f, 4.9f, false)]
    public void In_the_red_a_click_on_the_head_of_a_foe_beside_him_is_a_blow(float seconds, float y, bool isBlow)
    {
        Enemy foe = Driver.Put<Enemy>("ghoul", 5, 4);
        foe.SetAIEnabled(false);
        int health = foe.CurrentHp;
        Driver.Run(0.2f);
        DangerArea.Show(Driver[4, 4], 2);
        Driver.Run(seconds);
        Click(5, y, 0.8f);
        Assert.Equal((isBlow, isBlow), (foe.CurrentHp < health, Cell == new Vector2Int(4, 4)));
    }

    /// <summary>The face of a foe aslant reaches into the cell beside him, which the same blow will hit.</summary>
    [Fact]
    public void In_the_red_a_click_on_a_face_leads_to_no_cell_of_the_same_blow()
    {
        Stand(5, 3);
        Driver.Run(0.5f);
        foreach (Grid cell in new CellSquare(Hero.ThisGrid, 1))
            DangerArea.Show(cell, 2);
        Driver.Run(0.3f);
        Click(5, 3.6f, 1);
        Assert.Equal(new Vector2Int(4, 4), Cell);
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
    [InlineData(3, true)]
    [InlineData(1.5f, true)]
    [InlineData(1.5f, false)]
    public void A_click_out_of_the_red_leads_past_a_large_foe(float scale, bool isRedSeen)
    {
        Enemy foe = Stand(5, 4);
        foe.ChildTransform.LocalScale *= scale;
        int health = foe.CurrentHp;
        Driver.Run(0.1f);
        DangerArea.Show(Driver[4, 4], 2);
        if (isRedSeen)
            Driver.LetPlayerSee();
        Click(5, 5, 0.8f);
        Assert.Equal((isRedSeen, !isRedSeen), (Cell == new Vector2Int(5, 5), foe.CurrentHp < health));
    }

    /// <summary>The red has just gone, and a face covers the cell to which he would have fled.</summary>
    [Fact]
    public void A_full_charge_that_is_let_go_at_a_face_is_no_plain_blow()
    {
        Stand(5, 4).ChildTransform.LocalScale *= 3;
        List<AttackData> blows = [];
        Hero.AttackSystem.onActionAttackPerformed += (attack, _) => blows.Add(attack);
        Driver.Touch(InputEvent.Mouse, PlaceOf(1, 4));
        Driver.Run(1.5f);
        DangerArea.Show(Driver[4, 4], 0.2f);
        Driver.LetPlayerSee();
        Vector2 place = PlaceOf(4, 4.8f);
        Driver.MoveFinger(InputEvent.Mouse, place);
        Driver.Run(0.08f);
        Driver.Lift(InputEvent.Mouse, place);
        Driver.Run(0.8f);
        Assert.DoesNotContain(Hero.normalAttack, blows);
        Assert.True(blows.Count > 0 || Cell == new Vector2Int(4, 5));
    }

    /// <summary>The blow has just come down, or is about to hit the whole row.</summary>
    [Theory]
    [InlineData(0.2f, 4)]
    [InlineData(1, 5)]
    public void A_full_charge_is_given_up_for_no_step_that_saves_nobody(float secondsOfRed, int redUpTo)
    {
        List<AttackData> blows = [];
        Hero.AttackSystem.onActionAttackPerformed += (attack, _) => blows.Add(attack);
        Driver.Touch(InputEvent.Mouse, PlaceOf(5, 4));
        Driver.Run(1.5f);
        for (int x = 4; x <= redUpTo; x++)
            DangerArea.Show(Driver[x, 4], secondsOfRed);
        Driver.Run(0.35f);
        Driver.Lift(InputEvent.Mouse, PlaceOf(5, 4));
        Driver.Run(0.8f);
        Assert.Equal([Hero.chargeAttack], blows);
    }

    /// <summary>The hand rests where he has struck a foe who has gone round him since.</summary>
    [Fact]
    public void A_click_out_of_the_red_with_a_mouse_that_rests_is_no_blow_at_the_last_foe()
    {
        BeginFight();
        Enemy foe = Stand(5, 4);
        foe.ChildTransform.LocalScale *= 2;
        Driver.Run(0.5f);
        Click(5, 5.2f);
        foe.TeleportToGrid(Driver[4, 3]);
        foe.ChildTransform.LocalScale /= 2;
        Driver.Run(1.2f);
        DangerArea.Show(Driver[4, 4], 1.5f);
        Driver.LetPlayerSee();
        Click(5, 5.2f, 0.8f);
        Assert.Equal(new Vector2Int(5, 5), Cell);
    }

    /// <summary>
    /// His own cell turns red while the button is down on a face, which covers the free cell beside him.
    /// </summary>
    [Theory]
    [InlineData(0.25f)]
    [InlineData(0.35f)]
    public void Red_that_appears_during_a_slow_click_makes_it_a_step(float seconds)
    {
        BeginFight();
        Stand(5, 4).ChildTransform.LocalScale *= 2;
        Driver.Run(0.5f);
        Vector2 place = PlaceOf(4.4f, 4.7f);
        Driver.Touch(InputEvent.Mouse, place);
        Driver.Run(0.02f);
        DangerArea.Show(Driver[4, 4], 0.8f);
        Driver.Run(seconds);
        Driver.Lift(InputEvent.Mouse, place);
        Driver.Run(0.6f);
        Assert.Equal(new Vector2Int(4, 5), Cell);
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
        Driver.LetPlayerSee();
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
