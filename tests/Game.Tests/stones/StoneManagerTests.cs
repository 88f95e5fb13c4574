/*
 * Checks how StoneManager keeps an account's stones while the server answers, is slow or can't be
 * reached. Each test fills the bag of its own StoneGame, changes stones through game.Stones and
 * lets requests run through game.Driver. Results are mostly compared as game.Text: the bag in its
 * order, a bar, then the three slots. A digit is the rarity, from Common 0 to Mythic 5, a star
 * marks a protected stone and a dash an empty slot. A change shows in that text at once, but on
 * the server only after its request, so many tests compare before and after Settle.
 */
using Engine;
using OutGame.Auth;
using OutGame.Backend;
using Xunit;
using static ItemRarity;

/// <summary>The stones of an account, with the real server.</summary>
public sealed class StoneManagerTests
{
    /// <summary>More lost answers than there are tries.</summary>
    const int Always = 50;

    [Fact]
    public void Found_stones_lie_in_the_bag_and_are_marked_as_new()
    {
        using StoneGame game = new StoneGame().Find(Common, Mythic);
        // "New" is a matter of the save, not of the stone: the id of each found stone waits in a
        // pending list, so two finds give two ids.
        Assert.Equal(
            ("0 5 | - - -", 2),
            (game.Text, game.Driver.Find<SaveLoadDataManager>().GetPendingStoneInventoryInstanceIds().Count)
        );
    }

    /// <summary>
    /// Stats are compared as one string over all stats, so the test needs no knowledge of which
    /// options the mythic stone has rolled. It only holds that wearing it changes something and
    /// that taking it out leaves no rest.
    /// </summary>
    [Fact]
    public void A_worn_stone_gives_its_stats_to_every_hero_until_it_is_taken_out()
    {
        using StoneGame game = new StoneGame(scene: "ground").Find(Common, Mythic);
        Player hero = game.Driver.Put<Player>("warrior", 3, 3);
        string bare = Stats(hero);
        Assert.True(game.Stones.Equip(game.Stones.Inventory[1], 0));
        string strong = Stats(hero);
        Assert.NotEqual(bare, strong);
        Assert.True(game.Driver.Find<PopupCanvasManager>().powerUpIndicator.IsActive);
        game.Settle();
        // Set again, it gives no more than before.
        Assert.True(game.Stones.Equip(game.Stones.GetEquipped(0), 0));
        // The bonus must be worked out anew and not added to the last result. If a refresh stacked
        // it, this second pass would differ from the first string.
        game.Stones.RefreshPlayerBaseStats();
        Assert.Equal(strong, Stats(hero));
        Assert.True(hero.AttributeSystem.GetStableCombatPower() > 0);
        // A hero who is put into the scene after the stone was set must get the same stats as the
        // one who was there before.
        Assert.Equal(strong, Stats(game.Driver.Put<Player>("warrior", 5, 3)));
        Assert.True(game.Stones.Unequip(0));
        // The slot is empty by now, so taking out again reports false and leaves the stats alone.
        Assert.False(game.Stones.Unequip(0));
        Assert.Equal(bare, Stats(hero));
        game.Settle();
        Assert.Equal("0 5 | - - -", game.Text);
    }

    /// <summary>
    /// Both events are recorded in one list, so their order is checked too: setting a stone tells
    /// the bag first, removing a worn one tells the slots first.
    /// </summary>
    [Fact]
    public void Screens_hear_of_each_change_to_the_bag_and_to_the_slots()
    {
        using StoneGame game = new StoneGame().Find(Common, Mythic);
        List<string> told = [];
        game.Stones.OnInventoryChanged += () => told.Add("bag");
        game.Stones.OnEquipmentChanged += () => told.Add("slots");
        Assert.True(game.Stones.Equip(game.Stones.Inventory[1], 0));
        // It is there already, so nothing changes.
        Assert.True(game.Stones.Equip(game.Stones.GetEquipped(0), 0));
        Assert.Equal("0 | 5 - -", game.Text);
        // Two calls of Equip have succeeded, but only one pair of events is there. True means that
        // the stone is where it was asked to be, not that something has moved.
        Assert.Equal(["bag", "slots"], told);
        game.Settle();
        // Without this the events of setting the stone, and those that came while settling, would
        // be counted with the removal.
        told.Clear();
        Assert.True(game.Stones.Remove(game.Stones.GetEquipped(0), save: false));
        Assert.Equal("0 | - - -", game.Text);
        Assert.Equal(["slots", "bag"], told);
    }

    /// <summary>
    /// Ordering the rarities and comparing them with the whole enum proves that there is exactly
    /// one stone item for each: a missing or doubled one makes the lists differ. Id and number of
    /// options must then agree with StonePromotion.
    /// </summary>
    [Fact]
    public void The_server_knows_each_stone_with_as_many_options_as_the_game_rolls()
    {
        using StoneGame game = new();
        StoneItem[] stones = [.. game.Driver.Content.All<Item>().OfType<StoneItem>()];
        Assert.Equal(Enum.GetValues<ItemRarity>(), stones.Select(static stone => stone.displayRarity).Order());
        Assert.All(stones, static stone =>
            Assert.Equal(
                (StonePromotion.ItemIdOf(stone.displayRarity), StonePromotion.OptionsOf(stone.displayRarity)),
                (stone.itemID, stone.maxSubOptionCount)
            )
        );
    }

    [Fact]
    public void The_campaign_opens_the_slots()
    {
        // Stage indexes count from 0, so 24 is the 25th stage. The third slot is still shut at 23
        // and opens at 24.
        const int LastOfSecondChapter = 24;
        using StoneGame game = new StoneGame().Find(Common);
        Assert.Equal(
            (1, "UI_Chapter2_1ClearRequired_Info", "UI_Chapter3_1ClearRequired_Info"),
            (
                game.Stones.UnlockedEquipSlotCount,
                game.Stones.GetEquipSlotUnlockLocKey(1),
                game.Stones.GetEquipSlotUnlockLocKey(2)
            )
        );
        // Slots count from 0 too. With one slot open only index 0 may be used, and index 1 is
        // refused.
        Assert.False(game.Stones.Equip(game.Stones.Inventory[0], 1));
        CampaignTrackProgress second = ClearFirstOfSecondChapter(game);
        Assert.Equal(2, game.Stones.UnlockedEquipSlotCount);
        // The track is the object that the save holds, so changing it here is enough. The number
        // of open slots is read from the progress again at each call.
        second.highestClearedStageIndex = LastOfSecondChapter - 1;
        Assert.Equal(2, game.Stones.UnlockedEquipSlotCount);
        second.highestClearedStageIndex = LastOfSecondChapter;
        // An open slot has no text that tells how to open it, so its key is null.
        Assert.Equal((3, null), (game.Stones.UnlockedEquipSlotCount, game.Stones.GetEquipSlotUnlockLocKey(2)));
    }

    [Fact]
    public void A_stone_that_moves_into_a_full_slot_sends_the_other_one_to_the_bag()
    {
        using StoneGame game = new StoneGame().Find(Common, Rare);
        // Slot 1 has to be open first, or the second Equip would be refused.
        ClearFirstOfSecondChapter(game);
        Assert.True(game.Stones.Equip(game.Stones.Inventory[0], 0));
        // Index 0 is another stone than in the line before: the common one has left the bag, so
        // the rare one has moved up.
        Assert.True(game.Stones.Equip(game.Stones.Inventory[0], 1));
        Assert.Equal(" | 0 2 -", game.Text);
        // The common stone comes from slot 0 and not from the bag. Slot 0 must be empty
        // afterwards, and the rare stone from slot 1 must land in the bag, so no stone is lost or
        // doubled.
        Assert.True(game.Stones.Equip(game.Stones.GetEquipped(0), 1));
        Assert.Equal("2 | - 0 -", game.Text);
        game.Settle();
        Assert.Equal("2 | - 0 -", game.Text);
    }

    [Fact]
    public void Old_records_take_the_first_empty_slot_if_it_is_open_and_the_server_decides_all_others()
    {
        using var game = new StoneGame();
        game.Driver.Run(1);
        // Traced through the list: a goes to slot 2 as told. b has no slot number but is set, so
        // it takes slot 0. c would come next in slot 1, which is shut, and stays in the bag. d
        // asks for slot 2, which a holds, and stays in the bag as well. Item 77 is no stone and is
        // left out, and f was never worn.
        game.Stones.ApplyServerList(
            [
                Kept("a", Rare, slot: 2),
                Kept("b", Common, isSet: true),
                Kept("c", Uncommon, isSet: true),
                Kept("d", Common, slot: 2),
                new() { instanceId = "no stone", itemId = 77 },
                Kept("f", Unique),
            ],
            save: true,
            markNewInventoryPin: true
        );
        Assert.Equal("1 0 3 | 0 - 2", game.Text);
        // All six ids of the list are marked, also that of the entry which gave no stone.
        Assert.Equal(6, game.Driver.Find<SaveLoadDataManager>().GetPendingStoneInventoryInstanceIds().Count);
        // The campaign has not opened slot 2 here, yet it counts as unlocked with the stone that
        // the server has put there.
        Assert.True(game.Stones.IsEquipSlotUnlocked(2));
        // Worn stones are owned too: b in its slot and d in the bag make two common ones.
        Assert.Equal(
            (2, 0),
            (game.Stones.CountOwnedByItemId(StoneManager.StoneItemIdCommon), game.Stones.CountOwnedByItemId(0))
        );
        // Loading again must give the same places, though b came without a slot number.
        game.Stones.LoadFromRuntime();
        Assert.Equal("1 0 3 | 0 - 2", game.Text);
        // Three stones in the bag and two in slots make five. The second call finds nothing and
        // returns 0.
        Assert.Equal(5, game.Stones.ClearAllStones());
        Assert.Equal(" | - - -", game.Text);
        Assert.Equal(0, game.Stones.ClearAllStones());
    }

    /// <summary>The next change writes all stones that the game knows into the save.</summary>
    [Fact]
    public void A_run_that_could_not_be_loaded_costs_the_account_no_stone()
    {
        using GameDriver driver = GameDriver.Start("dim");
        SaveLoadDataManager save = driver.Find<SaveLoadDataManager>();
        save.InitializeFromLocal();
        save.Server.stones = [new() { instanceId = "mine", itemId = StoneManager.StoneItemIdMythic }];
        // Makes the start fail: with no inventory in the run, MarkInitialized throws. The stones
        // must have reached the manager all the same.
        save.ActiveRun.inventory = null!;
        Assert.ThrowsAny<Exception>(save.MarkInitialized);
        // Single fails if the manager has no stone. Protecting it is the change that writes the
        // manager's list into the save, where an empty list would wipe out the stone.
        Assert.True(driver.Find<StoneManager>().SetProtected(driver.Find<StoneManager>().Inventory.Single(), true));
        Assert.Single(save.Server.stones);
    }

    /// <summary>A change is shown until the server has answered the newest one.</summary>
    [Fact]
    public void What_is_changed_shows_at_once_and_over_each_older_list()
    {
        using StoneGame game = new StoneGame().Find(Common, Rare, Uncommon);
        // With a second of delay no answer can come between the changes and the checks below, as
        // no time is run until then.
        game.Driver.Server.DelaySeconds = 1;
        // The bag is 0 2 1 at first. Index 1 is the rare stone, and once it is worn, index 1 is
        // the uncommon one, which gets the locks.
        Assert.True(
            game.Stones.Equip(game.Stones.Inventory[1], 0)
                && game.Stones.SetProtected(game.Stones.Inventory[0], true)
                && game.Stones.SetOptionLocks(game.Stones.Inventory[1], [true, true])
        );
        Assert.Equal("0* 1 | 2 - -", game.Text);
        // This list was told before the changes. Applying it plays an answer that comes late, and
        // the open changes must be laid over it again.
        List<StoneSaveData> before = [.. game.Driver.Find<SaveLoadDataManager>().Server.stones];
        game.Stones.ApplyServerList(before, save: true, markNewInventoryPin: false);
        // Two locks were asked for, but only the first one holds on the uncommon stone.
        Assert.Equal(
            ("0* 1 | 2 - -", true, false),
            (game.Text, game.Stones.Inventory[1].GetOptionLock(0), game.Stones.Inventory[1].GetOptionLock(1))
        );
        // The save holds what the server has said.
        Assert.DoesNotContain(game.Driver.Find<SaveLoadDataManager>().Server.stones, static stone =>
            stone.isEquipped || stone.isProtected
        );
        // From here the answers may come. The text must stay as it was, and the save now has to
        // hold each of the three changes once.
        game.Driver.Server.DelaySeconds = 0;
        game.Settle();
        Assert.Equal("0* 1 | 2 - -", game.Text);
        List<StoneSaveData> kept = game.Driver.Find<SaveLoadDataManager>().Server.stones;
        Assert.Equal(
            (1, 1, 1),
            (
                kept.Count(static stone => stone.isEquipped),
                kept.Count(static stone => stone.isProtected),
                kept.Count(static stone => stone.optionLocks[0])
            )
        );
    }

    /// <summary>He has broken it up on another device.</summary>
    [Fact]
    public void Who_protects_a_stone_that_is_gone_is_not_told_of_his_line()
    {
        using StoneGame game = new StoneGame().Find(Common, Rare);
        string gone = game.Stones.Inventory[0].InstanceID;
        // Goes straight to the backend client, past StoneManager, so the game still shows a stone
        // that the server no longer has. The key is its own, so the call isn't taken for one of
        // the game's.
        game.Driver.Ask(ct =>
            BackendClients.Stone.DisassembleAsync(new() { instanceId = gone, idempotencyKey = "elsewhere" }, ct)
        );
        // True only says that the change was made here. The server's refusal comes later and takes
        // the stone out of the bag.
        Assert.True(game.Stones.SetProtected(game.Stones.Inventory[0], true));
        game.Driver.StepUntil(() => game.Driver.Message.Length > 0, maxSeconds: 5);
        // The server did answer, so the message must be the one for a failed request and not the
        // one that tells the player to check the connection.
        Assert.Equal(("2 | - - -", Game.Of<Texts>().Get(Refusals.Failed)), (game.Text, game.Driver.Message));
    }

    [Fact]
    public void What_the_server_never_hears_of_is_taken_back_and_the_player_is_told()
    {
        using StoneGame game = new StoneGame().Find(Common, Rare, Uncommon);
        Assert.True(
            game.Stones.Equip(game.Stones.Inventory[1], 0) && game.Stones.SetProtected(game.Stones.Inventory[0], true)
        );
        // The first two changes must be confirmed before the line is cut, because the confirmed
        // state is what the game goes back to.
        game.Settle();
        Assert.Equal("0* 1 | 2 - -", game.Text);
        game.Driver.Server.IsCut = true;
        Assert.True(game.Stones.Unequip(0) && game.Stones.ToggleProtected(game.Stones.Inventory[0]));
        Assert.Equal("0 1 2 | - - -", game.Text);
        // The time limit is long because the changes are taken back only after the tries have run
        // out. Both must be undone: the stone is worn again and the star is back.
        game.Driver.StepUntil(() => game.Text == "0* 1 | 2 - -", maxSeconds: 120);
        // Or the player wouldn't know why the stone is back.
        SystemMessageUI said = PopupCanvasManager.Instance.messages.systemMessageUIType2;
        Assert.Equal((true, "Please check your connection."), (said.IsShowing, said.messageText.Value));
    }

    /// <summary>The line is cut after the first was sent.</summary>
    [Fact]
    public void What_the_server_has_confirmed_stays_though_a_later_change_is_lost()
    {
        using StoneGame game = new StoneGame().Find(Common, Rare);
        game.Driver.Server.DelaySeconds = 1;
        Assert.True(
            game.Stones.SetProtected(game.Stones.Inventory[0], true)
                && game.Stones.SetProtected(game.Stones.Inventory[1], true)
        );
        // Half of the one-second delay: the first change is on its way and its answer still to
        // come. The second waits behind it, so the cut hits only that one.
        game.Driver.Run(0.5f);
        game.Driver.Server.IsCut = true;
        Assert.Equal("0* 2* | - - -", game.Text);
        game.Driver.StepUntil(() => game.Text != "0* 2* | - - -", maxSeconds: 120);
        // Only the second star goes. Going back to the state before both changes would drop one
        // that the server has already taken.
        Assert.Equal("0* 2 | - - -", game.Text);
    }

    [Fact]
    public void The_server_hears_of_changes_in_their_order_also_after_one_that_was_lost()
    {
        using StoneGame game = new StoneGame().Find(Common, Rare);
        game.Driver.Server.LostRequests = 1;
        // The first stone is set and taken out again, and in between the second one, now at index
        // 0, is protected. One request is lost, so a queue that went on without repeating it would
        // tell the server of the changes in another order.
        Assert.True(
            game.Stones.Equip(game.Stones.Inventory[0], 0)
                && game.Stones.SetProtected(game.Stones.Inventory[0], true)
                && game.Stones.Unequip(0)
        );
        string[] changes = ["stoneEquip", "stoneSetProtected", "stoneUnequip"];
        game.Driver.StepUntil(() => Heard().Contains(changes[2]), maxSeconds: 120);
        Assert.Equal(changes, Heard());
        game.Settle();
        Assert.Equal("0 2* | - - -", game.Text);

        // A repeated request may appear more than once among the calls. Distinct keeps the first
        // of each, in order of appearance, which is the order to be checked.
        IEnumerable<string> Heard() =>
            game.Driver.Server.Calls.Select(static call => call.Function).Where(changes.Contains).Distinct();
    }

    [Fact]
    public void The_server_hears_of_a_change_also_when_a_screen_fails()
    {
        using StoneGame game = new StoneGame().Find(Common);
        bool isHeard = false;
        Action fails = static () => throw new InvalidOperationException("It fails.");
        // The failing handler sits on the bag event, which is raised before the slot event. The
        // test needs that order to show that the second event and the request still follow.
        game.Stones.OnInventoryChanged += fails;
        game.Stones.OnEquipmentChanged += () => isHeard = true;
        Assert.True(game.Stones.Equip(game.Stones.Inventory[0], 0));
        game.Stones.OnInventoryChanged -= fails;
        Assert.True(isHeard);
        // The exception doesn't reach the caller of Equip, but it is logged once.
        Assert.Single(game.Driver.Log.Errors);
        game.Driver.Log.Errors.Clear();
        game.Settle();
        // Asks what the server has, as the text of the game alone would not show that the request
        // was sent.
        Assert.True(game.Told()[0].isEquipped);
    }

    /// <summary>
    /// Lost means that the server acts but its answer doesn't arrive, Unheard that the request
    /// doesn't arrive. With Twice and Slow the answer does come in the end. The shards must be
    /// counted once in each case.
    /// </summary>
    [Theory]
    [InlineData(LineState.Lost)]
    [InlineData(LineState.Unheard)]
    [InlineData(LineState.Twice)]
    [InlineData(LineState.Slow)]
    public void A_stone_is_broken_up_once_whatever_happens_to_the_answer(LineState line)
    {
        using StoneGame game = new StoneGame().Find(Common, Rare, Rare, Unique);
        int worth = game.WorthOf(Rare);
        game.Driver.Server.Behave(line, lost: Always);
        string id = game.Stones.Inventory[1].InstanceID;
        Assert.True(game.Stones.TryBeginOptimisticDisassemble(id, out OptimisticDisassembleSnapshot? snapshot));
        Assert.Equal("0 2 3 | - - -", game.Text);
        // Loading reads the stones again while the request is open. The stone that was taken out
        // ahead of the answer must not come back by that.
        game.Stones.LoadFromRuntime();
        Assert.Equal("0 2 3 | - - -", game.Text);
        Task<int> broken = game.Stones.DisassembleAsync(id);
        if (line is LineState.Twice or LineState.Slow)
        {
            Assert.Equal((worth, worth, "0 2 3 | - - -"), (game.Driver.Ask(_ => broken), game.Shards, game.Text));
            return;
        }
        // With -1 the caller can't tell whether the stone is gone, so it puts the stone back from
        // the snapshot. Only the next list from the server settles it.
        Assert.Equal(-1, game.Driver.Ask(_ => broken));
        Assert.True(game.Stones.RestoreOptimisticDisassemble(snapshot));
        Assert.Equal("0 2 2 3 | - - -", game.Text);
        game.Driver.Server.Behave(LineState.Calm);
        game.Driver.Ask(async _ =>
        {
            await game.Stones.SyncFromServerAsync(false);
            await StoneLine.CountShards();
        });
        // If only the answer was lost, the restored stone goes again and its shards are there. If
        // the request was unheard, the stone stays and nothing is paid.
        Assert.Equal(
            line == LineState.Lost ? ("0 2 3 | - - -", worth) : ("0 2 2 3 | - - -", 0),
            (game.Text, game.Shards)
        );
    }

    /// <summary>The answer is lost, but the server still tells which stones it has.</summary>
    [Fact]
    public void When_an_answer_is_lost_the_list_of_stones_says_that_they_were_broken_up()
    {
        using StoneGame game = new StoneGame().Find(Common, Rare, Rare, Rare);
        game.Stones.SetProtected(game.Stones.Inventory[3], true);
        game.Driver.Server.Behave(LineState.Lost, lost: Always);
        // Trouble is limited to this one function, so the list of stones can still be fetched and
        // tells that the stone is gone.
        game.Driver.Server.Troubled = ["stoneDisassemble"];
        // 0 stands for broken up with an unknown yield, unlike -1 for not broken up. The shards
        // themselves are checked below.
        Assert.Equal(0, game.Driver.Ask(_ => game.Stones.DisassembleAsync(game.Stones.Inventory[0].InstanceID)));
        game.Driver.Server.Troubled = ["stoneDisassembleBatch"];
        Assert.Equal(0, BreakUpAll(game, Rare));
        // The batch takes the two unprotected rare stones and leaves the protected one. With the
        // common stone from before, that makes three yields.
        Assert.Equal(("2* | - - -", game.WorthOf(Common, Rare, Rare)), (game.Text, game.Shards));
        Assert.False(game.Stones.TryBeginOptimisticDisassemble(game.Stones.Inventory[0].InstanceID, out _));
    }

    [Fact]
    public void When_the_server_was_never_asked_the_list_of_stones_says_that_they_are_still_there()
    {
        using StoneGame game = new StoneGame().Find(Rare);
        game.Driver.Server.Troubled = ["stoneDisassembleBatch"];
        game.Driver.Server.Behave(LineState.Unheard, lost: Always);
        Assert.Equal(-1, BreakUpAll(game, Rare));
        Assert.Equal("2 | - - -", game.Text);
        // Without any rarity there is nothing to break up, which also gives -1.
        Assert.Equal(-1, BreakUpAll(game));
    }

    [Fact]
    public void A_full_bag_takes_the_next_stone_when_there_is_room()
    {
        using StoneGame game = new StoneGame().Find(Common);
        // A server that gives the same answer to everything: the outer ok says that the call went
        // through, the inner one that the bag is full.
        var full = new InstantServer
        {
            Usual = """{"ok":true,"data":{"ok":false,"error":"ERR_INVENTORY_FULL","items":[]}}""",
        };
        BackendClients.SetStone(new FirebaseStoneBackendClient(full));
        // The grant returns a stone although the server will refuse it for now. It waits in the
        // outbound queue until there is room.
        Assert.NotNull(
            game.Stones.GrantByItemId(StonePromoteProgress.GetItemIdForRarity(Uncommon), rollSubOptions: true)
        );
        game.Driver.StepUntil(
            static () => DurableOutboundQueue.IsWaitingForRoom(AuthRuntimeContext.Uid),
            maxSeconds: 5
        );
        // Takes the planted client away before the common stone is broken up. That makes the room,
        // and the waiting grant then gets through by itself.
        BackendClients.SetStone(null);
        Assert.Equal(
            game.WorthOf(Common),
            game.Driver.Ask(_ => game.Stones.DisassembleAsync(game.Stones.Inventory[0].InstanceID))
        );
        game.Driver.StepUntil(() => game.Text == "1 | - - -", maxSeconds: 5);
        Assert.Null(game.Stones.GrantByItemId(2001, rollSubOptions: true));
    }

    [Theory]
    [InlineData(LineState.Lost)]
    [InlineData(LineState.Unheard)]
    [InlineData(LineState.Twice)]
    [InlineData(LineState.Slow)]
    public void A_roll_is_paid_once_whatever_happens_to_the_answer(LineState line)
    {
        using StoneGame game = new StoneGame().FindShards().Find(Unique);
        string id = game.Stones.Inventory[0].InstanceID;
        int shards = game.Shards,
            price = StoneRerollCostTable.GetCost(Unique, 1);
        game.Driver.Server.Behave(line, lost: Always);
        int paid = game.Driver.Ask(_ => game.Stones.RerollChargeAsync(id, 1, "key"));
        game.Driver.Server.Behave(LineState.Calm);
        if (line is LineState.Lost or LineState.Unheard)
        {
            Assert.Equal(-1, paid);
            // Asks with the same key as the charge. After Lost the server has already been paid,
            // so this gives 0. After Unheard the price is paid only now. The shards fall by one
            // price in both cases.
            paid = game.Driver.Ask(_ => game.Stones.RecoverRerollChargeAsync(id, 1, "key", 0, Unique));
        }
        Assert.Equal(
            (line == LineState.Lost ? 0 : price, shards - price, 1),
            (paid, game.Shards, game.Stones.Inventory[0].RerollCount)
        );
        // At least one line has to stay unlocked.
        Assert.Equal(-2, game.Driver.Ask(_ => game.Stones.RerollChargeAsync(id, 3, "other")));
    }

    [Theory]
    [InlineData(LineState.Lost)]
    [InlineData(LineState.Unheard)]
    [InlineData(LineState.Twice)]
    [InlineData(LineState.Slow)]
    public void What_was_rolled_is_taken_on_both_sides_or_on_neither(LineState line)
    {
        using StoneGame game = new StoneGame().FindShards().Find(Unique);
        StoneInstance stone = game.Stones.Inventory[0];
        string id = stone.InstanceID;
        List<StoneSubOption> before = [.. stone.SubOptions];
        // The first line is locked, so the preview must carry it over unchanged. Nothing on the
        // stone has changed yet.
        Assert.True(game.Stones.TryBuildRerollPreview(stone, [true, false], out List<StoneSubOption>? rolled));
        Assert.Equal(before[0], rolled[0]);
        game.Driver.Ask(_ => game.Stones.RerollChargeAsync(id, 1, "key"));
        // Shows the new options ahead of the answer and hands out the old ones, which
        // RerollApplyAsync needs to put them back.
        Assert.True(game.Stones.TryReplaceSubOptionsOptimistic(id, rolled, out List<StoneSubOption>? previous));
        Assert.Equal(before, previous);
        game.Driver.Server.Troubled = ["stoneRerollApply"];
        game.Driver.Server.Behave(line, lost: Always);
        bool isTaken = game.Driver.Ask(_ =>
            game.Stones.RerollApplyAsync(id, [true, false, false, false, false], rolled, previous, "apply")
        );
        // Only an unheard request fails, and then the old options return. After a lost answer the
        // new ones still count as taken, because the server has them.
        Assert.Equal(
            (line != LineState.Unheard, true),
            (isTaken, StoneRerolls.AreSame(game.Stones.Inventory[0].SubOptions, isTaken ? rolled : before))
        );
        game.Driver.Server.Behave(LineState.Calm);
        Assert.Equal(
            game.Stones.Inventory[0].SubOptions.Select(static option => option.optionKey),
            game.Told()[0].subOptions.Select(static option => option.optionKey)
        );
    }

    [Theory]
    [InlineData(LineState.Calm)]
    [InlineData(LineState.Lost)]
    [InlineData(LineState.Unheard)]
    public void Enough_rolls_lift_a_stone(LineState line)
    {
        using StoneGame game = new StoneGame().FindShards().Find(Rare);
        StoneInstance stone = game.Stones.Inventory[0];
        // No roll has been paid yet, so there is no offer. It comes once as many rolls are paid as
        // the threshold asks for.
        Assert.False(game.Stones.TryBuildPromoteNewOption(stone, out _));
        for (int i = 0; i < StonePromoteProgress.RareRerollThreshold; i++)
            Assert.True(game.Driver.Ask(_ => game.Stones.RerollChargeAsync(stone.InstanceID, 0, null)) > 0);
        Assert.True(
            game.Stones.Equip(game.Stones.Inventory[0], 0)
                && game.Stones.SetOptionLocks(game.Stones.GetEquipped(0), [true])
        );
        Assert.True(
            game.Stones.TryBuildPromoteNewOption(stone, out StoneSubOption option)
                && game.Stones.TryApplyPromoteOptimistic(stone.InstanceID, option, out _)
        );
        // The lift must outlast a reload before the server has confirmed it. A lifted stone has
        // three options, counts its rolls from 0 again and loses its lock.
        game.Stones.LoadFromRuntime();
        Assert.Equal(
            (" | 3 - -", 3, 0, false),
            (
                game.Text,
                game.Stones.GetEquipped(0).SubOptions.Count,
                game.Stones.GetEquipped(0).RerollCount,
                game.Stones.GetEquipped(0).GetOptionLock(0)
            )
        );
        game.Driver.Server.Troubled = ["stonePromote"];
        game.Driver.Server.Behave(line, lost: Always);
        List<string> errors = [];
        Assert.Equal(
            line != LineState.Unheard,
            game.Driver.Ask(_ => game.Stones.PromoteAsync(stone.InstanceID, option, errors.Add))
        );
        // A lost answer still reports one error though the lift holds. An unheard request reports
        // one too, but the stone falls back to rare.
        Assert.Equal(
            (line == LineState.Unheard ? " | 2 - -" : " | 3 - -", line == LineState.Calm ? 0 : 1),
            (game.Text, errors.Count)
        );
    }

    [Fact]
    public void Gold_may_bring_one_coin_more()
    {
        const int Extra = 1,
            Spent = 7;
        using StoneGame game = new StoneGame(scene: "ground");
        game.Driver.Run(1);
        StoneSaveData lucky = Kept("a", Mythic, slot: 0);
        // Together more than certain.
        lucky.subOptions =
        [
            .. Enumerable.Repeat(
                new StoneSubOptionSave { optionKey = StoneSubOptionPool.ExtraGoldOnGainChanceOptionKey, value = 0.7f },
                2
            ),
            new() { optionKey = StoneSubOptionPool.KarmaGainPercentOptionKey, value = 0.1f },
        ];
        game.Stones.ApplyServerList([lucky], save: false, markNewInventoryPin: false);
        // Twice 0.7 makes 1.4, which is capped at 1, so the extra coin is certain and the test
        // needs no luck. An option that no worn stone has gives 0.
        Assert.Equal(
            (1, 0.1f, 0),
            (
                game.Stones.GetEquippedExtraGoldOnGainChance(),
                game.Stones.GetEquippedKarmaGainBonusFraction(),
                game.Stones.GetEquippedInvincibilityOnHitChance()
            )
        );
        ItemManager bag = game.Driver.Find<ItemManager>();
        int gold = bag.Gold;
        bag.AddGold(5);
        bag.AddGold(100);
        // The extra is one coin for each gain, however large: 5 and 100 bring 107 together.
        // Spending brings none.
        gold += 5 + Extra + 100 + Extra;
        Assert.Equal(gold, bag.Gold);
        Assert.True(bag.SpendGold(Spent));
        Assert.Equal(gold - Spent, bag.Gold);
    }

    /// <summary>
    /// The comparison is strict: 0.2 drawn at a chance of 0.2 gives nothing, and a chance of 0
    /// can't win even when 0 is drawn.
    /// </summary>
    [Theory]
    [InlineData(0.2f, 0.2f, false)]
    [InlineData(1.5f, 0.99f, true)]
    [InlineData(0, 0, false)]
    public void A_coin_more_comes_when_the_drawn_number_is_below_the_chance(float chance, float drawn, bool comes) =>
        Assert.Equal(comes, StoneManager.ShouldGrantExtraGoldOnGain(chance, drawn));

    /// <summary>Opens the second slot.</summary>
    static CampaignTrackProgress ClearFirstOfSecondChapter(StoneGame game)
    {
        CampaignProgressData progress = game.Driver.Find<SaveLoadDataManager>().Server.campaignProgress;
        // Removed first, so that there is only one track for the chapter and the returned one is
        // the one that counts.
        progress.tracks.RemoveAll(static track => track.chapterId == CampaignProgressService.Chapter2Id);
        CampaignTrackProgress second = new()
        {
            chapterId = CampaignProgressService.Chapter2Id,
            unlocked = true,
            highestClearedStageIndex = 0,
        };
        progress.tracks.Add(second);
        return second;
    }

    /// <returns>The shards that the server has told of; -1 when nothing was broken up.</returns>
    static int BreakUpAll(StoneGame game, params ItemRarity[] rarities) =>
        game.Driver.Ask(_ => game.Stones.DisassembleBatchAsync([.. rarities.Select(static rarity => (int)rarity)]));

    /// <param name="isSet">As old records say it, without a slot.</param>
    static StoneSaveData Kept(string id, ItemRarity rarity, int slot = -1, bool isSet = false) =>
        new()
        {
            instanceId = id,
            itemId = StonePromoteProgress.GetItemIdForRarity(rarity),
            rarity = (int)rarity,
            equipSlotIndex = slot,
            isEquipped = isSet,
        };

    /// <summary>
    /// Rounds to four places so that tiny float differences after adding and removing a bonus don't
    /// count. The invariant culture keeps the text alike on all machines.
    /// </summary>
    static string Stats(Player hero) =>
        string.Join(
            ' ',
            Enum.GetValues<StatType>()
                .Select(stat =>
                    FormattableString.Invariant($"{stat}={hero.AttributeSystem.GetCalculateStat(stat):0.####}")
                )
        );
}
