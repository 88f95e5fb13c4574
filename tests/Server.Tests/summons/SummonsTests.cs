/*
 * Draws equipment and hero fragments, opens the free box, tickets and boxes, and reads the public
 * page of odds. The tests send a client's requests through an account and compare the stones,
 * pieces and counters in the answers. A usual account begins with ten stones, just enough for ten
 * draws; tests that need more, or that need boxes, start from the content that Rich prepares.
 * Requests with a key can be repeated without paying or receiving twice. Weekly choices, the rest
 * of the free box and its daily limit depend on the time, so those tests set the clock or pass a
 * moment directly.
 */
using System.Net;
using Microsoft.AspNetCore.TestHost;
using Xunit;

public sealed class SummonsTests
{
    /// <summary>
    /// Read and changed once, then shared by the tests that use it, so no test may change it
    /// further.
    /// </summary>
    static readonly Lazy<Content> _rich = new(Rich);

    static SummonOdds Odds => OneAccount.Content.Get<SummonOdds>(SummonOdds.ResourceName);

    [Fact]
    public async Task Ten_pieces_cost_ten_stones_once_and_are_told_again()
    {
        await using OneAccount account = await OneAccount.Start();
        GachaRollResponse drawn = await Draw(account, 10, "first");
        Assert.Equal((true, 0, 10, 10), (drawn.ok, drawn.remainingGem, drawn.results.Count, drawn.equipment?.Count));
        // Since then another piece has gone, and the answer must not bring it back.
        await account.Ask<EquipmentMutationResponse>(
            "equipmentDelete",
            new EquipmentDeleteRequest { instanceId = drawn.equipment[0].instanceId }
        );
        GachaRollResponse again = await Draw(account, 10, "first"),
            more = await Draw(account, 1, "second");
        // The equipment is what the account has now, 10 - 1 after the deletion, while the results
        // are still the ten of the first answer.
        Assert.Equal((true, 10 - 1), (again.idempotent, again.equipment?.Count));
        Assert.Equal(Numbers(drawn), Numbers(again));
        Assert.Equal((false, "ERR_NOT_ENOUGH_GEM", 0), (more.ok, more.error, more.remainingGem));
        // The paid count stays at 10: neither the repetition nor the refused draw is added.
        Assert.Equal((10 - 1, 10), (more.equipment?.Count, more.equipmentPaidRollLifetimeCount));
    }

    /// <summary>
    /// The counts 0 and 11 lie just outside the permitted 1 to 10. "2" and "99" are there because
    /// .NET's enum parsing accepts numbers, so a category must be checked by more than whether it
    /// parses. The last case is the good one.
    /// </summary>
    [Theory]
    [InlineData(0, "All", 0, "ERR_INVALID_COUNT")]
    [InlineData(11, "All", 0, "ERR_INVALID_COUNT")]
    [InlineData(1, "Hat", 0, "ERR_INVALID_CATEGORY")]
    [InlineData(1, "2", 0, "ERR_INVALID_CATEGORY")]
    [InlineData(1, "99", 0, "ERR_INVALID_CATEGORY")]
    [InlineData(1, "All", 13007, "ERR_ITEM_NOT_IN_ACTIVE_POOL")]
    [InlineData(10, "Ring", 0, "")]
    public async Task Only_what_is_sold_can_be_drawn(int count, string category, int pickup, string error)
    {
        await using OneAccount account = await OneAccount.Start();
        GachaRollResponse answer = await account.Ask<GachaRollResponse>(
            "gachaRoll",
            new GachaRollRequest
            {
                count = count,
                category = category,
                pickupItemId = pickup,
            }
        );
        // An empty error stands for success. Refused cases leave 10 - 0 stones and no results; the
        // ten rings leave 10 - 10 = 0.
        int drawn = error.Length == 0 ? count : 0;
        Assert.Equal((error, 10 - drawn, drawn), (answer.error, answer.remainingGem, answer.results.Count));
        // Checks something only in the case that succeeds, since the list is empty in the others.
        Assert.All(answer.results, piece => Assert.Equal(category, $"{EquipmentKind.Of(piece.itemId).Slot}"));
    }

    [Fact]
    public async Task Every_90th_draw_is_sure_and_after_180_the_player_chooses()
    {
        await using OneAccount account = await OneAccount.Start(content: _rich.Value);
        List<int> thisWeek = Odds.choice.At(account.Clock.GetUtcNow().ToUnixTimeMilliseconds());
        // The other piece belongs to the set of a different week: it can be chosen at some time,
        // but not now.
        int chosen = thisWeek[0],
            other = Odds.choice.sets.SelectMany(static set => set).Except(thisWeek).First();
        List<GachaResultEntryFb> all = [];
        for (int i = 0; i < 18; i++)
        {
            // Asked before each ten, that is after 0, 10 and so on up to 170 draws, and refused
            // each time.
            Assert.Equal("ERR_PICKUP_EVENT_NOT_READY", (await Choose(chosen)).error);
            all.AddRange((await Draw(account, 10, $"{i}")).results);
        }
        // Indices begin at 0, so these are the 90th and the 180th draw.
        Assert.True(all[89].isSRank && all[179].isSRank);
        // Goes ten past the target, to show below that the surplus survives the choice.
        await Draw(account, 10, "beyond");
        Assert.Equal("ERR_ITEM_NOT_IN_ACTIVE_POOL", (await Choose(other)).error);
        // Succeeds right after the refused choice, which therefore has not used up the player's
        // right to choose.
        GachaClaimEquipmentPickupEventResponse taken = await Choose(chosen);
        // The choice takes 180 off the counter instead of clearing it: 190 - 180 = 10.
        Assert.Equal(
            (true, chosen, 10, 180),
            (taken.ok, taken.grantedItemId, taken.equipmentPickupEventCount, taken.equipmentPickupEventTarget)
        );
        Assert.Equal(chosen, taken.equipment?.Find(piece => piece.instanceId == taken.grantedInstanceId)?.itemId);
        GachaFreeStatusResponse status = await account.Ask<GachaFreeStatusResponse>("gachaGetFreeStatus");
        // Ten draws since the last sure one, and since the last choice.
        Assert.Equal((10, 90), (status.equipmentPityCount, status.equipmentPityTarget));
        Assert.Equal(10, status.equipmentPickupEventCount);
        // The chosen piece is not a paid draw, so the count is 190 and not 191.
        Assert.Equal(180 + 10, status.equipmentPaidRollLifetimeCount);

        // Each call has a fresh key, so it is judged by the state of that moment and can't be
        // taken for a repetition of an earlier refusal.
        Task<GachaClaimEquipmentPickupEventResponse> Choose(int piece) =>
            account.Ask<GachaClaimEquipmentPickupEventResponse>(
                "gachaClaimEquipmentPickupEvent",
                new GachaClaimEquipmentPickupEventRequest { itemId = piece, idempotencyKey = $"{Guid.NewGuid()}" }
            );
    }

    /// <summary>
    /// The first two cases are one second apart: the set changes at 15:00 UTC, which is midnight in
    /// Korea. The last case lies exactly two weeks after the second and gives the set from before
    /// that change again, so the sets come round.
    /// </summary>
    [Theory]
    [InlineData("2026-07-22T14:59:59Z", 13007)]
    [InlineData("2026-07-22T15:00:00Z", 13005)]
    [InlineData("2026-07-14T00:00:00Z", 13004)]
    [InlineData("2026-08-05T15:00:00Z", 13007)]
    public void The_pieces_to_choose_from_change_each_week(string at, int first) =>
        Assert.Equal(first, Odds.choice.At(DateTimeOffset.Parse(at, null).ToUnixTimeMilliseconds())[0]);

    [Fact]
    public async Task The_free_box_holds_a_piece_that_costs_nothing()
    {
        await using OneAccount account = await OneAccount.Start();
        GachaRollResponse first = await OpenFreeBox(account);
        Assert.Equal((true, "Equipment", 1), (first.ok, first.results.Single().rewardType, first.equipment?.Count));
        // The free piece neither takes a stone nor counts as a paid draw.
        Assert.Equal((0, 10), (first.equipmentPaidRollLifetimeCount, first.remainingGem));
    }

    [Fact]
    public async Task The_free_box_opens_three_times_from_five_to_five_and_rests_in_between()
    {
        // Six hours, counted in minutes for the clock; times 60 they are the 21,600 seconds that
        // the status tells.
        const int RestMinutes = 6 * 60;
        await using OneAccount account = await OneAccount.Start();
        // Five in the morning in Korea.
        account.Clock.AdjustTime(new(2026, 8, 1, 20, 0, 0, TimeSpan.Zero));
        // While the box can be opened for nothing, an advertisement is refused. That attempt uses
        // up no opening, as the count of 2 further down shows.
        Assert.Equal("ERR_FREE_GACHA_FREE_READY", (await OpenFreeBox(account, viaAd: true)).error);
        Assert.True((await OpenFreeBox(account)).ok);
        Assert.Equal("ERR_FREE_GACHA_COOLDOWN", (await OpenFreeBox(account)).error);
        account.WaitMinutes(60);
        // One hour into the rest, the advertisement opens the box that was just refused without
        // it.
        Assert.True((await OpenFreeBox(account, viaAd: true)).ok);
        // The box rests since its first opening, not since the advertisement.
        account.WaitMinutes(RestMinutes - 60);
        GachaFreeStatusResponse status = await account.Ask<GachaFreeStatusResponse>("gachaGetFreeStatus");
        // The box is available although cooldownSeconds is not 0: the number is the length of a
        // whole rest, not the time still to wait.
        Assert.Equal((true, RestMinutes * 60), (status.isAvailable, status.cooldownSeconds));
        Assert.Equal((2, 1), (status.opensUsedToday, status.opensRemainingToday));
        Assert.True((await OpenFreeBox(account)).ok);
        // One minute before the day changes. The third opening was almost 18 hours ago, so the
        // rest is long over and only the daily limit can refuse.
        account.Clock.AdjustTime(new(2026, 8, 2, 19, 59, 0, TimeSpan.Zero));
        Assert.Equal("ERR_FREE_GACHA_DAILY_LIMIT", (await OpenFreeBox(account)).error);
        account.WaitMinutes(1);
        // At 20:00 UTC, five in the morning in Korea, the openings are counted anew.
        Assert.True((await OpenFreeBox(account)).ok);
    }

    /// <summary>
    /// The second value lists the rarities that may come out. One opening gives one piece, which
    /// must have one of them.
    /// </summary>
    [Theory]
    [InlineData("EquipmentTicketNormal", "Common Uncommon Rare")]
    [InlineData("EquipmentTicketRare", "Rare Unique")]
    [InlineData("EquipmentTicketEpic", "Unique Legend")]
    [InlineData("UnknownEquipmentAdvanced", "Uncommon")]
    [InlineData("UnknownEquipmentLegend", "Legend")]
    public async Task Tickets_and_boxes_are_used_up_once_and_hold_what_they_say(string item, string rarities)
    {
        await using OneAccount account = await OneAccount.Start(content: _rich.Value);
        string name = AccountItems.Underlined(Enum.Parse<ItemIDType>(item));
        Opened none = await Open("none");
        // Without a ticket or box the request is refused, and still names the item that is
        // missing.
        Assert.Equal((false, name, 0, 0), (none.Ok, none.Item, none.Left, none.Owned));
        await account.Enter(0);
        account.WaitMinutes(10);
        // The account gets its only ticket or box by reporting it as found. For the boxes this
        // relies on the rules that Rich changes.
        await account.Find(name, 1);
        // The second call repeats the key after the only item is gone. It must show the same
        // piece, and the account must still own just one.
        Opened opened = await Open("key"),
            again = await Open("key");
        Assert.Equal((true, 0, 1, 1), (opened.Ok, opened.Left, opened.Pieces.Count, opened.Owned));
        Assert.Contains(opened.Pieces[0].rarityName, rarities.Split(' '));
        Assert.Equal((true, opened.Pieces[0].itemId, 1), (again.Ok, again.Pieces[0].itemId, again.Owned));

        // Tickets and boxes have requests of their own, whose answers name the same facts
        // differently. Both are brought into one record here, so that the test can treat them
        // alike; the beginning of the item's name decides which request is sent.
        async Task<Opened> Open(string key)
        {
            if (item.StartsWith("Unknown", StringComparison.Ordinal))
            {
                GachaOpenUnknownEquipmentResponse box = await account.Ask<GachaOpenUnknownEquipmentResponse>(
                    "gachaOpenUnknownEquipment",
                    new GachaOpenUnknownEquipmentRequest
                    {
                        unknownItemType = item,
                        count = 1,
                        idempotencyKey = key,
                    }
                );
                return new(box.ok, box.unknownItemField, box.remainingUnknownCount, box.results, box.equipment.Count);
            }
            GachaOpenEquipmentTicketResponse ticket = await account.Ask<GachaOpenEquipmentTicketResponse>(
                "gachaOpenEquipmentTicket",
                new GachaOpenEquipmentTicketRequest
                {
                    ticketItemType = item,
                    count = 1,
                    idempotencyKey = key,
                }
            );
            return new(
                ticket.ok,
                ticket.ticketItemField,
                ticket.remainingTicketCount,
                ticket.results,
                ticket.equipment.Count
            );
        }
    }

    [Fact]
    public async Task A_lesson_gives_fragments_of_a_hero_once()
    {
        await using OneAccount account = await OneAccount.Start();
        GachaCharacterRollResponse lesson = await Learn("one"),
            again = await Learn("another");
        Assert.Equal((true, 10 - 1), (lesson.ok, lesson.remainingGem));
        Assert.Equal(("fragmentLuen", 10), (lesson.results.Single().fragmentKey, lesson.results[0].amount));
        // The key is a different one, yet the answer counts as a repetition: the lesson is given
        // once for each account, not once for each key. So the stone is paid only once, and the
        // fragments below are 10 and not 20.
        Assert.Equal((true, true, 10 - 1), (again.ok, again.idempotent, again.remainingGem));
        Assert.Equal(10, (await Fragments(account)).fragmentLuen);

        Task<GachaCharacterRollResponse> Learn(string key) =>
            account.Ask<GachaCharacterRollResponse>(
                "gachaGrantHeroPickUpTutorialReward",
                new GachaTutorialCharacterRewardRequest { idempotencyKey = key }
            );
    }

    [Fact]
    public async Task Each_draw_of_fragments_costs_a_stone_and_all_of_them_are_his()
    {
        await using OneAccount account = await OneAccount.Start();
        GachaCharacterRollResponse drawn = await Draw(10);
        Assert.Equal((true, 10, 0), (drawn.ok, drawn.results.Count, drawn.remainingGem));
        Assert.Equal("ERR_NOT_ENOUGH_GEM", (await Draw(1)).error);
        CharacterFragmentSnapshotFb own = await Fragments(account);
        // A hero may come up in several of the ten results, so the amounts are added up for each
        // fragmentKey. That key is also the name of the field in the snapshot, which is why it can
        // be read by reflection. The sums match only because a new account has none of these
        // fragments yet.
        foreach (
            IGrouping<string, GachaCharacterResultEntryFb> hero in drawn.results.GroupBy(static line =>
                line.fragmentKey
            )
        )
            Assert.Equal(
                hero.Sum(static line => line.amount),
                (int)typeof(CharacterFragmentSnapshotFb).GetField(hero.Key).GetValue(own)
            );

        Task<GachaCharacterRollResponse> Draw(int count) =>
            account.Ask<GachaCharacterRollResponse>(
                "gameGachaRollCharacter",
                new GachaCharacterRollRequest { count = count }
            );
    }

    /// <summary>
    /// The columns are rarities and each row adds up to 100: 60 + 27 + 10 + 1.9 + 0.8 + 0.3, and 85
    /// + 15. A dash marks a rarity that can't come. The Korean row is that of the rare ticket,
    /// whose two numbers fit the Rare and Unique expected of it above.
    /// </summary>
    [Theory]
    [InlineData(
        "en",
        "<tr><th>Gear summon</th><td>60</td><td>27</td><td>10</td><td>1.9</td><td>0.8</td><td>0.3</td></tr>"
    )]
    [InlineData(
        "ko",
        "<tr><th>희귀 장비 뽑기권</th><td>–</td><td>–</td><td>85</td><td>15</td><td>–</td><td>–</td></tr>"
    )]
    public async Task Everybody_can_read_the_odds(string language, string row)
    {
        await using OneAccount account = await OneAccount.Start();
        using HttpClient browser = account.Server.Host.GetTestClient();
        // The page is asked for by a plain client that has not signed in. Its text is decoded
        // first, because Korean letters and the dash may be written as HTML entities.
        Assert.Contains(
            row,
            WebUtility.HtmlDecode(
                await browser.GetStringAsync($"/odds?language={language}", TestContext.Current.CancellationToken)
            )
        );
    }

    static Content Rich()
    {
        Content content = SteadyContent.Read();
        Economy economy = content.Get<Economy>(Economy.ResourceName);
        // Enough for the 190 paid draws of the longest test, with ten left over.
        economy.newAccount["CrystalStone"] = 200;
        // Only the server gives boxes, but here a device may say that it has found one.
        foreach (
            GainRule rule in economy.gains.Where(static rule =>
                rule.what.StartsWith("unknown_equipment", StringComparison.Ordinal)
            )
        )
            rule.ever = 1;
        return content;
    }

    /// <summary>
    /// Draws from all categories. The caller gives the key, since some tests repeat it on purpose.
    /// </summary>
    static Task<GachaRollResponse> Draw(OneAccount account, int count, string key) =>
        account.Ask<GachaRollResponse>(
            "gachaRoll",
            new GachaRollRequest
            {
                count = count,
                category = "All",
                idempotencyKey = key,
            }
        );

    /// <summary>
    /// Sends no key, so a second call is a new attempt and meets the rest or the daily limit
    /// instead of getting the first answer again.
    /// </summary>
    static Task<GachaRollResponse> OpenFreeBox(OneAccount account, bool viaAd = false) =>
        account.Ask<GachaRollResponse>(
            "gachaRoll",
            new GachaRollRequest
            {
                count = 1,
                isFree = true,
                viaAd = viaAd,
            }
        );

    /// <summary>
    /// Asks the server for the stored state, so that a test can compare it with what the draw had
    /// answered.
    /// </summary>
    static async Task<CharacterFragmentSnapshotFb> Fragments(OneAccount account) =>
        (await account.Ask<CharactersAuthorityResponse>("gameCharactersGetAuthority")).fragments;

    /// <summary>
    /// Joins the item numbers in the order of drawing, so that two answers are equal only if the
    /// same pieces came in the same order.
    /// </summary>
    static string Numbers(GachaRollResponse answer) =>
        string.Join(' ', answer.results.Select(static piece => piece.itemId));

    /// <summary>What a ticket or a box has given.</summary>
    /// <param name="Item">Its name, as the server stores it.</param>
    /// <param name="Left">How many of them are left.</param>
    /// <param name="Owned">All pieces that the account has then.</param>
    sealed record Opened(bool Ok, string Item, int Left, List<GachaOpenInventoryResultEntryFb> Pieces, int Owned);
}
