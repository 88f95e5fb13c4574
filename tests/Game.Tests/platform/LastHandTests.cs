using System.Numerics;
using Engine;
using Xunit;

public sealed class LastHandTests
{
    [Fact]
    public void Words_speak_of_what_was_used_last()
    {
        using GameDriver driver = GameDriver.Start("ground", language: "en");
        driver.Open<FixedCanvasManager>();
        foreach (int pointer in new[] { InputEvent.Mouse, 1, InputEvent.Mouse })
        {
            driver.Press(Key.D);
            Assert.Equal((Hand.Keys, "Space"), Used);
            driver.Press(Key.MouseRight);
            Assert.Equal((Hand.Mouse, "Click"), Used);
            driver.Press(Key.D);
            driver.Touch(pointer, NewPlayer.Middle);
            driver.Step();
            driver.Lift(pointer, NewPlayer.Middle);
            Assert.Equal(pointer == InputEvent.Mouse ? (Hand.Mouse, "Click") : (Hand.Finger, "Space"), Used);
        }
    }

    static (Hand, string) Used => (Game.Own<LastHand>().Now, Game.Of<Texts>().Get("lesson.key.tap"));
}
