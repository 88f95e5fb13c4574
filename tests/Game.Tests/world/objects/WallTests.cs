/*
 * Checks the breakable wall: two breaking blows bring it down, the second needs a pickaxe, and a
 * damaged wall heals after five seconds. The constructor puts the hero left of the wall, facing
 * it, and records pickaxe payments and breaks through events. Some tests strike by key press,
 * which takes in the hero's attack and its timing; others call Blow and reach the wall's own rules
 * directly.
 */
using Engine;
using Xunit;

public sealed class WallTests : IDisposable
{
    readonly GameDriver _driver = GameDriver.Start();
    readonly Player _hero;
    readonly Wall _wall;
    /// <summary>
    /// One entry for each payment event, holding the number it reported.
    /// </summary>
    readonly List<int> _paid = [];
    int _broken;

    public WallTests()
    {
        _hero = _driver.Put<Player>("warrior", 3, 4);
        _hero.Direction = Direction.Right;
        _wall = _driver.Put<Wall>("breakable-wall", 4, 4);
        EventManager events = _driver.Find<EventManager>();
        events.OnWallPickaxeConsumed += _paid.Add;
        events.OnWallBroken += () => _broken++;
    }

    ItemManager Bag => _driver.Find<ItemManager>();
    /// <summary>
    /// Writes straight into the saved inventory; the count is read back through Bag.
    /// </summary>
    int Pickaxes
    {
        set => _driver.Find<SaveLoadDataManager>().Runtime.inventory.pickaxes = value;
    }

    public void Dispose() => _driver.Dispose();

    [Fact]
    public void A_hero_with_a_pickaxe_needs_two_blows()
    {
        Pickaxes = 2;
        Strike();
        // The first blow takes the wall from 2 to 1 and shows its bar.
        Assert.Equal((1f, true), (_wall.CurrentDurability, _wall.hpUI.Object.IsOn));
        Assert.Equal("한 번 더 치면 부서집니다!", _driver.Find<InGameMessageView>().Value);
        Strike();
        // Two blows cost one pickaxe, so one of the two is left.
        Assert.Equal((false, false, 1, 1), (_wall.IsAlive, _driver[4, 4].HasMainObject(), _broken, Bag.Pickaxes));
        Assert.Equal([1], _paid);

        void Strike()
        {
            _driver.Press(Key.D);
            _driver.Run(0.5f);
        }
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Blows_that_began_at_a_foe_cost_no_pickaxe(bool isAnotherNear)
    {
        Pickaxes = 1;
        if (isAnotherNear)
            _driver.Put<Enemy>("sparring-foe", 4, 6);
        Enemy foe = _driver.Put<Enemy>("panic", 3, 5);
        Press(Key.W);
        foe.HealthSystem.ForceKill();
        // The foe is dead, but these blows follow closely on the one aimed at him. They may wear
        // the wall down to 1, yet must not spend the pickaxe.
        for (int blows = 0; blows < 3; blows++)
            Press(Key.D);
        Assert.Equal((1f, 1), (_wall.CurrentDurability, Bag.Pickaxes));
        // The longer wait ends that run of blows, so the next one is meant for the wall and breaks
        // it.
        _driver.Run(0.5f);
        Press(Key.D);
        Assert.Equal((false, 0), (_wall.IsAlive, Bag.Pickaxes));

        void Press(Key key)
        {
            _driver.Press(key);
            _driver.Run(0.3f);
        }
    }

    [Fact]
    public void Without_a_pickaxe_it_stays_and_is_whole_again_after_five_seconds()
    {
        Blow(Breaking);
        _driver.Run(4.9f);
        // Without a pickaxe this blow cannot break the wall, but it starts the five seconds again:
        // the wall is still at 1 after 4.9 more and whole at 5.1.
        Blow(Breaking);
        Assert.Equal(1, _wall.CurrentDurability);
        _driver.Run(4.9f);
        Assert.Equal(1, _wall.CurrentDurability);
        _driver.Run(0.2f);
        Assert.Equal((2f, false, 0), (_wall.CurrentDurability, _wall.hpUI.Object.IsOn, _broken));
    }

    [Fact]
    public void It_heals_also_when_the_hero_has_left_its_room_meanwhile()
    {
        Blow(Breaking);
        _driver.Run(1);
        // Being switched off for a second must not lose the healing; the wait afterwards is longer
        // than five seconds in itself.
        _wall.Object.IsOn = false;
        _driver.Run(1);
        _wall.Object.IsOn = true;
        _driver.Run(5.1f);
        Assert.Equal((2f, false), (_wall.CurrentDurability, _wall.hpUI.Object.IsOn));
    }

    [Fact]
    public void A_free_pickaxe_breaks_it_but_does_not_count_as_used()
    {
        Pickaxes = 1;
        // A chance above 1 takes the luck out of the draw.
        KarmaRuntimeModifiers.Tune(this, run => run.PickaxeFreeChance = 1.1f);
        Blow(Breaking);
        Blow(Breaking);
        // The wall breaks, yet the count stays at 1 and no payment is reported.
        Assert.Equal((false, 1, 0), (_wall.IsAlive, Bag.Pickaxes, _paid.Count));
    }

    [Theory]
    [InlineData(Direction.Right, RoomType.Combat, true, 1)]
    [InlineData(Direction.Right, RoomType.Combat, false, 2)]
    [InlineData(Direction.Up, RoomType.Combat, true, 2)]
    [InlineData(Direction.Right, RoomType.Boss, true, 2)]
    [InlineData(Direction.Right, RoomType.Lobby, true, 2)]
    [InlineData(Direction.Right, RoomType.HiddenMine, true, 2)]
    public void Only_a_breaking_blow_straight_ahead_counts_and_not_in_every_room(
        Direction looks,
        RoomType type,
        bool isBreaking,
        float left
    )
    {
        // Plenty of pickaxes, so a lack of them cannot be why a blow does nothing.
        Pickaxes = 9;
        _driver.Find<GameManager>().CurrentRoom = _driver.MakeRoom(type);
        _hero.Direction = looks;
        // The first case alone wears the wall to 1; each of the others changes one thing and must
        // leave it at 2.
        Blow(Breaking with { DestroyWall = isBreaking });
        Assert.Equal(left, _wall.CurrentDurability);
    }

    [Fact]
    public void Others_than_heroes_may_stand_anywhere()
    {
        // No attacker is given, so there is no facing to check and the blow counts.
        Blow(new DamageInfo { DestroyWall = true });
        Assert.Equal(1, _wall.CurrentDurability);
        Assert.False(_wall.BreaksByDash);
    }

    /// <summary>
    /// Built anew on each use, so a test can vary a copy without touching the next blow.
    /// </summary>
    DamageInfo Breaking => new() { Attacker = _hero.Object, DestroyWall = true };

    void Blow(DamageInfo hit) => _wall.TakeDamage(hit);
}
