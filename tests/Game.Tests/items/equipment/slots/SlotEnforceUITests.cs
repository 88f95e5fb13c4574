/*
 * Tests raising equipment slots with grindstones. A press shows the new level at once, while the
 * grindstones are taken off when the server answers; many tests look at the time between, by
 * delaying, refusing or losing that answer. Open brings up the screen, StepUntil lets the game run
 * until a condition holds, and Shown gives the slot's name and levels as one text. Where the true
 * count matters, the server is asked through BackendClients. A new game is started for each test
 * and disposed of after it.
 */
using System.Globalization;
using Audio.SFX;
using OutGame.Auth;
using OutGame.Backend;
using Xunit;
using static EquipmentGame;

/// <summary>The grindstone, with the real server.</summary>
public sealed class SlotEnforceUITests : IDisposable
{
    /// <summary>
    /// What the first two raises of a slot cost. Of 25 grindstones 15 are left after one and 3
    /// after two, too few for a third.
    /// </summary>
    const int FirstPrice = 10,
        SecondPrice = 12;

    readonly EquipmentGame _game = new(scene: "ground");

    GameDriver Driver => _game.Driver;
    /// <summary>
    /// The amount the game last had from the server. It is read anew at each use and does not move
    /// with the level shown in advance.
    /// </summary>
    int Grindstones => Driver.Find<SaveLoadDataManager>().Server.grindstone;

    public SlotEnforceUITests() => _game.Driver.Put<Player>("warrior", 4, 4);

    public void Dispose() => _game.Dispose();

    [Fact]
    public void The_screen_says_what_a_raise_gives_and_costs()
    {
        _game.GiveGrindstones(25);
        _game.Give(EpicRuby).Wear(EpicRuby);
        // Listening has to begin before Open, or the sound of the opening would be missed.
        List<string?> heard = Driver.Listen();
        SlotEnforceUI screen = Open();
        Assert.Contains(nameof(SfxId.UI_PopupSmallOpen), heard);
        // In the first slot he wears nothing that could get better.
        Assert.Equal(("Earring slot +0 +1", "-"), (Shown(screen), screen.statLines[0].label.Value));
        // The tabs are found by enum value, so their order on the screen has to be that of
        // EquipmentType.
        Driver.Click(screen.tabs[(int)EquipmentType.Ring]);
        Assert.Equal(("Ring slot +0 +1", "Attack"), (Shown(screen), screen.statLines[0].label.Value));
        Assert.Equal("+0% +3%", $"{screen.slotLine.before.Value} {screen.slotLine.after.Value}");
        Assert.Contains($" {FirstPrice}", screen.enforceCostText.Value, StringComparison.Ordinal);
        Assert.False(screen.moreText.IsActive);
    }

    [Fact]
    public void What_the_slot_adds_stands_beside_the_worn_piece()
    {
        _game.GiveGrindstones(1000);
        _game.Give(LegendRuby).Wear(LegendRuby);
        SlotEnforceUI screen = Open();
        Driver.Click(screen.tabs[(int)EquipmentType.Ring]);
        // One raise at a time. The level rises as soon as the button is pressed, so waiting for it
        // is not enough: the further second lets the answer come, since a press before that would
        // be ignored.
        for (int level = 1; level <= 5; level++)
        {
            Driver.Click(screen.enforceButton);
            Driver.StepUntil(() => _game.Equipment.GetEquipmentSlotLevel(EquipmentType.Ring) == level, maxSeconds: 5);
            Driver.Run(1);
        }
        // What the worn ring gives with the slot at level 5. Copied now, because the screen is
        // about to close.
        string raised = screen.statLines[0].before.Value;
        screen.Close();
        Driver.Run(0.5f);
        Driver.Find<PopupCanvasManager>().OpenEquipment();
        Driver.Run(0.5f);
        EquipUI bag = Popups.Get<EquipUI>();
        Driver.Click(bag.ringSlot);
        EquipmentStatLine line = bag.selectionPanel.lines[0];
        Assert.Equal("icons/hammer", line.sign.picture?.Name);
        // The bag splits the same total in two: the value of the piece, and beside the hammer what
        // the slot adds. Together they must make the number seen at the grindstone.
        Assert.Equal(Read(raised), Read(line.value.Value) + Read(line.change.Value));

        // Accepts a leading plus sign and cuts off decimals, with the invariant culture so that
        // the computer's language does not matter.
        static int Read(string number) => (int)float.Parse(number, CultureInfo.InvariantCulture);
    }

    [Fact]
    public void A_raise_shows_at_once_and_the_grindstones_go_with_the_answer()
    {
        _game.GiveGrindstones(25);
        SlotEnforceUI screen = Open();
        // Set after Open, so the opening is not slowed and the raise is what has to wait.
        Driver.Server.DelaySeconds = 1;
        Driver.Click(screen.enforceButton);
        // Comes while the first is unanswered and must not count: the screen says +1, and the
        // server at the end knows of one raise.
        Driver.Click(screen.enforceButton);
        Assert.Equal(("Earring slot +1 +2", 25), (Shown(screen), Grindstones));
        // The wheel comes only when the answer takes a while.
        Driver.Run(0.1f);
        Assert.False(screen.enforceWaiting.IsActive);
        // With this a quarter of a second has passed since the press. The wheel is due somewhere
        // between 0.1 and 0.25 seconds.
        Driver.Run(0.15f);
        Assert.True(screen.enforceWaiting.IsActive);
        Driver.StepUntil(() => Grindstones == 25 - FirstPrice, maxSeconds: 5);
        Assert.Equal(1, Driver.Ask(ct => BackendClients.Equipment.GetStateAsync(ct)).slotLevels.Earring);
    }

    [Fact]
    public void A_held_press_goes_on_until_the_grindstones_are_gone_or_it_ends()
    {
        _game.GiveGrindstones(100);
        SlotEnforceUI screen = Open();
        Driver.Tap(Driver.PlaceOf(screen.enforceButton), seconds: 5);
        // How many raises 100 grindstones pay for depends on the prices, so the level is taken
        // from the server and the screen is compared with it.
        int level = Driver.Ask(ct => BackendClients.Equipment.GetStateAsync(ct)).slotLevels.Earring;
        Assert.Equal(($"Earring slot +{level} +{level + 1}", false), (Shown(screen), screen.enforceButton.isPressable));
        _game.GiveGrindstones(1000);
        // With plenty to spend, a press of 0.4 seconds gives one raise. The two seconds after it
        // prove that nothing goes on once the finger is lifted.
        Driver.Tap(Driver.PlaceOf(screen.enforceButton), seconds: 0.4f);
        Driver.Run(2);
        Assert.Equal($"Earring slot +{level + 1} +{level + 2}", Shown(screen));
    }

    [Fact]
    public void With_too_few_grindstones_for_the_next_raise_the_button_rests()
    {
        _game.GiveGrindstones(25);
        SlotEnforceUI screen = Open();
        // First 15, then 3. Waiting for the exact amount means that the answer is there before the
        // next press.
        foreach (int left in (int[])[25 - FirstPrice, 25 - FirstPrice - SecondPrice])
        {
            Driver.Click(screen.enforceButton);
            Driver.StepUntil(() => Grindstones == left, maxSeconds: 5);
            Driver.Run(0.1f);
        }
        Assert.Equal((false, true), (screen.enforceButton.isPressable, screen.moreText.IsActive));
        Assert.Equal(screen.enforceCostInsufficientColor, screen.enforceCostText.color);
        Assert.False(screen.tabs[0].slotEnforceUpgradeAlert.IsOn);
        Assert.Equal(2, Driver.Ask(ct => BackendClients.Equipment.GetStateAsync(ct)).slotLevels.Earring);
    }

    /// <summary>The screen shows what the server has counted, also when its answer was lost.</summary>
    [Theory]
    [InlineData(false, "Earring slot +0 +1", 100)]
    [InlineData(true, "Earring slot +1 +2", 90)]
    public void What_was_not_granted_is_taken_back(bool isOnlyUnheard, string shown, int grindstones)
    {
        _game.GiveGrindstones(100);
        SlotEnforceUI screen = Open();
        // In the first case the server does the raise but its answers are lost, so 10 grindstones
        // are gone and the level stays. In the second it refuses, and both go back to what they
        // were.
        if (isOnlyUnheard)
            (Driver.Server.Troubled, Driver.Server.LostAnswers) = (["equipmentUpgrade"], 2);
        else
            Driver.Server.IsRefusing = true;
        Driver.Click(screen.enforceButton);
        Assert.Equal("Earring slot +1 +2", Shown(screen));
        // The message marks the end of the attempt. Until then the screen shows the raise in both
        // cases.
        Driver.StepUntil(() => Driver.Message.Length > 0, maxSeconds: 60);
        // Ends the refusal before the last wait, so that what the game asks in those two seconds
        // can be answered.
        Driver.Server.IsRefusing = false;
        Driver.Run(2);
        Assert.Equal((shown, grindstones), (Shown(screen), Grindstones));
        Assert.True(screen.enforceButton.isPressable);
    }

    [Fact]
    public void A_raise_counts_even_if_a_listener_fails()
    {
        _game.GiveGrindstones(100);
        SlotEnforceUI screen = Open();
        Action fails = static () => throw new InvalidOperationException("listener");
        // Fails whenever the slot levels change, and stays on until the answer has come.
        _game.Equipment.OnEquipmentSlotLevelsChanged += fails;
        Driver.Click(screen.enforceButton);
        Driver.StepUntil(() => Grindstones == 90, maxSeconds: 5);
        Driver.Run(0.1f);
        _game.Equipment.OnEquipmentSlotLevelsChanged -= fails;
        // RemoveAll returns how many it took out, so this proves that the failure was logged and
        // clears it from the log.
        Assert.NotEqual(0, Driver.Log.Errors.RemoveAll(static error => error.Contains("listener")));
        Assert.Equal(
            ("Earring slot +1 +2", "", true),
            (Shown(screen), Driver.Message, screen.enforceButton.isPressable)
        );
    }

    [Fact]
    public void A_raise_that_cannot_be_shown_does_not_lock_the_button()
    {
        _game.GiveGrindstones(100);
        // A worn earring makes the raise of the first slot change the hero's stats, and that calls
        // the listener added below.
        _game.Give(Pearl).Wear(Pearl);
        SlotEnforceUI screen = Open();
        EventManager events = Driver.Find<EventManager>();
        Action fails = static () => throw new InvalidOperationException("listener");
        events.OnStatsRecalculated += fails;
        Driver.Click(screen.enforceButton);
        // Taken off right after the press, so the failure falls on the moment when the raise is
        // first shown, not on the answer.
        events.OnStatsRecalculated -= fails;
        Driver.Run(0.1f);
        Assert.NotEqual(0, Driver.Log.Errors.RemoveAll(static error => error.Contains("listener")));
        Driver.Click(screen.tabs[(int)EquipmentType.Ring]);
        Assert.True(screen.enforceButton.isPressable);
    }

    [Fact]
    public void At_the_top_there_is_nothing_to_pay_for()
    {
        _game.GiveGrindstones(1000);
        // Sets the level in the game alone, without asking the server. There are 1000 grindstones,
        // so the button rests because of the level and not for want of them.
        _game.Equipment.ApplyOptimisticSlotLevel(EquipmentType.Earring, 100);
        SlotEnforceUI screen = Open();
        Assert.Equal(
            ("Earring slot +100 +100", "-", null, false),
            (
                Shown(screen),
                screen.enforceCostText.Value,
                screen.enforceCostText.color,
                screen.enforceButton.isPressable
            )
        );
    }

    [Fact]
    public void A_bonus_that_all_slots_have_reached_is_marked()
    {
        foreach (
            (EquipmentType slot, int level) in (ReadOnlySpan<(EquipmentType, int)>)
                [
                    (EquipmentType.Earring, 12),
                    (EquipmentType.Necklace, 25),
                    (EquipmentType.Ring, 30),
                    (EquipmentType.Bracelet, 11),
                ]
        )
            _game.Equipment.ApplyOptimisticSlotLevel(slot, level);
        SlotEnforceUI screen = Open();
        // The lowest slot decides. Bracelet has 11, so +10 is reached by all; +20 fails on Earring
        // with 12 and Bracelet with 11; +30 is met by Ring alone.
        Assert.Equal(
            ["Each +10 Health +3% reached", "Each +20 Attack +3% covered", "Each +30 Critical chance +3% covered"],
            Enumerable
                .Range(0, 3)
                .Select(number => Driver.RowOf<SetBonusRow>(screen.setBonusRows, number))
                .Select(static row =>
                    $"{row.level.Value} {row.description.Value} "
                    + $"{(row.reached.IsOn ? "reached" : row.cover.IsOn ? "covered" : "")}"
                )
        );
    }

    [Fact]
    public void Another_account_does_not_see_the_slots_of_the_one_before()
    {
        // A level that exists in the game's memory and not on the server. It has to be gone once
        // the other account is entered.
        _game.Equipment.ApplyOptimisticSlotLevel(EquipmentType.Earring, 7);
        AccountScopedCacheCoordinator.Enter("another");
        Assert.Equal("Earring slot +0 +1", Shown(Open()));
    }

    [Fact]
    public void Another_account_is_not_told_of_a_raise_of_the_one_before()
    {
        _game.GiveGrindstones(25);
        SlotEnforceUI screen = Open();
        Driver.Server.DelaySeconds = 1;
        Driver.Click(screen.enforceButton);
        Driver.Run(0.1f);
        // Clears the account's data while the raise is still waiting for its answer, which the
        // server holds back for a second.
        AccountScopedCacheCoordinator.ClearAll();
        // Long enough for the late answer to arrive. It must bring no message, and the wheel must
        // not be left turning.
        Driver.Run(3);
        Assert.Equal(("", false), (Driver.Message, screen.enforceWaiting.IsActive));
    }

    /// <summary>
    /// The half second lets the window finish opening, so that later checks of short times measure
    /// the raise and not the opening.
    /// </summary>
    SlotEnforceUI Open()
    {
        Driver.Find<PopupCanvasManager>().OpenSlotEnforceUI();
        Driver.Run(0.5f);
        return Popups.Get<SlotEnforceUI>();
    }

    /// <summary>
    /// Joins name, present level and next level, such as "Ring slot +0 +1". At the top both levels
    /// are the same.
    /// </summary>
    static string Shown(SlotEnforceUI screen) =>
        $"{screen.enforceNameText.Value} {screen.enforceLevelBeforeText.Value} {screen.enforceLevelAfterText.Value}";
}
