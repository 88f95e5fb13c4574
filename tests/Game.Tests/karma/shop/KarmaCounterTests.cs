/*
 * Checks what the shop counter lays out, sells and says, on a real game with karma to spend. Lay
 * fills the places, TryBuy marks an offer as sold, Reroll exchanges what lies there, and Clear
 * empties the counter. What may be offered depends on the hero, the size of the board and what was
 * bought before, all held by the game's managers and not by the counter. These must therefore be
 * set before the counter is laid.
 */
using System.Numerics;
using Engine;
using Xunit;

/// <summary>What lies on Hazel's counter, and for how long.</summary>
public sealed class KarmaCounterTests : IDisposable
{
    const int Places = 5;

    /// <summary>
    /// The managers exist only once the game has started, so the counter is made later, in the
    /// constructor.
    /// </summary>
    readonly GameDriver _driver = GameDriver.Start("1.Game");
    readonly KarmaCounter _counter;

    public KarmaCounterTests()
    {
        _counter = new(Karma);
        // Enough karma that no purchase below fails for want of it.
        Karma.AddKarmaShopPointsDirect(100, save: false, emitEvent: false);
    }

    static KarmaManager Karma => KarmaManager.Instance;

    public void Dispose() => _driver.Dispose();

    [Theory]
    [InlineData(10, new[] { 1, 1, 1, 1, 1 }, new[] { 0.05f }, 5, 4, 0.2f)]
    [InlineData(10, new[] { 1, 1, 1, 1, 1 }, new[] { 0.05f, 0.03f, 0.02f }, 3, 2, 0.08f)]
    [InlineData(2, new int[0], new[] { 0.05f, 0.03f, 0.02f }, 2, 7, 0.1f)]
    public void The_smallest_number_caps_a_level(
        int maxLevel,
        int[] costs,
        float[] values,
        int most,
        int level,
        float value
    )
    {
        var sold = new StatShopEntry
        {
            maxLevel = maxLevel,
            levelCosts = [.. costs],
            levelValues = [.. values],
        };
        // In the first case a single value serves for each level: 4 * 0.05 = 0.2, and the five
        // costs are the cap. In the second the three values are the cap, and level 2 adds 0.05 +
        // 0.03 = 0.08. In the third there are no costs, which sets no limit, so maxLevel 2 is the
        // cap. Level 7 lies beyond the values there and gives their whole sum, 0.1.
        Assert.Equal((most, value), (sold.MostLevels, MathF.Round(sold.ValueAt(level), 4)));
    }

    /// <summary>Silvia winds her gatling up, and the archer's arrows are only blows.</summary>
    [Theory]
    [InlineData(PlayerType.Archer, false)]
    [InlineData(PlayerType.Silvia, true)]
    public void Whoever_has_no_skill_is_sold_no_faster_one(PlayerType hero, bool isSold)
    {
        GameManager.Instance.currentPlayerType = hero;
        // The good on the counter and the blessing of the same use must agree about the hero.
        Assert.Equal(
            (isSold, isSold),
            (
                IsSold(static good => good.stat == KarmaShopStatType.ChargeTime),
                !BlessingOffers.IsInVain(_driver.Content.Get<Bless>("blue-potion"))
            )
        );
    }

    /// <summary>Her holy water works on small boards only.</summary>
    [Theory]
    [InlineData(BingoSize.Size3x3, true)]
    [InlineData(BingoSize.Size4x4, false)]
    public void Whoever_has_a_large_board_pays_for_no_curse_that_would_stay(BingoSize size, bool isSold)
    {
        BingoManager.Instance.SetBoardSize(size);
        Assert.Equal(isSold, IsSold(static good => good.consumable == KarmaShopConsumableType.CurseCount));
    }

    [Fact]
    public void Bought_things_leave_their_cushion_bare_until_it_is_laid_anew()
    {
        _counter.Lay(Places);
        Assert.Equal((Places, 2), (_counter.Offers.Count, _counter.Offers.OfType<BlessingOffer>().Count()));
        KarmaOffer blessing = _counter.Offers.OfType<BlessingOffer>().First();
        // Copied before the purchase, to compare with what lies there after the next Lay.
        KarmaOffer[] before = [.. _counter.Offers];
        Assert.True(_counter.TryBuy(blessing));
        Assert.False(_counter.TryBuy(blessing));
        // Laying again keeps the offers in their places, the sold one included. Only Reroll brings
        // new ones.
        _counter.Lay(Places);
        Assert.Equal(before, _counter.Offers);
        _counter.Reroll(Places);
        Assert.True(_counter.WasRerolled);
        Assert.DoesNotContain(_counter.Offers, offer => offer.IsSold);
    }

    [Theory]
    [InlineData("ko")]
    [InlineData("en")]
    public void All_that_Hazel_says_fits_on_two_lines(string language)
    {
        Game.Of<Texts>().Language = language;
        KarmaShopPopup popup = Popups.Open<KarmaShopPopup>();
        KarmaUIController.ChatBalloon balloon = popup.Object.Get<KarmaUIController>().chatBalloon;
        KarmaShopCatalog catalog = Karma.shopCatalog;
        KarmaOffer[] offers =
        [
            .. catalog.statUpgrades.Select(sold => new StatOffer(Karma, sold)),
            .. catalog.consumables.Select(sold => new ConsumableOffer(Karma, sold, 0)),
            .. catalog.blessUnlocks.Select(sold => new BlessingOffer(Karma, sold)),
        ];
        // Fits reads the areas of the texts, so the layout has to be up to date first.
        popup.Object.Get<Box>().LayoutNow();
        // Collects each text that is too long, so that one failure names them all.
        List<string> tooLong = [];
        Action[] all =
        [
            () => balloon.GoOn(canPay: true),
            () => balloon.GoOn(canPay: false),
            balloon.Refuse,
            .. offers.Select(offer => (Action)(() => balloon.Say(offer))),
        ];
        foreach (Action speak in all)
        {
            speak();
            if (!Fits(balloon.title, 1))
                tooLong.Add(balloon.title.Value);
            if (!Fits(balloon.chat, 2))
                tooLong.Add(balloon.chat.Value);
        }
        Assert.True(tooLong.Count == 0, string.Join("\n", tooLong));

        // Measures the text wrapped to the width of its box. The height allowed is that of the
        // given number of lines, but no more than the box has: with lines of 20 and a box of 50,
        // two lines may take 40. Measuring at endless width gives the height without wrapping.
        static bool Fits(Text text, int lines)
        {
            Vector2 room = text.Object.Get<Box>().Area.Size;
            return text.Preferred(room.X) is var needed
                && needed.X <= room.X
                && needed.Y <= Math.Min(room.Y, lines * text.Preferred(float.MaxValue).Y);
        }
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void There_is_one_ticket_for_each_homecoming_and_each_account(bool isOtherAccount)
    {
        // Two goods for five places, so both are sure to lie there and chance has no part in it.
        Karma.shopCatalog = new()
        {
            consumables =
            [
                .. Karma.shopCatalog.consumables.Where(sold =>
                    sold.type is KarmaShopConsumableType.EquipmentGachaNormal or KarmaShopConsumableType.Gold
                ),
            ],
        };
        _counter.Lay(Places);
        // Goes through a copy, so the list may change while he buys.
        foreach (KarmaOffer offer in _counter.Offers.ToArray())
            Assert.True(_counter.TryBuy(offer));
        // Without this the next Lay would keep the sold offers.
        _counter.Clear();
        _counter.Lay(Places);
        Assert.Equal(
            [KarmaShopConsumableType.Gold],
            _counter.Offers.OfType<ConsumableOffer>().Select(offer => offer.Type)
        );
        // A new homecoming and a change of account each have to lift the limit on the ticket.
        if (isOtherAccount)
            KarmaManager.ClearAccountScopedCache();
        else
            Karma.ClearSessionPermanents();
        // The gold still lies there, and the ticket joins it without a Clear.
        _counter.Lay(Places);
        Assert.Equal(2, _counter.Offers.Count);
    }

    /// <summary>Whether it ever lies there, however often she lays out others.</summary>
    bool IsSold(Predicate<KarmaOfferSave> isMeant)
    {
        // True is certain, but false only means that fifty draws didn't show it. A good that came
        // in one draw of ten would be missed about once in two hundred times, as 0.9 to the power
        // of 50 is about 0.005.
        for (int draw = 0; draw < 50; draw++)
        {
            _counter.Reroll(Places);
            if (_counter.Offers.Any(offer => isMeant(offer.ToSave())))
                return true;
        }
        return false;
    }
}
