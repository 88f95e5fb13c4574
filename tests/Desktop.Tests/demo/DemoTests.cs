/*
 * Plays demo scripts inside the test process, against a game that GameDriver starts, and checks
 * what the steps did to it. Play writes the script to a temporary file and moves demo and game
 * forward together until the demo has nothing more to do. It returns Demo.Played, which a later
 * call takes so as to go on behind the steps already done, as after a restart of the game.
 */
using Engine;
using Xunit;

public sealed class DemoTests : IDisposable
{
    /// <summary>
    /// The messages of a DemoException begin with this path, so the tests compare against it.
    /// </summary>
    readonly string _file = Path.GetTempFileName();

    public void Dispose() => File.Delete(_file);

    [Fact]
    public void A_demo_plays_with_the_presses_of_a_player()
    {
        using var driver = GameDriver.Start("ground");
        Player hero = driver.Put<Player>("warrior", 2, 4);
        driver.Open<FixedCanvasManager>();
        Play(
            driver,
            """
            # Two cells to the right, then the settings.
            until FixedCanvas
            key D
            wait 0.5

            key D
            wait 0.5
            click settings
            until SettingsPopup 1
            quit
            key A
            """
        );
        // Two presses of D lead from column 2 to 4. The A after quit must not be played, or the
        // hero would stand at 3.
        Assert.Equal(4, hero.Object.Position.X);
        Assert.True(driver.Find<SettingsPopupUI>().IsOpen);
    }

    [Fact]
    public void It_turns_the_wheel_and_holds_what_it_carries_until_the_drop()
    {
        using var driver = GameDriver.Start("playground-shop");
        Rows goods = driver.Find<PlaygroundShop>().goods;
        Play(driver, "wait 0.4\ncarry goods/GoodsTryout#1 onto goods/GoodsTryout#8");
        // The script ends without a drop, so the item must stay held until the next script lets
        // go.
        Assert.True(driver.Game.Screens.IsHeld(goods.Object));
        Play(driver, "drop\nwait 0.5\nscroll goods down 5\nwait 0.1");
        Assert.False(driver.Game.Screens.IsHeld(goods.Object));
        // Five turns of the wheel shift the content by 600, which is 120 for each.
        Assert.Equal(600, goods.Object.GetInChildren<ScrollView>()?.content.Shift.Y);
        // A place beside the canvas is no name.
        Play(driver, "scroll -40 500 up 1");
    }

    [Fact]
    public void It_clicks_as_often_as_luck_wants()
    {
        using var driver = GameDriver.Start("ground");
        driver.Open<FixedCanvasManager>();
        int clicks = 0;
        driver.Input.PointerDown += (_, _) =>
        {
            // The awaited warrior appears only with the third press, so a fourth click would mean
            // that the demo didn't look in between.
            if (++clicks == 3)
                driver.Put<Player>("warrior", 2, 4);
        };
        Play(driver, "click FixedCanvas until warrior 5");
        Assert.Equal(3, clicks);
    }

    [Theory]
    [InlineData("dance", "\"dance\" is no step")]
    [InlineData("wait long", "\"long\" is no number")]
    [InlineData("wait 0,5", "\"0,5\" is no number")]
    [InlineData("key Q9", "there is no key \"Q9\"")]
    [InlineData("click Nobody (1)", "there is no \"Nobody (1)\" to click")]
    [InlineData("until Nobody 0.1", "\"Nobody\" did not come within 0.1 s")]
    [InlineData("keys A D until Nobody 0.1", "\"Nobody\" did not come within 0.1 s")]
    [InlineData("type Hello", "no text field is open")]
    public void What_cannot_be_done_ends_it_with_a_clear_line(string step, string line)
    {
        using var driver = GameDriver.Start("ground");
        DemoException mistake = Assert.Throws<DemoException>(() => Play(driver, "wait 0.1\n" + step));
        Assert.Equal($"{_file}:2: {line}.", mistake.Message);
    }

    [Fact]
    public void It_goes_on_in_the_game_that_begins_anew()
    {
        int played = 0;
        for (int game = 0; game < 2; game++)
        {
            using var driver = GameDriver.Start("ground");
            Player hero = driver.Put<Player>("warrior", 2, 4);
            played = Play(driver, "key D\nwait 0.5\nquit\nkey D\nwait 0.5\nkey D\nwait 0.5", played);
            // The first game stops at quit after one D, from 2 to 3. The second starts again at 2
            // and plays only the two presses behind quit, which gives 4.
            Assert.Equal(game == 0 ? 3 : 4, hero.Object.Position.X);
        }
    }

    [Fact]
    public void Fingers_stay_fingers_in_the_game_that_begins_anew()
    {
        int played = 0;
        for (int game = 0; game < 2; game++)
        {
            using var driver = GameDriver.Start("ground");
            List<int> pointers = [];
            driver.Input.PointerDown += (pointer, _) => pointers.Add(pointer);
            played = Play(driver, "fingers\ntap 540 900\nquit\ntap 540 900", played);
            // The second game begins behind quit and never plays the fingers step itself, yet its
            // tap must still not come from the mouse.
            Assert.NotEqual(InputEvent.Mouse, Assert.Single(pointers));
        }
    }

    int Play(GameDriver driver, string script, int played = 0)
    {
        File.WriteAllText(_file, script);
        var demo = new Demo(_file, driver.Input, driver.Game, played);
        // The demo is given the time in seconds that the coming step will reach, so its input is
        // there before the game takes that step.
        while (demo.Step((driver.Game.Clock.Step + 1) / (double)Clock.StepsPerSecond))
            driver.Step();
        // One more step lets the game act on what the demo's last call put in.
        driver.Step();
        return demo.Played;
    }
}
