/*
 * Checks the screen that shows the hero's blessings, from the details behind a tap to the curses
 * that crack in the camp. The tests prepare the board first, call Open, which also waits for the
 * screen to appear, and then click slots or let time run. One test comes in through the small
 * board of the battle panel instead. The waiting times matter, since popups and cracking curses
 * need time to play.
 */
using Xunit;
using static BlessTag;

public sealed class BlessInventoryTests : IDisposable
{
    readonly BoardGame _game = new();

    static BlessInventoryController Screen => PopupCanvasManager.Instance.blessInventoryController;

    BingoSlotUI[] Slots => Screen.bingoBoardView_3X3.slots;
    /// <summary>
    /// One sign for each slot in board order, with x where the thorns are showing. This is what the
    /// screen displays, which may differ from the curses on the board.
    /// </summary>
    string Thorns => string.Concat(Slots.Select(slot => slot.cursedVisual.Object.IsOn ? 'x' : '.'));

    public void Dispose() => _game.Dispose();

    [Fact]
    public void A_tap_on_a_blessing_tells_about_it()
    {
        _game.Lay(4, "dokkaebi-club", Power);
        Open();
        // An empty slot has nothing to tell, so the tap must open no popup.
        _game.Driver.Click(Slots[0]);
        _game.Driver.Run(0.4f);
        Assert.False(Popups.Get<BlessInfoPopup>().IsOpen);
        _game.Driver.Click(Slots[4]);
        _game.Driver.Run(0.4f);
        BlessInfoPopup details = Popups.Get<BlessInfoPopup>();
        Assert.Equal(
            (true, "도깨비 방망이", "치명타가 자주 터지고 <PowerStyle>더 아픕니다</PowerStyle>."),
            (details.IsOpen, details.nameLocalizer.Value, details.descriptionText.Value)
        );
        // Only the row for the blessing's own tag is switched on. Its first value is highlighted
        // because a single blessing completes no line and stays at grade 0.
        TaggedTextGroup row = Assert.Single(details.tagTextGroups, row => row.Object.IsOn);
        Assert.Equal(
            (Power, "치명타 피해", "<ValueStyle>15%</ValueStyle>   25%   40%   60%"),
            (row.tag, row.tagLocalizer.Value, row.valueLocalizer.Value)
        );
    }

    [Fact]
    public void A_curse_shakes_its_head_at_a_tap()
    {
        _game.Board.Curses.InitializeCursedSlots([2]);
        Open();
        _game.Driver.Click(Slots[2]);
        // A short wait catches the face in the middle of its shake, before it can come to rest.
        _game.Driver.Run(0.05f);
        Assert.NotEqual(0, Slots[2].cursedFace?.Object.LocalAngle);
    }

    [Fact]
    public void A_blessing_without_values_shows_no_row_of_them()
    {
        _game.Lay(4, "resonance-stone-power", Power);
        Open();
        _game.Driver.Click(Slots[4]);
        _game.Driver.Run(0.4f);
        BlessInfoPopup details = Popups.Get<BlessInfoPopup>();
        Assert.True(details.IsOpen);
        Assert.DoesNotContain(details.tagTextGroups, static row => row.Object.IsOn);
    }

    [Fact]
    public void The_small_board_in_play_follows_the_run_and_opens_the_large_one()
    {
        BattlePanelController panel = _game.Driver.Open<FixedCanvasManager>().panels.battlePanelRoot;
        panel.Initialize(_game.Hero);
        // Laid after the panel was set up, so the small board has to hear of the change by itself.
        BlessInstance sword = _game.Lay(4, "long-sword", Power);
        BingoSlotUI cell = panel.MobileBingoBoardView_3X3_P1.slots[4];
        Assert.Equal(sword, cell.GetCurrentBless());
        _game.Driver.Run(0.3f);
        _game.Driver.Click(cell);
        _game.Driver.Run(0.4f);
        Assert.True(Screen.popupUI.IsOpen);
        Assert.Equal(sword, Slots[4].GetCurrentBless());
        // Only karma opens the rearrangement from the battle panel.
        Assert.False(panel.blessRearrangeButton.Object.IsOn);
        // The button appears without the panel being initialized or refreshed again.
        KarmaRuntimeModifiers.CanOpenBlessRearrangeAnywhere = true;
        Assert.True(panel.blessRearrangeButton.Object.IsOn);
    }

    [Fact]
    public void In_the_camp_lifted_curses_crack_once()
    {
        _game.EnterCamp();
        _game.Reach(rewards: 2);
        _game.Board.Curses.InitializeCursedSlots([2]);
        _game.Save.Camp.Board.KeepCurses();
        Open();
        string first = Thorns;
        // One curse is still on the board, and the two lifted ones are shown as well so that they
        // can be seen cracking.
        Assert.Equal(3, first.Count(slot => slot == 'x'));
        // What was cut short is shown again from its beginning.
        Screen.Close();
        _game.Driver.Run(0.4f);
        Open();
        Assert.Equal(first, Thorns);
        // Open has already let 0.4 seconds pass, and by now the first of the two lifted curses has
        // cracked.
        _game.Driver.Run(0.3f);
        Assert.Equal(2, Thorns.Count(slot => slot == 'x'));
        _game.Driver.Run(1.4f);
        // Only the true curse in slot 2 is left, and the save remembers that the reveal was shown,
        // so opening again goes straight to this state.
        Assert.Equal(("..x......", true), (Thorns, _game.Save.Progress.campCurseRevealShownThisCycle));
        Screen.Close();
        _game.Driver.Run(0.4f);
        Open();
        Assert.Equal("..x......", Thorns);
    }

    [Fact]
    public void In_the_camp_no_curse_cracks_that_the_player_has_broken_himself()
    {
        _game.EnterCamp();
        _game.Board.Curses.InitializeCursedSlots([2, 4, 6]);
        _game.Save.Camp.Board.KeepCurses();
        // Cleansed after the curses were kept, so slot 4 differs from what was kept although the
        // camp did not lift it. It must be gone at once.
        _game.Board.Curses.CleanseSlot(4);
        Open();
        Assert.Equal("..x...x..", Thorns);
    }

    void Open()
    {
        Screen.Open(_game.Hero);
        _game.Driver.Run(0.4f);
    }
}
