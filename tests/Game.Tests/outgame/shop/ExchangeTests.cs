using Engine;
using OutGame.Auth;
using OutGame.Backend;
using Xunit;

/// <summary>On the real server, by somebody who has some universal fragments, shells and raid coins.</summary>
public sealed class ExchangeTests : IDisposable
{
    const ItemIDType Fragment = ItemIDType.UniversalFragment,
        Crystal = ItemIDType.CrystalStone;

    const int Coins = 100;

    readonly GameDriver _driver = ExchangeGame.Start(Coins);

    ShopManager Shop => _driver.Find<ShopManager>();
    SaveLoadDataManager Save => _driver.Find<SaveLoadDataManager>();

    public void Dispose() => _driver.Dispose();

    [Theory]
    [InlineData(LineState.Calm)]
    [InlineData(LineState.Slow)]
    [InlineData(LineState.Twice)]
    [InlineData(LineState.Lost)]
    [InlineData(LineState.Cut)]
    public void What_was_exchanged_is_there_at_once_and_paid_once(LineState line)
    {
        _driver.Server.Behave(line, slowSeconds: 1, lost: 2);
        ExchangeOffer offer = ExchangeGame.Offer("universal_crystal_stone");
        int crystals = Save.Server.crystalStones + 3,
            fragments = Coins - 3 * offer.price,
            left = offer.aDay - 3;
        Save.ClearPendingCollectionInventoryPin();
        Assert.True(Make("universal_crystal_stone", 3));
        for (int looks = 0; looks < 40; looks++)
        {
            Assert.Equal(
                (fragments, crystals, left),
                (ExchangeFunds.Spendable(Fragment), ExchangeFunds.Shown(Crystal), Left("universal_crystal_stone"))
            );
            // Pages that are read meanwhile may know of it, or not.
            if (looks == 2 && line != LineState.Cut)
                Shop.RefreshExchangeShopConfigAsync(forceRefresh: true).Watch("a look");
            _driver.Run(0.1f);
        }
        _driver.Server.IsCut = false;
        _driver.StepUntil(
            static () => ExchangePendingOverlay.GetPendingRewardGrant(Crystal) == 0 && ServerView.KnowsAll,
            maxSeconds: 120
        );
        _driver.Run(3);
        Assert.Equal(
            (fragments, crystals, 0, left),
            (
                Save.Server.universalFragment,
                Save.Server.crystalStones,
                ExchangePendingOverlay.GetPendingCostReservation(Fragment),
                Left("universal_crystal_stone")
            )
        );
        Assert.Equal(fragments, _driver.Ask(BackendClients.Wallet.GetPersistentStateAsync).universalFragment);
        // Something new lies in his bag.
        Assert.True(Save.HasPendingCollectionInventoryPin());
    }

    [Fact]
    public void Nobody_gets_more_than_the_day_allows_or_he_can_pay()
    {
        _driver.Server.IsCut = true;
        Assert.False(Make("universal_crystal_stone", 6));
        Assert.True(Make("universal_crystal_stone", 4));
        Assert.False(Make("universal_crystal_stone", 2));
        Assert.False(Make("universal_advanced_ticket", 1) && Make("universal_advanced_ticket", 1));
        Assert.False(Make("universal_equipment_ticket", 1));
        Assert.Equal(
            ("You need more universal fragments!", 1, 0),
            (_driver.Message, Left("universal_crystal_stone"), ExchangeFunds.Spendable(Fragment))
        );
    }

    [Fact]
    public void Another_channel_has_other_offers_and_another_season()
    {
        BorderBlockadeService raid = BorderBlockadeService.Instance;
        _driver.Ask(ct => raid.GetActiveEventsAsync(forceRefresh: true, ct));
        raid.PendingRun = new();
        Assert.True(Shop.Exchange.IsFetched);
        OutGame.Auth.ReleaseChannelContext.ApplyFromDto(new() { releaseChannel = "qa" });
        Assert.Equal(
            (false, 0, null, null),
            (
                Shop.Exchange.IsFetched,
                Shop.ExchangeShopPages.Count,
                raid.PeekCachedOverview(allowStale: true),
                raid.PendingRun
            )
        );
        // Whoever sees its door in the camp sees the new one.
        _driver.StepUntil(() => raid.HasUsableCachedOverview(allowStale: false), 5);
    }

    /// <summary>Somebody else has played with the account meanwhile.</summary>
    [Fact]
    public void A_refused_exchange_is_taken_back_with_its_reason()
    {
        Spend(50);
        Assert.True(Make("universal_advanced_ticket", 1));
        _driver.TellAll();
        _driver.Run(2);
        Assert.Equal(
            ("You need more universal fragments!", 50, 1, 0),
            (
                _driver.Message,
                ExchangeFunds.Spendable(Fragment),
                Left("universal_advanced_ticket"),
                Save.Server.equipmentTicketAdvanced
            )
        );
    }

    [Fact]
    public void Coins_of_events_and_raids_pay_from_where_they_lie_and_heroes_get_their_fragments()
    {
        Assert.True(
            Make("shells_universal_fragment", 2) && Make("raid_universal_fragment", 1) && Make("universal_mage", 2)
        );
        _driver.Run(5);
        ExchangeOffer forShells = ExchangeGame.Offer("shells_universal_fragment"),
            forCoins = ExchangeGame.Offer("raid_universal_fragment"),
            mage = ExchangeGame.Offer("universal_mage");
        Assert.Equal(
            (
                Coins - 2 * forShells.price,
                Coins - forCoins.price,
                Coins + 2 * forShells.gift.count + forCoins.gift.count - 2 * mage.price,
                2 * mage.gift.count
            ),
            (
                Save.Server.eventCoin,
                _driver.Find<ItemManager>().GetItemCount(ItemIDType.BorderBlockadeSeason1Coin),
                Save.Server.universalFragment,
                Save.Server.fragmentBelfa
            )
        );
    }

    /// <summary>The server spells names in many ways.</summary>
    [Theory]
    [InlineData("Star Gem|star_gem|SC|shine-crystals", ItemIDType.StarGem)]
    [InlineData("5001", (ItemIDType)5001)]
    [InlineData("BorderBlockadeSeason1Coin|2039", ItemIDType.BorderBlockadeSeason1Coin)]
    [InlineData("universalpiece|universal_fragment", ItemIDType.UniversalFragment)]
    [InlineData("border_blockade_season1_coin| |nothing", null)]
    public void A_price_names_its_coin(string names, ItemIDType? item) =>
        Assert.All(names.Split('|'), name => Assert.Equal(item, AccountItems.ItemOf(name)));

    /// <summary>The part of the account in which the server is asked for what an exchange has brought.</summary>
    [Theory]
    [InlineData((ItemIDType)5001, RewardSettlement.Domain.Stone)]
    [InlineData((ItemIDType)5006, RewardSettlement.Domain.Stone)]
    [InlineData(Crystal, RewardSettlement.Domain.Wallet)]
    [InlineData(Fragment, RewardSettlement.Domain.Persistent)]
    [InlineData(ItemIDType.SkinTicket, RewardSettlement.Domain.Inventory)]
    public void Each_thing_has_its_place(ItemIDType item, RewardSettlement.Domain place) =>
        Assert.Equal(place, RewardSettlement.DomainOf(item));

    int? Left(string offer) => Shop.Exchange.Find(offer)?.Cost.Left;

    bool Make(string offer, int quantity) =>
        Shop.Exchange.Find(offer) is var (_, cost, reward)
        && _driver.Ask(_ => Shop.ExecuteExchangeAsync(cost, reward, quantity));

    void Spend(int fragments) =>
        Assert.True(
            _driver
                .Ask(ct =>
                    BackendClients.Wallet.MutatePersistentCurrencyAsync(
                        new()
                        {
                            field = "universalFragment",
                            delta = -fragments,
                            reason = "elsewhere",
                            idempotencyKey = "elsewhere",
                        },
                        ct
                    )
                )
                .ok
        );
}
