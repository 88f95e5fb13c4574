/*
 * Drives the camp with taps, drags, mouse moves and keys, and checks where the hero walks, which
 * popup opens and which signs appear. The constructor starts the game and waits for the camp, and
 * the tests then work through the small lookups Play, Hero, Cell and Opened, which ask the running
 * game anew at each use. PlaceOf turns a thing of the world into a point on the canvas, Signs and
 * Names read the messages on show, and ShowPanel marks lessons as done for tests that need the
 * buttons around the camp. Time passes only through the driver, so an input is followed by Run or
 * StepUntil before its effect is checked.
 */
using System.Numerics;
using Engine;
using Xunit;

public sealed class CampPressesTests : IDisposable
{
    /// <summary>A click on the fire meets its flames, which rise out of its cell.</summary>
    const float FlamesAboveFire = 0.55f;

    /// <summary>
    /// xUnit builds a new instance of the class for each test case, so each has a game of its own,
    /// which Dispose ends.
    /// </summary>
    readonly GameDriver _driver = GameDriver.Start("1.Game");

    public CampPressesTests() => _driver.WaitForCamp();

    GameManager Play => _driver.Find<GameManager>();
    Player Hero => Play.ActivePlayer;
    /// <summary>
    /// Read again at each use. Tests that look for movement keep an earlier value in a local and
    /// compare it with this one.
    /// </summary>
    Vector2Int Cell => Hero.ThisGrid.pos;
    /// <summary>
    /// Null while no popup is open, which is what tests expect where an input must do nothing.
    /// </summary>
    PopupUI? Opened => _driver.Find<UIManager>().CurrentOpenPopup;

    public void Dispose() => _driver.Dispose();

    [Fact]
    public void A_click_on_a_thing_leads_to_it_and_opens_its_screen()
    {
        foreach (
            (GridFeature thing, float up, Type screen) in new (GridFeature, float, Type)[]
            {
                (_driver.Find<CookPot>(), 0, typeof(SatietyChargePopupUI)),
                (_driver.Find<CampFire>(), FlamesAboveFire, typeof(CharacterSelectPopupUI)),
            }
        )
        {
            _driver.Tap(PlaceOf(thing, up));
            // The six seconds cover both the walk to the thing and the opening of its popup.
            _driver.StepUntil(() => Opened is not null, 6);
            Assert.Equal(screen, Opened.GetType());
            // One step away in a straight line: a diagonal neighbour would have the distance 2.
            Assert.Equal(1, GridRepository.Instance.GetManhattanDistance(Hero.ThisGrid, thing.ThisGrid));
            // In the cell below the thing he would stand in front of it and hide it.
            Assert.NotEqual(GridRepository.Instance.GetUnderGrid(thing.ThisGrid), Hero.ThisGrid);
            // The second thing is tapped only when the first popup is gone and play is no longer
            // paused. He sets out for it from where the first walk ended.
            Opened.Close();
            _driver.StepUntil(() => Opened is null && !Play.InGamePlayPauseCheck(), 3);
        }
    }

    /// <summary>A newcomer tries whatever stands around.</summary>
    [Fact]
    public void A_click_on_the_tent_is_answered()
    {
        Sturdy tent = _driver.FindAll<Sturdy>().First(static one => one.Object.Name == "Tent");
        _driver.Tap(PlaceOf(tent.Object.Need<GridFeature>(), 0));
        // The tent answers with a tilt of its sprite, so any angle other than zero will do, but it
        // must come within half a second.
        _driver.StepUntil(() => tent.Object.GetInChildren<Sprite>().Object.LocalAngle != 0, maxSeconds: 0.5f);
        // The message has to carry the scenery text and belong to the tent, not to something else
        // nearby.
        Assert.Contains(_driver.FindAll<InGameMessageView>(), view =>
            view.Says(Game.Of<Texts>().Get("UI_Scenery"), tent.Object)
        );
    }

    [Fact]
    public void A_swipe_over_a_thing_is_not_meant_for_it()
    {
        Vector2Int from = Cell;
        foreach (
            Vector2 place in new[]
            {
                PlaceOf(_driver.Find<CookPot>(), 0),
                PlaceOf(_driver.Find<CampFire>(), FlamesAboveFire),
            }
        )
        {
            // The finger goes down on the thing and comes up 60 canvas units further on, which
            // makes it a swipe and not a tap.
            _driver.Drag(place, place + new Vector2(0, 60));
            _driver.Run(1);
            // Cell and popup are compared together: he has neither moved nor opened anything.
            Assert.Equal((from, null), (Cell, Opened));
        }
    }

    [Fact]
    public void A_key_stops_him_on_his_way_to_a_thing()
    {
        foreach (GridFeature thing in new GridFeature[] { _driver.Find<CookPot>(), _driver.Find<CampFire>() })
        {
            // In the second pass this is the cell where the key stopped him in the first.
            Vector2Int from = Cell;
            _driver.Tap(PlaceOf(thing, 0));
            // The key must meet him while he walks, so the test first waits until he has left his
            // cell.
            _driver.StepUntil(() => Cell != from, 1);
            _driver.Press(Key.S);
            // Half a second lets the steps under way come to an end. The cell read after it must
            // then hold for two more seconds, or the old goal would still be pulling him.
            _driver.Run(0.5f);
            Vector2Int stopped = Cell;
            _driver.Run(2);
            Assert.Equal((stopped, null), (Cell, Opened));
        }
    }

    [Fact]
    public void A_click_on_the_altar_of_the_board_opens_it_or_is_told_there_why_not()
    {
        BingoRearrangeAltar altar = _driver.Find<BingoRearrangeAltar>();
        string why = Game.Of<Texts>().Get("board.nothing");
        _driver.Tap(PlaceOf(altar, 0));
        // With nothing on the board, the altar answers with this text and not with its popup.
        _driver.StepUntil(() => Signs().Exists(sign => sign.Value == why), 6);
        // He stands beside the pot, too, whose name once lay over the answer.
        _driver.Run(0.6f);
        // The whole list is compared, so a name that shows beside the answer fails the test as
        // well.
        Assert.Equal([why], Signs().Select(static sign => sign.Value));
        _driver.Run(3);
        // Once the answer has had its time, the names of things nearby have to be back.
        Assert.NotEmpty(Names());

        // One blessing on the board is all that changes before the same tap, and now the popup
        // opens.
        _driver.Lay(0, new(_driver.Content.All<Bless>().First(), 1));
        _driver.Tap(PlaceOf(altar, 0));
        _driver.StepUntil(() => Opened is BlessRearrangePopup, 3);
    }

    [Fact]
    public void A_click_on_the_ground_leads_there()
    {
        // Range(-3, 7) gives -3 to 3, and the filter leaves -3, -2, 2 and 3. The leftmost free
        // cell wins; cells that don't exist fail the pattern, and First throws if none is left.
        Grid goal = Enumerable
            .Range(-3, 7)
            .Select(x => GridRepository.Instance.GetGridAt(Cell.x + x, Cell.y))
            .First(cell => cell is { IsFree: true } && Math.Abs(cell.x - Cell.x) > 1);
        _driver.Tap(_driver.Find<Camera>().ToCanvas(new(goal.x, goal.y)), finger: InputEvent.Mouse);
        _driver.StepUntil(() => Hero.ThisGrid == goal, 4);
    }

    /// <summary>He stands before the pot, and his words lie over its rim.</summary>
    [Theory]
    [InlineData(InputEvent.Mouse)]
    [InlineData(1)]
    public void A_click_on_words_closes_them_and_uses_nothing_behind_them(int finger)
    {
        CookPot pot = _driver.Find<CookPot>();
        // He is put into the cell below the pot, so that his speech bubble reaches up to it.
        Hero.TeleportToGrid(GridRepository.Instance.GetUnderGrid(pot.ThisGrid));
        _driver.Run(1);
        WorldSpaceCanvasRoot bubbles = _driver.Find<WorldSpaceCanvasRoot>();
        bubbles.ShowSpeechBubble(Hero.Object, "x");
        _driver.Run(0.1f);
        Area words = bubbles.CurrentSpeechBubble.bubbleRoot.AreaOnCanvas;
        // Clamping gives the point of the words that is nearest to the middle of the pot. The tap
        // is thus sure to hit the words, and lies as close to the pot as they allow.
        Vector2 place = Vector2.Clamp(PlaceOf(pot, 0), words.Least, words.Most);
        _driver.Tap(place, finger: finger);
        _driver.Run(1);
        // The first tap is spent on the words alone.
        Assert.Equal((false, null), (bubbles.HasActiveSpeechBubble, Opened));
        // The same point reaches the pot now that no words cover it, which shows that the first
        // tap was held back by them.
        _driver.Tap(place, finger: finger);
        _driver.StepUntil(() => Opened is SatietyChargePopupUI, 3);
    }

    [Fact]
    public void Who_bumps_into_the_pot_on_his_way_reads_its_name_and_who_stands_there_eats()
    {
        CookPot pot = _driver.Find<CookPot>();
        Game.Of<Texts>().Language = Texts.English;
        Assert.Empty(Names());
        // He starts two cells to the left of the pot, so the first D is a step and the second one
        // a bump.
        Hero.thisController.Use(GridRepository.Instance.GetGridAt(pot.ThisGrid.pos + new Vector2Int(-2, 0)));
        _driver.StepUntil(() => Cell == pot.ThisGrid.pos + new Vector2Int(-2, 0), 6);
        _driver.Run(1);
        _driver.Press(Key.D);
        _driver.Run(0.3f);
        _driver.Press(Key.D);
        _driver.Run(0.4f);
        // With the pot at x = 5 he started at 3, came to 4 with the first D and stays there with
        // the second.
        Assert.Equal((pot.ThisGrid.pos + new Vector2Int(-1, 0), null), (Cell, Opened));
        Assert.Equal(["Cauldron"], Names());
        _driver.Run(0.5f);
        // The half second before this press parts it from the walk. The same key that only showed
        // the name now opens the popup.
        _driver.Press(Key.D);
        _driver.StepUntil(() => Opened is SatietyChargePopupUI, 1);
    }

    [Fact]
    public void A_name_makes_way_for_the_face_of_who_reads_it()
    {
        Game.Of<Texts>().Language = Texts.English;
        foreach (
            (GridFeature thing, string name, int side) in new (GridFeature, string, int)[]
            {
                (_driver.Find<BingoRearrangeAltar>(), "Rearrange blessings", 1),
                (_driver.Find<BingoRearrangeAltar>(), "Rearrange blessings", -1),
                // Below it is the wall.
                (_driver.Find<Alter>(), "Blessing statue", 1),
            }
        )
        {
            // A side of 1 is the cell above the thing, -1 the one below.
            Grid place = GridRepository.Instance.GetGridAt(thing.ThisGrid.pos + new Vector2Int(0, side));
            Hero.thisController.Use(place);
            _driver.StepUntil(() => Hero.ThisGrid == place, 6);
            _driver.Run(1);
            // Single also demands that the name shows exactly once.
            float height = Signs().Single(sign => sign.Value == name).Object.Position.Y - thing.Object.Position.Y;
            // The name lies on the side away from him: when he stands above (1), its height is
            // negative (-1).
            Assert.Equal(-side, Math.Sign(height));
        }
    }

    [Fact]
    public void After_Tab_the_arrows_go_from_door_to_door_and_the_left_hand_walks()
    {
        KeyCursor keys = _driver.Find<KeyCursor>();
        CampPanelController panel = ShowPanel();
        // A pin marks that something waits behind this door, and Tab is expected to begin at a
        // door with a pin.
        panel.SetPinVisible(CampPinTarget.Post, true);
        _driver.Run(0.5f);
        Vector2Int from = Cell;
        _driver.Press(Key.Tab);
        Touchable first = keys.At!;
        // Something waits there.
        Assert.True(first.Object.Need<FixedCanvasButtonBehaviour>().IsPinVisible);
        _driver.Press(Key.Up);
        _driver.Run(0.5f);
        Assert.NotNull(keys.At);
        Assert.NotEqual(first, keys.At);
        // Up has moved the cursor from one door to another, and the hero must not have taken it as
        // a step.
        Assert.Equal(from, Cell);
        Touchable second = keys.At;
        _driver.Press(Key.Escape);
        // Escape lets go of the door without pressing it and opens no other popup.
        Assert.Equal((null, null), (keys.At, Opened));
        // He goes on where he was.
        _driver.Press(Key.Tab);
        Assert.Equal(second, keys.At);
        // W belongs to the walking hand: it takes the cursor away and moves him in the same press.
        _driver.Press(Key.W);
        _driver.Run(0.5f);
        Assert.Null(keys.At);
        Assert.NotEqual(from, Cell);
    }

    [Theory]
    [InlineData(540, 960)]
    [InlineData(1024, 768)]
    [InlineData(1280, 720)]
    public void Tab_comes_to_each_button_around_the_camp_first_on_the_left_and_then_on_the_right(int width, int height)
    {
        // The window is set before the panel is shown, so that the buttons are laid out for this
        // shape.
        _driver.Game.Screens.Window = new CanvasFit(width, height).Window;
        CampPanelController panel = ShowPanel();
        _driver.Run(0.5f);
        // Whoever walks there with keys is told once which one leads to the buttons.
        _driver.Press(Key.A);
        _driver.Run(0.3f);
        Assert.Equal(Game.Of<Texts>().Get("camp.keys"), _driver.Message);
        // Collected from the panel itself, so a new door is tested without being named here.
        var doors = new List<FixedCanvasButtonBehaviour>();
        panel.Object.GetAllInChildren(doors);
        // Some guests of a tall window wait in the drawer.
        doors.RemoveAll(static door => !door.Button.IsInReach);
        Area message = PopupCanvasManager.Instance.messages.systemMessageUIType2.Object.Get<Box>().AreaOnCanvas;
        // The hint about the keys must not lie over a button.
        Assert.DoesNotContain(doors, door => ElementsInReach.AreaOf(door.Button).Touches(message));
        _driver.Run(6);
        var seen = new List<Touchable>();
        KeyCursor keys = _driver.Find<KeyCursor>();
        // The tour ends when Tab leaves the buttons or comes back to one that was seen, so a
        // closed circle can't keep it running.
        for (_driver.Press(Key.Tab); keys.At is { } at && !seen.Contains(at); _driver.Press(Key.Tab))
            seen.Add(at);
        // Only missing doors count; Tab may come to other elements too.
        Assert.Empty(doors.Select(static door => door.Button).Except(seen.OfType<Button>()));
        // True stands for the right half of the canvas, judged by the middle of the element.
        bool[] areRight = [.. seen.Select(static one => ElementsInReach.AreaOf(one).Middle.X > CanvasFit.Width / 2)];
        // It begins in the midst of one side.
        Assert.True(areRight.Zip(areRight.Skip(1)).Count(static two => two.First != two.Second) <= 2);
    }

    /// <summary>A player who opens the quests by their door has come for the rewards that wait there.</summary>
    [Fact]
    public void Quests_that_were_opened_by_their_door_begin_at_what_can_be_claimed()
    {
        CampPanelController panel = ShowPanel();
        _driver.Run(0.5f);
        KeyCursor keys = _driver.Find<KeyCursor>();
        // Forty presses are the limit. If the door isn't reached by then, Enter doesn't press it
        // and the wait for the quests fails.
        for (int steps = 0; steps < 40 && keys.At != panel.questBtn.Button; steps++)
            _driver.Press(Key.Tab);
        _driver.Press(Key.Enter);
        _driver.StepUntil(() => Opened is DailyQuestPopupUI, 1);
        // Set by hand, so the test doesn't depend on a quest that is really finished.
        _driver.Find<DailyQuestUIController>().claimAllButton.isPressable = true;
        _driver.Run(1);
        // The claim button is offered to the keys without any key having been pressed in the
        // popup.
        Assert.Equal(_driver.Find<DailyQuestUIController>().claimAllButton, keys.Offered);
    }

    /// <summary>The frame isn't there yet, and the button only gives.</summary>
    [Fact]
    public void Whoever_puts_the_mouse_down_claims_with_his_first_key()
    {
        // Opened by pointer this time, so the keyboard has not been used before Enter.
        _driver.Click(ShowPanel().questBtn.Button);
        _driver.StepUntil(() => Opened is DailyQuestPopupUI, 1);
        Button claim = _driver.Find<DailyQuestUIController>().claimAllButton;
        claim.isPressable = true;
        int claims = 0;
        // Counts the presses that the button acts on.
        claim.Authored += () => claims++;
        _driver.Run(1);
        _driver.Press(Key.Enter);
        // Exactly one claim, and Enter must not have closed the quests either.
        Assert.Equal((1, true), (claims, Opened is DailyQuestPopupUI));
    }

    [Fact]
    public void What_the_mouse_points_at_tells_its_name()
    {
        Game.Of<Texts>().Language = Texts.English;
        foreach (
            (GridFeature thing, string name) in new (GridFeature, string)[]
            {
                (_driver.Find<BingoRearrangeAltar>(), "Rearrange blessings"),
                (_driver.Find<Alter>(), "Blessing statue"),
            }
        )
        {
            // The mouse is only moved, never pressed, and he stays where he is.
            _driver.MoveFinger(InputEvent.Mouse, PlaceOf(thing, 0));
            _driver.Run(0.2f);
            Assert.Equal([name], Names());
        }
        // Three units above the statue the pointer has left it, and the name has to go.
        _driver.MoveFinger(InputEvent.Mouse, PlaceOf(_driver.Find<Alter>(), 3));
        _driver.Run(1);
        Assert.Empty(Names());
    }

    /// <summary>Zeriz looks like a trader, but it is the quests that she opens.</summary>
    [Theory]
    [InlineData(Key.D, false)]
    [InlineData(Key.Space, true)]
    public void Keys_begin_at_what_Zeriz_has_to_give_and_who_runs_into_her_rests_first(Key key, bool speaks)
    {
        SaveLoadDataManager.Instance.Server.deathTutorialDone = true;
        Npc_Zeriz zeriz = _driver.Find<Npc_Zeriz>();
        // The cell to her left, so that D runs into her while Space speaks to her.
        Hero.thisController.Use(GridRepository.Instance.GetGridAt(zeriz.ThisGrid.pos + new Vector2Int(-1, 0)));
        _driver.StepUntil(() => Cell == zeriz.ThisGrid.pos + new Vector2Int(-1, 0), 6);
        _driver.Run(1);
        _driver.Press(key);
        _driver.StepUntil(() => Opened is DailyQuestPopupUI, 1);
        _driver.Run(0.3f);
        // Who ran into her has pressed a key that wasn't meant for the screen, so it is locked for a moment longer.
        Assert.Equal(!speaks, Opened.canvasGroup.isLocked);
        Button claim = _driver.Find<DailyQuestUIController>().claimAllButton;
        claim.isPressable = true;
        // Together with the wait above, 0.9 seconds have passed since the popup opened. By then
        // the lock is gone for both keys.
        _driver.Run(0.6f);
        Assert.Equal((false, claim), (Opened.canvasGroup.isLocked, _driver.Find<KeyCursor>().Offered));
    }

    [Fact]
    public void From_his_bed_a_click_brings_him_to_Hazel()
    {
        Play.Waking.Come(hasFallen: true);
        // He can be tapped about only when nothing pauses play, no lesson runs and he is able to
        // act.
        _driver.StepUntil(
            () =>
                !Play.InGamePlayPauseCheck()
                && !_driver.Find<TutorialManager>().IsRunningSequence
                && Hero.IsActionEnable(),
            10
        );
        _driver.Tap(PlaceOf(_driver.Find<Npc_Hazel>(), 0.5f));
        _driver.StepUntil(() => Opened is KarmaShopPopup, 6);
    }

    /// <summary>At once, and not only when he has walked to it.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_click_on_the_shut_portal_or_the_way_there_lets_Hazel_call_him(bool walks)
    {
        SaveLoadDataManager.Instance.Server.deathTutorialDone = true;
        // Points that are left to spend keep the portal shut, which the last check confirms.
        SaveLoadDataManager.Instance.Runtime.karmaLevelPoints = 5;
        Play.Waking.Come(hasFallen: true);
        _driver.StepUntil(() => !Play.InGamePlayPauseCheck(), 10);
        KarmaShopPortal gate = _driver.Find<KarmaShopPortal>();
        // Either he walks up until he stands next to the portal, or it is tapped from his bed.
        if (walks)
            while (GridRepository.Instance.GetManhattanDistance(Hero.ThisGrid, gate.ThisGrid) > 1)
                Walk();
        else
            _driver.Tap(_driver.Find<Camera>().ToCanvas(gate.Object.Position));
        // A tenth of a second is too short for a walk, so her words must come from the tap itself.
        _driver.Run(0.1f);
        SpeechBubbleUI words = _driver.Find<SpeechBubbleUI>();
        Assert.Equal((false, true, _driver.Find<Npc_Hazel>().Object), (gate.IsOpen, words.IsOpen, words.Speaker));

        // Waits for each step to change his cell, so a press isn't lost while he still moves. A
        // blocked way ends in a failed wait.
        void Walk()
        {
            Vector2Int from = Cell;
            _driver.Press(Key.W);
            _driver.StepUntil(() => Cell != from, 2);
        }
    }

    [Fact]
    public void Neither_in_a_run_nor_where_a_lesson_locks_the_way_does_a_click_lead_anywhere()
    {
        CampFire fire = _driver.Find<CampFire>();
        Vector2Int from = Cell;
        // First refusal: the state alone is changed, while he still stands in the camp.
        Play.SetState(GameManager.GameState.InRun);
        Click();
        Play.SetState(GameManager.GameState.Camp);
        // Second refusal: the keys are restricted as in a lesson. Passing null twice lifts it
        // again.
        Hero.thisController.SetInputRestriction(Direction.Common, null);
        Click();
        Hero.thisController.SetInputRestriction(null, null);
        _driver.Run(1);
        Assert.Equal((from, null), (Cell, Opened));
        // The same click works now, so the two before were refused for the state and the lock and
        // not because they missed.
        Click();
        Assert.NotEqual(from, Cell);

        // Runs for a second after the tap, so that a walk begun by mistake would show in the cell.
        void Click()
        {
            _driver.Tap(PlaceOf(fire, 0));
            _driver.Run(1);
        }
    }

    /// <summary>All lessons of the camp are over, so it has its doors.</summary>
    CampPanelController ShowPanel()
    {
        // Both flags must be set before the refresh, which decides from the save what is visible.
        SaveLoadDataManager.Instance.Server.deathTutorialDone = true;
        SaveLoadDataManager.Instance.Server.campWakeUpTutorialDone = true;
        CampPanelController panel = _driver.Find<CampPanelController>();
        panel.RefreshCampPanelVisibility();
        return panel;
    }

    /// <summary>
    /// Measured in units of the world before the camera converts it, so the shift fits any window.
    /// </summary>
    Vector2 PlaceOf(GridFeature thing, float up) =>
        _driver.Find<Camera>().ToCanvas(thing.Object.Position + new Vector2(0, up));

    /// <summary>
    /// Names of things are the signs that stay; answers that pass by are left out.
    /// </summary>
    List<string> Names() => [.. Signs().Where(static sign => sign.IsPersistent).Select(static sign => sign.Value)];

    List<InGameMessageView> Signs() => _driver.FindAll<InGameMessageView>();
}
