/*
 * Follows messages from the server into the game: FCMManager fetches them, lets them work and
 * tells the server what has arrived. The tests write a letter on the test server, let time pass
 * and look at the camp's pin, the desktop's notices or the requests sent. They cover a line that
 * was cut, a minimised game and a server whose message numbers go backwards.
 */
using Engine;
using OutGame.Backend;
using Xunit;

public sealed class FCMManagerTests
{
    /// <summary>
    /// The tests allow this long for the next fetch, with a second on top where it must surely have
    /// happened.
    /// </summary>
    const float PauseSeconds = 30;

    [Fact]
    public void A_letter_lights_the_camp_and_each_message_works_once_after_a_dead_line()
    {
        using var camp = new OfferCamp();
        GameDriver driver = camp.Driver;
        CampPanelController panel = driver.Find<CampPanelController>();
        FixedCanvasButtonBehaviour post = panel.postBtn;
        driver.Run(PauseSeconds);
        panel.SetPostRedDotVisible(false);
        driver.Server.IsCut = true;
        driver.Run(2 * PauseSeconds);
        camp.Clock.Begin += TimeSpan.FromDays(1);
        driver.Server.IsCut = false;
        Assert.NotEmpty(driver.Ask(static _ => MailService.SendTutorialClearRewardMailAsync()));
        // The pin is put out once more, so the wait below ends only when it is lit anew.
        panel.SetPostRedDotVisible(false);
        driver.StepUntil(() => post.IsPinVisible, PauseSeconds + 1);

        // The server hears that all has arrived, and tells nothing again.
        int asked = Asked();
        panel.SetPostRedDotVisible(false);
        driver.Run(PauseSeconds + 1);
        // Exactly one more receipt goes out within the pause, and the pin stays dark, so the
        // letter did not work a second time.
        Assert.Equal((1, false), (Asked() - asked, post.IsPinVisible));

        // Only answered calls count; those made on the dead line have another status.
        int Asked() => driver.Server.Calls.Count(static call => call is { Function: "pushReceive", Status: 200 });
    }

    /// <summary>Whoever has minimised the game wants to hear of news.</summary>
    [Fact]
    public void A_minimised_game_tells_of_a_letter()
    {
        using var camp = new OfferCamp();
        GameDriver driver = camp.Driver;
        // At night the game wakes nobody, so it is day.
        camp.Clock.Begin += TimeSpan.FromHours(12);
        PushNotificationConsent.ApplySettingsToggle(enabled: true);
        FCMManager.Instance.RequestPushDeliverySync();
        driver.Run(1);
        driver.Game.Application.SetFocus(false);
        driver.Game.Application.SetPaused(true);
        double time = driver.Game.Clock.RealTime;
        Task<string> written = MailService.SendTutorialClearRewardMailAsync();
        for (int seconds = 0; seconds < 2 * PauseSeconds; seconds++)
        {
            // The game's own clock stands still while it is minimised, so the test moves the
            // server's clock by hand.
            camp.Clock.Begin += TimeSpan.FromSeconds(1);
            driver.Rest();
        }
        // The unchanged RealTime shows that the notice came without the game's clock moving on.
        Assert.Equal(
            (true, 1, time),
            (written.IsCompletedSuccessfully, Desktop.Told.Count, driver.Game.Clock.RealTime)
        );
    }

    /// <summary>
    /// It would repeat the same messages for as long as the game names a number that it doesn't know.
    /// </summary>
    [Fact]
    public void A_server_with_an_older_state_hears_its_own_numbers()
    {
        using var camp = new OfferCamp();
        var server = new InstantServer();
        camp.Driver.Game.Add(new FirebasePushBackendClient(server));
        foreach (int id in (int[])[7, 2])
        {
            // With three dollar signs only the triple braces are filled in; the others belong to
            // the JSON.
            server.Usual = $$$"""{"ok":true,"data":{"ok":true,"messages":[{"id":{{{id}}}}]}}""";
            camp.Driver.Run(PauseSeconds + 1);
        }
        // The number goes out with the request after the one that brought it, so one more round is
        // needed. The last number counts and not the highest: after 7 and then 2 the game sends 2.
        camp.Driver.Run(PauseSeconds + 1);
        Assert.Contains("\"lastId\":2", server.Requests[^1].Body);
    }

    static TestDesktop Desktop => (TestDesktop)Game.Of<IDesktop>();
}
