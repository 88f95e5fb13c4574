/*
 * Checks that a change in the save and its message in the queue reach the disk together or not at
 * all, and that trouble with the disk loses neither. ForgetfulFiles is the disk: CallsLeft says
 * how many calls it still takes, and Unreadable names a file that can't be read for now. It
 * outlives each SavedGame, so a second game on it finds what the first has left. Waiting shows
 * what the queue holds in memory, OnDisk what its file holds.
 */
using System.Text;
using Engine;
using OutGame.Backend;
using Xunit;

/// <summary>What the disk makes of a change and its message.</summary>
public sealed class OutboundDiskTests
{
    const string File = "outbound_queue.json";

    readonly ForgetfulFiles _disk = new();

    [Fact]
    public void No_power_cut_leaves_a_change_without_its_message()
    {
        // A fixed seed, so a failure comes back at the same cut.
        var chance = new Random(29);
        int finished = 0;
        for (int cut = 0; cut < 200; cut++)
        {
            using var game = new SavedGame(_disk);
            // The queue may be read before the save or after it.
            if (chance.Next(2) == 0)
                Assert.NotNull(Waiting);
            game.Load();
            // What had been finished before the cut must be there. The change under way at the cut
            // may have survived or not, so there can be more.
            Assert.InRange(game.Save.Server.starGem, finished, int.MaxValue);
            // Each change adds one gem and one message, so after any cut the two counts agree:
            // with 5 gems, 5 messages wait.
            Assert.Equal(game.Save.Server.starGem, Waiting.Length);
            _disk.CallsLeft = chance.Next(1, 60);
            do
            {
                // Reached after loading or after a Finish that succeeded, so this number is on the
                // disk for certain.
                finished = game.Save.Server.starGem;
                // The game saves whenever it likes, also between the two.
                game.Save.Server.starGem++;
                if (chance.Next(2) == 0)
                    game.Save.SaveGame();
                // The new count is the key, so no two messages share one.
                Put($"{game.Save.Server.starGem}");
                if (chance.Next(2) == 0)
                    game.Step();
            } while (game.Finish());
            _disk.Restart(chance);
        }
        // A file cut off in the middle of a write must not be taken for a damaged one.
        Assert.DoesNotContain(_disk.Names(), name => name.Contains("broken"));
    }

    [Fact]
    public void What_a_full_disk_refuses_waits_for_it_and_for_nothing_else()
    {
        using SavedGame game = new SavedGame(_disk).Load();
        // Set after loading, so that the failure hits the writes.
        _disk.CallsLeft = 1;
        Assert.True(Put("kept"));
        // This one promises that the message is on the disk, so on failure it says no and takes it
        // back. The next call also says no but keeps its message, as the list below shows.
        Assert.False(game.Await(DurableOutboundQueue.TryEnqueuePersisted(Item("taken back"))));
        Assert.False(
            game.Await(
                DurableOutboundQueue.PreserveBorderBlockadeResult(
                    "a",
                    "event",
                    "live",
                    new() { attemptId = "1", idempotencyKey = "raid" }
                )
            )
        );
        Assert.Equal(["kept", "raid"], Waiting);
        // Kept holds what has reached the disk, while Waiting also shows what is only in memory.
        Assert.Empty(Game.Own<OutboundQueue>().Kept);

        _disk.CallsLeft = int.MaxValue;
        // Nobody saves, and nothing else happens.
        Assert.True(
            SpinWait.SpinUntil(
                () =>
                {
                    // Stepping is all that happens here, so the queue has to try again by itself.
                    game.Step(0.1f);
                    return Game.Own<OutboundQueue>().Kept.Count() == 2;
                },
                TimeSpan.FromSeconds(30)
            )
        );
        Assert.True(game.Await(DurableOutboundQueue.TryEnqueuePersisted(Item("kept too"))));
        // The messages that had to wait stay ahead of the later one.
        Assert.Equal(["kept", "raid", "kept too"], OnDisk().Select(item => item.idempotencyKey));
    }

    [Fact]
    public void What_a_full_disk_refuses_goes_on_when_the_game_begins_anew()
    {
        // Both games share this writer, so what it couldn't write for the first can reach the
        // second.
        var writer = new LocalSaveWriter(_disk, SaveLoadDataManager.FileName);
        using (var game = new SavedGame(_disk))
        {
            game.Game.Add(writer);
            game.Load();
            _disk.CallsLeft = 1;
            game.Save.Server.starGem = 7;
            Put("kept");
            // False shows that not everything was written before the first game ends.
            Assert.False(game.Finish());
        }
        _disk.CallsLeft = int.MaxValue;
        using var next = new SavedGame(_disk);
        next.Game.Add(writer);
        Assert.Equal(7, next.Load().Save.Server.starGem);
        Assert.Equal(["kept"], Waiting);
        next.Save.SaveGame();
        Assert.True(next.Finish());
        Assert.Equal("kept", Assert.Single(OnDisk()).idempotencyKey);
    }

    [Fact]
    public void A_file_that_cant_be_read_just_now_is_read_later_and_loses_nothing()
    {
        _disk.Write(File, Encoding.UTF8.GetBytes(new WireJson().Write(new PersistedQueue { items = [Item("old")] })));
        _disk.Unreadable = File;
        using SavedGame game = new SavedGame(_disk).Load();
        // Taken while the old queue can't be read, so the game doesn't yet know what stands before
        // it.
        Put("new");
        Assert.True(game.Finish());
        _disk.Unreadable = null;
        // The file still holds the old message alone: writing "new" now would have wiped it out.
        Assert.Equal("old", Assert.Single(OnDisk()).idempotencyKey);
        Assert.True(
            SpinWait.SpinUntil(
                () =>
                {
                    game.Step();
                    return Waiting.Length == 2;
                },
                TimeSpan.FromSeconds(30)
            )
        );
        game.Step();
        Assert.True(game.Finish());
        // The old one comes first, although the game knew of the new one earlier.
        Assert.Equal(["old", "new"], OnDisk().Select(item => item.idempotencyKey));
    }

    [Fact]
    public void The_save_doesnt_wait_for_an_unreadable_list_of_what_was_given_up()
    {
        const string GivenUp = "outbound_queue.deadletter.json";
        _disk.Write(
            GivenUp,
            Encoding.UTF8.GetBytes(new WireJson().Write(new PersistedQueue { items = [Item("old")] }))
        );
        _disk.Unreadable = GivenUp;
        using SavedGame game = new SavedGame(_disk).Load();
        Put("1");
        // Giving up moves the messages of the account into the second file, which can't be read at
        // this moment.
        DurableOutboundQueue.ClearForUid("a");
        game.Save.SaveGame();
        // The save is finished all the same, and "1" waits in memory until the list can be read.
        Assert.True(game.Finish());
        _disk.Unreadable = null;
        Put("2");
        DurableOutboundQueue.ClearForUid("a");
        Assert.True(game.Finish());
        // Nothing was overwritten: the old entry stays first, and "1" follows although it was
        // given up while the file was unreadable.
        Assert.Equal(["old", "1", "2"], OnDisk(GivenUp).Select(item => item.idempotencyKey));
    }

    [Fact]
    public void A_write_that_was_cut_off_before_its_first_byte_is_no_empty_queue()
    {
        _disk.Write(File, Encoding.UTF8.GetBytes(new WireJson().Write(new PersistedQueue { items = [Item("old")] })));
        // The empty file beside the real one must not win over it, or "old" would be lost.
        _disk.Write(File + ".tmp", []);
        using SavedGame game = new SavedGame(_disk).Load();
        Assert.Equal(["old"], Waiting);
    }

    [Theory]
    [InlineData(File)]
    [InlineData("outbound_queue.deadletter.json")]
    public void A_damaged_file_is_set_aside(string name)
    {
        // JSON that breaks off, in the queue itself or in the list of what was given up.
        _disk.Write(name, "{\"items\":[{"u8);
        using SavedGame game = new SavedGame(_disk).Load();
        Put("1");
        Put("2");
        DurableOutboundQueue.ClearForUid("a");
        Assert.True(game.Finish());
        // The damaged bytes are kept unchanged under another name, so that a new file can begin in
        // their place.
        Assert.Equal("{\"items\":[{", Encoding.UTF8.GetString(_disk.Read(name + ".broken-1")));
        // Clearing the account has moved both messages here, also when this was the damaged file.
        Assert.Equal(["1", "2"], OnDisk("outbound_queue.deadletter.json").Select(item => item.idempotencyKey));
    }

    [Theory]
    [InlineData(
        QueueItemType.WalletSpendKey,
        """{"keyType":" golden_key ","amount":2}""",
        """{"keyType":"goldenKey","amount":2,"source":""}"""
    )]
    [InlineData(QueueItemType.WalletAddKey, """{"keyType":"GOLDENKEY"}""", null)]
    [InlineData(QueueItemType.WalletAddKey, "", null)]
    [InlineData(QueueItemType.WalletAddKey, "{", null)]
    [InlineData(QueueItemType.AstraUpgradeStat, """{"statType":" ATK "}""", """{"statType":"attack"}""")]
    [InlineData(QueueItemType.AstraUpgradeStat, """{"statType":"health"}""", """{"statType":"hp"}""")]
    [InlineData(QueueItemType.AstraUpgradeStat, """{"statType":"speed"}""", null)]
    public void Messages_that_the_server_wouldnt_understand_are_not_taken(
        QueueItemType type,
        string payload,
        string? taken
    )
    {
        using SavedGame game = new SavedGame(_disk).Load();
        QueueItem item = Item("1");
        item.type = type;
        item.payloadJson = payload;
        // A payload that is taken is rewritten in the item itself: " ATK " becomes "attack", and a
        // missing source is filled in as an empty one. A null in the row means that the item is
        // turned away and nothing waits.
        Assert.Equal(taken is not null, DurableOutboundQueue.Enqueue(item));
        if (taken is null)
            Assert.Empty(Waiting);
        else
            Assert.Equal(taken, item.payloadJson);
    }

    [Fact]
    public void Only_what_has_an_account_and_a_key_is_taken()
    {
        using SavedGame game = new SavedGame(_disk).Load();
        // Turned away with false and without an exception, as are the items that lack a key or an
        // account.
        Assert.False(DurableOutboundQueue.Enqueue(null));
        Assert.False(DurableOutboundQueue.Enqueue(new() { idempotencyKey = "1" }));
        Assert.False(DurableOutboundQueue.Enqueue(new() { uid = "a" }));
    }

    /// <summary>
    /// Holds the keys for account "a" in the order of the queue, which the tests compare as well.
    /// </summary>
    static string[] Waiting => [.. DurableOutboundQueue.SnapshotForUid("a").Select(item => item.idempotencyKey)];

    static bool Put(string key) => DurableOutboundQueue.Enqueue(Item(key));

    /// <summary>
    /// For this type an empty record is enough to be taken, so tests about the disk need no real
    /// payload.
    /// </summary>
    static QueueItem Item(string key) =>
        new()
        {
            uid = "a",
            type = QueueItemType.BlessSetUnlock,
            idempotencyKey = key,
            payloadJson = "{}",
        };

    /// <summary>
    /// Reads the file directly and not through the queue. The tests lift Unreadable before they
    /// call it.
    /// </summary>
    List<QueueItem> OnDisk(string name = File) =>
        new WireJson().Read<PersistedQueue>(Encoding.UTF8.GetString(_disk.Read(name))).items;
}
