/*
 * Checks that the network prompts can be pressed while a fade cover stands, and that a canvas
 * without them says so. The reconnect prompt is driven through the connection of the popup hub,
 * whose retry button lies on the cover canvas; the disconnect prompt is driven through the canvas
 * itself.
 */
using Xunit;

public sealed class NetworkPromptTests : IDisposable
{
    readonly GameDriver _driver = GameDriver.Start("ground");

    TransitionCanvasManager Covers => _driver.Find<TransitionCanvasManager>();

    public void Dispose() => _driver.Dispose();

    [Fact]
    public void Prompts_are_pressed_in_front_of_a_cover()
    {
        PopupCanvasManager hub = _driver.Find<PopupCanvasManager>();
        Covers.EnsureFadeCover();
        hub.connection.ShowReconnect("");
        hub.connection.ShowReconnect("save");
        _driver.Step();
        Assert.False(hub.connection.IsReconnectClicked);
        _driver.Click(Covers.Prompts.networkReconnectRetryButton);
        Assert.True(hub.connection.IsReconnectClicked);
        // ShowReconnect was called twice, yet one reset must be enough to forget the press and
        // hide the button.
        hub.connection.ResetReconnect();
        Assert.False(hub.connection.IsReconnectClicked || Covers.Prompts.networkReconnectRetryButton.Object.IsActive);

        int pressed = 0;
        Assert.True(Covers.TryShowNetworkDisconnect("test", "<size=9>Away", null, () =>
            {
                pressed++;
            }));
        _driver.Step();
        // The server's words are read as they stand.
        Assert.True(Covers.Prompts.networkDisconnectOverlay.messageText is { Value: "<size=9>Away", isPlain: true });
        Assert.True(Covers.IsNetworkDisconnectOpen);
        _driver.Click(Covers.Prompts.networkDisconnectOverlay.confirmButton);
        Assert.Equal(1, pressed);
        Covers.HideNetworkDisconnect();
        Assert.False(Covers.IsNetworkDisconnectOpen);
    }

    [Fact]
    public void A_canvas_without_its_prompts_says_that_it_shows_none()
    {
        (Covers.Prompts.networkDisconnectOverlay, Covers.Prompts.networkReconnectRetryButton) = (null, null);
        // A false result tells the caller that no prompt appeared. The operands are evaluated in
        // turn while they are false, so a pass means that all three were asked and none threw.
        Assert.False(
            Covers.TryShowNetworkDisconnect("test", () => { })
                || Covers.TryShowLoadingReconnect("test")
                || Covers.IsNetworkDisconnectOpen
        );
    }
}
