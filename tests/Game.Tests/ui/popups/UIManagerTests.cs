/*
 * Takes popups of a PopupTable through opening, closing, forced closing and destruction, and
 * checks what a player would notice: whether play waits, whether taps are locked and which popup
 * is on top. A test calls the popup or the UIManager, lets game time pass with _table.Run and then
 * reads the flags. The popups write what happens to them into the shared list _table.Told, so the
 * order of events can be compared. Opening and closing are animated, so the seconds given to Run
 * decide whether a check falls within a movement or after it.
 */
using Engine;
using Xunit;

public sealed class UIManagerTests : IDisposable
{
    readonly PopupTable _table = new();

    UIManager Stack => _table.Stack;
    /// <summary>
    /// Asked anew at each read, so one test can compare it before and after a step.
    /// </summary>
    bool PlayWaits => _table.Manager.InGamePlayPauseCheck();

    public void Dispose() => _table.Dispose();

    [Fact]
    public void A_popup_is_filled_before_it_is_seen_and_takes_taps_once_it_has_grown()
    {
        TestPopup popup = _table.Add("A");
        popup.Open();
        // All four are told within Open, before any time passes. Were "active" told before "fill",
        // the popup could be seen with old or empty contents.
        Assert.Equal(["initialize", "fill", "active", "shown"], _table.Told);
        Assert.True(popup.IsOpen && PlayWaits && Stack.IsTransitioning && popup.canvasGroup.isLocked);
        Assert.Equal(0, popup.Object.LocalScale.X);
        // No time has run yet, so the scale is still 0 and taps are locked; 0.27 s later the popup
        // is at full size and both the lock and the transition are over.
        _table.Run(0.27f);
        Assert.True(popup is { Object.LocalScale.X: 1, canvasGroup.isLocked: false } && !Stack.IsTransitioning);
        popup.Close();
        _table.Run(0.22f);
        Assert.True(popup is { IsOpen: false, Object.IsActive: false, Object.LocalScale.X: 0, canvasGroup.alpha: 0 });
        Assert.False(PlayWaits);
    }

    [Fact]
    public void However_a_popup_goes_it_is_dismissed_once()
    {
        (string Name, Action<TestPopup> Way)[] ways =
        [
            ("Close", static popup => popup.Close()),
            ("CloseSpecificPopup", Stack.CloseSpecificPopup),
            ("CloseCurrentPopup", _ => Stack.CloseCurrentPopup()),
            ("CloseAllPopups", _ => Stack.CloseAllPopups()),
            ("ForceCloseAll", _ => Stack.ForceCloseAll()),
            ("DropPopup", Stack.DropPopup),
            ("with its scene", static popup => popup.Object.Destroy()),
        ];
        // Each of the seven ways is tried at once, while the popup still grows, and after 0.5 s,
        // when it rests, which makes 14 rounds on one table.
        foreach ((string name, Action<TestPopup> way) in ways)
        foreach (float seconds in (ReadOnlySpan<float>)[0, 0.5f])
        {
            TestPopup popup = _table.Add(name);
            popup.Open();
            _table.Run(seconds);
            // Switching the canvas off and on hides and shows the popup without closing it, so it
            // must not count as a dismissal.
            _table.Canvas.IsOn = false;
            _table.Canvas.IsOn = true;
            Assert.Equal(0, Dismissals());
            way(popup);
            // Told within the call itself, before the closing movement has had any time.
            Assert.True(Dismissals() == 1, $"{name} after {seconds} s: at once");
            _table.Run(0.5f);
            // By now the movement has run out. Closing once more must not tell the same dismissal
            // twice, and it leaves the stack empty for the next round.
            Stack.ForceCloseAll();
            Assert.True(Dismissals() == 1, $"{name} after {seconds} s: later");
            // The list is shared by all rounds, and the next count has to start from zero.
            _table.Told.Clear();
        }

        int Dismissals() => _table.Told.Count(static told => told == "dismissed");
    }

    [Fact]
    public void A_popup_that_is_opened_again_by_its_own_end_stays()
    {
        TestPopup popup = _table.Add("A");
        bool isAgain = false;
        // Reopens only at the first leaving of a round. Without the flag each closing would be
        // undone, also a later one.
        popup.Left = () =>
        {
            if (!isAgain)
                popup.Open();
            isAgain = true;
        };
        foreach (Action way in (ReadOnlySpan<Action>)[popup.Close, Stack.ForceCloseAll])
        {
            isAgain = false;
            // In the second round the popup is still open from the first, so here Open meets an
            // open popup.
            popup.Open();
            _table.Run(0.5f);
            way();
            // Gives the rest of the interrupted closing time to run, which could otherwise switch
            // the reopened popup off unnoticed.
            _table.Run(0.5f);
            Assert.True(popup is { IsOpen: true, Object: { IsActive: true, LocalScale.X: 1 } } && PlayWaits);
        }
    }

    [Fact]
    public void An_answered_question_hears_that_it_closes_before_its_answer_is_told()
    {
        SceneObject thing = SceneObject.Detached("Question");
        thing.Add(new Box());
        Button yes = thing.Add(new Button());
        Button no = new SceneObject("No", thing).Add(new Button());
        Question question = thing.Add(
            new Question
            {
                confirmButton = yes,
                cancelButton = no,
                Told = _table.Told,
            }
        );
        // Switched off before it gets its place under the canvas, so that it enters the scene
        // hidden and only Open shows it.
        thing.IsOn = false;
        thing.SetParent(_table.Canvas);
        question.Open(() => _table.Told.Add("yes"), null);
        _table.Run(0.3f);
        yes.Press();
        // No time passes after the press, so both entries come from within it. An answer that
        // opens another popup thus finds this one already told of its closing.
        Assert.Equal(["OnClose", "yes"], _table.Told);
    }

    /// <summary>
    /// A lock of 1 s ends between 0.9 and 1.02 s, so the growing runs within it and isn't added to
    /// it. With 0.1 or -1 the lock would end before the popup has grown, and it then holds until
    /// the growing ends, between 0.2 and 0.27 s.
    /// </summary>
    [Theory]
    [InlineData(1, 0.9f, 1.02f)]
    [InlineData(0.1f, 0.2f, 0.27f)]
    [InlineData(-1, 0.2f, 0.27f)]
    public void The_lock_of_an_opening_counts_from_its_beginning(float lockSeconds, float stillLocked, float free)
    {
        TestPopup popup = _table.Add("A");
        (popup.lockInteractionOnOpen, popup.openInteractionLockDuration) = (true, lockSeconds);
        popup.Open();
        _table.Run(stillLocked);
        Assert.True(popup.canvasGroup.isLocked);
        // Runs only the remainder, so that the whole time since Open is the value of free.
        _table.Run(free - stillLocked);
        Assert.False(popup.canvasGroup.isLocked);
    }

    /// <summary>Steering by a finger, and much in the camp, waits until no popup comes or goes.</summary>
    [Fact]
    public void A_popup_that_goes_with_its_scene_while_it_is_still_locked_keeps_nobody_waiting()
    {
        TestPopup popup = _table.Add("A");
        popup.lockInteractionOnOpen = true;
        popup.Open();
        _table.Run(0.5f);
        // Growing was over after 0.27 s, so at 0.5 s it is the lock alone that keeps the stack in
        // transition. Destroying the popup has to end that too, as nobody is left to unlock it.
        Assert.True(Stack.IsTransitioning);
        popup.Object.Destroy();
        Assert.False(Stack.IsTransitioning);
    }

    [Fact]
    public void A_popup_that_closes_between_two_others_leaves_both_usable()
    {
        TestPopup below = _table.Add("Below"),
            closing = _table.Add("Closing"),
            above = _table.Add("Above");
        below.Open();
        _table.Run(0.3f);
        closing.Open();
        _table.Run(0.3f);
        closing.Close();
        // Only a part of the closing has played when the third popup opens, so the middle one ends
        // its movement beneath a new top.
        _table.Run(0.05f);
        above.Open();
        _table.Run(0.3f);
        Assert.Same(above, Stack.CurrentOpenPopup);
        // The end of the middle popup must not free this one, which is still covered.
        Assert.True(below.canvasGroup.isLocked);
        above.Close();
        // The top changes as soon as the closing begins, while the taps below are checked only
        // after the movement.
        Assert.Same(below, Stack.CurrentOpenPopup);
        _table.Run(0.3f);
        Assert.False(below.canvasGroup.isLocked);
        Assert.True(PlayWaits);
        closing.Open();
        _table.Run(0.3f);
        Assert.True(closing is { IsOpen: true, canvasGroup.isLocked: false });
    }

    /// <summary>What he has paid for there is still on its way, and he would pay again.</summary>
    [Fact]
    public void A_busy_popup_hears_nobody_whatever_comes_and_goes_above_it()
    {
        TestPopup busy = _table.Add("Busy"),
            above = _table.Add("Above");
        busy.Open();
        _table.Run(0.3f);
        busy.IsBusy = true;
        above.Open();
        _table.Run(0.3f);
        above.Close();
        _table.Run(0.3f);
        // Coming back to the top doesn't unlock a popup that is busy.
        Assert.True(busy.canvasGroup.isLocked);
        above.Open();
        _table.Run(0.3f);
        busy.IsBusy = false;
        // No longer busy, but still covered: the lock has two reasons here and goes only when both
        // are gone.
        Assert.True(busy.canvasGroup.isLocked);
        above.Close();
        _table.Run(0.3f);
        Assert.False(busy.canvasGroup.isLocked);
    }

    [Fact]
    public void A_popup_that_is_opened_while_it_still_closes_opens_anew()
    {
        TestPopup popup = _table.Add("A");
        popup.Open();
        _table.Run(0.3f);
        popup.Close();
        _table.Run(0.1f);
        _table.Told.Clear();
        popup.Open();
        // The interrupted closing is brought to its end first, hence "gone" before "fill". There
        // is no "initialize", since the first opening has done that.
        Assert.Equal(["gone", "fill", "active", "shown"], _table.Told);
        _table.Run(0.5f);
        Assert.True(
            popup is { IsOpen: true, Object: { IsActive: true, LocalScale.X: 1 }, canvasGroup.isLocked: false }
        );
        Assert.True(PlayWaits && !Stack.IsTransitioning);
    }

    [Fact]
    public void A_popup_that_was_forced_away_while_it_closed_opens_again_and_stays()
    {
        TestPopup popup = _table.Add("A");
        popup.Open();
        _table.Run(0.3f);
        popup.Close();
        _table.Run(0.1f);
        Stack.ForceCloseAll();
        Assert.False(PlayWaits || popup.Object.IsActive);
        popup.Open();
        // A whole second is enough for a leftover of the interrupted closing to show itself by
        // hiding the popup again.
        _table.Run(1);
        Assert.True(popup is { IsOpen: true, Object.IsActive: true, canvasGroup.isLocked: false } && PlayWaits);
        popup.Close();
        _table.Run(0.3f);
        Assert.True(popup is { IsOpen: false, Object.IsActive: false } && !PlayWaits);
    }

    [Fact]
    public void Whatever_fails_on_the_way_play_goes_on()
    {
        TestPopup popup = _table.Add("A");
        // Three failures are planted: in the filling, in the closing and in the callback for the
        // last popup closed. Each is logged instead of stopping the opening or closing, which
        // gives the three errors counted at the end.
        popup.Filled = () => throw new InvalidOperationException("no data");
        Stack.OnLastPopupClosed = () => throw new InvalidOperationException("nobody listens");
        popup.Open();
        _table.Run(0.3f);
        Assert.True(popup is { IsOpen: true, canvasGroup.isLocked: false });
        popup.FailsToClose = true;
        popup.Close();
        _table.Run(0.3f);
        Assert.True(popup is { IsOpen: false, Object.IsActive: false });
        Assert.False(PlayWaits || Stack.IsTransitioning || Stack.CurrentOpenPopup is not null);
        Assert.Equal(3, _table.Log.Errors.Count);
    }

    [Fact]
    public void A_popup_that_closes_itself_while_it_opens_is_gone()
    {
        TestPopup filled = _table.Add("A"),
            shown = _table.Add("B");
        // Closes from within the filling, before the popup becomes active, so it must be gone
        // without any time passing.
        filled.Filled = filled.Close;
        filled.Open();
        Assert.False(filled.IsOpen || filled.Object.IsActive || PlayWaits);
        shown.Appeared = shown.Close;
        shown.Open();
        // This one closes after it has appeared, so its closing movement needs time before it is
        // gone.
        _table.Run(0.3f);
        Assert.False(shown.IsOpen || shown.Object.IsActive || PlayWaits);
    }

    [Fact]
    public void Only_a_seen_modal_popup_that_wants_it_makes_play_wait()
    {
        TestPopup floating = _table.Add("Floating"),
            free = _table.Add("Free"),
            modal = _table.Add("Modal");
        // Two ways not to hold up play: one popup isn't modal, the other doesn't ask for a pause.
        // Only the third, left as it comes, sets the clock's scale to 0.
        floating.behavior = PopupBehavior.Floating;
        free.pausesTime = false;
        floating.Open();
        free.Open();
        Assert.False(PlayWaits);
        modal.Open();
        Assert.True(PlayWaits && _table.Game.Clock.Scale == 0);
        _table.Run(0.3f);
        // Hidden from outside, without Close: play goes on and the popup below takes taps again.
        // Switched on again, it holds up play once more and is fully visible at once.
        modal.Object.IsOn = false;
        Assert.False(PlayWaits);
        Assert.False(free.canvasGroup.isLocked);
        modal.Object.IsOn = true;
        Assert.True(PlayWaits && modal.canvasGroup.alpha == 1);
        Stack.CloseSpecificPopup(floating);
        Assert.False(floating.Object.IsActive);
        modal.Object.Destroy();
        Assert.False(PlayWaits);
    }

    [Fact]
    public void A_popup_leaves_a_group_that_belongs_to_one_feature()
    {
        SceneObject normal = new("NormalPopupGroup", _table.Canvas),
            shop = new("ShopPopupGroup", normal);
        TestPopup first = _table.Add("First", shop),
            nested = _table.Add("Nested", first.Object),
            still = _table.Add("Still");
        still.promoteToFrontOnUIManagerStack = false;
        first.Open();
        _table.Run(0.3f);
        nested.Open();
        // Opening lifts the popup out of both its opener and the shop's group into the normal one,
        // so it doesn't vanish or move with either.
        Assert.Same(normal, nested.Object.Parent);
        still.Open();
        // Without promotion a popup stays where it was put.
        Assert.Same(_table.Canvas, still.Object.Parent);
    }

    [Fact]
    public void Random_openings_and_closings_never_leave_play_waiting_for_nothing()
    {
        // A fixed seed makes a failure come back at the same step.
        var chance = new SeededChance(7);
        TestPopup[] popups = [.. Enumerable.Range(0, 5).Select(i => _table.Add($"P{i}"))];
        popups[1].behavior = PopupBehavior.Floating;
        popups[2].animType = PopupAnimType.RectFade;
        popups[3].animType = PopupAnimType.None;
        PopupUI? last = null;
        int dead = 0;
        for (int step = 0; step < 10_000; step++)
        {
            OpenOrCloseSomething(popups[chance.Next(0, popups.Length)], chance);
            _table.Game.Step();
            // Worked out from the objects themselves, not from the manager's stack, so a stack
            // that has lost or kept a popup wrongly shows up here.
            bool isSeen = popups.Any(one => one is { Object.IsActive: true, behavior: PopupBehavior.Modal });
            Assert.True(PlayWaits == isSeen, $"step {step}: play waits: {PlayWaits}, a popup is seen: {isSeen}");
            PopupUI? top = Stack.CurrentOpenPopup;
            // Counts the steps in a row in which the same popup is on top and locked. A new top or
            // an unlocked one starts the count again, so only a popup that stays dead reaches 80.
            dead = top == last && top is { canvasGroup.isLocked: true } ? dead + 1 : 0;
            last = top;
            Assert.True(dead < 80, $"step {step}: {last} takes no taps");
        }
        Stack.CloseAllPopups();
        _table.Run(2);
        Assert.False(PlayWaits || popups.Any(popup => popup.Object.IsActive));
    }

    /// <summary>In most steps nothing happens, so that popups also come to rest.</summary>
    void OpenOrCloseSomething(TestPopup popup, SeededChance chance)
    {
        // Of the 90 equally likely numbers, 0 to 3 open, 4 to 6 close, and 7 and 8 close by way of
        // the manager. 9 and 10 act only one time in four, as they would empty the stack too
        // often. The other 79 do nothing.
        switch (chance.Next(0, 90))
        {
            case < 4:
                popup.Open();
                break;
            case < 7:
                popup.Close();
                break;
            case 7:
                Stack.CloseSpecificPopup(popup);
                break;
            case 8:
                Stack.CloseCurrentPopup();
                break;
            case 9 when chance.Next(0, 4) == 0:
                Stack.ForceCloseAll();
                break;
            case 10 when chance.Next(0, 4) == 0:
                Stack.CloseAllPopups();
                break;
        }
    }

    /// <summary>
    /// Writes its closing into the same list as the answer's callback, which is what makes their
    /// order visible.
    /// </summary>
    sealed class Question : ConfirmPopupUI
    {
        public required List<string> Told { get; init; }

        protected override void OnClose() => Told.Add("OnClose");
    }
}
