/*
 * Tests how pieces of equipment are made, worn, merged and protected, and how slots are raised.
 * Most tests use a developer account, because `Add` is refused to others, and then find pieces by
 * their place in the list from `List`. That order changes when a piece is put on or taken off, so
 * the helpers read the list again before they pick an instance. `Merge` takes every piece that the
 * account has, so a test must add exactly those it wants merged.
 */
using Xunit;

public sealed class EquipmentTests
{
    // Each step in rarity is a thousand more, and each tier ten.
    const int Ruby = 10201,
        FineRuby = 11201,
        RareRuby = 12201,
        UniqueRuby = 13201,
        RaisedUniqueRuby = 13211,
        BestRuby = 14231,
        BeyondTheBest = 15201,
        Horns = 13204,
        Pearl = 10001,
        UniqueEarring = 13004;

    [Fact]
    public async Task Only_developers_make_pieces_and_only_those_that_there_are()
    {
        await using OneAccount account = await OneAccount.Start();
        EquipmentMutationResponse refused = await account.Ask<EquipmentMutationResponse>(
            "equipmentAdd",
            new EquipmentAddRequest { itemId = Ruby }
        );
        Assert.Equal((false, "PERMISSION_DENIED", 0), (refused.ok, refused.error, refused.items.Count));
        await account.Server.MarkDeveloper(account.Player.Identity.uid);
        // This gives 12204, one step in rarity below the horns. The catalog has no such piece, so
        // even a developer can't make it.
        const int RareHorns = Horns - 1000;
        Assert.Equal("ERR_INVALID_ITEM", (await Add(account, RareHorns)).error);
        // A single piece in the list also shows that the two refused tries left nothing behind.
        Assert.Single((await Add(account, Horns)).items);
    }

    [Fact]
    public async Task Pieces_are_worn_in_their_slot()
    {
        await using OneAccount account = await OneAccount.StartAsDeveloper();
        await Add(account, Ruby, Ruby, Pearl);
        Assert.Equal((true, "[Ring] Ring Earring"), await Wear("Ring", 0));
        // The other ring takes its place, and the first one moves to the end.
        Assert.Equal((true, "[Ring] Earring Ring"), await Wear("Ring", 1, isRepeated: true));
        // Index 1 is now the earring, which doesn't fit a bracelet slot. The refusal leaves the
        // order and the worn ring as they were.
        Assert.Equal((false, "[Ring] Earring Ring"), await Wear("Bracelet", 1));
        // The worn piece stands first, so index 0 is the ring. Once taken off it goes to the end,
        // behind the ring that was replaced before.
        Assert.Equal(
            (true, "Earring Ring Ring"),
            Told(
                await account.Ask<EquipmentMutationResponse>(
                    "equipmentUnequip",
                    new EquipmentUnequipRequest { instanceId = (await List(account))[0].instanceId }
                )
            )
        );

        async Task<(bool, string)> Wear(string slot, int index, bool isRepeated = false)
        {
            // The request is built once, before anything is sent. A repeat thus names the same
            // instance under the same key, although the first sending has already changed the
            // order of the list.
            var request = new EquipmentEquipRequest
            {
                instanceId = (await List(account))[index].instanceId,
                slot = slot,
                idempotencyKey = Guid.NewGuid().ToString(),
            };
            if (isRepeated)
                await account.Ask<EquipmentMutationResponse>("equipmentEquip", request);
            return Told(await account.Ask<EquipmentMutationResponse>("equipmentEquip", request));
        }

        // What is worn stands in brackets.
        static (bool IsDone, string Pieces) Told(EquipmentMutationResponse answer) =>
            (
                answer.ok,
                string.Join(
                    ' ',
                    answer.items.Select(piece =>
                        piece.equippedSlot.Length > 0
                            ? $"[{EquipmentKind.Of(piece.itemId).Slot}]"
                            : $"{EquipmentKind.Of(piece.itemId).Slot}"
                    )
                )
            );
    }

    [Theory]
    [InlineData("three of a kind", "", RareRuby, FineRuby, FineRuby, FineRuby)]
    [InlineData("too few", "ERR_INVALID_MATERIAL", FineRuby, Ruby, Ruby)]
    [InlineData("another kind", "ERR_INVALID_MATERIAL", FineRuby, Ruby, Ruby, Pearl)]
    [InlineData("two steps at once", "ERR_INVALID_MATERIAL", RareRuby, Ruby, Ruby, Ruby)]
    [InlineData("without the price", "ERR_NOT_ENOUGH_CURRENCY", UniqueRuby, RareRuby, RareRuby, RareRuby)]
    [InlineData("any of the slot", "", RaisedUniqueRuby, UniqueRuby, Horns)]
    [InlineData("another slot", "ERR_INVALID_MATERIAL", RaisedUniqueRuby, UniqueRuby, UniqueEarring)]
    [InlineData("the end of the way", "ERR_INVALID_MATERIAL", BeyondTheBest, BestRuby, BestRuby, BestRuby)]
    public async Task A_merge_follows_the_rule(string what, string error, int result, params int[] parts)
    {
        // In the cases, `result` is the id asked for and `parts` are the pieces owned, the first
        // being the base. For example, three of 11201 become one 12201, while three of 10201 can't
        // become 12201 directly. `what` only names the case in the failure message.
        await using OneAccount account = await OneAccount.StartAsDeveloper();
        await Add(account, parts);
        // Kept for the refused cases: a merge that fails must leave the same ids in the same
        // order. One that succeeds must leave the result alone, as all parts are used up.
        string before = Text(await List(account));
        EquipmentMutationResponse answer = await Merge(account, result);
        Assert.True(error == answer.error, $"{what}: {answer.error}");
        Assert.Equal(error.Length == 0 ? $"{result}" : before, Text(await List(account)));
    }

    [Fact]
    public async Task What_is_protected_is_neither_used_up_nor_thrown_away()
    {
        await using OneAccount account = await StartBeforeMerge();
        await Protect(account, 1);
        // The protected piece is the second one, which would be consumed. Protecting the first
        // would not stop the merge, as the next test shows.
        Assert.Equal("ERR_EQUIPMENT_PROTECTED", (await Merge(account, UniqueRuby)).error);
        Assert.Equal(
            "ERR_EQUIPMENT_PROTECTED",
            (
                await account.Ask<EquipmentMutationResponse>(
                    "equipmentDelete",
                    new EquipmentDeleteRequest { instanceId = (await List(account))[1].instanceId }
                )
            ).error
        );
        await Protect(account, 1, false);
        // Taking the protection off is the only change since the refusal, so it was the cause. The
        // refused merge also doesn't block this one, though both have the same empty key.
        Assert.True((await Merge(account, UniqueRuby)).ok);
    }

    [Fact]
    public async Task A_merge_takes_its_price_once_and_its_first_piece_stays_protected()
    {
        await using OneAccount account = await StartBeforeMerge();
        await Protect(account, 0);
        // The second call reads the list again and finds only the merged piece, so its request
        // differs from the first. The shared key still makes it a repeat that brings back the
        // earlier result.
        EquipmentMutationResponse done = await Merge(account, UniqueRuby, "once"),
            again = await Merge(account, UniqueRuby, "once");
        // The merge costs 2 of the 5 stones. The repeat must show 3 as well, not 1.
        Assert.Equal((true, 5L - 2), (done.ok, done.phantasmStone));
        Assert.Equal((true, 5L - 2), (again.idempotent, again.phantasmStone));
        Assert.Equal(Text(done.items), Text(again.items));
        Assert.True(again.items.Single().isProtected);
    }

    [Fact]
    public async Task A_slot_is_raised_for_grindstones()
    {
        await using OneAccount account = await OneAccount.Start();
        // The grindstones are earned in a run that has lasted five minutes, so entering and
        // waiting must come before `Earn`.
        await account.Enter(0);
        account.WaitMinutes(5);
        Assert.True((await account.Earn("Grindstone", 40)).ok);
        // The steps cost 10, 12 and 14. Two at once take 22 and leave 18, and the third leaves 4.
        Assert.Equal((true, 2, 40 - 10 - 12), await Raise("Ring", 2));
        Assert.Equal((true, 3, 40 - 10 - 12 - 14), await Raise("Ring", 1));
        // The next step can't be paid with 4 stones. This refusal and the two after it must change
        // neither level nor stones.
        Assert.Equal((false, 3, 4), await Raise("Ring", 1));
        Assert.Equal((false, 3, 4), await Raise("Ring", 98));
        Assert.Equal((false, 3, 4), await Raise("ring", -1));

        // Reads the level of the ring slot whatever `slot` says, so a refused request is also
        // checked against the ring.
        async Task<(bool IsRaised, int Level, int Grindstones)> Raise(string slot, int delta)
        {
            EquipmentUpgradeResponse answer = await account.Ask<EquipmentUpgradeResponse>(
                "equipmentUpgrade",
                new EquipmentUpgradeRequest { slot = slot, delta = delta }
            );
            return (answer.ok, answer.slotLevels.Ring, answer.grindstone);
        }
    }

    /// <summary>A developer with three pieces that can be merged, and five stones to pay for it.</summary>
    static async Task<OneAccount> StartBeforeMerge()
    {
        OneAccount account = await OneAccount.StartAsDeveloper();
        await Add(account, RareRuby, RareRuby, RareRuby);
        // The run is entered before the stones are earned. The check on `Earn` makes a failed
        // preparation show here and not as a missing price in the merge.
        await account.Enter(0);
        Assert.True((await account.Earn("PhantasmStone", 5)).ok);
        return account;
    }

    /// <summary>
    /// `index` refers to the list as it stands at the time of the call, not to the order in which
    /// the pieces were added.
    /// </summary>
    static async Task Protect(OneAccount account, int index, bool isProtected = true) =>
        Assert.True(
            (
                await account.Ask<EquipmentMutationResponse>(
                    "equipmentSetProtected",
                    new EquipmentSetProtectedRequest
                    {
                        instanceId = (await List(account))[index].instanceId,
                        isProtected = isProtected,
                    }
                )
            ).ok
        );

    static Task<EquipmentMutationResponse> Add(OneAccount account, params int[] pieces) =>
        account.Ask<EquipmentMutationResponse>(
            "equipmentAddBatch",
            new EquipmentAddBatchRequest
            {
                entries = [.. pieces.Select(static piece => new EquipmentAddBatchEntry { itemId = piece })],
            }
        );

    /// <summary>Merges all pieces of the account into its first one.</summary>
    static async Task<EquipmentMutationResponse> Merge(OneAccount account, int result, string key = "")
    {
        // The base is the first of the parts and also stays in the list of those to remove. At
        // least one piece is needed, or `parts[0]` throws. `currentRarity` is worked out from the
        // result, not from the parts: 13201 / 1000 is 13, less 10 gives 3.
        List<string> parts = [.. (await List(account)).Select(static piece => piece.instanceId)];
        return await account.Ask<EquipmentMutationResponse>(
            "equipmentMerge",
            new EquipmentMergeRequest
            {
                baseInstanceId = parts[0],
                instanceIdsToRemove = parts,
                newItemId = result,
                currentRarity = result / 1000 - 10,
                idempotencyKey = key,
            }
        );
    }

    static async Task<List<EquipmentEntryFb>> List(OneAccount account) =>
        (await account.Ask<EquipmentStateResponse>("equipmentGetState")).items;

    /// <summary>
    /// Compares item ids and their order only; instance ids, slots and protection don't show in the
    /// text.
    /// </summary>
    static string Text(List<EquipmentEntryFb> pieces) => string.Join(' ', pieces.Select(static piece => piece.itemId));
}
