/*
 * Lets a hero take in food, hearts and shields and checks health, shield, messages and events. Eat
 * calls the pickup on the item directly and so skips the drop on the floor. The star dust test
 * does drop its item, with a foe in the hero's place.
 */
using Engine;
using Xunit;

public sealed class ConsumableTests : IDisposable
{
    readonly GameDriver _driver = GameDriver.Start();
    readonly Player _hero;

    public ConsumableTests() => _hero = _driver.Put<Player>("warrior", 2, 2);

    public void Dispose() => _driver.Dispose();

    [Theory]
    [InlineData("HealthPotion", 0.3f)]
    [InlineData("Meat", 0.5f)]
    [InlineData("Carrot", 0.1f)]
    public void Food_heals_a_part_of_the_highest_health(string food, float part)
    {
        int most = _hero.HealthSystem.MaxHp;
        _hero.HealthSystem.SetCurrentHealth(10, 0);
        Eat(food, 1);
        // The healed part is rounded up: with a maximum of 201, 0.3 of it is 60.3, so health goes
        // from 10 to 71.
        Assert.Equal(10 + (int)MathF.Ceiling(most * part), _hero.CurrentHp);
    }

    [Fact]
    public void Food_that_heals_nobody_says_so()
    {
        _hero.HealthSystem.SetCurrentHealth(10, 0);
        Eat("Carrot", 1);
        Assert.Empty(_driver.FindAll<InGameMessageView>());
        _hero.HealthSystem.RestoreFullHealth();
        Eat("Carrot", 1);
        Assert.Equal(Game.Of<Texts>().Get("UI_Was_Healthy"), _driver.Find<InGameMessageView>().Value);
    }

    [Fact]
    public void A_heart_raises_the_highest_health_and_heals_more_than_that()
    {
        HealthSystem health = _hero.HealthSystem;
        (int most, int had) = (health.MaxHp, 50);
        health.SetCurrentHealth(had, 0);
        List<ConsumableEffectType> told = [];
        _driver.Find<EventManager>().OnConsumableItemAcquired += told.Add;
        Eat("CrystalHeart", 2);
        // Both hearts add 8 percent of the first maximum: 1000 becomes 1160 and not 1166. Health
        // grows by twice the gain, so 50 becomes 50 + 2 * 160 = 370.
        Assert.Equal(((int)(most * 1.16f), had + 2 * (health.MaxHp - most)), (health.MaxHp, health.CurrentHp));
        Assert.Equal([ConsumableEffectType.IncreaseMaxHealth, ConsumableEffectType.IncreaseMaxHealth], told);
        Eat("CrystalShield", 1);
        Assert.Equal((int)MathF.Ceiling(health.MaxHp * 0.2f), health.CurrentShield);
    }

    [Fact]
    public void Whatever_is_eaten_does_something() =>
        Assert.All(_driver.Content.All<Item>().OfType<ConsumableItem>(), food =>
        {
            HealthSystem health = _hero.HealthSystem;
            // Health goes back to 10 before each food, so that one eaten earlier can't pass for an
            // effect of this one.
            health.SetCurrentHealth(10, 0);
            Eat(food.Name, 1);
            Assert.NotEqual((10, 0), (health.CurrentHp, health.CurrentShield));
        });

    [Fact]
    public void Foes_take_star_dust_too()
    {
        Enemy foe = _driver.PutTarget(5, 5);
        // The foe stands on this cell while the hero is away at (2, 2), so it is the foe that uses
        // the dust up.
        ItemEntity dust = ItemEntity.Drop(_driver.Content.Get<Item>("StarDust"), null, new(5, 5, 0), "");
        _driver.StepUntil(() => !dust.IsActive, maxSeconds: 1);
        Assert.True(foe.HealthSystem.IsImmortal);
        _driver.Run(2.1f);
        Assert.False(foe.HealthSystem.IsImmortal);
    }

    void Eat(string food, int times) => _driver.Content.Get<Item>(food).OnPickup(_hero, times, 1, "");
}
