/*
 * Checks how a LootTable turns random numbers into items, both for single drops and for the drops
 * of monsters. Each test builds a table with the helpers Thing and Table and passes in a chance
 * that is fixed, seeded or counting, so the outcome can be worked out by hand. Tables learn which
 * items are event coins from the IEventLoot in the Game, here the nested Events, whose properties
 * a test changes between rolls. The weights are laid end to end, beginning with the empty one, and
 * the number drawn picks a point on that line.
 */
using Engine;
using Xunit;

public sealed class LootTableTests : IDisposable
{
    readonly Game _game = new(log: new TestLog());
    readonly Item _gold = Thing(ItemIDType.GoldCoin),
        _key = Thing(ItemIDType.Key),
        _shell = Thing(ItemIDType.EventCoin),
        _candy = Thing(ItemIDType.HalloweenEventCurrency);
    readonly Events _events = new();

    /// <summary>
    /// The Game has to exist before this runs, which the field initializers ensure. xUnit makes a
    /// new instance for each test, so changes to _events don't carry over.
    /// </summary>
    public LootTableTests() => _game.Add<IEventLoot>(_events);

    public void Dispose() => _game.Dispose();

    [Fact]
    public void Ten_thousand_rolls_match_the_weights_and_repeat()
    {
        // The weights add up to 100 + 60 + 40 = 200, so about 5000 of the rolls give nothing, 3000
        // gold and 2000 a key. The ranges below leave room around these.
        LootTable table = Table(100, (_gold, 60), (_key, 40));
        Item?[] rolls = Roll(),
            again = Roll();
        Assert.Equal(rolls, again);
        Assert.InRange(rolls.Count(item => item is null), 4800, 5200);
        Assert.InRange(rolls.Count(item => item == _gold), 2850, 3150);
        Assert.InRange(rolls.Count(item => item == _key), 1850, 2150);

        Item?[] Roll()
        {
            // A new chance with the same seed starts the same sequence, so both calls of Roll must
            // agree item by item.
            var chance = new SeededChance(7);
            return [.. Enumerable.Range(0, 10_000).Select(_ => table.GetDrop(chance))];
        }
    }

    /// <summary>
    /// The weights add up to 200. 0.49 × 200 = 98 is still below the empty weight of 100, while 0.5
    /// × 200 = 100 is not and gives gold.
    /// </summary>
    [Theory]
    [InlineData(0.49, false)]
    [InlineData(0.5, true)]
    public void What_is_below_the_empty_weight_is_nothing(double number, bool drops)
    {
        LootTable table = Table(100, (_gold, 100));
        Assert.Equal(drops ? _gold : null, table.GetDrop(new FixedChance(number)));
        Assert.Equal(drops ? [_gold] : [], table.GetMonsterDrops(new FixedChance(number)));
    }

    [Fact]
    public void An_entry_without_an_item_makes_nothing_likelier_except_for_monsters()
    {
        // 0.4 × 200 = 80 falls on the entry without an item, and GetDrop gives nothing. For
        // monsters that entry is left out of the sum, so gold is all there is to draw.
        LootTable table = Table(0, (null, 100), (_gold, 100));
        Assert.Null(table.GetDrop(new FixedChance(0.4)));
        Assert.Equal([_gold], table.GetMonsterDrops(new FixedChance(0.4)));
    }

    [Fact]
    public void A_roll_that_can_give_nothing_draws_no_number()
    {
        var chance = new CountingChance();
        // In all three tables the weights add up to 0: no entries, a weight of 0, and -5 + 5.
        foreach (LootTable table in new[] { new LootTable(), Table(0, (_gold, 0)), Table(-5, (_gold, 5)) })
        {
            Assert.Null(table.GetDrop(chance));
            if (table.emptyWeight >= 0)
                Assert.Empty(table.GetMonsterDrops(chance));
        }
        // Without a table of counts there is one roll. A table whose weights add up to 0 means no
        // roll at all.
        Assert.Equal(1, new LootTable().GetRandomDropCount(chance));
        Assert.Equal(0, new LootTable { dropCountTable = [new() { weight = 0 }] }.GetRandomDropCount(chance));
        Assert.Equal(0, chance.Draws);
        // A table that can give something draws exactly once, which shows that the counter works.
        Table(100, (_gold, 1)).GetDrop(chance);
        Assert.Equal(1, chance.Draws);
    }

    /// <summary>
    /// 0.6 × 100 = 60 is no longer below the first weight of 60, so it picks the second entry, with
    /// 3 rolls. The empty weight is 0, so each roll gives an item.
    /// </summary>
    [Theory]
    [InlineData(0.59, 1)]
    [InlineData(0.6, 3)]
    public void The_number_of_rolls_is_rolled_too(double number, int count)
    {
        var table = new LootTable
        {
            emptyWeight = 0,
            dropCountTable = [new() { dropCount = 1, weight = 60 }, new() { dropCount = 3, weight = 40 }],
            dropList = [new() { item = _gold }],
        };
        Assert.Equal(count, table.RollAndGetDrops(new CountingChance(number)).Count);
    }

    [Fact]
    public void The_tutorial_leaves_no_pickaxe_in_the_world()
    {
        Item pickaxe = Thing(ItemIDType.PickAxe);
        SaveLoadDataManager save = new SceneObject("Save").Add<SaveLoadDataManager>();
        LootTable table = Table(0, (pickaxe, 100), (_gold, 100));
        Assert.Equal(pickaxe, table.GetDrop(new FixedChance(0), isWorldDrop: true));
        // In the tutorial the pickaxe is passed over for drops in the world alone, and the roll
        // falls to gold. The same roll without isWorldDrop still gives it.
        save.ActiveRun.progress.currentStage = StageType.Tutorial;
        Assert.Equal(_gold, table.GetDrop(new FixedChance(0), isWorldDrop: true));
        Assert.Equal(pickaxe, table.GetDrop(new FixedChance(0)));
    }

    [Fact]
    public void A_monster_gives_one_thing_and_one_of_each_event_currency()
    {
        LootTable table = Table(50, (_candy, 50), (_gold, 100), (_shell, 100), (_candy, 50));
        // Without an event nobody knows the candy, and shells stay away.
        Assert.Equal([_gold], table.GetMonsterDrops(new FixedChance(0.5)));

        _events.Candy = _candy;
        var chance = new CountingChance(0.5);
        // One draw is for the roll that gold takes part in and one for the candy. Though the table
        // lists the candy twice, it falls once.
        Assert.Equal([_gold, _candy], table.GetMonsterDrops(chance));
        Assert.Equal(2, chance.Draws);
        // Candy has no share in the common roll and falls from monsters only, so a plain drop
        // gives nothing.
        Assert.Null(Table(0, (_candy, 100)).GetDrop(chance));
        _events.AllowsEventCoin = true;
        // Shells now join the common roll: 0.9 × (50 + 100 + 100) = 225 lies behind the 150 of
        // nothing and gold.
        Assert.Equal([_shell, _candy], table.GetMonsterDrops(new FixedChance(0.9)));
        _events.Guaranteed = 2;
        // A coin with a fixed number from each foe isn't rolled for, so the candy is missing from
        // this list.
        Assert.Equal([_shell], table.GetMonsterDrops(new FixedChance(0.9)));
    }

    static Item Thing(ItemIDType id) =>
        new()
        {
            itemID = (int)id,
            itemCategory = ItemCategory.Currency,
            localizedName = new() { ko = "", en = "" },
            itemIcon = null,
        };

    /// <summary>
    /// The order of drops matters to the tests, since it decides which entry a fixed number hits.
    /// </summary>
    static LootTable Table(float empty, params (Item Item, float Weight)[] drops) =>
        new()
        {
            emptyWeight = empty,
            dropList = [.. drops.Select(drop => new LootTableEntry { item = drop.Item, weight = drop.Weight })],
        };

    sealed class Events : IEventLoot
    {
        public Item? Candy { get; set; }
        public int Guaranteed { get; set; }
        public bool AllowsEventCoin { get; set; }

        /// <summary>
        /// Shells are coins at all times and AllowsEventCoin decides whether they fall. Another
        /// item is a coin only while it is set as Candy.
        /// </summary>
        public IEventCoin? CoinOf(Item item) =>
            item.itemID == (int)ItemIDType.EventCoin ? new Coin(SharesRoll: true, FromEachFoe: 0, AllowsEventCoin)
            : item == Candy ? new Coin(SharesRoll: false, Guaranteed, FallsFromFoes: true)
            : null;
    }

    /// <summary>Apart from those that share the roll, coins fall from foes alone.</summary>
    sealed record Coin(bool SharesRoll, int FromEachFoe, bool FallsFromFoes) : IEventCoin
    {
        public DropWeights? Weights => null;

        public bool MayFall(bool isMonsterDrop) => FallsFromFoes && (SharesRoll || isMonsterDrop);

        public int CountOfDrop(int times) => 1;

        public int Limit(int requested) => requested;

        public void Track(SceneObject piece) { }

        public bool TryTake(int times, long spawnSeq, string lootObjectKey) => true;
    }
}
