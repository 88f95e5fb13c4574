/*
 * Opens the popups around heroes in an otherwise empty room and reads what they show: the choice
 * of a hero, his details, the result of a lamp and the news of a new hero. Each test has a game of
 * its own, started in English because many checks compare whole sentences. Where progress matters,
 * it is written straight into the save before the details are opened. After an opening or a turn
 * of the page the driver runs for a moment, so that the fade is over before anything is clicked or
 * compared.
 */
using Engine;
using Xunit;

/// <summary>What opens around the choice of a hero, over an empty room.</summary>
public sealed class HeroPopupsTests : IDisposable
{
    readonly GameDriver _driver = GameDriver.Start("ground", language: "en");

    static SaveLoadDataManager Save => SaveLoadDataManager.Instance;

    public void Dispose() => _driver.Dispose();

    [Fact]
    public void Whoever_asks_for_a_hero_gets_one_answer_and_nothing_is_kept()
    {
        CharacterSelectPopupUI popup = Popups.Get<CharacterSelectPopupUI>();
        List<string> told = [];
        // Look 1 has to be unlocked before the choice can start with it.
        WinMage();
        Assert.True(Ask("a", skin: 1));
        _driver.Run(0.6f);
        // Someone is already choosing, so the second asker is turned down: the call returns false,
        // his refusal is called at once, and the first asker's look 1 stays selected.
        Assert.False(Ask("b", skin: 0));
        Assert.Equal(1, popup.controller.selection.Skin);
        // While a hero is picked for someone else, the buttons that raise him are hidden.
        Assert.False(popup.controller.experienceButton.IsActive);
        Assert.False(popup.controller.training.breakthroughButton.IsActive);
        _driver.Click(popup.controller.confirmButton);
        // Whoever asked hears of the choice while the popup closes, and of no refusal afterwards.
        Assert.Equal(["no b", "Mage 1 a"], told);
        // The popup has to finish closing before it can be opened for the next asker.
        _driver.Run(1);
        Assert.True(Ask("c", skin: 0));
        _driver.Run(0.6f);
        // Leaving without a choice counts as a refusal, so the third asker hears his no just once.
        popup.CloseBorderBlockadeSelection();
        _driver.Run(1);
        Assert.Equal(["no b", "Mage 1 a", "no c"], told);
        // The picked hero and look were handed to the asker and not saved: the Mage still wears
        // look 0, and the saved hero is still the Warrior.
        Assert.Equal(0, Save.GetLocalSelectedSkinIndex(PlayerType.Mage));
        Assert.Equal(PlayerType.Warrior, Save.GetSavedPlayerType());
        Assert.False(popup.controller.selection.IsPicking);

        // Every answer is written down with the asker's name, choices and refusals in one list, so
        // that the list shows their order and any answer given twice.
        bool Ask(string who, int skin) =>
            popup.OpenForBorderBlockade(
                PlayerType.Mage,
                skin,
                (hero, look) => told.Add($"{hero} {look} {who}"),
                () => told.Add($"no {who}")
            );
    }

    [Fact]
    public void A_second_tap_leaves_a_hero_who_isnt_won_a_shadow()
    {
        PopupCanvasManager.Instance.OpenCharacterSelectPopup();
        _driver.Run(0.6f);
        CharacterSelectUIController screen = CampHeroes.Screen;
        _driver.Click(CampHeroes.CardOf(PlayerType.Kaen));
        // The second tap hits a card that is already chosen. It must neither drop the choice nor
        // swap the shadow for the figure.
        _driver.Click(CampHeroes.CardOf(PlayerType.Kaen));
        _driver.Run(0.5f);
        Assert.Equal(PlayerType.Kaen, screen.selection.Type);
        Assert.False(screen.stage.previewCharacterImageSet.figure.Object.IsActive);
        Assert.True(screen.stage.shadow.Object.IsActive);
    }

    [Fact]
    public void Pages_turn_in_a_blink_and_the_last_one_asked_for_stays()
    {
        PopupCanvasManager.Instance.OpenCharacterInfoPopup(PlayerType.Karon);
        _driver.Run(0.5f);
        HeroDetails details = Popups.Get<CharacterInfoPopupUI>().details;
        // Both tabs are clicked with no wait between them, so the second request comes while the
        // first page is still turning. The later one has to win, and the fade must end fully
        // visible and unlocked.
        _driver.Click(details.tabs.All[1]);
        _driver.Click(details.tabs.All[3]);
        _driver.Run(0.4f);
        Assert.Equal(InfoTab.Story, details.Tab);
        Assert.Equal(1f, details.fade.alpha);
        Assert.False(details.fade.isLocked);
        // The tab alone could be right over the wrong page, so the text that is really shown is
        // checked too.
        Assert.StartsWith(
            "By morning, Karon",
            details.page.Object.GetInChildren<HeroTale>().storyDescriptionText.Value,
            StringComparison.Ordinal
        );
    }

    [Fact]
    public void What_a_hero_gains_can_be_read_before_he_is_won()
    {
        PopupCanvasManager.Instance.OpenCharacterInfoPopup(PlayerType.Karon);
        _driver.Run(0.5f);
        HeroDetails details = Popups.Get<CharacterInfoPopupUI>().details;
        _driver.Click(details.tabs.All[2]);
        _driver.Run(0.4f);
        List<HeroGrowthRow> rows = [];
        details.page.Object.GetAllInChildren(rows);
        // All six steps are listed for a hero who is not won, from 1% in the first row to 15% in
        // the last.
        Assert.Equal(6, rows.Count);
        Assert.Equal(
            "<number>1%</number> more damage to foes at <number>10%</number> health or less.",
            rows[0].words.Value
        );
        Assert.Equal(
            "<number>15%</number> more damage to foes at <number>10%</number> health or less.",
            rows[5].words.Value
        );
        // Rows he has not reached yet must not be faded: the words keep their full alpha.
        Assert.All(rows, static row => Assert.Equal(1, row.words.tint.A));
    }

    [Fact]
    public void A_page_that_is_left_while_it_turns_can_be_read_the_next_time()
    {
        PopupCanvasManager.Instance.OpenCharacterSelectPopup();
        _driver.Run(0.6f);
        CharacterSelectUIController screen = CampHeroes.Screen;
        screen.views.Show(HeroView.About);
        _driver.Run(0.4f);
        _driver.Click(screen.details.tabs.All[1]);
        // 0.03 seconds leave the page in the middle of its turn, when it is partly faded. Without
        // a reset on leaving or returning, it would come back that way.
        _driver.Run(0.03f);
        screen.views.Show(HeroView.Heroes);
        _driver.Run(0.4f);
        screen.views.Show(HeroView.About);
        _driver.Run(0.4f);
        // The tab that was asked for is kept as well, not just the alpha.
        Assert.Equal((InfoTab.Blooming, 1f), (screen.details.Tab, screen.details.fade.alpha));
    }

    [Fact]
    public void Heroes_that_every_player_has_can_light_a_lamp_though_the_server_does_not_list_them_as_won()
    {
        // The entry names the Mage without setting isUnlocked, which is therefore false, as when
        // the server does not count her as won.
        Save.ApplyCharacterAuthoritySnapshot(null, [new() { type = (int)PlayerType.Mage }], save: false, null);
        PopupCanvasManager.Instance.OpenCharacterInfoPopup(PlayerType.Mage);
        _driver.Run(0.5f);
        HeroDetails details = Popups.Get<CharacterInfoPopupUI>().details;
        details.SetTab(InfoTab.Blooming);
        HeroGrowthRow first = details.page.Object.GetInChildren<HeroGrowthRow>();
        // The first row shows the picture for the next lamp, so she is treated as a hero who can
        // be raised.
        Assert.Equal(first.next, first.lamp.picture);
    }

    [Fact]
    public void In_a_wide_window_no_language_writes_over_what_a_skill_brings()
    {
        _driver.Game.Screens.Window = new CanvasFit(1280, 720).Window;
        PopupCanvasManager.Instance.OpenCharacterSelectPopup();
        _driver.Run(0.6f);
        CharacterSelectUIController screen = CampHeroes.Screen;
        screen.views.Show(HeroView.About);
        _driver.Run(0.4f);
        // Clashes are collected and compared with an empty list at the end, so one failure names
        // each hero, language and text that does not fit.
        var covered = new List<string>();
        List<HeroSkillRow> rows = [];
        foreach (string language in Game.Of<Texts>().Languages)
        {
            Game.Of<Texts>().Language = language;
            foreach (CharacterSelectSlot hero in screen.Slots)
            {
                screen.details.Show(hero.playerType);
                // The sizes are read straight after the texts change. The layout is therefore done
                // by hand here, without running the game for each hero in each language.
                _driver.Game.Screens.Layout();
                // One list serves all heroes, so it is emptied before the rows of the next one go
                // in.
                rows.Clear();
                screen.details.page.Object.GetAllInChildren(rows);
                foreach (HeroSkillRow row in rows)
                {
                    // The free room is the width of the line less that of the tags in it. The
                    // words are measured at the size of their own box and must not be wider than
                    // that room.
                    float free = WidthOf(row.when.Object.Parent) - WidthOf(row.tags.Object);
                    if (row.when.SizeIn(row.when.Object.Need<Box>().Size).X > free)
                        covered.Add($"{hero.playerType} ({language}): {row.when.Value}");
                }
            }
        }
        Assert.Empty(covered);

        static float WidthOf(SceneObject one) => one.Need<Box>().Size.X;
    }

    /// <summary>
    /// The digits of E100 belong to a name and stay plain, while in Japanese a number right behind
    /// a letter is lit. A decimal comma, the percent sign and the gap before it belong to the
    /// number; a full stop that ends the sentence does not.
    /// </summary>
    [Theory]
    [InlineData("Up to 8. E100 has 1.5%", "Up to <number>8</number>. E100 has <number>1.5%</number>")]
    [InlineData("0,7 s, dann 30 %", "<number>0,7</number> s, dann <number>30 %</number>")]
    [InlineData("会心率が5%上がります", "会心率が<number>5%</number>上がります")]
    public void Numbers_are_lit_in_whatever_way_a_language_writes_them(string text, string lit)
    {
        PopupCanvasManager.Instance.OpenCharacterInfoPopup(PlayerType.Karon);
        _driver.Run(0.5f);
        HeroDetails details = Popups.Get<CharacterInfoPopupUI>().details;
        details.SetTab(InfoTab.Blooming);
        HeroGrowthRow row = details.page.Object.GetInChildren<HeroGrowthRow>();
        // The function passed in returns the text of the case whatever it is given, so the row
        // marks up that text and not the one of the key.
        row.Show("hero.karon.title", _ => text, default, isReached: true, isNext: false);
        Assert.Equal(lit, row.words.Value);
    }

    /// <summary>
    /// Single also rules out the same sentence being repeated, once for each step the hero could
    /// reach.
    /// </summary>
    [Theory]
    [InlineData(PlayerType.Kaen, "Kaen doesn't support other heroes.")]
    [InlineData(PlayerType.Tsubaki, "Tsubaki doesn't support other heroes.")]
    public void A_hero_who_supports_nobody_says_so_once(PlayerType hero, string words)
    {
        PopupCanvasManager.Instance.OpenCharacterInfoPopup(hero);
        _driver.Run(0.5f);
        HeroDetails details = Popups.Get<CharacterInfoPopupUI>().details;
        details.SetTab(InfoTab.Support);
        List<HeroGrowthRow> rows = [];
        details.page.Object.GetAllInChildren(rows);
        Assert.Equal(words, Assert.Single(rows).words.Value);
    }

    /// <summary>
    /// With no lamps the 1% row counts and shows no burning lamp; with two lamps it is the 4% row,
    /// and its lamp burns. The signs around the percentage come from the number tags, so 11% could
    /// not pass for 1%.
    /// </summary>
    [Theory]
    [InlineData(0, ">1%<", false)]
    [InlineData(2, ">4%<", true)]
    public void Of_all_that_a_hero_lends_only_what_counts_now_is_lit(int lamps, string lent, bool hasLamp)
    {
        // The progress is changed in place and before the popup opens, so that the rows are built
        // from it.
        CharacterProgressSave archer = Save.GetCharacterProgress(PlayerType.Archer);
        (archer.isUnlocked, archer.breakthroughLevel) = (true, lamps);
        PopupCanvasManager.Instance.OpenCharacterInfoPopup(PlayerType.Archer);
        _driver.Run(0.5f);
        HeroDetails details = Popups.Get<CharacterInfoPopupUI>().details;
        details.SetTab(InfoTab.Support);
        List<HeroGrowthRow> rows = [];
        details.page.Object.GetAllInChildren(rows);
        // A row counts as lit when its background has full alpha, and exactly one may have it.
        HeroGrowthRow lit = Assert.Single(rows, static row => row.ground.tint.A == 1);
        Assert.Contains(lent, lit.words.Value);
        Assert.Equal(hasLamp, lit.lamp.IsActive && lit.lamp.picture == lit.lit);
    }

    [Fact]
    public void The_new_level_is_seen_when_the_flame_jumps()
    {
        AscendResultUI result = Popups.Get<CharacterSelectPopupUI>().controller.training.ascendResultUI;
        PopupCanvasManager.Instance.OpenCharacterSelectPopup();
        _driver.Run(0.5f);
        result.Show(PlayerType.Mage, 1, 2, skin: 0);
        _driver.Run(1);
        // After one second the old level is still shown. The new one appears between 1 and 1.5
        // seconds, as the second result shows below.
        Assert.Equal(("1", "Keeper of the spark"), (result.newLevelText.Value, result.heroSubNameText.Value));
        string brought = result.gainText.Value;
        // A second result replaces the first.
        result.Show(PlayerType.Mage, 4, 5, skin: 0);
        _driver.Run(0.5f);
        // The first result would have changed its number by now, 1.5 seconds after it began.
        // Reading 4 and not 2 proves that it was stopped and does not write into the second.
        Assert.Equal("4", result.newLevelText.Value);
        _driver.Run(1);
        Assert.Equal(("5", "The star that stays lit"), (result.newLevelText.Value, result.heroSubNameText.Value));
        // The two steps bring different things, so the text of the gain must be filled in and must
        // have changed.
        Assert.True(brought.Length > 0 && brought != result.gainText.Value);
    }

    [Fact]
    public void A_new_hero_is_shown_with_his_stars()
    {
        // Index -1 stands for the hero himself. With a look's index, as in the calls below, the
        // title speaks of a new look and the stars are hidden.
        PopupCanvasManager.Instance.OpenGetHeroPopup(PlayerType.Niv, -1);
        GetHeroPopupUI news = Popups.Get<GetHeroPopupUI>();
        Assert.Equal("A new hero", news.titleText.Value);
        Assert.Equal("Niv", news.nameText.Value);
        Assert.Equal("Child of the first snow", news.subNameText.Value);
        Assert.Equal(4, news.starRow.Object.Children.Count(static star => star.IsOn));
        news.Prepare(PlayerType.Niv, 1);
        Assert.Equal(("A new look", false), (news.titleText.Value, news.starRow.Object.IsOn));
        // A look that was made for a season has a name of its own.
        news.Prepare(PlayerType.Mage, 2);
        Assert.Equal("Sunny beach", news.subNameText.Value);
    }

    [Fact]
    public void The_choice_of_a_hero_makes_no_garbage_while_nobody_touches_it()
    {
        PopupCanvasManager.Instance.OpenCharacterSelectPopup();
        // Six seconds let the opening and everything that is built once pass, so that the measured
        // second holds just what the resting screen does in each frame.
        _driver.Run(6);
        Assert.Equal(0, Garbage.Of(() => _driver.Run(1)));
    }

    /// <summary>Wins the Mage, and a second look for her.</summary>
    static void WinMage() =>
        Save.ApplyCharacterAuthoritySnapshot(
            null,
            [
                new()
                {
                    type = (int)PlayerType.Mage,
                    isUnlocked = true,
                    unlockedSkinIndices = [0, 1],
                },
            ],
            save: false,
            skinTicket: null
        );
}
