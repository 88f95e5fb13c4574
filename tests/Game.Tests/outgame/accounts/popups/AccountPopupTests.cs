/*
 * Plays the account popups as a player would: opens one, presses its buttons, goes through a
 * scripted login page and reads the message that follows. GoToPage and ReturnAndRead enclose a
 * login. The first checks the warning, presses Google and takes the focus from the game; the
 * second waits for the message, gives the focus back and waits until all is closed, so that
 * another popup can follow. Each test gets its own game and signed-in player from the constructor.
 */
using Engine;
using OutGame.Auth;
using Xunit;

/// <summary>What a player reads before and after each press.</summary>
public sealed class AccountPopupTests : IDisposable
{
    const string OnlyHere = "Your heroes live only on this device. Lose it, and they're gone.";

    readonly TitleGame _here = new();
    readonly PlayedPage _page;
    readonly GameDriver _driver;

    public AccountPopupTests()
    {
        // The page gets the same server as the game, so a login finished there is known to the
        // game's next request.
        _here.Page = _page = new(_here.Server);
        _driver = _here.Start("dim");
        _driver.SignIn();
    }

    public void Dispose()
    {
        // The driver was started by _here, so it goes first.
        _driver.Dispose();
        _here.Dispose();
    }

    [Fact]
    public void Whoever_closes_the_login_page_reads_no_message()
    {
        _page.Visit = static page => page.Press("cancel", "", "");
        GoToPage(Popups.Open<LinkAccountPopupController>(), OnlyHere);
        _page.Finish(_driver);
        // With an empty text there is nothing to wait for. The message is looked at after 5
        // seconds and again after the return, and has to be empty both times.
        ReturnAndRead("");
    }

    [Fact]
    public void A_second_change_has_to_wait()
    {
        // Claims the account change by hand, so the popup's own attempt finds it taken.
        AuthManager.TryBeginAccountChange();
        GoToPage(Popups.Open<LinkAccountPopupController>(), OnlyHere);
        ReturnAndRead("One moment, we're already on it.");
        AuthManager.EndAccountChange();
    }

    [Fact]
    public void Each_try_tells_its_own_failure()
    {
        const string Refusal = """{"ok":false,"error":{"code":"INTERNAL","message":"No."}}""";
        _page.As("Ann", isNew: true);
        // The link call is the troubled one. Its refusal takes 14 seconds, and by then the player
        // has been told that it takes long, not that it was refused.
        _driver.Server.Troubled = ["identityLinkLogin"];
        _driver.Server.DelaySeconds = 14;
        _driver.Server.Instead = new Dictionary<string, string> { ["identityLinkLogin"] = Refusal };
        GoToPage(Popups.Open<LinkAccountPopupController>(), OnlyHere);
        _page.Finish(_driver);
        ReturnAndRead("This is taking longer than usual. You're still in your account. Please try again in a moment.");
        // The refusal now meets the call that begins a login, before there is a page, so
        // _page.Finish isn't called. The new dictionary also drops the refusal of the link.
        _driver.Server.Instead = new Dictionary<string, string> { ["identityBeginLogin"] = Refusal };
        GoToPage(Popups.Open<LinkAccountPopupController>(), OnlyHere);
        ReturnAndRead("The login couldn't be linked");
        // From here on the page itself fails too. While the server is cut off, that failure comes
        // first and gives the message; the page's own shows only once the server is back.
        _page.Visit = static _ => throw new HttpRequestException("No line.");
        _driver.Server.Instead = null;
        _driver.Server.IsCut = true;
        GoToPage(Popups.Open<LinkAccountPopupController>(), OnlyHere);
        ReturnAndRead("The server can't be reached.");
        _driver.Server.IsCut = false;
        GoToPage(Popups.Open<LinkAccountPopupController>(), OnlyHere);
        ReturnAndRead("The sign-in page couldn't be opened. Please try again.");
    }

    [Fact]
    public void Whoever_has_never_played_with_his_login_reads_it()
    {
        // A new login has no account on the server yet, so restoring finds nothing, and the player
        // keeps what he has.
        _page.As("Cleo", isNew: true);
        GoToPage(
            Popups.Open<RestoreAccountPopupController>(),
            "Your heroes are safe there. The guest's heroes on this device will be lost."
        );
        _page.Finish(_driver);
        ReturnAndRead("There is no saved game for this login.");
    }

    [Theory]
    [InlineData("cancel")]
    [InlineData("beside")]
    public void A_link_made_in_two_steps_begins_the_game_anew_however_it_is_closed(string way)
    {
        AccountManagePopupController.RequestOpen();
        AccountManagePopupController popup = Popups.Get<AccountManagePopupController>();
        _driver.Run(0.5f);
        // The manage popup needs two presses: this one shows the login buttons, and only then can
        // Google be pressed.
        _driver.Click(popup.linkModeButton);
        _driver.Run(0.1f);
        _page.As("Ann", isNew: true);
        _driver.Click(popup.googleButton);
        _page.Finish(_driver);
        AccountResultPopup result = Popups.Get<AccountResultPopup>();
        _driver.StepUntil(() => result.IsOpen, 30);
        _driver.Run(0.5f);
        Assert.Equal("Linked! Your heroes are safe with your login now", result.descriptionText.Value);
        // The link is done, but the restart waits until the player has closed the result.
        // Restarting earlier would take the message away unread.
        Assert.Null(_driver.Game.Application.RestartScene);
        if (way == "cancel")
            _driver.Click(result.cancelButton);
        else
            _driver.Tap(new(60, 60));
        _driver.StepUntil(() => _driver.Game.Application.RestartScene is not null, 1);
    }

    [Fact]
    public void Each_login_that_the_server_takes_is_offered()
    {
        // This answer offers both providers. Without it the Apple button stays hidden, as GoToPage
        // checks for the other popups.
        _driver.Server.Instead = new Dictionary<string, string>
        {
            ["identityListLogins"] = """{"ok":true,"data":{"offeredProviders":["google","apple"]}}""",
        };
        AccountManagePopupController.RequestOpen();
        AccountManagePopupController popup = Popups.Get<AccountManagePopupController>();
        _driver.Run(0.5f);
        _driver.Click(popup.linkModeButton);
        Assert.True(popup.appleButton.Object.IsActive);
    }

    [Fact]
    public void A_guest_is_asked_once_before_he_buys()
    {
        foreach (GuestPurchaseChoice choice in Enum.GetValues<GuestPurchaseChoice>())
        {
            // Both questions are asked before either is answered. They share one popup, so a
            // single press must complete both tasks with the same choice.
            Task<GuestPurchaseChoice> first = GuestPurchaseWarningController.ShowAsync(),
                second = GuestPurchaseWarningController.ShowAsync();
            GuestPurchaseWarningController popup = Popups.Get<GuestPurchaseWarningController>();
            _driver.Run(0.5f);
            _driver.Click(
                choice switch
                {
                    GuestPurchaseChoice.LinkNow => popup.linkNowButton,
                    GuestPurchaseChoice.ContinueAsGuest => popup.continueButton,
                    _ => popup.closeButton,
                }
            );
            _driver.Run(0.5f);
            Assert.Equal((choice, choice), (_driver.Ask(_ => first), _driver.Ask(_ => second)));
        }
    }

    [Fact]
    public void A_question_that_goes_with_all_popups_is_answered_and_comes_again()
    {
        Task<GuestPurchaseChoice> asked = GuestPurchaseWarningController.ShowAsync();
        _driver.Run(0.5f);
        // Closes the popup without any button. The task must still end, as Cancel, or whoever
        // waits for it would wait forever.
        UIManager.Instance.ForceCloseAll();
        Assert.Equal(GuestPurchaseChoice.Cancel, _driver.Ask(_ => asked));
        // Asking again shows that the forced close left no old question behind that would keep the
        // popup shut.
        GuestPurchaseWarningController.ShowAsync();
        Assert.True(Popups.Get<GuestPurchaseWarningController>().IsOpen);
    }

    [Fact]
    public void The_reminder_comes_once_for_each_occasion_and_once_a_day()
    {
        // The calls run from left to right. The first is shown, the second repeats its occasion,
        // and the third is a new occasion on the same day.
        Assert.Equal(
            "True False False",
            $"{Try(GuestLinkPromptTrigger.FirstBossCleared)} {Try(GuestLinkPromptTrigger.FirstBossCleared)} "
                + $"{Try(GuestLinkPromptTrigger.TutorialCompleted)}"
        );
        // This text is no number of ticks, and such a value doesn't hold the reminder back.
        // TutorialCompleted is shown now, so its refusal above wasn't counted as seen.
        Game.Of<KeyValueStore>().SetText("m8.guestLinkPromptLastUtcTicks_me", "a week ago");
        Assert.Equal(
            "True False",
            $"{Try(GuestLinkPromptTrigger.TutorialCompleted)} {Try(GuestLinkPromptTrigger.FirstBossCleared)}"
        );
        _driver.Run(0.5f);
        _driver.Click(Popups.Get<GuestLinkPromptController>().linkButton);
        _driver.StepUntil(static () => Popups.Get<LinkAccountPopupController>().IsOpen, 2);

        static bool Try(GuestLinkPromptTrigger trigger) => GuestLinkPromptController.TryShow(trigger, "me");
    }

    [Fact]
    public void While_its_switch_is_off_no_reminder_comes_and_none_is_counted()
    {
        Assert.False(GuestLinkPromptController.TryShow(GuestLinkPromptTrigger.TutorialCompleted));
        // A reminder that wasn't shown must leave no mark, or its occasion would be used up before
        // the switch is on.
        Assert.False(Game.Of<KeyValueStore>().Has($"m8.guestLinkPromptSeen.TutorialCompleted_{TitleGame.Uid}"));
    }

    /// <summary>Opens the login page in the player's browser, which lies over the game from now on.</summary>
    void GoToPage(AccountBookPopup popup, string warning)
    {
        _driver.Run(0.5f);
        // On the server inside the game nobody is promised other machines, and no second provider is offered.
        Assert.Equal((warning, false), (popup.secondText.Value, popup.appleButton.Object.IsActive));
        _driver.Click(popup.googleButton);
        // ReturnAndRead gives the focus back, so each call of this method needs one of that.
        _driver.Game.Application.SetFocus(false);
    }

    /// <param name="told">Empty if there is nothing to read.</param>
    void ReturnAndRead(string told)
    {
        if (told.Length > 0)
            _driver.StepUntil(() => _driver.Message.Length > 0, 20);
        // A message stays until he is back to read it.
        _driver.Run(5);
        Assert.Equal(told, _driver.Message);
        _driver.Game.Application.SetFocus(true);
        _driver.Run(3);
        Assert.Equal(told, _driver.Message);
        // Waits for the message to go and the last popup to close; otherwise the next GoToPage
        // would start on top of them.
        _driver.StepUntil(() => _driver.Message.Length == 0 && UIManager.Instance is { CurrentOpenPopup: null }, 10);
    }
}
