/*
 * Checks on a door built by hand that the pin of a HUD button can be switched on.
 */
using Engine;
using Xunit;

public sealed class FixedCanvasButtonBehaviourTests : IDisposable
{
    readonly GameDriver _driver = GameDriver.Start("ground");

    public void Dispose() => _driver.Dispose();

    [Fact]
    public void A_pin_shows_that_there_is_something_new()
    {
        var door = new SceneObject("Door", _driver.Game.Tree.Root);
        var button = door.Add(
            new FixedCanvasButtonBehaviour
            {
                button = door.Add(new Button()),
                pin = new SceneObject("Pin", door) { IsOn = false },
            }
        );
        // The pin object was switched off before the button got it, and the button must report
        // just that.
        Assert.False(button.IsPinVisible);
        button.SetPinVisible(true);
        Assert.True(button.IsPinVisible);
    }
}
