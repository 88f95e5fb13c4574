/*
 * Plays with equipment while answers are lost, late, doubled or refused, the line is cut or the
 * disk fails, and checks that bag, save and server agree in the end. Tests usually give pieces
 * through EquipmentGame, then bring on the trouble, act, and end the trouble again. Pieces shows
 * what the player sees, Told what the server has, and Untold how many changes still wait in the
 * journal. Settle sends those and demands that none is left. Faults are switched on after the
 * setup, whose own calls they would hit otherwise.
 */
using System.Globalization;
using System.Reflection;
using System.Security.Cryptography;
using System.Text;
using Engine;
using OutGame.Auth;
using OutGame.Backend;
using Xunit;
using static EquipmentGame;

/// <summary>The equipment of an account, with the real server.</summary>
public sealed class EquipmentManagerTests
{
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void What_is_worn_shows_at_once_and_survives_a_line_that_is_cut(bool looksAway)
    {
        var files = new ForgetfulFiles();
        using (EquipmentGame game = new EquipmentGame(files).Give(Ruby, Pearl, Ruby))
        {
            // Notes the order of the events: each change must tell of the bag first and then of
            // what is worn.
            List<string> told = [];
            game.Equipment.OnInventoryChanged += () => told.Add("bag");
            game.Equipment.OnEquipmentChanged += () => told.Add("worn");
            game.Driver.Server.IsCut = true;
            // The second ruby takes the slot of the first, which goes back into the bag. The pearl
            // is put on and taken off below. That makes four changes and four pairs of events.
            game.Wear(Ruby, Ruby, Pearl);
            game.Equipment.Unequip(EquipmentType.Earring);
            Assert.Equal(
                ("CommonRubyRing CommonPearlEarring | CommonRubyRing", "bag worn bag worn bag worn bag worn"),
                (game.Pieces, string.Join(' ', told))
            );
            // What the server has said is kept apart from what the player did: this copy shows
            // nothing as worn until an answer comes.
            Assert.False(
                game.Driver.Find<SaveLoadDataManager>().Server.equipment.Exists(static piece => piece.isEquipped)
            );
            // Made anew from the save, they are worn as before.
            game.Equipment.LoadFromRuntime();
            Assert.Equal("CommonRubyRing CommonPearlEarring | CommonRubyRing", game.Pieces);
            game.Driver.Run(1);
            // One for each change. The pearl's two are both kept, though they cancel each other
            // out.
            Assert.Equal(4, Untold);
            game.Driver.Server.IsCut = false;
            // The player looks into another window whether the line is back, and returns.
            if (looksAway)
            {
                game.Driver.Game.Application.SetFocus(false);
                game.Driver.Game.Application.SetFocus(true);
            }
            // The return to the game must bring the next try soon, so 5 seconds are enough.
            // Without it the game tries again by itself, which may take longer.
            game.Driver.StepUntil(static () => Untold == 0, maxSeconds: looksAway ? 5 : 20);
            Assert.Equal(
                (
                    "CommonRubyRing! CommonRubyRing CommonPearlEarring",
                    "CommonRubyRing CommonPearlEarring | CommonRubyRing"
                ),
                (game.Told(), game.Pieces)
            );
        }
    }

    /// <summary>Otherwise a kill would take off again what the player has seen the hero wear.</summary>
    [Fact]
    public void What_the_disk_does_not_keep_is_not_put_on()
    {
        var files = new ForgetfulFiles();
        using EquipmentGame game = new EquipmentGame(files).Give(Ruby, Pearl);
        game.Wear(Pearl);
        game.Settle();
        // The pearl must be known to the server and on the disk before the disk fails, so that
        // only the two changes below are hit.
        game.Driver.FinishSaving();
        // No call to the disk succeeds from here on, so neither putting on nor taking off may take
        // effect.
        files.CallsLeft = 0;
        game.Wear(Ruby);
        game.Equipment.Unequip(EquipmentType.Earring);
        files.CallsLeft = int.MaxValue;
        Assert.Equal(
            ("CommonRubyRing | CommonPearlEarring", "The game couldn't be saved. Please check your disk space."),
            (game.Pieces, game.Driver.Message)
        );
        // The same ring can be put on once the disk works again, so the failed try has left
        // nothing in its way.
        game.Wear(Ruby);
        game.Settle();
        // Sorted, because the order in which the server lists the pieces doesn't matter here.
        Assert.Equal(
            "CommonPearlEarring! CommonRubyRing!",
            string.Join(' ', game.Told().Split(' ').Order(StringComparer.Ordinal))
        );
    }

    /// <summary>The line is cut from the first moment of the next game on.</summary>
    [Fact]
    public void What_was_put_on_is_still_worn_after_a_kill()
    {
        var files = new ForgetfulFiles();
        using (EquipmentGame game = new EquipmentGame(files).Give(Ruby, Pearl))
        {
            game.Wear(Pearl);
            // The server knows of the pearl, but will not hear of the ruby, which is put on after
            // the line is cut. The next game must thus bring together what was confirmed and what
            // only waits.
            game.Settle();
            game.GiveGrindstones(20);
            Assert.True(game.Driver.Ask(_ => game.Equipment.TryUpgradeEquipmentSlotServerAsync(EquipmentType.Ring, 1)));
            game.Driver.FinishSaving();
            game.Driver.Server.IsCut = true;
            game.Wear(Ruby);
            // The seed is fixed, so that each run goes the same way.
            files.Restart(new Random(1));
        }
        using GameDriver next = GameDriver.Start("ground", files: files);
        // Cut before the sign-in begins, so nothing that is worn can have come from the server.
        next.Server.IsCut = true;
        next.Find<SaveLoadDataManager>().InitializeFromLocal();
        // Not awaited, since it gets no answer. The hero must be dressed without it.
        BackgroundSignIn.SignInAsync().Watch("signing in");
        Player hero = next.Put<Player>("warrior", 4, 4);
        Assert.Equal(
            ["CommonPearlEarring", "CommonRubyRing"],
            next.Find<EquipmentManager>().EquippedItems.Values.Select(static piece => piece.Data.Name)
        );
        // The slot that he has raised counts, too.
        float bonus = 0.03f * (1 + next.Find<EquipmentManager>().SlotStatBonusPerLevel);
        // The ring gives 0.03, and its slot at level 1 multiplies that by 1 +
        // SlotStatBonusPerLevel. The hero and the manager are asked separately, since the bonus
        // must also reach the hero's stats.
        Assert.Equal(
            hero.BaseCriticalDamage + bonus,
            hero.AttributeSystem.GetCalculateStat(StatType.CriticalDamage),
            4
        );
        Assert.Equal(bonus, next.Find<EquipmentManager>().GetEquipmentStatBonus(StatType.CriticalDamage), 4);
    }

    /// <summary>The texts are those that players have on their disks.</summary>
    [Fact]
    public void What_an_earlier_game_has_left_is_done_once_each()
    {
        var files = new ForgetfulFiles();
        using EquipmentGame game = new EquipmentGame(files).Give(Ruby, Ruby, Ruby, Pearl, Drop);
        // Places 0 to 2 are the rubies, 3 is the pearl and 4 the drop. The texts below name the
        // pieces by these ids.
        string[] ids = [.. game.Equipment.Inventory.Select(static piece => piece.InstanceID)];
        Leave(
            "equipment-merge",
            $$"""{"isBatch":false,"single":{"baseInstanceId":"{{ids[0]}}","instanceIdsToRemove":"""
                + $$"""["{{ids[0]}}","{{ids[1]}}","{{ids[2]}}"],"newItemId":11201,"currentRarity":1"""
                + ""","idempotencyKey":"87cd910bf5064450980d3b375560e100","settleCostOnServer":true}"""
                + ""","batch":{"merges":[],"idempotencyKey":""},"identity":"three rubies"}"""
        );
        // The pearl goes on, the drop goes on, the pearl comes off again. Only in this order does
        // the drop alone end up worn.
        Leave(
            "equipment-equip",
            $$"""{"operations":[{"instanceId":"{{ids[3]}}","slot":"Earring","unequip":false,"key":"e64dacb0"},"""
                + $$"""{"instanceId":"{{ids[4]}}","slot":"Necklace","unequip":false,"key":"60894a84"},"""
                + $$"""{"instanceId":"{{ids[3]}}","slot":"Earring","unequip":true,"key":"0e135038"}]}"""
        );
        // The journal remembers what it has read, so it must forget that to find the files written
        // above.
        EquipmentMutationRecovery.ClearSessionCache();
        // Only the three changes of what is worn count here, not the merge.
        Assert.Equal(3, Untold);
        int before = game.Driver.Server.Calls.Count;
        // The merge goes first and loses its answer, so it is sent twice, while each other change
        // is sent once. The key in its text lets the server know it again.
        game.Driver.Server.LostAnswers = 1;
        game.Settle();
        // Settling again, and once more after the journal was read anew from the disk, must send
        // nothing.
        game.Settle();
        EquipmentMutationRecovery.ClearSessionCache();
        game.Settle();
        Assert.Equal(
            "equipmentMerge equipmentMerge equipmentEquip equipmentEquip equipmentUnequip",
            string.Join(
                ' ',
                game.Driver.Server.Calls.Skip(before)
                    .Select(static call => call.Function)
                    .Where(static function => function.StartsWith("equipment", StringComparison.Ordinal))
            )
        );
        // The three rubies became one uncommon ring, and the pearl is off again.
        Assert.Equal("CommonDropNecklace! UncommonRubyRing CommonPearlEarring", game.Told());

        // The journal looks for a file named after the SHA-256 of account, channel and operation,
        // joined by "|" and written in hex. The account's id is part of it, so this works only
        // after the sign-in.
        void Leave(string operation, string text)
        {
            string waiting = $"{AuthRuntimeContext.Uid}|{ReleaseChannelContext.Channel}|{operation}";
            files.Write(
                $"item_mutations/{Convert.ToHexString(SHA256.HashData(Encoding.UTF8.GetBytes(waiting)))}.json",
                Encoding.UTF8.GetBytes(text)
            );
        }
    }

    [Theory, InlineData("lost answers"), InlineData("lost requests"), InlineData("double"), InlineData("late")]
    public void A_merge_happens_once_whatever_happens_to_its_answer(string trouble)
    {
        using EquipmentGame game = new EquipmentGame().Give(Ruby, Ruby, Ruby, Pearl, Pearl, Pearl);
        // Fifty are more than the game tries within one call, so a merge whose answers or requests
        // are lost ends as failed. A doubled or late one must succeed at the first call.
        game.Driver.Server.LostAnswers = trouble == "lost answers" ? 50 : 0;
        game.Driver.Server.LostRequests = trouble == "lost requests" ? 50 : 0;
        game.Driver.Server.IsDouble = trouble == "double";
        game.Driver.Server.DelaySeconds = trouble == "late" ? 2 : 0;
        // The ids are noted before the merge, because the second try must name the same pieces to
        // count as the same merge.
        List<string> rubies = [.. game.Equipment.Inventory.Take(3).Select(static piece => piece.InstanceID)];
        Task<bool> merged = game.Equipment.MergeEquipmentAsync(rubies, UncommonRuby, ItemRarity.Uncommon, rubies[0]);
        bool isMerged = game.Driver.Ask(_ => merged);
        Assert.Equal(!trouble.StartsWith("lost", StringComparison.Ordinal), isMerged);
        game.Driver.Server.LostAnswers = 0;
        game.Driver.Server.LostRequests = 0;
        game.Driver.Server.IsDouble = false;
        game.Driver.Server.DelaySeconds = 0;
        // Asked for again, it gets the answer of the first.
        if (!isMerged)
            Assert.True(
                game.Driver.Ask(_ =>
                    game.Equipment.MergeEquipmentAsync(rubies, UncommonRuby, ItemRarity.Uncommon, rubies[0])
                )
            );
        // One uncommon ring and no rubies, on both sides, whether the server made the merge at the
        // first or the second call.
        Assert.Equal(
            (
                "CommonPearlEarring CommonPearlEarring CommonPearlEarring UncommonRubyRing | ",
                "CommonPearlEarring CommonPearlEarring CommonPearlEarring UncommonRubyRing"
            ),
            (game.Pieces, game.Told())
        );
        // Only one piece is noted as newly merged, even if the merge was asked for twice.
        Assert.Single(game.Driver.Find<SaveLoadDataManager>().GetPendingEquipmentMergeInstanceIds());
    }

    /// <summary>Otherwise a worn ring vanishes, or a merge that has "failed" is made later.</summary>
    [Theory]
    [InlineData("wear", false, "CommonPearlEarring CommonPearlEarring CommonPearlEarring CommonRubyRing")]
    [InlineData(
        "merge some with another",
        false,
        "CommonPearlEarring CommonPearlEarring CommonPearlEarring CommonRubyRing"
    )]
    [InlineData("merge others", true, "CommonRubyRing")]
    public void While_nobody_knows_whether_pieces_were_merged_they_are_used_for_nothing_else(
        string next,
        bool isMerged,
        string left
    )
    {
        // The uncommon kind of a piece has a number greater by 1000, as with the rubies.
        const int UncommonPearl = Pearl + 1000;
        using EquipmentGame game = new EquipmentGame().Give(Ruby, Ruby, Ruby, Pearl, Pearl, Pearl, Ruby);
        // Places 0 to 2 are rubies, 3 to 5 pearls, and 6 is a ruby that takes no part in the first
        // merge.
        string[] ids = [.. game.Equipment.Inventory.Select(static piece => piece.InstanceID)];
        string before = game.Pieces;
        game.Driver.Server.LostAnswers = 50;
        // The requests arrive and only the answers are lost, so the server has merged the rubies
        // while the game can't know it.
        Assert.False(Merge(UncommonRuby, 0, 1, 2));
        // While the answers are lost, even a merge of other pieces fails, and the bag stays as it
        // was.
        Assert.False(Next());
        Assert.Equal((before, "Please check your connection."), (game.Pieces, game.Driver.Message));
        // The player was told sooner than the game has given up.
        game.Driver.Run(60);
        game.Driver.Server.LostAnswers = 0;
        // With the line back the first merge comes to light. Its rubies are gone, so wearing one
        // or merging two of them still fails, while the three pearls can now be merged.
        Assert.Equal(isMerged, Next());
        string made = isMerged ? "UncommonRubyRing UncommonPearlEarring" : "UncommonRubyRing";
        Assert.Equal(($"{left} {made} | ", $"{left} {made}", ""), (game.Pieces, game.Told(), game.Driver.Message));

        bool Next()
        {
            // Forgets the old message, so that one seen afterwards belongs to this step.
            game.Driver.Find<PopupCanvasManager>().messages.ForgetRefusal();
            if (next != "wear")
                return next == "merge others" ? Merge(UncommonPearl, 3, 4, 5) : Merge(UncommonRuby, 0, 1, 6);
            game.Equipment.Equip(game.Equipment.FindOwnedEquipment(ids[1]));
            // Equip gives no result to look at, so either a changed bag or a message shows that it
            // is decided.
            game.Driver.StepUntil(() => game.Pieces != before || game.Driver.Message.Length > 0, maxSeconds: 60);
            return false;
        }

        // The first place is also the piece on which the others are merged.
        bool Merge(int into, params int[] places) =>
            game.Driver.Ask(_ =>
                game.Equipment.MergeEquipmentAsync(
                    [.. places.Select(place => ids[place])],
                    into,
                    ItemRarity.Uncommon,
                    ids[places[0]]
                )
            );
    }

    /// <summary>A change that can never be granted must not hold up all others.</summary>
    [Theory]
    [InlineData(400, "INVALID_ARGUMENT", true)]
    [InlineData(412, "FAILED_PRECONDITION", true)]
    [InlineData(403, "PERMISSION_DENIED", false)]
    public void What_the_server_refuses_for_good_is_dropped(long status, string code, bool isForGood)
    {
        using EquipmentGame game = new EquipmentGame().Give(Ruby, Pearl);
        // Answers each call with the same refusal. Only the equipment client is replaced below, so
        // all else still goes to the real server.
        var refusing = new InstantServer
        {
            Status = status,
            Usual = $$$"""{"ok":false,"error":{"code":"{{{code}}}"}}""",
        };
        BackendClients.SetEquipment(new FirebaseEquipmentBackendClient(refusing));
        game.Wear(Ruby);
        game.Driver.Run(0.5f);
        // A change refused for good leaves the journal, and the list is read anew. After a 403 it
        // stays there and is sent again.
        Assert.Equal(isForGood ? 0 : 1, Untold);
        Assert.Equal(isForGood ? "equipmentEquip equipmentGetState" : "equipmentEquip equipmentEquip", refusing.Asked);
        // Back to the real server, which Settle below needs. The client is set statically, so this
        // has to be done before the test returns in either case.
        BackendClients.SetEquipment(null);
        if (!isForGood)
            return;
        // The ring came off again, as its change was dropped. The pearl below shows that later
        // changes get through.
        Assert.Equal("CommonRubyRing CommonPearlEarring | ", game.Pieces);
        game.Wear(Pearl);
        game.Settle();
        Assert.Equal(
            ("CommonRubyRing CommonPearlEarring!", "CommonRubyRing | CommonPearlEarring"),
            (game.Told(), game.Pieces)
        );
    }

    /// <summary>What is forgotten on the way would be 0 or false for the player.</summary>
    [Fact]
    public void All_that_the_server_says_of_a_piece_reaches_others_the_save_and_the_bag()
    {
        using EquipmentGame game = new();
        var sent = new EquipmentEntryFb { itemId = Ruby, equippedSlot = $"{EquipmentType.Ring}" };
        // Gives every other public field a 1 in its own type, true for a bool, so one that is
        // forgotten on the way stands out as 0 or false. A field that is added later is covered
        // without a change here.
        foreach (FieldInfo field in typeof(EquipmentEntryFb).GetFields())
            if (field.Name is not (nameof(sent.itemId) or nameof(sent.equippedSlot)))
                field.SetValue(sent, Convert.ChangeType(1, field.FieldType, CultureInfo.InvariantCulture));
        List<EquipmentService.EquipmentEntryDto> given = EquipmentService.MapFirebaseEntries([sent]);
        Assert.Equal(Fields(sent), Fields(given.Single()));

        game.Equipment.ApplyServerList(given);
        Dictionary<string, object?> saved = Fields(Saved());
        // The save keeps these two under other names, as rarity and isEquipped. All other names
        // must be the same on both sides.
        string[] renamed = ["currentrarity", "equippedslot"];
        Assert.Equal([.. Fields(sent).Keys.Except(renamed), "isequipped", "rarity"], saved.Keys.ToHashSet());
        // No field may still have the value of an empty record, for then it was not copied.
        Assert.All(Fields(new EquipmentSaveData()), bare => Assert.NotEqual(bare.Value, saved[bare.Key]));

        // Written from the piece in the bag.
        game.Equipment.ForceSaveAndRefresh();
        // A field that the piece in the bag doesn't carry would be lost by this second save, so
        // both must be equal.
        Assert.Equal(saved, Fields(Saved()));

        EquipmentSaveData Saved() => game.Driver.Find<SaveLoadDataManager>().Runtime.inventory.equipment.Single();
        // Names are compared in small letters, since the records write them differently, such as
        // itemId and ItemId.
        static Dictionary<string, object?> Fields(object record) =>
            record
                .GetType()
                .GetFields()
                .OrderBy(static field => field.Name, StringComparer.OrdinalIgnoreCase)
                .ToDictionary(static field => field.Name.ToLowerInvariant(), field => field.GetValue(record));
    }

    /// <summary>The late answer tells how many the server had when the piece was put on.</summary>
    [Fact]
    public void Stones_that_come_while_a_piece_is_put_on_stay()
    {
        using EquipmentGame game = new EquipmentGame().Give(Ruby);
        // Only the answer to the putting on is late, so the stones below overtake it.
        game.Driver.Server.Troubled = ["equipmentEquip"];
        game.Driver.Server.DelaySeconds = 2;
        game.Wear(Ruby);
        game.Driver.Run(0.5f);
        game.Driver.Ask(_ => ItemManager.GrantRewardAsync(ItemIDType.PhantasmStone, 2, "tryout", null));
        // The server has the stones before the late answer arrives with its older count of none.
        // That count must not replace the 2.
        game.Driver.Ask(_ => DurableOutboundQueue.FinishFlushAsync(AuthRuntimeContext.Uid));
        game.Driver.StepUntil(static () => EquipmentGame.Untold == 0, maxSeconds: 5);
        Assert.Equal(2, game.Driver.Find<UserCurrencyManager>().PhantasmStone);
    }

    [Fact]
    public void A_protection_shows_at_once_is_saved_with_the_answer_and_allows_no_other_until_then()
    {
        using EquipmentGame game = new EquipmentGame().Give(Ruby, Ruby);
        EquipmentInstance ring = game.Equipment.Inventory[0];
        game.Driver.Server.DelaySeconds = 1;
        // Not awaited: the piece shows as protected at once, while the answer is still a second
        // away.
        Task<bool> saved = game.Equipment.SetProtectedAsync(ring, true);
        Assert.True(ring.IsProtected && game.Equipment.IsProtectionChangePending);
        // A second change is turned down while the first is open, even for another piece.
        Assert.False(game.Driver.Ask(_ => game.Equipment.SetProtectedAsync(game.Equipment.Inventory[1], true)));
        // A save made in between must not write down a protection that the server has not
        // confirmed.
        game.Equipment.ForceSaveAndRefresh();
        Assert.False(SavedRing().isProtected);
        Assert.True(game.Driver.Ask(_ => saved));
        Assert.True(SavedRing().isProtected);

        // Asks for the record anew each time, because a save may replace it.
        EquipmentSaveData SavedRing() => game.Driver.Find<SaveLoadDataManager>().Runtime.inventory.equipment[0];
    }

    /// <summary>Not even while the server is still asked to protect it.</summary>
    [Fact]
    public void A_protected_piece_can_be_neither_removed_nor_merged()
    {
        using EquipmentGame game = new EquipmentGame().Give(Ruby, Ruby, Ruby);
        EquipmentInstance ring = game.Equipment.Inventory[0];
        game.Driver.Server.DelaySeconds = 1;
        Task<bool> saved = game.Equipment.SetProtectedAsync(ring, true);
        // Made anew from the save, the piece doesn't know itself yet that it is protected.
        game.Equipment.ForceSaveAndRefresh();
        // Looked up again by its id, since the save has made the pieces anew and the ring above
        // may no longer be the one in the bag.
        game.Equipment.RemoveEquipment(game.Equipment.FindOwnedEquipment(ring.InstanceID));
        List<string> all = [.. game.Equipment.Inventory.Select(static piece => piece.InstanceID)];
        // The protected ring is only one of those used up, not the one merged onto. That must be
        // enough to stop the merge.
        Task<bool> merged = game.Equipment.MergeEquipmentAsync(all, UncommonRuby, ItemRarity.Uncommon, all[1]);
        Assert.True(game.Driver.Ask(_ => saved));
        Assert.False(game.Driver.Ask(_ => merged));
        Assert.Equal(3, game.Equipment.Inventory.Count);
    }

    [Fact]
    public void Without_a_line_a_protected_piece_stays_protected()
    {
        using EquipmentGame game = new EquipmentGame().Give(Ruby);
        string ring = game.Equipment.Inventory[0].InstanceID;
        Assert.True(game.Driver.Ask(_ => game.Equipment.SetProtectedAsync(game.Equipment.Inventory[0], true)));
        game.Driver.Server.IsCut = true;
        // Without an answer the change fails, and the mark that was taken off at once must come
        // back.
        Assert.False(
            game.Driver.Ask(_ => game.Equipment.SetProtectedAsync(game.Equipment.FindOwnedEquipment(ring), false))
        );
        Assert.True(game.Equipment.FindOwnedEquipment(ring).IsProtected);
    }

    [Fact]
    public void After_a_protection_that_another_account_has_cut_off_pieces_can_be_protected_and_merged()
    {
        using EquipmentGame game = new EquipmentGame().Give(Ruby, Ruby, Ruby, Pearl);
        game.Driver.Server.DelaySeconds = 1;
        Task<bool> saved = game.Equipment.SetProtectedAsync(game.Equipment.Inventory[3], true);
        // Long enough for the request to be under way, too short for its answer.
        game.Driver.Run(0.1f);
        AccountScopedCacheCoordinator.ClearAll();
        game.Driver.StepUntil(() => saved.IsCompleted, maxSeconds: 5);
        // The cut-off change ends without success. It must also give up its hold, or no piece
        // could be protected or merged any more.
        Assert.False(saved.IsCompletedSuccessfully || game.Equipment.IsProtectionChangePending);
        List<string> rings = [.. game.Equipment.Inventory.Take(3).Select(static piece => piece.InstanceID)];
        Assert.True(
            game.Driver.Ask(_ => game.Equipment.MergeEquipmentAsync(rings, UncommonRuby, ItemRarity.Uncommon, rings[0]))
        );
    }

    /// <summary>The late answer lists what there was before the box was opened.</summary>
    [Fact]
    public void A_piece_from_a_box_stays_though_an_older_merge_is_answered_after_it()
    {
        using EquipmentGame game = new EquipmentGame().Give(Ruby, Ruby, Ruby);
        GameDriver driver = game.Driver;
        driver.Ask(_ => ItemManager.GrantRewardAsync(ItemIDType.UnknownEquipmentEpic, 1, "tryout", null));
        // Only the answer to the merge is late, so the box opened below is answered first.
        driver.Server.Troubled = ["equipmentMergeBatch"];
        driver.Server.DelaySeconds = 2;
        game.Merges.Run(game.Merges.BatchSynthesizeRoutine(null));
        driver.Run(0.5f);
        Assert.NotNull(
            driver.Ask(_ => GachaManager.Instance.OpenUnknownEquipmentAsync(ItemIDType.UnknownEquipmentEpic, 1))
        );
        driver.Run(5);
        // The merged ring and the piece from the box. The late list doesn't know the second and
        // must not remove it.
        Assert.Equal((2, 2), (game.Told().Split(' ').Length, game.Equipment.Inventory.Count));
    }

    /// <summary>The late answer lists the piece as it was before, and nobody can read the newer list.</summary>
    [Fact]
    public void What_was_put_on_while_a_box_opened_stays_on_also_when_the_line_breaks()
    {
        using EquipmentGame game = new EquipmentGame().Give(Ruby);
        GameDriver driver = game.Driver;
        driver.Ask(_ => ItemManager.GrantRewardAsync(ItemIDType.UnknownEquipmentEpic, 1, "tryout", null));
        driver.Server.Troubled = ["gachaOpenUnknownEquipment"];
        driver.Server.DelaySeconds = 3;
        Task opened = GachaManager.Instance.OpenUnknownEquipmentAsync(ItemIDType.UnknownEquipmentEpic, 1);
        driver.Run(0.5f);
        // The opening is already under way with its 3 seconds. What follows is answered at once,
        // so the server hears of the worn ring before the old list arrives.
        driver.Server.DelaySeconds = 0;
        game.Wear(Ruby);
        driver.Run(1);
        // The game can't read the newer list, so it must not take the older one for the truth.
        driver.Server.Refuse("equipmentGetState");
        driver.StepUntil(() => opened.IsCompleted, maxSeconds: 5);
        driver.Run(1);
        Assert.Equal((1, 1), (game.Equipment.EquippedItems.Count, game.Equipment.Inventory.Count));
    }

    /// <summary>The first request comes to the server last, and its answer is the first to be heard.</summary>
    [Fact]
    public void Of_boxes_that_are_opened_side_by_side_all_pieces_stay()
    {
        using var game = new EquipmentGame();
        GameDriver driver = game.Driver;
        driver.Ask(_ => ItemManager.GrantRewardAsync(ItemIDType.UnknownEquipmentEpic, 6, "tryout", null));
        driver.Server.Troubled = ["gachaOpenUnknownEquipment"];
        // The first opening never reaches the server at its first try and has to be sent again.
        driver.Server.LostRequests = 1;
        Task first = Open(1);
        driver.Run(1);
        game.Give(Ruby);
        // Brings the first opening close to its next try, so the second one is sent just before
        // it.
        driver.Run(13);
        driver.Server.DelaySeconds = 3;
        Task second = Open(2);
        driver.Run(0.5f);
        // The second opening keeps its 3 seconds, while the new try of the first is answered at
        // once.
        driver.Server.DelaySeconds = 0;
        driver.StepUntil(() => first.IsCompleted, maxSeconds: 2);
        Assert.False(second.IsCompleted);
        driver.Run(5);
        // One piece from the first opening, two from the second, and the ruby given in between.
        Assert.Equal((4, 4), (game.Told().Split(' ').Length, game.Equipment.Inventory.Count));

        static Task Open(int count) =>
            GachaManager.Instance.OpenUnknownEquipmentAsync(ItemIDType.UnknownEquipmentEpic, count);
    }

    [Fact]
    public void Pieces_that_are_merged_while_the_game_still_starts_do_not_come_back()
    {
        var files = new ForgetfulFiles();
        // Lives longer than either game, so that the second one finds the account and the three
        // rubies of the first.
        using var server = new OwnServer(new WallClock());
        using (GameDriver first = GameDriver.Start(files: files, server: new LastingServer(server)))
        {
            first.SignInWithPurse();
            first.Ask(_ => server.MarkDeveloper(AuthRuntimeContext.Uid));
            EquipmentItem ruby = (EquipmentItem)first.Find<DataManager>().ItemDB.GetItemByID(Ruby);
            first.Ask(_ => first.Find<EquipmentManager>().AddEquipmentBatchAsync([ruby, ruby, ruby]));
            first.FinishSaving();
        }
        using GameDriver next = GameDriver.Start(files: files, server: new LastingServer(server));
        next.SignInWithPurse();
        EquipmentManager equipment = next.Find<EquipmentManager>();
        next.Server.Troubled = ["equipmentGetState"];
        // The list asked for at the start holds three rubies and comes after 5 seconds. The merge
        // begins after 1 and has at most 3, so it is finished before that.
        next.Server.DelaySeconds = 5;
        equipment.Initialize();
        next.Run(1);
        bool? merged = null;
        equipment.Run(EquipmentMergeManager.Instance.BatchSynthesizeRoutine(any => merged = any));
        next.StepUntil(() => merged is not null, maxSeconds: 3);
        // Gives the old list time to arrive before the bag is counted.
        next.Run(10);
        Assert.Equal((true, 1), (merged, equipment.Inventory.Count));
    }

    /// <summary>The merge has happened, but its answer was lost, and then the server knew nothing of it.</summary>
    [Fact]
    public void Merged_pieces_vanish_even_if_nobody_could_read_the_list_after_a_refusal()
    {
        using EquipmentGame game = new EquipmentGame().Give(Ruby, Ruby, Ruby);
        game.Driver.Server.LostAnswers = 1;
        bool? merged = null;
        game.Merges.Run(game.Merges.BatchSynthesizeRoutine(any => merged = any));
        game.Driver.Run(1);
        // The server has merged, but from now on refuses both the repeated merge and the list, so
        // the game can't find out.
        game.Driver.Server.Refuse("equipmentMergeBatch", "equipmentGetState");
        game.Driver.StepUntil(() => merged is not null, maxSeconds: 40);
        game.Driver.Server.IsRefusing = false;
        // The merge is told as failed, and the bag still shows what it knew before.
        Assert.Equal((false, 3), (merged, game.Equipment.Inventory.Count));
        // Nobody asks again here: the game must learn by itself of the merge once the server
        // answers.
        game.Driver.StepUntil(() => game.Pieces == "UncommonRubyRing | ", maxSeconds: 20);
    }

    [Fact]
    public void Whoever_has_asked_before_a_change_gets_the_list_after_it()
    {
        using EquipmentGame game = new EquipmentGame().Give(Ruby, Pearl);
        game.Driver.Server.DelaySeconds = 3;
        Task<List<EquipmentService.EquipmentEntryDto>?> old = EquipmentService.GetEquipmentAsync(forceRefresh: true);
        // Lets the question go out before the piece is removed, so its answer is older than the
        // change.
        game.Driver.Run(0.1f);
        game.Driver.Server.DelaySeconds = 0;
        game.Equipment.RemoveEquipment(game.Equipment.Inventory[0]);
        // Whoever asked first gets the list without the ruby, though the answer to his question
        // still had it.
        Assert.Equal(Pearl, game.Driver.Ask(_ => old).Single().ItemId);
        Assert.Equal("CommonPearlEarring | ", game.Pieces);
        // The service still knows the newer list, without asking.
        game.Driver.Server.IsCut = true;
        Assert.Equal(
            Pearl,
            game.Driver.Ask(static _ => EquipmentService.GetEquipmentAsync(forceRefresh: false)).Single().ItemId
        );
    }

    [Fact]
    public void A_slot_is_paid_once_and_makes_its_piece_better()
    {
        using EquipmentGame game = new EquipmentGame(scene: "ground").Give(Ruby);
        game.GiveGrindstones(20);
        Player hero = game.Driver.Put<Player>("warrior", 3, 3);
        game.Wear(Ruby);
        float before = hero.AttributeSystem.GetCalculateStat(StatType.CriticalDamage);
        (game.Driver.Server.Troubled, game.Driver.Server.LostAnswers) = (["equipmentUpgrade"], 2);
        // Two lost answers end the first call as failed. The second must find the raise that was
        // already paid, so the slot stands at level 1 and 10 of 20 stones are left.
        Assert.False(game.Driver.Ask(_ => game.Equipment.TryUpgradeEquipmentSlotServerAsync(EquipmentType.Ring, 1)));
        Assert.True(game.Driver.Ask(_ => game.Equipment.TryUpgradeEquipmentSlotServerAsync(EquipmentType.Ring, 1)));
        Assert.Equal(
            (1, 10),
            (
                game.Equipment.GetEquipmentSlotLevel(EquipmentType.Ring),
                game.Driver.Find<SaveLoadDataManager>().Server.grindstone
            )
        );
        // Level 1 adds one share of SlotStatBonusPerLevel to the ring's 0.03.
        Assert.Equal(
            before + 0.03f * game.Equipment.SlotStatBonusPerLevel,
            hero.AttributeSystem.GetCalculateStat(StatType.CriticalDamage),
            4
        );
        Assert.False(game.Driver.Ask(_ => game.Equipment.TryUpgradeEquipmentSlotServerAsync(EquipmentType.Ring, 1)));
        game.Settle();
    }

    [Fact]
    public void A_raise_that_the_disk_cannot_note_is_not_asked_for()
    {
        var files = new ForgetfulFiles();
        using var game = new EquipmentGame(files);
        game.Driver.FinishSaving();
        files.CallsLeft = 0;
        Assert.False(game.Driver.Ask(_ => game.Equipment.TryUpgradeEquipmentSlotServerAsync(EquipmentType.Ring, 1)));
        files.CallsLeft = int.MaxValue;
        game.Driver.Log.Errors.Clear();
        // The raise is noted on the disk before it is sent. If it can't be, nothing may go out,
        // because after a lost answer nobody would know to ask for it again.
        Assert.DoesNotContain(game.Driver.Server.Calls, static call => call.Function == "equipmentUpgrade");
    }

    [Fact]
    public void A_late_answer_to_a_raise_brings_back_no_grindstones_that_were_spent_meanwhile()
    {
        using var game = new EquipmentGame();
        game.GiveGrindstones(20);
        // Whoever reads the purse from now on is told 3, as if 17 stones had been spent elsewhere.
        game.Driver.Server.Instead = new Dictionary<string, string>
        {
            ["walletGetBalances"] = """{"ok":true,"data":{"entries":[{"currency":"Grindstone","amount":3}]}}""",
        };
        game.Driver.Server.DelaySeconds = 1;
        Task<bool> raise = game.Equipment.TryUpgradeEquipmentSlotServerAsync(EquipmentType.Ring, 1);
        game.Driver.Run(0.5f);
        UserCurrencyManager purse = game.Driver.Find<UserCurrencyManager>();
        // Comes between the sending of the raise and its answer, which was reckoned with an older
        // count.
        purse.ApplyBalancesSnapshotFromServer(new() { ["Grindstone"] = 3 });
        List<int> shown = [];
        purse.OnGrindstoneChanged += shown.Add;
        Assert.True(game.Driver.Ask(_ => raise));
        // No other number may be shown, not even for a moment. If nothing is told at all, that
        // passes too.
        Assert.All(shown, static stones => Assert.Equal(3, stones));
    }

    /// <summary>The server learns of them later than the player sees them.</summary>
    [Fact]
    public void Grindstones_that_were_just_found_can_be_spent()
    {
        using var game = new EquipmentGame();
        var purse = game.Driver.Find<UserCurrencyManager>();
        Assert.True(purse.TrySpendSatietyLocalFirstForRun(10, (int)PlayerType.Warrior, "run", false, 1, 1));
        // The stones are in the purse at once and still on their way to the server. The raise has
        // to wait for them, or the server would find too few.
        Assert.True(purse.TryModifyCurrencyLocalFirst("Grindstone", 20, "found", null));
        Assert.True(game.Driver.Ask(_ => game.Equipment.TryUpgradeEquipmentSlotServerAsync(EquipmentType.Ring, 1)));
        // 20 were found and 10 paid, by the server's own count.
        Assert.Equal(10, game.Driver.Find<SaveLoadDataManager>().Server.grindstone);
    }

    [Theory, InlineData(1, false), InlineData(2, false), InlineData(0, true)]
    public void Several_pieces_come_once_each(int lostAnswers, bool isRefused)
    {
        using var game = new EquipmentGame();
        // Only the call for several pieces is hit. Give demands that all three come, so after a
        // refusal the game must get them in another way.
        game.Driver.Server.Troubled = ["equipmentAddBatch"];
        game.Driver.Server.LostAnswers = lostAnswers;
        game.Driver.Server.IsRefusing = isRefused;
        game.Give(Ruby, Pearl, Ruby);
        Assert.Equal(
            ("CommonRubyRing CommonPearlEarring CommonRubyRing | ", "CommonRubyRing CommonPearlEarring CommonRubyRing"),
            (game.Pieces, game.Told())
        );
    }

    [Fact]
    public void A_piece_whose_answer_was_lost_has_come_even_if_nobody_knew_the_list_before()
    {
        using var game = new EquipmentGame();
        // Without a known list the service can't find the new piece by comparing before and after.
        EquipmentService.ClearAccountScopedCache();
        game.Driver.Server.Troubled = ["equipmentAdd"];
        // The server has added the piece, but both answers are lost. The caller must still be told
        // of one.
        game.Driver.Server.LostAnswers = 2;
        Assert.NotNull(game.Driver.Ask(_ => EquipmentService.AddEquipmentAsync(Ruby, 0, 0)));
    }

    [Fact]
    public void An_auto_merge_takes_three_of_a_kind_its_own_results_too_and_leaves_the_oldest()
    {
        using EquipmentGame game = new EquipmentGame().Give([
            .. Enumerable.Repeat(Ruby, 10),
            Pearl,
            RareRuby,
            RareRuby,
            RareRuby,
        ]);
        string oldest = game.Equipment.Inventory[0].InstanceID;
        bool? merged = null;
        game.Merges.Run(game.Merges.BatchSynthesizeRoutine(any => merged = any));
        game.Driver.StepUntil(() => merged is not null, maxSeconds: 20);
        // Ten rubies make three uncommon rings and leave one over. Those three make one rare ring,
        // which joins the three given ones. The four rare rings are left alone, though three of
        // them would be enough for a merge.
        Assert.Equal(
            (true, "CommonRubyRing CommonPearlEarring RareRubyRing RareRubyRing RareRubyRing RareRubyRing | "),
            (merged, game.Pieces)
        );
        Assert.Equal(oldest, game.Equipment.Inventory[0].InstanceID);
    }

    [Fact]
    public void Without_a_line_an_auto_merge_fails_and_says_so()
    {
        using EquipmentGame game = new EquipmentGame().Give(Pearl, Pearl, Pearl);
        game.Driver.Server.IsCut = true;
        int failures = 0;
        bool? merged = null;
        game.Merges.Run(game.Merges.BatchSynthesizeRoutine(any => merged = any, () => failures++));
        // The game tries for a while before it gives up, hence the long wait.
        game.Driver.StepUntil(() => failures > 0, maxSeconds: 200);
        // A failure calls only the second callback, so the first has told nothing.
        Assert.Null(merged);
    }

    /// <summary>The player would read that they have failed, though the server has made them.</summary>
    [Fact]
    public void A_screen_that_fails_makes_no_change_fail()
    {
        using EquipmentGame game = new EquipmentGame().Give(Ruby, Ruby, Ruby, Pearl);
        // Throws at each change of the bag. Wearing, protecting and merging must all succeed
        // nevertheless.
        game.Equipment.OnInventoryChanged += static () => throw new InvalidOperationException("listener");
        game.Wear(Pearl);
        Assert.True(game.Driver.Ask(_ => game.Equipment.SetProtectedAsync(game.Equipment.EquippedItems[0], true)));
        bool? merged = null;
        game.Merges.Run(game.Merges.BatchSynthesizeRoutine(any => merged = any));
        game.Driver.StepUntil(() => merged is not null, maxSeconds: 5);
        Assert.Equal((true, "UncommonRubyRing | CommonPearlEarring"), (merged, game.Pieces));
        // Shows that the listener did run and fail, and takes its errors out of the log.
        Assert.NotEqual(0, game.Driver.Log.Errors.RemoveAll(static error => error.Contains("listener")));
    }

    [Fact]
    public void Only_pieces_that_the_player_did_not_have_are_told_as_won()
    {
        using EquipmentGame game = new EquipmentGame();
        // The entry with item 5 is no equipment and doesn't reach the bag. The pearl without an id
        // does, but can't be named as won, so only "a" is left.
        List<string> won = game.Equipment.ApplyServerList(
            EquipmentService.ApplyAuthoritativeSnapshot(
                new()
                {
                    items =
                    [
                        new() { instanceId = "a", itemId = UncommonRuby },
                        new() { instanceId = "b", itemId = 5 },
                        new() { itemId = Pearl },
                    ],
                }
            ),
            collectNewInstanceIds: true
        );
        // The server said nothing of a rarity here. It comes from the item, an uncommon ring.
        Assert.Equal(
            ("a", "UncommonRubyRing CommonPearlEarring | ", ItemRarity.Uncommon),
            (string.Join(' ', won), game.Pieces, game.Equipment.Inventory[0].CurrentRarity)
        );
        // "a" is already owned and is not told again, though it comes with another item this time.
        Assert.Equal(
            "c",
            string.Join(
                ' ',
                game.Equipment.MergeServerCreatedEquipment([
                    new() { InstanceId = "a", ItemId = Pearl },
                    new() { InstanceId = "c", ItemId = Pearl },
                ])
            )
        );
        // The new piece is also noted in the save, as waiting to be shown.
        Assert.Contains("c", game.Driver.Find<SaveLoadDataManager>().GetPendingEquipmentInventoryInstanceIds());
    }
}
