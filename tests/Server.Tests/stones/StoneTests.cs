using Microsoft.AspNetCore.TestHost;
using Xunit;

public sealed class StoneTests
{
    /// <summary>How much attack an option of each grade can have rolled.</summary>
    static readonly IReadOnlyList<float> _attack = [1, 1, 2, 2, 3, 3];

    [Fact]
    public async Task Each_floor_of_the_mine_holds_one_stone_and_only_one_that_can_be()
    {
        await using OneAccount account = await OneAccount.Start();
        // Stones as rare as the first one lie deeper.
        Assert.Equal(("PERMISSION_DENIED", 0), await Add(account, Stone(3)));
        Assert.Equal(("", 1), await Add(account, Stone(2)));
        Assert.Equal(("PERMISSION_DENIED", 1), await Add(account, Stone(2)));
        await account.Ask<HiddenMineStateResponse>("stoneHiddenMineClearFloor", new HiddenMineClearFloorRequest());
        Assert.Equal(("", 2), await Add(account, Stone(0)));
        await account.Server.MarkDeveloper(account.Player.Identity.uid);
        await Change(account, "stoneDisassembleBatch", new StoneDisassembleBatchRequest { rarities = [0] });
        Assert.Equal(("ERR_INVALID_ITEM", 1), await Add(account, Stone(2, stone => stone.itemId = 5004)));
        Action<StoneAddRequest>[] lies =
        [
            static stone => stone.subOptions.Add(Option(2)),
            static stone => stone.subOptions[0] = Option(3),
            static stone => stone.subOptions[0].value = 1.5f,
            static stone => stone.subOptions[0].value = float.MaxValue,
            static stone => stone.subOptions[0].modifierType = 1,
            static stone => stone.subOptions[0].optionKey = "luck",
        ];
        foreach (Action<StoneAddRequest> lie in lies)
            Assert.Equal(("ERR_INVALID_OPTION", 1), await Add(account, Stone(2, lie)));
        // Stones that only the device knows count for nothing.
        var own = new StoneSeedIfEmptyRequest
        {
            items =
            [
                new()
                {
                    instanceId = "a",
                    itemId = 5006,
                    rarity = 5,
                },
            ],
        };
        Assert.Single((await account.Ask<StoneMutationResponse>("stoneSeedIfEmpty", own)).items);
    }

    [Fact]
    public async Task A_bag_holds_300_and_has_room_again_when_some_are_broken_up()
    {
        await using OneAccount account = await OneAccount.StartAsDeveloper();
        for (int i = 0; i < 300; i++)
            await Add(account, Stone(i < 299 ? 0 : 1));
        StoneAddRequest last = Stone(1, static stone => stone.idempotencyKey = "last");
        Assert.Equal(("ERR_INVENTORY_FULL", 300), await Add(account, last));
        StoneEntryFb kept = (await List(account))[0],
            set = (await List(account))[1];
        await Change(
            account,
            "stoneSetProtected",
            new StoneSetProtectedRequest { instanceId = kept.instanceId, isProtected = true }
        );
        await Change(account, "stoneEquip", new StoneEquipRequest { instanceId = set.instanceId, slotIndex = 2 });
        Assert.Equal("ERR_STONE_PROTECTED", await BreakUp(kept));
        Assert.Equal("ERR_STONE_EQUIPPED", await BreakUp(set));
        StoneMutationResponse broken = await Change(
            account,
            "stoneDisassembleBatch",
            new StoneDisassembleBatchRequest { rarities = [0, 3], idempotencyKey = "all" }
        );
        Assert.Equal(
            (297, 2970, 2970, 3),
            (broken.removedCount, broken.grantedShardCount, broken.stoneShardFinalCount, broken.items.Count)
        );
        Assert.Equal(("", 4), await Add(account, last));
        StoneMutationResponse again = await Change(
            account,
            "stoneDisassembleBatch",
            new StoneDisassembleBatchRequest { rarities = [0, 3], idempotencyKey = "all" }
        );
        Assert.Equal((true, 2970, 4), (again.idempotent, again.stoneShardFinalCount, again.items.Count));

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
        List<string> ids = (await List(account)).ConvertAll(static stone => stone.instanceId);
        Assert.Equal("0/0 1 2", await Put(0, 0));
        Assert.Equal("0/1 1 2", await Put(0, 1));
        Assert.Equal("1/1 2 0", await Put(1, 1));
        Assert.Equal("1/1 2 0", await Put(2, 3));
        Assert.Equal(
            "2 0 1",
            Text(await Change(account, "stoneUnequip", new StoneUnequipRequest { instanceId = ids[1] }))
        );

        async Task<string> Put(int stone, int slot) =>
            Text(
                await Change(account, "stoneEquip", new StoneEquipRequest { instanceId = ids[stone], slotIndex = slot })
            );
        static string Text(StoneMutationResponse answer) =>
            string.Join(
                ' ',
                answer.items.Select(static stone =>
                    $"{stone.rarity}{(stone.isEquipped ? $"/{stone.equipSlotIndex}" : "")}"
                )
            );
    }

    [Fact]
    public async Task A_roll_is_paid_once_and_taken_once_and_leaves_what_is_locked()
    {
        await using OneAccount account = await OneAccount.StartAsDeveloper();
        await Add(account, Stone(5));
        await Add(account, Stone(2, static stone => stone.subOptions.Add(Option(2)), options: 1));
        string id = (await List(account))[1].instanceId;
        Assert.Equal("ERR_NOT_ENOUGH_CURRENCY", (await Charge("first", 1)).error);
        await Change(
            account,
            "stoneDisassemble",
            new StoneDisassembleRequest { instanceId = (await List(account))[0].instanceId }
        );
        Assert.Equal("ERR_REROLL_NOT_CHARGED", (await Apply("free", [true, false], Option(2), Option(0))).error);
        StoneMutationResponse paid = await Charge("first", 1);
        Assert.Equal(
            (true, 300, 2200, 1),
            (paid.ok, paid.costCharged, paid.stoneShardFinalCount, paid.items[0].rerollCount)
        );
        StoneMutationResponse again = await Charge("first", 1);
        Assert.Equal(
            (true, 300, 2200, 1),
            (again.idempotent, again.costCharged, again.stoneShardFinalCount, again.items[0].rerollCount)
        );
        Assert.Equal("ERR_INVALID_LOCK", (await Charge("second", 2)).error);
        Assert.Equal("ERR_INVALID_LOCK", (await Apply("a", [false, false], Option(0), Option(0))).error);
        Assert.Equal("ERR_INVALID_OPTION", (await Apply("a", [true, false], Option(0), Option(0))).error);
        Assert.Equal("ERR_INVALID_OPTION", (await Apply("a", [true, false], Option(2), Option(5))).error);
        Assert.Equal(
            "2 0",
            string.Join(
                ' ',
                (await Apply("a", [true, false], Option(2), Option(0)))
                    .items[0]
                    .subOptions.Select(static option => option.optionRarity)
            )
        );
        Assert.True((await Apply("a", [true, false], Option(2), Option(0))).idempotent);
        Assert.Equal("ERR_REROLL_NOT_CHARGED", (await Apply("b", [true, false], Option(2), Option(1))).error);

        Task<StoneMutationResponse> Charge(string key, int locked) =>
            Change(
                account,
                "stoneRerollCharge",
                new StoneRerollChargeRequest
                {
                    instanceId = id,
                    lockedCount = locked,
                    idempotencyKey = key,
                }
            );
        Task<StoneMutationResponse> Apply(string key, List<bool> mask, params StoneSubOptionEntryFb[] options) =>
            Change(
                account,
                "stoneRerollApply",
                new StoneRerollApplyRequest
                {
                    instanceId = id,
                    lockedMask = mask,
                    subOptions = [.. options],
                    idempotencyKey = key,
                }
            );
    }

    [Theory, InlineData(0, ""), InlineData(1, "ERR_INVALID_LOCK")]
    public async Task Nobody_pays_for_a_roll_that_leaves_all_as_it_is(int locked, string error)
    {
        await using OneAccount account = await OneAccount.StartAsDeveloper();
        await Add(account, Stone(5));
        await Change(account, "stoneDisassembleBatch", new StoneDisassembleBatchRequest { rarities = [5] });
        await Add(account, Stone(0));
        var roll = new StoneRerollChargeRequest
        {
            instanceId = (await List(account))[0].instanceId,
            lockedCount = locked,
        };
        Assert.Equal(error, (await Change(account, "stoneRerollCharge", roll)).error);
    }

    [Theory]
    [InlineData(11, 2, "ERR_PROMOTE_NOT_READY")]
    [InlineData(12, 1, "ERR_PROMOTE_NOT_READY")]
    [InlineData(12, 2, "")]
    public async Task A_stone_is_lifted_after_enough_rolls_with_all_its_options(int rolls, int options, string error)
    {
        await using OneAccount account = await OneAccount.StartAsDeveloper();
        for (int i = 0; i < 2; i++)
            await Add(account, Stone(5));
        await Change(account, "stoneDisassembleBatch", new StoneDisassembleBatchRequest { rarities = [5] });
        await Add(account, Stone(2, options: options));
        string id = (await List(account))[0].instanceId;
        await Change(
            account,
            "stoneSetOptionLocks",
            new StoneSetOptionLocksRequest { instanceId = id, optionLocks = [true, true, true] }
        );
        Assert.Equal(options, (await List(account))[0].optionLocks.Count(static isLocked => isLocked));
        var roll = new StoneRerollChargeRequest { instanceId = id };
        for (int i = 0; i < rolls; i++)
            Assert.True((await Change(account, "stoneRerollCharge", roll)).ok);
        Assert.NotEqual("", (await Promote(0)).error);
        StoneMutationResponse lifted = await Promote(3);
        StoneEntryFb stone = lifted.items[0];
        Assert.Equal(error, lifted.error);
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
        string page = System.Net.WebUtility.HtmlDecode(
            await browser.GetStringAsync($"/odds?language={language}", TestContext.Current.CancellationToken)
        );
        foreach (string row in (string[])[grades, option])
        {
            string[] cells = row.Split('|');
            Assert.Contains(
                $"<tr><th>{cells[0]}</th><td>{string.Join("</td><td>", cells[1..])}</td></tr>",
                page,
                StringComparison.Ordinal
            );
        }
    }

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

    static StoneSubOptionEntryFb Option(int grade) =>
        new()
        {
            optionKey = "attack",
            statType = (int)StatType.Attack,
            optionRarity = grade,
            value = _attack[grade],
        };

    static async Task<(string, int)> Add(OneAccount account, StoneAddRequest stone)
    {
        StoneMutationResponse answer = await Change(account, "stoneAdd", stone);
        return (answer.error, answer.items.Count);
    }

    static Task<StoneMutationResponse> Change(OneAccount account, string function, object asked) =>
        account.Ask<StoneMutationResponse>(function, asked);

    static async Task<List<StoneEntryFb>> List(OneAccount account) =>
        (await account.Ask<StoneStateResponse>("stoneGetState")).items;
}
