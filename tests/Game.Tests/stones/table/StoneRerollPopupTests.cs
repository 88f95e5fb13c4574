/*
 * Drives the refining popup by clicks and simulated time, and compares what it shows with the
 * stone and the shards that StoneGame reports. Open grants shards and a stone, makes any earlier
 * rolls and enters the popup by way of the stone table; Roll, Reopen and Lines then work on the
 * popup it returned, which stays valid after it is closed and opened again. A test sets how the
 * server behaves (slow, cut off, refusing) before the click that shall meet it. Time passes only
 * through Run and StepUntil, so what is asserted right after a click is what the popup shows
 * without waiting.
 */
using System.Globalization;
using System.Text;
using Engine;
using Xunit;
using static ItemRarity;

/// <summary>Refining, with the real server.</summary>
public sealed class StoneRerollPopupTests : IDisposable
{
    /// <summary>
    /// Shared with the game, so that a test can make a saved file unreadable or overwrite it while
    /// the game goes on.
    /// </summary>
    readonly ForgetfulFiles _files = new();
    readonly StoneGame _game;

    public StoneRerollPopupTests() => _game = new(_files, "ground");

    GameDriver Driver => _game.Driver;

    /// <summary>In English, as everything in this game.</summary>
    bool IsToldWhy => Driver.Message is { Length: > 0 } told && told.All(char.IsAscii);

    public void Dispose() => _game.Dispose();

    /// <summary>
    /// The popup is checked twice: before the answer can have come, when the new lines and the
    /// lower count must show but neither button may be pressed, and again once the lines can be
    /// taken. Both times the lines and the count must be the same, so the answer may neither roll
    /// again nor take the price a second time.
    /// </summary>
    [Fact]
    public void New_lines_show_at_once_and_are_paid_once()
    {
        StoneRerollPopupUI screen = Open(Unique);
        string before = Lines(screen.beforeRows);
        Driver.Click(screen.beforeRows[0].optionLockButton);
        _game.Settle();
        Assert.Equal([true, false, false, false, false], _game.Told()[0].optionLocks);
        // One line is locked, so the price for one lock counts. The count is compared as text with
        // separators for thousands, as in 1,234.
        int left = _game.Shards - Price(Unique, locks: 1);
        string shown = left.ToString("N0", CultureInfo.InvariantCulture);
        Driver.Server.DelaySeconds = 1;
        Driver.Click(screen.refineButton);
        // Shorter than the delay of one second, so the server's answer is still on its way at the
        // next check.
        Driver.Run(0.8f);
        string rolled = Lines(screen.rolled.rows);
        // The first line stays. What it costs is gone already, and only once.
        Assert.Equal(
            (before.Split('|')[0], shown, "Refine 1/24", false, false),
            (
                rolled.Split('|')[0],
                Count(screen),
                screen.rise.progress.number.Value,
                screen.selectAfterButton.isPressable,
                screen.refineButton.isPressable
            )
        );
        Driver.StepUntil(() => screen.selectAfterButton.isPressable, maxSeconds: 10);
        // One more second gives a late second payment or a late change of the lines time to show
        // up.
        Driver.Run(1);
        Assert.Equal(
            (rolled, before, shown, "Refine 1/24", left, true),
            (
                Lines(screen.rolled.rows),
                Lines(screen.beforeRows),
                Count(screen),
                screen.rise.progress.number.Value,
                _game.Shards,
                screen.beforeRows[0].IsOptionLocked
            )
        );
    }

    /// <summary>
    /// The second click comes a tenth of a second after the first and must cost nothing. The third
    /// comes a second later and must count, which proves that the button is blocked only for a
    /// while. The shards therefore fall by one price, then by two in all.
    /// </summary>
    [Fact]
    public void A_double_click_throws_no_lines_away_that_nobody_has_seen()
    {
        StoneRerollPopupUI screen = Open(Unique);
        int shards = _game.Shards;
        Driver.Click(screen.refineButton);
        Driver.Run(0.1f);
        Driver.Click(screen.refineButton);
        Driver.Run(1);
        Assert.Equal(shards - Price(Unique), _game.Shards);
        Driver.Click(screen.refineButton);
        Driver.Run(1);
        Assert.Equal(shards - 2 * Price(Unique), _game.Shards);
    }

    /// <summary>
    /// Goes through both choices after a paid roll. Taking moves the new lines to the upper rows at
    /// once, although the answer needs a second; leaving keeps the upper rows and costs nothing
    /// more. The first line is locked beforehand to see that the lock outlasts the taking.
    /// </summary>
    [Fact]
    public void Paid_lines_are_taken_or_left()
    {
        StoneRerollPopupUI screen = Open(Unique);
        Driver.Click(screen.beforeRows[0].optionLockButton);
        Driver.Server.DelaySeconds = 1;
        string rolled = Roll(screen);
        // All screens go for a moment.
        screen.Object.Parent.IsOn = false;
        // The popup lives through some frames while it is switched off, and the rolled lines must
        // still be there to be taken afterwards.
        Driver.Run(0.1f);
        screen.Object.Parent.IsOn = true;
        Driver.Run(0.1f);
        Driver.Click(screen.selectAfterButton);
        Assert.Equal((rolled, false), (Lines(screen.beforeRows), screen.selectAfterButton.IsActive));
        // The button can be pressed again only when the taking is settled, so the stone's own
        // record can be checked from here on.
        Driver.StepUntil(() => screen.refineButton.isPressable, maxSeconds: 10);
        Assert.Equal((rolled, true), (Lines(screen.beforeRows), _game.Told()[0].optionLocks[0]));
        // The next ones aren't wanted.
        Roll(screen);
        // Read after the second roll is paid, so any charge or refund for leaving the lines would
        // show.
        int shards = _game.Shards;
        Driver.Click(screen.selectBeforeButton);
        Assert.Equal(
            (rolled, false, shards),
            (Lines(screen.beforeRows), screen.selectBeforeButton.IsActive, _game.Shards)
        );
        // Lines that were turned down must not be offered again when the popup is opened anew.
        Reopen(screen);
        Assert.False(screen.selectBeforeButton.IsActive);
    }

    /// <summary>
    /// Rolls until both a golden and a plain result have been seen, at most twelve times. A golden
    /// result is taken, which raises the mark for the next roll; a plain one is left and simply
    /// rolled over. Without the taking, the mark would stay where it was and a plain result might
    /// not turn up in time.
    /// </summary>
    [Fact]
    public void Only_lines_that_are_no_worse_shine_golden()
    {
        StoneRerollPopupUI screen = Open(Unique);
        var seen = new HashSet<bool>();
        for (int i = 0; i < 12 && seen.Count < 2; i++)
        {
            Driver.LetPlayerSee();
            Roll(screen);
            seen.Add(screen.rolled.gold.IsActive);
            Assert.Equal(Grades(screen.rolled.rows) >= Grades(screen.beforeRows), screen.rolled.gold.IsActive);
            if (!screen.rolled.gold.IsActive)
                continue;
            // Sooner or later nothing better comes.
            Driver.Click(screen.selectAfterButton);
            Driver.StepUntil(() => screen.refineButton.isPressable, maxSeconds: 10);
        }
        // Fails if all rolls ended alike, since then one of the two cases was never checked.
        Assert.Equal(2, seen.Count);

        // Adds up the place of each row's grade icon in its list of sprites, so a later sprite
        // counts as a better grade. Icons at places 1 and 3 make 4. Equal sums count as no worse
        // and must shine. A picture that isn't in the list would count as -1.
        static int Grades(StoneSubOptionRowUI[] rows) =>
            rows.Where(static row => row.HasOption)
                .Sum(static row => Array.IndexOf(row.gradeSprites, row.gradeIcon.picture));
    }

    /// <summary>
    /// Runs with two kinds of broken line, Lost and Cut, and both must end alike: the same lines,
    /// one price paid and one roll counted on the stone.
    /// </summary>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void A_roll_without_an_answer_is_taken_up_again_and_paid_once(bool isCounted)
    {
        StoneRerollPopupUI screen = Open(Rare);
        // Reckoned before the click, so that it holds exactly one payment however often the
        // request is repeated.
        int left = _game.Shards - Price(Rare);
        Driver.Server.Behave(isCounted ? LineState.Lost : LineState.Cut, lost: 5);
        Driver.Server.Troubled = ["stoneRerollCharge"];
        Driver.Click(screen.refineButton);
        Driver.StepUntil(() => IsToldWhy, maxSeconds: 90);
        Driver.Run(0.2f);
        string rolled = Lines(screen.rolled.rows);
        // The rolled lines stay in sight, but can't be taken while it is open whether they were
        // paid. The button for refining offers another try instead.
        Assert.Equal(
            ("Try again", true, false),
            (screen.costText.Value, screen.refineButton.isPressable, screen.selectAfterButton.isPressable)
        );
        Driver.Server.Behave(LineState.Calm);
        // Nobody presses the button for another try here. Opening the popup again must be enough
        // to settle the old roll.
        Reopen(screen);
        Driver.StepUntil(() => screen.selectAfterButton.isPressable, maxSeconds: 10);
        Assert.Equal((rolled, left, 1), (Lines(screen.rolled.rows), _game.Shards, _game.Told()[0].rerollCount));
    }

    /// <summary>
    /// Here the roll is paid and only the taking fails. The refine button then repeats the taking
    /// and rolls nothing new, which is why the shards must stay the same to the end.
    /// </summary>
    [Fact]
    public void Lines_that_were_taken_without_an_answer_can_be_taken_again()
    {
        StoneRerollPopupUI screen = Open(Rare);
        string rolled = Roll(screen);
        int left = _game.Shards;
        // The paid lines must also come back after the popup was closed, and be ready to be taken.
        Reopen(screen);
        Driver.StepUntil(() => screen.selectAfterButton.isPressable, maxSeconds: 10);
        Driver.Server.IsCut = true;
        Driver.Click(screen.selectAfterButton);
        Driver.StepUntil(() => screen.refineButton.isPressable, maxSeconds: 90);
        Assert.Equal(("Try again", rolled), (screen.costText.Value, Lines(screen.rolled.rows)));
        Driver.Server.IsCut = false;
        Driver.Click(screen.refineButton);
        // The button could be pressed before this click already, so that alone would prove
        // nothing. The changed text shows that the second try went through.
        Driver.StepUntil(() => screen.costText.Value != "Try again" && screen.refineButton.isPressable, maxSeconds: 10);
        Assert.Equal((rolled, left), (Lines(screen.beforeRows), _game.Shards));
    }

    /// <summary>
    /// The popup believes that there are enough shards and lets the roll begin, but the server
    /// refuses it. The old lines must come back, the reason must be shown and the count must end at
    /// 0, without the 500 that were added only here.
    /// </summary>
    [Fact]
    public void A_refused_roll_costs_nothing_and_leaves_the_lines_as_they_were()
    {
        StoneRerollPopupUI screen = Open(Rare, hasShards: false);
        string before = Lines(screen.beforeRows);
        // The server doesn't know of these shards.
        Driver.Find<ItemManager>().AddItem(ItemIDType.StoneShard, 500);
        Driver.Click(screen.refineButton);
        Driver.StepUntil(() => IsToldWhy, maxSeconds: 30);
        Assert.Equal(
            (before, 0, "You need more stone shards."),
            (Lines(screen.beforeRows), _game.Shards, screen.reasonText.Value)
        );
        // A refused roll is over for good, unlike one without an answer, so nothing may be offered
        // after opening the popup again.
        Reopen(screen);
        Assert.False(screen.selectAfterButton.IsActive);
    }

    /// <summary>
    /// The record of a paid roll that was neither taken nor left is first made unreadable and then
    /// spoilt. While it can't be read, refining is refused with a message; once it can, the old
    /// result returns without a new payment. A spoilt record is passed over, and the next roll
    /// costs one price as usual.
    /// </summary>
    [Fact]
    public void A_damaged_record_holds_nothing_up_and_a_tired_disk_is_asked_again()
    {
        StoneRerollPopupUI screen = Open(Rare);
        Roll(screen);
        int shards = _game.Shards;
        // Finds the record by its folder and by a word in its text, because its full name isn't
        // known here. First throws if the roll has left no such record.
        string file = _files
            .Names()
            .First(name =>
                name.StartsWith("item_mutations/", StringComparison.Ordinal)
                && Encoding.UTF8.GetString(_files.Read(name)).Contains("chargeKey", StringComparison.Ordinal)
            );
        _files.Unreadable = file;
        Reopen(screen);
        Assert.False(screen.selectAfterButton.IsActive);
        // The message is checked without any time passing, so the refusal must come from the game
        // itself and not from an answer of the server.
        Driver.Click(screen.refineButton);
        Assert.True(IsToldWhy);
        _files.Unreadable = null;
        Driver.Click(screen.refineButton);
        // The player sees the result before he pays for another one.
        Assert.Equal((true, shards), (screen.selectAfterButton.isPressable, _game.Shards));
        // Puts an x before the id of the stone, so that abc becomes xabc. The file can still be
        // read, but its id no longer fits the stone on the screen.
        _files.Write(
            file,
            Encoding.UTF8.GetBytes(
                Encoding
                    .UTF8.GetString(_files.Read(file))
                    .Replace("\"instanceId\":\"", "\"instanceId\":\"x", StringComparison.Ordinal)
            )
        );
        Reopen(screen);
        Assert.False(screen.selectAfterButton.IsActive);
        Roll(screen);
        Assert.Equal(shards - Price(Rare), _game.Shards);
    }

    /// <summary>
    /// A rare stone has two lines. With one locked there is still one to roll, at the price for one
    /// lock; with both locked nothing is left, so the button is blocked and the reason appears.
    /// </summary>
    [Fact]
    public void Where_nothing_can_be_refined_the_screen_says_why()
    {
        StoneRerollPopupUI screen = Open(Rare);
        Assert.Equal(
            ($"Refine  <sprite=icons/stone-shard> {Price(Rare)}", ""),
            (screen.costText.Value, screen.reasonText.Value)
        );
        Driver.Click(screen.beforeRows[0].optionLockButton);
        Assert.Contains($"{Price(Rare, locks: 1)}", screen.costText.Value, StringComparison.Ordinal);
        Driver.Click(screen.beforeRows[1].optionLockButton);
        Assert.Equal((false, "All lines are locked."), (screen.refineButton.isPressable, screen.reasonText.Value));
    }

    /// <summary>
    /// A rare stone needs twelve rolls. Eleven are made beforehand and the click makes the twelfth.
    /// The button to rise must replace the progress at once, but stay blocked as long as the roll
    /// isn't settled.
    /// </summary>
    [Fact]
    public void A_stone_that_was_rolled_often_enough_is_offered_to_rise()
    {
        StoneRerollPopupUI screen = Open(Rare, rolls: 11);
        Assert.Equal(("Refine 11/12", false), (screen.rise.progress.number.Value, screen.rise.upgradeButton.IsActive));
        Driver.Click(screen.refineButton);
        Assert.Equal(
            (true, false, false),
            (screen.rise.upgradeButton.IsActive, screen.rise.upgradeButton.isPressable, screen.rise.progress.IsActive)
        );
    }

    /// <summary>
    /// Half a second after the click the server, which needs a whole one, can't have answered, yet
    /// the table must show the risen stone and this popup must be closed. Three seconds later the
    /// stone must really have the next rarity, 3 instead of 2, and three lines instead of two.
    /// </summary>
    [Fact]
    public void A_stone_that_rises_is_shown_before_the_server_has_answered()
    {
        StoneRerollPopupUI screen = OpenAtLastRoll();
        Driver.Server.Troubled = ["stonePromote"];
        Driver.Server.DelaySeconds = 1;
        Driver.Click(screen.rise.upgradeButton);
        Driver.Run(0.5f);
        StoneUI table = Popups.Get<StoneUI>();
        Assert.Equal(
            (true, "Epic Stone", false),
            (table.upgradeResult.IsActive, table.upgradeResult.itemNameText.Value, screen.IsOpen)
        );
        Driver.Run(3);
        Assert.Equal(
            (true, "3 | - - -", 3),
            (table.upgradeResult.IsActive, _game.Text, _game.Told()[0].subOptions.Count)
        );
        // The key closes only the view of the risen stone, not the table behind it.
        Driver.Press(Key.Escape);
        Assert.Equal((false, true), (table.upgradeResult.IsActive, table.IsOpen));
    }

    /// <summary>
    /// The counterpart to the rise that succeeds: the view of the risen stone must go away again,
    /// and rarity and lines must be those of a rare stone.
    /// </summary>
    [Fact]
    public void A_stone_whose_rise_is_refused_stays_what_it_was_and_the_player_is_told()
    {
        StoneRerollPopupUI screen = OpenAtLastRoll();
        Driver.Server.Troubled = ["stonePromote"];
        Driver.Server.IsRefusing = true;
        Driver.Click(screen.rise.upgradeButton);
        Driver.StepUntil(() => IsToldWhy, maxSeconds: 60);
        // The server agrees to everything from now on. If the game secretly repeated the refused
        // rise, it would succeed in these three seconds and be noticed.
        Driver.Server.IsRefusing = false;
        Driver.Run(3);
        Assert.Equal(
            (false, "2 | - - -", 2),
            (Popups.Get<StoneUI>().upgradeResult.IsActive, _game.Text, _game.Told()[0].subOptions.Count)
        );
    }

    /// <summary>
    /// The player opens the refining popup while the rise is still unanswered, and so sees the
    /// lines of the risen stone. When the refusal comes, the open popup must go back to the old
    /// lines and the price of a rare stone, and offer the rise again.
    /// </summary>
    [Fact]
    public void A_stone_that_could_not_rise_is_refined_as_it_was()
    {
        // All twelve rolls are made beforehand, so the stone can rise without a click on refine.
        StoneRerollPopupUI screen = Open(Rare, rolls: 12);
        string before = Lines(screen.beforeRows);
        Driver.Server.IsRefusing = true;
        Driver.Server.Troubled = ["stonePromote"];
        // Long enough to close the view of the risen stone and open the popup before the refusal
        // arrives.
        Driver.Server.DelaySeconds = 3;
        Driver.Click(screen.rise.upgradeButton);
        Driver.Run(0.5f);
        Driver.Press(Key.Escape);
        Driver.Click(Popups.Get<StoneUI>().refineButton);
        Driver.Run(0.5f);
        Assert.NotEqual(before, Lines(screen.beforeRows));
        Driver.StepUntil(() => screen.refineButton.isPressable, maxSeconds: 60);
        Assert.Equal(
            (before, $"Refine  <sprite=icons/stone-shard> {Price(Rare)}", true),
            (Lines(screen.beforeRows), screen.costText.Value, screen.rise.upgradeButton.isPressable)
        );
    }

    /// <summary>
    /// The shards must come first, since the earlier rolls are paid with them. Those rolls go
    /// straight to the stone manager without the popup, and to the first stone of the inventory,
    /// which is the right one because only one has been found.
    /// </summary>
    StoneRerollPopupUI Open(ItemRarity rarity, int rolls = 0, bool hasShards = true)
    {
        if (hasShards)
            _game.FindShards();
        _game.Find(rarity);
        for (int i = 0; i < rolls; i++)
            Driver.Ask(_ => _game.Stones.RerollChargeAsync(_game.Stones.Inventory[0].InstanceID, 0, null));
        Driver.Find<PopupCanvasManager>().OpenStoneUI();
        Driver.Run(0.5f);
        Driver.Click(Popups.Get<StoneUI>().refineButton);
        Driver.Run(0.5f);
        return Popups.Get<StoneRerollPopupUI>();
    }

    /// <summary>Refines a rare stone for the last time before it can rise.</summary>
    StoneRerollPopupUI OpenAtLastRoll()
    {
        StoneRerollPopupUI screen = Open(Rare, rolls: 11);
        Driver.Click(screen.refineButton);
        // The button appears before the last roll is settled, so it isn't enough to wait until it
        // is visible.
        Driver.StepUntil(() => screen.rise.upgradeButton.isPressable, maxSeconds: 10);
        return screen;
    }

    /// <returns>The new lines, once they are paid.</returns>
    string Roll(StoneRerollPopupUI screen)
    {
        Driver.Click(screen.refineButton);
        // After an earlier roll that was neither taken nor left, the button below may still be
        // pressable. Without this moment the wait could end at once and return the old lines.
        Driver.Run(0.1f);
        Driver.StepUntil(() => screen.selectAfterButton.isPressable, maxSeconds: 10);
        return Lines(screen.rolled.rows);
    }

    /// <summary>
    /// Leaves the popup for the table and enters it again, without a restart of the game. The half
    /// seconds let the popups close and open.
    /// </summary>
    void Reopen(StoneRerollPopupUI screen)
    {
        Driver.Click(screen.closeButton);
        Driver.Run(0.5f);
        Driver.Click(Popups.Get<StoneUI>().refineButton);
        Driver.Run(0.5f);
    }

    /// <summary>
    /// Asks the game's own table, so the tests check how often a price is paid and not how high it
    /// is.
    /// </summary>
    static int Price(ItemRarity rarity, int locks = 0) => StoneRerollCostTable.GetCost(rarity, locks);

    /// <summary>Without what has just been spent.</summary>
    static string Count(StoneRerollPopupUI screen) => screen.ownedText.Object.Get<Text>().Value.Split('\u00a0')[0];

    /// <summary>
    /// Makes one text of the rows, such as "Attack +5|Max health +5%", so that whole sets of lines
    /// can be compared. Rows without a line are left out, and splitting at the bar gives the single
    /// lines back.
    /// </summary>
    static string Lines(StoneSubOptionRowUI[] rows) =>
        string.Join(
            '|',
            rows.Where(static row => row.HasOption).Select(static row => $"{row.statText.Value} {row.valueText.Value}")
        );
}
