/*
 * Plays links, restores, swaps, sign-outs and deletions of accounts in a running game against a
 * test server. Make creates accounts from a second device that shares the server and the login
 * page, and Start then brings the player's own game up, signed in. A test chooses the next login
 * with As or Visit, sets the server's troubles, begins a change through AuthManager, and steps the
 * driver until it is over. What must outlive a restart passes through the disk of _here and an
 * AccountPassage given to both starts. Dispose ends each test with a check that no forbidden
 * question was asked.
 */
using System.Text;
using System.Text.RegularExpressions;
using Engine;
using OutGame.Auth;
using OutGame.Backend;
using OutGame.Boot;
using Xunit;

/// <summary>
/// Changes of the account on the real server and its login pages. Whatever fails, the player keeps the account that
/// he had.
/// </summary>
public sealed class AccountChangeTests : IDisposable
{
    readonly TitleGame _here = new();
    readonly PlayedPage _page;

    /// <summary>What changes have asked the server about another account, and may not.</summary>
    readonly List<string> _refused = [];

    public AccountChangeTests()
    {
        _here.Page = _page = new(_here.Server);
        // Only lines with this exact wording are collected. If the wording of the message changes
        // elsewhere, the check in Dispose still passes but no longer checks anything, so the two
        // must change together.
        _here.Told = line =>
        {
            if (line.Contains("is not asked about the other account", StringComparison.Ordinal))
                _refused.Add(line);
        };
    }

    static AuthManager Auth => AuthManager.Instance;

    public void Dispose()
    {
        _here.Dispose();
        // Checked after the disposal, so that lines told while the game closes count too, and a
        // failed check leaves no game open.
        Assert.Empty(_refused);
    }

    /// <summary>
    /// The refused function is one that the case has to get along without: a link still succeeds
    /// when authLinkProvider is refused, and a login that is taken still ends as a conflict when
    /// authResolveLinkConflict is.
    /// </summary>
    [Theory]
    [InlineData("enter", "Ann", "authResolveLinkConflict", LinkOutcome.Conflict)]
    [InlineData("cancel", "", "", LinkOutcome.Canceled)]
    [InlineData("", "", "", LinkOutcome.Timeout)]
    [InlineData("make", "Bob", "authLinkProvider", LinkOutcome.Success)]
    public void A_login_is_linked_to_one_account_at_most(string wish, string name, string refused, LinkOutcome outcome)
    {
        Make("Ann");
        using GameDriver driver = Start();
        string? uid = TitleGame.Uid;
        var told = new List<bool>();
        Auth.OnInteractableChanged += told.Add;
        _page.Visit = page => wish.Length > 0 ? page.Press(wish, name, "correct horse") : Task.CompletedTask;
        driver.Server.Refuse(refused);
        Task<LinkResult> first = Auth.LinkAsync(AuthProviderType.Google);
        // The first link still waits for its page, so a second one must be turned away without
        // disturbing it. The first one's own outcome is checked below.
        Assert.Equal(
            LinkOutcome.AlreadyInFlight,
            driver.Ask(static _ => Auth.LinkAsync(AuthProviderType.Google)).Outcome
        );
        _page.Finish(driver, first);
        // Where nobody presses anything on the page, only a timeout ends the link, so the limit is
        // far longer than in the other tests.
        driver.StepUntil(() => first.IsCompleted, 100);
        bool isLinked = outcome == LinkOutcome.Success;
        Assert.Equal(outcome, driver.Ask(_ => first).Outcome);
        Assert.Equal(isLinked, AccountRestartCoordinator.IsAccountTransitionActive());
        // The uid stays the same even on success, because a link adds a login to the account that
        // he plays and doesn't lead to another one.
        Assert.Equal(uid, TitleGame.Uid);
        Assert.Equal(uid, IdentityService.LiveUid);
        // Whatever was told in between, the last word must be true, or the player would be left
        // with controls that he can't use.
        Assert.True(told[^1]);
        driver.Server.IsRefusing = false;
        Assert.Equal(
            isLinked ? AuthProviderType.Google : AuthProviderType.Guest,
            AuthRuntimeContext.Instance.CurrentAuth.Provider
        );
        Assert.Equal(isLinked, AccountRestartCoordinator.IsLinkBootCloudOverwriteSkipPending(uid));
    }

    [Fact]
    public void A_login_that_was_unlinked_can_be_linked_again()
    {
        using GameDriver driver = Start();
        _page.As("Bob", isNew: true);
        Assert.Equal(LinkOutcome.Success, driver.Ask(static _ => Auth.LinkAsync(AuthProviderType.Google)).Outcome);
        // Guest is no login that could be linked or unlinked. Both attempts must fail and leave
        // the Google login alone, which the next step still finds and unlinks.
        Assert.Equal(LinkOutcome.Failed, driver.Ask(static _ => Auth.LinkAsync(AuthProviderType.Guest)).Outcome);
        Assert.Equal(UnlinkOutcome.Failed, driver.Ask(static _ => Auth.UnlinkAsync(AuthProviderType.Guest)).Outcome);
        UnlinkResult gone = driver.Ask(static _ => Auth.UnlinkAsync(AuthProviderType.Google));
        Assert.Equal(UnlinkOutcome.Success, gone.Outcome);
        Assert.True(gone.SessionOnly);
        Assert.Equal(AuthProviderType.Guest, AuthRuntimeContext.Instance.CurrentAuth.Provider);
        Assert.Equal(
            UnlinkOutcome.NotLinked,
            driver.Ask(static _ => Auth.UnlinkAsync(AuthProviderType.Google)).Outcome
        );
        // Bob's login was made on the page the first time, so now he enters it without isNew.
        // Linking it again shows that the server has let go of it too.
        _page.As("Bob");
        Assert.Equal(LinkOutcome.Success, driver.Ask(static _ => Auth.LinkAsync(AuthProviderType.Google)).Outcome);
    }

    /// <summary>
    /// Whether the account comes back is apart from the outcome, since a change can fail before the
    /// swap or after it. With identityFindLogin refused he stays in his own account, but with
    /// accountStatusGet refused he is in Ann's already.
    /// </summary>
    [Theory]
    [InlineData(Login.Anns, "", RestoreExistingAccountOutcome.Success, true)]
    [InlineData(Login.New, "", RestoreExistingAccountOutcome.NoRestorableData, false)]
    [InlineData(Login.HisOwn, "", RestoreExistingAccountOutcome.SameAccountNoop, false)]
    [InlineData(Login.None, "", RestoreExistingAccountOutcome.Canceled, false)]
    [InlineData(Login.OfSomebodyBanned, "", RestoreExistingAccountOutcome.Failed, false)]
    [InlineData(Login.Anns, "identityFindLogin", RestoreExistingAccountOutcome.Failed, false)]
    [InlineData(Login.Anns, "authSwapToExistingUid", RestoreExistingAccountOutcome.Success, true)]
    // The account is his already, and the title asks for its status again.
    [InlineData(Login.Anns, "accountStatusGet", RestoreExistingAccountOutcome.Failed, true)]
    public void An_old_account_comes_back_or_the_player_keeps_his_own(
        Login login,
        string refused,
        RestoreExistingAccountOutcome outcome,
        bool comesBack
    )
    {
        string old = Make("Ann");
        using GameDriver driver = Start();
        string me = TitleGame.Uid;
        Choose(login, driver, old);
        // Set only after Choose, which itself asks the server to ban Ann or to link Bob, and would
        // otherwise run into the refusal.
        driver.Server.Refuse(refused);
        Assert.Equal(outcome, Restore(driver));
        driver.Server.IsRefusing = false;
        Assert.Equal(comesBack ? old : me, IdentityService.LiveUid);
        // If the game begins anew, the title signs him in.
        if (driver.Game.Application.RestartScene is null)
            Assert.Equal(IdentityService.LiveUid, TitleGame.Uid);
        bool isRestored = outcome == RestoreExistingAccountOutcome.Success;
        Assert.Equal(comesBack, AccountRestartCoordinator.IsAccountTransitionActive());
        // The terms count as accepted only after a full success, not in the case where the account
        // came back but its status could not be read.
        Assert.Equal(isRestored, RestoreVerifiedSession.IsTermsAcceptedFor(old));
        // What this game still holds belongs to the account before, so it gets no more answers.
        if (isRestored)
        {
            Assert.ThrowsAny<OperationCanceledException>(() => driver.Ask(BackendClients.Wallet.GetBalancesAsync));
            // The question to the wallet above is itself a forbidden one, so its line is taken out
            // before Dispose looks. RemoveAt throws on an empty list, so this also proves that the
            // line was told.
            _refused.RemoveAt(_refused.Count - 1);
        }
        // Whatever the outcome, the change must have given up its claim, or the player could begin
        // no other until a restart.
        Assert.True(AuthManager.TryBeginAccountChange());
    }

    /// <summary>The game asks for his status again while the server still judges the other account.</summary>
    [Fact]
    public void A_banned_account_that_was_asked_for_does_not_block_his_own()
    {
        string old = Make("Ann");
        using GameDriver driver = Start();
        string? me = TitleGame.Uid;
        Choose(Login.OfSomebodyBanned, driver, old);
        Task<RestoreExistingAccountOutcome> back = Auth.RestoreExistingAccountAsync(AuthProviderType.Google, me);
        _page.Finish(driver, back);
        // Slowed only after the page is done. The answers then take long enough for the test to
        // catch the moment when the live uid is Ann's but her status is not judged yet.
        driver.Server.DelaySeconds = 0.2f;
        driver.StepUntil(() => IdentityService.LiveUid == old, 20);
        Task asked = Auth.ReverifyAccountStatusOnResumeAsync();
        driver.StepUntil(() => back.IsCompleted && asked.IsCompleted, 20);
        // Both tasks are over, in whichever order they ended. The ban belongs to Ann's account and
        // must not stick to his own when the change is taken back.
        Assert.Equal((me, AccountStatusValues.Normal), (TitleGame.Uid, AuthRuntimeContext.Instance.AccountStatus));
        // The next start needs no server for that.
        SaveLoadDataManager.Instance.SaveGame();
        driver.FinishSaving();
        // The choice is made from what lies on the disk, so the save has to be finished first.
        // "1.Game" leads straight into the camp, while "0.Boot" leads to the title.
        Assert.Equal("1.Game", StartScene.Choose(_here.Disk));
    }

    /// <summary>
    /// The server was away when he began to play. It is back now, so the game signs him in while he looks for his old
    /// account.
    /// </summary>
    /// <param name="isUnderWay">The sign-in has begun before the change.</param>
    [Theory]
    [InlineData(Login.Anns, false)]
    [InlineData(Login.Anns, true)]
    [InlineData(Login.None, false)]
    [InlineData(Login.None, true)]
    public void A_sign_in_beside_the_game_comes_after_a_change_of_the_account(Login login, bool isUnderWay)
    {
        string old = Make("Ann"),
            me = _here.Join();
        using GameDriver driver = _here.Start("dim");
        // The helper Start is not used here, because it would sign him in. He is only recognised
        // from what the device holds, so the server session is still to come.
        SaveLoadDataManager.Instance.InitializeFromLocal();
        BackgroundSignIn.Recognise();
        Choose(login, driver, old);
        // The answers take 3 seconds, and SignInSoon returns one second after the sign-in began. A
        // sign-in that is under way is therefore still waiting when the change starts.
        driver.Server.Troubled = ["identityBeginLogin", "accountStatusGet"];
        driver.Server.DelaySeconds = 3;
        if (isUnderWay)
            SignInSoon();
        Task<RestoreExistingAccountOutcome> back = Auth.RestoreExistingAccountAsync(AuthProviderType.Google, me);
        if (!isUnderWay)
            SignInSoon();
        _page.Finish(driver, back);
        if (login == Login.Anns)
        {
            Assert.Equal(RestoreExistingAccountOutcome.Success, driver.Ask(_ => back));
            // The sign-in was meant for his former account. Ending late, it must not pull him back
            // out of Ann's.
            Assert.Equal((old, true), (TitleGame.Uid, AccountRestartCoordinator.IsAccountTransitionActive()));
            return;
        }
        Assert.Equal(RestoreExistingAccountOutcome.Canceled, driver.Ask(_ => back));
        // A canceled change must not swallow the sign-in either. It has to come through
        // afterwards, and for his own account.
        driver.StepUntil(static () => Auth.IsServerSessionReady, 10);
        Assert.Equal(me, TitleGame.Uid);

        void SignInSoon()
        {
            // This second gives a change that has already begun time to get going. The one after
            // the call does the same for the sign-in.
            driver.Run(1);
            BackgroundSignIn.SignInAsync();
            driver.Run(1);
        }
    }

    /// <summary>The game that has let the other account in saves nothing more, so nobody may play on in it.</summary>
    [Fact]
    public void A_change_that_fails_at_its_very_end_begins_the_game_anew_with_his_own_account()
    {
        Make("Ann");
        using GameDriver driver = Start();
        string me = TitleGame.Uid;
        _page.As("Ann");
        Task<RestoreExistingAccountOutcome> back = Auth.RestoreExistingAccountAsync(AuthProviderType.Google, me);
        _page.Finish(driver, back);
        driver.Server.DelaySeconds = 0.2f;
        // From here on there is something to take back: the live uid is no longer his, but the
        // change has not ended.
        driver.StepUntil(() => IdentityService.LiveUid != me, 20);
        // A gift that he has taken at the last moment, which he must not lose by this.
        DurableOutboundQueue.Enqueue(
            new()
            {
                uid = me,
                type = QueueItemType.MailClaimSingle,
                idempotencyKey = "a",
                payloadJson = """{"mailId":"a"}""",
            }
        );
        // The change has closed the caches of the old account but still waits for an answer.
        // Clearing them any earlier would hit it before its last step.
        driver.StepUntil(() => AccountScopedCacheCoordinator.IsOver, 20);
        // Cancels the question that is on its way.
        AccountScopedCacheCoordinator.ClearAll();
        Assert.Equal(RestoreExistingAccountOutcome.Failed, driver.Ask(_ => back));
        Assert.Equal((me, me), (IdentityService.LiveUid, TitleGame.Uid));
        // The gift was queued under his own uid while the live one was Ann's. Taking the change
        // back must neither drop it nor move it to her.
        Assert.Single(DurableOutboundQueue.SnapshotForUid(me));
        // Saving stays off even though his uid is back, so playing on would lose his progress.
        // That is why a restart must be pending as well.
        Assert.False(SaveLoadDataManager.Instance.CanSave);
        Assert.NotNull(driver.Game.Application.RestartScene);
    }

    [Theory]
    [InlineData(QueueItemType.MailClaimSingle, """{"mailId":"a"}""")]
    [InlineData(QueueItemType.WalletMutateCurrency, """{"currency":"StarGem","delta":-7}""")]
    public void Nobody_leaves_an_account_whose_gifts_or_payments_the_server_has_not_heard_of(
        QueueItemType type,
        string untold
    )
    {
        Make("Ann");
        using GameDriver driver = Start();
        string me = TitleGame.Uid;
        driver.Server.Troubled = ["gameMailClaimMail", "gameWalletMutateCurrency"];
        // The count never runs out, so the server hears of neither the gift nor the payment,
        // however often they are sent.
        driver.Server.LostRequests = int.MaxValue;
        DurableOutboundQueue.Enqueue(
            new()
            {
                uid = me,
                type = type,
                idempotencyKey = "a",
                payloadJson = untold,
            }
        );
        _page.As("Ann");
        // The change tries to get the queue sent before it leaves the account. As that can't be
        // done, it gives up with nothing changed, and the entry stays in the queue for a later
        // try.
        Assert.Equal(RestoreExistingAccountOutcome.Failed, Restore(driver));
        Assert.Equal((me, me), (IdentityService.LiveUid, TitleGame.Uid));
        Assert.False(AccountRestartCoordinator.IsAccountTransitionActive());
        Assert.Single(DurableOutboundQueue.SnapshotForUid(me));
        Assert.True(AuthManager.TryBeginAccountChange());
    }

    [Fact]
    public void An_account_that_was_to_be_deleted_can_be_kept()
    {
        string old = Make("Ann", deletes: true);
        // The same passage goes to both starts. The first game ends with the change to Ann's
        // account pending, and the second one takes it up at the title and asks him.
        var passage = new AccountPassage();
        RestoreDoomed(passage);
        using GameDriver driver = _here.Start(accounts: passage);
        driver.Click(TitleGame.WaitFor<GuestQuestion>(driver, 10).first);
        driver.StepUntil(() => Whereabouts.IsInCamp, 20);
        Assert.Equal(old, TitleGame.Uid);
        // Asks the server itself, since being let into the camp doesn't prove that the deletion
        // was called off there.
        Assert.Equal(
            AccountStatusValues.Normal,
            driver.Ask(static ct => BackendClients.Account.GetAccountStatusAsync(ct)).status
        );
    }

    /// <summary>The server can't be reached when he wants to keep it, so he goes back to his own account.</summary>
    [Fact]
    public void Whoever_fails_to_keep_an_account_loses_nothing_in_his_own()
    {
        Make("Ann", deletes: true);
        var passage = new AccountPassage();
        // The payment is queued after the restore has answered but before the game closes. His own
        // uid is still the current one then, as the count at the end shows.
        string me = RestoreDoomed(passage, static () => DurableOutboundQueue.Enqueue(
                new()
                {
                    uid = TitleGame.Uid,
                    type = QueueItemType.WalletMutateCurrency,
                    idempotencyKey = "a",
                    payloadJson = """{"currency":"StarGem","delta":-7}""",
                }
            ));
        using GameDriver driver = _here.Start(accounts: passage);
        driver.Server.Troubled = ["accountCancelDeletion"];
        driver.Server.IsRefusing = true;
        driver.Click(TitleGame.WaitFor<GuestQuestion>(driver, 10).first);
        // Gives the refused attempt time to fail. The question can then be answered again, this
        // time with the button that leads back to his own account.
        driver.Run(1);
        driver.Click(TitleGame.WaitFor<GuestQuestion>(driver, 10).second);
        driver.StepUntil(() => driver.Game.Application.RestartScene is not null, 20);
        Assert.Equal(me, IdentityService.LiveUid);
        Assert.Single(DurableOutboundQueue.SnapshotForUid(me));
    }

    [Fact]
    public void Whoever_lets_an_account_be_deleted_is_back_in_his_own_with_its_save()
    {
        Make("Ann", deletes: true);
        var passage = new AccountPassage();
        string me = RestoreDoomed(passage);
        using (GameDriver driver = _here.Start(accounts: passage))
        {
            driver.Click(TitleGame.WaitFor<GuestQuestion>(driver, 10).second);
            driver.StepUntil(() => driver.Game.Application.RestartScene is not null, 20);
        }
        using GameDriver next = _here.Start(accounts: passage);
        next.Click(TitleGame.WaitFor<TitleTermsPopupController>(next, 10).agreeAllAndStartButton);
        next.StepUntil(() => Whereabouts.IsInCamp, 10);
        // RestoreDoomed set this flag in his save before the change. Finding it true shows that
        // his old save was loaded and not a new one begun.
        Assert.Equal((me, true), (TitleGame.Uid, SaveLoadDataManager.Instance.Local.campBonfireInteractCompleted));
    }

    /// <summary>The title needs the server, and would keep him out without it.</summary>
    [Fact]
    public void Whoever_leaves_the_login_page_begins_in_his_camp_the_next_time()
    {
        using GameDriver driver = Start();
        _page.Visit = static page => page.Press("cancel", "", "");
        Assert.Equal(LinkOutcome.Canceled, driver.Ask(static _ => Auth.LinkAsync(AuthProviderType.Google)).Outcome);
        Assert.Equal(RestoreExistingAccountOutcome.Canceled, Restore(driver));
        SaveLoadDataManager.Instance.SaveGame();
        driver.FinishSaving();
        Assert.Equal("1.Game", StartScene.Choose(_here.Disk));
    }

    /// <summary>His account and its save are still here, and nobody passes the title without the server.</summary>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void Whoever_closes_the_game_while_the_login_page_is_open_begins_in_his_camp(bool isLinking)
    {
        using GameDriver driver = Start();
        string me = TitleGame.Uid;
        bool isOpen = false;
        // Nobody presses a button, so the change stays open while the game is saved.
        _page.Visit = _ =>
        {
            isOpen = true;
            return Task.CompletedTask;
        };
        Task change = isLinking
            ? Auth.LinkAsync(AuthProviderType.Google)
            : Auth.RestoreExistingAccountAsync(AuthProviderType.Google, me);
        driver.StepUntil(() => isOpen, 10);
        SaveLoadDataManager.Instance.SaveGame();
        driver.FinishSaving();
        // The first value proves that the save really fell into an open change. An unfinished
        // change must leave no trace on the disk that sends him to the title.
        Assert.Equal((false, "1.Game"), (change.IsCompleted, StartScene.Choose(_here.Disk)));
    }

    [Fact]
    public void Whoever_closes_the_game_while_his_last_payments_are_being_sent_begins_in_his_camp()
    {
        using GameDriver driver = Start();
        driver.Server.Troubled = ["gameWalletMutateCurrency"];
        driver.Server.LostRequests = int.MaxValue;
        DurableOutboundQueue.Enqueue(
            new()
            {
                uid = TitleGame.Uid,
                type = QueueItemType.WalletMutateCurrency,
                idempotencyKey = "a",
                payloadJson = """{"currency":"StarGem","delta":-7}""",
            }
        );
        Task left = Auth.SignOutAndReloadAsync();
        // Lets the sign-out begin to send the payment. Its requests are always lost, so it is
        // still waiting when the game is saved.
        driver.Run(1);
        SaveLoadDataManager.Instance.SaveGame();
        driver.FinishSaving();
        Assert.Equal((false, "1.Game"), (left.IsCompleted, StartScene.Choose(_here.Disk)));
    }

    /// <summary>Otherwise his next start would lead to a new hero in an empty camp.</summary>
    [Fact]
    public void Whoever_closes_the_game_before_his_old_save_has_come_still_gets_it()
    {
        string old = Make("Ann");
        var passage = new AccountPassage();
        using (GameDriver driver = Start(passage))
        {
            // His own save goes to the disk around the time of the change, so the disk holds a
            // save that is not Ann's when her account takes over.
            SaveLoadDataManager.Instance.SaveGame();
            _page.As("Ann");
            Assert.Equal(RestoreExistingAccountOutcome.Success, Restore(driver));
            driver.FinishSaving();
        }
        using (GameDriver driver = _here.Start(accounts: passage))
        {
            driver.Server.Troubled = ["saveGetSnapshot"];
            // Ann's save never arrives in this run. The game ends with her account live but
            // without her progress on the device.
            driver.Server.LostRequests = int.MaxValue;
            TitleGame.WaitFor<BootStatusPanel>(driver, 60);
            Assert.Equal(old, IdentityService.LiveUid);
        }
        Assert.Equal("0.Boot", StartScene.Choose(_here.Disk));
        using GameDriver next = _here.Start();
        // This start gets no passage, so the way to Ann's save must be found from the disk alone.
        next.StepUntil(() => Whereabouts.IsInCamp, 20);
        Assert.Equal((old, old), (TitleGame.Uid, SaveLoadDataManager.Instance.LocalOwnerUid));
    }

    /// <summary>The login that he wanted to link has an account. A question says what it costs to play that.</summary>
    [Fact]
    public void Whoever_declines_the_saved_game_of_his_login_plays_on()
    {
        Make("Ann");
        using GameDriver driver = Start();
        string me = TitleGame.Uid;
        AccountDeletionConfirmPopup question = LinkToAnn(driver);
        Assert.Equal(
            "This login already has a saved game. Sign in and play that one?\nYour heroes are safe there. The "
                + "guest's heroes on this device will be lost.",
            question.descriptionText.Value
        );
        // Enter has to choose the answer that costs nothing: the question closes and he is still
        // in his own account.
        driver.Press(Key.Enter);
        driver.Run(0.6f);
        Assert.Equal((false, me), (question.IsOpen, IdentityService.LiveUid));
        // He could mean another login the next time, so the page opens again.
        _page.Visit = static page => page.Press("cancel", "", "");
        // Canceled can only come from the page, so the login given for the link was not kept after
        // he declined.
        Assert.Equal(RestoreExistingAccountOutcome.Canceled, Restore(driver));
    }

    /// <summary>He has just signed in on the page, so it doesn't open a second time.</summary>
    [Fact]
    public void A_login_with_a_game_of_its_own_leads_there_at_the_next_press()
    {
        string old = Make("Ann"),
            me;
        var passage = new AccountPassage();
        using (GameDriver driver = Start(passage))
        {
            me = TitleGame.Uid;
            AccountDeletionConfirmPopup question = LinkToAnn(driver);
            _page.Visit = static _ => throw new InvalidOperationException("He has just signed in.");
            driver.Click(question.confirmButton);
            driver.StepUntil(() => driver.Game.Application.RestartScene is not null, 10);
            driver.FinishSaving();
        }
        using GameDriver next = _here.Start(accounts: passage);
        next.StepUntil(() => Whereabouts.IsInCamp, 20);
        Assert.Equal(old, TitleGame.Uid);
        // This device still holds the key of the guest's account, and each account has a key of its own.
        string[] secrets =
        [
            .. Regex
                .Matches(Encoding.UTF8.GetString(_here.Disk.Read(IdentityService.FileName)), "\"secret\": *\"(\\w+)\"")
                .Select(static found => found.Groups[1].Value),
        ];
        Assert.Equal((2, 2), (secrets.Length, secrets.Distinct().Count()));
        // The file could hold a key that no longer works, so the server is asked to let the guest
        // in with it once more.
        Assert.Equal(me, next.Ask(ct => Game.Of<IdentityService>().SignInAgainAsync(me, ct))?.UserId);
    }

    [Theory]
    [InlineData("Ann", true)]
    [InlineData("Cleo", false)]
    public void A_swap_leads_only_into_an_account_that_exists(string login, bool isThere)
    {
        string old = Make("Ann");
        using GameDriver driver = Start();
        string me = TitleGame.Uid;
        _page.As(login, isNew: !isThere);
        // Ann's login leads to an account and the swap happens. Cleo's is new, so the answer is
        // false and he stays where he was.
        Assert.Equal(isThere, driver.Ask(_ => Auth.SwapToExistingAccountAsync(AuthProviderType.Google, me)));
        Assert.Equal(isThere ? old : me, IdentityService.LiveUid);
        Assert.Equal(IdentityService.LiveUid, TitleGame.Uid);
    }

    /// <summary>Without a login he could never take it back.</summary>
    [Fact]
    public void A_guest_can_not_ask_for_the_deletion_of_his_account()
    {
        using GameDriver driver = Start();
        Assert.False(driver.Ask(static _ => Auth.RequestDeletionAsync()));
        // The request is turned down on the device, before the server hears of it.
        Assert.DoesNotContain(driver.Server.Calls, static call => call.Function == "accountRequestDeletion");
    }

    /// <summary>Who changes his mind within the month would come back to an old game.</summary>
    [Fact]
    public void An_account_whose_save_cant_be_written_is_not_deleted()
    {
        using GameDriver driver = Start();
        _page.As("Dora", isNew: true);
        driver.Ask(static _ => Auth.LinkAsync(AuthProviderType.Google));
        // A successful link leaves an account transition active until the restart. It is ended by
        // hand here, so that the deletion is asked for in an ordinary running game.
        AccountRestartCoordinator.Complete("test");
        string? told = null;
        Auth.OnStatusChanged += text => told = text;
        // The disk fails from the next call on, so the save that has to come before the deletion
        // can't be written.
        _here.Disk.CallsLeft = 0;
        SaveLoadDataManager.Instance.SaveGame();
        Assert.False(driver.Ask(static _ => Auth.RequestDeletionAsync()));
        Assert.Equal(Game.Of<Texts>().Get("account.delete_no_new"), told);
        Assert.DoesNotContain(driver.Server.Calls, static call => call.Function == "accountRequestDeletion");
        // The disk works again before the game closes, so that the waiting save can be written.
        // The errors are those of the failed attempts, which this test expects.
        _here.Disk.CallsLeft = int.MaxValue;
        driver.Run(1);
        driver.Log.Errors.Clear();
    }

    /// <summary>He may still change his mind, and come back to it.</summary>
    /// <param name="isHeard">Whether the server can take what he has done last.</param>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void What_waits_for_the_server_is_not_lost_with_a_request_for_deletion(bool isHeard)
    {
        using GameDriver driver = Start();
        _page.As("Dora", isNew: true);
        driver.Ask(static _ => Auth.LinkAsync(AuthProviderType.Google));
        AccountRestartCoordinator.Complete("test");
        string me = TitleGame.Uid;
        driver.Server.Troubled = ["gameWalletMutateCurrency"];
        driver.Server.LostRequests = isHeard ? 0 : int.MaxValue;
        DurableOutboundQueue.Enqueue(
            new()
            {
                uid = me,
                type = QueueItemType.WalletMutateCurrency,
                idempotencyKey = "a",
                payloadJson = """{"currency":"StarGem","delta":-7}""",
            }
        );
        // Unlike a restore, which fails over an untold payment, the request for deletion goes
        // through in both cases. The entry leaves the queue only if the server has taken it, and
        // otherwise waits there for his return.
        Assert.True(driver.Ask(static _ => Auth.RequestDeletionAsync()));
        Assert.Equal(
            isHeard,
            driver.Server.Calls.Any(static call => call is { Function: "gameWalletMutateCurrency", Status: 200 })
        );
        Assert.Equal(isHeard ? 0 : 1, DurableOutboundQueue.SnapshotForUid(me).Count);
    }

    [Fact]
    public void Whoever_has_asked_for_deletion_reads_its_date()
    {
        var passage = new AccountPassage();
        using (GameDriver driver = Start(passage))
        {
            _page.As("Eve", isNew: true);
            driver.Ask(static _ => Auth.LinkAsync(AuthProviderType.Google));
            AccountRestartCoordinator.Complete("test");
            Assert.True(driver.Ask(static _ => Auth.RequestDeletionAsync()));
        }
        using (GameDriver driver = _here.Start(accounts: passage))
        {
            // The panel can be there before its button is, so the wait is for an active button and
            // not just for the panel.
            driver.StepUntil(
                () => driver.Game.Scenes.Find<BootStatusPanel>() is { primaryButton.Object.IsActive: true },
                20
            );
            BootStatusPanel page = driver.Find<BootStatusPanel>();
            Assert.Contains("Deletion date: ", page.messageText.Value);
            driver.Run(0.3f);
            driver.Click(page.primaryButton);
            driver.StepUntil(() => driver.Game.Scenes.Find<TitleTermsPopupController>() is not null, 10);
        }
    }

    /// <summary>Makes an account with that login on another device.</summary>
    string Make(string login, bool deletes = false)
    {
        // Shares the server, so that the player's game finds the account, and the page, so that it
        // knows the login. The tests call this before their own start, and this game is closed
        // again by then.
        using var there = new TitleGame(_here.Server) { Page = _page };
        string uid = there.Join();
        using GameDriver driver = there.Start("dim");
        driver.SignIn();
        _page.As(login, isNew: true);
        // The result is not checked here. If the link failed, the tests would miss the account
        // only later, when they look for it by its login.
        driver.Ask(static _ => Auth.Service.LinkAsync(AuthProviderType.Google));
        if (deletes)
            driver.Ask(static ct => BackendClients.Account.RequestDeletionAsync(ct));
        return uid;
    }

    /// <summary>
    /// Starts in the "dim" scene, past the title, and so loads the save and signs him in itself.
    /// Tests of the title call _here.Start without a scene instead.
    /// </summary>
    GameDriver Start(AccountPassage? passage = null)
    {
        GameDriver driver = _here.Start("dim", passage);
        SaveLoadDataManager.Instance.InitializeFromLocal();
        driver.SignIn();
        return driver;
    }

    /// <summary>Decides which login the player will give on the page.</summary>
    void Choose(Login login, GameDriver driver, string ann)
    {
        switch (login)
        {
            case Login.Anns:
                _page.As("Ann");
                break;
            case Login.OfSomebodyBanned:
                // The login stays a good one, and only the account behind it is banned. The page
                // lets him in and the refusal has to come later.
                driver.Ask(_ => _here.Server.SetStatus(ann, AccountStatusValues.Banned));
                _page.As("Ann");
                break;
            case Login.New:
                _page.As("Cleo", isNew: true);
                break;
            case Login.HisOwn:
                _page.As("Bob", isNew: true);
                // Links Bob to the account that is being played, so that restoring it leads back
                // to the same uid. This needs a game that is signed in.
                driver.Ask(static _ => Auth.Service.LinkAsync(AuthProviderType.Google));
                _page.As("Bob");
                break;
            case Login.None:
                _page.Visit = static page => page.Press("cancel", "", "");
                break;
        }
    }

    static RestoreExistingAccountOutcome Restore(GameDriver driver)
    {
        // Read before the change begins, since the current uid can be another one by the time it
        // ends.
        string? me = TitleGame.Uid;
        return driver.Ask(_ => Auth.RestoreExistingAccountAsync(AuthProviderType.Google, me));
    }

    /// <summary>Asks for Ann's account, which is to be deleted, so that the title asks whether to keep it.</summary>
    /// <param name="atLast">What he still does in his own account before the game begins anew.</param>
    /// <returns>The player's own account.</returns>
    string RestoreDoomed(AccountPassage passage, Action? atLast = null)
    {
        using GameDriver driver = Start(passage);
        string me = TitleGame.Uid;
        // Set while the save in memory is still his own, as a mark by which a later start can
        // recognise it.
        SaveLoadDataManager.Instance.Local.campBonfireInteractCompleted = true;
        _page.As("Ann");
        Assert.Equal(RestoreExistingAccountOutcome.PendingDeletion, Restore(driver));
        atLast?.Invoke();
        SaveLoadDataManager.Instance.SaveGame();
        driver.FinishSaving();
        // The question about Ann's account is still open, so the save made after the change must
        // not let the next start skip the title.
        Assert.Equal("0.Boot", StartScene.Choose(_here.Disk));
        return me;
    }

    /// <summary>Links Ann's login, and waits for the question whether to play her saved game instead.</summary>
    AccountDeletionConfirmPopup LinkToAnn(GameDriver driver)
    {
        _page.As("Ann");
        LinkAccountPopupController ways = driver.OpenPopup<LinkAccountPopupController>();
        driver.Click(ways.googleButton);
        _page.Finish(driver);
        AccountDeletionConfirmPopup question = Popups.Get<AccountDeletionConfirmPopup>();
        // The question comes only after the server has found that the login is taken, so it is not
        // open yet when the page is done.
        driver.StepUntil(() => question.IsOpen, 20);
        driver.Run(0.5f);
        return question;
    }

    public enum Login
    {
        Anns,
        OfSomebodyBanned,
        HisOwn,

        /// <summary>It has never played.</summary>
        New,

        /// <summary>He leaves the page.</summary>
        None,
    }
}
