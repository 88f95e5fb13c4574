/*
 * Plays the screen on which a blessing is laid on the bingo board, with taps, drags and presses of
 * the confirm button. Offer opens the screen, Drag or a click puts the blessing on a slot, and
 * only a confirmation that has run its course makes it owned and writes it to the board. The game
 * clock stands at 0 while the screen is open, and the callbacks then fill _told in the order
 * confirmed, closed, disabled. A completed line shines for about a second first, so the waits
 * after a click matter. Slots count row by row: slot 5 of a 3×3 board is [2, 1] in the board
 * state.
 */
using System.Numerics;
using Engine;
using Xunit;
using static BlessTag;

public sealed class BlessBingoPopupTests : IDisposable
{
    readonly BoardGame _game = new();
    /// <summary>
    /// Filled by the callbacks that Offer hands on. Tests compare the whole list, so both the order
    /// and a missing or repeated call show.
    /// </summary>
    readonly List<string> _told = [];

    /// <summary>
    /// Looked up at each use, so after a change of scene it no longer stands for the earlier popup.
    /// A test that needs that one must keep it in a variable.
    /// </summary>
    static BlessBingoPopup View => Popups.Get<BlessBingoPopup>();
    static BlessBingoPopupController Screen => PopupCanvasManager.Instance.blessBingoPopupController;

    public void Dispose() => _game.Dispose();

    [Fact]
    public void A_blessing_counts_once_it_is_laid_and_confirmed()
    {
        _game.Lay(0, Power);
        _game.Lay(1, Power);
        BlessInstance next = Offer(Power);
        Assert.Equal(0, _game.Driver.Game.Clock.Scale);
        SystemMessageUI said = PopupCanvasManager.Instance.messages.systemMessageUIType2;
        // Confirming before anything is laid only brings the message that the blessing has to be
        // put on the board first; the screen stays open.
        _game.Driver.Click(View.ConfirmButton);
        _game.Driver.Run(0.2f);
        Assert.Equal((true, "먼저 축복을 판에 놓으세요"), (View.IsOpen, said.messageText.Value));
        Drag(View.SourceBlessSlot, View.CurrentBoard.slots[2]);
        // Lying on a slot of the screen does not make it owned yet.
        Assert.DoesNotContain(next.InstanceID, _game.Owned.MyArtifacts.Keys);
        _game.Driver.Click(View.ConfirmButton);
        // The line shines for a second.
        _game.Driver.Run(0.9f);
        Assert.Empty(_told);
        // This brings the wait to 1.4 s, past the end of the light. Until then no callback may
        // come, although the button was pressed long before.
        _game.Driver.Run(0.5f);
        Assert.Equal(["confirmed", "closed", "disabled"], _told);
        Assert.Equal(
            (next, 1, 1),
            (_game.Board.GetCurrentBoardState()[2, 0], _game.Board.CompletedLines.Count, _game.Driver.Game.Clock.Scale)
        );
    }

    /// <summary>
    /// The expected numbers show that the line raises a value to 1.3 times: 30% to 39% and 8% to
    /// 10.4%.
    /// </summary>
    [Theory]
    [InlineData("thick-meat", Power, @"최대 체력 \d+ → \d+")]
    [InlineData("crimson-dagger", Power, "진홍 단검 · 치명타 확률 30% → 39%")]
    // Its clouds stay as wide as they were.
    [InlineData("star-cloud", Oblivion, "별구름 · 확률 8% → 10.4%")]
    public void A_new_line_says_what_it_gives(string blessing, BlessTag tag, string gain)
    {
        _game.Lay(0, "long-sword", Power);
        _game.Lay(1, blessing, tag);
        Offer(Power);
        Drag(View.SourceBlessSlot, View.CurrentBoard.slots[2]);
        _game.Driver.Click(View.ConfirmButton);
        _game.Driver.Run(2);
        SystemMessageUI said = PopupCanvasManager.Instance.messages.systemMessageUIType2;
        Assert.Equal((false, true), (View.IsOpen, said.IsShowing));
        Assert.Matches($@"^한 줄 완성!\n공격력 \d+ → \d+\n{gain}$", said.messageText.Value);
    }

    /// <summary>Fruits grow only with every other line, and the magnet never does.</summary>
    [Fact]
    public void What_a_line_brings_is_seen_before_it_is_confirmed()
    {
        // Slot 2 completes two lines at once, the top row (0, 1, 2) and the right column (2, 5,
        // 8), so five blessings have something to say.
        _game.Lay(0, "crimson-dagger", Power);
        _game.Lay(1, "merciful-fruit", Oblivion);
        _game.Lay(5, "magnet-of-greed", Oblivion);
        _game.Lay(8, "nouveau-riche", Power);
        Offer(Power);
        Assert.Equal("모든 공격의 <PowerStyle>공격력</PowerStyle>이 오릅니다.", View.about.Value);
        Drag(View.SourceBlessSlot, View.CurrentBoard.slots[2]);
        // The entries follow the slots. The new blessing belongs to both lines and goes from 25%
        // to 50%. For the gold less is better, so 3 is divided by 1.3. Three plain spaces part the
        // entries, while the unbreakable ones inside them are replaced for the comparison.
        Assert.Equal(
            [
                "30% → <highlight>39%</highlight>",
                "<stays>3</stays>",
                "25% → <highlight>50%</highlight>",
                "<stays>–</stays>",
                "공격력 1%당 골드 3 → <highlight>2.3</highlight>",
            ],
            View.about.Value.Split("   ").Select(one => one.Split("</line-sign>\u00a0")[1].Replace('\u00a0', ' '))
        );
        _game.Driver.Click(View.ConfirmButton);
        // The message names the gains first and then the fruit, whose number stayed the same. The
        // magnet has no value to tell and is left out.
        _game.Driver.Run(2);
        Assert.Matches(
            @"\n진홍 단검 · 치명타 확률 30% → 39%\n공격력 \d+ → \d+\n졸부 · .+ 3 → 2.3\n자비로운 지식의 열매 · 열매 수 3$",
            PopupCanvasManager.Instance.messages.systemMessageUIType2.messageText.Value
        );
    }

    [Theory, InlineData(540, 960), InlineData(1280, 720)]
    public void Names_and_gains_have_room_in_every_language(int width, int height)
    {
        _game.Driver.Game.Screens.Window = new CanvasFit(width, height).Window;
        // Three lines at once, of blessings whose values have long names.
        foreach (
            (int slot, string name, BlessTag tag) in ((int, string, BlessTag)[])
                [
                    (0, "ignition", Time),
                    (1, "poison-mist", Time),
                    (4, "vampiric-fangs", Scale),
                    (6, "champion", Scale),
                    (5, "laser", Time),
                    (8, "rainbow-prism", Time),
                ]
        )
            _game.Lay(slot, name, tag);
        // An Oblivion blessing on slot 2 fits lines of either tag: the top row and the right
        // column with Time, and the diagonal 2, 4, 6 with Scale.
        Offer(Oblivion);
        Drag(View.SourceBlessSlot, View.CurrentBoard.slots[2]);
        // Collected instead of asserted one by one, so that a single run names each text that does
        // not fit.
        var mistakes = new List<string>();
        foreach (string language in Game.Of<Texts>().Languages)
            Look(language, View.about);
        // Goes through each blessing with each tag it can bear, in all languages, since the
        // longest name and the longest tag may come from different ones.
        foreach (Bless one in _game.Driver.Content.All<Bless>())
        foreach (ConditionData condition in one.buffEffect.possibleConditions)
        {
            var waiting = new BlessInstance(one, 1);
            waiting.ForceSetTag(condition.possibleTag);
            View.Explain(waiting, isFed: false, isLifted: false, static () => "");
            foreach (string language in Game.Of<Texts>().Languages)
                Look(language, View.help);
        }
        Assert.True(mistakes.Count == 0, string.Join("\n", mistakes));

        // Sets the language, lays the box out anew and measures the words at its present width;
        // without LayoutNow the size could still be that of the text before. A single unit too
        // much is let pass.
        void Look(string language, Text words)
        {
            Game.Of<Texts>().Language = language;
            Box box = words.Object.Get<Box>();
            box.LayoutNow();
            Vector2 needed = words.SizeIn(box.Size);
            if (words.IsShortened || words.BreaksWord || needed.X > box.Size.X + 1 || needed.Y > box.Size.Y + 1)
                mistakes.Add($"{language}: {words.Value} needs {needed} in {box.Size}");
        }
    }

    [Fact]
    public void A_line_of_the_large_board_names_all_four()
    {
        // The size is set before anything is laid, because on this board the top row is slots 0 to
        // 3.
        _game.Board.SetBoardSize(BingoSize.Size4x4);
        _game.Lay(0, "thick-meat", Power);
        _game.Lay(1, "crimson-dagger", Power);
        _game.Lay(2, "boomerang", Power);
        Offer(Power);
        Drag(View.SourceBlessSlot, View.CurrentBoard.slots[3]);
        _game.Driver.Click(View.ConfirmButton);
        Text said = PopupCanvasManager.Instance.messages.systemMessageUIType2.messageText;
        // Waits for an arrow, since the same text object also shows messages without gains. Each
        // of the four blessings then has one arrow of its own.
        _game.Driver.StepUntil(() => said.Value.Contains('→', StringComparison.Ordinal), maxSeconds: 6);
        Assert.Equal(4, said.Value.Count(static letter => letter == '→'));
    }

    /// <summary>A line that took a piece from another one seemed to be a gain alone.</summary>
    [Fact]
    public void A_new_line_also_says_what_the_broken_one_gave()
    {
        // A finished line of Time in the right column. The Power blessing laid on slot 2 gives the
        // top row its third Power sign and takes the corner from this column, so one message must
        // tell of both.
        foreach (int slot in (ReadOnlySpan<int>)[2, 5, 8])
            _game.Lay(slot, "speed-shoes", Time);
        _game.Lay(0, "long-sword", Power);
        _game.Lay(1, "thick-meat", Power);
        Offer(Power);
        Drag(View.SourceBlessSlot, View.CurrentBoard.slots[2]);
        _game.Driver.Click(View.ConfirmButton);
        // What lay there is left behind, which it asks about first.
        _game.Driver.Run(1);
        _game.Driver.Click(View.ConfirmButton);
        Text said = PopupCanvasManager.Instance.messages.systemMessageUIType2.messageText;
        _game.Driver.StepUntil(() => said.Value.Contains('→', StringComparison.Ordinal), maxSeconds: 6);
        Assert.Matches(
            @"^한 줄 완성!\n공격력 \d+ → \d+\n최대 체력 \d+ → \d+\n줄이 깨졌습니다!\n이동 속도 \d+% → \d+%$",
            said.Value
        );
    }

    /// <summary>
    /// The potion does not stay on the board when it is laid, so its slot is empty afterwards, but
    /// its words must be shown all the same.
    /// </summary>
    [Theory]
    [InlineData("long-sword", true)]
    [InlineData("purification-potion", false)]
    public void What_was_hidden_says_what_it_is_once_it_is_laid(string name, bool stays)
    {
        KarmaNegativeRuntimeState curses = _game.Hero.Object.Add<KarmaNegativeRuntimeState>();
        // Set before the screen opens, so that the blessing is hidden from the start. Laying it on
        // a slot tells nothing yet; only the confirmation does.
        curses.Add(this, KarmaNegativeFlag.HideUnplacedBlessings);
        var hidden = new BlessInstance(_game.Driver.Content.Get<Bless>(name), 1);
        Screen.Open(_game.Hero, hidden);
        _game.Driver.Run(0.6f);
        _game.Driver.Click(View.CurrentBoard.slots[4]);
        _game.Driver.Run(0.3f);
        BlessingInfoVisController words = PopupCanvasManager.Instance.blessingInfoVisController;
        Assert.Null(words.Told);
        _game.Driver.Click(View.ConfirmButton);
        _game.Driver.Run(1.5f);
        Assert.Equal(
            (hidden.BaseData, true, stays),
            (words.Told, words.IsVisible, _game.Board.GetCurrentBoardState().At(4) == hidden)
        );
        // The words go away by themselves, without a tap.
        _game.Driver.Run(4);
        Assert.False(words.IsVisible);
    }

    [Fact]
    public void What_the_camp_had_on_another_board_says_why_it_is_laid_again()
    {
        var moved = new BlessInstance(_game.Driver.Content.Get<Bless>("long-sword"), 1)
        {
            FromCampBoardSizeTransfer = true,
        };
        Screen.Open(_game.Hero, moved);
        _game.Driver.Run(0.6f);
        // The text says that the board here is 3×3 and asks for the blessing to be laid again.
        Assert.Equal((true, "이곳의 판은 3×3! 축복을 다시 놓아 주세요"), (View.anew.IsActive, View.anew.Value));
    }

    /// <summary>Another tap moves the blessing.</summary>
    [Fact]
    public void Taps_on_empty_slots_lay_a_blessing()
    {
        _game.Lay(0, Power);
        BlessInstance next = Offer(Power);
        // What is left behind has a slot, too.
        _game.Driver.Click(View.RemoveSlot);
        _game.Driver.Run(0.3f);
        Assert.Equal(next, View.RemoveSlot.GetCurrentBless());
        // The second tap has to take the blessing from slot 4 to slot 2, where the confirmation
        // then leaves it.
        foreach (int slot in new[] { 4, 2 })
        {
            _game.Driver.Click(View.CurrentBoard.slots[slot]);
            _game.Driver.Run(0.3f);
            Assert.Equal(next, View.CurrentBoard.slots[slot].GetCurrentBless());
        }
        _game.Driver.Click(View.ConfirmButton);
        _game.Driver.Run(0.6f);
        Assert.Equal(next, _game.Board.GetCurrentBoardState()[2, 0]);
    }

    /// <summary>A tap on the blessing opens its details, and the next one would only close them.</summary>
    [Fact]
    public void Whoever_taps_a_blessing_and_then_a_slot_lays_it_there()
    {
        BlessInstance offered = Offer(Power);
        // The first tap opens the details. The second one must close them and lay the blessing
        // with the same touch.
        foreach (BingoSlotUI tapped in (BingoSlotUI[])[View.SourceBlessSlot, View.CurrentBoard.slots[0]])
        {
            _game.Driver.Click(tapped);
            _game.Driver.Run(1);
        }
        Assert.Equal(
            (offered, false),
            (View.CurrentBoard.slots[0].GetCurrentBless(), Popups.Get<BlessInfoPopup>().IsOpen)
        );
    }

    /// <summary>It rises from its circle again and again, and the camp's statue speaks of curses beside it.</summary>
    [Theory]
    [InlineData(540, 960)]
    [InlineData(1280, 720)]
    public void A_blessing_that_beckons_hides_no_words(int width, int height)
    {
        GameDriver driver = _game.Driver;
        driver.Game.Screens.Window = new CanvasFit(width, height).Window;
        SaveLoadDataManager.Instance.Progress.currentStage = StageType.Camp;
        _game.Board.Curses.InitializeCursedSlots([4]);
        Offer(Power);
        Box words = View.curses.Object.GetInChildren<Text>().Object.Get<Box>(),
            tile = View.SourceBlessSlot.tile.Object.Get<Box>();
        float lowest = float.PositiveInfinity,
            highest = 0;
        // Sixty looks over three seconds, because the tile moves and might touch the words only
        // for a moment.
        for (int steps = 0; steps < 60; steps++)
        {
            driver.Run(0.05f);
            Area seen = tile.AreaOnCanvas;
            Assert.False(seen.Touches(words.AreaOnCanvas));
            (lowest, highest) = (Math.Min(lowest, seen.Least.Y), Math.Max(highest, seen.Least.Y));
        }
        // Makes sure that the tile did move by more than 40 units. A tile at rest would pass the
        // checks above without proving anything.
        Assert.True(highest - lowest > 40);
    }

    /// <summary>Whoever thinks that a blessing stays where it was laid places the next ones with worry.</summary>
    [Fact]
    public void The_first_blessing_tells_what_signs_are_for_and_the_second_once_that_it_can_be_moved()
    {
        Assert.Equal(
            ["표식은 매번 다릅니다. 줄이 키울 것을 알려 줍니다", "판에 놓인 축복도 옮길 수 있습니다", null],
            new[] { 0, 4, 5 }.Select(slot =>
            {
                Offer(Power);
                // SingleOrDefault throws if both hints have words at once, so this also checks
                // that they never appear together here.
                string? told = new[] { View.signs, View.others }
                    .Select(static hint => hint.Object.GetInChildren<Text>()?.Value)
                    .SingleOrDefault(static words => words is not null);
                Drag(View.SourceBlessSlot, View.CurrentBoard.slots[slot]);
                _game.Driver.Click(View.ConfirmButton);
                _game.Driver.StepUntil(() => !View.IsOpen, 3);
                return told;
            })
        );
    }

    /// <summary>Both hints stand in the same place.</summary>
    [Fact]
    public void A_blessing_that_needs_its_sign_explained_tells_nothing_of_the_others()
    {
        // One blessing lies on the board already, which would be the occasion for the hint about
        // moving. The Oblivion sign takes precedence.
        _game.Lay(0, Power);
        Offer(Oblivion);
        Assert.Equal((true, false), (View.eye.Object.IsOn, View.others.Object.IsOn));
    }

    /// <summary>A player who thinks that the two blessings change places would lose one.</summary>
    [Fact]
    public void A_blessing_of_the_hero_is_left_behind_beside_free_slots_only_by_a_second_confirmation()
    {
        BlessInstance old = _game.Lay(0, Power),
            next = Offer(Power);
        Drag(View.SourceBlessSlot, View.CurrentBoard.slots[0]);
        // Two presses without any time between them must count as one, or a hasty double tap would
        // give the old blessing away. The screen stays open and the old blessing is still owned.
        for (int press = 0; press < 2; press++)
            _game.Driver.Click(View.ConfirmButton);
        _game.Driver.Run(0.6f);
        Assert.Equal((true, old), (View.IsOpen, View.RemoveSlot.GetCurrentBless()));
        Assert.Contains(old.InstanceID, _game.Owned.MyArtifacts.Keys);
        // This press comes after a pause and is taken as the second confirmation. The blessing in
        // the RemoveSlot is then lost.
        _game.Driver.Click(View.ConfirmButton);
        _game.Driver.Run(0.6f);
        Assert.Equal([next], _game.Owned.MyArtifacts.Values);
    }

    /// <summary>The blessing is lifted in its circle and carried over the board, in windows of both shapes.</summary>
    [Theory]
    [InlineData(540, 960)]
    [InlineData(1280, 720)]
    public void What_is_lifted_hides_neither_its_words_nor_the_button_nor_the_curse_below_it(int width, int height)
    {
        GameDriver driver = _game.Driver;
        driver.Game.Screens.Window = new CanvasFit(width, height).Window;
        _game.Board.Curses.InitializeCursedSlots([4]);
        Offer(Power);
        Vector2 place = driver.PlaceOf(View.SourceBlessSlot);
        // The finger goes down, moves far enough to begin a drag and is not lifted again, so the
        // checks below see one and the same carried blessing.
        driver.Touch(1, place);
        driver.MoveFinger(1, place + new Vector2(30, 0));
        driver.Run(0.3f);
        Area lifted = DraggableIcon.Instance.hand.Object.Find("edge").Get<Box>().AreaOnCanvas;
        foreach (Box read in new[] { View.plate, View.ConfirmButton.Object.Get<Box>() })
            Assert.True(read.Object.IsActive && !lifted.Touches(read.AreaOnCanvas), $"it lies on {read.Object.Name}");
        // Over the cursed slot the carried tile itself shows the curse and the help explains it.
        // Over the next slot the sign must go again.
        driver.MoveFinger(1, driver.PlaceOf(View.CurrentBoard.slots[4]));
        driver.Run(0.3f);
        Assert.Equal(
            (true, "저주는 위에 놓은 축복을 먹고 함께 사라집니다."),
            (DraggableIcon.Instance.face.IsCursed, View.help.Value)
        );
        driver.MoveFinger(1, driver.PlaceOf(View.CurrentBoard.slots[5]));
        driver.Run(0.3f);
        Assert.False(DraggableIcon.Instance.face.IsCursed);
    }

    /// <summary>
    /// The blessing goes to slot 2. A curse there will eat it, so the row stays dark; a curse on
    /// slot 5 lies outside the top row and changes nothing.
    /// </summary>
    [Theory]
    [InlineData(2, false)]
    [InlineData(5, true)]
    public void A_line_lights_up_unless_a_curse_will_eat_a_part_of_it(int cursed, bool isLit)
    {
        _game.Board.Curses.InitializeCursedSlots([cursed]);
        _game.Lay(0, Power);
        _game.Lay(1, Power);
        Offer(Power);
        Drag(View.SourceBlessSlot, View.CurrentBoard.slots[2]);
        Assert.Equal(isLit, View.CurrentBoard.bands.Object.Find(nameof(BingoLine.Row0)).IsOn);
    }

    /// <summary>
    /// Beside the hero the board is half as high again as below him. The window may change its shape before a blessing
    /// is confirmed.
    /// </summary>
    [Fact]
    public void A_wide_window_shows_a_larger_board()
    {
        Screens screens = _game.Driver.Game.Screens;
        BlessInstance next = Offer(Power);
        // Measured in the tall window before the change, to check at the end that turning back
        // restores exactly these places.
        Area usual = AreaOf(View.CurrentBoard),
            leave = AreaOf(View.RemoveSlot);
        screens.Window = new CanvasFit(1280, 720).Window;
        _game.Driver.Run(0.3f);
        Area wide = AreaOf(View.CurrentBoard);
        Assert.InRange(wide.Size.Y / usual.Size.Y, 1.5f, 2);
        // In the wide window whatever belongs to the offer must end to the left of where the board
        // begins.
        foreach (
            Component beside in new Component[]
            {
                View.SourceBlessSlot,
                View.RemoveSlot,
                View.ConfirmButton,
                View.about,
                View.hero,
            }
        )
            Assert.True(AreaOf(beside).Most.X < wide.Least.X, $"{beside.Name} lies on the board");
        // Laid in the wide window and confirmed in the tall one, so the choice has to outlive the
        // new layout.
        Drag(View.SourceBlessSlot, View.CurrentBoard.slots[2]);
        screens.Window = new CanvasFit(540, 960).Window;
        _game.Driver.Run(0.3f);
        Assert.Equal((usual, leave), (AreaOf(View.CurrentBoard), AreaOf(View.RemoveSlot)));
        _game.Driver.Click(View.ConfirmButton);
        _game.Driver.Run(0.6f);
        Assert.Equal(next, _game.Board.GetCurrentBoardState()[2, 0]);

        static Area AreaOf(Component part) => part.Object.Get<Box>().AreaOnCanvas;
    }

    /// <summary>Words tell what the blessing is, and only its movement what to do with it.</summary>
    [Fact]
    public void A_blessing_reaches_for_the_board_until_it_lies_there()
    {
        string name = Game.Of<Texts>().Of(Offer(Power).BaseData.localizedName);
        Assert.Equal($"<style=highlight>{name}</style> · <PowerStyle>힘</PowerStyle>", View.help.Value);
        Assert.True(View.about.Object.IsActive);
        Box tile = View.SourceBlessSlot.tile.Object.Get<Box>();
        // Waits for the tile to rise by more than 40 units, so that the stillness checked below is
        // a real change.
        _game.Driver.StepUntil(() => tile.Shift.Y > 40, 3);
        Drag(View.SourceBlessSlot, View.CurrentBoard.slots[2]);
        // Watches each of many steps, because a single look could fall on a moment in which a
        // moving tile is back at its place.
        for (int step = 0; step < 360; step++)
        {
            _game.Driver.Step();
            Assert.Equal(0, tile.Shift.Y);
        }
        Assert.DoesNotContain(name, View.help.Value);
        Assert.False(View.about.Object.IsActive);
    }

    [Fact]
    public void The_next_blessing_waits_for_the_first()
    {
        // The first offer is made without _told, so the list stays empty until the second one is
        // settled.
        BlessInstance first = _game.Offer(Power),
            second = Offer(Time);
        Assert.Equal(first, View.SourceBlessSlot.GetCurrentBless());
        Drag(View.SourceBlessSlot, View.CurrentBoard.slots[4]);
        _game.Driver.Click(View.ConfirmButton);
        _game.Driver.Run(0.6f);
        Assert.Empty(_told);
        Assert.Equal(second, View.SourceBlessSlot.GetCurrentBless());
        // Leaving a blessing behind also counts as confirming: the same three callbacks come, but
        // only the first blessing is owned.
        Drag(View.SourceBlessSlot, View.RemoveSlot);
        _game.Driver.Click(View.ConfirmButton);
        _game.Driver.Run(0.5f);
        Assert.Equal([first], _game.Owned.MyArtifacts.Values);
        Assert.Equal((1, false), (_game.Driver.Game.Clock.Scale, View.IsOpen));
        Assert.Equal(["confirmed", "closed", "disabled"], _told);
    }

    /// <summary>
    /// The old blessing is moved onto the cursed slot 3, where it is eaten together with the curse,
    /// and the new one goes to slot 1.
    /// </summary>
    [Fact]
    public void What_was_confirmed_counts_although_the_screen_is_closed()
    {
        _game.Board.Curses.InitializeCursedSlots([3]);
        BlessInstance old = _game.Lay(0, Time),
            next = Offer(Power);
        List<int> cleansed = [];
        _game.Driver.Manager<EventManager>().OnCursedSlotCleansed += (_, slot) => cleansed.Add(slot);
        Drag(View.CurrentBoard.slots[0], View.CurrentBoard.slots[3]);
        Drag(View.SourceBlessSlot, View.CurrentBoard.slots[1]);
        _game.Driver.Click(View.ConfirmButton);
        _game.Driver.Run(0.2f);
        // Shortly after the press nothing has been carried out yet: the curse is there and the old
        // blessing is still the only one owned.
        Assert.Equal((true, 1), (_game.Board.GetCursedSlots()[3], _game.Owned.MyArtifacts.Count));
        // Closing cuts the animation short. The results must then come at once and in full: the
        // curse gone and told once, the new blessing owned, the clock running and the eaten one
        // out of the offers for this run.
        UIManager.Instance.ForceCloseAll();
        _game.Driver.Step();
        Assert.Equal([next], _game.Owned.MyArtifacts.Values);
        Assert.False(_game.Board.GetCursedSlots()[3]);
        Assert.Equal([3], cleansed);
        Assert.Equal(["confirmed", "closed", "disabled"], _told);
        Assert.Equal(1, _game.Driver.Game.Clock.Scale);
        Assert.True(_game.Blessings.Offers.IsBlessingExcludedForRun(old.BaseData.itemID));
    }

    /// <summary>Or a chest that is gone by then would still owe it.</summary>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void Whoever_takes_a_blessing_back_hears_that_it_was_confirmed_already(bool isConfirmed)
    {
        _game.Lay(0, Power);
        _game.Lay(1, Power);
        var gift = new BlessInstance(BoardGame.Record(Power), 1);
        // Give returns the action that takes the gift back. It comes here 0.2 s after the press,
        // while the line still shines. A confirmed gift is then laid and reported all the same; an
        // unconfirmed one vanishes, and neither callback is called.
        Action takeBack = Screen.Give(_game.Hero, gift, laid: () => _told.Add("laid"), ended: _ => _told.Add("ended"));
        _game.Driver.Run(0.6f);
        Drag(View.SourceBlessSlot, View.CurrentBoard.slots[2]);
        if (isConfirmed)
            _game.Driver.Click(View.ConfirmButton);
        _game.Driver.Run(0.2f);
        takeBack();
        _game.Driver.Run(1.5f);
        Assert.Equal(isConfirmed ? ["laid"] : [], _told);
        Assert.Equal((isConfirmed, false), (_game.Owned.MyArtifacts.Values.Contains(gift), View.IsOpen));
    }

    /// <summary>
    /// Whether or not the button was pressed, a new size sends the blessing back to its source slot
    /// without any callback. It must be laid and confirmed again, here on slot 15, the last one of
    /// the 4×4 board.
    /// </summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_blessing_waits_for_the_new_board_when_its_size_changes(bool isConfirmed)
    {
        _game.Lay(0, Power);
        _game.Lay(1, Power);
        BlessInstance next = Offer(Power);
        Drag(View.SourceBlessSlot, View.CurrentBoard.slots[2]);
        if (isConfirmed)
            _game.Driver.Click(View.ConfirmButton);
        // Short enough that a confirmed line is still shining when the board changes under it.
        _game.Driver.Run(0.1f);
        _game.Board.SetBoardSize(BingoSize.Size4x4);
        _game.Driver.Run(1.5f);
        // The light of the old board had begun to bring it nearer.
        Assert.Equal(Vector2.One, View.near.Object.LocalScale);
        Assert.Empty(_told);
        Assert.Equal(next, View.SourceBlessSlot.GetCurrentBless());
        Drag(View.SourceBlessSlot, View.CurrentBoard.slots[15]);
        _game.Driver.Click(View.ConfirmButton);
        _game.Driver.Run(0.5f);
        Assert.Equal((next, 1), (_game.Board.GetCurrentBoardState()[3, 3], _game.Driver.Game.Clock.Scale));
        Assert.Equal(["confirmed", "closed", "disabled"], _told);
    }

    /// <summary>
    /// Slots 0, 1 and 3 prepare two lines: slot 2 completes the top row for the gift, and slot 6
    /// the left column for the next blessing, so each confirmation starts a light of its own.
    /// </summary>
    [Fact]
    public void The_light_of_a_blessing_that_was_taken_back_ends_no_other()
    {
        foreach (int slot in new[] { 0, 1, 3 })
            _game.Lay(slot, Power);
        Action takeBack = Screen.Give(
            _game.Hero,
            new(BoardGame.Record(Power), 1),
            laid: static () => { },
            ended: static _ => { }
        );
        var next = new BlessInstance(BoardGame.Record(Power), 1);
        Screen.Open(_game.Hero, next);
        _game.Driver.Run(0.6f);
        _game.Driver.Click(View.CurrentBoard.slots[2]);
        _game.Driver.Run(0.3f);
        _game.Driver.Click(View.ConfirmButton);
        _game.Driver.Run(0.05f);
        takeBack();
        _game.Driver.Click(View.CurrentBoard.slots[6]);
        _game.Driver.Run(0.6f);
        _game.Driver.Click(View.ConfirmButton);
        // Counted from the first confirmation, the second came at 0.65 s and this wait ends at
        // 1.25 s. The first light would be over by now, but the second has shone for only 0.6 s,
        // so the blessing may not be owned yet. Another 0.6 s bring it past its own end.
        _game.Driver.Run(0.6f);
        Assert.DoesNotContain(next, _game.Owned.MyArtifacts.Values);
        _game.Driver.Run(0.6f);
        Assert.Contains(next, _game.Owned.MyArtifacts.Values);
    }

    /// <summary>
    /// The other blessing reaches the board while the screen is open. Confirming must add to the
    /// board as it is now, not write back the state from when the screen opened.
    /// </summary>
    [Fact]
    public void What_comes_onto_the_board_meanwhile_stays_there()
    {
        BlessInstance next = Offer(Power),
            other = _game.Lay(5, Time);
        Drag(View.SourceBlessSlot, View.CurrentBoard.slots[2]);
        _game.Driver.Run(0.5f);
        _game.Driver.Click(View.ConfirmButton);
        _game.Driver.Run(0.5f);
        Assert.Equal(
            (next, other),
            (_game.Board.GetCurrentBoardState()[2, 0], _game.Board.GetCurrentBoardState()[2, 1])
        );
    }

    [Fact]
    public void The_board_goes_on_without_the_scene_in_which_one_was_laid()
    {
        for (int slot = 0; slot < 3; slot++)
            _game.Lay(slot, Power);
        Offer(Power);
        // Kept here because View would look up the popup again after the scene has changed.
        BlessBingoPopup gone = View;
        _game.Driver.Game.Scenes.Load("ground");
        _game.Driver.Run(1);
        Assert.False(gone.IsAlive);
        // Changing the size concerns an open screen, so it must not reach for the popup that went
        // with its scene. The clock runs although the blessing was never confirmed.
        _game.Board.SetBoardSize(BingoSize.Size4x4);
        Assert.Equal(1, _game.Driver.Game.Clock.Scale);
    }

    [Fact]
    public void A_game_that_is_closed_over_a_blessing_ends_quietly()
    {
        Offer(Power);
        Screens screens = _game.Driver.Game.Screens;
        // Presses on the source slot and moves away without lifting the finger, so that the game
        // ends while a blessing is being carried. The check before Quit makes sure that it is.
        screens.Down(0, View.SourceBlessSlot.Object.Get<Box>().AreaOnCanvas.Middle);
        screens.Move(0, default);
        _game.Driver.Step();
        Assert.True(DraggableIcon.InstanceOrNone is { IsShown: true });
        _game.Driver.Game.Application.Quit();
        _game.Driver.Game.Dispose();
        Assert.Empty(_game.Driver.Log.Errors);
    }

    /// <summary>A hero who fells a teacher of the first lessons shines too, and a pause holds his light.</summary>
    [Fact]
    public void The_light_behind_a_glad_hero_goes_on_in_a_pause_only_while_the_board_is_open()
    {
        // The open board stops the game clock, so the light has to run on real time to move at
        // all.
        Offer(Power);
        View.hero.Cheer(View.glory);
        SceneObject light = _game.Driver.Game.Tree.Root.FindBelow("Glory");
        Assert.True(light.UsesRealTime);
        View.Close();
        _game.Driver.Run(1);
        // The pool hands out the very light that the board gave back. It must be on game time
        // again, or whoever uses it next would see it go on through a pause.
        Assert.Equal((light, false), (Pool.Get(View.glory, default), light.UsesRealTime));
    }

    /// <summary>
    /// Records the callbacks in _told. A test that wants an offer left out of the record calls
    /// _game.Offer directly.
    /// </summary>
    BlessInstance Offer(BlessTag tag) => _game.Offer(tag, _told);

    /// <summary>
    /// The wait lets the dropped blessing settle on its slot before the next input or check.
    /// </summary>
    void Drag(BingoSlotUI from, BingoSlotUI to)
    {
        _game.Driver.Drag(from, to);
        _game.Driver.Run(0.3f);
    }
}
