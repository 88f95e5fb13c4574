using System.Numerics;
using Engine;
using Xunit;

public sealed class BlowErrandTests : MouseGround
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

    /// <summary>His last blow holds him up until the foe has gone, and something is about to land on him.</summary>
    [Fact]
    public void In_the_red_he_does_not_strike_the_air()
    {
        Enemy foe = Stand(5, 4);
        Hero.BeginAction(CharacterState.Attacking, 0.5f);
        Click(5, 4, 0.1f);
        foe.TeleportToGrid(Driver[8, 7]);
        DangerArea.Show(Driver[4, 4], 1.5f);
        Hero.AttackSystem.onActionAttackPerformed += static (_, _) => Assert.Fail("He has struck.");
        Driver.Run(1.2f);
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
