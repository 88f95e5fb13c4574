/*
 * Gives each account a known stock of fragments and tickets by mail, lets the player press random
 * buttons on the hero screen, and adds up afterwards what his heroes must have cost. Compare reads
 * the server's heroes, prices them from the content and expects price plus remainder to equal the
 * stock. It also stores the number of purchases in _ofThis, which steers the rest: Begin takes the
 * gifts while it is 0, Play starts a new account when little is left to buy, and HasDoneEnough
 * adds it to _bought.
 */
using Engine;
using OutGame.Backend;
using Server;

/// <summary>
/// A player unlocks heroes, raises them and buys skins over a bad line, while the power fails at random moments.
/// Fragments and tickets that are missing must be exactly what he has paid, and device and server must know the same
/// heroes.
/// </summary>
sealed class HeroKills(int kills, int purchases, int seed) : PowerCuts(kills, seed)
{
    /// <summary>
    /// Compare expects these amounts again as the sum of what is left and what was paid, for each
    /// hero's fragments and for the tickets.
    /// </summary>
    const int Fragments = 400,
        Tickets = 200,
        LongestLifeSeconds = 40;

    /// <summary>
    /// The functions that BadLine.Trouble is given in Play: three that buy something, and the one
    /// that reads the heroes.
    /// </summary>
    static readonly string[] _refused =
    [
        "gameCharactersUnlock",
        "gameCharactersBreakthrough",
        "charactersPurchaseSkin",
        "gameCharactersGetAuthority",
    ];

    /// <summary>How much this account has bought, and all accounts before it.</summary>
    int _ofThis,
        _bought;
    int _accounts = 1;
    Content _content;

    [Trial(
        "--hero-kills",
        "cuts the power while a player unlocks, raises and dresses heroes over a bad line, and checks that "
            + "each was paid once"
    )]
    public static int Run(int kills = 5, int purchases = 200, int seed = 1) =>
        new HeroKills(kills, purchases, seed).Try();

    protected override object Figures => new { accounts = _accounts, purchases = _bought + _ofThis };
    /// <summary>
    /// Both goals must be met, so the run may go on without cuts until there are enough purchases.
    /// </summary>
    protected override bool HasDoneEnough => Device.Cuts >= Kills && _bought + _ofThis >= purchases;
    protected override bool IsCompared => true;

    protected override void Prepare(Content content)
    {
        _content = content;
        // Single throws unless exactly one letter goes to everybody. Its gifts are replaced by
        // fragments for each hero and the tickets; OfType drops the player types that have no
        // fragment.
        content.All<MailOffer>().Single(static letter => letter.isForAll).gifts =
        [
            .. Enum.GetValues<PlayerType>()
                .Select(HeroRecords.FragmentOf)
                .OfType<ItemIDType>()
                .Select(static item => new Gift { item = item, count = Fragments }),
            new() { item = ItemIDType.SkinTicket, count = Tickets },
        ];
    }

    protected override void Begin(GameDriver driver)
    {
        base.Begin(driver);
        // Zero means that no purchase has been counted on this account yet. After a life without
        // purchases the gifts are therefore asked for again.
        if (_ofThis == 0)
            WelcomeGifts.Take(driver);
    }

    protected override void Play(GameDriver driver)
    {
        // Once he has nine tenths of everything, a new account begins: pressing at random he would find the last things
        // very late.
        if (_ofThis >= MostOf(_content) * 9 / 10)
        {
            // The sum must be moved before _ofThis is cleared, or these purchases would be lost.
            // The zero then makes Begin take the welcome gifts for the new account.
            _bought += _ofThis;
            _ofThis = 0;
            Device.Files = new ForgetfulFiles();
            _accounts++;
            return;
        }
        driver.Find<PopupCanvasManager>().OpenCharacterSelectPopup();
        Device.Step(60);
        CharacterSelectUIController screen = Popups.Get<CharacterSelectPopupUI>().controller;
        // Once there have been enough cuts, the number is so large that this life ends by its
        // time, and the player can go on buying.
        Device.CutAt(Device.Cuts < Kills ? Chance.Next(1, 120) : int.MaxValue);
        Device.Use(LongestLifeSeconds, () =>
        {
            // Trouble and presses are drawn apart from each other, so one setting of the line
            // meets about five presses on average.
            if (Chance.Next(30) == 0)
                BadLine.Trouble(driver.Server, Chance, lost: 6, cut: 8, _refused);
            if (Chance.Next(6) == 0)
                Press(screen);
        });
    }

    protected override void Compare(GameDriver driver)
    {
        CharactersAuthorityResponse there = driver.Ask(ct =>
            BackendClients.Character.GetAuthorityAsync(forceRefresh: true, ct)
        );
        Economy economy = _content.Get<Economy>(Economy.ResourceName);
        HeroPrices prices = economy.heroes;
        SaveLoadDataManager save = driver.Find<SaveLoadDataManager>();
        driver.Ask(static _ => HeroAnswers.Read(forceRefresh: true));
        // Starts with the tickets that are left; the loop adds the price of the skins, so the sum
        // must come to Tickets again.
        int count = 0,
            tickets = there.skinTicket;
        foreach (HeroForSale hero in _content.All<HeroForSale>())
        {
            CharacterProgressEntryFb? own = there.characterProgress.Find(one => one.type == (int)hero.playerType);
            bool isFree = economy.firstHeroes.Contains(hero.playerType);
            // The first skin comes with the hero and isn't a purchase, hence the minus one.
            // Without an entry or a list the count is taken as 1, which gives no bought looks.
            int level = own?.breakthroughLevel ?? 0,
                looks = (own?.unlockedSkinIndices?.Count ?? 1) - 1;
            // A hero who isn't there or was free costs nothing to win. Breakthroughs are priced
            // one by one from 0: level 2 costs the steps at 0 and 1.
            int paid =
                (own is null || isFree ? 0 : prices.OfWinning(hero.starGrade))
                + Enumerable.Range(0, level).Sum(at => prices.OfBreakthrough(hero.starGrade, at));
            int left = (int)
                HeroSnapshot
                    .Fragments.First(one => one.Item == HeroRecords.FragmentOf(hero.playerType))
                    .Field.GetValue(there.fragments);
            // If winning him costs 50 and two steps cost 20 and 30, then 300 of the 400 fragments
            // must be left. A larger sum means something was got for nothing, a smaller one that
            // something was paid twice.
            Wrong.Expect(
                left + paid == Fragments,
                $"{hero.playerType}: {left} fragments are left, and he has cost {paid}"
            );
            CharacterProgressSave here = save.GetCharacterProgress(hero.playerType);
            // The device's list includes the first skin, so it must be one longer than the bought
            // looks.
            Wrong.Expect(
                (
                    here.isUnlocked,
                    here.breakthroughLevel,
                    here.unlockedSkinIndices.Count,
                    save.GetFragmentCount(hero.playerType)
                ) == (own is not null, level, looks + 1, left),
                $"{hero.playerType}: {here.breakthroughLevel} {save.GetFragmentCount(hero.playerType)} here, "
                    + $"{level} {left} there"
            );
            tickets += hero.skins.Take(looks).Sum(static look => look.unlockPrice);
            // Counts the same things as MostOf, where a free hero isn't a purchase either. The two
            // must stay alike, or the nine tenths in Play lose their meaning.
            count += level + looks + (own is null || isFree ? 0 : 1);
        }
        Wrong.Expect(tickets == Tickets, $"{Tickets - tickets} tickets are missing");
        _ofThis = count;
    }

    void Press(CharacterSelectUIController screen)
    {
        if (Popups.Get<GetHeroPopupUI>() is { IsOpen: true } news)
            news.Close();
        screen.training.ascendResultUI.Close();
        // Total is the exclusive bound, so it isn't drawn itself. In two of three presses the hero
        // stays the same, which lets several purchases fall on one.
        if (Chance.Next(3) == 0)
            screen.Select((PlayerType)Chance.Next((int)PlayerType.Total));
        // One draw in four unlocks, one buys a skin, and the other two press for a breakthrough.
        switch (Chance.Next(4))
        {
            case 0:
                screen.training.unlockButton.Press();
                break;
            case 1:
                // Pressing a slot chooses the skin that the buy button then refers to, so the
                // order matters.
                IReadOnlyList<SceneObject> looks = screen.wardrobe.skinSlots.Object.Children;
                looks[Chance.Next(looks.Count)].Get<SkinSlotEntry>().button.Press();
                screen.wardrobe.buyButton.Press();
                break;
            default:
                // A button that has just appeared ignores presses, so he presses before he turns the page.
                screen.training.breakthroughButton.Press();
                screen.views.Show(Chance.Next(8) == 0 ? HeroView.Heroes : HeroView.About, animate: false);
                break;
        }
    }

    /// <summary>
    /// How many things there are to buy: all heroes, all their lamps, and all skins that are for sale.
    /// </summary>
    static int MostOf(Content content)
    {
        Economy economy = content.Get<Economy>(Economy.ResourceName);
        return content
            .All<HeroForSale>()
            .Sum(hero =>
                (economy.firstHeroes.Contains(hero.playerType) ? 0 : 1)
                + HeroPrices.MostBreakthroughs
                + hero.skins.Count(static look => !look.purchaseDisabled)
            );
    }
}
