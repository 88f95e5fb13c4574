/*
 * Checks what the player sees while the game waits for the network or has lost it: the loading
 * wheel, the overlay that asks to try again and the hub's own popups. The wheel is held by
 * handles, one for each call of ShowIfSlow, and goes when none that is due remains. The overlay
 * runs a task on confirmation, and the tests decide when that task ends or fails.
 */
using System.Collections;
using Engine;
using Xunit;

public sealed class ConnectionNoticesTests : IDisposable
{
    readonly GameDriver _driver = GameDriver.Start("ground");

    PopupCanvasManager Hub => _driver.Find<PopupCanvasManager>();
    /// <summary>
    /// The overlay is inactive while closed and an ordinary search would miss it, but the tests
    /// need it in order to open it.
    /// </summary>
    NetworkDisconnectOverlayUI Overlay => _driver.Find<NetworkDisconnectOverlayUI>(alsoInactive: true);

    public void Dispose() => _driver.Dispose();

    [Fact]
    public void The_wheel_is_seen_while_anybody_holds_it_and_then_returns_to_its_place()
    {
        SceneObject wheel = Hub.loading.loadingPopup.Object;
        SceneObject layer = Hub.loading.Object;
        int place = layer.Place;
        int quick = Hub.loading.ShowIfSlow(0.35f),
            slow = Hub.loading.ShowIfSlow(0.35f);
        _driver.Run(0.2f);
        // This handle is given back at 0.2 s, before its delay of 0.35 s is over, so it never
        // brings up the wheel.
        Hub.loading.Hide(quick);
        _driver.Run(0.1f);
        Assert.False(wheel.IsActive);
        int atOnce = Hub.loading.ShowIfSlow(0);
        // A delay of 0 shows the wheel at once, and its layer becomes the last child of the hub,
        // in front of the others.
        Assert.True(wheel.IsActive && layer.Place == Hub.Object.Children.Count - 1);
        _driver.Run(0.2f);
        Hub.loading.Hide(atOnce);
        // By now 0.5 s have passed, so the slow handle is past its 0.35 s and keeps the wheel
        // alone.
        Assert.True(wheel.IsActive);
        Hub.loading.Hide(slow);
        // Giving back the same handle twice has no further effect; the layer returns to its former
        // place.
        Hub.loading.Hide(slow);
        Assert.Equal((false, place), (wheel.IsActive, layer.Place));
    }

    [Fact]
    public void The_wheel_goes_with_a_task_that_fails()
    {
        SceneObject wheel = Hub.loading.loadingPopup.Object,
            layer = Hub.loading.Object;
        int place = layer.Place;
        Hub.loading.ShowDuring(Co_Fail());
        Assert.True(wheel.IsActive);
        // The task throws after 0.1 s. The wheel must be released all the same, and the failure is
        // logged once.
        _driver.Run(0.2f);
        Assert.Equal((false, place), (wheel.IsActive, layer.Place));
        Assert.Single(_driver.Log.Errors);
        _driver.Log.Errors.Clear();

        static IEnumerator Co_Fail()
        {
            yield return Wait.RealSeconds(0.1f);
            throw new InvalidOperationException("the server is gone");
        }
    }

    [Fact]
    public void Whoever_has_lost_the_connection_can_try_again_after_each_failure()
    {
        // The task stays open until the test ends it, so the second click falls into a running
        // attempt.
        var asked = new TaskCompletionSource();
        int tries = 0;
        Overlay.Show("test", " ", "Go", () =>
        {
            tries++;
            return asked.Task;
        });
        _driver.Step();
        // A blank message is replaced by the default words, while the given button text is kept.
        Assert.Equal(
            ("게임 플레이를 위해 인터넷 연결이 필요합니다.", "Go"),
            (Overlay.messageText.Value, Overlay.confirmButtonText.Value)
        );
        _driver.Click(Overlay.confirmButton);
        _driver.Click(Overlay.confirmButton);
        Assert.Equal(1, tries);
        asked.SetException(new InvalidOperationException("still offline"));
        _driver.Run(0.1f);
        // After the failure the overlay stays open and the button can be pressed again.
        Assert.True(Overlay.IsOpen && Overlay.confirmButton.isPressable);
    }

    [Fact]
    public void A_newer_notice_replaces_the_open_one_and_frees_the_screen_when_it_is_confirmed()
    {
        Overlay.Show("test", " ", "Go", static () => Task.CompletedTask);
        _driver.Step();
        // This notice brings no texts, so the button shows its default words, and confirming it
        // simply hides the overlay.
        Overlay.Show("test", Overlay.Hide);
        Assert.Equal("다시 시도", Overlay.confirmButtonText.Value);
        Assert.True(_driver.Game.Screens.Covers(new(60, 900)));
        _driver.Click(Overlay.confirmButton);
        _driver.Step();
        // The same point was covered while the notice was open; it must be free again, or the
        // screen would stay blocked.
        Assert.False(Overlay.IsOpen || _driver.Game.Screens.Covers(new(60, 900)));
    }

    /// <summary>Usually the canvas in front of the covers asks.</summary>
    [Fact]
    public void Without_other_prompts_the_hub_shows_its_own_until_the_game_has_to_begin_anew()
    {
        // With the registered prompts removed, the hub has to use its own reconnect popup.
        _driver.Game.Remove<INetworkPrompts>(_driver.Find<NetworkPrompts>());
        Hub.connection.ShowReconnect("");
        Hub.loading.ShowIfSlow(0);
        _driver.Step();
        _driver.Click(Hub.loading.networkReconnectPopup.reconnectButton);
        Assert.True(Hub.connection.IsReconnectClicked);

        Hub.ShowInternetDisconnectAndRestart("lost");
        _driver.Run(0.3f);
        InternetDisconnectPopupUI last = Popups.Get<InternetDisconnectPopupUI>();
        Assert.True(last.IsOpen);
        // The final popup clears what the reconnect attempt left behind: the remembered click and
        // the wheel.
        Assert.False(Hub.connection.IsReconnectClicked || Hub.loading.loadingPopup.Object.IsActive);
        // Escape must not close it, since the game can't go on from here.
        _driver.Press(Key.Escape);
        Assert.True(last.IsOpen);
    }
}
