/*
 * Checks that goods bought with gems are paid for once and arrive, even when an answer is lost,
 * repeated or lacks a count, or when a listener throws. SignIn prepares the account, the save and
 * the purse, and Buy orders stone shards and returns whether the shop confirms them. The driver's
 * own server can drop answers on demand, while the test of the answer's counts puts an
 * InstantServer with a prepared reply in its place.
 */
using Engine;
using OutGame.Backend;
using Xunit;

public sealed class GemPurchaseTests : IDisposable
{
    readonly GameDriver _driver = GameDriver.Start("dim");

    static UserCurrencyManager Purse => UserCurrencyManager.Instance;
    static ShopManager Shop => ShopManager.Instance;
    static int Shards => ItemManager.Instance.GetItemCount(ItemIDType.StoneShard);

    public void Dispose() => _driver.Dispose();

    /// <summary>
    /// The price is that of ten shards, measured as the drop in gems. The purchase whose answer is
    /// lost and its retry count as one, so three presses for ten cost 2 * price and bring 20
    /// shards.
    /// </summary>
    [Fact]
    public void What_was_bought_is_paid_once_whatever_happens_to_its_answer()
    {
        SignIn();
        int gems = Purse.StarGem;
        Assert.True(Buy(10));
        int price = gems - Purse.StarGem;
        Assert.Equal((true, 10), (price > 0, Shards));
        _driver.Server.LostAnswers = 1;
        Assert.False(Buy(10));
        Assert.True(Buy(10));
        _driver.Run(0.1f);
        Assert.Equal((gems - 2 * price, 20), (Purse.StarGem, Shards));
        Assert.False(Buy(999));
        Assert.Equal((gems - 2 * price, 20), (Purse.StarGem, Shards));
    }

    /// <summary>The answer is lost, and he has no gems any more when he presses again.</summary>
    /// <param name="hasLeft">He has closed the question meanwhile, and opens it again.</param>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Whoever_has_spent_all_his_gems_still_reads_what_they_have_bought(bool hasLeft)
    {
        SignIn();
        // Here the price is for one shard. The division leaves less than one price in the purse:
        // 1000 gems at 300, for instance, would buy 3 and leave 100.
        int price = UserCurrencyManager.Rules.shop.First(static good => good.item == ItemIDType.StoneShard).gems,
            count = Purse.StarGem / price;
        ShopUI.OpenPurchaseConfirmPopup(ItemIDType.StoneShard, price, count);
        _driver.Run(0.5f);
        ExchangeConfirmPopupUI question = Popups.Get<ExchangeConfirmPopupUI>();
        _driver.Server.LostAnswers = 1;
        _driver.Click(question.confirmButton);
        _driver.StepUntil(() => _driver.Message == Game.Of<Texts>().Get(Refusals.Unanswered), maxSeconds: 30);
        _driver.Run(1);
        Assert.True(Purse.StarGem < price);
        if (hasLeft)
        {
            question.Close();
            _driver.Run(0.5f);
            ShopUI.OpenPurchaseConfirmPopup(ItemIDType.StoneShard, price, count);
            _driver.Run(0.5f);
        }
        // The second press repeats the paid purchase, so it must get through although the purse no
        // longer covers the price, and the shards arrive only once.
        _driver.Click(question.confirmButton);
        _driver.StepUntil(static () => Popups.Get<RewardPopup>().IsOpen, maxSeconds: 5);
        Assert.Equal(count, Shards);
    }

    [Fact]
    public void Each_good_that_is_sold_for_gems_comes_to_whoever_has_paid()
    {
        SignIn();
        foreach (ShopGood good in UserCurrencyManager.Rules.shop)
        {
            int before = ItemManager.Instance.GetItemCount(good.item);
            Assert.True(_driver.Ask(_ => Shop.PurchaseShopItemAsync($"{good.item}", 1)), $"{good.item}");
            Assert.Equal((good.item, before + 1), (good.item, ItemManager.Instance.GetItemCount(good.item)));
        }
    }

    [Fact]
    public void A_listener_that_fails_undoes_no_purchase()
    {
        SignIn();
        Action<int> fails = static _ => throw new InvalidOperationException("listener");
        // It throws for gems only, so the change in shards still passes through this listener
        // without an error.
        Action<ItemIDType, int> failsForGems = static (thing, _) =>
        {
            if (thing == ItemIDType.StarGem)
                throw new InvalidOperationException("listener");
        };
        int gems = Purse.StarGem,
            keys = Purse.GoldenKey;
        Purse.OnStarGemChanged += fails;
        Purse.OnGoldenKeyChanged += fails;
        ItemManager.Instance.OnItemCountChanged += failsForGems;
        Assert.True(Buy(10));
        Assert.True(_driver.Ask(_ => Purse.TrySpendKeyWithServerAsync("golden_key", 1, showLoading: false)));
        Purse.OnStarGemChanged -= fails;
        Purse.OnGoldenKeyChanged -= fails;
        ItemManager.Instance.OnItemCountChanged -= failsForGems;
        // RemoveAll returns how many errors it took out, so this proves that the failures were
        // logged rather than lost.
        Assert.NotEqual(0, _driver.Log.Errors.RemoveAll(static error => error.Contains("listener")));
        _driver.Run(1);
        Assert.Equal((true, 10, keys - 1), (Purse.StarGem < gems, Shards, Purse.GoldenKey));
    }

    /// <summary>Shards that the answer doesn't count are added at once, and the server is asked for them.</summary>
    [Theory]
    [InlineData(25, false, 25)]
    [InlineData(0, false, 15)]
    [InlineData(25, true, 5)]
    public void Without_a_count_it_is_added_and_a_repeated_answer_tells_nothing(
        int finalCount,
        bool isRepeated,
        int owned
    )
    {
        // He owns 5 shards and the answer brings 10. A finalCount of 25 replaces the sum, a
        // finalCount of 0 falls back to 5 + 10 = 15, and a repeated answer leaves the 5.
        _driver.Find<SaveLoadDataManager>().InitializeFromLocal();
        var server = new InstantServer();
        FirebaseHttpClient.SetInstanceForTests(server);
        _driver.SignIn("a");
        ItemManager.Instance.AddItem(ItemIDType.StoneShard, 5);
        server.Answer(
            $$"""
            {
                "ok":true,"idempotent":{{(isRepeated ? "true" : "false")}},
                "entries":[{"currency":"StarGem","amount":90}],
                "inventoryRewards":[
                    {"itemId":"stone_shard","count":10,"channel":"inventory","finalCount":{{finalCount}}}
                ]
            }
            """
        );
        // All later questions fail.
        server.Status = 200;
        // The inventory question fails too, so the number of shards can only come from the
        // purchase's answer.
        server.Usual = """{"ok":false,"error":{"code":"UNAVAILABLE"}}""";
        Assert.True(Buy(10));
        Assert.Equal(owned, Shards);
        // The inventory is asked for when what is owned differs from the told count: 15 against 0
        // and 5 against 25, but not 25 against 25.
        Assert.Equal(owned != finalCount, server.Asked.Contains("inventoryGetInventory"));
    }

    void SignIn()
    {
        _driver.SignIn();
        _driver.Find<SaveLoadDataManager>().InitializeFromLocal();
        _driver.Ask(_ => Purse.InitializeCurrency());
    }

    bool Buy(int count) => _driver.Ask(_ => Shop.PurchaseShopItemAsync("StoneShard", count));
}
