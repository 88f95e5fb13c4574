using Xunit;

public sealed class PurseAnswersTests
{
    [Fact]
    public async Task An_answer_that_says_how_things_stand_says_how_they_stand_now_and_counts_once()
    {
        await using OneAccount account = await OneAccount.Start();
        int first = await Find("a");
        Assert.Equal((first + 1, first + 1, first + 1), (await Find("b"), await Find("a"), await Find("b")));

        async Task<int> Find(string key) =>
            (
                await account.Ask<WalletPersistentStateResponse>(
                    "gameWalletMutatePersistentCurrency",
                    new WalletMutatePersistentCurrencyRequest
                    {
                        field = "preservedFood",
                        delta = 1,
                        reason = "found",
                        idempotencyKey = key,
                    }
                )
            ).preservedFood;
    }

    [Fact]
    public async Task A_new_account_has_its_first_things_and_finds_as_much_as_its_floors_hold()
    {
        await using OneAccount account = await OneAccount.Start();
        Assert.Equal(
            "CrystalStone=10 StarGem=300 StarSeed=0 Grindstone=0 PhantasmStone=0",
            Text(await account.Ask<WalletBalancesResponse>("walletGetBalances"))
        );
        WalletMutateCurrencyResponse early = await account.Earn("StarGem", 1);
        Assert.Equal((false, 300, 5), (early.ok, early.balance, early.entries.Count));
        await account.Enter(0, "a");
        // He stands on the first of 10 floors, and a minute later on the last.
        Assert.Equal((false, true), ((await account.Earn("StarGem", 6)).ok, (await account.Earn("StarGem", 5)).ok));
        account.WaitMinutes(1);
        Assert.Equal(
            (false, true, false),
            (
                (await account.Earn("StarGem", 46)).ok,
                (await account.Earn("StarGem", 45)).ok,
                (await account.Earn("StarGem", 1)).ok
            )
        );
        Assert.Equal(
            (false, true),
            ((await account.Earn("CrystalStone", 11)).ok, (await account.Earn("CrystalStone", 10)).ok)
        );
        Assert.Equal(
            (false, true, 0),
            (
                (await account.Earn("StarGem", -351)).ok,
                (await account.Earn("StarGem", -350)).ok,
                await account.Balance("StarGem")
            )
        );
        Assert.Equal(
            (true, false),
            (
                (await account.Earn("CrystalStone", 1, "hero_pickup_tutorial")).ok,
                (await account.Earn("CrystalStone", 1, "hero_pickup_tutorial_retry")).ok
            )
        );
        Assert.False((await account.Earn("Satiety", 5)).ok);
        // Who fell on the third floor saw no others.
        await account.Enter(0, "b");
        account.WaitMinutes(5);
        await account.Fall("b", 2);
        Assert.Equal((false, true), ((await account.Earn("StarGem", 16)).ok, (await account.Earn("StarGem", 15)).ok));
    }

    [Fact]
    public async Task Stamina_comes_from_food_that_was_eaten()
    {
        await using OneAccount account = await OneAccount.Start();
        await account.Enter(0);
        Assert.Equal(
            (true, 3),
            ((await account.Collect("preservedFood", 3)).ok, (await account.Collect("preservedFood", 0)).preservedFood)
        );
        Assert.Equal("ERR_LIMIT_REACHED", (await Add(account, 50, "item_preserved_food")).error);
        await account.Collect("preservedFood", -1, "satiety_charge_popup_use");
        Assert.Equal(
            (100 - OneAccount.RunPrice, false),
            (
                (await Add(account, 50, "item_preserved_food")).satiety,
                (await Add(account, 50, "item_preserved_food")).ok
            )
        );
        // What was eaten isn't given back, what was not is.
        Assert.False((await account.Collect("preservedFood", 1, "satiety_charge_popup_use_rollback")).ok);
        await account.Collect("preservedFood", -1, "satiety_charge_popup_use");
        Assert.Equal(2, (await account.Collect("preservedFood", 1, "satiety_charge_popup_use_rollback")).preservedFood);
    }

    [Fact]
    public async Task Stamina_comes_from_gems_that_were_paid_and_from_one_advertisement_a_day()
    {
        await using OneAccount account = await OneAccount.Start();
        await account.Enter(0);
        Assert.False((await Add(account, 10, "gem")).ok);
        await account.Earn("StarGem", -30, "SatietyCharge");
        Assert.Equal(
            (60 - OneAccount.RunPrice, 1),
            ((await Add(account, 10, "gem")).satiety, (await Add(account, 10, "gem")).dailyGemChargeCount)
        );
        Assert.Equal(
            (70 - OneAccount.RunPrice, false, false),
            (
                (await Add(account, 10, "ad")).satiety,
                (await Add(account, 10, "ad")).ok,
                (await Add(account, 10, "cheat")).ok
            )
        );
        // Two days without a line have two advertisements.
        account.WaitDays(2);
        Assert.Equal(
            (true, true, false, 2),
            (
                (await Add(account, 10, "ad")).ok,
                (await Add(account, 10, "ad")).ok,
                (await Add(account, 10, "ad")).ok,
                (await Add(account, 1, "ad")).dailyAdChargeCount
            )
        );
        // Longer than a week nobody plays without a line.
        account.WaitDays(30);
        for (int day = 0; day < 7; day++)
            Assert.True((await Add(account, 10, "ad")).ok);
        Assert.False((await Add(account, 10, "ad")).ok);
    }

    [Fact]
    public async Task Who_never_played_has_no_more_to_eat_than_an_honest_first_day_brings()
    {
        await using OneAccount account = await OneAccount.Start();
        foreach ((string food, int most) in new[] { ("preservedFood", 4), ("chocolate", 5) })
        {
            for (int i = 0; i < 30; i++)
                await account.Collect(food, 1);
            WalletPersistentStateResponse own = await account.Ask<WalletPersistentStateResponse>(
                "walletGetPersistentState"
            );
            Assert.Equal(most, food == "chocolate" ? own.chocolate : own.preservedFood);
        }
    }

    [Fact]
    public async Task A_run_that_missed_the_answer_hears_again_what_was_for_it()
    {
        await using OneAccount account = await OneAccount.StartAsDeveloper();
        await account.Enter(0, "a");
        await Append("first");
        Assert.Equal("first", await Take("a"));
        await Append("second");
        Assert.Equal(("first", "second", ""), (await Take("a"), await Take("b"), await Take("")));

        Task Append(string id) =>
            account.Ask<WalletPersistentStateResponse>(
                "walletAppendPendingGrant",
                new WalletAppendPendingGrantRequest
                {
                    grantId = id,
                    grantType = "Gold",
                    quantity = 1,
                }
            );

        async Task<string> Take(string run) =>
            string.Join(
                ' ',
                (
                    await account.Ask<WalletPersistentStateResponse>(
                        "walletConsumePendingGrants",
                        new WalletConsumePendingGrantsRequest { idempotencyKey = run }
                    )
                ).consumedPendingGrants.Select(static grant => grant.grantId)
            );
    }

    [Fact]
    public async Task Keys_come_no_sooner_than_the_road_to_what_they_open()
    {
        await using OneAccount account = await OneAccount.StartAsDeveloper();
        foreach ((int cleared, int keys) in new[] { (3, 0), (4, 3) })
        {
            await account.SetHighestCleared(cleared);
            account.WaitDays(1);
            Assert.Equal(keys, (await account.Ask<WalletKeyResponse>("walletGetKeys")).rootKey);
        }
    }

    [Fact]
    public async Task A_day_has_so_many_revives_for_an_advertisement()
    {
        Content content = SteadyContent.Read();
        content.Get<Economy>(Economy.ResourceName).adRevivesADay = 2;
        await using OneAccount account = await OneAccount.Start(content: content);
        Assert.Equal([(true, 1), (true, 2), (false, 2)], [await Revive(), await Revive(), await Revive()]);
        account.WaitDays(1);
        Assert.Equal((true, 1), await Revive());

        async Task<(bool, int)> Revive()
        {
            WalletReviveAdResponse told = await account.Ask<WalletReviveAdResponse>(
                "walletUseReviveAd",
                new WalletReviveAdRequest()
            );
            return (told.ok, told.dailyReviveAdCount);
        }
    }

    [Fact]
    public async Task Keys_come_with_the_day_and_back_from_an_entry_that_never_began()
    {
        await using OneAccount account = await OneAccount.Start();
        Assert.Equal(
            (2, "2026-01-01"),
            (
                (await Key("walletSpendKey", "goldenKey", 1)).goldenKey,
                (await Key("walletSpendKey", "goldenKey", 0)).lastKeyRefillDate
            )
        );
        Assert.Equal(
            (false, 2, 3),
            (
                (await Key("walletSpendKey", "goldenKey", 3)).ok,
                (await Key("gameWalletAddKey", "goldenKey", 1)).goldenKey,
                (await Key("gameWalletAddKey", "dimensionKey", 1, "event_mode_entry_rollback")).dimensionKey
            )
        );
        Assert.Equal(
            (3, false),
            (
                (await Key("gameWalletAddKey", "goldenKey", 1, "event_mode_entry_rollback")).goldenKey,
                (await Key("gameWalletAddKey", "goldenKey", 1, "event_mode_entry_rollback")).ok
            )
        );
        Assert.Equal(
            (1, "ERR_LIMIT_REACHED"),
            (
                (await Key("walletConsumeEventModeAdEntry", "rootKey", 0)).dailyEventModeAdRootKeyCount,
                (await Key("walletConsumeEventModeAdEntry", "rootKey", 0)).error
            )
        );
        await Key("walletSpendKey", "goldenKey", 3);
        // Until midnight in Korea.
        account.WaitMinutes(15 * 60);
        WalletKeyResponse next = await account.Ask<WalletKeyResponse>("walletGetKeys");
        Assert.Equal((3, 0, "2026-01-02"), (next.goldenKey, next.dailyEventModeAdRootKeyCount, next.lastKeyRefillDate));

        Task<WalletKeyResponse> Key(string function, string key, int amount, string source = "spend") =>
            account.Ask<WalletKeyResponse>(
                function,
                new WalletKeyMutationRequest
                {
                    keyType = key,
                    amount = amount,
                    source = source,
                }
            );
    }

    [Fact]
    public async Task Ten_fragments_become_a_box()
    {
        await using OneAccount account = await OneAccount.Start();
        await account.Enter(0);
        account.WaitMinutes(1);
        await account.Collect("equipmentFragmentRare", 25);
        Assert.False((await Convert(15)).ok);
        WalletConvertEquipmentFragmentsResponse boxes = await Convert(20);
        Assert.Equal(
            ("unknown_equipment_rare", 2, 5),
            (boxes.grantedUnknownEquipmentItemId, boxes.grantedCount, boxes.equipmentFragmentRare)
        );
        Assert.Equal(2, Assert.Single((await account.Bag()).entries).count);

        Task<WalletConvertEquipmentFragmentsResponse> Convert(int count) =>
            account.Ask<WalletConvertEquipmentFragmentsResponse>(
                "walletConvertEquipmentFragments",
                new WalletConvertEquipmentFragmentsRequest { field = "equipmentFragmentRare", consumeCount = count }
            );
    }

    static Task<WalletSatietyResponse> Add(OneAccount account, int amount, string source) =>
        account.Ask<WalletSatietyResponse>(
            "gameWalletAddSatiety",
            new WalletAddSatietyRequest { amount = amount, source = source }
        );

    static string Text(WalletBalancesResponse answer) =>
        string.Join(' ', answer.entries.Select(entry => $"{entry.currency}={entry.amount}"));
}
