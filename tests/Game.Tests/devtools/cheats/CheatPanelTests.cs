/*
 * Drives the developer's cheat panel by keys and clicks, and checks what it does to the hero, the
 * clock, the popups and the log. The shared driver runs the ground scene for a developer; tests
 * that need a player or a run start another. Most open a page with its key, act through Press,
 * which finds a cell by its text, and leave through Close. While the panel is open play waits, and
 * it may go on only when no popup holds it either.
 */
using System.Numerics;
using Engine;
using Xunit;

public sealed class CheatPanelTests : IDisposable
{
    readonly GameDriver _driver = GameDriver.Start("ground", isDeveloper: true);

    public void Dispose() => _driver.Dispose();

    [Fact]
    public void A_key_opens_its_page_over_the_waiting_game_and_escape_gives_it_back()
    {
        Player hero = _driver.Put<Player>("warrior", 4, 4);
        // Held down before the panel opens and not released, so that the end of the test can show
        // the hero doesn't walk off because of it.
        _driver.KeyDown(Key.W);
        _driver.Press(Key.F5);
        Assert.Equal(
            (true, true, 0f),
            (CheatManager.IsAnyPanelOpen, GameManager.Instance.onPopupOpen, _driver.Game.Clock.Scale)
        );
        _driver.Press(Key.D);
        _driver.Press(Key.Escape); // Leads back to the list of pages, as on a phone.
        Assert.True(CheatManager.IsAnyPanelOpen);
        _driver.Press(Key.Escape);
        Assert.Equal(
            (false, false, 1f),
            (CheatManager.IsAnyPanelOpen, GameManager.Instance.onPopupOpen, _driver.Game.Clock.Scale)
        );
        // Taken after the panel has closed; in the second that follows the clock runs again, yet
        // the hero must stay.
        Grid? before = hero.ThisGrid;
        _driver.Run(1);
        Assert.Equal(before, hero.ThisGrid);
        Assert.Null(UIManager.Instance.CurrentOpenPopup);
    }

    [Fact]
    public void A_press_acts_once_and_its_value_is_seen_at_once()
    {
        Player hero = _driver.Put<Player>("warrior", 4, 4);
        // Low enough that healing makes a difference.
        hero.HealthSystem.SetCurrentHealth(10, 0);
        _driver.Press(Key.F5);
        Press("cheat.heal");
        Assert.Equal(hero.HealthSystem.MaxHp, hero.HealthSystem.CurrentHp);
        // Read without running the game in between, so the cell must have been redrawn by the
        // press itself.
        Assert.Contains(_driver.CellsOfPanel(), cell =>
            cell.label.Value.EndsWith(
                $"{hero.HealthSystem.MaxHp} / {hero.HealthSystem.MaxHp}",
                StringComparison.Ordinal
            )
        );
        float attack = hero.AttackDamage;
        Press("cheat.add_percent", 20);
        Press("cheat.add_percent", 20);
        // Each press adds 20 percent to the value it finds: 100 becomes 120 and then 144, not 140.
        // A press that acted twice would overshoot.
        Assert.Equal(MathF.Round(attack * 1.2f * 1.2f), hero.AttackDamage);
    }

    [Fact]
    public void A_failed_press_is_told_each_time_and_a_page_that_goes_on_failing_once()
    {
        _driver.Press(Key.F5);
        CheatPanel page = _driver.Find<CheatScreen>().page;
        // The page is given a function that draws it. Button is true only when it has been
        // pressed, so drawing alone doesn't throw.
        page.Show(static panel =>
        {
            if (panel.Button("cheat.heal"))
                throw new InvalidOperationException("Nobody is there.");
        });
        Button heal = _driver.CellsOfPanel()[0].Object.Get<Button>();
        heal.Press();
        heal.Press();
        // One error for each press, even though the text is the same.
        Assert.Equal(2, _driver.Log.Errors.Count);
        // This one throws whenever it is drawn. Showing and refreshing fail twice but add a single
        // error, so the count goes from 2 to 3.
        page.Show(static _ => throw new InvalidOperationException("Nobody is there."));
        page.Refresh();
        Assert.Equal(3, _driver.Log.Errors.Count);
        _driver.Log.Errors.Clear();
    }

    [Fact]
    public void A_button_that_leads_to_another_page_shows_it_at_once()
    {
        _driver.Press(Key.F9);
        Press("cheat.campaign.other");
        Assert.Contains(_driver.CellsOfPanel(), static cell =>
            cell.label.Value == Game.Of<Texts>().Get("cheat.progress.about")
        );
    }

    /// <summary>In a wide window, where the list stays beside its pages.</summary>
    [Fact]
    public void The_list_of_pages_stays_where_it_was_pressed()
    {
        // Wider than the canvas and equally high. Half the difference is the offset, so the extra
        // width is shared by both sides and the vertical offset is 0.
        Vector2 window = new(3413, CanvasFit.Height);
        _driver.Game.Screens.Window = new((new Vector2(CanvasFit.Width, CanvasFit.Height) - window) / 2, window);
        _driver.Press(Key.F1);
        CheatScreen screen = _driver.Find<CheatScreen>();
        // Scrolled to the end, so that a list that was built anew and jumped to its top would be
        // noticed.
        screen.list.scroll.MoveTo(screen.list.scroll.Range);
        _driver.Run(0.1f);
        var cells = new List<PanelCell>();
        screen.list.Object.GetAllInChildren(cells);
        _driver.Click(cells.Find(static cell => cell.label.Value == Game.Of<Texts>().Get("cheat.page.account")));
        Assert.Equal(
            (CheatCategory.Account, screen.list.scroll.Range),
            (screen.Category, screen.list.scroll.content.Shift)
        );
    }

    [Fact]
    public void After_the_panel_play_waits_only_if_a_popup_is_still_open()
    {
        // Both orders are tried: first the panel closes above an open popup, then the popup closes
        // beneath an open panel. Play goes on only after the last of them.
        SettingsPopupUI settings = Popups.Open<SettingsPopupUI>();
        _driver.Run(0.5f);
        _driver.Press(Key.F5);
        Close();
        Assert.Equal((true, 0f), (GameManager.Instance.onPopupOpen, _driver.Game.Clock.Scale));
        _driver.Press(Key.F5);
        settings.Close();
        _driver.Run(0.5f);
        Assert.Equal((true, 0f), (GameManager.Instance.onPopupOpen, _driver.Game.Clock.Scale));
        Close();
        Assert.Equal((false, 1f), (GameManager.Instance.onPopupOpen, _driver.Game.Clock.Scale));
    }

    [Fact]
    public void Players_cannot_open_the_panel_and_no_cheat_works_for_them()
    {
        // Started without the developer flag, unlike the driver of the class.
        using var driver = GameDriver.Start("ground");
        Player hero = driver.Put<Player>("warrior", 4, 4);
        // Held through all the key presses, so that combinations with Shift are tried as well.
        driver.KeyDown(Key.LeftShift);
        foreach (
            Key key in CategoryEntry.All.Select(entry => entry.Key).Append(Key.F10).Append(Key.Digit9).Append(Key.B)
        )
            driver.Press(key);
        driver.KeyUp(Key.LeftShift);
        // Besides the keys, the direct call must do nothing for a player.
        CheatManager.Instance.OpenCheatHub();
        // Set to true on purpose: each of them must still read false afterwards, and the stage
        // override must read None.
        CheatSettings.CheatGodMode =
            CheatSettings.CheatInfiniteEnergy =
            CheatSettings.CheatShieldExtra50PctMaxHp =
            CheatSettings.SkipTutorial =
                true;
        CheatSettings.SetBootStageOverride(StageType.Garden);
        Assert.Equal(
            (false, false, false, false, false, StageType.None),
            (
                CheatSettings.EnableCheatMenu,
                CheatSettings.CheatGodMode,
                CheatSettings.CheatInfiniteEnergy,
                CheatSettings.CheatShieldExtra50PctMaxHp,
                CheatSettings.SkipTutorial,
                CheatSettings.BootStageOverride
            )
        );
        Assert.Equal(
            (false, 1f, false),
            (CheatManager.IsAnyPanelOpen, driver.Game.Clock.Scale, hero.ConditionHandler.HasAnyStatus())
        );
        // Inactive objects count too, so the screen must not even have been made.
        Assert.Null(driver.Game.Scenes.Find<CheatScreen>(alsoInactive: true));
    }

    [Fact]
    public void Gold_that_is_added_stops_at_the_largest_number()
    {
        using GameDriver driver = GameDriver.Start("stage", isDeveloper: true);
        // Waits for a hero and for the end of the transition before the bag is touched.
        driver.StepUntil(() => GameManager.Instance is { ActivePlayer: not null, onTransition: false }, maxSeconds: 20);
        SaveLoadDataManager.InventoryRuntime bag = driver.Find<SaveLoadDataManager>().Runtime.inventory;
        // Only 500 are left up to the limit while 1000 are added. A plain sum would overflow to a
        // negative number; the result must stop at int.MaxValue.
        bag.gold = int.MaxValue - 500;
        driver.PressInPanel(Key.F2, "cheat.add", 1000, "cheat.gold");
        Assert.Equal(int.MaxValue, bag.gold);
    }

    [Fact]
    public void Nine_shows_the_number_of_the_heros_cell()
    {
        // Two different numbers, so that a mix-up of column and row would show.
        _driver.Put<Player>("warrior", 4, 3);
        _driver.Press(Key.Digit9);
        _driver.Run(0.1f);
        Assert.Equal("(4, 3)", _driver.Find<InGameMessageView>().Value);
    }

    [Fact]
    public void Switches_hold_for_every_hero_who_comes()
    {
        // No hero has been put in yet, so the switches must be remembered for the one who comes
        // later.
        _driver.Press(Key.F5);
        Press("cheat.energy");
        Press("cheat.shield");
        Press("cheat.invincible.on");
        Close();
        Player hero = _driver.Put<Player>("warrior", 4, 4);
        Assert.Equal((HeroCheats.ShieldBonusOf(hero.MaxHp), true), (hero.CurrentShield, hero.HealthSystem.IsImmortal));
        // Energy reported as 3 must be back at full at once.
        hero.NotifyEnergyChanged(3);
        Assert.Equal(hero.FullEnergy, hero.CurrentEnergy);
        _driver.Press(Key.F5);
        // Switching off works on the hero who is already there.
        Press("cheat.invincible.off");
        Assert.False(hero.HealthSystem.IsImmortal);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void From_the_settings_it_opens_once_they_are_gone_unless_a_popup_comes(bool popupComes)
    {
        SettingsPopupUI settings = Popups.Open<SettingsPopupUI>();
        _driver.Run(0.05f);
        // Asked for while the settings are still open, so the panel has to wait for them to go.
        CheatManager.Instance.OpenCheatHubFromSettings(settings);
        _driver.Run(0.05f);
        // Comes while the settings are closing. Then the panel stays away and the settings are
        // open again.
        if (popupComes)
            Popups.Open<GiveUpPopup>();
        _driver.Run(2);
        Assert.Equal((!popupComes, popupComes), (CheatManager.IsAnyPanelOpen, settings.IsOpen));
        // No panel has opened in this case, so there is none to close.
        if (popupComes)
            return;
        Close();
        Assert.Equal((false, 1f), (GameManager.Instance.onPopupOpen, _driver.Game.Clock.Scale));
    }

    void Close() => CheatManager.Instance.SetActivePanel(CheatPanelKind.None);

    void Press(string text, params object?[] values) => _driver.Click(_driver.FindInPanel(text, values));
}
