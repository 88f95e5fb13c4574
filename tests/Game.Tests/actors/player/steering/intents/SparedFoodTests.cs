using Engine;
using Xunit;

public sealed class SparedFoodTests : MouseGround
{
    public SparedFoodTests() => Driver.EnterRoom();

    /// <summary>The second click of a quick hand was meant for the pot, and a later one for what lay in it.</summary>
    [Theory]
    [InlineData(0.25f, true)]
    [InlineData(0.8f, false)]
    public void One_blow_too_many_wastes_no_food_from_a_pot(float pause, bool isLeft)
    {
        Hero.HealthSystem.SetCurrentHealth(Hero.HealthSystem.MaxHp - 1, 0);
        Pot pot = Driver.Put<Pot>("pot", 5, 4);
        Click(5, 4, pause);
        Assert.False(pot.IsAlive);
        ItemEntity carrot = ItemEntity.Drop(Driver.Content.Get<Item>("Carrot"), null, new(5, 4, 0), "");
        Click(5, 4, 1);
        Assert.Equal(isLeft, carrot.IsActive);
    }

    /// <summary>It may lie on the only way out. If he is hurt while he stands there, he eats it after all.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_healthy_hero_walks_over_food_and_leaves_it(bool byKeys)
    {
        ItemEntity carrot = ItemEntity.Drop(Driver.Content.Get<Item>("Carrot"), null, new(5, 4, 0), "");
        Driver.Run(1);
        Step(5);
        Assert.Equal((new Vector2Int(5, 4), true), (Cell, carrot.IsActive));
        AssertTold("UI_Full_Health");
        Step(6);
        Hero.HealthSystem.SetCurrentHealth(10, 0);
        Driver.Run(0.5f);
        Assert.Equal((new Vector2Int(6, 4), true), (Cell, carrot.IsActive));
        Hero.HealthSystem.RestoreFullHealth();
        Driver.Press(Key.A);
        Driver.Run(0.6f);
        Assert.True(carrot.IsActive);
        Hero.HealthSystem.SetCurrentHealth(10, 0);
        Driver.Run(0.1f);
        Assert.False(carrot.IsActive);

        void Step(int x)
        {
            if (byKeys)
                Driver.Press(Key.D);
            else
                Click(x, 4, 0);
            Driver.Run(0.6f);
        }
    }

    /// <summary>
    /// His blessing grows by meals. With keys as with the mouse, and however quickly he presses on before he has seen
    /// it.
    /// </summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Who_gains_by_each_meal_eats_only_what_the_player_wants_twice(bool byKeys)
    {
        EventManager.Instance.OnConsumableItemAcquired += static _ => { };
        ItemEntity carrot = ItemEntity.Drop(Driver.Content.Get<Item>("Carrot"), null, new(5, 4, 0), "");
        Driver.Run(1);
        for (int press = 0; press < 3; press++)
            Step(0.3f);
        Assert.Equal((new Vector2Int(4, 4), true), (Cell, carrot.IsActive));
        Driver.Run(1);
        AssertTold("UI_Full_Health");
        Step(0.6f);
        Assert.Equal((new Vector2Int(5, 4), false), (Cell, carrot.IsActive));
        AssertTold("UI_Was_Healthy");

        void Step(float pause)
        {
            if (!byKeys)
            {
                Click(5, 4, pause);
                return;
            }
            Driver.Press(Key.D);
            Driver.Run(pause);
        }
    }

    /// <summary>A berserker never gets more than half of his health.</summary>
    [Fact]
    public void Who_has_as_much_health_as_he_can_have_wastes_no_food()
    {
        int half = Hero.HealthSystem.MaxHp / 2;
        Hero.HealthSystem.RegisterCurrentHpCap(_ => half);
        Hero.HealthSystem.SetCurrentHealth(half, 0);
        ItemEntity carrot = ItemEntity.Drop(Driver.Content.Get<Item>("Carrot"), null, new(5, 4, 0), "");
        Driver.Run(1);
        Driver.Press(Key.D);
        Driver.Run(0.6f);
        Assert.True(carrot.IsActive);
    }

    /// <summary>They outlive the boss who has raised them.</summary>
    [Fact]
    public void Spines_that_are_left_after_a_fight_make_no_healthy_hero_waste_food()
    {
        Enemy spine = Driver.Put<Enemy>("magra-spine", 8, 8);
        GameManager.Instance.CurrentRoom.RegisterSpawnedEnemy(spine, countTowardsClear: false);
        ItemEntity carrot = ItemEntity.Drop(Driver.Content.Get<Item>("Carrot"), null, new(5, 4, 0), "");
        Driver.Run(1);
        Driver.Press(Key.D);
        Driver.Run(0.6f);
        Assert.True(carrot.IsActive);
    }

    /// <summary>A karma card forbids healing: food would be gone for nothing, however much he needs it.</summary>
    [Fact]
    public void Who_can_not_be_healed_leaves_food_and_says_why()
    {
        ItemEntity carrot = ItemEntity.Drop(Driver.Content.Get<Item>("Carrot"), null, new(5, 4, 0), "");
        Hero.HealthSystem.SetCurrentHealth(10, 0);
        new KarmaNegativeBlockHealingEffect().Apply(Hero);
        Driver.Run(1);
        Click(5, 4, 0.6f);
        Assert.Equal((new Vector2Int(5, 4), true), (Cell, carrot.IsActive));
        AssertTold("UI_No_Healing");
    }

    /// <summary>What is about to land at his feet is worse than a wasted meal.</summary>
    [Fact]
    public void Food_keeps_nobody_in_the_red()
    {
        ItemEntity.Drop(Driver.Content.Get<Item>("Carrot"), null, new(5, 4, 0), "");
        Driver.Run(1);
        DangerArea.Show(Driver[4, 4], 2);
        Click(5, 4);
        Assert.Equal(new Vector2Int(5, 4), Cell);
    }

    void AssertTold(string words) =>
        Assert.Equal(Game.Of<Texts>().Get(words), Assert.Single(Driver.FindAll<InGameMessageView>()).Value);
}
