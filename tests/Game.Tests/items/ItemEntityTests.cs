/*
 * Drops items into a driven game, lets set stretches of time pass and checks when an item can be
 * pulled, where it ends up and what it pays. Money starts flying to the hero by itself, while
 * other things wait for a call to MagnetizeTo. A pull ends by arrival, by cancelling, by the loss
 * of the puller or by a return to the pool, and just the arrival pays.
 */
using System.Numerics;
using Xunit;

public sealed class ItemEntityTests : IDisposable
{
    /// <summary>
    /// Together 0.95 seconds: at 0.93 a pull is still refused, and 0.04 later, at 0.97, it is
    /// accepted.
    /// </summary>
    const float Landing = 0.5f,
        Hanging = 0.45f;

    readonly GameDriver _driver = GameDriver.Start();

    public void Dispose() => _driver.Dispose();

    [Fact]
    public void Money_flies_to_the_hero_and_food_waits()
    {
        Player hero = _driver.Put<Player>("warrior", 2, 2);
        ItemEntity coin = Drop("GoldCoin", 5, 4),
            meat = Drop("Meat", 5, 5);
        _driver.Run(Landing + Hanging - 0.02f);
        Assert.Equal(new(5, 4), coin.Object.Position);
        _driver.StepUntil(() => !coin.IsActive, maxSeconds: 1.5f);
        Assert.Equal((5, new Vector2(5, 5)), (_driver.Find<ItemManager>().Gold, meat.Object.Position));
        Assert.Equal(new(2, 2), hero.GridPosition);
    }

    [Fact]
    public void A_thing_can_be_pulled_only_after_it_has_landed_and_hung_for_a_moment()
    {
        Player hero = _driver.Put<Player>("warrior", 2, 2);
        ItemEntity key = Drop("Key", 5, 4);
        // Counts the calls of the end callback, which comes for a cancelled pull as well as for a
        // finished one.
        int ended = 0;
        _driver.Run(Landing + Hanging - 0.02f);
        Assert.False(Pull());
        _driver.Run(0.04f);
        Assert.True(Pull());
        Assert.False(Pull());
        _driver.Run(0.3f);
        key.CancelMagnetMoveAndSnapToGrid();
        Assert.Equal((1, 0), (ended, _driver.Find<ItemManager>().Keys));
        Assert.Contains(key, key.ThisGrid.GridCovers);
        Assert.NotEqual(_driver[5, 4], key.ThisGrid);
        // After a cancelled pull the key needn't land and hang again: it can be pulled at once.
        Assert.True(Pull());
        _driver.StepUntil(() => !key.IsActive, maxSeconds: 1);
        Assert.Equal((2, 1), (ended, _driver.Find<ItemManager>().Keys));

        bool Pull() => key.MagnetizeTo(hero, () => ended++, 1);
    }

    [Fact]
    public void When_whoever_pulls_a_thing_vanishes_it_lies_down_where_it_is()
    {
        Enemy foe = _driver.PutTarget(2, 2);
        ItemEntity key = Drop("Key", 5, 4);
        _driver.Run(Landing + Hanging + 0.01f);
        key.MagnetizeTo(foe, null, 1);
        _driver.Run(0.3f);
        Assert.NotEqual(new(5, 4), key.Object.Position);
        foe.Object.IsOn = false;
        _driver.Run(0.1f);
        Assert.Equal(
            GridRepository.Instance.GetGridAt(RoomRngKeyUtility.ToGridPos(new(key.Object.Position, 0))),
            key.ThisGrid
        );
    }

    [Fact]
    public void A_thing_that_is_taken_away_while_it_is_pulled_pays_nothing()
    {
        Player hero = _driver.Put<Player>("warrior", 3, 2);
        ItemEntity key = Drop("Key", 5, 4);
        _driver.Run(Landing + Hanging + 0.01f);
        bool wasInPool = false;
        // The callback notes whether the key was inactive when it was called, so the order counts:
        // first into the pool, then the callback.
        Assert.True(key.MagnetizeTo(hero, () => wasInPool = !key.IsActive, 1));
        key.ReturnToPoolWithoutPickup();
        key.ReturnToPoolWithoutPickup();
        Assert.Equal((true, 0), (wasInPool, _driver.Find<ItemManager>().Keys));
    }

    [Fact]
    public void A_thing_pays_once_even_if_paying_takes_it_again()
    {
        Player hero = _driver.Put<Player>("warrior", 2, 2);
        ItemEntity key = Drop("Key", 5, 4);
        var bag = _driver.Find<ItemManager>();
        // Collects the key again from within its own payment, so the key must count as taken
        // before the event is raised.
        bag.OnKeysChanged += _ => key.BeCollected(hero);
        _driver.Run(Landing + Hanging + 0.01f);
        Assert.True(key.MagnetizeTo(hero, () => key.BeCollected(hero), 1));
        key.BeCollected(hero);
        key.BeCollected(hero);
        Assert.Equal(1, bag.Keys);
    }

    ItemEntity Drop(string item, int x, int y) =>
        ItemEntity.Drop(_driver.Content.Get<Item>(item), null, new(x, y, 0), "");
}
