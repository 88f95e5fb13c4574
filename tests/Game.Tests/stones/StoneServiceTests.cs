/*
 * Checks how StoneService turns what the server says of stones into save data and results. The
 * first two tests pass entries straight to MapFirebaseEntries, and the second carries the mapped
 * list on through the bag into the save. The other two put an InstantServer with one fixed answer
 * behind the stone client, so they cover the whole way from the JSON to what the caller gets.
 */
using OutGame.Backend;
using Xunit;

public sealed class StoneServiceTests
{
    [Fact]
    public void What_the_server_tells_becomes_what_the_save_keeps()
    {
        // An entry without an instanceId is dropped, so four entries give three stones.
        List<StoneSaveData> mapped = StoneService.MapFirebaseEntries([
            new()
            {
                // Only the slot decides whether a stone is worn: "a" claims to be equipped but
                // names no slot and comes out as -1 and False, while slot 1 makes "b" equipped
                // without the flag. Slot 3 of "c" is refused and becomes -1. A reroll count of -4
                // is raised to 0, and the locks are cut or filled up to five.
                instanceId = "a",
                isEquipped = true,
                rerollCount = -4,
                optionLocks = [true, true, true, true, true, true, true],
            },
            new() { itemId = 5001 },
            new()
            {
                instanceId = "b",
                equipSlotIndex = 1,
                optionLocks = [true, true],
            },
            new() { instanceId = "c", equipSlotIndex = 3 },
        ]);
        Assert.Equal(
            ["a -1 False 0 5/5", "b 1 True 0 2/5", "c -1 False 0 0/5"],
            mapped.Select(static stone =>
                $"{stone.instanceId} {stone.equipSlotIndex} {stone.isEquipped} {stone.rerollCount} "
                + $"{stone.optionLocks.Count(static isLocked => isLocked)}/{stone.optionLocks.Length}"
            )
        );
        Assert.Empty(StoneService.MapFirebaseEntries(null));
        Assert.Equal(5, StoneService.NormalizeOptionLocksArray(null).Length);
    }

    /// <summary>What is forgotten on the way would be 0 or false for the player.</summary>
    [Fact]
    public void All_that_the_server_says_of_a_stone_reaches_the_save_and_the_bag()
    {
        using StoneGame game = new();
        // Each value must differ from that of a new record, or AssertFull fails. That includes
        // slot 0, which is a real slot and not the default.
        var sent = new StoneEntryFb
        {
            instanceId = "a",
            itemId = StonePromotion.ItemIdOf(ItemRarity.Rare),
            rarity = (int)ItemRarity.Rare,
            equipSlotIndex = 0,
            isEquipped = true,
            isProtected = true,
            rerollCount = 4,
            optionLocks = [true],
            subOptions =
            [
                new()
                {
                    optionKey = "a",
                    statType = 1,
                    modifierType = 1,
                    optionRarity = 1,
                    value = 2,
                },
            ],
        };
        AssertFull(sent);
        AssertFull(sent.subOptions[0]);
        List<StoneSaveData> mapped = StoneService.MapFirebaseEntries([sent]);
        AssertFull(mapped[0]);
        AssertFull(mapped[0].subOptions[0]);
        // Written from the stone in the bag.
        game.Stones.ApplyServerList(mapped, save: true, markNewInventoryPin: false);
        List<StoneSaveData> saved = game.Driver.Find<SaveLoadDataManager>().Server.stones;
        // The save must hold a record of its own that is equal in all values, which shows that the
        // stone went through the bag.
        Assert.NotSame(mapped[0], saved.Single());
        Assert.Equivalent(mapped, saved, strict: true);

        // Goes over the public fields by reflection, so a field that is added later fails here
        // until it is filled in above and mapped.
        static void AssertFull<T>(T record)
            where T : new() =>
            Assert.All(typeof(T).GetFields(), field =>
                Assert.NotEqual(field.GetValue(new T()), field.GetValue(record))
            );
    }

    /// <summary>
    /// A refusal can sit inside an accepted answer or be the answer itself. Without a code the
    /// first gives ERR_PROMOTE_REJECTED and the second the HTTP status, such as HTTP_412.
    /// </summary>
    [Theory]
    [InlineData("""{"ok":true,"data":{"ok":false,"error":""}}""", 200, "ERR_PROMOTE_REJECTED")]
    [InlineData(
        """{"ok":true,"data":{"ok":false,"error":"ERR_PROMOTE_NOT_READY","items":[]}}""",
        200,
        "ERR_PROMOTE_NOT_READY"
    )]
    [InlineData("""{"ok":false,"error":{"code":""}}""", 412, "HTTP_412")]
    [InlineData("""{"ok":false,"error":{"code":"FAILED_PRECONDITION"}}""", 412, "FAILED_PRECONDITION")]
    public void A_refused_promotion_says_why(string answer, int status, string reason)
    {
        using GameDriver driver = GameDriver.Start("dim");
        driver.SignIn("somebody");
        BackendClients.SetStone(new FirebaseStoneBackendClient(new InstantServer { Usual = answer, Status = status }));
        List<string> reasons = [];
        Assert.Null(driver.Ask(_ => StoneService.PromoteAsync("a", new(), reasons.Add)));
        Assert.Equal([reason], reasons);
    }

    /// <summary>
    /// A refusal that brings the shard count is handed back as rejected with cost 0, though the
    /// answer says 50. A bare refusal gives null, which the comparison below reads as null, 0 and
    /// 0.
    /// </summary>
    [Theory]
    [InlineData("""{"ok":false,"error":"no","items":[],"stoneShardFinalCount":7,"costCharged":50}""", true, 7, 0)]
    [InlineData("""{"ok":true,"items":[],"stoneShardFinalCount":7,"costCharged":50}""", false, 7, 50)]
    [InlineData("""{"ok":false,"error":"no"}""", null, 0, 0)]
    public void Only_a_refused_charge_comes_back(string answer, bool? isRejected, int shards, int cost)
    {
        using GameDriver driver = GameDriver.Start("dim");
        driver.SignIn("somebody");
        var server = new InstantServer { Usual = $$"""{"ok":true,"data":{{answer}}}""" };
        BackendClients.SetStone(new FirebaseStoneBackendClient(server));
        StoneService.StoneRerollChargeResult? charged = driver.Ask(static _ =>
            StoneService.RerollChargeAsync("a", 1, "key")
        );
        Assert.Equal(
            (isRejected, shards, cost),
            (charged?.Rejected, charged?.StoneShardFinalCount ?? 0, charged?.CostCharged ?? 0)
        );
        // Single also proves that the charge was sent just once, with the caller's own key.
        Assert.Equal("""{"instanceId":"a","lockedCount":1,"idempotencyKey":"key"}""", server.Requests.Single().Body);
    }
}
