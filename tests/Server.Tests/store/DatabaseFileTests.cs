/*
 * Runs the game server on a SQLite file and checks what stays in it: how far stored answers may
 * grow, and what the next start does when the file or the copy beside it is damaged. Each test
 * starts a server, plays as a signed-in player and then looks at the file or at a later server.
 * The size tests measure the table with Kept. The recovery tests dispose of each server before
 * they touch the file, and tell from the coin total of Earn which state of the accounts came back.
 * The path, the folder, the clock and the warnings are inherited.
 */
using Dapper;
using Microsoft.Data.Sqlite;
using Server;
using Xunit;

public sealed class DatabaseFileTests(Databases databases) : HostedServers(databases)
{
    /// <summary>
    /// A player can fill the disk neither with lists of things that he has invented nor with long words.
    /// </summary>
    [Fact]
    public async Task Nobody_fills_the_disk_with_what_is_kept_for_him()
    {
        // Serves as the length of one word and as the bound for the whole table: a single word
        // stored in full would break it, as the entry's name comes on top.
        const int LongWord = 100_000;
        await using (GameServer server = await Start())
        {
            TestPlayer player = await TestPlayer.SignIn(server);
            string chapter = new('x', 90),
                version = new('v', LongWord);
            // Twenty lists of 1000 stages with a chapter name of 90 characters would take at least
            // 1,800,000 characters if they were written down, eighteen times the bound.
            for (int i = 0; i < 20; i++)
            {
                CampaignAutoClearStarsResponse stars = await player.Ask<CampaignAutoClearStarsResponse>(
                    "gameCampaignAutoClearStars",
                    new CampaignAutoClearStarsRequest
                    {
                        idempotencyKey = $"stars {i}",
                        candidates =
                        [
                            .. Enumerable
                                .Range(0, 1000)
                                .Select(stage => new CampaignAutoClearCandidate
                                {
                                    route = new() { chapterId = chapter, stageIndex = stage },
                                }),
                        ],
                    }
                );
                Assert.Equal(1000, stars.skippedCount);
                // A repeated wish gets the first answer again.
                foreach (int _ in (int[])[1, 2])
                    Assert.Equal(version, (await player.Earn(1, $"version {i}", version)).version);
            }
            (int status, _) = await player.Send(
                "gameMailClaimAll",
                TestPlayer.Json.Write(new MailClaimAllRequest { mailIds = [.. Enumerable.Repeat("a", 2001)] })
            );
            // The 2001 ids are one and the same, yet the request is refused as a whole and not
            // reduced to one id.
            Assert.Equal(400, status);
        }
        Assert.InRange(Kept(), 1, LongWord);
    }

    [Fact]
    public async Task What_a_liar_invents_fills_no_disk()
    {
        await using OneAccount account = await OneAccount.Start(DatabaseFile);
        // More than are remembered, and each as long as the others.
        for (int run = 100; run < 140; run++)
            Assert.True((await Report(run)).ok);
        // The oldest reports are pushed out by now. Run numbers from 100 to 179 all have three
        // digits, so a new entry takes exactly the room of the one it replaces.
        long before = Kept();
        for (int run = 140; run < 180; run++)
            Assert.False((await Report(run)).idempotent);
        Assert.Equal(
            400,
            (
                await account.Player.Send(
                    "gameInventoryGrantItems",
                    """{"grants":[{"itemId":"invented","count":1}],"reason":"found","idempotencyKey":"k"}"""
                )
            ).Status
        );
        Assert.Equal(before, Kept());
        // An equal size would also result if new reports were no longer stored, so the last one
        // must still be known.
        Assert.True((await Report(179)).idempotent);

        Task<RunSubmitSessionReportResponse> Report(int run) =>
            account.Ask<RunSubmitSessionReportResponse>(
                "gameRunSubmitClientSessionReport",
                new RunSubmitSessionReportRequest { runId = $"{run}", reportSeq = 1 }
            );
    }

    [Fact]
    public async Task Of_many_thousand_answers_the_last_ones_are_kept()
    {
        // In full, 8000 keys of more than 900 characters exceed 7,200,000 characters, so keeping
        // them all would break the bound of 5,500,000.
        const int Wishes = 8000,
            MostBytes = 5_500_000;
        await using (GameServer server = await Start())
        {
            TestPlayer player = await TestPlayer.SignIn(server);
            foreach (int[] together in Enumerable.Range(0, Wishes).Chunk(100))
            {
                // Each hundred gets a time of its own, but only 80 milliseconds pass in all, so
                // age can hardly be what removes an answer.
                Time.Advance(TimeSpan.FromMilliseconds(1));
                await Task.WhenAll(together.Select(i => player.Earn(1, LongKey(i))));
            }
            // Number 7000 is the oldest of the last thousand; a repeated answer proves that it was
            // not dropped.
            Assert.True((await player.Earn(1, LongKey(Wishes - 1000))).idempotent);
        }
        Assert.InRange(Kept(), 1, MostBytes);

        static string LongKey(int number) => $"{number} {new string('k', 900)}";
    }

    [Fact]
    public async Task A_damaged_database_is_set_aside_for_the_copy_of_the_last_start()
    {
        await using (GameServer server = await Start())
            await Earn(server);
        await using (GameServer server = await Start())
            await Earn(server);
        byte[] bytes = File.ReadAllBytes(DatabaseFile);
        // The first 100 bytes are SQLite's file header. They stay, so the file still begins like a
        // database and only what follows is spoilt.
        Array.Fill(bytes, (byte)7, 100, bytes.Length - 100);
        File.WriteAllBytes(DatabaseFile, bytes);
        // The copy dates from the start of the second server and holds 1 coin. The coin earned
        // after that is gone, so this one makes 2 and not 3.
        await using (GameServer server = await Start())
            Assert.Equal((2, false), (await Earn(server), server.AreAccountsLost));
        string aside = Assert.Single(Directory.GetFiles(Folder.FullPath, "*.broken-*"), file =>
            !file.EndsWith("-wal") && !file.EndsWith("-shm")
        );
        Assert.Equal(bytes, File.ReadAllBytes(aside));
        Assert.Single(Warnings);
        // To SQLite an empty file is a valid database without tables, so no read error shows the
        // loss. The copy must be used here too.
        File.WriteAllText(DatabaseFile, "");
        await using (GameServer server = await Start())
            Assert.Equal(2, await Earn(server));
    }

    [Fact]
    public async Task Without_its_database_and_the_copy_the_server_begins_anew()
    {
        await using (GameServer server = await Start())
            await Earn(server);
        File.WriteAllText(DatabaseFile, "no database, but long enough to be taken for one");
        File.WriteAllText(DatabaseFile + ".last-start", "neither");
        // A total of 1 is only the coin earned now: the account began from nothing, and this time
        // the loss is reported.
        await using (GameServer server = await Start())
            Assert.Equal((1, true), (await Earn(server), server.AreAccountsLost));
    }

    [Fact]
    public async Task Without_room_for_its_copy_it_starts_all_the_same_and_leaves_no_pieces()
    {
        await using (GameServer server = await Start())
            await TestPlayer.SignIn(server);
        string copy = DatabaseFile + ".last-start",
            piece = copy + "-killed";
        File.WriteAllText(piece, "half a copy");
        File.SetLastWriteTimeUtc(piece, DateTime.UtcNow.AddDays(-1));
        // A folder in the place of the copy keeps any file from being written under that name.
        Directory.CreateDirectory(copy);
        await using (GameServer server = await Start())
            Assert.True((await (await TestPlayer.SignIn(server)).Earn(1)).ok);
        Assert.Contains("no safety copy", Assert.Single(Warnings));
        // Neither the old piece nor anything of the failed attempt may remain.
        Assert.Empty(Directory.GetFiles(Folder.FullPath, "*.last-start-*"));
        Directory.Delete(copy);
        await using (GameServer server = await Start())
            Assert.True(File.Exists(copy));
    }

    /// <returns>All coins that the player has earned, as far as the server remembers.</returns>
    static async Task<int> Earn(GameServer server) => (await (await TestPlayer.SignIn(server)).Earn(1)).coins;

    /// <summary>
    /// Adds up the lengths of the stored names and texts, not the size of the file, which also
    /// holds SQLite's own structures. Without pooling, the connection doesn't keep the file open
    /// after the call.
    /// </summary>
    long Kept()
    {
        using var database = new SqliteConnection($"Data Source={DatabaseFile};Pooling=False");
        return database.QueryFirst<long>("select sum(length(name) + length(text)) from entries");
    }
}
