using System.Numerics;
using Engine;
using Xunit;

public sealed class HuntErrandTests : MouseGround
{
    /// <summary>
    /// It dives while he is on his way, or just before the click. Where it was it will come up again.
    /// </summary>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void He_doesnt_run_to_where_a_foe_has_dived(bool isOnHisWay)
    {
        Enemy foe = Stand(4, 7);
        Driver.Run(0.3f);
        if (!isOnHisWay)
        {
            foe.Vanish();
            Driver.Run(0.1f);
        }
        Click(4, 7, 0.1f);
        if (isOnHisWay)
            foe.Vanish();
        Driver.Run(2);
        Assert.InRange(Cell.y, 4, 5);
    }

    /// <summary>He still is on his way to it, and the view goes with him.</summary>
    [Theory]
    [InlineData(4, 0.2f)]
    [InlineData(5, 0.2f)]
    [InlineData(6, 0.3f)]
    public void Impatient_clicks_lead_to_a_foe_who_has_stepped_aside(int clicks, float pause)
    {
        Driver.LayFloor(9, 14);
        BeginFight();
        Enemy foe = Stand(4, 8);
        int health = foe.CurrentHp;
        Driver.Run(1);
        Vector2 place = PlaceOf(4, 8);
        for (int click = 0; click < clicks; click++)
        {
            Driver.Tap(place, finger: InputEvent.Mouse);
            Driver.Run(pause);
            if (click == 0)
                foe.PerformMoveAction(Driver[5, 8]);
        }
        Driver.Run(2);
        Assert.True(foe.CurrentHp < health, $"{Cell}");
    }

    /// <summary>
    /// It has never stood beside him. By the second click he stands beside the cell from which it has gone.
    /// </summary>
    [Theory]
    [InlineData(0)]
    [InlineData(0.2f)]
    public void A_second_click_on_the_way_leads_on_to_a_foe_who_has_moved(float since)
    {
        BeginFight();
        Enemy foe = Stand(6, 4);
        int health = foe.CurrentHp;
        Driver.Run(1);
        foe.TeleportToGrid(Driver[7, 4]);
        Driver.Run(since);
        Vector2 place = PlaceOf(6.4f, 4);
        for (int clicks = 0; clicks < 2; clicks++)
        {
            Driver.Tap(place, 0.08f, InputEvent.Mouse);
            Driver.Run(0.15f);
        }
        Driver.Run(2);
        Assert.Equal((true, new Vector2Int(6, 4)), (foe.CurrentHp < health, Cell));
    }

    /// <summary>The foe stands in the middle of it, and the hero in one of its arms.</summary>
    [Fact]
    public void Out_of_a_red_cross_he_steps_aside_and_strikes_the_foe_once_it_has_gone()
    {
        Enemy foe = Stand(4, 6);
        int health = foe.CurrentHp;
        for (int far = -2; far <= 2; far++)
        {
            DangerArea.Show(Driver[4 + far, 6], 1.5f);
            DangerArea.Show(Driver[4, 6 + far], 1.5f);
        }
        Hero.MoveSystem.OnMoveStart += static (_, cell) => Assert.False(Red.LiesOn(cell));
        Click(4, 6, 1);
        Assert.Equal((false, health), (Red.LiesOn(Hero.ThisGrid), foe.CurrentHp));
        Driver.Run(2);
        Assert.True(foe.CurrentHp < health);
    }

    /// <summary>All around him is red but the cell of another foe, who strikes, and may stand in between.</summary>
    [Theory]
    [InlineData(3, 4, 6, 6)]
    [InlineData(4, 5, 6, 6)]
    [InlineData(5, 4, 7, 4)]
    public void Deep_in_the_red_he_runs_out_of_it_to_a_foe_further_off(int x, int y, int foeX, int foeY)
    {
        Enemy striker = Stand(x, y),
            foe = Stand(foeX, foeY);
        int health = foe.CurrentHp;
        foreach (Grid cell in new CellSquare(Hero.ThisGrid, 1))
            if (cell != striker.ThisGrid)
                DangerArea.Show(cell, 3);
        Driver.LetPlayerSee();
        Click(foeX, foeY, 2);
        Assert.Equal((false, true), (Red.LiesOn(Hero.ThisGrid), foe.CurrentHp < health));
    }
}
