using Engine;
using Xunit;

public sealed class PressSignsTests
{
    [Fact]
    public void Whoever_skipped_the_lessons_sees_how_to_press_until_he_has_done_it()
    {
        using var driver = GameDriver.Start("ground").LayFloor(5, 8);
        Game.Own<UntaughtPresses>().Expect();
        PressSigns signs = driver.Put<Player>("warrior", 2, 0).Object.GetInChildren<PressSigns>();
        driver.Run(0.1f);
        Assert.Equal((true, true), Seen());
        driver.Press(Key.W);
        driver.Run(0.6f);
        Assert.Equal((false, true), Seen());
        // Let go too early, it was no skill.
        driver.Press(Key.W, 0.3f);
        driver.Run(0.6f);
        Assert.Equal((false, true), Seen());
        // Who stands beside him isn't covered.
        driver.Put<Enemy>("sparring-foe", 3, 1);
        driver.Run(0.1f);
        Assert.Equal((false, false), Seen());
        driver.Press(Key.W, 1.2f);
        driver.Run(0.6f);
        Assert.Equal((false, false), Seen());
        Assert.True(new UntaughtPresses().IsNone);

        (bool Tap, bool Hold) Seen() => (signs.tap.Object.IsActive, signs.hold.Object.IsActive);
    }

    /// <summary>A key with a finger on it said nothing to somebody with a mouse.</summary>
    [Fact]
    public void They_show_what_the_player_has_pressed_last_and_a_mouse_before_that()
    {
        using var driver = GameDriver.Start("ground").LayFloor(5, 8);
        Game.Own<UntaughtPresses>().Expect();
        PressSign sign = driver.Put<Player>("warrior", 2, 0).Object.GetInChildren<PressSigns>().tap;
        Assert.Equal("mouse", Seen());
        driver.Press(Key.Escape);
        Assert.Equal("key", Seen());
        driver.Tap(new(5, 5));
        Assert.Equal("key finger", Seen());
        driver.Tap(new(5, 5), finger: InputEvent.Mouse);
        Assert.Equal("mouse", Seen());

        string Seen()
        {
            driver.Run(0.1f);
            return string.Join(
                ' ',
                new[] { sign.key, sign.finger, sign.mouse }.Where(part => part.IsOn).Select(part => part.Name)
            );
        }
    }

    /// <summary>What the lessons have taught was the skill of another one.</summary>
    [Theory]
    [InlineData("mage")]
    [InlineData("warrior")]
    public void Each_new_hero_shows_that_he_has_a_skill_until_it_was_used(string name)
    {
        using var driver = GameDriver.Start("ground").LayFloor(5, 8);
        PressSigns signs = driver.Put<Player>(name, 2, 0).Object.GetInChildren<PressSigns>();
        driver.Run(0.1f);
        Assert.Equal((false, true), (signs.tap.Object.IsActive, signs.hold.Object.IsActive));
        driver.Press(Key.W, 2);
        driver.Run(1);
        Assert.False(signs.hold.Object.IsActive);
    }

    /// <summary>E100 without current answers no hold at all, and his player believed the game to be stuck.</summary>
    [Fact]
    public void Whoever_holds_and_gets_nowhere_is_told_again()
    {
        using var driver = GameDriver.Start("ground", language: "en").LayFloor(5, 8);
        Player hero = driver.Put<Player>("e100", 2, 0);
        PressSigns signs = hero.Object.GetInChildren<PressSigns>();
        foreach (bool isTold in new[] { false, false, true })
        {
            driver.Press(Key.W, 1.2f);
            driver.Run(0.6f);
            Assert.Equal(
                (isTold, false, isTold),
                (signs.tap.Object.IsActive, signs.hold.Object.IsActive, driver.Message.Length > 0)
            );
        }
        driver.Press(Key.W);
        driver.Run(0.6f);
        Assert.Equal((false, 0), (signs.tap.Object.IsActive, hero.HeldInVain));
        // A step between them, and nobody is taught.
        for (int i = 0; i < 4; i++)
        {
            driver.Press(Key.W, 1.2f);
            driver.Run(0.6f);
            driver.Press(i % 2 == 0 ? Key.A : Key.D);
            driver.Run(0.6f);
            Assert.False(signs.tap.Object.IsActive);
        }
    }

    /// <summary>On a long bridge, for instance. She charges meanwhile, and the archer shoots.</summary>
    [Theory]
    [InlineData("mage", 12, false, 0, true)]
    [InlineData("archer", 12, false, 0, true)]
    [InlineData("archer", 12, true, 0, true)]
    [InlineData("archer", 4, false, 0, false)]
    [InlineData("mage", 12, false, 5, false)]
    [InlineData("mage", 12, false, 31, true)]
    public void Whoever_holds_a_key_where_nobody_is_near_is_told_how_to_walk(
        string name,
        int foe,
        bool knowsTheWords,
        float secondsSinceStep,
        bool isTold
    )
    {
        using var driver = GameDriver.Start("ground", language: "en").LayFloor(5, 14);
        if (knowsTheWords)
            SaveLoadDataManager.Instance.Local.shownIntroductions["settings.keys.step"] = 1;
        driver.Put<Enemy>("sparring-foe", 2, foe);
        Player hero = driver.Put<Player>(name, 2, 0);
        PressSigns signs = hero.Object.GetInChildren<PressSigns>();
        if (secondsSinceStep > 0)
        {
            driver.Press(Key.D);
            driver.Run(secondsSinceStep);
        }
        driver.KeyDown(Key.W);
        driver.Run(2);
        Assert.Equal((isTold, isTold && !knowsTheWords), (signs.tap.Object.IsActive, driver.Message.Length > 0));
    }
}
