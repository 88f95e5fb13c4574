/*
 * Works out the most that one visit to the mine can yield and reports it to the server as found.
 * Dig spends all pickaxes in one request, clears one floor for each of them, and sums up the
 * grindstone and shards on the way. The sums go out only after the last floor, and both end up in
 * the bot's Earned, which the tests use as the ceiling for others.
 */
using Server;

/// <summary>The mine of the honest bot.</summary>
sealed class BotMine(HonestBot bot, Content content)
{
    /// <summary>With the best luck: each pickaxe sets off all bombs of a floor, and no rock is empty.</summary>
    public async Task Dig()
    {
        HiddenMineStateResponse mine = await bot.Player.Ask<HiddenMineStateResponse>(
            "stoneHiddenMineSeedIfEmpty",
            new HiddenMineSeedIfEmptyRequest()
        );
        int pickaxes = mine.goldenPickaxe,
            grindstone = 0,
            shards = 0;
        // The answer replaces the state, so the loop starts from the floor that the server names
        // after the spending.
        mine = await bot.Player.Ask<HiddenMineStateResponse>(
            "stoneHiddenMineSpendPickaxe",
            new HiddenMineSpendPickaxeRequest { amount = pickaxes, idempotencyKey = bot.Key("dig") }
        );
        int memberFrom = content
            .Get<Economy>(Economy.ResourceName)
            .memberships.Find(static one => one.id == Membership.Mining)
            .fromMineFloor;
        for (; pickaxes > 0; pickaxes--)
        {
            HiddenMineRewardRow floor = content
                .Get<StoneSettings>(StoneSettings.ResourceName)
                .HiddenMineRewards.GetRowForFloor(mine.floorProgress);
            // Counted before the floor is cleared, as clearing moves floorProgress on. With
            // memberFrom at 11, a progress of 9 gives 10 and single drops, and a progress of 10
            // gives 11 and double ones.
            int rocks = MineRules.DropsOnFloor * (mine.floorProgress + 1 >= memberFrom ? 2 : 1);
            grindstone += rocks * floor.InRock(ItemIDType.Grindstone);
            shards += rocks * floor.InRock(ItemIDType.StoneShard);
            mine = await bot.Player.Ask<HiddenMineStateResponse>(
                "stoneHiddenMineClearFloor",
                new HiddenMineClearFloorRequest
                {
                    expectedFloor = mine.floorProgress,
                    idempotencyKey = bot.Key("floor"),
                }
            );
            bot.Expect(mine.ok, mine.error);
        }
        await bot.Change("Grindstone", grindstone, MineRules.Found);
        // Booked by hand, because the grant below does not go through Change, which books the
        // grindstone by itself.
        bot.Add(HonestBot.AnyItem, shards);
        await bot.Player.Ask<InventoryResponse>(
            "gameInventoryGrantItems",
            new InventoryGrantRequest
            {
                grants = [new() { itemId = HonestBot.AnyItem, count = shards }],
                reason = MineRules.Found,
                idempotencyKey = bot.Key("shards"),
            }
        );
    }
}
