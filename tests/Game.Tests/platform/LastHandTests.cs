/*
 * Checks that LastHand remembers which kind of input came last and that Texts words its hints to
 * match. Tests press keys or touch through the driver and then read both from the running game.
 * The choice is kept in the game's files, so it outlives a restart.
 */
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
        // The mouse comes again after the finger, to show that the way back works too.
        foreach (int pointer in new[] { InputEvent.Mouse, 1, InputEvent.Mouse })
        {
            driver.Press(Key.D);
            Assert.Equal((Hand.Keys, "Space"), Used);
            driver.Press(Key.MouseRight);
            Assert.Equal((Hand.Mouse, "Click"), Used);
            // Returns to the keys first, so that the touch below has something to change.
            driver.Press(Key.D);
            driver.Touch(pointer, NewPlayer.Middle);
            driver.Step();
            driver.Lift(pointer, NewPlayer.Middle);
            // A finger has no wording of its own for this text and gets that of the keys.
            Assert.Equal(pointer == InputEvent.Mouse ? (Hand.Mouse, "Click") : (Hand.Finger, "Space"), Used);
        }
    }

    /// <summary>It has no W to hold, and no Tab.</summary>
    [Fact]
    public void On_a_game_pad_words_name_its_own_buttons()
    {
        using GameDriver driver = GameDriver.Start("ground", language: "en");
        driver.Open<FixedCanvasManager>();
        Texts texts = Game.Of<Texts>();
        foreach (
            (Key key, string hold, string up, string camp, string start) in new[]
            {
                (Key.W, "Hold W until the ring is gold", "W", "Tab: choose a camp button", "Press any key"),
                (
                    Key.StickUp,
                    "Hold the arrow until the ring is gold",
                    "↑",
                    "RB: choose a camp button",
                    "Press any button"
                ),
            }
        )
        {
            // Both count as Hand.Keys, so only the texts can tell keyboard and game pad apart.
            driver.Press(key);
            Assert.Equal(
                (Hand.Keys, hold, up, camp, start),
                (
                    Used.Item1,
                    texts.Get("lesson.hold"),
                    texts.Get("lesson.key.up"),
                    texts.Get("camp.keys"),
                    texts.Get("title.start")
                )
            );
        }
    }

    /// <summary>The first question after the start already shows which button a key would press.</summary>
    [Fact]
    public void What_was_used_last_counts_in_the_next_game_too()
    {
        var files = new ForgetfulFiles();
        using (var driver = GameDriver.Start("ground", files: files))
            driver.Press(Key.D);
        // The first game is disposed by now, and this one gets no input, so Keys can only come
        // from the files.
        using var next = GameDriver.Start("ground", files: files);
        Assert.Equal(Hand.Keys, Game.Own<LastHand>().Now);
    }

    static (Hand, string) Used => (Game.Own<LastHand>().Now, Game.Of<Texts>().Get("lesson.key.tap"));
}
