/*
 * Checks what the server lets a player do with stones: add, protect, wear, break up into shards,
 * roll and lift them to the next grade. Stone and Option build requests that the server accepts,
 * and a test spoils them in one place to see the refusal. The commands share one kind of answer,
 * with an error, the stones that are left and the shards, so most results are read straight from
 * it. An ordinary account gets just what its mine holds, so tests that need more start as a
 * developer. A roll takes two calls, first the charge and then stoneRerollApply, and lifting a
 * stone depends on the number of charges.
 */
using System.Net;
using Microsoft.AspNetCore.TestHost;
using Xunit;

public sealed class StoneTests
{
    /// <summary>How much attack an option of each grade can have rolled.</summary>
    static readonly IReadOnlyList<float> _attack = [1, 1, 2, 2, 3, 3];

    /// <summary>The shards into which one of the rarest stones breaks.</summary>
    const int ShardsOfBest = 2500;

    [Fact]
    public async Task Each_floor_of_the_mine_holds_one_stone_and_the_rare_ones_lie_deeper()
    {
        await using OneAccount account = await OneAccount.Start();
        // Too rare for the first floor. The refusal doesn't use up the floor's one stone, for the
        // next call gets it.
        Assert.Equal(("PERMISSION_DENIED", 0), await Add(account, Stone(3)));
        Assert.Equal(("", 1), await Add(account, Stone(2)));
        // The stone of this floor is taken, so even a grade that was allowed a moment ago is
        // refused, and the bag still holds 1.
        Assert.Equal(("PERMISSION_DENIED", 1), await Add(account, Stone(2)));
        // Clearing the floor opens the next one, which has a stone of its own.
        await account.Ask<HiddenMineStateResponse>("stoneHiddenMineClearFloor", new HiddenMineClearFloorRequest());
        Assert.Equal(("", 2), await Add(account, Stone(0)));
    }

    [Fact]
    public async Task A_stone_that_cannot_be_is_refused_even_to_developers()
    {
        // A developer isn't bound by the mine, so what is refused here is refused for the stone
        // itself. Each lie changes one thing in a good stone of grade 2, which has the number 5003
        // and two options. The value 1.5 lies within the range of 1–2 that the page of odds gives
        // for that grade, but not on one of its steps.
        await using OneAccount account = await OneAccount.StartAsDeveloper();
        (string What, string Error, Action<StoneAddRequest> Lie)[] lies =
        [
            ("the number of a rarer stone", "ERR_INVALID_ITEM", static stone => stone.itemId = 5004),
            ("too many options", "ERR_INVALID_OPTION", static stone => stone.subOptions.Add(Option(2))),
            ("an option of a rarer stone", "ERR_INVALID_OPTION", static stone => stone.subOptions[0] = Option(3)),
            ("a value between two steps", "ERR_INVALID_OPTION", static stone => stone.subOptions[0].value = 1.5f),
            ("any value", "ERR_INVALID_OPTION", static stone => stone.subOptions[0].value = float.MaxValue),
            ("another way to count", "ERR_INVALID_OPTION", static stone => stone.subOptions[0].modifierType = 1),
            ("no such option", "ERR_INVALID_OPTION", static stone => stone.subOptions[0].optionKey = "luck"),
        ];
        // The words stand on both sides of the comparison just so that a failure tells which lie
        // got through. The 0 shows that nothing was stored.
        foreach ((string what, string error, Action<StoneAddRequest> lie) in lies)
            Assert.Equal((what, (error, 0)), (what, await Add(account, Stone(2, lie))));
        // The same stone without a lie is taken, which proves that the lies were the reason for
        // the refusals.
        Assert.Equal(("", 1), await Add(account, Stone(2)));
    }

    [Fact]
    public async Task Stones_that_only_the_device_knows_count_for_nothing()
    {
        await using OneAccount account = await OneAccount.Start();
        var own = new StoneSeedIfEmptyRequest
        {
            items =
            [
                new()
                {
                    // Number and grade fit together, as 5001 + 5 = 5006, so the stone isn't left
                    // out for a wrong number.
                    instanceId = "a",
                    itemId = 5006,
                    rarity = 5,
                },
            ],
        };
        Assert.Empty((await account.Ask<StoneMutationResponse>("stoneSeedIfEmpty", own)).items);
        await Add(account, Stone(0));
        // Now the server has a stone of its own, and the answer holds that one alone, without the
        // one from the device.
        Assert.Single((await account.Ask<StoneMutationResponse>("stoneSeedIfEmpty", own)).items);
    }

    [Fact]
    public async Task A_bag_holds_300_and_has_room_again_when_some_are_broken_up()
    {
        await using OneAccount account = await OneAccount.StartAsDeveloper();
        // 299 stones of the lowest grade and, as the last, one of the next grade, which the
        // breaking up below must leave alone.
        for (int i = 0; i < 300; i++)
            await Add(account, Stone(i < 299 ? 0 : 1));
        StoneAddRequest last = Stone(1, static stone => stone.idempotencyKey = "last");
        Assert.Equal(("ERR_INVENTORY_FULL", 300), await Add(account, last));
        // New stones go to the end of the list, so the first two are of the lowest grade. Both
        // would be broken up if they were not protected or worn.
        StoneEntryFb kept = (await List(account))[0],
            set = (await List(account))[1];
        await Change(
            account,
            "stoneSetProtected",
            new StoneSetProtectedRequest { instanceId = kept.instanceId, isProtected = true }
        );
        await Change(account, "stoneEquip", new StoneEquipRequest { instanceId = set.instanceId, slotIndex = 2 });
        // Asked for singly, a kept stone is refused with its reason. The batch below passes over
        // it without an error.
        Assert.Equal("ERR_STONE_PROTECTED", await BreakUp(kept));
        Assert.Equal("ERR_STONE_EQUIPPED", await BreakUp(set));
        // There is no stone of grade 3 in the bag, and naming that grade does no harm.
        StoneMutationResponse broken = await Change(
            account,
            "stoneDisassembleBatch",
            new StoneDisassembleBatchRequest { rarities = [0, 3], idempotencyKey = "all" }
        );
        // All but the two that are kept and the one that is rarer.
        const int Broken = 300 - 3,
            Shards = Broken * 10;
        // 297 stones at 10 shards each make 2970.
        Assert.Equal((Broken, 3), (broken.removedCount, broken.items.Count));
        Assert.Equal((Shards, Shards), (broken.grantedShardCount, broken.stoneShardFinalCount));
        // The same request with the same key was refused when the bag was full. It must work now,
        // so a refusal must not be remembered under its key.
        Assert.Equal(("", 4), await Add(account, last));
        StoneMutationResponse again = await Change(
            account,
            "stoneDisassembleBatch",
            new StoneDisassembleBatchRequest { rarities = [0, 3], idempotencyKey = "all" }
        );
        // The repeated key grants nothing more, and the shards stay at 2970. The list is as it is
        // now, though: its 4 stones include the one added in between.
        Assert.Equal((true, Shards, 4), (again.idempotent, again.stoneShardFinalCount, again.items.Count));

        async Task<string> BreakUp(StoneEntryFb stone) =>
            (
                await Change(account, "stoneDisassemble", new StoneDisassembleRequest { instanceId = stone.instanceId })
            ).error;
    }

    [Fact]
    public async Task A_stone_goes_from_slot_to_slot_and_back_to_the_end()
    {
        await using OneAccount account = await OneAccount.StartAsDeveloper();
        for (int rarity = 0; rarity < 3; rarity++)
            await Add(account, Stone(rarity));
        // The ids are taken once, before anything moves, so that ids[n] stays the stone of grade n
        // however the list changes.
        List<string> ids = (await List(account)).ConvertAll(static stone => stone.instanceId);
        Assert.Equal("0/0 1 2", await Put(0, 0));
        // Put on again in another slot, a stone moves there and leaves its old one.
        Assert.Equal("0/1 1 2", await Put(0, 1));
        // Slot 1 was held by stone 0, which is taken out and goes to the end of the list.
        Assert.Equal("1/1 2 0", await Put(1, 1));
        // Slot 3 is not accepted, and the list stays as it was.
        Assert.Equal("1/1 2 0", await Put(2, 3));
        Assert.Equal(
            "2 0 1",
            Text(await Change(account, "stoneUnequip", new StoneUnequipRequest { instanceId = ids[1] }))
        );

        async Task<string> Put(int stone, int slot) =>
            Text(
                await Change(account, "stoneEquip", new StoneEquipRequest { instanceId = ids[stone], slotIndex = slot })
            );
        // Writes the stones in the order of the list, each as its grade, followed by a slash and
        // its slot if it is worn. "1/1 2 0" is stone 1 in slot 1, then 2 and 0 unworn.
        static string Text(StoneMutationResponse answer) =>
            string.Join(
                ' ',
                answer.items.Select(static stone =>
                    $"{stone.rarity}{(stone.isEquipped ? $"/{stone.equipSlotIndex}" : "")}"
                )
            );
    }

    [Fact]
    public async Task A_roll_is_paid_once_and_not_without_shards()
    {
        const int Price = 300;
        await using OneAccount account = await StartWithTwoOptions();
        // This fails for want of shards, and the key "first" is still good for the paid attempt
        // below.
        Assert.Equal("ERR_NOT_ENOUGH_CURRENCY", (await PayForRoll(account, "first", locked: 1)).error);
        await GiveShards(account);
        StoneMutationResponse paid = await PayForRoll(account, "first", locked: 1);
        Assert.True(paid.ok);
        StoneMutationResponse again = await PayForRoll(account, "first", locked: 1);
        Assert.True(again.idempotent);
        // Both answers must name the same charge: 2500 - 300 = 2200 shards are left, and the stone
        // counts one roll. A second charge would leave 1900.
        foreach (StoneMutationResponse answer in (StoneMutationResponse[])[paid, again])
            Assert.Equal(
                (Price, ShardsOfBest - Price, 1),
                (answer.costCharged, answer.stoneShardFinalCount, answer.items[0].rerollCount)
            );
        // The stone has two options, and with both of them locked there is nothing left to roll.
        Assert.Equal("ERR_INVALID_LOCK", (await PayForRoll(account, "second", locked: 2)).error);
    }

    [Fact]
    public async Task A_roll_leaves_what_is_locked_and_is_taken_once()
    {
        await using OneAccount account = await StartWithTwoOptions();
        await GiveShards(account);
        // Without a charge there is nothing to take, even if the options themselves would be fine.
        Assert.Equal("ERR_REROLL_NOT_CHARGED", (await Take("free", [true, false], Option(2), Option(0))).error);
        await PayForRoll(account, "roll", locked: 1);
        // One lock was paid for, so a mask without any lock doesn't fit the charge.
        Assert.Equal("ERR_INVALID_LOCK", (await Take("a", [false, false], Option(0), Option(0))).error);
        // The first option is locked and has grade 2, so it can't come back as grade 0.
        Assert.Equal("ERR_INVALID_OPTION", (await Take("a", [true, false], Option(0), Option(0))).error);
        // The second option is free to change, but grade 5 is rarer than the stone allows.
        Assert.Equal("ERR_INVALID_OPTION", (await Take("a", [true, false], Option(2), Option(5))).error);
        // The refusals before this have used up neither the charge nor the key "a".
        StoneMutationResponse taken = await Take("a", [true, false], Option(2), Option(0));
        Assert.Equal([2, 0], taken.items[0].subOptions.Select(static option => option.optionRarity));
        // The same key gets its answer again, while a new key finds the charge spent.
        Assert.True((await Take("a", [true, false], Option(2), Option(0))).idempotent);
        Assert.Equal("ERR_REROLL_NOT_CHARGED", (await Take("b", [true, false], Option(2), Option(1))).error);

        async Task<StoneMutationResponse> Take(string key, List<bool> locked, params StoneSubOptionEntryFb[] options) =>
            await Change(
                account,
                "stoneRerollApply",
                new StoneRerollApplyRequest
                {
                    instanceId = (await List(account))[0].instanceId,
                    lockedMask = locked,
                    subOptions = [.. options],
                    idempotencyKey = key,
                }
            );
    }

    /// <summary>
    /// A stone of the lowest grade has a single option. Locking it would leave nothing to roll, so
    /// the charge is refused, and with no lock the same stone can be charged.
    /// </summary>
    [Theory, InlineData(0, ""), InlineData(1, "ERR_INVALID_LOCK")]
    public async Task Nobody_pays_for_a_roll_that_leaves_all_as_it_is(int locked, string error)
    {
        await using OneAccount account = await OneAccount.StartAsDeveloper();
        // The shards come first, so that the refusal can't be for want of them. GiveShards breaks
        // its own stone up again, which leaves the new one as the first in the list.
        await GiveShards(account);
        await Add(account, Stone(0));
        var roll = new StoneRerollChargeRequest
        {
            instanceId = (await List(account))[0].instanceId,
            lockedCount = locked,
        };
        Assert.Equal(error, (await Change(account, "stoneRerollCharge", roll)).error);
    }

    /// <summary>
    /// A stone of grade 2 needs 12 rolls and both of its options. The first row lacks one roll, the
    /// second lacks one option, and the third has all.
    /// </summary>
    [Theory]
    [InlineData(11, 2, "ERR_PROMOTE_NOT_READY")]
    [InlineData(12, 1, "ERR_PROMOTE_NOT_READY")]
    [InlineData(12, 2, "")]
    public async Task A_stone_is_lifted_after_enough_rolls_with_all_its_options(int rolls, int options, string error)
    {
        await using OneAccount account = await OneAccount.StartAsDeveloper();
        // Two rounds give 5000 shards for up to 12 rolls. If they didn't last, the check of each
        // charge would fail before the lifting is tried.
        for (int i = 0; i < 2; i++)
            await GiveShards(account);
        await Add(account, Stone(2, options: options));
        string id = (await List(account))[0].instanceId;
        // Three locks are sent for a stone with one or two options, and as many are kept as it has
        // options.
        await Change(
            account,
            "stoneSetOptionLocks",
            new StoneSetOptionLocksRequest { instanceId = id, optionLocks = [true, true, true] }
        );
        Assert.Equal(options, (await List(account))[0].optionLocks.Count(static isLocked => isLocked));
        // The request has no idempotency key, so sending the same object again is a new charge
        // each time.
        var roll = new StoneRerollChargeRequest { instanceId = id };
        for (int i = 0; i < rolls; i++)
            Assert.True((await Change(account, "stoneRerollCharge", roll)).ok);
        // The new option must fit the next grade. One of grade 0 is refused in each row, and the
        // refusal must leave the stone as it was for the attempt that follows.
        Assert.NotEqual("", (await Promote(0)).error);
        StoneMutationResponse lifted = await Promote(3);
        StoneEntryFb stone = lifted.items[0];
        Assert.Equal(error, lifted.error);
        // Lifted, the stone has the next number and grade, the new option as its third, no rolls
        // and no locks. Refused, it keeps all of these, its rolls included.
        Assert.Equal(
            error.Length == 0 ? (5004, 3, 3, 0, false) : (5003, 2, options, rolls, true),
            (stone.itemId, stone.rarity, stone.subOptions.Count, stone.rerollCount, stone.optionLocks.Contains(true))
        );

        Task<StoneMutationResponse> Promote(int grade) =>
            Change(account, "stonePromote", new StonePromoteRequest { instanceId = id, newSubOption = Option(grade) });
    }

    [Theory]
    [InlineData("en", "Rare|40|30|30|–|–|–", "Charging speed|5|1–1.5|1.5–2.5|2.5–4|4–6|6–8|8–11")]
    [InlineData("ko", "영웅|–|40|40|20|–|–", "공격력 (고정치)|10|1|1|1–2|2|2–3|3–4")]
    public async Task Everybody_can_read_what_stones_roll(string language, string grades, string option)
    {
        await using OneAccount account = await OneAccount.Start();
        using HttpClient browser = account.Server.Host.GetTestClient();
        // Decoded first, so that Korean letters and dashes can be compared as text even if the
        // page writes them as entities.
        string page = WebUtility.HtmlDecode(
            await browser.GetStringAsync($"/odds?language={language}", TestContext.Current.CancellationToken)
        );
        foreach (string row in (string[])[grades, option])
        {
            // The first cell is the heading of the row and the others are its columns. The whole
            // row must match, so a changed order or an attribute on a cell would fail, too.
            string[] cells = row.Split('|');
            Assert.Contains(
                $"<tr><th>{cells[0]}</th><td>{string.Join("</td><td>", cells[1..])}</td></tr>",
                page,
                StringComparison.Ordinal
            );
        }
    }

    /// <summary>A developer's account with one stone, whose two options are as rare as itself.</summary>
    static async Task<OneAccount> StartWithTwoOptions()
    {
        // The account is handed over open. The caller has to dispose of it, as the tests do with
        // await using.
        OneAccount account = await OneAccount.StartAsDeveloper();
        await Add(account, Stone(2, options: 2));
        return account;
    }

    /// <summary>Enough for several rolls: adds one of the rarest stones and breaks it up.</summary>
    static async Task GiveShards(OneAccount account)
    {
        // The batch takes every loose stone of grade 5, so a test that wants to keep one must not
        // call this. The sum would then differ from 2500 and fail here.
        await Add(account, Stone(5));
        StoneMutationResponse broken = await Change(
            account,
            "stoneDisassembleBatch",
            new StoneDisassembleBatchRequest { rarities = [5] }
        );
        Assert.Equal(ShardsOfBest, broken.grantedShardCount);
    }

    /// <summary>
    /// Pays for the first stone in the list. The key decides whether this is a new roll or a
    /// repeated one.
    /// </summary>
    static async Task<StoneMutationResponse> PayForRoll(OneAccount account, string key, int locked) =>
        await Change(
            account,
            "stoneRerollCharge",
            new StoneRerollChargeRequest
            {
                instanceId = (await List(account))[0].instanceId,
                lockedCount = locked,
                idempotencyKey = key,
            }
        );

    /// <summary>
    /// Builds a stone that fits together: the number follows from the grade, and without a count it
    /// has as many options as its grade, but at least one. Grade 0 gives 5001 with one option,
    /// grade 2 gives 5003 with two. The change runs last, so it can spoil whatever was built.
    /// </summary>
    static StoneAddRequest Stone(int rarity, Action<StoneAddRequest>? change = null, int? options = null)
    {
        var stone = new StoneAddRequest
        {
            itemId = 5001 + rarity,
            rarity = rarity,
            subOptions = [.. Enumerable.Range(0, options ?? Math.Max(1, rarity)).Select(_ => Option(rarity))],
        };
        change?.Invoke(stone);
        return stone;
    }

    /// <summary>
    /// The value is looked up by grade, so that it is one that can be rolled: 2 for grade 3, for
    /// example. Grades run from 0 to 5, and others throw.
    /// </summary>
    static StoneSubOptionEntryFb Option(int grade) =>
        new()
        {
            optionKey = "attack",
            statType = (int)StatType.Attack,
            optionRarity = grade,
            value = _attack[grade],
        };

    /// <summary>
    /// Returns the error, empty on success, and the number of stones in the bag afterwards.
    /// </summary>
    static async Task<(string, int)> Add(OneAccount account, StoneAddRequest stone)
    {
        StoneMutationResponse answer = await Change(account, "stoneAdd", stone);
        return (answer.error, answer.items.Count);
    }

    static Task<StoneMutationResponse> Change(OneAccount account, string function, object asked) =>
        account.Ask<StoneMutationResponse>(function, asked);

    /// <summary>
    /// Asks the server anew each time, since ids and order may have changed.
    /// </summary>
    static async Task<List<StoneEntryFb>> List(OneAccount account) =>
        (await account.Ask<StoneStateResponse>("stoneGetState")).items;
}
