/*
 * Feeds answers of the server into the save and checks which values replace, join or leave alone
 * what the save already holds. The tests call the Apply methods of the save manager, mostly with
 * save: false, and then look at the server data. Some also look at the runtime inventory, which
 * mirrors part of it, or at the disk. Common rules are that negative amounts become 0, entries
 * without an id or a usable type are dropped, and lists handed in are not kept as they are.
 */
using Engine;
using Xunit;

public sealed class ServerStateTests : IDisposable
{
    readonly SavedGame _game = new SavedGame().Load();

    SaveLoadDataManager Save => _game.Save;
    ServerAuthorityData Server => _game.Save.Server;

    public void Dispose() => _game.Dispose();

    /// <summary>
    /// A null balance means that the server said nothing about it, so the old one stays. In the
    /// second call only crystal stones and phantasm stones are given: -3 is stored as 0, and 1
    /// replaces 5.
    /// </summary>
    [Fact]
    public void Balances_that_are_given_replace_and_the_others_stay()
    {
        Save.ApplyWalletServerCache(
            starGem: 9,
            crystalStones: 8,
            starSeed: 7,
            grindstone: 6,
            phantasmStone: 5,
            save: false
        );
        Save.ApplyWalletServerCache(null, -3, null, null, 1, save: true);
        // The run works with its own copies of these balances, so each change must reach both
        // places or the two would drift apart.
        SaveLoadDataManager.InventoryRuntime own = Save.Runtime.inventory;
        Assert.Equal(
            (9, 0, 7, 6, 1),
            (Server.starGem, Server.crystalStones, Server.starSeed, Server.grindstone, Server.phantasmStone)
        );
        Assert.Equal((0, 7, 6, 1), (own.crystalStones, own.starSeed, own.grindstone, own.phantasmStone));
        Assert.Equal(7, _game.OnDisk().server.starSeed);
    }

    /// <summary>
    /// The answer is the new balance, or -1 when the change is refused and nothing is altered.
    /// Taking 5 of 3 is refused, taking 3 leaves 0, and a huge gain stops at int.MaxValue instead
    /// of wrapping round. Field names must match in case, and starGem is not one of the
    /// consumables.
    /// </summary>
    [Theory]
    [InlineData("chocolate", -5, -1, 3)]
    [InlineData("Chocolate", 1, -1, 3)]
    [InlineData("starGem", 1, -1, 3)]
    [InlineData("chocolate", -3, 0, 0)]
    [InlineData("chocolate", int.MaxValue, int.MaxValue, int.MaxValue)]
    public void Nobody_eats_more_than_there_is(string field, int delta, int answer, int left)
    {
        Server.chocolate = 3;
        Assert.Equal(answer, Save.ApplyConsumablePersistentLocalDelta(field, delta));
        Assert.Equal(left, Server.chocolate);
    }

    [Fact]
    public void The_server_replaces_what_is_known_of_a_season_of_gifts()
    {
        // Two entries share the id "b" to show that only the first is updated. The empty id is
        // ignored, and the unknown "c" is added at the end.
        Server.dailyGiftSeasons = [new() { seasonId = "a" }, new() { seasonId = "b" }, new() { seasonId = "b" }];
        List<int> claimed = [1, 2];
        Save.ApplyDailyGiftServerCache("b", 3, null, claimed, save: false);
        Save.ApplyDailyGiftServerCache("", 9, null, null, save: false);
        Save.ApplyDailyGiftServerCache("c", 4, "today", null, save: false);
        // Emptying the caller's list must not empty the season, which still counts two claimed
        // gifts. This proves that the numbers were copied.
        claimed.Clear();
        Assert.Equal(
            [("a", 0, 0), ("b", 3, 2), ("b", 0, 0), ("c", 4, 0)],
            Server.dailyGiftSeasons.Select(season => (season.seasonId, season.currentDay, season.claimedIndices.Count))
        );
        // The getter hands out the stored season itself, and for a duplicate id the first one, the
        // same that an update changes.
        Assert.Same(Server.dailyGiftSeasons[1], Save.GetDailyGiftStateForSeason("b"));
    }

    [Fact]
    public void Quests_that_cannot_be_are_left_out_or_put_right()
    {
        // Progress of -4 is raised to 0, and the entry with an empty quest id is left out, so one
        // quest remains.
        Save.ApplyDailyQuestServerCache(
            "today",
            ["x"],
            new Dictionary<string, int> { ["x"] = -4, [""] = 1 },
            null,
            milestoneClaimed: true,
            save: false
        );
        Assert.Equal(
            ("x", 0),
            (Server.dailyQuestProgressList.Single().questId, Server.dailyQuestProgressList[0].progress)
        );
    }

    /// <summary>
    /// Definitions and claims are cleaned on the way in. The definition without an id is dropped, a
    /// blank catalog id becomes "default", and a score of 25,000 gives nameplate tier 9, the same
    /// tier as 23,456 in the repair tests.
    /// </summary>
    [Fact]
    public void Achievements_are_kept_as_clean_copies()
    {
        var definition = new AchievementDefinitionEntry
        {
            achievementId = "hunter",
            tiers =
            [
                new()
                {
                    // Tiers count from 1 and need a target of at least 1, so both zeros become 1.
                    // The reward of -1 becomes 0.
                    tierOrder = 0,
                    targetValue = 0,
                    reward = new() { amount = -1 },
                },
            ],
        };
        Save.ApplyAchievementServerCache(
            new AchievementSaveData
            {
                catalogId = " ",
                definitionEntries = [definition, new()],
                claimStates =
                [
                    new() { achievementId = "hunter" },
                    new()
                    {
                        achievementId = "hunter",
                        tierOrder = 2,
                        claimedAtTicks = -1,
                    },
                ],
                achievementScore = 25_000,
            },
            save: false
        );
        AchievementTierDefinitionEntry tier = Server.achievementDefinitionEntries.Single().tiers.Single();
        Assert.Equal(
            ("default", 1, 1, 0, 9),
            (
                Server.achievementCatalogId,
                tier.tierOrder,
                tier.targetValue,
                tier.reward?.amount,
                Server.achievementNameplateTier
            )
        );
        // The first claim names no tier and is dropped. The second stays, with its negative time
        // raised to 0.
        Assert.Equal(
            (2, 0L),
            (Server.achievementClaimStates.Single().tierOrder, Server.achievementClaimStates[0].claimedAtTicks)
        );
        // The save keeps its own copy, so a later change to the caller's definition cannot reach
        // it.
        Assert.NotSame(definition, Server.achievementDefinitionEntries[0]);
    }

    [Fact]
    public void New_equipment_is_on_the_disk_at_once_and_in_the_run()
    {
        Save.ApplyEquipmentServerCache([new() { itemId = 3001 }], save: true);
        // The two lists are separate but hold the same items. A change to an item shows in both,
        // while adding to or removing from one list does not affect the other.
        Assert.Same(Server.equipment[0], Save.Runtime.inventory.equipment[0]);
        Assert.NotSame(Server.equipment, Save.Runtime.inventory.equipment);
        Assert.True(_game.Finish());
        Assert.Equal(3001, _game.OnDisk().server.equipment.Single().itemId);
    }

    /// <summary>
    /// Grants only accumulate. The server's answer mentions just the 5000 pack, and the 600 pack
    /// marked earlier stays granted. The id with capitals marks nothing, so the 20 pack is still
    /// open, and an empty id answers false.
    /// </summary>
    [Fact]
    public void A_bonus_for_a_first_purchase_is_never_given_back()
    {
        Save.MarkShineCrystalFirstPurchaseTierGranted("shinecrystal_600", save: false);
        Save.MarkShineCrystalFirstPurchaseTierGranted("ShineCrystal_20", save: false);
        Save.ApplyShineCrystalFirstPurchaseTierStateFromServerResponse(
            new() { HasPurchasedShineCrystal5000 = true },
            setSyncTimestamp: true,
            save: false
        );
        Assert.Equal(
            ["shinecrystal_600", "shinecrystal_5000"],
            new[]
            {
                "shinecrystal_20",
                "shinecrystal_120",
                "shinecrystal_600",
                "shinecrystal_1200",
                "shinecrystal_2000",
                "shinecrystal_5000",
                "",
            }.Where(Save.IsShineCrystalFirstPurchaseTierAlreadyGranted)
        );
    }

    /// <summary>Otherwise its card would promise twice the gems for ever, and the store would give them once.</summary>
    [Fact]
    public void Each_pack_of_gems_remembers_its_bonus() =>
        Assert.All(FixedProducts.Packs.Where(static pack => pack.HasBonus), pack =>
        {
            // The packs come from the product list, so a new pack with a bonus fails here until
            // the save knows its id.
            Save.MarkShineCrystalFirstPurchaseTierGranted(pack.Product, save: false);
            Assert.True(Save.IsShineCrystalFirstPurchaseTierAlreadyGranted(pack.Product));
        });

    [Fact]
    public void First_purchases_are_asked_for_again_after_a_while_or_when_the_clock_was_wrong()
    {
        // Before the first sync even the longest allowed age doesn't prevent a fetch, because
        // there is no earlier answer to rely on.
        Assert.True(Save.ShouldFetchShineCrystalFirstPurchaseStateFromNetwork(TimeSpan.MaxValue));
        Save.ApplyShineCrystalFirstPurchaseTierStateFromServerResponse(new(), setSyncTimestamp: true, save: false);
        Assert.False(Save.ShouldFetchShineCrystalFirstPurchaseStateFromNetwork(TimeSpan.FromMinutes(5)));
        // One second of game steps makes the answer older than the half second allowed in the next
        // check.
        _game.Step(1);
        Assert.True(Save.ShouldFetchShineCrystalFirstPurchaseStateFromNetwork(TimeSpan.FromSeconds(0.5)));
        // A sync time in the future comes from a wrong clock. Without this case the state would
        // count as fresh until that time was reached.
        Save.Server.shineCrystalFirstPurchaseStateLastSyncUtcTicks = DateTime.MaxValue.Ticks;
        Assert.True(Save.ShouldFetchShineCrystalFirstPurchaseStateFromNetwork(TimeSpan.FromMinutes(5)));
    }

    [Fact]
    public void What_the_karma_shop_sold_comes_from_the_server()
    {
        // Added before the snapshot arrives, since applying it reports item counts through this
        // manager's event.
        var items = new SceneObject("Items").Add<ItemManager>();
        List<(ItemIDType, int)> told = [];
        items.OnItemCountChanged += (item, count) => told.Add((item, count));
        // These starting values show what a snapshot does to earlier state. The blessings keep
        // their order, the Range level stays although the snapshot doesn't mention it, and the old
        // gold grant is replaced.
        Server.unlockedBlessingItemIds = [1002, 1001];
        Server.permanentLevels =
        [
            new() { type = KarmaShopStatType.Hp, level = 1 },
            new() { type = KarmaShopStatType.Range, level = 4 },
        ];
        Server.pendingGrants = [new() { type = KarmaShopConsumableType.Gold, quantity = 1 }];

        // Fields may come in two spellings, such as type and Type. "hp" and "HP" name one stat,
        // which ends as a single entry at level 3; "None" and "unknown" are skipped. Blessing
        // unlocks travel in the same list: 1044 is added despite its lower case, 1045 has no level
        // and is not, and 1001 is already there and is not repeated.
        Save.ApplyPersistentAuthoritySnapshot(
            new()
            {
                crystalFragments = 5,
                chocolate = -2,
                permanentLevels =
                [
                    new() { type = "hp", level = 2 },
                    new() { Type = "HP", Level = 3 },
                    new() { type = "None", level = 3 },
                    new() { type = "unknown", level = 3 },
                    new() { type = "blessunlock_1044", level = 1 },
                    new() { type = "BlessUnlock_1045" },
                    new() { type = "BlessUnlock_1001", level = 1 },
                ],
                PendingGrants = [new() { grantId = "g", type = "key" }, new() { type = "" }],
            },
            save: false
        );
        Assert.Equal([("HP", 3), (null, 4)], Server.permanentLevels.Select(level => (level.id, level.level)));
        Assert.Equal([1002, 1001, 1044], Server.unlockedBlessingItemIds);
        // A grant without a quantity counts as 1, and the one with an empty type is dropped.
        Assert.Equal(
            ("g", KarmaShopConsumableType.Key, 1),
            (Server.pendingGrants.Single().grantId, Server.pendingGrants[0].type, Server.pendingGrants[0].quantity)
        );
        Assert.Equal((5, 0), (Save.Runtime.inventory.crystalFragments, Server.chocolate));
        // One event comes for each item of the collection, and the crystal fragments are reported
        // first with their new count.
        Assert.Equal(
            (AccountItems.In(ItemPlace.Collection).Count(), (ItemIDType.CrystalFragment, 5)),
            (told.Count, told[0])
        );

        // Pending grants are replaced as a whole, so a snapshot without any empties the list.
        // Otherwise a grant already settled would stay pending.
        Save.ApplyPersistentAuthoritySnapshot(new(), save: false);
        Assert.Empty(Server.pendingGrants);
    }
}
