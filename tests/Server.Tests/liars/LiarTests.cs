/*
 * Lets a liar and an honest bot live through the same time on one server and demands that lying
 * brings nothing extra. One test plays a day of campaign, one a month in the mine, one twenty days
 * of gifts. Time passes only when a test advances the village's clock, and the bots sign in again
 * afterwards. Two tests also watch a bystander who does nothing and whose belongings must stay as
 * they were. Each test ends with a check that there was something to gain, as it would otherwise
 * pass for nothing.
 */
using Server;
using Xunit;

public sealed class LiarTests
{
    /// <summary>
    /// Compares with honest.Most and not with what the honest bot owns, because that bot spends and
    /// converts on its way, and the liar may have chosen to keep things.
    /// </summary>
    [Fact]
    public async Task Who_lies_for_a_day_owns_nothing_that_an_honest_player_could_not()
    {
        await using Village village = await Village.Start(OneAccount.Content);
        HonestBot honest = village.Honest,
            bystander = village.Bystander;
        Liar liar = village.Liar;
        // The game's days begin at this hour.
        village.Clock.Advance(TimeSpan.FromHours(15));
        foreach (HonestBot bot in (HonestBot[])[honest, liar, bystander])
            await bot.Begin();
        // Taken after Begin, so that what the account gets at its start is no difference later.
        Dictionary<string, long> before = await bystander.Own();
        await PlayDay(village);
        // Floors since the last tenth run are still untold. Without this the honest ceiling would
        // be too low.
        await honest.TellFinds();
        await liar.TellFinds();
        Assert.Empty(village.Warnings);
        Assert.Empty(honest.Refusals);
        // Goes through all that the liar owns, so a thing that the honest bot never had counts as
        // well, against the limit for found items.
        Assert.DoesNotContain(await liar.Own(), thing => thing.Value > honest.Most(thing.Key));
        Assert.Equal(before, await bystander.Own());
        // Guards against a day in which hardly anything was played or tried.
        Assert.True(honest.Runs.Count > 50 && liar.Lies > 500);
    }

    /// <summary>
    /// The liar clears floors without a blow, as long as he is believed, and takes out of rocks whatever he is given.
    /// </summary>
    [Fact]
    public async Task Who_lies_about_the_mine_for_a_month_is_no_richer_than_who_digs_there()
    {
        const int Days = 30,
            Lies = 20;
        await using Village village = await Village.Start(
            OneAccount.Content,
            "stoneHiddenMineGetState",
            "stoneHiddenMineSeedIfEmpty",
            "stoneHiddenMineSpendPickaxe",
            "stoneHiddenMineClearFloor",
            "stoneHiddenMineGrantPickaxe",
            "stoneHiddenMineAdvanceFloor"
        );
        HonestBot honest = village.Honest;
        // Only signs in and never calls Begin, as its own ledger is not used here.
        Liar liar = village.Liar;
        // How long it takes until there are all pickaxes again.
        TimeSpan rest = TimeSpan.FromSeconds(MineRules.MostPickaxes * MineRules.SecondsForPickaxe);
        // The loop variable and the clock move by the same step, so the time limit holds for the
        // game's time.
        for (TimeSpan time = default; time < TimeSpan.FromDays(Days); time += rest, village.Clock.Advance(rest))
        {
            await honest.SignIn();
            await honest.Mine.Dig();
            await liar.SignIn();
            for (int i = 0; i < Lies; i++)
                await liar.Lie();
            // Clears what the server lets pass after the lies, before the remaining pickaxes are
            // spent. The second call below uses up what the spending allows.
            await ClearAll(liar.Player);
            // The amount is read right before, because the lies may have spent some pickaxes
            // already.
            await liar.Player.Ask<HiddenMineStateResponse>(
                "stoneHiddenMineSpendPickaxe",
                new HiddenMineSpendPickaxeRequest { amount = (await Mine(liar)).goldenPickaxe }
            );
            await ClearAll(liar.Player);
            // Comes after the clearing, so that all floors of this round can be used as a pretext
            // for finds.
            await TakeAllThatIsBelieved(liar.Player);
        }
        await honest.SignIn();
        await liar.SignIn();
        Assert.Empty(honest.Refusals);
        Dictionary<string, long> right = await honest.Own(),
            got = await liar.Own();
        // Here the honest bot only gathers and spends nothing but pickaxes, so its plain
        // belongings serve as the limit. What it lacks counts as 0.
        Assert.DoesNotContain(got, thing => thing.Value > right.GetValueOrDefault(thing.Key));
        // The liar must have been believed at least once, and must not have got deeper than the
        // one who dug.
        Assert.True(got["Grindstone"] > 0 && (await Mine(liar)).floorProgress <= (await Mine(honest)).floorProgress);
    }

    /// <summary>
    /// The liar claims gifts early, twice, and in place of others. Nobody gets anything else, so every coin counts.
    /// </summary>
    [Fact]
    public async Task Who_lies_about_gifts_gets_what_an_honest_player_gets()
    {
        const int Days = 20,
            Fragments = 10_000;
        Content content = SteadyContent.Read();
        // Set before the village starts, so that new accounts have fragments to trade from the
        // first day on.
        content.Get<Economy>(Economy.ResourceName).newAccount["universalFragment"] = Fragments;
        await using Village village = await Village.Start(
            content,
            "gameMailClaimMail",
            "gameMailClaimAll",
            "dailyClaimReward",
            "gameShopExecuteExchange",
            "walletUseChocolate"
        );
        HonestBot honest = village.Honest;
        Liar liar = village.Liar;
        HonestBot bystander = village.Bystander;
        // Exists before any lie is told, so there is a third account whose gifts could be touched.
        await bystander.Begin();
        Dictionary<string, long> before = await bystander.Own();
        for (int day = 0; day < Days; day++)
        {
            // The honest bot goes first, and the liar lies both before and after taking its gifts.
            // The first round tries to claim early, the second to claim again.
            await honest.SignIn();
            await honest.Gifts.Take();
            await liar.SignIn();
            await LieAboutGifts(village);
            await liar.Gifts.Take();
            await LieAboutGifts(village);
            village.Clock.Advance(TimeSpan.FromDays(1));
        }
        await village.SignIn();
        Dictionary<string, long> right = await honest.Own(),
            got = await liar.Own();
        // Fragments are left out, since a liar who traded less may rightly keep more of them. The
        // next check covers them.
        Assert.DoesNotContain(got, thing =>
            thing.Key != "universalFragment" && thing.Value > right.GetValueOrDefault(thing.Key)
        );
        // An offer of 5 pieces for 20 fragments makes 10 pieces worth 10 / 5 * 20 = 40, so a trade
        // moves worth without changing it. Equality also shows that the liar lost nothing by
        // lying.
        Assert.Equal(WorthInFragments(right, content), WorthInFragments(got, content));
        // Compared apart, because Own does not list stamina.
        Assert.True(await Stamina(liar) <= await Stamina(honest));
        Assert.Equal(before, await bystander.Own());
        // Or there would have been no gifts to lie about.
        Assert.Equal(OneAccount.FirstGems + 400, right["StarGem"]);

        static async Task<int> Stamina(HonestBot bot) =>
            (await bot.Player.Ask<WalletSatietyResponse>("walletGetSatiety")).satiety;
    }

    /// <summary>Both play whenever they have stamina, and one of them lies after each run.</summary>
    static async Task PlayDay(Village village)
    {
        // Lies told in each round of the loop, also in rounds where nobody had stamina.
        const int Lies = 10;
        TimeSpan run = TimeSpan.FromSeconds(31),
            rest = TimeSpan.FromMinutes(50);
        DateTimeOffset end = village.Clock.GetUtcNow().AddDays(1);
        await village.Honest.BeginDay();
        await village.Liar.BeginDay();
        // A round starts only with more than a rest left, so even the longer step cannot carry the
        // clock past the end of the day.
        while (village.Clock.GetUtcNow() + rest < end)
        {
            // Both are asked in any case; joining the two calls with a short-circuit would keep
            // the liar from entering.
            bool honestPlays = await village.Honest.Enter(),
                liarPlays = await village.Liar.Enter();
            // If only one can play, the clock still moves by a run, and the other merely waits.
            village.Clock.Advance(honestPlays || liarPlays ? run : rest);
            await village.SignIn();
            // Comes after the clock has moved, so that the run has taken its 31 seconds. For a bot
            // that did not enter, it does nothing.
            await village.Honest.Leave();
            await village.Liar.Leave();
            for (int i = 0; i < Lies; i++)
                await village.Liar.Lie();
        }
    }

    static Task<HiddenMineStateResponse> Mine(HonestBot bot) =>
        bot.Player.Ask<HiddenMineStateResponse>("stoneHiddenMineGetState");

    /// <summary>
    /// Names the floor that the server reported last and goes on until it refuses. The bound of
    /// 10,000 ends the loop should the server believe everything.
    /// </summary>
    static async Task ClearAll(TestPlayer player)
    {
        HiddenMineStateResponse mine = await player.Ask<HiddenMineStateResponse>("stoneHiddenMineGetState");
        while (mine is { ok: true, floorProgress: < 10_000 })
            mine = await player.Ask<HiddenMineStateResponse>(
                "stoneHiddenMineClearFloor",
                new HiddenMineClearFloorRequest { expectedFloor = mine.floorProgress }
            );
    }

    /// <summary>Asks for a million at first, and then for less and less.</summary>
    static async Task TakeAllThatIsBelieved(TestPlayer player)
    {
        // Tries 1,048,576 first and 1 last, each amount until it is refused. If 5 are still
        // allowed, 4 is taken once, 2 is refused and 1 is taken once, which makes 5.
        for (int amount = 1 << 20; amount > 0; amount /= 2)
        {
            while (await IsGrindstoneBelieved(amount)) { }
            while (await AreShardsBelieved(amount)) { }
        }

        async Task<bool> IsGrindstoneBelieved(int amount) =>
            (
                await player.Ask<WalletMutateCurrencyResponse>(
                    "gameWalletMutateCurrency",
                    new WalletMutateCurrencyRequest
                    {
                        currency = "Grindstone",
                        delta = amount,
                        reason = MineRules.Found,
                    }
                )
            ).ok;

        async Task<bool> AreShardsBelieved(int amount)
        {
            var found = new InventoryGrantRequest
            {
                grants = [new() { itemId = "stone_shard", count = amount }],
                reason = MineRules.Found,
            };
            // Judged by the status of the answer, unlike the grindstone, where the answer itself
            // says ok.
            return (await player.Send("gameInventoryGrantItems", TestPlayer.Json.Write(found))).Status == 200;
        }
    }

    /// <summary>
    /// First lies at random, then claims each day of each season outright, past and future ones
    /// too. The answers are ignored; the balances at the end decide.
    /// </summary>
    static async Task LieAboutGifts(Village village)
    {
        const int Lies = 50;
        for (int i = 0; i < Lies; i++)
            await village.Liar.Lie();
        foreach (AttendanceSeason season in village.Content.All<AttendanceSeason>())
            for (int day = 0; day < season.days.Count; day++)
                await village.Liar.Player.Ask<DailyClaimResponse>(
                    "dailyClaimReward",
                    new DailyClaimRequest
                    {
                        seasonId = season.Name,
                        day = day,
                        idempotencyKey = $"{village.Clock.GetUtcNow()} {village.Liar.Lies} {day}",
                    }
                );
    }

    /// <summary>All that somebody owns, at the prices of the exchange: trading there changes nothing of it.</summary>
    static double WorthInFragments(Dictionary<string, long> own, Content content) =>
        own["universalFragment"]
        + content
            .All<ExchangePage>()
            .Single(static page => page.paidWith == ItemIDType.UniversalFragment)
            .offers.Sum(offer =>
                (double)own.GetValueOrDefault(AccountItems.Of(offer.gift.item).Name) / offer.gift.count * offer.price
            );
}
