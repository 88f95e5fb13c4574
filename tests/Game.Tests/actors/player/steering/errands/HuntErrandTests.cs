using System.Numerics;
using Engine;
using Xunit;

public sealed class HuntErrandTests : MouseGround
{
    /// <summary>His last blow still holds him up, and the foe goes round him or away meanwhile.</summary>
    [Theory]
    [InlineData(4, 5, true)]
    [InlineData(5, 6, false)]
    public void A_blow_that_waits_strikes_the_foe_on_whatever_side_he_stands_by_then(int x, int y, bool isStruck)
    {
        Enemy foe = Stand(5, 4);
        int health = foe.CurrentHp;
        Hero.BeginAction(CharacterState.Attacking, 0.5f);
        Click(5, 4, 0.1f);
        foe.TeleportToGrid(Driver[x, y]);
        Driver.Run(1.5f);
        Assert.Equal((new Vector2Int(4, 4), isStruck), (Cell, foe.CurrentHp < health));
    }

    /// <summary>
    /// He leaves the red first. Before he can go back the foe falls, and another one may take its place.
    /// </summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void He_goes_back_to_strike_no_foe_who_has_fallen_meanwhile(bool isAnotherThere)
    {
        Enemy foe = Stand(5, 4);
        DangerArea.Show(Driver[4, 4], 1.5f);
        Driver.LetPlayerSee();
        Hero.BeginAction(CharacterState.Attacking, 0.5f);
        Driver.Press(Key.A, 0.09f);
        Click(5, 4, 0);
        Driver.StepUntil(() => Cell == new Vector2Int(3, 4), maxSeconds: 1);
        foe.HealthSystem.ForceKill();
        if (isAnotherThere)
            Stand(5, 4);
        Hero.AttackSystem.onActionAttackPerformed += static (_, _) => Assert.Fail("He has struck.");
        Driver.Run(3);
    }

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

    /// <summary>Something throws him to the side while his last blow still has to end.</summary>
    [Fact]
    public void Pushed_away_he_doesnt_go_back_to_strike_the_air()
    {
        BeginFight();
        Enemy foe = Stand(5, 4);
        Driver.Run(0.5f);
        Click(5, 4, 0.15f);
        Click(5, 4, 0);
        foe.TeleportToGrid(Driver[8, 7]);
        Driver.StepUntil(() => Hero.CanInterruptAttackWithMove() && !Hero.IsActionEnable(), maxSeconds: 1);
        Driver.Step();
        Driver.Step();
        Hero.TeleportToGrid(Driver[2, 4]);
        Driver.Run(2);
        Assert.Equal(new Vector2Int(2, 4), Cell);
    }
}
