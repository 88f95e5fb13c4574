/*
 * Plays the merge screen as a player would, by clicks and passing time, and compares what it shows
 * with the pieces owned. A test gives pieces, opens the screen, lays a base and materials, and
 * presses the merge button. The server can be told to answer late, refuse or lose its answers, to
 * show what the screen does meanwhile. Time matters: a press right after the materials were laid
 * is ignored, so tests let half a second pass first.
 */
using Engine;
using Xunit;
using static EquipmentGame;

/// <summary>The anvil, with the real server.</summary>
public sealed class MergeUITests : IDisposable
{
    /// <summary>Epic rings of S rank.</summary>
    const int Horns = EpicRuby + 3,
        Eye = EpicRuby + 4;

    /// <summary>
    /// Added to an item number, this gives the same piece with one star more: Horns + Star is Horns
    /// with a star.
    /// </summary>
    const int Star = 10;

    readonly EquipmentGame _game = new(scene: "ground");

    GameDriver Driver => _game.Driver;
    SaveLoadDataManager Save => Driver.Find<SaveLoadDataManager>();
    /// <summary>
    /// Any message on the screen counts, whatever it says.
    /// </summary>
    bool IsRefusalTold => Driver.Message.Length > 0;

    public void Dispose() => _game.Dispose();

    [Fact]
    public void Missing_materials_are_seen_as_ghosts_beside_the_piece_that_will_come()
    {
        _game.Give(Ruby, Pearl, Ruby, Ruby);
        MergeUI screen = Open(null);
        Driver.Click(Cell(screen, Ruby));
        Driver.Click(screen.mergeButton);
        Assert.Equal(
            (Ruby, UncommonRuby),
            (screen.anvil.baseSlot.Equipment?.Data.itemID, screen.plan.chosen.Equipment?.Data.itemID)
        );
        // Nothing is laid there yet: the picture is only a translucent hint, and so there is
        // nothing to merge.
        Assert.True(screen.anvil.materialSlot2.iconImage.tint.A < 1);
        Assert.False(screen.topMergeButton.IsActive);
    }

    /// <summary>The player hasn't seen yet what he would merge.</summary>
    [Fact]
    public void A_press_right_after_the_materials_were_laid_merges_nothing()
    {
        MergeUI screen = LayThreeRings();
        // No time runs between laying and pressing, unlike in the other tests.
        Driver.Click(screen.topMergeButton);
        Driver.Run(0.5f);
        Assert.False(screen.resultPanel.IsShown);
    }

    [Fact]
    public void The_result_is_seen_before_the_server_has_answered_and_stays_until_it_has()
    {
        MergeUI screen = LayThreeRings();
        Driver.Run(0.5f);
        Driver.Server.DelaySeconds = 2;
        Driver.Click(screen.topMergeButton);
        // The answer takes 2 seconds, but the panel must be up within 1, with the new piece
        // already in it and the wheel turning.
        Driver.StepUntil(() => screen.resultPanel.IsShown, maxSeconds: 1);
        Driver.Run(0.25f);
        Assert.Equal(
            (true, UncommonRuby),
            (screen.resultPanel.wheel.IsActive, screen.resultPanel.piece.Equipment?.Data.itemID)
        );
        // A tap beside the button must not close the panel while the answer is pending.
        Driver.Tap(new(540, 100));
        Assert.True(screen.resultPanel.IsShown);
        CloseResult(screen);
        Assert.Equal(
            ("UncommonRubyRing | ", false, true),
            (_game.Pieces, screen.resultPanel.IsShown, screen.hint.IsOn)
        );
    }

    [Fact]
    public void A_new_piece_gleams_only_the_first_time_that_it_is_seen()
    {
        MergeUI screen = LayThreeRings();
        Driver.Run(0.5f);
        Driver.Click(screen.topMergeButton);
        CloseResult(screen);
        EquipmentSlotUI made = Cell(screen, UncommonRuby);
        // Both marks must be on now, and both must be off after the piece has been touched.
        Assert.True(made.pinObject.IsOn && made.mergeSuccessFxRoot.Object.IsOn);
        Driver.Run(1);
        Driver.Click(made);
        Driver.Click(made);
        Assert.False(made.pinObject.IsOn || made.mergeSuccessFxRoot.Object.IsOn);
    }

    [Fact]
    public void A_refused_merge_is_hidden_and_all_pieces_lie_there_still()
    {
        MergeUI screen = LayThreeRings();
        string before = _game.Pieces;
        Driver.Server.IsRefusing = true;
        Merge(screen, isDone: false);
        Driver.Server.IsRefusing = false;
        // After a refusal the screen stands as before the press: the same pieces, both materials
        // in place and the button ready for another try.
        Assert.Equal((before, true, 2), (_game.Pieces, screen.topMergeButton.isPressable, Placed(screen)));
        Assert.Equal(_game.Told(), _game.Pieces.Replace(" | ", "", StringComparison.Ordinal));
        // The refusal doesn't lie over the result of the next try.
        Driver.Click(screen.topMergeButton);
        // Checked right after the click: the new try is under way and the old message is already
        // gone.
        Assert.Equal((true, false), (screen.IsMerging, IsRefusalTold));
    }

    /// <summary>Whatever he puts on later would wait with it, and be missing on his other devices.</summary>
    [Fact]
    public void A_merge_whose_answer_was_lost_comes_by_itself_once_the_line_is_back()
    {
        MergeUI screen = LayThreeRings();
        Driver.Server.LostAnswers = 50;
        Merge(screen, isDone: false);
        // A minute without any answer must neither clear the anvil nor lose the materials.
        Driver.Run(60);
        Assert.Equal(2, Placed(screen));
        Driver.Server.LostAnswers = 0;
        // Nobody presses anything here. The merge has to arrive by a repeated attempt of the
        // game's own, and then the anvil empties itself.
        Driver.StepUntil(() => _game.Pieces == "UncommonRubyRing | ", maxSeconds: 60);
        Driver.Run(0.5f);
        Assert.Equal((null, 0, true), (screen.anvil.baseSlot.Equipment, Placed(screen), screen.hint.IsOn));
        Assert.NotNull(Cell(screen, UncommonRuby));
    }

    [Fact]
    public void A_merge_is_shown_even_if_a_listener_fails()
    {
        MergeUI screen = LayThreeRings();
        static void Fail() => throw new InvalidOperationException("no pieces");
        _game.Equipment.OnInventoryChanged += Fail;
        Merge(screen, isDone: true);
        _game.Equipment.OnInventoryChanged -= Fail;
        // RemoveAll proves that the failure was logged, since it must find at least one entry, and
        // takes those entries out of the log.
        Assert.NotEqual(0, Driver.Log.Errors.RemoveAll(static error => error.Contains("no pieces")));
        Assert.Equal(_game.Told(), _game.Pieces.Replace(" | ", "", StringComparison.Ordinal));
    }

    [Fact]
    public void The_least_valuable_materials_are_chosen_and_the_second_moves_up()
    {
        // With a star it takes two plain pieces for the same slot.
        _game.Give(Horns + Star, Horns, EpicRuby, EpicRuby);
        // Relies on the first piece given being the first in the inventory. All tests that open
        // the screen with Inventory[0] need this order.
        MergeUI screen = Open(_game.Equipment.Inventory[0]);
        Driver.Click(Cell(screen, Horns));
        Driver.Click(screen.mergeButton);
        Driver.Click(screen.autoFillButton);
        // Filling up keeps what the player has laid himself and adds only the missing material,
        // the plain ruby.
        Assert.Equal((Horns, EpicRuby), Materials(screen));
        Driver.Run(0.5f);
        // The player is asked first, since one of the materials could have become as good as the base.
        Driver.Click(screen.topMergeButton);
        Driver.Run(0.5f);
        MergeQuestion question = Popups.Get<MergeQuestion>();
        // The price is hidden, since this merge costs no stones.
        Assert.Equal((true, false), (question.IsOpen, question.price.IsActive));
        Driver.Click(question.closeButton);
        Driver.Run(0.5f);
        Driver.Click(screen.anvil.materialSlot1);
        // With the first material taken off, the second moves into its place, so the gap is always
        // behind.
        Assert.Equal((EpicRuby, null), Materials(screen));
        Driver.Click(screen.autoFillButton);
        // The second ruby is taken, not the horns that were just put back.
        Assert.Equal((EpicRuby, EpicRuby), Materials(screen));
    }

    /// <summary>Ninety draws are needed for a sure one.</summary>
    [Theory]
    [InlineData(EpicRuby, new[] { Eye, EpicRuby, EpicRuby }, EpicRuby, true)]
    [InlineData(Horns, new[] { Eye, EpicRuby, EpicRuby }, EpicRuby, false)]
    [InlineData(Horns, new[] { Eye, EpicRuby }, Eye, true)]
    public void A_piece_of_S_rank_is_used_up_last_and_not_without_a_question(
        int main,
        int[] others,
        int second,
        bool isAsked
    )
    {
        _game.Give([main + Star, .. others]);
        MergeUI screen = Open(_game.Equipment.Inventory[0]);
        Driver.Click(screen.autoFillButton);
        Assert.Equal((EpicRuby, second), Materials(screen));
        Driver.Run(0.5f);
        Driver.Click(screen.topMergeButton);
        Driver.Run(0.5f);
        Assert.Equal(isAsked, Popups.Get<MergeQuestion>().IsOpen);
    }

    [Fact]
    public void The_next_rarity_is_asked_for_and_the_server_takes_its_price()
    {
        _game.Give(RareRuby, RareRuby, RareRuby);
        Driver.Ask(_ => ItemManager.GrantRewardAsync(ItemIDType.PhantasmStone, 1, "tryout", null));
        MergeUI screen = Open(_game.Equipment.Inventory[0]);
        Driver.Click(screen.autoFillButton);
        Driver.Run(0.5f);
        // One stone is less than the price of two. The button still works, so that he can see the
        // question, but its text has the colour for what is missing.
        Assert.Equal((true, screen.missing), (screen.topMergeButton.isPressable, screen.topMergeText.color));
        Driver.Click(screen.topMergeButton);
        Driver.Run(0.5f);
        MergeQuestion question = Popups.Get<MergeQuestion>();
        // The question opens, yet can't be confirmed while the stones are short.
        Assert.Equal(
            (true, false, question.missing),
            (question.IsOpen, question.confirmButton.isPressable, question.price.color)
        );
        Driver.Ask(_ => ItemManager.GrantRewardAsync(ItemIDType.PhantasmStone, 2, "tryout", null));
        // With three stones both texts must lose their warning colour while the question stays
        // open. The ?? lets the assertion pass only if both colours are null.
        Assert.Null(question.price.color ?? screen.topMergeText.color);
        Driver.Click(question.confirmButton);
        Driver.StepUntil(() => screen.resultPanel.resultCloseButton.IsActive, maxSeconds: 5);
        // Three stones minus the price of two leave one, read from what the server has saved.
        Assert.Equal(("UniqueRubyRing | ", 1), (_game.Pieces, Save.Server.phantasmStone));
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Whoever_owns_enough_is_told_why_some_of_them_will_not_do(bool isProtected)
    {
        _game.Give(Ruby, Ruby, Ruby);
        // The last of the three is worn or protected, so that the first can be the base and only
        // one is left as material.
        EquipmentInstance held = _game.Equipment.Inventory[2];
        if (isProtected)
            Driver.Ask(_ => _game.Equipment.SetProtectedAsync(held, true));
        else
            _game.Equipment.Equip(held);
        MergeUI screen = Open(_game.Equipment.Inventory[0]);
        Assert.Equal("Equipped and protected pieces can't be used up.", screen.guideText.Value);
        Driver.Click(screen.autoFillButton);
        Assert.Equal(("1 more needed", true), (screen.missingText.Value, screen.missingText.IsActive));
        if (isProtected)
            Driver.Ask(_ => _game.Equipment.SetProtectedAsync(held, false));
        else
            _game.Equipment.Unequip(EquipmentType.Ring);
        // Once the piece is free, the open screen must offer it at once, without being opened
        // again.
        Assert.Equal(
            ("Add 1 more of the same piece and rarity.", true),
            (screen.guideText.Value, screen.autoFillButton.IsActive)
        );
    }

    [Fact]
    public void A_worn_piece_shows_how_much_stronger_it_has_made_him()
    {
        _game.Give(Ruby, Ruby, Ruby).Wear(Ruby);
        // Strength is measured on a hero in the scene, so one has to stand there.
        Driver.Put<Player>("warrior", 3, 3);
        MergeUI screen = Open(_game.Equipment.EquippedItems[EquipmentType.Ring]);
        Driver.Click(screen.autoFillButton);
        Driver.Run(0.5f);
        Driver.Click(screen.topMergeButton);
        Driver.StepUntil(() => screen.resultPanel.resultCloseButton.IsActive, maxSeconds: 5);
        SceneObject growth = Driver.Find<PopupCanvasManager>().powerUpIndicator.Object;
        // The growth may appear only once the result is closed, not behind it.
        Assert.False(growth.IsActive);
        Driver.Click(screen.resultPanel.resultCloseButton);
        Assert.True(growth.IsActive);
    }

    [Fact]
    public void Whoever_closes_the_screen_finds_what_was_made()
    {
        MergeUI screen = LayThreeRings();
        Driver.Run(0.5f);
        Driver.Server.DelaySeconds = 2;
        Driver.Click(screen.topMergeButton);
        // Closing doesn't call the merge back. The answer comes 2 seconds after the press and
        // still has to change the bag.
        screen.Close();
        Driver.Run(4);
        Assert.Equal("UncommonRubyRing | ", _game.Pieces);
        Driver.Server.DelaySeconds = 0;
        // The screen is the same object each time, so whatever the last visit left on it would
        // show here.
        Assert.Same(screen, Open(null));
        Assert.Equal((false, false, 0), (screen.resultPanel.IsShown, screen.IsMerging, Placed(screen)));
        // No three pieces in the bag are alike.
        Driver.Click(screen.alwaysVisibleAutoMergeButton);
        Driver.StepUntil(() => IsRefusalTold, maxSeconds: 5);
    }

    [Fact]
    public void Whoever_opens_it_again_before_the_answer_keeps_what_he_has_laid_there()
    {
        _game.Give(Ruby, Ruby, Ruby, Pearl);
        MergeUI screen = Open(_game.Equipment.Inventory[0]);
        Driver.Click(screen.autoFillButton);
        Driver.Run(0.5f);
        Driver.Server.DelaySeconds = 3;
        Driver.Click(screen.topMergeButton);
        screen.Close();
        Driver.Run(0.5f);
        // He lays a pearl while the rings are still on their way. The late answer may then clear
        // neither that base nor the slots around it, but the new ring must appear in the list.
        Open(_game.Equipment.Inventory.Single(static piece => piece.Data.itemID == Pearl));
        Assert.True(screen.IsMerging);
        Driver.StepUntil(() => !screen.IsMerging, maxSeconds: 10);
        Driver.Run(0.5f);
        Assert.Equal(
            ("CommonPearlEarring UncommonRubyRing | ", Pearl),
            (_game.Pieces, screen.anvil.baseSlot.Equipment?.Data.itemID)
        );
        Assert.NotNull(Cell(screen, UncommonRuby));
    }

    [Fact]
    public void What_came_of_all_merges_is_shown_and_tells_what_it_does()
    {
        _game.Give(UncommonRuby, Ruby, Ruby, Ruby, Pearl).Wear(UncommonRuby);
        Driver.Click(Open(null).alwaysVisibleAutoMergeButton);
        Driver.Run(2);
        var shown = new List<RewardCard>();
        Popups.Get<RewardPopup>().Object.GetAllInChildren(shown);
        // Three plain rings make one new one. The worn ring, although of the same rarity, and the
        // single pearl weren't made now and must not be shown.
        RewardCard made = Assert.Single(shown);
        Assert.Equal("ui/rarity-uncommon", made.Equipment?.rarityImage.picture?.Name);
        // A press on the piece tells all about it, but it can't be put on there.
        Driver.Click(made);
        Driver.Run(0.5f);
        ItemInfoPopup about = Popups.Get<ItemInfoPopup>();
        Assert.Equal(
            (true, made.itemName?.Value, true, false),
            (about.IsOpen, about.itemNameText.Value, about.stats[0].IsActive, about.equipButton.IsActive)
        );
    }

    [Fact]
    public void Whoever_merges_all_at_once_reads_that_rare_ones_are_left_to_him()
    {
        _game.Give(Ruby, Ruby, Ruby, RareRuby, RareRuby, RareRuby);
        Driver.Click(Open(null).alwaysVisibleAutoMergeButton);
        Driver.Run(2);
        // The hint about the rare ones waits until the popup is closed.
        Assert.Equal("", Driver.Message);
        Driver.Click(Popups.Get<RewardPopup>().confirmButton);
        Driver.Run(1);
        Assert.Equal(Game.Of<Texts>().Get("merge.rest"), Driver.Message);
    }

    /// <summary>Three rare ones lie there, and the player could merge them by hand.</summary>
    [Fact]
    public void Whoever_merges_all_at_once_reads_in_each_language_which_pieces_that_takes()
    {
        const int Beginning = 5;
        _game.Give(RareRuby, RareRuby, RareRuby);
        MergeUI screen = Open(null);
        Texts texts = Game.Of<Texts>();
        foreach (string language in texts.Languages)
        {
            texts.Language = language;
            Driver.Click(screen.alwaysVisibleAutoMergeButton);
            Driver.StepUntil(() => IsRefusalTold, maxSeconds: 5);
            // Its end may be bent.
            string rarity = texts.Get("rarity.Uncommon");
            Assert.Contains(
                rarity[..Math.Min(Beginning, rarity.Length)],
                Driver.Message,
                StringComparison.OrdinalIgnoreCase
            );
            // The old message must be gone first, or the next round would read it in the wrong
            // language.
            Driver.StepUntil(() => !IsRefusalTold, maxSeconds: 10);
        }
    }

    /// <summary>The common pieces are merged first, and what comes of them is merged again.</summary>
    [Fact]
    public void What_was_made_is_shown_even_if_the_server_refuses_the_rest()
    {
        _game.Give([.. Enumerable.Repeat(Ruby, 9)]);
        MergeUI screen = Open(null);
        Driver.Server.DelaySeconds = 1;
        Driver.Click(screen.alwaysVisibleAutoMergeButton);
        // Nine rings become three, which would become one. The delay of a second leaves time to
        // start refusing after the first answer and before the second.
        Driver.StepUntil(() => _game.Equipment.Inventory.Count == 3, maxSeconds: 5);
        Driver.Server.IsRefusing = true;
        Driver.StepUntil(() => IsRefusalTold, maxSeconds: 5);
        Driver.Run(2);
        var shown = new List<RewardCard>();
        Popups.Get<RewardPopup>().Object.GetAllInChildren(shown);
        // The three equal rings of the first round share one card.
        Assert.Equal("ui/rarity-uncommon", Assert.Single(shown).Equipment?.rarityImage.picture?.Name);
        // The rest isn't only rare.
        Driver.Click(Popups.Get<RewardPopup>().confirmButton);
        Driver.Run(1);
        // Uncommon rings are left over too, so the hint that only rare ones remain would be
        // untrue.
        Assert.NotEqual(Game.Of<Texts>().Get("merge.rest"), Driver.Message);
    }

    [Fact]
    public void What_a_merge_would_make_tells_what_it_does_and_cannot_be_put_on()
    {
        _game.Give(Ruby, Ruby, Ruby);
        Driver.Click(Open(_game.Equipment.Inventory[0]).plan.chosen);
        Driver.Run(0.5f);
        ItemInfoPopup about = Popups.Get<ItemInfoPopup>();
        Assert.Equal((true, false), (about.IsOpen, about.equipButton.IsActive));
    }

    [Fact]
    public void A_piece_that_is_gone_is_no_base()
    {
        _game.Give(Ruby);
        EquipmentInstance ring = _game.Equipment.Inventory[0];
        Driver.Ask(async _ =>
        {
            // The test keeps its reference to the ring, as a screen might, while the inventory no
            // longer has it.
            _game.Equipment.RemoveEquipment(ring);
            await Task.Yield();
        });
        Driver.StepUntil(() => _game.Equipment.Inventory.Count == 0, maxSeconds: 5);
        Assert.Null(Open(ring).anvil.baseSlot.Equipment);
    }

    /// <summary>
    /// Half a second passes before the screen is returned. With null no base is chosen.
    /// </summary>
    MergeUI Open(EquipmentInstance? piece)
    {
        Driver.Find<PopupCanvasManager>().OpenMergeUI(piece);
        Driver.Run(0.5f);
        return Popups.Get<MergeUI>();
    }

    /// <summary>
    /// Returns without letting time pass, so a caller must run about half a second before a press
    /// on the merge button counts.
    /// </summary>
    MergeUI LayThreeRings()
    {
        _game.Give(Ruby, Ruby, Ruby);
        MergeUI screen = Open(_game.Equipment.Inventory[0]);
        Driver.Click(screen.autoFillButton);
        return screen;
    }

    /// <summary>
    /// The button becomes active only when the server has answered, which may take up to 5 seconds
    /// here.
    /// </summary>
    void CloseResult(MergeUI screen)
    {
        Driver.StepUntil(() => screen.resultPanel.resultCloseButton.IsActive, maxSeconds: 5);
        Driver.Click(screen.resultPanel.resultCloseButton);
    }

    /// <summary>
    /// Expects exactly one of two ends: the result is shown, or a message tells of the refusal,
    /// never both or neither.
    /// </summary>
    void Merge(MergeUI screen, bool isDone)
    {
        Driver.Run(0.5f);
        Driver.Click(screen.topMergeButton);
        Driver.StepUntil(() => !screen.IsMerging, maxSeconds: 60);
        Driver.Run(1);
        Assert.Equal((isDone, !isDone), (screen.resultPanel.IsShown, IsRefusalTold));
    }

    /// <summary>
    /// Counts the two materials only; the base isn't included.
    /// </summary>
    static int Placed(MergeUI screen) =>
        new[] { screen.anvil.materialSlot1, screen.anvil.materialSlot2 }.Count(static slot =>
            slot.Equipment is not null
        );

    /// <summary>
    /// Looks through the first 20 cells and throws if none holds the piece, so calling it is
    /// already a check.
    /// </summary>
    EquipmentSlotUI Cell(MergeUI screen, int piece) =>
        Enumerable
            .Range(0, 20)
            .Select(number => Driver.RowOf<EquipmentSlotUI>(screen.slotContainer, number))
            .First(cell => cell.Equipment?.Data.itemID == piece);

    static (int?, int?) Materials(MergeUI screen) =>
        (screen.anvil.materialSlot1.Equipment?.Data.itemID, screen.anvil.materialSlot2.Equipment?.Data.itemID);
}
