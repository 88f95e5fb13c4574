/*
 * Tests what a run carries: gold, keys, pickaxes and food, and how picked-up items reach it. The
 * constructor subscribes to three events of the ItemManager and writes each call into _told, so
 * tests can compare both the amounts and whether a change was announced at all. Other tests go
 * through Item.OnPickup, as a find in a room would, or reset the run and look at what is left.
 */
using Engine;
using Xunit;

public sealed class RunPurseTests : IDisposable
{
    readonly GameDriver _driver = GameDriver.Start();
    readonly List<string> _told = [];
    readonly ItemManager _bag;

    public RunPurseTests()
    {
        _bag = _driver.Find<ItemManager>();
        _bag.OnGoldChanged += gold => _told.Add($"gold {gold}");
        _bag.OnKeysChanged += keys => _told.Add($"keys {keys}");
        _bag.OnPickaxesChanged += pickaxes => _told.Add($"pickaxes {pickaxes}");
    }

    public void Dispose() => _driver.Dispose();

    [Fact]
    public void Gold_comes_and_goes_but_never_below_nothing()
    {
        _bag.AddGold(30);
        Assert.False(_bag.SpendGold(31));
        Assert.True(_bag.SpendGold(10));
        _bag.AddGold(-50);
        _bag.AddGold(0);
        Assert.True(_bag.SpendGold(0));
        // The sum stops at int.MaxValue and doesn't overflow, and adding 5 more still raises the
        // event. The refused 31 and both zeros raise none, so five lines are told.
        _bag.AddGold(int.MaxValue);
        _bag.AddGold(5);
        Assert.Equal(["gold 30", "gold 20", "gold 0", "gold 2147483647", "gold 2147483647"], _told);
    }

    [Theory]
    [InlineData(1, 1, StageType.Prison, false, 1)]
    [InlineData(1, -2, StageType.Prison, true, 0)]
    [InlineData(3, 1, StageType.Prison, true, 1)]
    [InlineData(1, 0, StageType.Tutorial, true, 1)]
    [InlineData(0, 0, StageType.Tutorial, false, 0)]
    public void A_wall_costs_a_pickaxe(int had, int extraCost, StageType stage, bool breaks, int left)
    {
        _driver.Find<SaveLoadDataManager>().Progress.currentStage = stage;
        _bag.AddPickaxes(had);
        // The price is 1 plus the extra cost, but at least 1: with -2 one pickaxe is still spent,
        // and with 1 the price is 2, so 3 leave 1. In the tutorial nothing is spent, yet an empty
        // bag breaks no wall.
        KarmaRuntimeModifiers.Tune(this, run => run.PickaxeExtraCost = extraCost);
        Assert.Equal((breaks, left), (_bag.UsePickaxe(1), _bag.Pickaxes));
    }

    [Fact]
    public void A_free_blow_still_needs_a_pickaxe()
    {
        // A chance above 1 makes the blow free whatever is rolled. Since nothing is spent, no
        // second event is told.
        KarmaRuntimeModifiers.Tune(this, run => run.PickaxeFreeChance = 1.1f);
        Assert.False(_bag.UsePickaxe(1));
        _bag.AddPickaxes(1);
        Assert.True(_bag.UsePickaxe(1));
        Assert.Equal(["pickaxes 1"], _told);
    }

    [Fact]
    public void A_new_run_takes_food_but_no_event_coins_even_without_an_answer_of_the_server()
    {
        _bag.AddItem(ItemIDType.Meat, 1);
        _bag.AddItem(ItemIDType.HalloweenEventCurrency, 2);
        _driver
            .Find<SaveLoadDataManager>()
            .ResetRunProgress(saveNow: false, startFloor: 0, keepKarma: false, karmaShopHubZeroRunCurrency: false);
        Assert.Equal(
            (0, 2),
            (_bag.GetItemCount(ItemIDType.Meat), _bag.GetItemCount(ItemIDType.HalloweenEventCurrency))
        );
    }

    [Theory]
    [InlineData("GoldCoin", 2, "gold 10")]
    [InlineData("SilverCoin", 2, "gold 4")]
    [InlineData("Key", 0, "keys 1")]
    [InlineData("PickAxe", 1, "pickaxes 1")]
    public void Money_can_count_several_times(string item, int times, string told)
    {
        // One gold coin is worth 5 and a silver coin 2, so twice gives 10 and 4. A key picked up
        // with times 0 still counts as one.
        _driver.Content.Get<Item>(item).OnPickup(_driver.Put<Player>("warrior", 2, 2), times, 1, "");
        Assert.Equal([told], _told);
    }

    /// <summary>Two names at one time couldn't be read.</summary>
    [Theory]
    [InlineData(1, "열쇠", "", "곡괭이")]
    [InlineData(4, "", "", "")]
    public void Whoever_is_new_reads_once_what_he_has_picked_up(int run, params string[] read)
    {
        SaveLoadDataManager save = _driver.Find<SaveLoadDataManager>();
        (save.Local.normalRunCount, save.ActiveRun.runInProgress) = (run, true);
        Player hero = _driver.Put<Player>("warrior", 2, 2);
        List<string> names = [Take("Key")];
        // The pickaxe comes while the name of the key is showing, so its own name isn't used up.
        // After 4 seconds the second key shows nothing and the second pickaxe shows its name. In
        // run 4 no name appears.
        _driver.Content.Get<Item>("PickAxe").OnPickup(hero, 1, 1, "");
        _driver.Run(4);
        names.AddRange([Take("Key"), Take("PickAxe")]);
        Assert.Equal(read, names);

        string Take(string item)
        {
            _driver.Content.Get<Item>(item).OnPickup(hero, 1, 1, "");
            return _driver.Game.Scenes.Find<InGameMessageView>()?.Value ?? "";
        }
    }

    /// <summary>Keys to modes come only from the server, and coins of events are counted by their event.</summary>
    [Fact]
    public void Whatever_belongs_to_the_account_can_be_found_in_a_room()
    {
        _driver.SignIn();
        Player hero = _driver.Put<Player>("warrior", 2, 2);
        long number = 0;
        Assert.All(
            AccountItems
                .In(ItemPlace.Wallet, ItemPlace.Collection, ItemPlace.Bag, ItemPlace.Heroes)
                .Select(known => _driver.Find<DataManager>().ItemDB.GetItemByID((int)known.Item)!)
                .Where(static item => Game.Of<IEventLoot>().CoinOf(item) is null),
            item =>
            {
                int before = _bag.GetItemCount((ItemIDType)item.itemID);
                // The number goes up with each item, so no two finds in this loop share one.
                item.OnPickup(hero, 2, ++number, "");
                Assert.Equal(before + 2, _bag.GetItemCount((ItemIDType)item.itemID));
            }
        );
    }

    /// <summary>
    /// An entry passes if it is empty, if its item is of a class derived from Item, or if it is the
    /// coin of an event. A plain Item fails, and the message names it.
    /// </summary>
    [Fact]
    public void Nothing_that_drops_is_only_for_show() =>
        Assert.All(
            Enum.GetValues<LootTableID>()
                .Where(static table => table != LootTableID.None)
                .SelectMany(table => _driver.Find<DataManager>().LootDB.GetLootTable(table).dropList),
            static entry =>
                Assert.True(
                    entry.item is null
                        || entry.item.GetType() != typeof(Item)
                        || Game.Of<IEventLoot>().CoinOf(entry.item) is not null,
                    entry.item?.Name
                )
        );
}
