/*
 * Changes or blocks the files on a shared disk between two games, and checks which player the next
 * game recognises. Join leaves a guest's files behind and returns his uid; a test then spoils
 * identity.json, its .previous copy or the save, and Start opens a new game on what is left. The
 * rule behind the tests is that a device either finds its old account again or makes none, and
 * that a new guest comes only with another server.
 */
using Engine;
using OutGame.Auth;
using OutGame.Backend;
using Xunit;

/// <summary>The key by which a device knows its player, and what happens when it is lost.</summary>
public sealed class KeptIdentityTests : SigningIn
{
    /// <summary>Without an owner, a later sign-in would put the server's save in its place.</summary>
    [Fact]
    public void A_save_of_earlier_versions_outlives_a_week_without_a_line()
    {
        string? uid = Join();
        // Earlier versions wrote no owner into the save, and remembered neither the last player nor the time.
        Disk.Delete("settings.json");
        // Takes the 64 characters after the opening quote of the secret. It relies on there being
        // no space after the colon; with one, Split would give a single part and the index would
        // throw.
        string secret = Text("identity.json").Split("\"secret\":\"")[1][..64];
        Put(
            "identity.json",
            $$"""{"keys":[{"server":"{{BackendEndpoints.BuiltIn}}","secret":"{{secret}}","uid":"{{uid}}"}]}"""
        );
        // Takes the uid out wherever it stands in the save, so that only the key still tells whose
        // save it is.
        Put("gameSave.json", Text("gameSave.json").Replace(uid, ""));
        for (int start = 0; start < 3; start++)
        {
            using GameDriver driver = Start("1.Game", Wall);
            driver.Server.IsCut = true;
            Enter(driver, uid);
            // Each start queues one change under a key of its own, "0", "1" and "2", so that they
            // remain three separate items.
            DurableOutboundQueue.Enqueue(
                new()
                {
                    uid = uid,
                    type = QueueItemType.WalletMutateCurrency,
                    idempotencyKey = $"{start}",
                    payloadJson = """{"currency":"StarGem","delta":1,"reason":"found"}""",
                }
            );
            // Three times 2.5 days make 7.5, which is more than the week in question.
            Wall.Begin += TimeSpan.FromDays(2.5);
            driver.FinishSaving();
        }
        using GameDriver last = Start("1.Game", Wall);
        Task entry = Enter(last, uid);
        last.StepUntil(() => entry.IsCompleted, 120);
        last.TellAll();
        // Fewer than three calls would mean that a queued change was lost with the save, more that
        // one was sent twice.
        Assert.Equal((uid, 3), (Uid, last.Server.Calls.Count(call => call.Function == "gameWalletMutateCurrency")));

        static Task Enter(GameDriver driver, string? uid)
        {
            BackgroundSignIn.Recognise();
            Assert.Equal(uid, Uid);
            Task entry = BackgroundSignIn.SignInAsync();
            // The save without an owner must be claimed for the player of the key and be writable
            // again, even while the server can't be reached.
            driver.StepUntil(() => Save(driver).LocalOwnerUid == uid && Save(driver).CanSave, 10);
            Assert.False(AuthRuntimeContext.Instance.CurrentAuth.IsFirebaseUserNew);
            // The starts without a line drop this task; the last one waits until it has completed.
            return entry;
        }
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void Who_begins_on_a_full_disk_keeps_his_account_once_there_is_room(bool isClosed)
    {
        string? uid;
        using (GameDriver driver = Start())
        {
            // From here each write fails, so the sign-in has to succeed with a key that is not on
            // the disk yet.
            Disk.Writes = static () => throw new IOException("The disk is full.");
            Assert.True(driver.Ask(_ => Auth.TryEnsureGuestSessionAsync()));
            uid = Uid;
            driver.Run(1);
            Disk.Writes = null;
            // Once there is room, the key and the save must be written either on closing or, if
            // the game goes on, by themselves within six seconds.
            if (isClosed)
            {
                Task ends = driver.Game.Application.Quit();
                driver.StepUntil(() => ends.IsCompleted, 5);
            }
            else
                driver.StepUntil(() => Disk.Has("identity.json") && Disk.Has("gameSave.json"), 6);
            driver.Log.Errors.Clear();
        }
        Assert.Contains($"\"{uid}\"", Text("gameSave.json"));
        using GameDriver next = Start();
        // The first value rules out that two nulls pass as the same player.
        Assert.Equal((true, uid), (uid is not null, IdentityService.LiveUid));
    }

    [Fact]
    public void While_the_key_cant_be_read_no_new_account_is_made()
    {
        string? uid = Join();
        // Without the copy there is nothing to fall back on, and the key itself is present but
        // can't be read. That must not be taken for a device without a player.
        Disk.Delete("identity.json.previous");
        Disk.Unreadable = "identity.json";
        using GameDriver driver = Start();
        Assert.False(driver.Ask(_ => Auth.TryEnsureGuestSessionAsync()));
        Assert.Null(Uid);
        Disk.Unreadable = null;
        driver.SignIn();
        Assert.Equal(uid, Uid);
        driver.Log.Errors.Clear();
    }

    [Theory]
    [InlineData("half a fi")]
    [InlineData("{}")]
    [InlineData(null)]
    public void A_guest_whose_key_is_lost_gets_it_back_from_its_copy_or_no_account_at_all(string? left)
    {
        // The damaged rows leave the .previous copy in place, and the uid comes back from it.
        // LoseKeys takes the copy too, and then neither sign-in may succeed.
        bool isKept = left is not null;
        string? uid = Join();
        if (left is not null)
            Put("identity.json", left);
        else
            Disk.LoseKeys();
        using GameDriver driver = Start();
        Assert.Equal(isKept ? uid : null, IdentityService.LiveUid);
        Assert.Equal(
            isKept ? AutoSignInResult.Success : AutoSignInResult.Failed,
            driver.Ask(_ => Auth.TryAutoSignInAsync())
        );
        Assert.Equal(isKept ? uid : null, Uid);
        Assert.Equal(isKept, driver.Ask(_ => Auth.TryEnsureGuestSessionAsync()));
        Assert.Equal(isKept, Disk.Has("identity.json.previous"));
    }

    /// <summary>A refused key signs him out, and a proxy on the way may refuse it only for a moment.</summary>
    [Fact]
    public void A_guest_who_is_signed_out_in_the_middle_of_a_game_comes_back_to_his_own_account()
    {
        using GameDriver driver = Start();
        driver.SignIn();
        string? uid = Uid;
        // Signing out must not throw the key away, or the next automatic sign-in couldn't find the
        // same uid.
        Game.Of<IdentityService>().SignOut();
        Assert.Equal(AutoSignInResult.Success, driver.Ask(_ => Auth.TryAutoSignInAsync()));
        Assert.Equal(uid, Uid);
    }

    [Fact]
    public void Each_server_has_its_own_guest()
    {
        string? uid = Join();
        using GameDriver driver = Start();
        // Keys are kept by server, so under this address the device has no player yet and may make
        // a new guest. With null the built-in server is used again, and its first guest must still
        // be there.
        BackendEndpoints.SetRuntimeOverride("http://localhost");
        Assert.True(Auth.IsDeferredGuestEntryEligibleFast());
        driver.SignIn();
        Assert.NotEqual(uid, Uid);
        BackendEndpoints.SetRuntimeOverride(null);
        driver.SignIn();
        Assert.Equal(uid, Uid);
    }
}
