/*
 * Starts a new game for each life on the same files, server and wall clock, so what lasts must
 * come from the files or the server. In a life exchanges are pressed one after another, and
 * Trouble sets the line anew before each, until the time is over or the file calls run out; then
 * the game is disposed and the files restart. The last life presses nothing, waits until the
 * outbound queue is empty and lets Compare check limits, balances and reservations.
 */
using System.Text.Json;
using Engine;
using OutGame.Auth;
using OutGame.Backend;
using Server;

/// <summary>
/// Somebody exchanges whatever he can, on a line that loses, delays, doubles and refuses, and the power goes at random moments. In
/// the end both sides must count the same, each offer must have cost its price as often as it was had, and nothing may stay set aside.
/// </summary>
static class ExchangeKills
{
    /// <summary>
    /// Plenty is what a new account gets of both currencies, MoreADay multiplies the daily limit of
    /// each offer on a ready page, and LongestLife is in seconds.
    /// </summary>
    const int Plenty = 100_000, MoreADay = 30, LongestLife = 12;
    const string Function = "gameShopExecuteExchange";

    [Trial("--exchange-kills", "cuts the power while somebody exchanges things over a bad line, and compares limits and balances of device and server")]
    public static int Run(int kills = 100, int seed = 1)
    {
        Content content = ServerContent.Read();
        Economy economy = content.Get<Economy>(Economy.ResourceName);
        (economy.newAccount["universalFragment"], economy.newAccount["eventCoin"]) = (Plenty, Plenty);
        List<ExchangePage> pages = [.. content.All<ExchangePage>().Where(static page => page.isReady)];
        foreach (ExchangeOffer offer in pages.SelectMany(static page => page.offers)) offer.aDay *= MoreADay;
        var (chance, wall, files) = (new Random(seed), new RestedClock(), new ForgetfulFiles());
        using var server = new OwnServer(wall, content);
        (int pressed, int told, int wrong) = (0, 0, 0);
        for (int life = 0; life <= kills; life++)
        {
            GameDriver driver = GameDriver.Start("dim", seed: life + 1, files: files, server: new LastingServer(server), wallClock: wall);
            try
            {
                driver.SignIn();
                driver.Find<SaveLoadDataManager>().InitializeFromLocal();
                Task begun = driver.Find<UserCurrencyManager>().InitializeCurrency();
                ShopManager shop = driver.Find<ShopManager>();
                Task<bool> read = shop.RefreshExchangeShopConfigAsync(forceRefresh: true);
                // Both were started without waiting and run side by side. The pages must be there
                // before an offer can be chosen.
                Until(() => begun.IsCompleted && read.IsCompleted);
                if (life == kills)
                {
                    Until(() => DurableOutboundQueue.SnapshotForUid(AuthRuntimeContext.Instance.FirebaseUid).Count == 0);
                    // Gives late work another 30 seconds of the game after the queue is empty.
                    for (int steps = 30 * Clock.StepsPerSecond; steps > 0; steps--) Step();
                    Compare(driver, shop);
                    break;
                }
                // This many calls on the files, from 20 to 399, remain before the power is gone.
                files.CallsLeft = chance.Next(20, 400);
                Task<bool>? press = null;
                for (int steps = chance.Next(1, LongestLife * Clock.StepsPerSecond); steps > 0 && files.CallsLeft > 0; steps--)
                {
                    // One exchange at a time: a new one comes only when there is none yet or the
                    // last has ended, and then in about one step of 40.
                    if (press is null or { IsCompleted: true } && chance.Next(40) == 0)
                    {
                        // Looked at only when the next exchange is pressed, so the last one of a
                        // life stays uncounted. Compare therefore asks for at least this many on
                        // the server, and not for the same number.
                        if (press is { IsCompletedSuccessfully: true, Result: true }) told++;
                        Trouble(driver.Server, chance);
                        (ExchangeShopItemData Cost, ExchangeShopItemData Reward)[] offers = [.. shop.ExchangeShopPages.Where(static page => page.IsOpen).SelectMany(static page => page.Offers)];
                        (ExchangeShopItemData cost, ExchangeShopItemData reward) = offers[chance.Next(offers.Length)];
                        pressed++;
                        press = shop.ExecuteExchangeAsync(cost, reward, chance.Next(1, 4));
                    }
                    if (chance.Next(200) == 0) shop.RefreshExchangeShopConfigAsync(forceRefresh: true).Watch("a look");
                    Step();
                }
            }
            catch (IOException) { }
            finally
            {
                driver.Log.Errors.Clear();
                try { driver.Dispose(); }
                // Of a disk without power.
                catch (InvalidOperationException) when (files.CallsLeft <= 0) { }
                files.Restart(chance);
            }

            void Step()
            {
                driver.Step();
                // The wall clock moves by the length of one step, so that it keeps pace with the
                // game.
                wall.Rest(TimeSpan.FromSeconds(Clock.StepSeconds));
            }

            void Until(Func<bool> happened)
            {
                // Gives up after 600 seconds of the game. Run doesn't catch this exception, so it
                // ends the trial.
                for (int steps = 600 * Clock.StepsPerSecond; !happened(); steps--)
                {
                    if (steps == 0) throw new TimeoutException($"life {life}: nothing more happens");
                    Step();
                }
            }
        }
        Console.WriteLine(JsonSerializer.Serialize(new { kills, pressed, told, wrong }));
        // At least two presses for each kill are demanded, 200 by default, so a trial in which
        // hardly anything happened can't pass.
        return wrong == 0 && pressed >= 2 * kills ? 0 : 1;

        void Compare(GameDriver driver, ShopManager shop)
        {
            WalletPersistentStateResponse purse = driver.Ask(ct => FirebaseHttpClient.Instance.GetAsync<WalletPersistentStateResponse>("walletGetPersistentState", ct));
            ServerAuthorityData own = driver.Find<SaveLoadDataManager>().Server;
            Expect((own.universalFragment, own.eventCoin) == (purse.universalFragment, purse.eventCoin), $"the device has {own.universalFragment} fragments and {own.eventCoin} shells, and the server {purse.universalFragment} and {purse.eventCoin}");
            Dictionary<string, int> made = [];
            foreach (ShopExchangeShopItemFb told in driver.Ask(ct => BackendClients.Shop.GetExchangeShopConfigAsync(forceRefresh: true, ct)).pages!.SelectMany(static page => page.costItems!)) // All are told.
            {
                made[told.exchangeId] = told.purchasedCount;
                // Null if the device doesn't know the offer, which then counts as a difference.
                int? left = shop.Exchange.Find(told.exchangeId)?.Cost.Left;
                Expect(left == told.remainingPurchaseCount, $"{left} of {told.exchangeId} are left here, and {told.remainingPurchaseCount} on the server");
            }
            // Each exchange of shells_universal_fragment is reckoned at ten fragments. With 500
            // fragments spent and 3 such exchanges made, 100000 - 500 + 30 = 99530 must be left.
            int fragments = Spent(ItemIDType.UniversalFragment), shells = Spent(ItemIDType.EventCoin), bought = 10 * made["shells_universal_fragment"];
            Expect((purse.universalFragment, purse.eventCoin) == (Plenty - fragments + bought, Plenty - shells), $"{fragments} fragments and {shells} shells should be paid, and {Plenty + bought - purse.universalFragment} and {Plenty - purse.eventCoin} are");
            Expect(made.Values.Sum() >= told, $"{told} exchanges were kept, and the server has made {made.Values.Sum()}");
            foreach (ItemIDType item in Enum.GetValues<ItemIDType>())
                Expect((ExchangePendingOverlay.GetPendingCostReservation(item), ExchangePendingOverlay.GetPendingRewardGrant(item)) == (0, 0), $"some {item} are still set aside");

            // Price times the number of exchanges made, over the offers paid with this coin. The
            // server must have told of each of them, as the lookup in made throws for a missing
            // id.
            int Spent(ItemIDType coin) => pages.Where(page => page.paidWith == coin).SelectMany(static page => page.offers).Sum(offer => offer.price * made[offer.id]);
        }

        void Expect(bool isRight, string problem)
        {
            if (isRight) return;
            wrong++;
            Console.Error.WriteLine(problem);
        }
    }

    /// <summary>
    /// Sets each of these anew, so no trouble is carried over from the press before. Answers are
    /// doubled one time in three, the delay is 0, 0.3 or 0.6 seconds, and the line is cut one time
    /// in six.
    /// </summary>
    static void Trouble(SteppedLine line, Random chance)
    {
        (line.IsDouble, line.DelaySeconds, line.LostAnswers, line.LostRequests, line.IsCut) = (chance.Next(3) == 0, chance.Next(3) * 0.3, chance.Next(3) == 0 ? 1 : 0, chance.Next(6) == 0 ? 1 : 0, chance.Next(6) == 0);
        line.IsRefusing = chance.Next(10) == 0;
        line.Troubled = line.IsRefusing ? [Function] : null;
    }
}
