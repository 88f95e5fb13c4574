/*
 * Takes the static AccountRestartCoordinator through the steps of an account change:
 * BeginTransition, SetTargetUid, then Complete or FailAndRollback. For a stopped program, two
 * games run one after the other on the same disk, and the wall clock is moved between them. Within
 * a running program, an AccountPassage is handed from one game to the next instead. The
 * coordinator needs a running game, so each test starts one before it calls FailToSwap, BeginLink
 * or the coordinator itself.
 */
using Engine;
using OutGame.Auth;
using Xunit;
using static OutGame.Auth.AccountRestartCoordinator;

/// <summary>
/// A change of the account outlives the game in which it began, and for ten minutes also the program.
/// </summary>
public sealed class AccountRestartCoordinatorTests
{
    /// <summary>
    /// xUnit makes a new instance of the class for each row, so the games of one row share this
    /// disk and no row finds the change of another.
    /// </summary>
    readonly ForgetfulFiles _disk = new();
    readonly WallClock _wall = new(new(2030, 1, 1, 12, 0, 0, TimeSpan.Zero));

    [Theory]
    [InlineData("RestoreExistingAccount", "me", "me", 10, AccountRestartBootMode.AccountTransitionBoot)]
    [InlineData("RestoreExistingAccount", "", "me", 1, AccountRestartBootMode.AccountTransitionBoot)]
    [InlineData("Garbage", "me", null, 1, AccountRestartBootMode.AccountTransitionBoot)]
    [InlineData("RestoreExistingAccount", "me", "me", 10.1, AccountRestartBootMode.NormalBoot)]
    // The clock was set back meanwhile.
    [InlineData("RestoreExistingAccount", "me", "me", -1, AccountRestartBootMode.AccountTransitionBoot)]
    [InlineData("RestoreExistingAccount", "me", "me", -60, AccountRestartBootMode.NormalBoot)]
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
            // Overwrites the flow that BeginTransition has stored. An unknown name such as
            // "Garbage" is expected to come back as RestoreExistingAccount, an empty one as no
            // change at all.
            Game.Of<KeyValueStore>().SetText("acct_restart_flow", flow);
            Game.Of<KeyValueStore>().Flush();
        }
        // Ten minutes still count and 10.1 no longer do. A clock that was set back by one minute
        // is tolerated, one set back by an hour is not.
        _wall.Begin += TimeSpan.FromMinutes(minutes);
        using (Start())
        {
            // The uid given here must not contradict the stored target: "you" against "me" ends
            // the change, while a null uid or a target that was left empty lets it go on.
            Assert.Equal(mode, ResolveBootMode(plays));
            bool goesOn = mode == AccountRestartBootMode.AccountTransitionBoot;
            Assert.Equal(goesOn, IsAccountTransitionActive());
            Assert.Equal(goesOn ? AccountRestartFlow.RestoreExistingAccount : AccountRestartFlow.None, CurrentFlow);
            if (goesOn)
            {
                Assert.Equal(target.Length > 0, TargetMatches("me"));
                // An empty uid matches nothing, not even the empty target of the second row.
                Assert.False(TargetMatches(""));
            }
        }
    }

    [Fact]
    public void A_change_that_failed_still_counts_for_its_account_until_the_next_one_begins()
    {
        using GameDriver driver = Start();
        FailToSwap();
        Assert.False(IsAccountTransitionActive());
        Assert.True(TargetMatches("me"));
        // FailToSwap began with requiresCloudSnapshot: true, and the rollback leaves that demand
        // standing for the target "me" alone. The next change begins without it and so clears it,
        // together with the target.
        Assert.True(IsForceCloudPullPending("me"));
        Assert.False(IsForceCloudPullPending("you"));
        BeginTransition(AccountRestartFlow.LinkAccount, "me", requiresCloudSnapshot: false);
        Assert.False(HasConfirmedTarget());
        Assert.False(IsForceCloudPullPending("me"));
    }

    [Fact]
    public void A_change_goes_on_in_the_game_that_begins_anew()
    {
        using GameDriver driver = Start();
        FailToSwap();
        BeginLink();
        using GameDriver next = GameDriver.Start(
            "dim",
            files: _disk,
            wallClock: _wall,
            accounts: Game.Of<AccountPassage>()
        );
        // The passage carries the change over, so the uid isn't held against the target as it is
        // after a stopped program: "whoever" is not "me", and still the change goes on.
        Assert.Equal(AccountRestartBootMode.AccountTransitionBoot, ResolveBootMode("whoever"));
        // The failed swap was the first attempt and the link the second, so the count has come
        // along too.
        Assert.Equal(2, CurrentAttemptId);
        Assert.Equal("me", ActiveTargetUid);
    }

    [Fact]
    public void Of_a_finished_change_only_the_protection_of_the_linked_save_is_left()
    {
        using GameDriver driver = Start();
        FailToSwap();
        BeginLink();
        Complete("test");
        Assert.False(IsAccountTransitionActive());
        Assert.False(HasConfirmedTarget());
        // FailToSwap armed this before its rollback. Neither the rollback, nor the link that began
        // after it, nor Complete takes it away; only its own Clear call does.
        Assert.True(IsLinkBootCloudOverwriteSkipPending("me"));
        Assert.False(IsLinkBootCloudOverwriteSkipPending("you"));
        ClearLinkBootCloudOverwriteSkip("test");
        Assert.False(IsLinkBootCloudOverwriteSkipPending("me"));
    }

    /// <summary>A sign-in that was given up has ended after all, and somebody else may be signed in now.</summary>
    /// <param name="isNewest">No other sign-in has begun since.</param>
    /// <param name="who">Whom it has signed in; "me" is the one who should be.</param>
    [Theory]
    [InlineData(false, "you", true)]
    [InlineData(false, "me", false)]
    [InlineData(false, "", false)]
    [InlineData(true, "you", false)]
    public void A_late_sign_in_of_somebody_else_keeps_everybody_out(bool isNewest, string who, bool isBroken)
    {
        using GameDriver driver = Start();
        BeginTransition(AccountRestartFlow.RestoreExistingAccount, "me", requiresCloudSnapshot: false);
        int newest = NextCredentialCommitGeneration();
        // The number just handed out belongs to the newest sign-in, so newest - 1 is one that has
        // been overtaken. In the rows the state breaks when such a sign-in brings a uid that is
        // neither empty nor the expected "me".
        OnLateCommitCompletion(isNewest ? newest : newest - 1, "signin", "RanToCompletion", who, "me");
        Assert.Equal(isBroken, IsAuthStateBroken(out string reason));
        Assert.Equal(isBroken ? "stale_late_completion_changed_current_user" : "<none>", reason);
        ClearBrokenAuth();
        Assert.False(IsAuthStateBroken(out _));
    }

    /// <summary>The player wanted to change to the account "me".</summary>
    static void FailToSwap()
    {
        BeginTransition(AccountRestartFlow.SwapExistingAccount, "before", requiresCloudSnapshot: true);
        // The target has to be set after BeginTransition, which drops the target of the change
        // before.
        SetTargetUid("me");
        ArmLinkBootCloudOverwriteSkip("me");
        FailAndRollback("test");
    }

    static void BeginLink()
    {
        BeginTransition(AccountRestartFlow.LinkAccount, "me", requiresCloudSnapshot: false);
        SetTargetUid("me");
    }

    GameDriver Start() => GameDriver.Start("dim", files: _disk, wallClock: _wall);
}
