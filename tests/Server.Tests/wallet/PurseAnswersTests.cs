/*
 * Plays one account against a server and checks what the wallet functions answer: balances,
 * refusals, daily counts and dates. Each test starts its own OneAccount and disposes it at its
 * end, so no test builds on the state of another. Most tests first bring the account to a limit,
 * ask once more and expect a refusal, and some then let time pass to see the limit open again.
 * Order matters within a test, because what may be found, charged or given back depends on the
 * calls before it. Add, ChangeKeys and StartWithFood shorten the requests that several tests
 * share.
 */
using Xunit;

public sealed class PurseAnswersTests
{
    [Fact]
    public async Task A_repeated_wish_counts_once_and_is_told_what_there_is_now()
    {
        await using OneAccount account = await OneAccount.Start();
        // Were the food at 1 after this call, the four answers would be 1, 2, 2 and 2.
        int first = await Find("a");
        Assert.Equal(first + 1, await Find("b"));
        // Key "a" was used before, so nothing is added. The answer is still the present count, not
        // the one that was given to "a" the first time.
        Assert.Equal(first + 1, await Find("a"));
        Assert.Equal(first + 1, await Find("b"));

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
    public async Task A_new_account_has_its_first_things()
    {
        await using OneAccount account = await OneAccount.Start();
        WalletBalancesResponse purse = await account.Ask<WalletBalancesResponse>("walletGetBalances");
        // The entries are joined into one string, so the test also fixes their order and that no
        // further currency is listed.
        Assert.Equal(
            "CrystalStone=10 StarGem=300 StarSeed=0 Grindstone=0 PhantasmStone=0",
            string.Join(' ', purse.entries.Select(entry => $"{entry.currency}={entry.amount}"))
        );
    }

    [Fact]
    public async Task Nobody_finds_more_than_lies_on_the_floors_that_he_has_reached()
    {
        // Ten floors with five gems each make 50 gems in all, and the steps below take them in two
        // parts.
        const int GemsOnAFloor = 5,
            Floors = 10;
        await using OneAccount account = await OneAccount.Start();
        WalletMutateCurrencyResponse early = await account.Earn("StarGem", 1);
        // Before any run is entered even one gem is refused. The refusal still carries the
        // unchanged balance and all five currencies.
        Assert.Equal((false, OneAccount.FirstGems, 5), (early.ok, early.balance, early.entries.Count));
        await account.Enter(0);
        // Just after the entry only the first floor counts, which leaves five gems to find.
        await account.FindAll("StarGem", GemsOnAFloor);
        // By now he may stand on the last floor.
        account.WaitMinutes(1);
        // The five gems of the first floor are already taken, so (10 - 1) * 5 = 45 are left.
        await account.FindAll("StarGem", (Floors - 1) * GemsOnAFloor);
        // Stones are counted apart from gems: one for each floor, and none of them has been taken
        // yet.
        await account.FindAll("CrystalStone", Floors);
    }

    [Fact]
    public async Task Whoever_fell_on_the_third_floor_has_seen_no_other()
    {
        await using OneAccount account = await OneAccount.Start();
        await account.Enter(0, "a");
        account.WaitMinutes(5);
        // One minute is enough for all ten floors in the test above, and here five have passed.
        // The fall reports two floors, and that holds the limit down to three floors of five gems,
        // 15 instead of 50.
        await account.Fall("a", floors: 2);
        await account.FindAll("StarGem", 3 * 5);
    }

    [Fact]
    public async Task Nobody_spends_more_than_he_has()
    {
        await using OneAccount account = await OneAccount.Start();
        // Asks for 301 of the 300 gems. The refusal must take nothing, or the next line couldn't
        // spend exactly 300 and end at zero.
        Assert.False((await account.Earn("StarGem", -OneAccount.FirstGems - 1)).ok);
        Assert.True((await account.Earn("StarGem", -OneAccount.FirstGems)).ok);
        Assert.Equal(0, await account.Balance("StarGem"));
    }

    [Fact]
    public async Task The_stone_of_a_lesson_is_given_once_whichever_reason_is_named()
    {
        await using OneAccount account = await OneAccount.Start();
        Assert.True((await account.Earn("CrystalStone", 1, "hero_pickup_tutorial")).ok);
        // The reason differs from the first, so this fails if the server remembers the gift by the
        // exact reason alone.
        Assert.False((await account.Earn("CrystalStone", 1, "hero_pickup_tutorial_retry")).ok);
    }

    [Fact]
    public async Task Stamina_is_nothing_that_lies_on_a_floor()
    {
        await using OneAccount account = await OneAccount.Start();
        // A run and a minute would allow things from the floors, so the refusal below comes from
        // the currency and not from a missing run.
        await account.Enter(0);
        account.WaitMinutes(1);
        Assert.False((await account.Earn("Satiety", 5)).ok);
    }

    [Fact]
    public async Task Stamina_comes_from_food_that_was_eaten()
    {
        const int OfFood = 50;
        await using OneAccount account = await StartWithFood(3);
        // Read after the run was paid for, as StartWithFood enters one, so the price doesn't
        // disturb the sum below.
        int stamina = (await account.Satiety()).satiety;
        // Three pieces of food are in the purse, but owning them isn't enough: none has been eaten
        // yet.
        Assert.Equal("ERR_LIMIT_REACHED", (await Add(account, OfFood, "item_preserved_food")).error);
        await account.Collect("preservedFood", -1, "satiety_charge_popup_use");
        // The run cost 10 of the first 50, so 40 + 50 = 90. Food may therefore lift stamina above
        // the 50 up to which it grows back.
        Assert.Equal(stamina + OfFood, (await Add(account, OfFood, "item_preserved_food")).satiety);
        // One eaten piece pays for one charge. Two pieces are still there, but they would have to
        // be eaten first.
        Assert.False((await Add(account, OfFood, "item_preserved_food")).ok);
    }

    [Fact]
    public async Task Food_comes_back_only_if_it_gave_no_stamina()
    {
        await using OneAccount account = await StartWithFood(3);
        // The food goes from 3 to 2 here, and the charge that follows uses this piece up, so its
        // return is refused. The second piece brings the count to 1, gives no stamina and may come
        // back, which makes 2.
        await account.Collect("preservedFood", -1, "satiety_charge_popup_use");
        await Add(account, 50, "item_preserved_food");
        Assert.False((await account.Collect("preservedFood", 1, "satiety_charge_popup_use_rollback")).ok);
        await account.Collect("preservedFood", -1, "satiety_charge_popup_use");
        Assert.Equal(2, (await account.Collect("preservedFood", 1, "satiety_charge_popup_use_rollback")).preservedFood);
    }

    [Fact]
    public async Task Stamina_comes_from_gems_that_were_paid()
    {
        await using OneAccount account = await OneAccount.Start();
        await account.Enter(0);
        int stamina = (await account.Satiety()).satiety;
        // Nothing has been paid yet, so the charge is refused. The 30 gems below, spent for the
        // reason "SatietyCharge", are what allows one charge of 10.
        Assert.False((await Add(account, 10, "gem")).ok);
        await account.Earn("StarGem", -30, "SatietyCharge");
        Assert.Equal(stamina + 10, (await Add(account, 10, "gem")).satiety);
        WalletSatietyResponse unpaid = await Add(account, 10, "gem");
        // The count stays at 1, because a refused charge isn't counted.
        Assert.Equal((false, 1), (unpaid.ok, unpaid.dailyGemChargeCount));
        // A source that the server doesn't know gives nothing.
        Assert.False((await Add(account, 10, "cheat")).ok);
    }

    [Fact]
    public async Task Stamina_comes_from_one_advertisement_a_day()
    {
        await using OneAccount account = await OneAccount.Start();
        await account.Enter(0);
        int stamina = (await account.Satiety()).satiety;
        Assert.Equal(stamina + 10, (await Add(account, 10, "ad")).satiety);
        Assert.False((await Add(account, 10, "ad")).ok);
        // Two days without a line have two advertisements.
        account.WaitDays(2);
        Assert.True((await Add(account, 10, "ad")).ok);
        Assert.True((await Add(account, 10, "ad")).ok);
        WalletSatietyResponse third = await Add(account, 10, "ad");
        // The count is 2 and not 3: the advertisement from before the wait no longer counts, and
        // the refused one isn't added.
        Assert.Equal((false, 2), (third.ok, third.dailyAdChargeCount));
        // Nobody plays for longer than a week without a line.
        account.WaitDays(30);
        for (int day = 0; day < 7; day++)
            Assert.True((await Add(account, 10, "ad")).ok);
        // Thirty days have passed, but only seven advertisements were saved up, so the eighth is
        // refused.
        Assert.False((await Add(account, 10, "ad")).ok);
    }

    [Fact]
    public async Task Who_never_played_has_no_more_to_eat_than_an_honest_first_day_brings()
    {
        await using OneAccount account = await OneAccount.Start();
        // No run is entered here, so these are the most that an account can hold without having
        // played.
        foreach ((string food, int most) in new[] { ("preservedFood", 4), ("chocolate", 5) })
        {
            // Thirty attempts go well beyond both limits. Their answers are ignored, since some
            // must be refused, and only the count at the end matters.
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
        Assert.Equal("first", await Take(run: "a"));
        await Append("second");
        // The run asks again under its own key and hears the same grant. It isn't told of
        // "second", which came later and waits for another run.
        Assert.Equal("first", await Take(run: "a"));
        // Only the grant that nobody has taken comes to the new run; "first" stays with run "a".
        Assert.Equal("second", await Take(run: "b"));
        Assert.Equal("", await Take(run: ""));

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
        // With three cleared there are no root keys, with four there are three, so the limit lies
        // between the two.
        foreach ((int cleared, int keys) in new[] { (3, 0), (4, 3) })
        {
            await account.SetHighestCleared(cleared);
            // The day passes after the change, so the keys of the new day are given with the new
            // progress already known.
            account.WaitDays(1);
            Assert.Equal(keys, (await account.Ask<WalletKeyResponse>("walletGetKeys")).rootKey);
        }
    }

    [Fact]
    public async Task A_day_has_so_many_revives_for_an_advertisement()
    {
        Content content = SteadyContent.Read();
        // Must be set before the server starts with this content. The test then doesn't depend on
        // the number that the game ships with.
        content.Get<Economy>(Economy.ResourceName).adRevivesADay = 2;
        await using OneAccount account = await OneAccount.Start(content: content);
        Assert.Equal((true, 1), await Revive());
        Assert.Equal((true, 2), await Revive());
        // The refused revive leaves the count at 2, and on the next day it begins at 1 again.
        Assert.Equal((false, 2), await Revive());
        account.WaitDays(1);
        Assert.Equal((true, 1), await Revive());

        async Task<(bool IsRevived, int Today)> Revive()
        {
            WalletReviveAdResponse told = await account.Ask<WalletReviveAdResponse>(
                "walletUseReviveAd",
                new WalletReviveAdRequest()
            );
            return (told.ok, told.dailyReviveAdCount);
        }
    }

    [Fact]
    public async Task Each_day_brings_three_keys_again()
    {
        await using OneAccount account = await OneAccount.Start();
        WalletKeyResponse spent = await ChangeKeys(account, "walletSpendKey", "goldenKey", 1);
        Assert.Equal((2, "2026-01-01"), (spent.goldenKey, spent.lastKeyRefillDate));
        // Two keys are left and three are asked for. The refusal takes none of them, so the next
        // line can spend both and end at zero.
        Assert.False((await ChangeKeys(account, "walletSpendKey", "goldenKey", 3)).ok);
        await ChangeKeys(account, "walletSpendKey", "goldenKey", 2);
        // Until midnight in Korea.
        account.WaitMinutes(15 * 60);
        WalletKeyResponse next = await account.Ask<WalletKeyResponse>("walletGetKeys");
        // The keys went from zero to three, and the date of the refill moved on with the Korean
        // day, which begins at 15:00 UTC.
        Assert.Equal((3, "2026-01-02"), (next.goldenKey, next.lastKeyRefillDate));
    }

    [Fact]
    public async Task Keys_come_back_once_from_an_entry_that_never_began()
    {
        const string NeverBegan = "event_mode_entry_rollback";
        await using OneAccount account = await OneAccount.Start();
        await ChangeKeys(account, "walletSpendKey", "goldenKey", 1);
        // The default source "spend" is no reason to give a key back, so the count stays at 2.
        Assert.Equal(2, (await ChangeKeys(account, "gameWalletAddKey", "goldenKey", 1)).goldenKey);
        // No key of the other kind was spent, so none comes back.
        Assert.Equal(3, (await ChangeKeys(account, "gameWalletAddKey", "dimensionKey", 1, NeverBegan)).dimensionKey);
        Assert.Equal(3, (await ChangeKeys(account, "gameWalletAddKey", "goldenKey", 1, NeverBegan)).goldenKey);
        // The one spent key has already come back, so there is nothing left to return.
        Assert.False((await ChangeKeys(account, "gameWalletAddKey", "goldenKey", 1, NeverBegan)).ok);
    }

    [Fact]
    public async Task An_advertisement_stands_for_a_key_once_a_day()
    {
        await using OneAccount account = await OneAccount.Start();
        Assert.Equal(1, (await Watch()).dailyEventModeAdRootKeyCount);
        Assert.Equal("ERR_LIMIT_REACHED", (await Watch()).error);
        account.WaitDays(1);
        // Reading the keys is enough to see the new day's count; nothing has to be watched first.
        Assert.Equal(0, (await account.Ask<WalletKeyResponse>("walletGetKeys")).dailyEventModeAdRootKeyCount);

        Task<WalletKeyResponse> Watch() => ChangeKeys(account, "walletConsumeEventModeAdEntry", "rootKey", 0);
    }

    [Fact]
    public async Task Ten_fragments_become_a_box()
    {
        await using OneAccount account = await OneAccount.Start();
        await account.Enter(0);
        account.WaitMinutes(1);
        await account.Collect("equipmentFragmentRare", 25);
        // Only whole tens are taken. Of 25 fragments, 15 are refused without loss, and 20 become
        // two boxes and leave 5.
        Assert.False((await Convert(15)).ok);
        WalletConvertEquipmentFragmentsResponse boxes = await Convert(20);
        Assert.Equal(
            ("unknown_equipment_rare", 2, 5),
            (boxes.grantedUnknownEquipmentItemId, boxes.grantedCount, boxes.equipmentFragmentRare)
        );
        // Both boxes lie in the bag as one entry with a count of 2, not as two entries.
        Assert.Equal(2, Assert.Single((await account.Bag()).entries).count);

        Task<WalletConvertEquipmentFragmentsResponse> Convert(int count) =>
            account.Ask<WalletConvertEquipmentFragmentsResponse>(
                "walletConvertEquipmentFragments",
                new WalletConvertEquipmentFragmentsRequest { field = "equipmentFragmentRare", consumeCount = count }
            );
    }

    /// <summary>
    /// The source names what is to pay for the stamina, and the server decides by it whether the
    /// charge is covered.
    /// </summary>
    static Task<WalletSatietyResponse> Add(OneAccount account, int amount, string source) =>
        account.Ask<WalletSatietyResponse>(
            "gameWalletAddSatiety",
            new WalletAddSatietyRequest { amount = amount, source = source }
        );

    /// <summary>
    /// Serves spending, giving back and the advertisement entry, which share one request. The
    /// default source suits spending; a return needs its own.
    /// </summary>
    static Task<WalletKeyResponse> ChangeKeys(
        OneAccount account,
        string function,
        string key,
        int amount,
        string source = "spend"
    ) =>
        account.Ask<WalletKeyResponse>(
            function,
            new WalletKeyMutationRequest
            {
                keyType = key,
                amount = amount,
                source = source,
            }
        );

    /// <summary>An account that has paid for a run and found that much food in it.</summary>
    static async Task<OneAccount> StartWithFood(int count)
    {
        // The caller owns the account and must dispose it.
        OneAccount account = await OneAccount.Start();
        await account.Enter(0);
        Assert.True((await account.Collect("preservedFood", count)).ok);
        // A change of zero reads the count without altering it. That it equals what was found
        // shows that the account began without any food.
        Assert.Equal(count, (await account.Collect("preservedFood", 0)).preservedFood);
        return account;
    }
}
