/*
 * Checks blessings that drop, multiply or grow things for the hero, each test on a BoardGame of
 * its own that Dispose releases. The fruit test enters and cleans up the effect by hand, so that
 * it can be restarted on the same BlessInstance. The others add the blessing to the hero's own and
 * then enter rooms, strike foes or ask for a pickup's multiplier.
 */
using Engine;
using Xunit;
using static BlessTag;

/// <summary>Blessings that bring the hero things.</summary>
public sealed class LootBlessingTests : IDisposable
{
    readonly BoardGame _game = new();

    Player Hero => _game.Hero;

    public void Dispose() => _game.Dispose();

    [Fact]
    public void Eaten_fruits_are_remembered_and_too_many_push_the_first_ones_out()
    {
        var buff = (MercifulFruitBuff)_game.Driver.Content.Get<Bless>("merciful-fruit").buffEffect;
        // The card tells what stands there.
        Assert.Equal(
            buff.possibleConditions.Single().valuesByGrade,
            buff.maxSafeEatsByGrade.Select(static count => (float)count)
        );
        float speed = _game.Stat(StatType.MoveSpeed);
        float attack = _game.Stat(StatType.Attack);
        float critical = _game.Stat(StatType.CriticalRate);
        // The eaten fruits are kept in this instance and not in the effect. Both effects below
        // share it, so the second one has the same bonuses without a new fruit.
        var blessing = new BlessInstance(_game.Driver.Content.Get<Bless>("merciful-fruit"), -1);
        var eater = (ActiveMercifulFruitEffect)buff.EnterEffect(Hero, blessing);
        foreach (
            MercifulFruitType fruit in (ReadOnlySpan<MercifulFruitType>)
                [MercifulFruitType.Red, MercifulFruitType.Yellow, MercifulFruitType.Green, MercifulFruitType.Yellow]
        )
            eater.OnFruitPickedUp(fruit);
        // The red fruit, eaten first, has been pushed out, so the critical rate is back at its
        // usual value while yellow and green still count.
        AssertEaten();
        eater.CleanUp();
        Assert.Equal(attack, _game.Stat(StatType.Attack), 0.51f);
        eater = (ActiveMercifulFruitEffect)buff.EnterEffect(Hero, blessing);
        AssertEaten();
        eater.CleanUp();
        // An effect that was cleaned up must ignore fruits, or its bonus would stay with nobody
        // left to remove it.
        eater.OnFruitPickedUp(MercifulFruitType.Yellow);
        Assert.Equal(attack, _game.Stat(StatType.Attack), 0.51f);

        void AssertEaten()
        {
            Assert.Equal(critical, _game.Stat(StatType.CriticalRate), 0.01f);
            Assert.Equal(attack * 1.1f, _game.Stat(StatType.Attack), 0.51f);
            Assert.Equal(speed * 1.05f, _game.Stat(StatType.MoveSpeed), 0.01f);
        }
    }

    /// <summary>Without a pickaxe he would never get there.</summary>
    [Fact]
    public void No_fruit_grows_behind_walls()
    {
        RoomController room = _game.Driver.EnterRoom();
        foreach (int x in new[] { 1, 6 })
            room.RegisterGridTile(_game.Driver[x, 1].GridTile);
        // Walls close the four sides of (1, 1), which leaves (6, 1) as the only tile of the two
        // that can be reached. Cells already taken are skipped.
        foreach ((int x, int y) in new[] { (0, 1), (1, 0), (1, 2), (2, 1) })
            if (_game.Driver[x, y].IsFree)
                _game.Driver.Put<Wall>("breakable-wall", x, y);
        _game.Own("merciful-fruit");
        // The place could be right by luck once, hardly twenty times in a row.
        for (int visit = 0; visit < 20; visit++)
        {
            _game.EnterRoom();
            Assert.Equal(new(6, 1), _game.Driver.Find<ItemEntity>().Object.Position);
        }
    }

    [Fact]
    public void With_a_rake_some_things_count_twice_and_the_same_ones_after_a_restart()
    {
        Item coin = _game.Driver.Content.Get<Item>("GoldCoin");
        Assert.Equal(0, Twice(coin));
        _game.Owned.AddBlessing(new(_game.Driver.Content.Get<Bless>("giant-rake"), -1));
        int twice = Twice(coin);
        // Of 400 pots, 60 to 140 is 15 to 35 percent, wide enough for the spread of a chance near
        // a quarter.
        Assert.InRange(twice, 60, 140);
        // Asking again gives the same number, because the result hangs on the key of the pot and
        // not on a running dice roll. A blessing on the floor is never doubled.
        Assert.Equal((twice, 0), (Twice(coin), Twice(_game.Driver.Content.Get<Bless>("fork"))));

        int Twice(Item found) =>
            Enumerable
                .Range(0, 400)
                .Count(pot =>
                    GiantRakeBlessingPickup.ResolveFloorPickupEffectMultiplier(Hero, found, $"pot {pot}") == 2
                );
    }

    [Fact]
    public void The_next_foe_in_the_same_body_has_a_purse_of_its_own()
    {
        _game.Driver.EnterRoom();
        int coins = 0;
        // This counts activations of the blessing, which stand for the coins here.
        _game.Driver.Manager<EventManager>().OnBlessingEffectActivated += _ => coins++;
        _game.Give("thief-gloves", (Chance, 1));
        Enemy foe = _game.PutFoe(6, 6);
        _game.Strike(foe);
        _game.Strike(foe);
        Assert.Equal(1, coins);
        Pool.Return(foe.Object);
        // The pool must hand out the very same object, otherwise the test would not show that the
        // record of a robbed foe is cleared when its body is used again.
        Assert.Same(foe, _game.PutFoe(6, 6));
        _game.Strike(foe);
        Assert.Equal(2, coins);
    }
}
