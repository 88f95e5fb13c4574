using Microsoft.AspNetCore.TestHost;
using Microsoft.Extensions.Time.Testing;
using Server;
using Xunit;

public sealed class LiarTests
{
    /// <summary>The whole month takes longer: `Soak --liar 30`.</summary>
    [Fact]
    public async Task Who_lies_for_a_day_owns_nothing_that_an_honest_player_could_not()
    {
        (List<string> wrong, int runs, int lies) = await Month.Play(OneAccount.Content, days: 1, lies: 10, seed: 1);
        Assert.Empty(wrong);
        Assert.True(runs > 50 && lies > 500);
    }

    /// <summary>
    /// He clears floors without a blow, as long as he is believed, and takes out of rocks whatever he is given.
    /// </summary>
    [Fact]
    public async Task Who_lies_about_the_mine_for_a_month_is_no_richer_than_who_digs_there()
    {
        const int Days = 30,
            Lies = 20;
        var clock = new FakeTimeProvider(OneAccount.Begin);
        await using GameServer server = await GameServer.Start(
            new() { Clock = clock, Content = OneAccount.Content },
            host => host.UseTestServer()
        );
        var honest = new HonestBot(server.Host.GetTestClient(), 1, OneAccount.Content);
        var liar = new Liar(
            server.Host.GetTestClient(),
            2,
            OneAccount.Content,
            new Random(1),
            [
                "stoneHiddenMineGetState",
                "stoneHiddenMineSeedIfEmpty",
                "stoneHiddenMineSpendPickaxe",
                "stoneHiddenMineClearFloor",
                "stoneHiddenMineGrantPickaxe",
                "stoneHiddenMineAdvanceFloor",
            ]
        );
        // So long it takes until there are all pickaxes again.
        for (
            DateTimeOffset end = clock.GetUtcNow().AddDays(Days);
            clock.GetUtcNow() < end;
            clock.Advance(TimeSpan.FromSeconds(MineRules.MostPickaxes * MineRules.SecondsForPickaxe))
        )
        {
            await honest.SignIn();
            await honest.Dig();
            await liar.SignIn();
            for (int i = 0; i < Lies; i++)
                await liar.Lie();
            await ClearAll();
            await liar.Player.Ask<HiddenMineStateResponse>(
                "stoneHiddenMineSpendPickaxe",
                new HiddenMineSpendPickaxeRequest { amount = (await Mine(liar)).goldenPickaxe }
            );
            await ClearAll();
            for (int amount = 1 << 20; amount > 0; amount /= 2)
            {
                while (
                    (
                        await liar.Player.Ask<WalletMutateCurrencyResponse>(
                            "gameWalletMutateCurrency",
                            new WalletMutateCurrencyRequest
                            {
                                currency = "Grindstone",
                                delta = amount,
                                reason = MineRules.Found,
                            }
                        )
                    ).ok
                ) { }
                while (
                    (
                        await liar.Player.Send(
                            "gameInventoryGrantItems",
                            TestPlayer.Json.Write(
                                new InventoryGrantRequest
                                {
                                    grants = [new() { itemId = "stone_shard", count = amount }],
                                    reason = MineRules.Found,
                                }
                            )
                        )
                    ).Status == 200
                ) { }
            }
        }
        await honest.SignIn();
        await liar.SignIn();
        Assert.Empty(honest.Refusals);
        (Dictionary<string, long> right, Dictionary<string, long> got) = (await honest.Own(), await liar.Own());
        Assert.DoesNotContain(got, thing => thing.Value > right.GetValueOrDefault(thing.Key));
        Assert.True(got["Grindstone"] > 0 && (await Mine(liar)).floorProgress <= (await Mine(honest)).floorProgress);

        async Task ClearAll()
        {
            for (HiddenMineStateResponse mine = await Mine(liar); mine is { ok: true, floorProgress: < 10_000 }; )
                mine = await liar.Player.Ask<HiddenMineStateResponse>(
                    "stoneHiddenMineClearFloor",
                    new HiddenMineClearFloorRequest { expectedFloor = mine.floorProgress }
                );
        }

        static Task<HiddenMineStateResponse> Mine(HonestBot bot) =>
            bot.Player.Ask<HiddenMineStateResponse>("stoneHiddenMineGetState");
    }

    /// <summary>
    /// He claims early, twice, what belongs to others, and tomorrow's gift. Neither has anything else, so every coin
    /// counts.
    /// </summary>
    [Fact]
    public async Task Who_lies_about_gifts_gets_what_an_honest_player_gets()
    {
        const int Days = 20,
            Lies = 50,
            Fragments = 10_000;
        Content content = SteadyContent.Read();
        content.Get<Economy>(Economy.ResourceName).newAccount["universalFragment"] = Fragments;
        ExchangePage page = content
            .All<ExchangePage>()
            .Single(static page => page.paidWith == ItemIDType.UniversalFragment);
        var clock = new FakeTimeProvider(OneAccount.Begin);
        await using GameServer server = await GameServer.Start(new() { Clock = clock, Content = content }, host =>
            host.UseTestServer()
        );
        HonestBot honest = new(server.Host.GetTestClient(), 1, content),
            bystander = new(server.Host.GetTestClient(), 3, content);
        var liar = new Liar(
            server.Host.GetTestClient(),
            2,
            content,
            new Random(1),
            [
                "gameMailClaimMail",
                "gameMailClaimAll",
                "dailyClaimReward",
                "gameShopExecuteExchange",
                "walletUseChocolate",
            ]
        );
        await bystander.Begin();
        Dictionary<string, long> before = await bystander.Own();
        for (int day = 0; day < Days; day++)
        {
            foreach (HonestBot bot in (HonestBot[])[honest, liar])
            {
                await bot.SignIn();
                if (bot == liar)
                    await Lie();
                await bot.TakeGifts();
            }
            await Lie();
            clock.Advance(TimeSpan.FromDays(1));
        }
        await honest.SignIn();
        await liar.SignIn();
        await bystander.SignIn();
        (Dictionary<string, long> right, Dictionary<string, long> got) = (await honest.Own(), await liar.Own());
        Assert.DoesNotContain(got, thing =>
            thing.Key != "universalFragment" && thing.Value > right.GetValueOrDefault(thing.Key)
        );
        Assert.Equal(Worth(right), Worth(got));
        Assert.True(await Stamina(liar) <= await Stamina(honest));
        Assert.Equal(before, await bystander.Own());
        Assert.Equal(700, right["StarGem"]);

        async Task Lie()
        {
            for (int i = 0; i < Lies; i++)
                await liar.Lie();
            foreach (AttendanceSeason season in content.All<AttendanceSeason>())
                for (int day = 0; day < season.days.Count; day++)
                    await liar.Player.Ask<DailyClaimResponse>(
                        "dailyClaimReward",
                        new DailyClaimRequest
                        {
                            seasonId = season.Name,
                            day = day,
                            idempotencyKey = $"{clock.GetUtcNow()} {liar.Lies} {day}",
                        }
                    );
        }

        static async Task<int> Stamina(HonestBot bot) =>
            (await bot.Player.Ask<WalletSatietyResponse>("walletGetSatiety")).satiety;

        // In fragments: an exchange changes nothing of it.
        double Worth(Dictionary<string, long> own) =>
            own["universalFragment"]
            + page.offers.Sum(offer =>
                (double)own.GetValueOrDefault(NameOf(offer.gift.item)) / offer.gift.count * offer.price
            );
        static string NameOf(ItemIDType item) =>
            item switch
            {
                ItemIDType.StoneShard => "stone_shard",
                ItemIDType.EquipmentTicketNormal => "equipment_ticket_normal",
                ItemIDType.EquipmentTicketAdvanced => "equipment_ticket_advanced",
                >= ItemIDType.FragmentBronik and <= ItemIDType.FragmentLuen => $"{item}".ToLowerInvariant(),
                _ => $"{item}",
            };
    }
}
