using System.Text.Json;
using Engine;
using OutGame.Backend;
using Server;

/// <summary>
/// Somebody wins, raises and dresses all heroes on a line that loses, delays, doubles and refuses, while the power goes at random
/// moments. What is left of his fragments and tickets must be what he has not paid, and both sides must know the same heroes.
/// </summary>
static class HeroKills
{
    const int Fragments = 400, Tickets = 200, LongestLife = 40;
    const string Bought = "gameCharactersUnlock gameCharactersBreakthrough charactersPurchaseSkin gameCharactersGetAuthority";

    [Trial("--hero-kills", "cuts the power while somebody wins, raises and dresses heroes over a bad line, and looks whether each was paid once")]
    public static int Run(int kills = 250, int purchases = 10_000, int seed = 1)
    {
        Content content = ServerContent.Read();
        content.All<MailOffer>().Single(static letter => letter.isForAll).gifts = [.. Enum.GetValues<PlayerType>().Select(HeroRecords.FragmentOf).OfType<ItemIDType>().Select(static item => new Gift { item = item, count = Fragments }), new() { item = ItemIDType.SkinTicket, count = Tickets }];
        var (chance, wall, files) = (new Random(seed), new RestedClock(), new ForgetfulFiles());
        using var server = new OwnServer(wall, content);
        int bought = 0, ofThis = 0, cuts = 0, accounts = 1, wrong = 0;
        while (cuts < kills || bought + ofThis < purchases)
        {
            GameDriver driver = GameDriver.Start("ground", seed: cuts + 1, files: files, server: new LastingServer(server), wallClock: wall);
            try
            {
                driver.SignIn();
                driver.Find<SaveLoadDataManager>().InitializeFromLocal();
                if (ofThis == 0) WelcomeGifts.Take(driver);
                ofThis = Compare(driver, content);
                if (ofThis == MostOf(content))
                {
                    (bought, ofThis, accounts, files) = (bought + ofThis, 0, accounts + 1, new ForgetfulFiles());
                    continue;
                }
                driver.Find<PopupCanvasManager>().OpenCharacterSelectPopup();
                Play(60);
                CharacterSelectUIController screen = Popups.Get<CharacterSelectPopupUI>().controller;
                files.CallsLeft = cuts < kills ? chance.Next(1, 120) : int.MaxValue;
                for (int steps = chance.Next(1, LongestLife * Clock.StepsPerSecond); steps > 0 && files.CallsLeft > 0; steps--)
                {
                    if (steps % 30 == 0) Trouble(driver.Server, chance);
                    if (chance.Next(6) == 0) Press(screen);
                    Play(1);
                }
                if (files.CallsLeft <= 0) cuts++;
            }
            catch (IOException) { cuts++; }
            finally
            {
                driver.Log.Errors.Clear();
                // Without power its last save fails, and says so.
                try { driver.Dispose(); }
                catch (InvalidOperationException) when (files.CallsLeft <= 0) { }
                files.Restart(chance);
            }

            void Play(int steps)
            {
                for (; steps > 0; steps--)
                {
                    driver.Step();
                    wall.Rest(TimeSpan.FromSeconds(Clock.StepSeconds));
                }
            }
        }
        Console.WriteLine(JsonSerializer.Serialize(new { cuts, accounts, purchases = bought + ofThis, wrong }));
        return wrong == 0 ? 0 : 1;

        void Press(CharacterSelectUIController screen)
        {
            if (Popups.Get<GetHeroPopupUI>() is { IsOpen: true } news) news.Close();
            screen.training.ascendResultUI.Close();
            if (chance.Next(3) == 0) screen.Select((PlayerType)chance.Next((int)PlayerType.Total));
            switch (chance.Next(4))
            {
                case 0: screen.training.unlockButton.Press(); break;
                case 1:
                    screen.wardrobe.skinSlots.Object.Children[^1].Get<SkinSlotEntry>()?.button.Press();
                    screen.wardrobe.buyButton.Press();
                    break;
                default:
                    screen.views.Show(HeroView.About, animate: false);
                    screen.training.breakthroughButton.Press();
                    screen.views.Show(HeroView.Heroes, animate: false);
                    break;
            }
        }

        int Compare(GameDriver driver, Content known)
        {
            CharactersAuthorityResponse there = driver.Ask(ct => BackendClients.Character.GetAuthorityAsync(forceRefresh: true, ct))!; // The line is whole.
            HeroPrices prices = known.Get<Economy>(Economy.ResourceName).heroes;
            SaveLoadDataManager save = driver.Find<SaveLoadDataManager>();
            driver.Ask(static _ => HeroAnswers.Read(forceRefresh: true));
            int count = 0, tickets = there.skinTicket;
            foreach (HeroForSale hero in known.All<HeroForSale>())
            {
                CharacterProgressEntryFb? own = there.characterProgress!.Find(one => one.type == (int)hero.playerType); // It tells all.
                bool isFirst = hero.playerType is PlayerType.Warrior or PlayerType.Mage;
                int level = own?.breakthroughLevel ?? 0, looks = (own?.unlockedSkinIndices?.Count ?? 1) - 1;
                int paid = (own is null || isFirst ? 0 : prices.OfWinning(hero.starGrade)) + Enumerable.Range(0, level).Sum(at => prices.OfBreakthrough(hero.starGrade, at));
                int left = (int)HeroSnapshot.Fragments.First(one => one.Item == HeroRecords.FragmentOf(hero.playerType)).Field.GetValue(there.fragments)!; // As above.
                Expect(left + paid == Fragments, $"{hero.playerType}: {left} fragments are left, and he has cost {paid}");
                CharacterProgressSave here = save.GetCharacterProgress(hero.playerType);
                Expect((here.isUnlocked, here.breakthroughLevel, here.unlockedSkinIndices.Count, save.GetFragmentCount(hero.playerType)) == (own is not null, level, looks + 1, left), $"{hero.playerType}: {here.breakthroughLevel} {save.GetFragmentCount(hero.playerType)} here, {level} {left} there");
                tickets += hero.skins.Take(looks).Sum(static look => look.unlockPrice);
                count += level + looks + (own is null || isFirst ? 0 : 1);
            }
            Expect(tickets == Tickets, $"{Tickets - tickets} tickets are missing");
            return count;
        }

        void Expect(bool isRight, string problem)
        {
            if (isRight) return;
            wrong++;
            if (wrong < 20) Console.Error.WriteLine(problem);
        }
    }

    /// <summary>All heroes, all lamps, all looks.</summary>
    static int MostOf(Content content) => content.All<HeroForSale>().Sum(hero => (hero.playerType is PlayerType.Warrior or PlayerType.Mage ? 0 : 1) + content.Get<Economy>(Economy.ResourceName).heroes.MostBreakthroughs + hero.skins.Count);

    static void Trouble(SteppedLine line, Random chance)
    {
        (line.IsDouble, line.DelaySeconds, line.LostAnswers, line.LostRequests) = (chance.Next(3) == 0, chance.Next(3) * 0.3, 0, 0);
        if (chance.Next(6) == 0) line.LostAnswers = 1;
        if (chance.Next(12) == 0) line.LostRequests = 1;
        line.IsCut = chance.Next(8) == 0;
        line.IsRefusing = chance.Next(10) == 0;
        line.Troubled = line.IsRefusing ? Bought.Split(' ') : null;
    }
}
