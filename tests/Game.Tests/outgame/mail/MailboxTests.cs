/*
 * Plays the mailbox popup against a test server whose line can be slow, repeat, lose or cut
 * requests, and compares what the popup shows at once with what the account and the server hold
 * later. The constructor signs in, earns the letters and refreshes the keys, so each test begins
 * with a filled account. A test then usually opens the popup through Open, taps or presses keys,
 * and lets game time pass with Run or StepUntil before it looks. The order matters: trouble on the
 * line or the disk is mostly set after Open, so that it meets the claims and not the first list.
 */
using Engine;
using OutGame.Auth;
using OutGame.Backend;
using OutGame.Boot;
using Xunit;
using static LetterBag;
using static MailService;

/// <summary>
/// On the real server, with nine letters: a welcome, the first lessons, and seven times keys for entries that never
/// began.
/// </summary>
public sealed class MailboxTests : IDisposable
{
    /// <summary>
    /// Given to the game at its start and kept here, so that a test can make the disk fail later by
    /// setting Writes to a function that throws.
    /// </summary>
    readonly ForgetfulFiles _files = new();
    readonly GameDriver _driver;

    public MailboxTests()
    {
        var server = new OwnServer();
        _driver = GameDriver.Start("ground", files: _files, language: "en", server: server);
        _driver.SignInWithPurse();
        Earn(_driver, server);
        _driver.Open<FixedCanvasManager>();
        // Ask hands back the result of the task, so the refresh is over before the test itself
        // begins.
        _driver.Ask(_ => _driver.Find<UserCurrencyManager>().RefreshKeysFromCloudAsync(showLoading: false));
    }

    /// <summary>Whether the door in the camp that leads to the mailbox gets a dot.</summary>
    static bool HasDot => Game.Own<CampDots>().IsWaiting($"{CampPinTarget.Post}");

    public void Dispose() => _driver.Dispose();

    [Theory]
    [InlineData(LineState.Calm)]
    [InlineData(LineState.Slow)]
    [InlineData(LineState.Twice)]
    [InlineData(LineState.Lost)]
    [InlineData(LineState.Cut)]
    public void All_gifts_are_there_at_one_tap_and_on_the_account_once(LineState line)
    {
        PostPopupUI mailbox = Open();
        Assert.Equal(
            (AllLetters, "9 letters\nfor you!", true),
            (mailbox.Inbox.Count, mailbox.emptyMailText.Value, HasDot)
        );
        // The line turns bad only now that the list is loaded, so the trouble meets the claims.
        _driver.Server.Behave(line, lost: 3);
        _driver.Click(mailbox.claimAllButton);
        _driver.Run(1);
        // After one second these are already the final values, also on a cut line, where no answer
        // can have come. So the popup and the shown gems run ahead of the server, and the account
        // itself is compared only at the end.
        Assert.Equal(
            (0, "No new mail.", false, AllGems),
            (OpenIn(mailbox), mailbox.emptyMailText.Value, HasDot, RewardSettlement.GetDisplayStarGem())
        );
        CloseGifts();
        // Nothing more to take, and what is still on its way isn't thrown away.
        _driver.Click(mailbox.claimAllButton);
        // Only a cut line is sure to have claims on their way here. In the other cases they may be
        // settled by now, so the state of the button isn't checked.
        if (line == LineState.Cut)
            Assert.False(mailbox.deleteReadButton.isPressable);
        _driver.Run(3);
        // Claimed letters stay in the list: none is open, yet all nine are still there.
        Assert.Equal((0, AllLetters), (OpenIn(mailbox), mailbox.Inbox.Count));
        // On a cut line the claims can reach the server only from here on, hence the five seconds
        // that follow.
        _driver.Server.IsCut = false;
        _driver.TellAll();
        _driver.Run(5);
        // The gifts on the account must match exactly. A claim that is sent twice and paid twice
        // fails here just as one that never arrives.
        Assert.Equal((0, AllLetters, AllGifts), (OpenIn(mailbox), mailbox.Inbox.Count, Gifts(_driver)));
    }

    [Theory]
    [InlineData(LineState.Calm)]
    [InlineData(LineState.Slow)]
    [InlineData(LineState.Twice)]
    [InlineData(LineState.Lost)]
    [InlineData(LineState.Cut)]
    public void Deleted_letters_do_not_come_back_with_a_list_that_still_has_them(LineState line)
    {
        PostPopupUI mailbox = Open();
        _driver.Server.Behave(line, lost: 3);
        _driver.Click(mailbox.claimAllButton);
        _driver.Run(1);
        CloseGifts();
        _driver.Server.IsCut = false;
        _driver.TellAll();
        _driver.Run(5);
        // This claim is under way before the deletion begins, so a list that comes with its answer
        // can still hold the deleted letters.
        Task<bool> isKept = ClaimPendingOverlay.EnqueueMailSingleClaim(AuthRuntimeContext.Uid, "none", null);
        _driver.Click(mailbox.deleteReadButton);
        // Twenty steps of 0.2 seconds make four seconds. Looking after each step also catches a
        // letter that comes back for a moment and goes again, which one look at the end would
        // miss.
        for (int i = 0; i < 20; i++)
        {
            _driver.Run(0.2f);
            Assert.Empty(mailbox.Inbox);
        }
        Assert.True(_driver.Ask(_ => isKept));
        // A forced refresh asks the server anew, so this shows that the letters are gone there too
        // and not just hidden in the popup.
        Assert.Empty(_driver.Ask(static _ => GetInboxAsync(forceRefresh: true)));
    }

    [Fact]
    public void Letters_that_the_server_has_not_deleted_come_back_and_the_player_reads_why()
    {
        PostPopupUI mailbox = Open();
        _driver.Click(mailbox.claimAllButton);
        _driver.Run(3);
        CloseGifts();
        // The ids are copied now because the deletion empties the inbox. The comparison below goes
        // by sequence, so the letters have to come back in the same order.
        string[] before = [.. mailbox.Inbox.Select(static mail => mail.id)];
        _driver.Server.IsCut = true;
        _driver.Click(mailbox.deleteReadButton);
        // No time has passed since the tap: the letters vanish before the server can have been
        // heard.
        Assert.Empty(mailbox.Inbox);
        // How long the game keeps trying before it gives up isn't fixed here, so the test steps
        // until a message appears, for 60 seconds at most.
        _driver.StepUntil(() => _driver.Message.Length > 0, maxSeconds: 60);
        Assert.Equal(before, mailbox.Inbox.Select(static mail => mail.id));
        Assert.Equal(Game.Of<Texts>().Get("UI_Auth_RequestFailed_Info"), _driver.Message);
        Assert.True(mailbox.deleteReadButton.isPressable);
    }

    [Fact]
    public void A_screen_that_fails_hides_no_gift()
    {
        PostPopupUI mailbox = Open();
        MailClaims claims = Game.Own<MailClaims>();
        // A listener that throws would end a plain event call together with the code after it. The
        // gifts have to open all the same.
        claims.Changed += Fail;
        _driver.Click(mailbox.claimAllButton);
        _driver.Run(1);
        claims.Changed -= Fail;
        Assert.True(Popups.Get<RewardPopup>().IsOpen);
        // Errors other than the planned one still fail the test. An empty log would pass too,
        // since Assert.All accepts an empty list.
        Assert.All(_driver.Log.Errors, static error => Assert.Contains("a broken screen", error));
        _driver.Log.Errors.Clear();

        static void Fail() => throw new InvalidOperationException("a broken screen");
    }

    /// <summary>Whoever presses on when nothing is left to take still wants to read.</summary>
    [Fact]
    public void With_keys_no_press_too_many_closes_the_mailbox()
    {
        PostPopupUI mailbox = Open();
        // Taking the letters opens the gifts above the mailbox, so Enter has to close those as
        // well. The loop ends when no letter is open and the mailbox is in front again.
        while (OpenIn(mailbox) > 0 || UIManager.Instance.CurrentOpenPopup != mailbox)
        {
            _driver.Press(Key.Enter);
            _driver.Run(1);
        }
        // The cursor still offers the button for taking all, though nothing is left, so the next
        // Enter is the press too many.
        Assert.Equal(mailbox.claimAllButton, KeyCursor.Instance.Offered);
        _driver.Press(Key.Enter);
        _driver.Run(1);
        Assert.Equal((true, AllLetters), (mailbox.IsOpen, mailbox.Inbox.Count));
        _driver.Press(Key.Escape);
        _driver.Run(1);
        Assert.False(mailbox.IsOpen);
    }

    [Fact]
    public void A_tap_takes_one_letter_and_it_stays_where_it_is()
    {
        PostPopupUI mailbox = Open();
        string second = mailbox.Inbox[1].id;
        _driver.Click(_driver.RowOf<MailItemUI>(mailbox.mailListContentParent, 1));
        _driver.Run(2);
        // While the mailbox is open, the taken letter keeps its place at index 1 and is only
        // marked as claimed.
        Assert.Equal((AllLetters - 1, second, true), (OpenIn(mailbox), mailbox.Inbox[1].id, mailbox.Inbox[1].claimed));
        CloseGifts();
        _driver.Click(mailbox.closeButton);
        _driver.Run(1);
        // Opening the mailbox anew sorts the list: the letter that was second is now the last one.
        Assert.Equal(second, Open().Inbox[^1].id);
    }

    /// <summary>The key that closes the explanation does nothing else.</summary>
    [Fact]
    public void A_tap_on_a_gift_tells_what_it_is_for_until_any_key_is_pressed()
    {
        PostPopupUI mailbox = Open();
        ItemSubPopupUI about = Popups.Get<ItemSubPopupUI>();
        // Enter could also press a button of the mailbox and Escape could close it. After each key
        // the mailbox must still be open with no letter taken.
        foreach (Key key in (Key[])[Key.K, Key.Enter, Key.Escape])
        {
            // The tap goes to the gift inside the row, since a tap on the row itself claims the
            // letter.
            _driver.Click(
                _driver.RowOf<MailItemUI>(mailbox.mailListContentParent, 1).Object.GetInChildren<RewardSlot>()
            );
            _driver.Run(0.5f);
            Assert.Equal((true, true), (about.IsOpen, about.descriptionText.Value.Length > 0));
            _driver.Press(key);
            _driver.Run(0.5f);
            Assert.Equal((false, true, AllLetters), (about.IsOpen, mailbox.IsOpen, OpenIn(mailbox)));
        }
    }

    [Fact]
    public void A_tap_beside_the_words_about_a_gift_takes_no_letter()
    {
        PostPopupUI mailbox = Open();
        MailItemUI first = _driver.RowOf<MailItemUI>(mailbox.mailListContentParent, 0),
            second = _driver.RowOf<MailItemUI>(mailbox.mailListContentParent, 1);
        _driver.Click(first.Object.GetInChildren<RewardSlot>());
        _driver.Run(0.5f);
        // Without the explanation in front, a tap on this row would claim the second letter. Here
        // it may only close the explanation.
        _driver.Click(second.textSubject);
        _driver.Run(1);
        Assert.Equal((false, AllLetters), (Popups.Get<ItemSubPopupUI>().IsOpen, OpenIn(mailbox)));
    }

    /// <summary>
    /// Both devices send the same key, so the server repeats its first answer, in which the gift is listed.
    /// </summary>
    [Fact]
    public void What_was_taken_on_another_device_is_not_celebrated()
    {
        PostPopupUI mailbox = Open();
        string first = mailbox.Inbox[0].id;
        // The claim goes straight to the backend and past the popup, so the open mailbox can't
        // know of it. The check after it makes sure of that.
        _driver.Ask(ct =>
            BackendClients.Mail.ClaimMailAsync(
                new() { mailId = first, idempotencyKey = $"claim:mailSingle:{first}" },
                ct
            )
        );
        Assert.False(mailbox.Inbox[0].claimed);
        _driver.Click(_driver.RowOf<MailItemUI>(mailbox.mailListContentParent, 0));
        _driver.Run(2);
        // The letter is marked as claimed, but no gifts are shown, although the answer lists one.
        Assert.Equal((false, true), (Popups.Get<RewardPopup>().IsOpen, mailbox.Inbox[0].claimed));
    }

    /// <param name="triesAgain">The player presses the button for it. Otherwise another answer comes by itself.</param>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void Without_a_line_the_owl_says_so_and_the_next_good_answer_mends_it(bool triesAgain)
    {
        (_driver.Server.DelaySeconds, _driver.Server.IsRefusing) = (2, true);
        // Open isn't used here, as it waits for letters and none can come while the server
        // refuses.
        PostPopupUI mailbox = Popups.Open<PostPopupUI>();
        // The answer takes two seconds, so after one the popup must still say that it is fetching.
        _driver.Run(1);
        Assert.Equal("Fetching your mail...", mailbox.emptyMailText.Value);
        mailbox.Close();
        // The mailbox is closed, so its failure is of no interest any more.
        for (int i = 0; i < 30; i++)
        {
            // Thirty steps of 0.1 seconds after the first second make four in all. The refusal,
            // due after two, falls within this time, and each step checks that it stays silent.
            _driver.Run(0.1f);
            Assert.Equal("", _driver.Message);
        }
        (_driver.Server.IsCut, _driver.Server.IsRefusing) = (true, false);
        // Drops what is cached, so that the opening below has to ask over the cut line.
        InvalidateInboxCachePublic();
        mailbox.Open();
        _driver.Run(1);
        Assert.StartsWith("Your mail couldn't be loaded.", mailbox.emptyMailText.Value);
        Assert.False(mailbox.claimAllButton.isPressable);
        _driver.Server.IsCut = false;
        // Both ways must end in the full list. In the second nobody asks for the mail: a claim for
        // the welcome letter is sent, and the mailbox has to recover with its answer.
        if (triesAgain)
            _driver.Click(mailbox.faces.retry);
        else
            _driver.Ask(static _ =>
                ClaimPendingOverlay.EnqueueMailSingleClaim(AuthRuntimeContext.Uid, "welcome", null)
            );
        _driver.StepUntil(() => mailbox.Inbox.Count == AllLetters, maxSeconds: 20);
        Assert.Equal((true, false), (mailbox.claimAllButton.isPressable, mailbox.faces.retry.IsActive));
    }

    [Fact]
    public void A_gift_that_the_server_refuses_is_said_to_be_refused_once()
    {
        PostPopupUI mailbox = Open();
        // Just the claim is troubled, so the list of letters can still be fetched while the server
        // refuses.
        _driver.Server.Troubled = ["gameMailClaimMail"];
        _driver.Server.IsRefusing = true;
        _driver.Click(_driver.RowOf<MailItemUI>(mailbox.mailListContentParent, 0));
        _driver.StepUntil(() => _driver.Message.Length > 0, maxSeconds: 60);
        // The refused letter is open again: all nine count as unclaimed.
        Assert.Equal((AllLetters, "This gift couldn't be claimed."), (OpenIn(mailbox), _driver.Message));
        _driver.Server.IsRefusing = false;
        _driver.Run(1);
        CloseGifts();
        _driver.Run(5);
        // Seven seconds have passed with a willing server, and the refusal must not be told a
        // second time.
        Assert.Equal("", _driver.Message);
        _driver.Click(_driver.RowOf<MailItemUI>(mailbox.mailListContentParent, 0));
        _driver.Run(3);
        // The popup and a fresh list from the server have to agree on eight open letters, so the
        // second try has really been paid.
        Assert.Equal(
            (AllLetters - 1, AllLetters - 1),
            (
                OpenIn(mailbox),
                _driver.Ask(static _ => GetInboxAsync(forceRefresh: true)).Count(static mail => !mail.claimed)
            )
        );
    }

    /// <summary>The disk is full, the line works, and the player closes the mailbox at once.</summary>
    [Fact]
    public void What_the_disk_does_not_keep_the_server_is_asked_for()
    {
        PostPopupUI mailbox = Open();
        // From here on each write to the disk fails, so a claim can't be stored before it is sent.
        _files.Writes = static () => throw new IOException("The disk is full.");
        _driver.Click(mailbox.claimAllButton);
        _driver.Run(1);
        CloseGifts();
        mailbox.Close();
        _driver.Run(3);
        // The popup was closed right after the tap, so the claims have to finish without it.
        Assert.Equal(AllGifts, Gifts(_driver));
        _files.Writes = null;
        _driver.Log.Errors.Clear();
        mailbox = Open();
        // Reading letters must be deletable now, which shows that no claim is pending any more,
        // and no loading sign may be left over.
        Assert.Equal(
            (0, true, false),
            (
                OpenIn(mailbox),
                mailbox.deleteReadButton.CanBePressed,
                _driver.Find<PopupCanvasManager>().loading.loadingPopup.IsActive
            )
        );
    }

    /// <summary>The disk is full, and the line loses a letter whose gifts no other one has.</summary>
    [Fact]
    public void What_was_paid_is_still_shown_when_one_letter_could_not_be_claimed()
    {
        PostPopupUI mailbox = Open();
        _files.Writes = static () => throw new IOException("The disk is full.");
        _driver.Server.Troubled = ["gameMailClaimMail"];
        // One lost request among the claims alone: a single letter fails and the others are paid.
        _driver.Server.LostRequests = 1;
        _driver.Click(mailbox.claimAllButton);
        RewardPopup gifts = Popups.Get<RewardPopup>();
        _driver.StepUntil(() => gifts.IsOpen, 5);
        // Counted while all letters still pass for claimed, so the cards of the one that will fail
        // are included.
        int all = ShownThings();
        _driver.StepUntil(() => OpenIn(mailbox) == 1, 60);
        _driver.Run(1);
        _files.Writes = null;
        _driver.Log.Errors.Clear();
        // The letter that opened again is the lost one. Its attachments can be subtracted as whole
        // cards only because no other letter gives the same things.
        int lost = mailbox.Inbox.Single(static mail => !mail.claimed).attachments.Count;
        Assert.Equal((true, all - lost), (gifts.IsOpen, ShownThings()));

        int ShownThings()
        {
            var cards = new List<RewardCard>();
            gifts.Object.GetAllInChildren(cards);
            return cards.Count;
        }
    }

    [Fact]
    public void Of_a_hundred_letters_only_those_in_sight_have_a_row()
    {
        // With the line cut, no list from the server can replace the hundred letters made here.
        _driver.Server.IsCut = true;
        PreloadSessionCache.Instance.MailInbox =
        [
            .. Enumerable
                .Range(0, 100)
                .Select(static letter => new MailItem
                {
                    id = $"{letter}",
                    subject = $"{letter}",
                    claimed = letter >= 70,
                }),
        ];
        PostPopupUI mailbox = Popups.Open<PostPopupUI>();
        _driver.Run(1);
        // Both ends of the list, its middle, and both sides of the border at 70 where the claimed
        // letters begin.
        foreach (int letter in (int[])[0, 35, 69, 70, 85, 99])
        {
            MailItemUI row = _driver.RowOf<MailItemUI>(mailbox.mailListContentParent, letter);
            Area cell = row.Object.Get<Box>().AreaOnCanvas,
                list = mailbox.mailListContentParent.Object.Get<Box>().AreaOnCanvas;
            Assert.Equal(($"{letter}", letter >= 70), (row.GetMailData()?.id, row.coverObject.IsActive));
            // The row must lie within the visible part of the list, so asking for a far letter has
            // to scroll there.
            Assert.InRange(cell.Middle.Y, list.Least.Y, list.Most.Y);
        }
        List<MailItemUI> rows = [];
        mailbox.Object.GetAllInChildren(rows);
        // Even after visits to both ends there are at most 20 rows for 100 letters, so rows are
        // used again for other letters.
        Assert.InRange(rows.Count, 5, 20);
    }

    [Fact]
    public void Fifty_who_want_a_new_list_at_once_get_it_from_two_questions()
    {
        _driver.Ask(static _ => GetInboxAsync(forceRefresh: true));
        // The setup and the refresh above have asked already, so only the difference counts.
        int before = Reads();
        List<Task<List<MailItem>>> asked =
        [
            .. Enumerable.Range(0, 50).Select(static _ => GetInboxAsync(forceRefresh: true)),
        ];
        _driver.StepUntil(() => asked.TrueForAll(static task => task.IsCompletedSuccessfully), maxSeconds: 10);
        // Two questions and not fifty: those who ask while a list is on its way have to share.
        Assert.Equal(2, Reads() - before);
    }

    int Reads() => _driver.Server.Calls.Count(static call => call.Function == "mailListMailbox");

    /// <summary>
    /// Waits for the first letters and then one second more for the popup to settle. It suits only
    /// tests in which the list arrives and isn't empty.
    /// </summary>
    PostPopupUI Open()
    {
        PostPopupUI mailbox = Popups.Open<PostPopupUI>();
        _driver.StepUntil(() => mailbox.Inbox.Count > 0, maxSeconds: 10);
        _driver.Run(1);
        return mailbox;
    }

    void CloseGifts()
    {
        _driver.Click(Popups.Get<RewardPopup>().confirmButton);
        _driver.Run(1);
    }

    /// <summary>
    /// Claimed letters remain in the inbox, so its count alone doesn't tell what is left to take.
    /// </summary>
    static int OpenIn(PostPopupUI mailbox) => mailbox.Inbox.Count(static mail => !mail.claimed);
}
