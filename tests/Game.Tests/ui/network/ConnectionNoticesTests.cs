using System.Collections;
using Engine;
using Xunit;

public sealed class ConnectionNoticesTests : IDisposable
{
    readonly GameDriver _driver = GameDriver.Start("ground");

    PopupCanvasManager Hub => _driver.Find<PopupCanvasManager>();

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
        Hub.loading.Hide(quick);
        _driver.Run(0.1f);
        Assert.False(wheel.IsActive);
        Hub.loading.Show();
        Assert.True(wheel.IsActive && layer.Place == Hub.Object.Children.Count - 1);
        _driver.Run(0.2f);
        Hub.loading.Hide();
        Hub.loading.Hide();
        Assert.True(wheel.IsActive);
        Hub.loading.Hide(slow);
        Hub.loading.Hide(slow);
        Assert.Equal((false, place), (wheel.IsActive, layer.Place));

        Hub.loading.ShowDuring(Co_Fail());
        Assert.True(wheel.IsActive);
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
    public void A_lost_connection_offers_one_way_on_at_a_time()
    {
        var overlay = _driver.Find<NetworkDisconnectOverlayUI>(alsoInactive: true);
        var asked = new TaskCompletionSource();
        int tries = 0;
        overlay.Show("test", " ", "Go", () =>
        {
            tries++;
            return asked.Task;
        });
        _driver.Step();
        Assert.Equal(
            ("게임 플레이를 위해 인터넷 연결이 필요합니다.", "Go"),
            (overlay.messageText.Value, overlay.confirmButtonText.Value)
        );
        _driver.Click(overlay.confirmButton);
        _driver.Click(overlay.confirmButton);
        Assert.Equal(1, tries);
        asked.SetException(new InvalidOperationException("still offline"));
        _driver.Run(0.1f);
        Assert.True(overlay.IsOpen && overlay.confirmButton.isPressable);
        overlay.Show("test", overlay.Hide);
        Assert.Equal("다시 시도", overlay.confirmButtonText.Value);
        _driver.Click(overlay.confirmButton);
        _driver.Step();
        Assert.False(overlay.IsOpen || _driver.Game.Screens.Covers(new(60, 900)));

        // Without the canvas in front of the covers the hub has prompts of its own.
        _driver.Game.Remove<INetworkPrompts>(_driver.Find<NetworkPrompts>());
        Hub.connection.ShowReconnect("");
        Hub.loading.Show();
        _driver.Step();
        _driver.Click(Hub.loading.networkReconnectPopup.reconnectButton);
        Assert.True(Hub.connection.IsReconnectClicked);
        Hub.ShowInternetDisconnectAndRestart("lost");
        _driver.Run(0.3f);
        Assert.True(
            Popups.Get<InternetDisconnectPopupUI>().IsOpen
                && !Hub.connection.IsReconnectClicked
                && !Hub.loading.loadingPopup.Object.IsActive
        );
        _driver.Press(Key.Escape);
        Assert.True(Popups.Get<InternetDisconnectPopupUI>().IsOpen);
    }
}
