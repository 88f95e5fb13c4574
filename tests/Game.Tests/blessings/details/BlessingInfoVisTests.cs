/*
 * Checks the words that tell of a blessing at an altar or after it was laid: when they are seen,
 * what they give way to, where their frame lies, and whether the texts fit and name the right
 * amounts. Most tests take the BlessingInfoVisController from PopupCanvasManager, call Show or
 * Remind and let the game run before they look, because the words come and go over time. The tests
 * of all descriptions go through every language and report their mistakes together at the end.
 */
using System.Collections;
using System.Numerics;
using System.Text.RegularExpressions;
using Engine;
using Xunit;

public sealed class BlessingInfoVisTests
{
    [Fact]
    public void What_an_altar_offers_gives_way_to_a_popup_and_comes_again()
    {
        using var driver = GameDriver.Start("ground");
        BlessingInfoVisController words = driver.Find<PopupCanvasManager>().blessingInfoVisController;
        words.Show(driver.Content.Get<Bless>("dokkaebi-club"), null);
        driver.Run(1);
        // The expected sentence is Korean, so the test relies on the game starting in that
        // language.
        Assert.Equal((true, "치명타가 자주 터지고 더 아픕니다."), (words.IsVisible, words.detailText.Value));

        SettingsPopupUI popup = Popups.Open<SettingsPopupUI>();
        driver.Run(0.3f);
        // Nobody has called Hide. The open popup alone puts the words out of sight, and closing it
        // brings them back without a new Show.
        Assert.False(words.IsVisible);
        popup.Close();
        driver.Run(0.8f);
        Assert.True(words.IsVisible);
        words.Hide();
        driver.Run(0.5f);
        Assert.False(words.IsVisible);
    }

    /// <summary>Most altars stand near the way out, where the words usually lie in a narrow window.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void The_words_of_an_altar_never_hide_it(bool isCameraOnItsWay)
    {
        using var driver = GameDriver.Start("ground");
        BlessingInfoVisController words = driver.Find<PopupCanvasManager>().blessingInfoVisController;
        var blessing = new BlessInstance(driver.Content.Get<Bless>("dokkaebi-club"), 1);
        words.Show(blessing);
        driver.Run(1);
        Area usual = words.frame.AreaOnCanvas;
        Camera camera = driver.Game.Drawing.Camera;
        // The altar is put right in the middle of where the words would lie, so they cover it
        // unless they move away.
        var altar = new SceneObject("Altar") { Position = camera.ToWorld(usual.Middle) };
        Vector2 place = altar.Position;
        // Raised by 20, the altar is clear of the usual place at first and comes down to it later,
        // as if the camera had not yet arrived.
        if (isCameraOnItsWay)
            altar.Position += new Vector2(0, 20);
        words.Run(Co_Show());
        driver.Run(0.3f);
        // With the altar in its place the frame has already moved off. With the altar still far
        // away it overlaps its usual place, as there is nothing to avoid.
        Assert.Equal(isCameraOnItsWay, words.frame.AreaOnCanvas.Most.Y > usual.Least.Y);
        altar.Position = place;
        // The frame has to follow the altar after Show too. A place chosen once at the start would
        // fail here in the second case.
        driver.Run(1);
        Assert.InRange(words.frame.AreaOnCanvas.Most.Y, 0, camera.ToCanvas(altar.Position).Y);

        // As an altar does it, and so that two steps follow before the next picture.
        IEnumerator Co_Show()
        {
            yield return null;
            words.Show(blessing, altar);
        }
    }

    [Fact]
    public void Behind_the_words_lie_the_same_ones_in_colours_that_move()
    {
        using var driver = GameDriver.Start("ground");
        BlessingInfoVisController words = driver.Find<PopupCanvasManager>().blessingInfoVisController;
        words.Show(driver.Content.Get<Bless>("dokkaebi-club"), null);
        driver.Run(1);
        Color before = words.nameBehind.tint;
        // The colour is read twice, half a second apart, because a single look couldn't tell that
        // it moves.
        driver.Run(0.5f);
        Assert.True(words.nameBehind.IsActive);
        Assert.Equal(words.nameText.Value, words.nameBehind.Value);
        Assert.Equal(words.detailText.Value, words.detailBehind.Value);
        Assert.NotEqual(before, words.nameBehind.tint);
    }

    [Fact]
    public void A_laid_blessing_is_told_again_after_the_news_but_never_in_the_place_of_an_altars_words()
    {
        using var driver = GameDriver.Start("ground");
        PopupCanvasManager popups = driver.Find<PopupCanvasManager>();
        BlessingInfoVisController words = popups.blessingInfoVisController;
        Bless first = driver.Content.Get<Bless>("dokkaebi-club"),
            second = driver.Content.Get<Bless>("long-sword");
        words.Remind(new(first, 1));
        driver.Run(0.5f);
        // The first reminder is still being told, and the second takes its place without waiting
        // for it.
        words.Remind(new(second, 1));
        driver.Run(0.5f);
        Assert.Equal(second, words.Told);
        popups.banners.blessingUnlockBanner.ShowRawText(null, "News", 1);
        // While the banner is up, a reminder has to wait. It also ends the one that was being
        // told, so Told is null at once.
        words.Remind(new(second, 1));
        Assert.Null(words.Told);
        // An altar's words don't wait for the banner, and they must also outlast the reminder that
        // is still waiting.
        words.Show(first, null);
        // Three seconds are longer than the banner stays, so the waiting reminder would have had
        // its turn by now.
        driver.Run(3);
        Assert.Equal((first, false), (words.Told, popups.banners.blessingUnlockBanner.IsActive));
    }

    [Fact]
    public void In_the_camp_it_lies_between_the_doors()
    {
        using var driver = GameDriver.Start("ground");
        HudPanels panels = driver.Open<FixedCanvasManager>().panels;
        BlessingInfoVisController words = driver.Find<PopupCanvasManager>().blessingInfoVisController;
        words.Show(driver.Content.Get<Bless>("dokkaebi-club"), null);
        driver.Run(1);
        float usual = words.frame.Size.X;
        panels.Show(isCamp: true);
        driver.Run(0.5f);
        Area told = words.frame.AreaOnCanvas;
        // The left edge must lie to the right of the guests' doors, and the right edge to the left
        // of the daily ones. The other bound in each check is the frame's own opposite edge.
        Assert.InRange(told.Least.X, DoorsOf("guests").Most.X, told.Most.X);
        Assert.InRange(told.Most.X, told.Least.X, DoorsOf("daily").Least.X);
        panels.Show(isCamp: false);
        driver.Run(0.5f);
        // The width for the camp must not stick once the camp's panel is gone.
        Assert.Equal(usual, words.frame.Size.X);

        Area DoorsOf(string name) => panels.campPanelRoot.Object.Find(name).Get<Box>().AreaOnCanvas;
    }

    /// <summary>
    /// The plates at an altar, between the doors of the camp, and below the board on which a blessing is laid.
    /// </summary>
    [Theory]
    [InlineData(360, 800)]
    [InlineData(1024, 768)]
    [InlineData(1280, 720)]
    public void Whatever_a_blessing_does_has_room_on_its_plate_in_every_language(int width, int height)
    {
        using var game = new BoardGame();
        GameDriver driver = game.Driver;
        // The surface and the window must both get this size, or the layout and the conversion to
        // pixels would speak of different screens.
        var fit = new CanvasFit(width, height);
        ((TestSurface)Game.Of<ISurface>()).Fit = fit;
        driver.Game.Screens.Window = fit.Window;
        PopupCanvasManager popups = driver.Find<PopupCanvasManager>();
        BlessingInfoVisController words = popups.blessingInfoVisController;
        Bless[] all = [.. driver.Content.All<Bless>().Where(static one => one.localizedDescription is not null)];
        BlessInstance[] offered = [.. all.Select(static one => new BlessInstance(one, 1))];
        // Both plates are open together, so one pass through the languages can be made on each
        // without starting another game.
        popups.blessBingoPopupController.Open(game.Hero, new BlessInstance(all[0], 1));
        words.Show(all[0], null);
        driver.Run(0.5f);
        var mistakes = new List<string>();
        Look(words.detailText);
        Look(popups.blessBingoPopupController.view.about);
        driver.Open<FixedCanvasManager>().panels.Show(isCamp: true);
        driver.Run(0.5f);
        // The same text is looked at again because in the camp the frame has to keep between the
        // doors, which may leave it another width.
        Look(words.detailText);
        // The joined text names every mistake in the message of the failed test.
        Assert.True(mistakes.Count == 0, string.Join("\n", mistakes));

        void Look(Text text)
        {
            const float LeastPixels = 13;
            Vector2 room = text.Object.Get<Box>().Size;
            foreach (string language in Game.Of<Texts>().Languages)
            {
                Game.Of<Texts>().Language = language;
                foreach (BlessInstance one in offered)
                {
                    // The text is written straight into the plate, which saves a wait for each
                    // blessing in each language.
                    text.Value = BlessingInfoVisController.StripRichText(BlessingWords.Of(one));
                    Vector2 needed = text.SizeIn(room);
                    // Letters are measured in units of the canvas, but what can be read depends on
                    // the screen: 26 units at half a pixel each make 13 pixels, which is just
                    // enough.
                    float pixels = text.LetterSize * fit.PixelsPerUnit;
                    // The width may exceed the room by one unit before it counts. Height isn't
                    // compared here; a text too long for its plate shows up as shortened or in
                    // small letters.
                    if (text.IsShortened || needed.X > room.X + 1 || pixels < LeastPixels)
                        mistakes.Add($"{text.Object} ({language}): \"{text.Value}\" has {pixels:0.0} pixels in {room}");
                }
            }
        }
    }

    /// <summary>Amounts are written out, since many a language bends its words for a number.</summary>
    [Fact]
    public void Amounts_that_a_text_names_are_those_of_the_record()
    {
        using var driver = GameDriver.Start("ground");
        Texts texts = Game.Of<Texts>();
        var mistakes = new List<string>();
        foreach (string language in texts.Languages)
        {
            texts.Language = language;
            foreach (Bless one in driver.Content.All<Bless>().Where(static one => one.localizedDescription is not null))
            {
                string about = BlessingInfoVisController.StripRichText(texts.Of(one.localizedDescription));
                // Each public int or float field and the cooldown of each attack is known in three
                // forms: 0.1 gives 0.1, 10 and 1.1. The hundredfold is rounded, as a float may
                // miss the whole number by a hair. Numbers in the text are runs of digits, so 12.5
                // would be looked up as 12 and 5.
                float[] known = [.. AmountsOf(one.buffEffect)];
                // A third is "3분의 1" in Korean, whose 1 is no amount.
                foreach (Match number in Regex.Matches(about, @"(?<!분의 )\d+"))
                    if (!known.Contains(int.Parse(number.Value)))
                        mistakes.Add($"{one.Name} ({language}): {about}");
            }
        }
        Assert.True(mistakes.Count == 0, string.Join("\n", mistakes));

        // Texts say 10 % for 0.1, and 2 times for a bonus of 1.
        static IEnumerable<float> AmountsOf(BlessBuff buff) =>
            from field in buff.GetType().GetFields()
            let value = field.GetValue(buff) switch
            {
                int count => count,
                float amount => amount,
                AttackData attack => attack.cooldown,
                _ => (float?)null,
            }
            where value is not null
            from shown in new[] { value.Value, MathF.Round(100 * value.Value), 1 + value.Value }
            select shown;
    }

    /// <summary>
    /// A break becomes a new line, while other tags vanish and leave their content and the spaces
    /// around them, even a size tag that is never closed.
    /// </summary>
    [Fact]
    public void Only_the_words_are_left_of_a_text_with_styles_and_sizes() =>
        Assert.Equal("A\nB c", BlessingInfoVisController.StripRichText("A<br/><PowerStyle>B</PowerStyle> <size=3>c"));
}
