/*
 * Checks that an exchange in the shop shows its result at once, and that the server later agrees
 * with it or has it undone by a refusal. ExchangeGame.Start gives each test a game with the same
 * number of coins, Make places an exchange by the id of its offer, and Left reads what the day
 * still allows. Make returns once the shop has accepted or turned down the exchange, so the
 * server's answer can still be outstanding until the driver runs the game on. Spend changes the
 * balance on the server behind the shop's back, to provoke a refusal.
 */
using Engine;
using OutGame.Auth;
using OutGame.Backend;
using Xunit;

/// <summary>Exchanges on the real server, for somebody who has 100 of each coin.</summary>
public sealed class ExchangeTests : IDisposable
{
    const ItemIDType Fragment = ItemIDType.UniversalFragment,
        Crystal = ItemIDType.CrystalStone;

    const string CrystalOffer = "universal_crystal_stone",
        GoodTicketOffer = "universal_advanced_ticket",
        TicketOffer = "universal_equipment_ticket";

    const int Coins = 100;

    readonly GameDriver _driver = ExchangeGame.Start(Coins);

    ShopManager Shop => _driver.Find<ShopManager>();
    SaveLoadDataManager Save => _driver.Find<SaveLoadDataManager>();

    public void Dispose() => _driver.Dispose();

    /// <summary>
    /// Under each state of the line the screen must show the end result in all forty looks, about
    /// four seconds of game time. Pending costs and rewards fill the gap until the server has
    /// counted the exchange, so no jump or double count may appear when it does.
    /// </summary>
    [Theory]
    [InlineData(LineState.Calm)]
    [InlineData(LineState.Slow)]
    [InlineData(LineState.Twice)]
    [InlineData(LineState.Lost)]
    [InlineData(LineState.Cut)]
    public void What_was_exchanged_is_there_at_once_and_paid_once(LineState line)
    {
        const int Bought = 3;
        _driver.Server.Behave(line, slowSeconds: 1, lost: 2);
        ExchangeOffer offer = ExchangeGame.Offer(CrystalOffer);
        // Expected values are taken before the exchange, because crystalStones changes once it is
        // counted. With a price of 10, for example, three crystals would leave 100 - 3 * 10 = 70
        // fragments.
        int crystals = Save.Server.crystalStones + Bought,
            fragments = Coins - Bought * offer.price,
            left = offer.aDay - Bought;
        Save.ClearPendingCollectionInventoryPin();
        Assert.True(Make(CrystalOffer, Bought));
        for (int looks = 0; looks < 40; looks++)
        {
            Assert.Equal(
                (fragments, crystals, left),
                (ExchangeFunds.Spendable(Fragment), ExchangeFunds.Shown(Crystal), Left(CrystalOffer))
            );
            // The answer to this question may count the exchange already, or not yet.
            if (looks == 2 && line != LineState.Cut)
                Shop.RefreshExchangeShopConfigAsync(forceRefresh: true).Watch("a look");
            _driver.Run(0.1f);
        }
        _driver.Server.IsCut = false;
        // The overlay must be empty before the save is compared, since until then part of the
        // result may stand only in the overlay.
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
                Left(CrystalOffer)
            )
        );
        Assert.Equal(fragments, _driver.Ask(BackendClients.Wallet.GetPersistentStateAsync).universalFragment);
        // A mark on the bag tells that something new lies in it.
        Assert.True(Save.HasPendingCollectionInventoryPin());
    }

    /// <summary>
    /// The line is cut, so both refusals come from the shop's own count. After aDay - 1 pieces one
    /// is left, two are refused, and the refusal takes nothing from the one.
    /// </summary>
    [Fact]
    public void Nobody_gets_more_than_the_day_allows()
    {
        _driver.Server.IsCut = true;
        int aDay = ExchangeGame.Offer(CrystalOffer).aDay;
        Assert.False(Make(CrystalOffer, aDay + 1));
        Assert.True(Make(CrystalOffer, aDay - 1));
        Assert.False(Make(CrystalOffer, 2));
        Assert.Equal(1, Left(CrystalOffer));
    }

    [Fact]
    public void Nobody_gets_more_than_he_can_pay()
    {
        _driver.Server.IsCut = true;
        Assert.True(Make(GoodTicketOffer, 1));
        Assert.False(Make(GoodTicketOffer, 1));
        // Whole division gives the most that can be paid, and one more is too many: with 40
        // fragments and a price of 15, 40 / 15 + 1 = 3 pieces would cost 45.
        int fragments = Coins - ExchangeGame.Offer(GoodTicketOffer).price,
            tooMany = fragments / ExchangeGame.Offer(TicketOffer).price + 1;
        Assert.False(Make(TicketOffer, tooMany));
        Assert.Equal(
            ("You need more universal fragments!", fragments),
            (_driver.Message, ExchangeFunds.Spendable(Fragment))
        );
    }

    [Fact]
    public void Another_channel_has_other_offers_and_another_season()
    {
        BorderBlockadeService raid = BorderBlockadeService.Instance;
        // The overview and a pending run must exist before the channel changes, or their absence
        // afterwards would prove nothing.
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
        // The camp shows a door to the raid, so the new season is read without being asked for.
        _driver.StepUntil(() => raid.HasUsableCachedOverview(allowStale: false), 5);
    }

    /// <summary>The account was played on another device meanwhile, so the fragments are gone.</summary>
    [Fact]
    public void A_refused_exchange_is_taken_back_with_its_reason()
    {
        // The shop still counts 100 fragments, so it accepts the exchange, and only the server
        // knows that 50 are gone. The refusal gives back the ticket's place in the day's count and
        // brings the true balance of 50.
        Spend(50);
        Assert.True(Make(GoodTicketOffer, 1));
        _driver.TellAll();
        _driver.Run(2);
        Assert.Equal(
            ("You need more universal fragments!", 50, 1, 0),
            (
                _driver.Message,
                ExchangeFunds.Spendable(Fragment),
                Left(GoodTicketOffer),
                Save.Server.equipmentTicketAdvanced
            )
        );
    }

    /// <summary>
    /// The second exchange is placed half a second after the first, within the delay of two
    /// seconds, so the refusal finds an equal exchange already on the screen. Only the refused one
    /// may be withdrawn, and the rewards of its twin stay open.
    /// </summary>
    [Fact]
    public void A_refusal_leaves_the_rewards_of_an_equal_exchange_on_the_screen()
    {
        _driver.Server.Refuse("gameShopExecuteExchange");
        _driver.Server.DelaySeconds = 2;
        Assert.True(Make(CrystalOffer, 1));
        _driver.Run(0.5f);
        _driver.Server.IsRefusing = false;
        Assert.True(Make(CrystalOffer, 1));
        _driver.StepUntil(() => _driver.Message.Length > 0, 5);
        _driver.Run(0.5f);
        Assert.True(Popups.Get<RewardPopup>().IsOpen);
    }

    /// <summary>The player has left before the server answers, and the title has no popups.</summary>
    [Fact]
    public void A_refusal_that_comes_without_a_scene_is_taken_over_too()
    {
        Spend(50);
        _driver.Server.Behave(LineState.Slow, slowSeconds: 1, lost: 0);
        Assert.True(Make(GoodTicketOffer, 1));
        // The bare scene is loaded before the delayed answer comes, so taking the exchange back
        // must not depend on a popup.
        _driver.Game.Scenes.Define("bare", static () => SceneObject.Detached("Bare"));
        _driver.Game.Scenes.Load("bare");
        _driver.TellAll();
        _driver.Run(5);
        Assert.Equal((50, 1), (ExchangeFunds.Spendable(Fragment), Left(GoodTicketOffer)));
    }

    [Fact]
    public void Coins_of_events_and_raids_pay_from_where_they_lie_and_heroes_get_their_fragments()
    {
        // The hero is paid with universal fragments, so that balance gains the gifts of the first
        // two exchanges and loses two prices of the third. The && stops at the first refusal.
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

    int? Left(string offer) => Shop.Exchange.Find(offer)?.Cost.Left;

    /// <summary>
    /// The pattern fails on null, so an id that is not found gives false just like a refusal.
    /// </summary>
    bool Make(string offer, int quantity) =>
        Shop.Exchange.Find(offer) is var (_, cost, reward)
        && _driver.Ask(_ => Shop.ExecuteExchangeAsync(cost, reward, quantity));

    /// <summary>
    /// The fixed idempotency key marks a second call as a repeat of the first, so a test can spend
    /// only once with it.
    /// </summary>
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
