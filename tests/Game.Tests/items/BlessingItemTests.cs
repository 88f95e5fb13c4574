/*
 * Checks that a thrown sword, a fruit and a slime pay out once. The test class plays the thrower
 * and the grower itself: sword and fruit are bound to it, and what they report on pickup lands in
 * _told, which the tests compare with a single expected entry.
 */
using System.Numerics;
using Xunit;

/// <summary>Items that only blessings lay down.</summary>
public sealed class BlessingItemTests : IDisposable, IThrowsSwords, IGrowsFruit
{
    readonly GameDriver _driver = GameDriver.Start();
    readonly Player _hero;
    readonly List<string> _told = [];

    public BlessingItemTests() => _hero = _driver.Put<Player>("warrior", 2, 2);

    public void Dispose() => _driver.Dispose();

    bool IThrowsSwords.TryRecoverSword(EgoSwordFlightToken flight)
    {
        _told.Add($"{flight.Slot}.{flight.Flight}");
        return true;
    }

    void IGrowsFruit.OnFruitPickedUp(MercifulFruitType fruit) => _told.Add($"{fruit}");

    [Fact]
    public void A_thrown_sword_comes_back_once()
    {
        EgoSwordItem sword = new EgoSwordItem
        {
            itemID = 3008,
            localizedName = null,
            itemCategory = ItemCategory.Consumable,
            itemIcon = _driver.Content.Get<Item>("Key").itemIcon,
        }.Bind(this, new(1, 2, 3));
        Assert.True(sword.TryGetFlightToken(this, out EgoSwordFlightToken flight));
        // The token goes to the thrower the sword was bound to and is refused to another one.
        Assert.False(sword.TryGetFlightToken(new Somebody(), out _));
        ItemEntity? lying = ItemEntity.Drop(sword, null, new(5, 2, 0), "", new Vector3(2, 2, 0));
        _driver.Run(1);
        Assert.True(lying.MagnetizeTo(_hero, null, 1));
        _driver.StepUntil(() => !lying.IsActive, maxSeconds: 2);
        // The sword has already reached the hero, so this pickup comes on top; _told must still
        // hold one report, and the token must be gone.
        sword.OnPickup(_hero, 1, 1, "");
        Assert.Equal(new(1, 2, 3), flight);
        Assert.Equal(["2.3"], _told);
        Assert.False(sword.TryGetFlightToken(this, out _));
    }

    [Fact]
    public void Fruit_and_slime_count_once_even_when_other_things_count_twice()
    {
        var fruit = (MercifulFruitItem)_driver.Content.Get<Item>("MercifulFruitPickup");
        // Neither the count of 2 nor the second pickup may add another report.
        fruit.Bind(MercifulFruitType.Green, this, fruit.itemIcon).OnPickup(_hero, 2, 1, "");
        fruit.OnPickup(_hero, 1, 1, "");
        Assert.Equal(["Green"], _told);
        // The slime gives its 15 once: 10 becomes 25, while a doubled one would give 40.
        _hero.HealthSystem.SetCurrentHealth(10, 0);
        ((SlimeKingSlimeItem)_driver.Content.Get<Item>("SlimeKingSlime")).Bind(15).OnPickup(_hero, 2, 1, "");
        Assert.Equal(25, _hero.CurrentHp);
    }

    sealed class Somebody : IThrowsSwords
    {
        public bool TryRecoverSword(EgoSwordFlightToken flight) => false;
    }
}
