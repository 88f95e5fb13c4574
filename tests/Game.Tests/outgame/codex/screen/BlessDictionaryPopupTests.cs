/*
 * Plays through the codex popup and the queue, save and backend behind it. Stories are claimed and
 * paid by the server, while progress and discoveries live in the local save too, and several tests
 * make the two sides disagree on purpose. BreakThrough brings both sides to the same state,
 * whereas Reach changes only the device. Open shows the book and lets a second pass, after which
 * Row gives the first story in its list.
 */
using Engine;
using OutGame.Auth;
using OutGame.Backend;
using Xunit;

/// <summary>The book of heroes and blessings in the camp, with the real server.</summary>
public sealed class BlessDictionaryPopupTests : IDisposable
{
    readonly GameDriver _driver;
    readonly SaveLoadDataManager _save;

    public BlessDictionaryPopupTests()
    {
        // The gifts are fragments of two heroes. BreakThrough collects them before it asks the
        // server to raise these heroes.
        _driver = GameDriver.Start(
            "ground",
            server: WelcomeGifts.Server(
                new() { item = ItemIDType.FragmentBronik, count = 10 },
                new() { item = ItemIDType.FragmentBelfa, count = 10 }
            )
        );
        _save = _driver.Find<SaveLoadDataManager>();
        _driver.SignIn();
    }

    public void Dispose() => _driver.Dispose();

    [Fact]
    public void A_story_is_claimed_once_and_can_be_read()
    {
        BreakThrough();
        int gems = _save.Server.starGem;
        BlessDictionaryPopupUI book = Open();
        // The id is kept, because the first row may hold another story once the book has been
        // opened again.
        string story = Row(book).Entry.id;
        _driver.Click(Row(book).claim);
        _driver.StepUntil(() => _save.IsHeroDictionaryCompleted(story), maxSeconds: 5);
        // The first story pays 50 gems, and its text counts as unread until it is opened.
        Assert.Equal((gems + 50, true), (_save.Server.starGem, CodexNews.HasUnreadHeroDictionaryStory()));
        // The fire leaps up before the gems are shown, and only once.
        CodexPicture picture = Row(book).stage;
        Assert.True(picture.flare.Object.IsOn && UIManager.Instance.CurrentOpenPopup == book);
        // Another popup takes the place of the book within a second, and the flare must be out by
        // then.
        _driver.StepUntil(() => UIManager.Instance.CurrentOpenPopup != book, maxSeconds: 1);
        Assert.False(picture.flare.Object.IsOn);
        // Another story can be claimed, too. The first one stays under the finger until the book is opened again.
        Assert.Equal(story, Row(book).Entry.id);
        Assert.True(_driver.RowOf<HeroDictionarySlotUI>(book.heroPage.rows, 1).claim.IsActive);
        // The rows are sorted anew only when the book opens. After closing and opening it, the
        // claimed story has left the first place.
        book.Close();
        _driver.Run(0.5f);
        Assert.NotEqual(story, Row(Open()).Entry.id);
    }

    [Fact]
    public void A_tab_shrinks_while_it_is_pressed()
    {
        Button tab = Open().blessTab.button;
        _driver.Touch(1, _driver.PlaceOf(tab));
        _driver.Run(0.1f);
        // The pressed tab has 95 percent of its size, and lifting the finger brings it back to
        // exactly 1.
        Assert.Equal(0.95f, tab.Object.LocalScale.X, 3);
        _driver.Lift(1, _driver.PlaceOf(tab));
        _driver.Run(0.3f);
        Assert.Equal(1, tab.Object.LocalScale.X);
    }

    [Fact]
    public void An_older_claim_takes_no_celebration_away()
    {
        BreakThrough();
        BlessDictionaryPopupUI book = Open();
        HeroDictionaryEntry story = Row(book).Entry;
        book.Close();
        _driver.Run(0.5f);
        HeroClaims claims = Game.Own<HeroClaims>();
        // The claim is made without the page, so nothing has yet used up the celebration that it
        // allows.
        Task claim = claims.Take(story);
        _driver.StepUntil(() => claim.IsCompleted, maxSeconds: 5);
        // This claim comes from the queue, and nobody waits for its answer.
        string key = "hero_dictionary_reward_" + story.id;
        // The item has the key and payload of the claim that was just answered, so the server is
        // asked for the same reward again.
        var older = new QueueItem
        {
            uid = AuthRuntimeContext.Uid,
            idempotencyKey = key,
            type = QueueItemType.HeroDictionaryClaim,
            payloadJson = Game.Own<WireJson>()
                .Write(new DurableOutboundQueue.HeroDictionaryClaimPayload { achievementId = story.id }),
        };
        int told = 0;
        // The event shows that the queue has got its answer. Without waiting for it, the check
        // below could run before the older claim has had any effect.
        DurableOutboundQueue.OnHeroDictionaryClaimSucceeded += (_, _, _) => told++;
        Assert.True(_driver.Ask(_ => DurableOutboundQueue.TryEnqueuePersisted(older)));
        _driver.Ask(_ => DurableOutboundQueue.TryFlushAsync(older.uid));
        _driver.StepUntil(() => told == 1, maxSeconds: 5);
        // The celebration can begin once for the claim that was awaited. The answer from the queue
        // neither takes it away nor adds a second one.
        Assert.True(claims.TryBeginCelebration(story));
        Assert.False(claims.TryBeginCelebration(story));
    }

    /// <summary>The device believes that the heroes have come further than the server knows.</summary>
    [Fact]
    public void A_refused_claim_ends_and_pays_nothing()
    {
        // Only the save is changed, without BreakThrough, so the book offers a story that the
        // server will refuse.
        foreach (PlayerType hero in (PlayerType[])[PlayerType.Warrior, PlayerType.Mage])
            Reach(hero, 1);
        HeroDictionaryEntry story = Row(Open()).Entry;
        Task claim = Game.Own<HeroClaims>().Take(story);
        _driver.StepUntil(() => claim.IsCompleted, maxSeconds: 5);
        // After the refusal the story is neither waiting nor completed, so it isn't stuck and
        // nothing was booked.
        Assert.False(Game.Own<HeroClaims>().IsWaiting(story) || _save.IsHeroDictionaryCompleted(story.id));
        Assert.EndsWith(Game.Of<Texts>().Get("codex.refused"), _driver.Message, StringComparison.Ordinal);
        Assert.Contains("HeroDictionaryClaim", Assert.Single(_driver.Log.Errors), StringComparison.Ordinal);
        _driver.Log.Errors.Clear();
    }

    /// <summary>As after a day without a line, when nobody waits for the answer any more.</summary>
    [Fact]
    public void A_reward_that_is_refused_later_is_no_longer_offered()
    {
        foreach (PlayerType hero in (PlayerType[])[PlayerType.Warrior, PlayerType.Mage])
            Reach(hero, 1);
        string story = Row(Open()).Entry.id;
        Assert.True(CodexNews.HasClaimableHeroDictionaryAchievement());
        // The claim goes straight into the queue, past HeroClaims, so no caller is there to handle
        // the refusal. The offer must vanish through the queue's own handling.
        DurableOutboundQueue.Leave(
            QueueItemType.HeroDictionaryClaim,
            "hero_dictionary_reward_" + story,
            new DurableOutboundQueue.HeroDictionaryClaimPayload { achievementId = story }
        );
        _driver.StepUntil(static () => !CodexNews.HasClaimableHeroDictionaryAchievement(), maxSeconds: 5);
        _driver.Log.Errors.Clear();
    }

    [Fact]
    public void A_blessing_that_was_held_without_a_line_is_told_later()
    {
        int found = LastOfAltar();
        _save.QueueBlessingDiscoveredAtNextCheckpoint(found);
        _driver.Server.IsCut = true;
        _save.SaveRuntimeCheckpointAtGateway(immediate: true);
        // The warning proves that an attempt has failed while the line was cut. Only then is the
        // line restored, so that the next checkpoint really has to send the discovery a second
        // time.
        _driver.StepUntil(
            () => _driver.Log.Warnings.Exists(static line => line.Contains("SetDiscovered", StringComparison.Ordinal)),
            maxSeconds: 60
        );
        _driver.Server.IsCut = false;
        _save.SaveRuntimeCheckpointAtGateway(immediate: true);
        _driver.Run(2);
        // The server itself is asked, since the save would list the blessing even if it had never
        // been sent.
        Assert.Contains(
            found,
            _driver.Ask(ct => BackendClients.Bless.GetUnlocksAsync(true, ct)).discoveredBlessItemIds
        );
    }

    [Fact]
    public void The_server_is_told_only_of_real_blessings()
    {
        int found = LastOfAltar();
        _save.QueueBlessingDiscoveredAtNextCheckpoint(0);
        _save.QueueBlessingDiscoveredAtNextCheckpoint(found);
        // The id 0 is dropped, and the commit hands out only the real one.
        Assert.Equal([found], _save.Discoveries.Commit());
    }

    [Fact]
    public void A_blessing_that_was_held_is_new_until_the_book_has_shown_it()
    {
        int found = LastOfAltar();
        _save.QueueBlessingDiscoveredAtNextCheckpoint(found);
        _save.SaveRuntimeCheckpointAtGateway(immediate: true);
        BlessDictionaryPopupUI book = Open();
        // The tab carries the pin before its page has been shown. Opening the page clears it,
        // together with the mark in the save.
        Assert.True(book.blessTab.pin.Object.IsOn);
        _driver.Click(book.blessTab.button);
        _driver.Run(0.5f);
        Assert.False(book.blessTab.pin.Object.IsOn || _save.IsBlessingNewForDictionary(found));
        // It comes before all others, with the same sign as on the board.
        BlessDictionarySlotUI first = _driver.RowOf<BlessDictionarySlotUI>(book.blessPage.rows, 0);
        Assert.Equal(found, first.BlessItemId);
        // The row keeps its own pin although the save no longer calls the blessing new, so the
        // player can still see which one it was. A click on the row removes it.
        Assert.True(first.newPin.Object.IsOn);
        Assert.True(first.sign.IsActive);
        // Its own page shows the same colour and sign as the list.
        _driver.Click(first.button);
        _driver.Run(0.5f);
        Assert.False(first.newPin.Object.IsOn);
        BlessInfoPopup page = Popups.Get<BlessInfoPopup>();
        Assert.Equal(first.tile.tint, page.blessIcon.setImage.tint);
        Assert.Equal(first.sign.picture, page.blessIcon.tagImage.picture);
        page.Close();
        _driver.Run(0.5f);
        book.Close();
        _driver.Run(0.5f);
        book = Open();
        _driver.Click(book.blessTab.button);
        _driver.Run(0.5f);
        // In a book that is opened afresh the pin is gone, because the save has no mark left to
        // draw it from.
        Assert.False(_driver.RowOf<BlessDictionarySlotUI>(book.blessPage.rows, 0).newPin.Object.IsOn);
    }

    /// <summary>On the board chance gives a blessing only one of its signs.</summary>
    [Fact]
    public void A_blessing_with_several_signs_has_all_of_them_in_the_book()
    {
        BlessDictionaryPopupUI book = Open();
        _driver.Click(book.blessTab.button);
        _driver.Run(0.5f);
        BlessDictionarySlotUI slot = _driver.RowOf<BlessDictionarySlotUI>(book.blessPage.rows, 0);
        // The row is filled by hand with a blessing that has two tags, whatever the list has put
        // there.
        slot.Setup(_driver.Content.Get<Bless>("focused-scope"), isDiscovered: true, []);
        List<Picture> signs = BingoManager.Instance.colorMapping.tagImages;
        // The pictures are indexed by the number of the tag. The first tag takes the main sign and
        // the second the first extra one, so only one of the extra tiles is shown.
        Assert.Equal(signs[(int)BlessTag.Time], slot.sign.picture);
        Assert.Equal(signs[(int)BlessTag.Scale], slot.otherSigns[0].picture);
        Assert.Equal((true, false), (slot.otherTiles[0].IsActive, slot.otherTiles[1].IsActive));
    }

    /// <summary>The server may not have heard of some blessings yet.</summary>
    [Fact]
    public void Blessings_that_are_known_stay_known()
    {
        // Snapshots add and never take away. A null list changes nothing, and the id -1 is
        // skipped, so 5 from the first call and 6 from the third give [5, 6].
        _save.ApplyBlessUnlockSnapshot([1100, -1], [5], save: false);
        _save.ApplyBlessUnlockSnapshot([1101], null, save: false);
        _save.ApplyBlessUnlockSnapshot(null, [6], save: false);
        Assert.True(
            _save.Server.unlockedBlessingItemIds.Contains(1100)
                && _save.Server.unlockedBlessingItemIds.Contains(1101)
                && !_save.Server.unlockedBlessingItemIds.Contains(-1)
        );
        Assert.Equal([5, 6], _save.Server.discoveredBlessingItemIds);
        var other = new ServerAuthorityData { unlockedBlessingItemIds = [1102], discoveredBlessingItemIds = [6, 7] };
        BlessingUnlocks.MergeFromBaseline(_save.Server, other);
        // Merging goes from the save into the other data. That keeps its own order, 6 and 7, has 6
        // only once and gets the missing 5 at its end.
        Assert.Equal([6, 7, 5], other.discoveredBlessingItemIds);
        Assert.True(other.unlockedBlessingItemIds.Contains(1100) && other.unlockedBlessingItemIds.Contains(1102));
    }

    [Fact]
    public void It_lies_open_in_a_wide_window_with_nothing_in_its_fold()
    {
        // The window is set before the book opens, so the first layout is already the wide one.
        // Further down it changes while the book is open.
        _driver.Game.Screens.Window = new CanvasFit(1280, 720).Window;
        BlessDictionaryPopupUI book = Open();
        Area left = Place(0),
            right = Place(1);
        Assert.Equal(left.Middle.Y, right.Middle.Y, 1);
        // The inner edges of both stories add up to the full width only if they are equally far
        // from the middle. With 10 units on each side, for example, they would be at half the
        // width minus 10 and plus 10.
        Assert.Equal(CanvasFit.Width, left.Most.X + right.Least.X, 1);
        // This is the gap that the fold needs, from 80 to 160 units.
        Assert.InRange(right.Least.X - left.Most.X, 80, 160);
        _driver.Game.Screens.Window = new CanvasFit(1080, 1920).Window;
        _driver.Run(0.1f);
        // In a tall window the stories share one column, so their middles have the same X.
        Assert.Equal(Place(0).Middle.X, Place(1).Middle.X, 1);

        Area Place(int story) =>
            _driver.RowOf<HeroDictionarySlotUI>(book.heroPage.rows, story).Object.Get<Box>().AreaOnCanvas;
    }

    /// <summary>Two heroes come as far as the first story asks, also on the server.</summary>
    void BreakThrough()
    {
        WelcomeGifts.Take(_driver);
        _driver.Ask(_ => UserCurrencyManager.Instance.SyncBalancesAsync(silent: true));
        foreach (PlayerType hero in (PlayerType[])[PlayerType.Warrior, PlayerType.Mage])
        {
            _driver.Ask(ct =>
                BackendClients.Character.BreakthroughAsync(
                    new() { characterType = (int)hero, idempotencyKey = $"{hero}" },
                    ct
                )
            );
            Reach(hero, 1);
        }
    }

    /// <summary>
    /// Picks the highest id among the blessings of the altar pool and passes over drops of other
    /// kinds. The pool must hold at least one blessing, as Max throws on an empty sequence.
    /// </summary>
    static int LastOfAltar() =>
        DataManager
            .Instance.LootDB.GetLootTable(LootTableID.Altar_Blessing_Pool)
            .dropList.Select(static drop => drop.item)
            .OfType<Bless>()
            .Max(static one => one.itemID);

    /// <summary>
    /// The second gives the popup time to appear and fill its rows before a test reads them.
    /// </summary>
    BlessDictionaryPopupUI Open()
    {
        PopupCanvasManager.Instance.OpenBlessDictionaryPopup();
        _driver.Run(1);
        return Popups.Get<BlessDictionaryPopupUI>();
    }

    HeroDictionarySlotUI Row(BlessDictionaryPopupUI book) => _driver.RowOf<HeroDictionarySlotUI>(book.heroPage.rows, 0);

    /// <summary>
    /// Writes only to the save and tells the server nothing. The old entry is removed first, so
    /// that a hero has just one.
    /// </summary>
    void Reach(PlayerType hero, int level)
    {
        _save.Server.characterProgress.RemoveAll(one => one.type == hero);
        _save.Server.characterProgress.Add(
            new()
            {
                type = hero,
                isUnlocked = true,
                breakthroughLevel = level,
            }
        );
    }
}
