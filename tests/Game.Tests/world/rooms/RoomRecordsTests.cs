/*
 * Checks what a room remembers in the saved game about its pots, chests, altars and shops. Each
 * test changes things through the room's Records and reads them back there, in the save object or
 * on disk. Room and save entry are tied together only by their floor number, which is 3 in both.
 */
using Xunit;

public sealed class RoomRecordsTests : IDisposable
{
    const string Pot = "pot|room|tile_1_1",
        Chest = "chest|room|tile_2_2",
        Altar = "altar|room|tile_3_3";

    readonly SavedGame _game = new SavedGame().Load();
    readonly RoomController _room = new() { roomData = new(default, RoomType.Combat, 80, 0, 3) };
    readonly RoomMinimalSave _save = new() { floorIndex = 3 };

    RoomRecords Records => _room.Records;

    /// <summary>
    /// The entry has to be in the progress before a test asks for Records. Finish settles what
    /// loading may have left to write, so that the first count starts clean.
    /// </summary>
    public RoomRecordsTests()
    {
        _game.Save.Progress.rooms.Add(_save);
        _game.Finish();
    }

    public void Dispose() => _game.Dispose();

    /// <summary>
    /// A reward goes from pending to consumed and never back. Consuming clears the pending mark,
    /// and a repeated or late call changes nothing and so writes nothing.
    /// </summary>
    [Fact]
    public void What_was_used_up_is_remembered_and_saved_once()
    {
        Assert.Equal(1, Saves(() => Records.MarkObjectRewardPending(Pot, true)));
        Assert.True(Records.IsObjectRewardPending(Pot));
        Assert.Equal(1, Saves(() => Records.MarkObjectConsumed(Pot, true)));
        Assert.Equal(0, Saves(() => Records.MarkObjectConsumed(Pot, true)));
        Assert.Equal(0, Saves(() => Records.MarkObjectRewardPending(Pot, true)));
        Assert.Equal((true, false), (Records.IsObjectConsumed(Pot), Records.IsObjectRewardPending(Pot)));
        Assert.Equal([Pot], _game.OnDisk().activeRun.progress.rooms[0].consumedObjectKeys);
    }

    [Fact]
    public void A_blessing_stays_with_its_chest_whatever_older_saves_lack()
    {
        // Keys and item ids are two lists matched by position, and here the ids are too few:
        // \"old\" has 1001, \"older\" has none and reads as 0. A new chest must still get its own
        // id, not fill the gap of another.
        _save.chestBlessCommitObjectKeys.AddRange(["old", "older", "old"]);
        _save.chestBlessCommitItemIds.Add(1001);
        Assert.Equal(1, Saves(() => Records.SetCommittedChestBlessItemId(Chest, 1002, true)));
        Assert.Equal(0, Saves(() => Records.SetCommittedChestBlessItemId(Chest, 1002, true)));
        // An id of 0 is no blessing and leaves 1002 in place.
        Records.SetCommittedChestBlessItemId(Chest, 0, true);
        Assert.Equal((1001, 0, 1002), (Of("old"), Of("older"), Of(Chest)));
        Records.ClearCommittedChestBlessItemId("old", true);
        Assert.Equal((0, 1002), (Of("old"), Of(Chest)));
        // Clearing takes out both entries of the doubled key, or the second would come to light
        // again.
        Assert.Equal(["older", Chest], _save.chestBlessCommitObjectKeys);

        int Of(string key) => Records.TryGetCommittedChestBlessItemId(key, out int id) ? id : 0;
    }

    [Fact]
    public void An_altar_keeps_its_own_copy_of_what_it_offers_until_it_is_settled()
    {
        var blessing = new BlessSaveData { itemId = 1003 };
        Records.SetCommittedAltarBlessOffer(Altar, blessing, true, true);
        // Changed after it was handed over, to show that the stored offer still has 1003.
        blessing.itemId = 7;
        Assert.True(Records.TryGetCommittedAltarBlessOffer(Altar, out AltarBlessOfferSave? offer));
        Assert.Equal(
            (1003, Altar, false, true, 1),
            (
                offer.blessing.itemId,
                offer.blessing.sourceOfferKey,
                offer.resolved,
                offer.fromPendingUnlockPool,
                offer.stateVersion
            )
        );
        Records.MarkCommittedAltarBlessOfferResolved(Altar, true);
        // The offer was fetched before it was settled, so it is the stored object itself and no
        // copy.
        Assert.True(offer.resolved);

        // An altar known only by an item id gets an offer too, but with state version 0 instead of
        // 1.
        Records.SetCommittedAltarBlessItemId("older altar", 1004, true);
        Records.MarkCommittedAltarBlessOfferResolved("older altar", true);
        Assert.True(Records.TryGetCommittedAltarBlessOffer("older altar", out offer));
        Assert.Equal((1004, true, 0), (offer.blessing?.itemId, offer.resolved, offer.stateVersion));
    }

    [Fact]
    public void A_shop_keeps_its_newest_stock()
    {
        Records.SaveZerizShopStock(new() { objectKey = "shop", rerollCount = 1 }, true);
        Records.SaveZerizShopStock(new() { objectKey = "shop", rerollCount = 2 }, true);
        Assert.True(Records.TryGetZerizShopStock("shop", out ZerizShopStockSave? stock));
        Assert.Equal((2, 1), (stock.rerollCount, _save.zerizShops.Count));
    }

    [Fact]
    public void A_room_that_the_save_does_not_know_remembers_nothing()
    {
        // The floor number is -1 now, so the visit id names the room: visit 2 is kept as -100001.
        // Until the entry has that number the first mark is lost, and an empty key is dropped even
        // after it.
        _room.roomData = new(default, RoomType.Blessing, 80, 0, -1);
        _room.roomData.SetSecretVisitId(2);
        Records.MarkObjectConsumed(Pot, true);
        Assert.False(Records.IsObjectConsumed(Pot));
        _save.floorIndex = -100001;
        Records.MarkObjectConsumed(Pot, true);
        Records.MarkObjectConsumed("", true);
        Assert.Equal([Pot], _save.consumedObjectKeys);
    }

    /// <summary>
    /// Counts the writes that a change causes. Time moves on and Finish is called before the second
    /// reading, so that a delayed write counts here and not for the next change.
    /// </summary>
    int Saves(Action change)
    {
        int before = _game.Written;
        change();
        _game.Step(0.3f);
        _game.Finish();
        return _game.Written - before;
    }
}
