/*
 * Follows the items of a signed-in account from a find or a use to the server and back.
 * FoundThings.Give and the LocalFirst methods change the local save at once and leave the server
 * for later, while the Request methods run through Ask, which waits for their result. The tests
 * cut the line, lose, double or delay answers, then compare _save, _bag and the durable queue. A
 * find carries a key, and the same key must never count twice.
 */
using Engine;
using OutGame.Auth;
using OutGame.Backend;
using Xunit;

/// <summary>The items of an account, with the real server.</summary>
public sealed class PersistentItemManagerTests : IDisposable
{
    readonly GameDriver _driver = GameDriver.Start("dim");
    readonly ServerAuthorityData _save;
    readonly ItemManager _bag;
    readonly PersistentItemManager _items;

    public PersistentItemManagerTests()
    {
        _driver.SignIn();
        var save = _driver.Find<SaveLoadDataManager>();
        _save = save.Server;
        _bag = _driver.Find<ItemManager>();
        _items = _driver.Find<PersistentItemManager>();
        // Nothing can be found outside a run.
        save.ActiveRun.runId = "run";
        save.ActiveRun.runSeed = 1;
        save.ActiveRun.karmaRng.seed = 1;
        // Pays for the run that the finds name. This payment goes through the durable queue too,
        // so a test must wait for the queue to empty or skip its first entry.
        Assert.True(
            _driver
                .Find<UserCurrencyManager>()
                .TrySpendSatietyLocalFirstForRun(RunEntry.Price, (int)PlayerType.Warrior, "run", false, 1, 1)
        );
    }

    /// <summary>
    /// Reads the queue anew on each use and shows only entries of the account that is signed in, as
    /// type and payload. An empty result means that the server has confirmed them.
    /// </summary>
    static IEnumerable<string> Waiting =>
        DurableOutboundQueue.SnapshotForUid(AuthRuntimeContext.Uid).Select(item => $"{item.type} {item.payloadJson}");

    public void Dispose() => _driver.Dispose();

    [Fact]
    public void Found_food_counts_as_new()
    {
        SaveLoadDataManager save = _driver.Find<SaveLoadDataManager>();
        // Clears the mark first, so that only the find below can have set it.
        save.ClearPendingCollectionInventoryPin();
        Assert.True(Game.Own<FoundThings>().Give(ItemIDType.PreservedFood, 1, "Pickup_x", "run|1#7"));
        Assert.True(save.HasPendingCollectionInventoryPin());
    }

    [Fact]
    public void What_is_found_without_a_line_is_there_at_once_and_on_the_server_later()
    {
        _driver.Server.IsCut = true;
        Assert.True(Game.Own<FoundThings>().Give(ItemIDType.FragmentBronik, 2, "Pickup_x", "run|1#0"));
        // The same find again is accepted with true but adds nothing: the count stays 2 and only
        // one entry waits for it.
        Assert.True(Game.Own<FoundThings>().Give(ItemIDType.FragmentBronik, 2, "Pickup_x", "run|1#0"));
        Assert.True(Game.Own<FoundThings>().Give(ItemIDType.Chocolate, 3, "Pickup_x", "run|1#1"));
        Assert.True(Game.Own<FoundThings>().Give(ItemIDType.StarSeed, 4, "Pickup_x", "run|1#2"));
        Assert.Equal((2, 3, 4), (_save.fragmentBronik, _save.chocolate, _save.starSeed));
        // Three kinds of items go out by three kinds of entries, in the order of the finds. The
        // skipped first entry is the payment from the constructor.
        Assert.Equal(
            [
                """InventoryGrantItems {"itemId":"fragmentbronik","amount":2,"reason":"Pickup_x"}""",
                """WalletMutatePersistentCurrency {"field":"chocolate","delta":3,"reason":"Pickup_x"}""",
                """WalletMutateCurrency {"currency":"StarSeed","delta":4,"reason":"Pickup_x"}""",
            ],
            Waiting.Skip(1)
        );
        _driver.Server.IsCut = false;
        _driver.StepUntil(() => !Waiting.Any(), maxSeconds: 60);
        _driver.Ask(_ => Read());
        Assert.Equal((2, 3, 4), (_save.fragmentBronik, _save.chocolate, _save.starSeed));

        async Task<bool> Read()
        {
            // The 9s are wrong on purpose: if 2, 3 and 4 are back afterwards, they came from the
            // server. The three counts are fetched by three separate calls, so all of them are
            // needed.
            _save.fragmentBronik = 9;
            _save.chocolate = 9;
            _save.starSeed = 9;
            await _items.SyncInventoryAsync(forceRefresh: true);
            await KarmaManager.TrySyncPersistentAuthorityFromFirebaseAsync(save: true);
            return await _driver.Find<UserCurrencyManager>().SyncBalancesAsync(silent: true);
        }
    }

    [Fact]
    public void Ten_fragments_become_one_box_even_if_the_answer_was_lost()
    {
        Assert.True(Game.Own<FoundThings>().Give(ItemIDType.EquipmentFragmentNormal, 13, "Pickup_x", "run|1#0"));
        // Nobody asks for the exchange: 13 found fragments turn into one box and leave 3.
        _driver.StepUntil(() => _save.unknownEquipmentNormal > 0, maxSeconds: 20);
        Assert.Equal((13 - 10, 1), (_save.equipmentFragmentNormal, _save.unknownEquipmentNormal));
        // As if that answer had been lost.
        (_save.equipmentFragmentNormal, _save.unknownEquipmentNormal) = (13, 0);
        // The request reports false, yet the save shows 3 and 1 again: the counts of the server
        // replace the stale ones, and no second box is made.
        Assert.False(
            _driver.Ask(_ => _bag.RequestConvertEquipmentFragmentsAsync(ItemIDType.EquipmentFragmentNormal, 10))
        );
        Assert.Equal((13 - 10, 1), (_save.equipmentFragmentNormal, _save.unknownEquipmentNormal));
    }

    [Fact]
    public void Nobody_uses_more_boxes_than_he_has()
    {
        // Ten fragments are the way to get one box here. Using two is then refused without
        // touching the count, and using one leaves 0.
        Assert.True(Game.Own<FoundThings>().Give(ItemIDType.EquipmentFragmentNormal, 10, "Pickup_x", "run|1#0"));
        _driver.StepUntil(() => _save.unknownEquipmentNormal > 0, maxSeconds: 20);
        Assert.False(_driver.Ask(_ => _items.RequestAddItemsWithResultAsync("unknownEquipmentNormal", -2, null, null)));
        Assert.Equal(1, _save.unknownEquipmentNormal);
        Assert.True(_driver.Ask(_ => _items.RequestAddItemsWithResultAsync("unknownEquipmentNormal", -1, null, null)));
        Assert.Equal(0, _save.unknownEquipmentNormal);
    }

    [Fact]
    public void A_use_whose_answer_was_lost_costs_once()
    {
        // The queue is emptied first, so that the answers lost below belong to the use and not to
        // older entries.
        _driver.StepUntil(() => !Waiting.Any(), maxSeconds: 20);
        Assert.True(_driver.Ask(_ => _items.RequestAddItemsWithResultAsync("stone_shard", 3, "Pickup_x", null)));
        _driver.Server.LostAnswers = 100;
        Assert.False(_driver.Ask(_ => _items.RequestAddItemsWithResultAsync("stone_shard", -1, "use", null)));
        _driver.Server.LostAnswers = 0;
        // The repeated use is taken for the first one, whose answer was lost: 3 become 2, not 1.
        Assert.True(_driver.Ask(_ => _items.RequestAddItemsWithResultAsync("stone_shard", -1, "use", null)));
        _driver.StepUntil(() => _save.stoneShard < 3, maxSeconds: 5);
        Assert.Equal(2, _save.stoneShard);
    }

    /// <summary>The player reads that it has failed, and presses again.</summary>
    [Fact]
    public void Collected_things_are_thrown_away_once_even_if_the_answer_was_lost()
    {
        Assert.True(Adjust("preservedFood", 4, "Pickup_x", "found"));
        _driver.Server.LostAnswers = 100;
        Assert.False(_driver.Ask(_ => ThrownItems.Throw(ItemIDType.PreservedFood, 1)));
        _driver.Server.LostAnswers = 0;
        // Pressing again after a failure finishes the same throw, so 4 become 3. Once it has
        // succeeded, the next call with the same amount is a new throw.
        Assert.True(_driver.Ask(_ => ThrownItems.Throw(ItemIDType.PreservedFood, 1)));
        _driver.Run(1);
        Assert.Equal(4 - 1, _save.preservedFood);
        // Whoever throws away as many later means it.
        Assert.True(_driver.Ask(_ => ThrownItems.Throw(ItemIDType.PreservedFood, 1)));
        Assert.Equal(4 - 1 - 1, _save.preservedFood);
    }

    [Fact]
    public void What_is_used_up_before_its_find_was_confirmed_is_gone()
    {
        _driver.StepUntil(() => !Waiting.Any(), maxSeconds: 20);
        _driver.Server.LostAnswers = 100;
        Assert.True(Game.Own<FoundThings>().Give(ItemIDType.StoneShard, 1, "Pickup_x", "run|1#0"));
        _driver.Run(1);
        _driver.Server.LostAnswers = 0;
        // The use succeeds while the find still waits in the queue. When the find is confirmed at
        // last, it must not bring the used shard back, so the count has to end at 0.
        Assert.True(_driver.Ask(_ => _items.RequestAddItemsWithResultAsync("stone_shard", -1, "use", null)));
        Assert.NotEmpty(Waiting);
        _driver.StepUntil(() => !Waiting.Any() && _save.stoneShard == 0, maxSeconds: 60);
    }

    [Fact]
    public void What_the_server_refuses_is_taken_back()
    {
        Assert.True(Game.Own<FoundThings>().Give(ItemIDType.FragmentBronik, 5000, "Pickup_x", null));
        // The fragments are there at once, as with other finds, and go back to 0 when the server
        // refuses them. The refusal is logged as one error.
        _driver.StepUntil(() => _save.fragmentBronik == 0, maxSeconds: 20);
        Assert.Contains("can't be delivered", Assert.Single(_driver.Log.Errors));
        _driver.Log.Errors.Clear();
    }

    [Fact]
    public void At_the_start_of_the_game_the_counts_of_the_server_are_read()
    {
        _driver.StepUntil(() => !Waiting.Any(), maxSeconds: 20);
        Assert.True(_driver.Ask(_ => _items.RequestAddItemsWithResultAsync("stone_shard", 2, "Pickup_x", null)));
        // Spoils the local count, so the 2 below can only have been read from the server by
        // InitializeCurrency.
        _save.stoneShard = 0;
        Assert.True(_driver.Ask(_ => Enter()));
        Assert.Equal(2, _save.stoneShard);

        async Task<bool> Enter()
        {
            await _driver.Find<UserCurrencyManager>().InitializeCurrency();
            return true;
        }
    }

    /// <summary>Answers come late, twice or not at all.</summary>
    [Theory]
    [InlineData(1)]
    [InlineData(2)]
    [InlineData(3)]
    public void On_a_bad_line_nothing_is_lost_or_given_twice(int seed)
    {
        // The order matters below: index 0 is the item named in the repeated gift, and indexes 2
        // and 3 are looked up in the answer of the server.
        ItemIDType[] things =
        [
            ItemIDType.UniversalFragment,
            ItemIDType.StarSeed,
            ItemIDType.FragmentBronik,
            ItemIDType.StoneShard,
        ];
        // The same seed gives the same sequence of faults and gifts, so a failing case can be run
        // again.
        var (chance, given) = (new SeededChance(seed), new int[things.Length]);
        for (int i = 0; i < 60; i++)
        {
            _driver.Server.IsCut = chance.Next(0, 4) == 0;
            _driver.Server.IsDouble = chance.Next(0, 3) == 0;
            _driver.Server.DelaySeconds = chance.Next(0, 3) * 0.3;
            if (chance.Next(0, 4) == 0)
                _driver.Server.LostAnswers = 1;
            int which = chance.Next(0, things.Length);
            // The second time it is the same gift, whatever it is said to be.
            Assert.True(
                Game.Own<FoundThings>().Give(things[which], 1, "Pickup_x", $"{seed}|{i}")
                    && Game.Own<FoundThings>().Give(things[0], 1, "Pickup_x", $"{seed}|{i}")
            );
            // Only the first of the two gifts counts. Both share one key, so the second is
            // accepted but must not add a UniversalFragment.
            given[which]++;
            if (chance.Next(0, 6) == 0)
                _items.SyncInventoryAsync(forceRefresh: chance.Next(0, 2) == 0).Watch("a look");
            _driver.Run(chance.Next(0, 60) / 60f);
        }
        _driver.Server.IsCut = false;
        _driver.Server.IsDouble = false;
        _driver.Server.DelaySeconds = 0;
        _driver.Server.LostAnswers = 0;
        // The queue can only run empty once the line is good again, which is why the faults are
        // switched off first.
        _driver.StepUntil(() => !Waiting.Any(), maxSeconds: 200);
        _driver.Run(1);
        Assert.Equal(
            given,
            things.Select(thing => thing == ItemIDType.StarSeed ? _save.starSeed : _bag.GetItemCount(thing))
        );
        // Asks the server itself, since local counts could be right while the server had counted a
        // gift twice.
        InventoryResponse told = _driver.Ask(ct => BackendClients.Inventory.GetInventoryAsync(forceRefresh: true, ct));
        Assert.Equal((given[2], given[3]), (Count("fragmentbronik"), Count("stone_shard")));

        // An item that the server doesn't list counts as 0.
        int Count(string name) => told.entries.Find(entry => entry.itemId == name)?.count ?? 0;
    }

    [Theory]
    [InlineData(ItemIDType.SilverCoin, 3, true)]
    [InlineData(ItemIDType.GoldenKey, 1, false)] // Nothing says that it was paid for.
    [InlineData(ItemIDType.Grindstone, 3, true)]
    [InlineData(ItemIDType.Grindstone, 0, true)]
    [InlineData(ItemIDType.Grindstone, -1, false)]
    [InlineData(ItemIDType.PassExp, 5, false)]
    [InlineData(ItemIDType.RedHeart, 1, false)]
    public void A_reward_goes_where_it_belongs(ItemIDType item, int amount, bool isGiven)
    {
        // Silver goes into the purse one for one, so 3 give 3 gold. Zero grindstones are a valid
        // reward that changes nothing, while -1 is refused.
        Assert.Equal(isGiven, _driver.Ask(_ => ItemManager.GrantRewardAsync(new(item, amount), "won", null)));
        Assert.Equal(
            (item == ItemIDType.SilverCoin ? amount : 0, isGiven && item == ItemIDType.Grindstone ? amount : 0),
            (_bag.Gold, _save.grindstone)
        );
    }

    [Fact]
    public void Collected_things_count_at_once_and_each_find_only_once()
    {
        List<string> told = [];
        _bag.OnItemCountChanged += (item, count) => told.Add($"{item} {count}");
        // Both rounds use the key a, so 5 is added and told once. Then -6 is refused because only
        // 5 are there, and -2 leaves 3.
        for (int times = 0; times < 2; times++)
            Assert.True(_bag.TryAdjustPersistentCurrencyLocalFirst("chocolate", 5, "Pickup_x", "a"));
        Assert.False(_bag.TryAdjustPersistentCurrencyLocalFirst("chocolate", -6, "collection_use", null));
        Assert.False(_bag.TryAdjustPersistentCurrencyLocalFirst("starGem", 1, "x", null));
        Assert.True(_bag.TryAdjustPersistentCurrencyLocalFirst("chocolate", -2, "collection_use", null));
        Assert.Equal(["Chocolate 5", "Chocolate 3"], told);
    }

    [Fact]
    public void No_more_is_thrown_away_than_the_server_counts()
    {
        Assert.True(_bag.TryAdjustPersistentCurrencyLocalFirst("chocolate", 3, "Pickup_x", "a"));
        Assert.True(Adjust("chocolate", -1, "collection_destroy", "b"));
        // After 3 - 1 only 2 are left, so taking 3 is refused as a whole and not cut down to 2.
        Assert.False(Adjust("chocolate", -3, "collection_destroy", "c"));
        Assert.Equal(2, _save.chocolate);
    }

    /// <summary>Gems lie in the purse, not among these items.</summary>
    [Fact]
    public void The_server_is_asked_neither_for_no_change_nor_for_gems_nor_without_a_key()
    {
        // Compared with the count after the three refusals: they have to be decided before a call
        // goes out.
        int asked = _driver.Server.Calls.Count;
        Assert.False(Adjust("chocolate", 0, "collection_destroy", "none"));
        Assert.False(Adjust("starGem", 1, "Pickup_x", "gems"));
        Assert.False(Adjust("chocolate", 1, "Pickup_x", ""));
        Assert.Equal(asked, _driver.Server.Calls.Count);
        Assert.Single(_driver.Log.Errors);
        _driver.Log.Errors.Clear();
    }

    [Fact]
    public void Fragments_are_exchanged_in_tens()
    {
        Assert.False(
            _driver.Ask(_ => _bag.RequestConvertEquipmentFragmentsAsync(ItemIDType.EquipmentFragmentRare, 15))
        );
        // Adding 12 makes the exchange by itself: ten become a box and 2 stay.
        Assert.True(Adjust("equipmentFragmentRare", 12, "Pickup_x", "d"));
        Assert.Equal((2, 1), (_save.equipmentFragmentRare, _save.unknownEquipmentRare));
    }

    [Fact]
    public void A_loaded_save_tells_all_counts()
    {
        // Set directly in the save, so no event tells it. BootFromSave has to raise one for it.
        _save.chocolate = 2;
        List<string> told = [];
        _bag.OnItemCountChanged += (item, count) => told.Add($"{item} {count}");
        _bag.BootFromSave(emitEvents: true);
        Assert.Contains("Chocolate 2", told);
        // CountOf gives null for items that the save keeps no count of, and these are left out.
        Assert.All(AccountItems.All.Where(known => AccountItems.CountOf(_save, known.Item) is not null), known =>
            Assert.Contains($"{known.Item} {AccountItems.CountOf(_save, known.Item)}", told)
        );
    }

    /// <summary>What lies in no bag isn't put into one.</summary>
    [Fact]
    public void Each_thing_is_counted_where_it_lies()
    {
        _save.starGem = 7;
        _save.goldenKey = 6;
        _save.pickupCatalystStone = 5;
        _bag.AddGold(4);
        ItemIDType[] things =
        [
            ItemIDType.StarGem,
            ItemIDType.GoldenKey,
            ItemIDType.GoldCoin,
            ItemIDType.PickupCatalystStone,
        ];
        // The first three have places of their own, so AddItem throws and GrantItemLocalFirst
        // returns false. Only the catalyst stone goes in, which makes 5 into 6, while the others
        // keep 7, 6 and 4.
        foreach (ItemIDType thing in things[..3])
        {
            Assert.Throws<InvalidOperationException>(() => _bag.AddItem(thing, 1));
            Assert.False(_items.GrantItemLocalFirst($"{thing}", 1, "x", null));
        }
        _bag.AddItem(things[3], 1);
        Assert.Equal([7, 6, 4, 6], things.Select(_bag.GetItemCount));
    }

    [Fact]
    public void What_belongs_to_the_account_outlasts_the_run()
    {
        var save = _driver.Find<SaveLoadDataManager>();
        _bag.AddItem(ItemIDType.Meat, 2);
        Assert.True(_items.GrantItemLocalFirst("common_item_2050", 2, "x", null));
        Assert.True(
            Game.Own<FoundThings>().Give(ItemIDType.FragmentNiv, 2, "x", null)
                && Game.Own<FoundThings>().Give(ItemIDType.SkinTicket, 1, "x", null)
        );
        // The reset takes the two meats, which belong to the run, but leaves what the account
        // owns.
        save.ResetRunProgress(saveNow: false, startFloor: 0, keepKarma: false, karmaShopHubZeroRunCurrency: false);
        Assert.Equal(
            (0, 2, 2),
            (
                _bag.GetItemCount(ItemIDType.Meat),
                _bag.GetItemCount(ItemIDType.HalloweenEventCurrency),
                _bag.GetItemCount(ItemIDType.FragmentNiv)
            )
        );
        // The answer is asked for after TellAll, so that it covers the gifts given above.
        _driver.TellAll();
        CharactersAuthorityResponse? told = _driver.Ask(ct =>
            BackendClients.Character.GetAuthorityAsync(forceRefresh: true, ct)
        );
        Assert.Equal((2, 1), (told.fragments.fragmentNiv, told.skinTicket));
    }

    [Fact]
    public void Each_answer_of_the_server_tells_all_that_belongs_to_the_account()
    {
        var save = _driver.Find<SaveLoadDataManager>();
        Assert.True(_items.GrantItemLocalFirst("common_item_2050", 2, "x", null));
        _driver.TellAll();
        // Forgets the local counts. The next answer, though it is about a shard, has to bring the
        // two coins back, and they must outlast the reset.
        _items.InBag.Clear();
        Assert.True(_driver.Ask(_ => _items.RequestAddItemsWithResultAsync("stone_shard", 1, "x", null)));
        save.ResetRunProgress(saveNow: false, startFloor: 0, keepKarma: false, karmaShopHubZeroRunCurrency: false);
        Assert.Equal(2, _bag.GetItemCount(ItemIDType.HalloweenEventCurrency));
        // The use of both coins goes out under doubling, and the count must still settle at 0.
        _driver.Server.IsDouble = true;
        Assert.True(_driver.Ask(_ => _items.RequestAddItemsWithResultAsync("common_item_2050", -2, "x", null)));
        _driver.StepUntil(() => _bag.GetItemCount(ItemIDType.HalloweenEventCurrency) == 0, maxSeconds: 5);
    }

    /// <summary>
    /// Waits for the answer of the server, unlike TryAdjustPersistentCurrencyLocalFirst. The key
    /// names the change and may not be empty.
    /// </summary>
    bool Adjust(string item, int amount, string reason, string key) =>
        _driver.Ask(_ => _bag.RequestAdjustPersistentCurrencyAsync(item, amount, reason, key));
}
