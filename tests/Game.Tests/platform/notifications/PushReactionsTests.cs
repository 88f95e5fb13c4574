/*
 * Hands messages to PushReactions as the dictionaries of text that the server sends, and checks
 * their effects: a notice on the desktop, a list to be read anew, a warning in the log or a page
 * that opens. Forgotten fills the session cache, hands over one message and reports which lists it
 * emptied. A link has a second step: Take keeps it, and OpenWaitingLink opens it once the moment
 * is right.
 */
using Engine;
using Xunit;

/// <summary>What a message of the server does when it arrives.</summary>
public sealed class PushReactionsTests
{
    static TestDesktop Desktop => (TestDesktop)Game.Of<IDesktop>();

    /// <summary>The hour is the player's own.</summary>
    [Theory]
    [InlineData(12, false, false, false, "")]
    [InlineData(12, true, false, false, "편지: 왔어요")]
    [InlineData(12, true, false, true, "")]
    [InlineData(20.9, true, false, false, "편지: 왔어요")]
    [InlineData(21, true, false, false, "")]
    [InlineData(7.9, true, false, false, "")]
    [InlineData(7.9, true, true, false, "편지: 왔어요")]
    [InlineData(8, true, false, false, "편지: 왔어요")]
    public void The_desktop_tells_what_the_player_wants_to_hear(
        double hour,
        bool isOn,
        bool isNightOn,
        bool hasFocus,
        string told
    )
    {
        // The wall clock runs at offset zero, so the hour of the case is also the hour that the
        // game reads.
        using var driver = GameDriver.Start(
            "dim",
            wallClock: new WallClock(new DateTimeOffset(2026, 1, 1, 0, 0, 0, TimeSpan.Zero).AddHours(hour))
        );
        driver.Manager<SaveLoadDataManager>().InitializeFromLocal();
        SaveLoadDataManager.Instance.Local.isNoticeOn = isOn;
        SaveLoadDataManager.Instance.Local.isNightEventNoticeOn = isNightOn;
        driver.Game.Application.SetFocus(hasFocus);
        new PushReactions().Take(new Dictionary<string, string> { ["title"] = "편지", ["text"] = "왔어요" });
        // Night begins at 21 and ends at 8: 20.9 and 8 are told, 21 and 7.9 are not unless night
        // notices are on. A game in focus tells nothing on the desktop.
        Assert.Equal(told, string.Join(", ", Desktop.Told));
    }

    /// <summary>What was read before counts as old, so that the game reads it again.</summary>
    [Theory]
    [InlineData("notice_changed", "", "notices")]
    [InlineData("new_mail", "", "")]
    [InlineData("ops_refresh", "notice_changed", "notices")]
    [InlineData("ops_refresh", "mailbox_changed", "letters")]
    [InlineData("ops_refresh", "new_mail", "")]
    [InlineData("unknown", "", "")]
    [InlineData("", "", "")]
    public void Each_message_says_what_must_be_read_anew(string type, string scope, string readAnew)
    {
        using var driver = GameDriver.Start("dim");
        // The type also serves as the ID. Each case has reactions of its own, so none is taken for
        // a repetition.
        Assert.Equal(readAnew, Forgotten(new(), id: type, type, scope));
    }

    [Fact]
    public void A_message_works_once_until_a_hundred_newer_ones_have_come()
    {
        using var driver = GameDriver.Start("dim");
        var reactions = new PushReactions();
        Assert.Equal("notices", Forgotten(reactions, "first", "notice_changed"));
        // Forgotten has filled the lists again, so the empty result means that the repeated
        // message was passed over.
        Assert.Equal("", Forgotten(reactions, "first", "notice_changed"));
        // Messages of an unknown type also take up room in the memory of IDs. After a hundred of
        // them "first" has dropped out and works again.
        for (int id = 0; id < 100; id++)
            Forgotten(reactions, $"{id}", "unknown");
        Assert.Equal("notices", Forgotten(reactions, "first", "notice_changed"));
    }

    [Fact]
    public void A_list_that_the_game_does_not_know_is_named_in_the_log()
    {
        using var driver = GameDriver.Start("dim");
        // The scope new_mail names no list, so nothing is read anew, but the warning has to carry
        // the name.
        Forgotten(new(), "a", "ops_refresh", scope: "new_mail");
        Assert.Contains(driver.Log.Warnings, static line => line.Contains("new_mail", StringComparison.Ordinal));
    }

    [Fact]
    public void A_link_waits_for_the_camp_and_leads_only_to_pages_of_the_game()
    {
        // The one good link has to come first: the count expected for all later ones is the 1 that
        // it leaves behind.
        using var camp = new OfferCamp();
        var reactions = new PushReactions();
        foreach (
            string link in (string[])
                [
                    "https://game.localhost/news",
                    "http://game.localhost/news",
                    "https://elsewhere.org/news",
                    "https://game.localhost@elsewhere.org/",
                    "file:///etc/passwd",
                    "news",
                ]
        )
        {
            reactions.Take(new Dictionary<string, string> { ["deep_link"] = link });
            // Each link meets two wrong moments, a camp without focus and a run with focus, and
            // must not open in either.
            camp.Driver.Game.Application.SetFocus(false);
            reactions.OpenWaitingLink();
            camp.Driver.Game.Application.SetFocus(true);
            camp.Play.SetState(GameManager.GameState.InRun);
            reactions.OpenWaitingLink();
            // For the good link the count is still 0 here, as it waits for the camp. For the
            // others it is 1, the page opened in the first round.
            Assert.Equal(link == "https://game.localhost/news" ? 0 : 1, Desktop.Opened.Count);
            camp.Play.SetState(GameManager.GameState.Camp);
            reactions.OpenWaitingLink();
        }
        // Refused are plain http, another host, a file and a bare word. In the address with an @,
        // the part before it is only a user name, and the host is elsewhere.org.
        Assert.Equal("https://game.localhost/news", Assert.Single(Desktop.Opened).AbsoluteUri);
    }

    /// <summary>Which list the game no longer trusts after that message; empty for none.</summary>
    static string Forgotten(PushReactions reactions, string id, string type, string scope = "")
    {
        // The cache is shared by the whole game, so both lists are filled anew before each
        // message. A null afterwards can then only come from this message.
        OutGame.Boot.PreloadSessionCache known = OutGame.Boot.PreloadSessionCache.Instance;
        (known.NoticeList, known.MailInbox) = ([], []);
        reactions.Take(
            new Dictionary<string, string>
            {
                ["eventId"] = id,
                ["type"] = type,
                ["scope"] = scope,
            }
        );
        return (known.NoticeList is null ? "notices" : "") + (known.MailInbox is null ? "letters" : "");
    }
}
