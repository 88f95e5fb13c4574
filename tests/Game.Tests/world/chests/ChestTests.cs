/*
 * Opens chests in small rooms and follows the price, the things that fall out and the blessing of
 * the golden ones. Open places a chest above the hero, enters and steps once; then W touches the
 * chest, and time decides how far the opening has come. The key is paid and the reward recorded
 * first, and things appear a moment later, which is what the tests of interruption and saving rely
 * on. Lying reads the floor, and Things sums up floor and purse for comparison. The last tests
 * check which cells may receive things.
 */
using System.Numerics;
using Engine;
using Xunit;

public sealed class ChestTests
{
    [Fact]
    public void A_chest_asks_for_a_key_and_pays_for_it_once()
    {
        using RunRoom room = Open("chest", keys: 0);
        room.Driver.Press(Key.W);
        Assert.Equal(("UI_Error", true), (room.Driver.NewestSound, ShowsPrice(room)));
        room.Driver.Run(1);
        // A refused chest leaves no trace: nothing falls and no reward is noted as pending.
        Assert.Equal((0, 0), (Lying(room).Length, room.Record.pendingRewardObjectKeys.Count));
        room.Save.Runtime.inventory.keys = 2;
        room.Driver.Press(Key.W);
        room.Driver.Run(0.2f);
        // After 0.2 seconds one of two keys is gone and the reward is noted, but nothing lies on
        // the floor yet. The note bridges this gap, in which a closed game would otherwise lose
        // the key for nothing.
        Assert.Equal(
            (1, 0, 1, false),
            (
                room.Save.Runtime.inventory.keys,
                Lying(room).Length,
                room.Record.pendingRewardObjectKeys.Count,
                ShowsPrice(room)
            )
        );
        room.Driver.Run(0.2f);
        Assert.NotEmpty(Lying(room));
        room.Driver.Run(2);
        room.Driver.Press(Key.W);
        room.Driver.Run(1);
        // The second touch costs no key, and the pending note is gone once the reward is out.
        Assert.Equal((1, 0), (room.Save.Runtime.inventory.keys, room.Record.pendingRewardObjectKeys.Count));
        Assert.False(room.Board.IsOpen);
    }

    [Fact]
    public void A_special_chest_is_free_and_a_golden_one_holds_a_blessing()
    {
        using (RunRoom room = Open("special-chest", keys: 0))
        {
            Assert.False(ShowsPrice(room));
            room.Driver.Press(Key.W);
            room.Driver.Run(0.5f);
            Assert.Equal(3, Lying(room).Length);
        }
        using (RunRoom room = Open("golden-chest", keys: 1))
        {
            room.Driver.Press(Key.W);
            room.Lay(4);
            Assert.Single(room.Hero.currentPlayerBlesses.MyArtifacts);
            // The blessing was noted for the chest until it was laid. The note has to go then, or
            // it could be given again.
            Assert.Empty(room.Record.chestBlessCommitItemIds);
        }
    }

    /// <param name="seconds">
    /// After the touch: before anything has come out, with things on the floor, and with the blessing in the hand.
    /// </param>
    [Theory]
    [InlineData(0.1f)]
    [InlineData(0.9f)]
    [InlineData(2f)]
    public void Closing_the_game_costs_no_key_no_thing_and_no_blessing(float seconds)
    {
        string all;
        // This first session runs undisturbed and gives the result to compare with. It may start
        // with five keys, because Things doesn't list the number of keys.
        using (RunRoom room = Open("golden-chest", keys: 5))
        {
            room.Driver.Press(Key.W);
            room.Lay(4);
            all = Things(room);
        }
        IFiles disk;
        using (RunRoom room = Open("golden-chest", keys: 1))
        {
            disk = room.Disk;
            room.Driver.Press(Key.W);
            room.Driver.Run(seconds);
        }
        // Passing null keeps the keys that the disk holds. A number here would hide whether the
        // one key had really been paid.
        using (RunRoom room = Open("golden-chest", keys: null, disk))
        {
            Assert.Equal((0, false), (room.Save.Runtime.inventory.keys, ShowsPrice(room)));
            // Whoever goes to the gate now is still told of it.
            Assert.NotNull(ChestController.FindUnopened(room.Room));
            room.Driver.Run(1);
            room.Driver.Press(Key.W);
            room.Lay(4);
            // The chest opens again without a second key and yields the same things as the
            // undisturbed session, so nothing is lost or doubled, whichever moment the game was
            // closed at.
            Assert.Equal(all, Things(room));
            Assert.Single(room.Hero.currentPlayerBlesses.MyArtifacts);
            room.Driver.FinishSaving();
        }
        using (RunRoom room = Open("golden-chest", keys: null, disk))
        {
            room.Driver.Press(Key.W);
            room.Driver.Run(2);
            // A touch in the last session changes nothing: the chest is spent, and floor and purse
            // are as they were saved.
            Assert.Equal((all, false), (Things(room), room.Board.IsOpen));
        }
    }

    /// <summary>Sales and karma only lower what Zeriz asks for a key.</summary>
    [Fact]
    public void No_locked_chest_gives_less_than_its_key_costs()
    {
        using GameDriver driver = GameDriver.Start("ground");
        int key = driver.Content.Get<Item>("Key").basePrice;
        // Makes every template once to see which loot table its chest uses, if it is one. The
        // special table is left out, since that chest asks for no key.
        LootTable[] locked =
        [
            .. driver
                .Content.All<Template>()
                .Select(static template => template.Make().Object.Get<ChestController>()?.lootTableID)
                .Where(static id => id is not (null or LootTableID.Chest_Special))
                .Distinct()
                .Select(static id => DataManager.Instance.LootDB.GetLootTable(id.Value)),
        ];
        // Without this the next check would pass on an empty list and prove nothing.
        Assert.NotEmpty(locked);
        Assert.All(locked, table => Assert.InRange(LeastWorth(table), key, int.MaxValue));

        // Takes the worst luck: the smallest possible count times the cheapest possible thing.
        // With counts 2 and 3 and a cheapest thing worth 50 that is 100. Entries without weight
        // can't be drawn and are skipped, no counts means one thing, and a chance of nothing makes
        // it 0.
        static int LeastWorth(LootTable table) =>
            table.emptyWeight > 0
                ? 0
                : table
                    .dropCountTable.Where(static entry => entry.weight > 0)
                    .Select(static entry => entry.dropCount)
                    .DefaultIfEmpty(1)
                    .Min()
                    * table.dropList.Where(static entry => entry.weight > 0).Min(static entry => WorthOf(entry.item));

        // Money counts as the gold it brings and other things at their base price. An entry
        // without an item is worth nothing.
        static int WorthOf(Item? item) => item is CurrencyItem { gold: > 0 and var gold } ? gold : item?.basePrice ?? 0;
    }

    [Fact]
    public void A_hero_who_falls_meanwhile_can_open_it_again()
    {
        using RunRoom room = Open("chest", keys: 1);
        room.Driver.Press(Key.W);
        // Play stops right after the touch, before anything has come out. The opening is broken
        // off, and the floor stays empty.
        GameManager.Instance.StopPlay(this);
        room.Driver.Run(1);
        Assert.Empty(Lying(room));
        GameManager.Instance.ResumePlay(this);
        // The hero had a single key, so this second touch may not ask for another.
        room.Driver.Press(Key.W);
        room.Driver.Run(0.5f);
        Assert.NotEmpty(Lying(room));
    }

    [Fact]
    public void Who_goes_out_at_once_still_gets_its_blessing()
    {
        using RunRoom room = Open("golden-chest", keys: 1);
        Portal gate = room.Place<Portal>("exit", 3, 1);
        room.Driver.Run(1);
        room.Driver.Press(Key.W);
        // By now the key is paid but nothing is out. He then steps left onto the gate, and the
        // board must open while he stands there.
        room.Driver.Run(0.2f);
        room.Driver.Press(Key.A);
        room.Driver.StepUntil(() => room.Board.IsOpen, 3);
        Assert.Equal(gate.ThisGrid, room.Hero.ThisGrid);
    }

    [Fact]
    public void A_blessing_that_something_interrupts_is_still_in_its_chest_and_others_wait_on()
    {
        const int Other = 1003;
        using RunRoom room = Open("golden-chest", keys: 1);
        room.Driver.Press(Key.W);
        room.Driver.StepUntil(() => room.Board.IsOpen, 3);
        string? offered = room.Board.SourceBlessSlot.GetCurrentBless()?.InstanceID;
        // This second blessing arrives while the first is still on the board, so it has to wait
        // its turn.
        room.Hero.currentPlayerBlesses.AddBless(Other);
        GameManager.Instance.StopPlay(this);
        // The chest may have offered the same kind by chance, so the instance must differ too
        // before the waiting blessing counts as next.
        room.Driver.StepUntil(
            () =>
                room.Board.SourceBlessSlot.GetCurrentBless() is { BaseData.itemID: Other } next
                && next.InstanceID != offered,
            2
        );
        GameManager.Instance.ResumePlay(this);
        room.Lay(0);
        room.Driver.Run(0.5f);
        room.Driver.Press(Key.W);
        room.Lay(1);
        Assert.Contains(offered, room.Hero.currentPlayerBlesses.MyArtifacts.Keys);
        // Both blessings are his for one key, so going back to the chest was free.
        Assert.Equal((2, 0), (room.Hero.currentPlayerBlesses.MyArtifacts.Count, room.Save.Runtime.inventory.keys));
    }

    /// <summary>
    /// Only one blessing was never refused, and the second chest opens before that of the first one is laid.
    /// </summary>
    [Fact]
    public void Two_chests_that_are_opened_at_once_hold_different_blessings()
    {
        using var room = new RunRoom();
        BlessingOffers offers = room.Driver.Manager<BlessManager>().Offers;
        foreach (Bless blessing in room.Driver.Content.All<Bless>())
            if (blessing.Name != "long-sword")
                offers.MarkBlessingAsRunExcluded(blessing.itemID);
        room.Save.Runtime.inventory.keys = 2;
        Chest[] chests = [room.Place<Chest>("golden-chest", 3, 2), room.Place<Chest>("golden-chest", 5, 2)];
        room.Enter();
        // Both are opened in the same moment and without walking, so the second draws while the
        // first blessing isn't laid yet. It must fall back on a refused one and not repeat the
        // first.
        foreach (Chest chest in chests)
            chest.Interact(room.Hero);
        room.Driver.Run(2);
        Assert.Equal(2, room.Record.chestBlessCommitItemIds.Distinct().Count());
    }

    [Fact]
    public void Things_land_on_the_nearest_cells_that_can_be_walked_to()
    {
        using var room = new RunRoom();
        room.Driver.LayFloor(5, 4);
        foreach ((int x, int y) in new[] { (1, 2), (2, 1), (2, 3) })
            room.Place<GridFeature>("solid", x, y);
        // The way out of (2, 2) leads through (3, 2) alone, and the cells come by steps walked:
        // one at 1, three at 2, three at 3. Cell (2, 0) is near as the crow flies but takes four
        // steps, so it isn't among the seven.
        Assert.Equal(
            [(3, 2), (3, 3), (3, 1), (4, 2), (4, 3), (4, 1), (3, 0)],
            FreeCells.Around(room.Driver[2, 2], 7).Select(cell => (cell.x, cell.y))
        );
        // Asking for more cells than can be reached is allowed and gives a shorter list.
        Assert.InRange(FreeCells.Around(room.Driver[2, 2], 50).Count, 8, 15);
    }

    [Fact]
    public void Nothing_lands_behind_the_heros_head()
    {
        using var room = new RunRoom();
        room.Place<GridFeature>("solid", 2, 1);
        room.Place<GridFeature>("solid", 3, 0);
        room.Place<Chest>("special-chest", 3, 1);
        room.Enter();
        room.Driver.Step();
        room.Driver.Press(Key.A);
        room.Driver.StepUntil(() => Lying(room).Length > 0, 1);
        // Cell (4, 2) is as few steps from the chest as (2, 2) and (3, 3), but it lies right above
        // the hero at (4, 1), who would cover the thing. It is therefore left out.
        Assert.Equal([(2, 2), (3, 2), (3, 3)], Lying(room).Select(item => (item.ThisGrid.x, item.ThisGrid.y)).Order());
    }

    /// <summary>In this room the nearest cell to one chest lies between lamps, a wall and the chest itself.</summary>
    [Theory]
    [InlineData(3, 9)]
    [InlineData(1, 9)]
    [InlineData(2, 8)]
    public void Nothing_lands_where_the_hero_cannot_come(int x, int y)
    {
        using GameDriver driver = GameDriver.Start();
        StageManager stages = driver.Manager<StageManager>();
        stages.LayRun(new StageData(1, [RoomType.TreasureBox], 1));
        RoomPrefabEntry entry = DataManager.Instance.RoomDB.GetEntryBySignature(RoomType.TreasureBox, 2, 0);
        RoomController room = RoomController.Build(stages.GetRoom(0), entry);
        GameManager.Instance.EnterRoom(room);
        driver.Run(1);
        // The room lies somewhere on the shared grid, so the cells of the test are counted from
        // its corner.
        Vector2Int corner = room.roomData.gridPosition;
        ((Wall)driver[corner.x + 4, corner.y + 9].GridEntity).BreakObstacle();
        Player hero = driver.Put<Player>("warrior", corner.x + x, corner.y + y);
        // The hero is put in directly, so his arrival is announced by hand to those who listen for
        // it.
        driver.Manager<EventManager>().OnPlayerSpawned?.Invoke(hero);
        SaveLoadDataManager.Instance.Runtime.inventory.keys = 1;
        ItemEntity[] before = [.. room.SpawnedTrackedItems];
        Chest chest = (Chest)driver[corner.x + 2, corner.y + 9].GridEntity;
        chest.Interact(hero);
        driver.StepUntil(() => room.SpawnedTrackedItems.Except(before).Any(), 2);
        HashSet<Grid> reach = FreeCells.ReachFrom(hero.ThisGrid);
        // Confirms that the cell above the chest really is cut off from the hero. If it weren't,
        // the checks that follow would say nothing.
        Assert.DoesNotContain(driver[corner.x + 2, corner.y + 10], reach);
        Assert.All(room.SpawnedTrackedItems, item => Assert.Contains(item.ThisGrid, reach));
        Vector3 walledIn = driver[corner.x + 2, corner.y + 10].vector3Pos;
        // Asked about the walled-in place itself, the helper must answer with another one.
        Assert.NotEqual(walledIn, FreeCells.WithinReach(walledIn));
    }

    /// <summary>
    /// Puts a chest one cell above the hero. It holds gold, which flies to him, and things that stay.
    /// </summary>
    static RunRoom Open(string chest, int? keys, IFiles? disk = null)
    {
        // With a disk from an earlier room the saved state carries on, and keys are overwritten
        // just when a number is given. The chest must stand before Enter, and the step afterwards
        // lets the room settle before the first touch.
        var room = new RunRoom(disk);
        if (keys is { } owned)
            room.Save.Runtime.inventory.keys = owned;
        room.Place<Chest>(chest, 4, 2);
        room.Enter();
        room.Driver.Step();
        return room;
    }

    static bool ShowsPrice(RunRoom room) => room.Driver.Find<Chest>().price.IsOn;

    /// <summary>
    /// Copies the list, so a result taken earlier doesn't change when more things fall.
    /// </summary>
    static ItemEntity[] Lying(RunRoom room) => [.. room.Room.SpawnedTrackedItems];

    /// <summary>Lists what still lies around the chest, and what the hero has.</summary>
    static string Things(RunRoom room)
    {
        // The gold needs some time to fly to him.
        room.Driver.Run(3);
        // The names are sorted because the order in which things land doesn't matter for the
        // comparison.
        return $"{string.Join(' ', Lying(room).Select(item => item.thisItemData?.Name).Order())}, "
            + $"{room.Save.Runtime.inventory.gold} gold, "
            + $"{string.Join(' ', room.Save.Runtime.inventory.items.Select(item => $"{item.itemId}x{item.quantity}"))}";
    }
}
