using System.Numerics;
using Engine;
using Xunit;

public sealed class ChargeAimTests : MouseGround
{
    [Fact]
    public void A_press_that_is_held_on_a_face_in_the_red_charges_at_that_foe()
    {
        Enemy foe = PutTall("cup-cake", 5);
        int health = foe.CurrentHp;
        DangerArea.Show(Driver[4, 4], 4);
        Driver.LetPlayerSee();
        // Seen from the hero's chest, that is rather above him than on his right.
        Vector2 place = PlaceOf(4.6f, 5);
        Driver.Touch(InputEvent.Mouse, place);
        Driver.StepUntil(() => Hero.thisController.isCharging, maxSeconds: 0.3f);
        Assert.Equal(Direction.Right, Hero.Direction);
        Driver.Run(1.3f);
        Driver.Lift(InputEvent.Mouse, place);
        Driver.Run(1);
        Assert.True(foe.CurrentHp < health);
    }

    [Theory]
    [InlineData("warrior")]
    [InlineData("archer")]
    public void Held_on_a_foe_it_charges_or_shoots_that_way(string name)
    {
        Player hero = PutInstead(name);
        Enemy foe = Stand(7, hero.ThisGrid.y);
        int health = foe.CurrentHp;
        // Seen from his chest, its head is rather above than beside him.
        Vector2 place = PlaceOf(7, hero.ThisGrid.y + 0.7f);
        Driver.Touch(InputEvent.Mouse, place);
        Driver.Run(1.5f);
        Driver.Lift(InputEvent.Mouse, place);
        Driver.Run(1);
        Assert.True(foe.CurrentHp < health);
    }

    /// <summary>
    /// She charges at a foe, and before she lets go he has come to another side of her. Or she presses on a face that
    /// reaches into a free cell beside her, which would be a way out of the red.
    /// </summary>
    [Theory]
    [InlineData(5, 3, 5, 2, 5, 2.5f, false, Direction.Right)]
    [InlineData(4, 1, 5, 2, 5, 1.6f, false, Direction.Right)]
    [InlineData(4, 1, 4, 1, 4.55f, 1.8f, true, Direction.Down)]
    public void A_charge_flies_at_the_foe_who_is_under_the_mouse_when_it_is_let_go(
        int x,
        int y,
        int column,
        int row,
        float mouseX,
        float mouseY,
        bool isRed,
        Direction way
    )
    {
        Player hero = PutInstead("mage");
        Enemy foe = Stand(x, y);
        foe.ChildTransform.LocalScale *= 1.5f;
        int health = foe.CurrentHp;
        Driver.Run(0.1f);
        if (isRed)
        {
            DangerArea.Show(hero.ThisGrid, 4);
            Driver.LetPlayerSee();
        }
        Vector2 place = PlaceOf(mouseX, mouseY);
        Driver.Touch(InputEvent.Mouse, place);
        Driver.Run(0.3f);
        if (foe.ThisGrid != Driver[column, row])
            foe.TeleportToGrid(Driver[column, row]);
        Driver.Run(1);
        Assert.Equal(way, hero.Direction);
        Driver.Lift(InputEvent.Mouse, place);
        Driver.Run(1);
        Assert.True(foe.CurrentHp < health);
    }

    /// <summary>He stands below the end of a foe who is five cells wide.</summary>
    [Theory]
    [InlineData(0.1f)]
    [InlineData(0.5f)]
    public void Held_on_a_wide_foe_it_charges_at_the_side_beside_him(float charged)
    {
        Hero.TeleportToGrid(Driver[2, 3]);
        Enemy giant = PutTall("the-giant", 4);
        Assert.Equal(giant, Driver[2, 4].GridEntity);
        Driver.Touch(InputEvent.Mouse, PlaceOf(2, 4));
        Driver.StepUntil(() => Hero.thisController.isCharging, maxSeconds: 0.5f);
        Driver.Run(charged);
        Assert.Equal(Direction.Up, Hero.Direction);
    }

    [Theory]
    [InlineData(3.7f, Direction.Left)]
    [InlineData(3.1f, Direction.Down)]
    public void Held_on_a_foe_at_a_corner_it_charges_to_the_side_on_which_the_mouse_is(float y, Direction way)
    {
        Stand(3, 3);
        Driver.Touch(InputEvent.Mouse, PlaceOf(3, y));
        Driver.Run(0.5f);
        Assert.Equal(way, Hero.Direction);
    }
}
