using System.Reflection;
using Engine;
using OutGame.Auth;
using Xunit;
using static OutGame.Auth.AccountRestartCoordinator;

/// <summary>
/// The way from one account to another outlives the game, and for ten minutes also a stop of the program.
/// </summary>
public sealed class AccountRestartCoordinatorTests
{
    readonly ForgetfulFiles _disk = new();
    readonly WallClock _wall = new(new(2030, 1, 1, 12, 0, 0, TimeSpan.Zero));

    [Theory]
    [InlineData("RestoreExistingAccount", "me", "me", 10, AccountRestartBootMode.AccountTransitionBoot)]
    [InlineData("RestoreExistingAccount", "", "me", 1, AccountRestartBootMode.AccountTransitionBoot)]
    [InlineData("Garbage", "me", null, 1, AccountRestartBootMode.AccountTransitionBoot)]
    [InlineData("RestoreExistingAccount", "me", "me", 10.1, AccountRestartBootMode.NormalBoot)]
    [InlineData("RestoreExistingAccount", "me", "you", 1, AccountRestartBootMode.NormalBoot)]
    [InlineData("", "me", "me", 1, AccountRestartBootMode.NormalBoot)]
    public void A_program_that_was_stopped_goes_on_for_ten_minutes(
        string flow,
        string target,
        string? plays,
        double minutes,
        AccountRestartBootMode mode
    )
    {
        using (Start())
        {
            Assert.Equal(
                1,
                BeginTransition(AccountRestartFlow.RestoreExistingAccount, "before", requiresCloudSnapshot: true)
            );
            SetTargetUid(target);
            Game.Of<KeyValueStore>().SetText("acct_restart_flow", flow);
            Game.Of<KeyValueStore>().Flush();
        }
        _wall.Begin += TimeSpan.FromMinutes(minutes);
        using (Start())
        {
            Assert.Equal(mode, ResolveBootMode(plays));
            bool goesOn = mode == AccountRestartBootMode.AccountTransitionBoot;
            Assert.Equal(goesOn, IsAccountTransitionActive());
            Assert.Equal(goesOn ? AccountRestartFlow.RestoreExistingAccount : AccountRestartFlow.None, CurrentFlow);
            if (goesOn)
                Assert.Equal((target.Length > 0, false), (TargetMatches("me"), TargetMatches("")));
        }
    }

    [Fact]
    public void What_failed_still_counts_for_its_target_and_what_is_done_leaves_nothing()
    {
        using GameDriver driver = Start();
        var passage = Game.Of<AccountPassage>();
        BeginTransition(AccountRestartFlow.SwapExistingAccount, "before", requiresCloudSnapshot: true);
        SetTargetUid("me");
        ArmLinkBootCloudOverwriteSkip("me");
        FailAndRollback("test");
        Assert.False(IsAccountTransitionActive());
        Assert.True(TargetMatches("me"));
        Assert.True(IsForceCloudPullPending("me"));
        Assert.False(IsForceCloudPullPending("you"));
        BeginTransition(AccountRestartFlow.LinkAccount, "me", requiresCloudSnapshot: false);
        Assert.Equal((false, false), (HasConfirmedTarget(), IsForceCloudPullPending("me")));
        SetTargetUid("me");
        // The game begins anew.
        using (GameDriver.Start("dim", files: _disk, wallClock: _wall, accounts: passage))
            Assert.Equal(
                (AccountRestartBootMode.AccountTransitionBoot, 2, "me"),
                (ResolveBootMode("whoever"), CurrentAttemptId, ActiveTargetUid)
            );
        driver.Step();
        Complete("test");
        Assert.False(IsAccountTransitionActive());
        Assert.False(HasConfirmedTarget());
        Assert.True(IsLinkBootCloudOverwriteSkipPending("me"));
        Assert.False(IsLinkBootCloudOverwriteSkipPending("you"));
        ClearLinkBootCloudOverwriteSkip("test");
        Assert.False(IsLinkBootCloudOverwriteSkipPending("me"));
    }

    /// <summary>Nobody gets in when a sign-in that nobody waits for has put somebody else in his place.</summary>
    [Theory]
    [InlineData(0, "you", true)]
    [InlineData(0, "me", false)]
    [InlineData(0, "", false)]
    [InlineData(1, "you", false)]
    public void A_late_sign_in_of_somebody_else_keeps_all_out(int late, string who, bool isBroken)
    {
        using GameDriver driver = Start();
        BeginTransition(AccountRestartFlow.RestoreExistingAccount, "me", requiresCloudSnapshot: false);
        OnLateCommitCompletion(NextCredentialCommitGeneration() - 1 + late, "signin", "RanToCompletion", who, "me");
        Assert.Equal(isBroken, IsAuthStateBroken(out string reason));
        Assert.Equal(isBroken ? "stale_late_completion_changed_current_user" : "<none>", reason);
        ClearBrokenAuth();
        Assert.False(IsAuthStateBroken(out _));
    }

    [Fact]
    public void Who_forgets_is_asked_in_order_and_nobody_stops_the_others()
    {
        using GameDriver driver = Start();
        var told = new List<string>();
        int before = AccountScopedCacheCoordinator.CurrentGeneration;
        AccountScopedCacheCoordinator.Register("first", () =>
            told.Add($"{AccountScopedCacheCoordinator.CurrentGeneration - before}")
        );
        AccountScopedCacheCoordinator.Register(null, () => throw new InvalidOperationException("tired"));
        AccountScopedCacheCoordinator.Register("none", null);
        OutGame.Boot.PreloadSessionCache.Instance.MailInbox = [];
        AccountScopedCacheCoordinator.Register("last", () =>
            told.Add($"{OutGame.Boot.PreloadSessionCache.Instance.HasMailInbox}")
        );
        AccountScopedCacheCoordinator.ClearAll();
        Assert.Equal(before + 1, AccountScopedCacheCoordinator.CurrentGeneration);
        Assert.Equal("1 True", string.Join(' ', told));
        Assert.False(OutGame.Boot.PreloadSessionCache.Instance.HasMailInbox);
        Assert.Contains(driver.Log.Warnings, static line => line.Contains("<unnamed>", StringComparison.Ordinal));
    }

    [Fact]
    public void Each_class_that_can_forget_an_account_is_asked_to()
    {
        var known =
            (IReadOnlyList<(string Name, Action Clear)>)
                typeof(AccountScopedCacheCoordinator)
                    .GetField("_known", BindingFlags.Static | BindingFlags.NonPublic)!
                    .GetValue(null)!;
        MethodInfo[] able =
        [
            .. from type in typeof(AccountScopedCacheCoordinator).Assembly.GetTypes()
            let forget = type.GetMethod("ClearAccountScopedCache", BindingFlags.Static | BindingFlags.Public)
            where forget is not null
            select forget,
        ];
        Assert.NotEmpty(able);
        Assert.Empty(able.Except(known.Select(static cache => cache.Clear.Method)));
    }

    [Theory]
    [InlineData(AuthProviderType.Google, " me ", null, true)]
    [InlineData(AuthProviderType.Google, " ", null, false)]
    [InlineData(AuthProviderType.Guest, "me", null, false)]
    [InlineData(AuthProviderType.Apple, "me", """{"version":2,"targetUid":"me","provider":1}""", false)]
    [InlineData(AuthProviderType.Apple, "me", """{"version":1,"targetUid":"me","provider":3}""", false)]
    [InlineData(AuthProviderType.Apple, "me", """{"version":1,"targetUid":" ","provider":1}""", false)]
    [InlineData(AuthProviderType.Apple, "me", "half a fi", false)]
    public void An_account_to_be_deleted_is_remembered_only_if_it_can_be_read(
        AuthProviderType provider,
        string uid,
        string? stored,
        bool isThere
    )
    {
        using (Start())
        {
            Assert.Equal(
                isThere || stored is not null,
                AccountDeletionRecoveryState.TrySave(uid, provider, "2030-01-01", null)
            );
            if (stored is not null)
                Game.Of<KeyValueStore>().SetText(AccountDeletionRecoveryState.Key, stored);
            Game.Of<KeyValueStore>().Flush();
        }
        using GameDriver driver = Start();
        Assert.Equal(isThere, AccountDeletionRecoveryState.TryLoad(out AccountDeletionRecoveryState.Marker? marker));
        Assert.Equal(isThere ? new("me", provider, "2030-01-01", "") : null, marker);
        Assert.False(Game.Of<KeyValueStore>().Has(AccountDeletionRecoveryState.Key) && !isThere);
    }

    GameDriver Start() => GameDriver.Start("dim", files: _disk, wallClock: _wall);
}
