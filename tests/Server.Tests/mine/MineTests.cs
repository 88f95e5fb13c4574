using Xunit;

public sealed class MineTests
{
    [Fact]
    public async Task Pickaxes_come_back_and_floors_count_once_whatever_a_device_claims()
    {
        await using OneAccount account = await OneAccount.Start();
        Assert.Equal((true, false, 0, 60), await State(account, "stoneHiddenMineGetState"));
        // What the device says of an earlier mine is no reason to give it.
        var earlier = new HiddenMineSeedIfEmptyRequest
        {
            floorProgress = 900,
            goldenPickaxe = 7,
            idempotencyKey = "seed",
        };
        Assert.Equal((true, true, 0, 60), await State(account, "stoneHiddenMineSeedIfEmpty", earlier));
        Assert.Equal((true, true, 0, 55), await Spend(5, "a"));
        Assert.Equal((true, true, 0, 55), await Spend(5, "a"));
        Assert.Equal((false, true, 0, 55), await Spend(56, "b"));
        account.Wait(1250 / 60d);
        HiddenMineStateResponse later = await account.Ask<HiddenMineStateResponse>("stoneHiddenMineGetState");
        Assert.Equal((57, 550), (later.goldenPickaxe, later.goldenPickaxeRegenTimer));
        Assert.Equal((false, true, 0, 57), await Clear(1));
        Assert.Equal((true, true, 1, 57), await Clear(0));
        // Refused before, it may be right now; and a repeated wish is told how things stand.
        Assert.Equal((true, true, 2, 57), await Clear(1));
        Assert.Equal((true, true, 2, 57), await Clear(0));
        account.Wait(3 * 24 * 60);
        Assert.Equal((true, true, 2, 60), await State(account, "stoneHiddenMineGetState"));
        Assert.False(
            (await State(account, "stoneHiddenMineGrantPickaxe", new HiddenMineGrantPickaxeRequest { amount = 5 })).Ok
        );
        Assert.False(
            (await State(account, "stoneHiddenMineAdvanceFloor", new HiddenMineAdvanceFloorRequest { amount = 30 })).Ok
        );
        await account.Server.MarkDeveloper(account.Player.Identity.uid);
        Assert.Equal(
            (true, true, 28, 60),
            await State(account, "stoneHiddenMineAdvanceFloor", new HiddenMineAdvanceFloorRequest { amount = 26 })
        );
        // Whoever comes down to the thirtieth floor is a member for a while.
        Assert.False(await IsMember());
        await State(account, "stoneHiddenMineClearFloor", new HiddenMineClearFloorRequest { expectedFloor = 28 });
        Assert.True(await IsMember());

        Task<(bool Ok, bool, int, int)> Spend(int pickaxes, string key) =>
            State(
                account,
                "stoneHiddenMineSpendPickaxe",
                new HiddenMineSpendPickaxeRequest { amount = pickaxes, idempotencyKey = key }
            );

        Task<(bool Ok, bool, int, int)> Clear(int floor) =>
            State(
                account,
                "stoneHiddenMineClearFloor",
                new HiddenMineClearFloorRequest { expectedFloor = floor, idempotencyKey = $"hm:clear:f{floor}" }
            );

        async Task<bool> IsMember() =>
            (
                await account.Ask<IapRestoreEntitlementsResponse>(
                    "iapRestoreEntitlements",
                    new IapRestoreEntitlementsRequest()
                )
            ).entitlements.Exists(static one => one.entitlementId == "membership_mining");
    }

    [Fact]
    public async Task Rocks_hold_no_more_than_lies_down_to_the_floor_that_he_digs()
    {
        const int InRock = 5;
        await using OneAccount account = await OneAccount.Start();
        Assert.True(await Find(account, 34 * InRock));
        Assert.False(await Find(account, InRock));
        await State(
            account,
            "stoneHiddenMineClearFloor",
            new HiddenMineClearFloorRequest { idempotencyKey = "hm:clear:f0" }
        );
        Assert.True(await Find(account, InRock));
    }

    /// <summary>In whatever order they are told.</summary>
    [Fact]
    public async Task Nobody_digs_more_floors_than_he_had_pickaxes_for()
    {
        await using OneAccount account = await OneAccount.Start();
        Assert.Equal(60, await Dig());
        Assert.True(await Find(account, 34 * 555));
        Assert.False(await Find(account, 1));
        // Whoever keeps them gets no new ones.
        account.Wait(24 * 60);
        Assert.Equal(60, await Dig());
        await State(
            account,
            "stoneHiddenMineSpendPickaxe",
            new HiddenMineSpendPickaxeRequest { amount = 60, idempotencyKey = "all" }
        );
        Assert.Equal(60, await Dig());
        account.Wait(20);
        Assert.Equal(62, await Dig());

        async Task<int> Dig()
        {
            (bool Ok, bool, int Floors, int) told = await State(account, "stoneHiddenMineGetState");
            for (; told.Ok && told.Floors < 100; )
                told = await State(
                    account,
                    "stoneHiddenMineClearFloor",
                    new HiddenMineClearFloorRequest { expectedFloor = told.Floors }
                );
            return told.Floors;
        }
    }

    static async Task<bool> Find(OneAccount account, int shards)
    {
        try
        {
            await account.Ask<InventoryResponse>(
                "gameInventoryGrantItems",
                new InventoryGrantRequest
                {
                    grants = [new() { itemId = "stone_shard", count = shards }],
                    reason = "HiddenMine_NormalRock",
                    idempotencyKey = $"{Guid.NewGuid()}",
                }
            );
        }
        catch (InvalidOperationException)
        {
            return false;
        }
        return true;
    }

    static async Task<(bool Ok, bool Seeded, int Floors, int Pickaxes)> State(
        OneAccount account,
        string function,
        object? asked = null
    )
    {
        HiddenMineStateResponse told = await account.Ask<HiddenMineStateResponse>(function, asked);
        return (told.ok, told.seeded, told.floorProgress, told.goldenPickaxe);
    }
}
