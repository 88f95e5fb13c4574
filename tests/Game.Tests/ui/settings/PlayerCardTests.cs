/*
 * Checks the account card inside the settings: which id and login it shows, what it copies and
 * where its buttons lead. The tests change the session in AuthRuntimeContext, directly, by a
 * sign-in or through LinkAccount, then let the game run briefly so that the card can follow, and
 * read its texts and buttons. The theories at the end need no game and check the masking of logins
 * by itself.
 */
using System.Numerics;
using Engine;
using OutGame.Auth;
using Xunit;

public sealed class PlayerCardTests
{
    /// <summary>A new player may open them before the server has given him an account.</summary>
    [Fact]
    public void Settings_that_are_open_follow_the_account()
    {
        using var camp = new OfferCamp();
        GameDriver driver = camp.Driver;
        // Session and id have to be read before ClearSession. The session is put back later, to
        // see the open card change.
        AuthResult? known = AuthRuntimeContext.Instance.CurrentAuth;
        string uid = AuthRuntimeContext.Uid;
        AuthRuntimeContext.Instance.ClearSession();
        PlayerCard card = driver.OpenPopup<SettingsPopupUI>().account;
        Assert.False(card.accountButton.IsActive);
        AuthRuntimeContext.Instance.SetSession(known);
        driver.Run(0.1f);
        // The card shortens the id to its first eight and last four characters, "abcdefghijklmnop"
        // to "abcdefgh...mnop", while the copy made below has to hold all of it.
        Assert.Equal(
            (true, false, $"Player ID: {uid[..8]}...{uid[^4..]}"),
            (card.accountButton.IsActive, card.signOutButton.IsActive, card.uidText.Value)
        );
        driver.Click(card.uidCopyButton);
        SystemMessageUI copied = driver.Find<PopupCanvasManager>().messages.systemMessageUIType2;
        Assert.Equal(($"Player ID: {uid}", true), (Game.Of<IDesktop>().Clipboard, copied.IsShowing));
        // The message would lie over the title of the next page.
        driver.OpenPopup<SettingsLanguagePopup>();
        Assert.False(copied.IsShowing);
    }

    [Fact]
    public void Whoever_has_no_id_yet_copies_none()
    {
        using var driver = GameDriver.Start("ground");
        PlayerCard card = driver.OpenPopup<SettingsPopupUI>().account;
        Assert.Equal(Game.Of<Texts>().Get("settings.no_id"), card.uidText.Value);
        // The text that stands in for the id must not reach the clipboard.
        driver.Click(card.uidCopyButton);
        Assert.Equal("", Game.Of<IDesktop>().Clipboard);
    }

    [Fact]
    public void A_tap_copies_the_id_and_a_long_press_opens_the_developers_panel()
    {
        using var driver = GameDriver.Start("ground", isDeveloper: true);
        driver.SignIn("seven");
        SettingsPopupUI settings = driver.OpenPopup<SettingsPopupUI>();
        PlayerCard card = settings.account;
        Vector2 copy = driver.PlaceOf(card.uidCopyButton);
        driver.Touch(1, copy);
        driver.Run(1.1f);
        // Lifting the finger after 1.1 seconds must not count as a tap as well, so the clipboard
        // is still empty when the panel is open.
        driver.Lift(1, copy);
        driver.Run(1);
        Assert.Equal(("", true), (Game.Of<IDesktop>().Clipboard, CheatManager.IsAnyPanelOpen));
        CheatManager.Instance.SetActivePanel(CheatPanelKind.None);
        driver.Run(0.5f);
        driver.OpenPopup<SettingsPopupUI>();
        driver.Click(card.uidCopyButton);
        Assert.Equal("플레이어 ID: seven", Game.Of<IDesktop>().Clipboard);
    }

    [Fact]
    public void A_linked_account_is_named_but_not_wholly()
    {
        using var camp = new OfferCamp();
        PlayerCard card = camp.Driver.OpenPopup<SettingsPopupUI>().account;
        // With neither address nor name, only the fact of the link can be shown. Then comes a name
        // alone, and last an address, which is masked up to the @.
        LinkAccount(camp.Driver, null);
        Assert.Equal("Account: linked", card.linkedAccountIdText.Value);
        LinkAccount(camp.Driver, null, "Annika");
        Assert.Equal("Account: An**ka", card.linkedAccountIdText.Value);
        LinkAccount(camp.Driver, "warrior@castle.org");
        Assert.Equal(
            ("Account: wa***or@castle.org", false, true),
            (card.linkedAccountIdText.Value, card.accountButton.IsActive, card.existingAccountLoginButton.IsActive)
        );
    }

    /// <summary>The second click would close the book again that the first one has opened.</summary>
    [Fact]
    public void A_double_click_on_a_way_to_a_login_only_opens_it()
    {
        using var camp = new OfferCamp();
        GameDriver driver = camp.Driver;
        PlayerCard card = driver.OpenPopup<SettingsPopupUI>().account;
        foreach (Button way in (Button[])[card.accountButton, card.existingAccountLoginButton])
        {
            // The place is taken once, before the first tap, so that the second falls on the same
            // spot, where by then the login book is opening.
            Vector2 place = driver.PlaceOf(way);
            driver.Tap(place);
            driver.Run(0.1f);
            driver.Tap(place);
            driver.Run(0.6f);
            Assert.IsType<AccountBookPopup>(UIManager.Instance.CurrentOpenPopup, exactMatch: false);
            UIManager.Instance.CurrentOpenPopup.Close();
            driver.Run(0.6f);
        }
    }

    /// <summary>The server refuses here, since only the game knows the account.</summary>
    [Fact]
    public void An_account_goes_after_two_questions_and_the_button_lives_on()
    {
        using var camp = new OfferCamp();
        GameDriver driver = camp.Driver;
        PlayerCard card = driver.OpenPopup<SettingsPopupUI>().account;
        // Linking hides this button, so its place has to be taken before.
        Vector2 link = driver.PlaceOf(card.accountButton);
        LinkAccount(driver, "warrior@castle.org");
        AccountDeletionConfirmPopup question = Popups.Get<AccountDeletionConfirmPopup>();
        // Somebody may press twice where he has linked his login.
        driver.Tap(link);
        driver.Run(0.6f);
        Assert.False(question.IsOpen);
        Popups.Get<RestoreAccountPopupController>().Close();
        driver.Run(0.6f);
        // How many times yes is said. After none or one, Enter has to close the question; after
        // two, it closes without a key and the refusal of the server follows. The button has to be
        // ready again at the end of each round, or the next could not begin.
        foreach (int yes in (int[])[0, 1, 2])
        {
            driver.Click(card.factoryResetButton);
            driver.Run(0.6f);
            // A tap beside the question answers nothing.
            driver.Tap(new(540, 200));
            driver.Run(0.6f);
            Assert.Equal((true, false), (question.IsOpen, card.factoryResetButton.isPressable));
            for (int i = 0; i < yes; i++)
            {
                driver.Click(question.confirmButton);
                driver.Run(1.2f);
            }
            // The key that confirms never deletes an account.
            if (yes < 2)
                driver.Press(Key.Enter);
            driver.Run(0.6f);
            Assert.Equal((false, true), (question.IsOpen, card.factoryResetButton.CanBePressed));
        }
        Assert.True(driver.Message.Length > 0);
    }

    /// <summary>
    /// Four characters become four stars; longer logins keep two at each end, so "1234567" gives
    /// "12***67". Spaces around it are dropped, a domain stays readable, a leading @ begins no
    /// domain, and an emoji counts as one character.
    /// </summary>
    [Theory]
    [InlineData("hero@castle.org", "****@castle.org")]
    [InlineData("warrior@castle.org", "wa***or@castle.org")]
    [InlineData(" 1234567 ", "12***67")]
    [InlineData("@hero", "@h*ro")]
    [InlineData("abcd", "****")]
    [InlineData("a😀bcd😀", "a😀**d😀")]
    public void A_login_is_shown_masked(string login, string shown) => Assert.Equal(shown, MaskedName.Of(login));

    [Theory]
    [InlineData("Ann", "A**")]
    [InlineData("😀Ann", "😀***")]
    [InlineData("Annika", "An**ka")]
    [InlineData("hero@castle.org", "****@castle.org")]
    public void A_name_is_never_stars_alone(string login, string shown) =>
        Assert.Equal(shown, MaskedName.OfLogin(login));

    /// <summary>
    /// Replaces the session by one whose player is not anonymous and has the id "seven". A null
    /// address and an empty name make a login that tells neither. The short run lets an open card
    /// take the change over.
    /// </summary>
    static void LinkAccount(GameDriver driver, string? address, string name = "")
    {
        AuthRuntimeContext.Instance.SetSession(
            new()
            {
                FirebaseUser = new("seven", static _ => Task.FromResult<string?>("seven"))
                {
                    IsAnonymous = false,
                    Email = address,
                    ProviderData = [new("google", "1", name)],
                },
            }
        );
        driver.Run(0.1f);
    }
}
