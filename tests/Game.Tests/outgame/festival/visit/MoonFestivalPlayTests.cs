/*
 * Drives visits to the moon festival through a FestivalNight, with clicks, key presses and
 * simulated seconds, and checks the ways out: a completed song, a defeat, giving up, refusals by
 * the server, torn sound, a destroyed controller and another scene. Many tests note night.Borrowed
 * before they enter. Leave or ReadDefeat then brings the visit to its end, and AssertAllIsAsItWas
 * waits until the controller has stopped, compares Borrowed with the note and checks the requests
 * to the server, joined by spaces and in their order.
 */
using Engine;
using OutGame.Backend;
using OutGame.Boot;
using OutGame.IAP;
using Xunit;

/// <summary>A visit to the festival, and all the ways in which it can end.</summary>
public sealed class MoonFestivalPlayTests
{
    /// <summary>The A of a keyboard leads to the left, but that of a game pad doesn't.</summary>
    [Theory]
    [InlineData(Key.A, "left, ← or A, 0 of")]
    [InlineData(Key.ControllerLeft, "left, 0 of")]
    public void Who_measures_his_timing_is_told_only_of_what_he_can_press(Key pressed, string told)
    {
        using var night = new FestivalNight();
        night.Enter();
        night.Driver.Press(pressed);
        // The two texts can't be mistaken for each other: "left, 0 of" isn't contained in "left, ←
        // or A, 0 of", since there an arrow follows the first comma.
        night.Driver.StepUntil(() => night.Session.CalibrationProgress.Contains(told, StringComparison.Ordinal), 20);
    }

    /// <summary>It ends the game, and the coins of the song would be lost.</summary>
    [Fact]
    public void A_notice_of_maintenance_waits_until_the_song_is_over()
    {
        using var night = new FestivalNight();
        night.EnterSong();
        ServerNotices notices = ServerNotices.Instance;
        // Asked for in the middle of the song, the notice has to be held back; only the end of the
        // song, brought about by Leave, lets it appear.
        notices.TellAtSafePoint(static () => { });
        night.Driver.Run(1);
        Assert.False(notices.IsShown);
        Leave(night, isSure: true);
        night.Driver.StepUntil(() => notices.IsShown, 10);
    }

    /// <summary>He has paid before, and the goods come while he plays. Behind the song nobody would see them.</summary>
    [Fact]
    public void What_was_bought_is_shown_after_the_song()
    {
        using var night = new FestivalNight();
        var store = new ScriptedStore();
        night.Driver.Game.Add<IStore>(store);
        BackendClients.SetIap(
            new FirebaseIapBackendClient(
                new InstantServer { Usual = """{"ok":true,"data":{"status":"granted","ledgerId":"l"}}""" }
            )
        );
        // The task is kept and not waited for here, because the opening needs the store to say
        // first that it has fetched. Ask waits for it after Fetched.
        Task<bool> opened = IAPManager.Instance.TryOpenStoreAsync();
        night.Driver.Run(1);
        store.Fetched();
        Assert.True(night.Driver.Ask(_ => opened));
        night.EnterSong();
        store.Tell(new StoreOrder("shinecrystal_20", "t1"));
        // The confirmation shows that the purchase has gone through, so a popup that is still
        // closed a second later is being held back by the song and isn't merely late.
        night.Driver.StepUntil(() => store.Calls.Contains("confirm t1"), 10);
        night.Driver.Run(1);
        Assert.False(Popups.Get<RewardPopup>().IsOpen);
        Leave(night, isSure: true);
        night.Driver.StepUntil(static () => UIManager.Instance.CurrentOpenPopup is RewardPopup, 10);
    }

    [Fact]
    public void From_the_list_through_a_song_to_the_result_and_home()
    {
        using var night = new FestivalNight();
        string before = night.Borrowed;
        night.EnterSong();
        // Held before the song ends, since its score and chart are compared with the request, the
        // record and the list afterwards.
        MoonCollectRhythmRun song = night.Session.PlayRun;
        night.PlayToEnd();
        night.Driver.StepUntil(night.Covers.IsResultPanelVisible, 5);
        night.Driver.Run(5);
        Assert.Equal("begin completed", string.Join(' ', night.Server.Asked));
        Assert.Equal("x400", night.Covers.resultPanel.moonEventRewardSlots[0].amountText.Value);
        GenericEventRequest end = night.Server.Requests[^1];
        // A completed song reports the whole length of its chart as the elapsed time, with the
        // score that the run itself has counted.
        Assert.Equal((song.Score, song.Chart.PlaybackDuration), (end.score, end.moonFestivalResult.elapsed));
        Assert.Equal(song.Score, MoonCollectLocalRecords.Load("prison", 1).bestScore);
        Assert.True(MoonCollectLocalRecords.Load("prison", 1).fullComboAchieved);
        night.Driver.Click(night.Covers.resultPanel.moonEventConfirmButton);
        night.Driver.Run(4);
        // He is back where the next song is chosen.
        Assert.Equal((true, $"{song.Score:N0}"), (night.Entry.IsOpen, night.Entry.highScoreText.Value));
        // The list of songs still belongs to the visit. Only after turning back can Borrowed equal
        // what it was before.
        night.TurnBack();
        Assert.Equal((before, false), (night.Borrowed, MoonFestivalPlayController.IsRunning));
    }

    /// <summary>
    /// Given up in a song, the visit tells the server camp_return after begin. Given up during the
    /// calibration it asks nothing, because no song has begun there.
    /// </summary>
    [Theory]
    [InlineData(true, "begin camp_return")]
    [InlineData(false, "")]
    public void Leaving_by_the_options_gives_everything_back(bool isInSong, string asked)
    {
        using var night = new FestivalNight();
        string before = night.Borrowed;
        if (isInSong)
            night.EnterSong();
        else
            night.Enter();
        Leave(night, isSure: true);
        AssertAllIsAsItWas(night, before, asked);
    }

    [Fact]
    public void A_song_that_the_server_refuses_can_be_left()
    {
        using var night = new FestivalNight();
        string before = night.Borrowed;
        // The refusal must be lined up before the song starts, since it goes to the first request,
        // which is begin.
        night.Server.Answer(FestivalServer.Refusal("FAILED_PRECONDITION"));
        night.Enter();
        // Skipping the calibration starts the song and so sends the begin that is refused.
        night.Driver.Click(night.Screen.skip);
        night.Driver.Run(0.5f);
        Assert.True(night.Screen.retry.Object.IsOn && night.Screen.notice.Object.IsOn);
        Leave(night, isSure: true);
        // A refused begin leaves no song to end, so giving up adds no camp_return here.
        AssertAllIsAsItWas(night, before, "begin");
    }

    [Fact]
    public void An_end_that_the_server_refuses_is_told_again()
    {
        using var night = new FestivalNight();
        string before = night.Borrowed;
        // The null leaves the first answer, to begin, as usual. The refusal meets the second
        // request, which tells the end.
        night.Server.Answer(null, FestivalServer.Refusal("INTERNAL", 500));
        night.EnterSong();
        // Nobody presses anything, so the song is lost by itself. The second request is its end.
        night.Driver.StepUntil(() => night.Server.Asked.Count > 1, 30);
        night.Driver.Run(0.5f);
        // The button sends the end once more, which is why defeated stands twice in the expected
        // requests.
        night.Driver.Click(night.Screen.retry);
        ReadDefeat(night);
        AssertAllIsAsItWas(night, before, "begin defeated defeated");
    }

    [Fact]
    public void A_result_comes_though_somebody_opens_its_cover()
    {
        using var night = new FestivalNight();
        string before = night.Borrowed;
        night.EnterSong();
        night.Driver.StepUntil(() => night.Server.Asked.Count > 1, 30);
        night.Driver.Run(0.5f);
        // Opens the cover while the result is on its way. The panel must still come within reach,
        // and the end must not be sent a second time.
        night.Covers.Uncover(TransitionType.Circle);
        ReadDefeat(night);
        AssertAllIsAsItWas(night, before, "begin defeated");
    }

    [Fact]
    public void A_result_that_another_one_hides_can_be_asked_for_again()
    {
        using var night = new FestivalNight();
        string before = night.Borrowed;
        night.EnterSong();
        night.Driver.Run(5);
        // Another result takes the panel during the song, so that the visit's own result finds it
        // occupied when the song is lost.
        Assert.True(night.Covers.ShowMoonEventResultWithTransition(0, 0, 0, 0, null, null, null, 0));
        night.Driver.StepUntil(() => night.Server.Asked.Count > 1, 30);
        night.Driver.Run(0.5f);
        night.Covers.JustHideResultUI();
        night.Covers.Uncover(TransitionType.Circle);
        night.Driver.Run(1.5f);
        // The server has had the end already, so this retry only brings the panel back: defeated
        // stands once in the requests, and not twice as after a refused end.
        night.Driver.Click(night.Screen.retry);
        ReadDefeat(night);
        AssertAllIsAsItWas(night, before, "begin defeated");
    }

    [Fact]
    public void Torn_sound_ends_the_song()
    {
        using var night = new FestivalNight();
        string before = night.Borrowed;
        night.EnterSong();
        night.Driver.Run(2);
        // Takes half a second of sound from the mixer on top of what the speaker takes in each
        // step, so the sound runs 0.5 seconds ahead of the clock.
        night.Speaker.Skip(0.5);
        // The player sees a defeat, though the server is told camp_return.
        ReadDefeat(night);
        AssertAllIsAsItWas(night, before, "begin camp_return");
    }

    [Fact]
    public void Sound_that_is_torn_behind_the_options_ends_the_song_when_they_close()
    {
        using var night = new FestivalNight();
        string before = night.Borrowed;
        night.EnterSong();
        // Opens the options and leaves them open, which pauses the song.
        Leave(night, isSure: false);
        night.Driver.Run(2);
        night.Speaker.Skip(0.5);
        night.Driver.Run(2);
        // Two seconds after the tear the server still knows only of the beginning: the end waits
        // until the options close.
        Assert.Equal(["begin"], night.Server.Asked);
        night.Driver.Press(Key.Escape);
        ReadDefeat(night);
        AssertAllIsAsItWas(night, before, "begin defeated");
    }

    [Fact]
    public void A_play_that_is_torn_away_leaves_nothing_behind()
    {
        using var night = new FestivalNight();
        string before = night.Borrowed;
        night.EnterSong();
        night.Driver.Find<MoonFestivalPlayController>().Object.Destroy();
        // The camp tells the server that he has left.
        AssertAllIsAsItWas(night, before, "begin camp_return");
    }

    [Fact]
    public void Another_scene_ends_the_play_too()
    {
        using var night = new FestivalNight();
        GameDriver driver = night.Driver;
        night.EnterSong();
        driver.Game.Scenes.Load("ground");
        driver.StepUntil(() => !MoonFestivalPlayController.IsRunning, 10);
        driver.Run(1);
        Assert.Equal(1, driver.Game.Clock.Scale);
        Assert.False(SoundManager.Instance.BgmDirector.IsHushed);
        Assert.Null(driver.Game.Tree.Root.FindBelow(MoonCollectSession.RootName, alsoInactive: true));
        // A new client still finds the begun song in its note, so its end can be told to the
        // server later.
        Assert.True(new MoonFestivalRunClient().HasPending);
    }

    [Fact]
    public void Who_looks_elsewhere_finds_the_song_waiting_and_is_counted_in()
    {
        using var night = new FestivalNight();
        GameDriver driver = night.Driver;
        night.EnterSong();
        driver.Run(3);
        double at = night.Session.PlayTime;
        driver.Game.Application.SetFocus(false);
        driver.Run(5);
        driver.Game.Application.SetFocus(true);
        driver.Run(1.5f);
        // The count gives a second to each number, so 1.5 seconds after the return it has gone
        // from 3 to 2.
        Assert.Equal((true, "2"), (night.Screen.countdown.Object.IsOn, night.Screen.countdown.Value));
        // Gone again: the next return begins with 3.
        driver.Game.Application.SetFocus(false);
        driver.Run(1);
        Assert.False(night.Screen.countdown.Object.IsOn);
        driver.Game.Application.SetFocus(true);
        driver.Run(0.5f);
        Assert.Equal(("3", true), (night.Screen.countdown.Value, night.Session.PlayPaused));
        // Neither absence nor the broken count may move the song: it stands where it was before
        // the first loss of focus.
        Assert.Equal(at, night.Session.PlayTime, 0.001);
        // With the half second before, 3.5 seconds have passed since the return, which is more
        // than the count of three.
        driver.Run(3);
        Assert.False(night.Session.PlayPaused);
        // With the options open it only waits for them.
        driver.Press(Key.Escape);
        driver.Run(0.5f);
        driver.Game.Application.SetFocus(false);
        driver.Game.Application.SetFocus(true);
        // Longer than a whole count, so the song would be running again if the open options didn't
        // hold it.
        driver.Run(5);
        Assert.True(night.Session.PlayPaused && Popups.Get<SettingsPopupUI>().IsOpen);
        driver.Press(Key.Escape);
        driver.Run(4);
        Assert.False(night.Session.PlayPaused);
    }

    /// <summary>During the measurement, and before the song, only what counts can be pressed.</summary>
    [Fact]
    public void A_new_offset_starts_the_song_at_once_and_without_one_the_player_chooses()
    {
        using var night = new FestivalNight();
        GameDriver driver = night.Driver;
        night.Enter();
        // Of the four faces only the last is lit while the calibration runs.
        Assert.Equal(
            [false, false, false, true],
            [.. night.Screen.faces.Object.Children.Select(static face => face.IsOn)]
        );
        // Without a single press the calibration runs out and finds no offset, so both ways on are
        // offered: measuring again or skipping.
        driver.Run(23);
        Assert.True(night.Screen.retry.Object.IsOn && night.Screen.skip.Object.IsOn);
        driver.Click(night.Screen.retry);
        driver.Run(0.1f);
        // Read only after the retry has taken effect, so that the presses below follow the run
        // that is now being measured.
        MoonCollectRhythmRun run = night.Session.PlayRun;
        foreach (MoonCollectAttackTimeline.Press press in SongPlayer.WantedBy(run))
        {
            // Steps until the song has reached the wanted moment, so each press comes at most
            // about one step late and a steady offset can be measured.
            while (night.Session.PlayTime < press.time)
                driver.Step();
            driver.Press(Key.A);
        }
        Assert.Null(driver.Find<KeyCursor>().At); // Such a key leads to no button.
        driver.StepUntil(() => !night.Session.IsCalibration, 4);
        driver.StepUntil(() => night.Session.PlayRun is { Finished: false }, 1);
        // The song has begun without a click on skip: the measured offset was enough.
        Assert.Equal(["begin"], night.Server.Asked);
    }

    /// <summary>Two fingers, or a finger and a key. Else the song would begin behind the options.</summary>
    [Fact]
    public void Of_two_presses_in_one_step_the_options_count_if_they_came_first()
    {
        using var night = new FestivalNight();
        night.Enter();
        // No step lies between the two presses, so the game meets both in the same one and has to
        // go by their order.
        night.Screen.options.Press();
        night.Screen.skip.Press();
        night.Driver.Run(2);
        Assert.Equal(
            (true, true, 0),
            (Popups.Get<SettingsPopupUI>().IsOpen, night.Session.IsCalibration, night.Server.Asked.Count)
        );
    }

    /// <summary>
    /// Waits for a defeat that is already under way, checks how it is shown and confirms it. The 40
    /// seconds also cover the rest of a song that nobody plays.
    /// </summary>
    static void ReadDefeat(FestivalNight night)
    {
        ResultPanel result = night.Covers.resultPanel;
        night.Driver.StepUntil(() => result.moonEventConfirmButton is { IsInReach: true }, 40);
        // Nobody celebrates a song that was lost.
        Assert.False(result.song.rays.Object.IsOn);
        Assert.Equal(Game.Of<Texts>().Get("result.defeat"), result.song.title.Value);
        night.Driver.Click(result.moonEventConfirmButton);
    }

    /// <param name="asked">Of the server, one after the other.</param>
    static void AssertAllIsAsItWas(FestivalNight night, string before, string asked)
    {
        // The controller has to stop first, and the seconds after it let whatever is still closing
        // come to rest before anything is compared.
        night.Driver.StepUntil(static () => !MoonFestivalPlayController.IsRunning, 30);
        night.Driver.Run(4);
        // A confirmed result leads back to the list of songs, which has to be left as well before
        // Borrowed can match.
        if (night.Entry.IsOpen)
            night.TurnBack();
        Assert.Equal((before, asked), (night.Borrowed, string.Join(' ', night.Server.Asked)));
    }

    /// <summary>
    /// Opens the options, and if isSure also gives up and confirms it. Otherwise the options stay
    /// open and the caller has to close them. The seconds between the clicks let each popup come
    /// within reach.
    /// </summary>
    static void Leave(FestivalNight night, bool isSure)
    {
        night.Driver.Click(night.Screen.options);
        night.Driver.Run(1);
        if (!isSure)
            return;
        night.Driver.Click(Popups.Get<SettingsPopupUI>().giveupButton);
        night.Driver.Run(1);
        night.Driver.Click(Popups.Get<GiveUpPopup>().confirmButton);
    }
}
