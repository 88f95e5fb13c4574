using System.Text.Json;
using Engine;
using OutGame.Auth;
using OutGame.Backend;
using Xunit;

/// <summary>A player finds his progress on whichever device he plays.</summary>
public sealed class OtherDeviceTests : TwoDevices
{
    /// <summary>
    /// Two devices go on from the same save. Neither may take the progress of the other for its own.
    /// </summary>
    [Fact]
    public void Whoever_copies_the_folder_finds_what_he_has_played_since_then()
    {
        Save.Local.runCount = 5;
        Save.ActiveRun.inventory.karmaShopPermHp = 2;
        Devices.Close(Driver);
        ForgetfulFiles twin = Devices.Add(Home);
        GameDriver onTwin = Start(twin);
        Driver = Start(Home);
        Save.ActiveRun.inventory.karmaShopPermHp = 3;
        Devices.Close(Driver);
        // The twin was on all the time.
        Play(onTwin);
        SendCopy();
        foreach (ForgetfulFiles device in (ForgetfulFiles[])[Laptop, twin])
        {
            GoTo(device);
            Assert.Equal(3, Save.ActiveRun.inventory.karmaShopPermHp);
        }
    }

    /// <summary>
    /// Goods that were bought for the next run on one device are neither lost on the other, nor there a second time.
    /// </summary>
    /// <param name="isCut">
    /// Whether the line is cut just before the game closes, so that the last copy never comes.
    /// </param>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void The_camp_is_as_he_left_it_wherever_that_was(bool isCut)
    {
        Prepare(2, boss: 5);
        GoTo(Laptop);
        Check(2, 5);
        Prepare(4, boss: 6);
        GoTo(Home);
        Check(4, 5, 6);
        Prepare(0, boss: 7);
        GoTo(Laptop);
        Check(0, 5, 6, 7);

        void Prepare(int levels, int boss)
        {
            Save.Local.runCount = 5;
            Save.ActiveRun.inventory.karmaShopPermHp = levels;
            Save.Local.unlockedBossBlessingItemIds.Add(boss);
            if (!isCut)
                return;
            SendCopy();
            Driver.Server.IsCut = true;
        }

        static void Check(int levels, params int[] bosses)
        {
            Assert.Equal(levels, Save.ActiveRun.inventory.karmaShopPermHp);
            Assert.Equal(bosses, Save.Local.unlockedBossBlessingItemIds);
        }
    }

    /// <summary>He may not come back to this one for a long time.</summary>
    [Theory]
    [InlineData(Leaving.SigningOut)]
    [InlineData(Leaving.Restoring)]
    [InlineData(Leaving.Swapping)]
    [InlineData(Leaving.Deletion)]
    public void What_he_has_won_here_is_on_his_other_device_after_he_has_left_his_account(Leaving way)
    {
        PlayedPage page = MeetAnn();
        GoTo(Home);
        if (way == Leaving.Deletion)
        {
            // A guest could never come back.
            page.As("Bob", isNew: true);
            Driver.Ask(static _ => AuthManager.Instance.LinkAsync(AuthProviderType.Google));
            GoTo(Home);
        }
        page.As("Ann");
        string me = AuthRuntimeContext.Uid;
        Save.Local.runCount = 5;
        GoTo(Laptop);
        GameDriver onLaptop = Driver,
            atHome = Start(Home);
        Play(onLaptop);
        SendCopy();
        Play(atHome);
        Save.Local.unlockedBossBlessingItemIds.Add(7);
        Task left = Leave(way);
        page.Finish(Driver, left);
        Driver.StepUntil(() => left.IsCompleted, 20);
        Assert.NotEqual(AuthRuntimeContext.Uid, me);
        Devices.Close(Driver);
        Play(onLaptop);
        if (way == Leaving.Deletion)
            Assert.True(Driver.Ask(static _ => AuthManager.Instance.CancelDeletionAsync()));
        GoTo(Laptop);
        Assert.Equal([7], Save.Local.unlockedBossBlessingItemIds);
    }

    /// <summary>Otherwise a muted device gets loud, and tells news to a player who wants none.</summary>
    [Fact]
    public void Each_device_keeps_its_settings_while_the_progress_follows_him()
    {
        GoTo(Laptop);
        Save.Local.runCount = 1;
        Save.Local.isBgmOn = false;
        PushNotificationConsent.ApplySettingsToggle(false);
        GoTo(Home);
        Save.Local.runCount = 5;
        Save.Local.isBgmOn = true;
        PushNotificationConsent.ApplySettingsToggle(true);
        GoTo(Laptop);
        Assert.Equal(
            (5, false, false),
            (Save.Local.runCount, Save.Local.isBgmOn, PushNotificationConsent.IsDeliveryEnabled)
        );
    }

    /// <summary>
    /// His save is brought along in a copied folder, for instance. Nothing of it is lost, and nothing of it gets into
    /// another account.
    /// </summary>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void A_strangers_save_is_put_aside_once_the_own_one_is_there(bool isCut)
    {
        BringStranger();
        Driver.Server.IsCut = isCut;
        Driver.Run(12);
        if (!isCut)
        {
            Assert.Equal("1.Game", Driver.Game.Application.RestartScene);
            Devices.Close(Driver);
            Driver = Start(Laptop);
            Driver.Run(2);
        }
        Assert.Equal(
            isCut ? ("stranger", 77, 1, false) : (AuthRuntimeContext.Uid, 5, 0, true),
            (
                Save.LocalOwnerUid,
                Save.Local.runCount,
                Save.Server.permanentLevels.Count,
                Laptop.Names().Any(static name => name.StartsWith("gameSave.json.of-", StringComparison.Ordinal))
            )
        );
    }

    /// <summary>A warning would tell neither where it was nor any test.</summary>
    [Fact]
    public void A_fault_of_the_game_in_taking_another_save_is_told_with_its_place()
    {
        Save.Local.lastKnownFirebaseUid = null!;
        Driver.Ask(static _ => GameCloudSaveAdapter.Instance.PullAtBootAsync(AuthRuntimeContext.Uid, false, false));
        Assert.Contains("was not taken", Assert.Single(Driver.Log.Errors), StringComparison.Ordinal);
        Assert.Contains(nameof(GameCloudSaveAdapter), Assert.Single(Driver.Log.Places), StringComparison.Ordinal);
        Driver.Log.Errors.Clear();
    }

    /// <summary>
    /// The old camp must not be played on over the other device's save, since the server would take that mix.
    /// </summary>
    /// <param name="faulty">What fails when it writes a setting.</param>
    [Theory]
    [InlineData($"{nameof(PreferredLanguage)}.{nameof(PreferredLanguage.ApplyTo)}")]
    [InlineData($"{nameof(ServerSnapshot)}.{nameof(ServerSnapshot.Apply)}")]
    public void A_fault_once_another_save_is_in_place_leaves_nothing_of_the_old_camp(string faulty)
    {
        GameDriver atHome = Driver;
        Driver = Start(Laptop);
        GameDriver onLaptop = Driver;
        Save.Local.runCount = 5;
        Save.ActiveRun.inventory.karmaShopPermHp = 3;
        SendCopy();
        Play(atHome);
        // An unknown language is taken away when a save is put in place.
        Game.Of<KeyValueStore>().SetText(PreferredLanguage.StoreKey, "gone");
        Home.Writes = () =>
        {
            if (Environment.StackTrace.Contains(faulty, StringComparison.Ordinal))
                throw new InvalidOperationException("a fault");
        };
        ComeBack();
        Driver.StepUntil(() => Driver.Game.Application.RestartScene is not null, 10);
        Home.Writes = null;
        Assert.Contains("a fault", Assert.Single(Driver.Log.Errors), StringComparison.Ordinal);
        Driver.Log.Errors.Clear();
        GoTo(Home);
        Assert.Equal((5, 3), (Save.Local.runCount, Save.ActiveRun.inventory.karmaShopPermHp));
        Devices.Stop(onLaptop);
    }

    /// <param name="isDisk">Otherwise a fault of the game itself keeps the save from being put aside.</param>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void A_strangers_save_that_the_disk_holds_on_to_is_played_until_it_lets_go(bool isDisk)
    {
        BringStranger();
        Driver.Server.IsCut = true;
        Driver.WaitForPlay();
        Driver.Run(12);
        if (isDisk)
            Laptop.CallsLeft = 0;
        else
            Laptop.Writes = static () => throw new InvalidOperationException("a fault");
        Driver.Server.IsCut = false;
        Driver.StepUntil(static () => Run.onTransition, 60);
        Driver.StepUntil(static () => !Run.onTransition && !TransitionCanvasManager.Instance.IsCovered, 10);
        Assert.Equal(
            (null, "stranger", 77),
            (Driver.Game.Application.RestartScene, Save.LocalOwnerUid, Save.Local.runCount)
        );
        Driver.Log.Errors.Clear();

        Laptop.CallsLeft = int.MaxValue;
        Laptop.Writes = null;
        ComeBack();
        Driver.StepUntil(() => Driver.Game.Application.RestartScene is not null, 10);
        GoTo(Laptop);
        Assert.Equal((AuthRuntimeContext.Uid, 5), (Save.LocalOwnerUid, Save.Local.runCount));
    }

    [Fact]
    public void A_disk_that_refuses_another_save_at_the_start_does_not_open_the_cover()
    {
        BringStranger();
        Driver.StepUntil(static () => Run.Arrival.WaitsForReveal && Run.ActivePlayer is not null, 10);
        Laptop.CallsLeft = 0;
        Driver.StepUntil(
            () => Driver.Log.Errors.Exists(static e => e.Contains("another save", StringComparison.Ordinal)),
            10
        );
        // Nothing moves the cover yet, since that game isn't ready to be seen.
        Assert.Contains("covered=True, running=,", TransitionCanvasManager.Instance.CoverDebugState);
        Assert.True(Run.onTransition);
        Driver.Log.Errors.Clear();
    }

    /// <summary>The disk gives only the save before it, and takes nothing new.</summary>
    [Fact]
    public void A_strangers_save_that_cannot_be_put_aside_gets_into_no_other_account()
    {
        BringStranger();
        Devices.Stop(Driver);
        Laptop.Write("gameSave.json.previous", Laptop.Read("gameSave.json"));
        Laptop.Unreadable = "gameSave.json";
        Driver = Devices.Start(Laptop);
        Driver.Run(20);
        Assert.Equal(
            (null, "stranger", 77),
            (Driver.Game.Application.RestartScene, Save.LocalOwnerUid, Save.Local.runCount)
        );
        Driver.Log.Errors.Clear();
    }

    /// <summary>He is asked whether he goes on with it when the server answers that the account is a new one.</summary>
    [Fact]
    public void A_strangers_run_waits_in_no_other_account()
    {
        Enter();
        Save.Local.lastKnownFirebaseUid = "stranger";
        Save.SaveGame();
        Driver.FinishSaving();
        Devices.Stop(Driver);
        Driver = Devices.Start(Home);
        Driver.Server.Instead = new Dictionary<string, string>
        {
            ["saveGetSnapshot"] = """{"ok":true,"data":{"ok":true}}""",
        };
        Driver.StepUntil(() => Driver.Game.Application.RestartScene is not null, 20);
        Devices.Close(Driver);
        Driver = Devices.Start(Home);
        Driver.Run(3);
        Assert.Equal((AuthRuntimeContext.Uid, null), (Save.LocalOwnerUid, Save.Continues.Waiting));
    }

    /// <summary>The other device may have a newer version of the game. Its save stays on the server.</summary>
    [Theory]
    [InlineData("{}")]
    [InlineData("""{"local":{""")]
    [InlineData("""{"local":{"runCount":"many"}}""")]
    public void Who_cannot_read_the_other_devices_save_plays_on_with_the_stages_that_he_has_won_there(string text)
    {
        Save.Local.runCount = 5;
        Driver.Server.Instead = new Dictionary<string, string>
        {
            ["saveGetSnapshot"] =
                """{"ok":true,"data":{"ok":true,"updatedAtUtc":"later","serverFields":{"""
                + """ "hasHighestNormalStageCleared":true,"highestNormalStageCleared":3},"json":"""
                + $"{JsonSerializer.Serialize(text)}}}}}",
        };
        GameCloudSaveAdapter.Instance.PullAgain();
        Driver.Run(2);
        Assert.NotNull(GameCloudSaveAdapter.Instance.BuildLastPullResult().error);
        Assert.Equal((5, 3), (Save.Local.runCount, Save.Server.highestNormalStageCleared));
        Assert.NotEqual("later", Save.Local.serverCopy.seen);
    }

    [Fact]
    public void Whoever_begins_anew_gets_nothing_back_and_has_begun_anew_everywhere()
    {
        Save.Local.runCount = 5;
        GoTo(Laptop);
        Assert.Equal(5, Save.Local.runCount);
        GameCloudSaveAdapter.ForceLocalFreshStartOnNextPull();
        Devices.Close(Driver);
        Driver = Devices.Start(Laptop, "dim");
        Driver.StepUntil(static () => AuthManager.Instance.IsServerSessionReady, 30);
        Assert.Equal((0, true), (Save.Local.runCount, Save.IsLocalOwnedBy(AuthRuntimeContext.Uid)));
        GoTo(Home);
        Assert.Equal(0, Save.Local.runCount);
    }

    [Fact]
    public void Whoever_leaves_the_first_lessons_finds_his_hero_elsewhere_while_this_device_is_on()
    {
        int before = Sent();
        Run.Lessons.Leave();
        Driver.Run(35);
        Assert.InRange(Sent(), before + 1, before + 2);

        int Sent() => Driver.Server.Calls.Count(static call => call.Function == "savePutCopy");
    }

    /// <summary>
    /// Nothing else may happen in his camp for days. But if the fault lies in his save, the next copies fail, too.
    /// </summary>
    [Fact]
    public void A_copy_that_is_lost_by_a_fault_is_followed_by_one_more()
    {
        SaveCopyMark mark = Save.Local.serverCopy;
        for (int time = 0; time < 2; time++)
        {
            SendCopy();
            Save.Copies.Want();
            Lose();
            Lose();
            string last = mark.Name;
            Driver.Run(100);
            Assert.Equal(last, mark.Name);
        }

        void Lose()
        {
            string last = mark.Name;
            Driver.StepUntil(() => mark.Name != last, 35);
            Save.Local.serverCopy = null!;
            Driver.StepUntil(() => Driver.Log.Errors.Count > 0, 5);
            Save.Local.serverCopy = mark;
            Assert.Contains("no copy", Assert.Single(Driver.Log.Errors), StringComparison.Ordinal);
            Driver.Log.Errors.Clear();
        }
    }

    [Fact]
    public void A_copy_that_is_on_its_way_when_another_account_signs_in_is_not_the_last_one()
    {
        var answered = new TaskCompletionSource();
        var server = new InstantServer { Until = answered.Task };
        FirebaseHttpClient.SetInstanceForTests(server);
        SendCopy();
        Assert.Equal(1, Sent());
        AccountScopedCacheCoordinator.ClearAll();
        answered.SetResult();
        SendCopy();
        Assert.Equal(2, Sent());

        int Sent() => server.Requests.Count(static sent => sent.Function == "savePutCopy");
    }

    [Fact]
    public void The_server_inside_the_game_gets_none()
    {
        BackendEndpoints.SetRuntimeOverride(BackendEndpoints.BuiltIn);
        Driver.SignIn();
        Enter();
        Climb(1);
        Devices.Close(Driver);
        Assert.DoesNotContain(Driver.Server.Calls, static call => call.Function == "savePutCopy");
        Driver = Start(Home);
    }

    /// <summary>Somebody else plays on a third device, and has a login.</summary>
    PlayedPage MeetAnn()
    {
        var page = new PlayedPage(Devices.Server);
        Devices.Page = page;
        using (var hers = new TitleGame(Devices.Server) { Page = page })
        {
            hers.Join();
            using GameDriver driver = hers.Start("dim");
            driver.SignIn();
            page.As("Ann", isNew: true);
            driver.Ask(static _ => AuthManager.Instance.Service.LinkAsync(AuthProviderType.Google));
        }
        Play(Driver);
        return page;
    }

    static Task Leave(Leaving way)
    {
        AuthManager auth = AuthManager.Instance;
        string me = AuthRuntimeContext.Uid;
        return way switch
        {
            Leaving.SigningOut => auth.SignOutAndReloadAsync(),
            Leaving.Restoring => auth.RestoreExistingAccountAsync(AuthProviderType.Google, me),
            Leaving.Swapping => auth.SwapToExistingAccountAsync(AuthProviderType.Google, me),
            _ => auth.RequestDeletionAsync(),
        };
    }

    /// <summary>The laptop begins with a save that isn't this player's.</summary>
    void BringStranger()
    {
        Save.Local.runCount = 5;
        GoTo(Laptop);
        Save.Local.lastKnownFirebaseUid = "stranger";
        Save.Local.runCount = 77;
        Save.Server.permanentLevels = [new()];
        Save.SaveGame();
        Driver.FinishSaving();
        Devices.Stop(Driver);
        Driver = Devices.Start(Laptop);
    }

    public enum Leaving
    {
        SigningOut,
        Restoring,
        Swapping,
        Deletion,
    }
}
