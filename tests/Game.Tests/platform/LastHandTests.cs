using System.Numerics;
using Engine;
using Xunit;

public sealed class LastHandTests
{
    /// <summary>A pad would come, and push the room away from under his next click.</summary>
    [Fact]
    public void Who_walks_by_keys_and_clicks_in_the_room_still_plays_with_keys()
    {
        using GameDriver driver = GameDriver.Start("ground");
        BattlePanelController panel = driver.Open<FixedCanvasManager>().panels.battlePanelRoot;
        LastHand hand = Game.Own<LastHand>();
        Click(NewPlayer.Middle);
        Assert.Equal(Hand.Mouse, hand.Now);
        driver.Press(Key.D);
        Click(NewPlayer.Middle);
        Assert.Equal(Hand.Keys, hand.Now);
        // One step was no habit.
        Click(NewPlayer.Middle);
        Assert.Equal(Hand.Mouse, hand.Now);
        // A key that doesn't walk is none either.
        driver.Press(Key.Tab);
        Assert.Equal(Hand.Keys, hand.Now);
        Click(NewPlayer.Middle);
        Assert.Equal(Hand.Mouse, hand.Now);
        driver.Press(Key.D);
        Click(panel.settingsButton.Object.Get<Box>().AreaOnCanvas.Middle);
        Assert.Equal(Hand.Mouse, hand.Now);

        void Click(Vector2 place)
        {
            driver.Touch(InputEvent.Mouse, place);
            driver.Step();
            driver.Lift(InputEvent.Mouse, place);
            driver.Step();
        }
    }
}
