/*
 * Plays through the bag as a player would: things are given, the screen is opened, a cell is
 * chosen, its thing is used or thrown away, and then the screen, the game's counts and sometimes
 * the server's are compared. The constructor starts a signed-in game on a disk that a test can
 * make fail. Settle sends what still waits for the server, and tests call it before they disturb
 * the server, so that the trouble meets only the change they are about. Choose finds a cell
 * through the text that Shown makes, and Use and Throw build on it.
 */
using Audio.SFX;
using Engine;
using OutGame.Auth;
using OutGame.Backend;
using Xunit;

/// <summary>The bag of the account, with the real server.</summary>
public sealed class CollectionUITests : IDisposable
{
    /// <summary>
    /// Shared with the game, so that a test can let its writes throw while the game runs.
    /// </summary>
    readonly ForgetfulFiles _disk = new();
    readonly EquipmentGame _game;

    public CollectionUITests() => _game = new(_disk, "ground");

    GameDriver Driver => _game.Driver;
    SaveLoadDataManager Save => Driver.Find<SaveLoadDataManager>();
    /// <summary>
    /// Whatever message stands on the screen counts. A test that expects two refusals must
    /// therefore wait until the first is gone.
    /// </summary>
    bool IsRefusalTold => Driver.Message.Length > 0;

    public void Dispose() => _game.Dispose();

    [Fact]
    public void Everything_lies_there_once_in_order()
    {
        // Given in another order than the screen shows them, so the order must come from the
        // screen.
        Give(
            (ItemIDType.UnknownEquipmentNormal, 2),
            (ItemIDType.FragmentRumey, 4),
            (ItemIDType.CrystalFragment, 3),
            (ItemIDType.MoonEnergy, 5),
            (ItemIDType.PreservedFood, 123_456)
        );
        Driver.Ask(_ => Driver.Find<UserCurrencyManager>().InitializeCurrency());
        // Must be set before the screen opens, for the opening takes it back: the last value
        // compared below is false.
        Save.MarkPendingCollectionInventoryPin();
        CollectionUI screen = Open();
        Assert.Equal(
            "CrystalStone:10 CrystalFragment:3 StarGem:300 GoldenKey:3 DimensionKey:3 FragmentRumey:4 "
                + "PreservedFood:123.5K UnknownEquipmentNormal:2 MoonEnergy:5",
            Shown(screen)
        );
        // The title counts kinds, not pieces: nine cells of a hundred are filled. The first of
        // them is chosen without a click.
        Assert.Equal(
            ("Bag (9)", 100, "Crystal", false),
            (
                screen.titleText.Value,
                screen.slotContainer.Count,
                screen.thing.selectedItemName.Value,
                Save.HasPendingCollectionInventoryPin()
            )
        );
        // Nothing can be done with it but to throw it away.
        Assert.False(screen.useButton.IsActive);
    }

    [Fact]
    public void A_thing_that_keys_have_reached_is_chosen()
    {
        Give((ItemIDType.CrystalFragment, 3));
        CollectionUI screen = Open();
        CollectionSlotUI second = Driver.RowOf<CollectionSlotUI>(screen.slotContainer, 1);
        // Ends after 20 steps, so a cell that the keys can't reach fails the check below instead
        // of holding up the run.
        for (int steps = 0; steps < 20 && KeyCursor.Instance.At != second.cell.button; steps++)
            Driver.Press(Key.Tab);
        Driver.Step();
        Assert.True(second.cell.highlightObject.IsOn);
    }

    [Fact]
    public void Food_fills_at_once_and_the_server_counts_the_same()
    {
        Give((ItemIDType.PreservedFood, 5));
        CollectionUI screen = Open();
        int before = Save.Server.satiety;
        // Holds the answers back for a second, so the first check sees what the game has reckoned
        // by itself.
        Driver.Server.DelaySeconds = 1;
        // Two of five are left, so three are eaten: 150 more satiety, 50 for each.
        Use(screen, ItemIDType.PreservedFood, less: 2);
        Assert.Equal(
            (before + 150, 2),
            (Save.Server.satiety, ItemManager.Instance.GetItemCount(ItemIDType.PreservedFood))
        );
        Driver.Run(0.1f);
        Assert.Contains("PreservedFood:2", Shown(screen), StringComparison.Ordinal);
        // Only after the waiting changes are sent can the server be asked for the same two
        // numbers.
        Settle();
        Assert.Equal(
            (before + 150, 2),
            (
                Driver.Ask(BackendClients.Wallet.GetSatietyAsync).satiety,
                Driver.Ask(BackendClients.Wallet.GetPersistentStateAsync).preservedFood
            )
        );
    }

    /// <summary>The server's answer to the chocolate would forget the meal.</summary>
    [Fact]
    public void While_he_eats_chocolate_no_other_food_can_be_eaten()
    {
        Give((ItemIDType.PreservedFood, 2), (ItemIDType.Chocolate, 1));
        Settle();
        CollectionUI screen = Open();
        Driver.Server.DelaySeconds = 1;
        // Started without the screen and not awaited, so its answer is still a second away when
        // the other food is tried.
        Task<bool> chocolate = TimedChocolateService.UseAsync(1, null, discard: false);
        Use(screen, ItemIDType.PreservedFood);
        Assert.Equal((2, true), (ItemManager.Instance.GetItemCount(ItemIDType.PreservedFood), IsRefusalTold));
        // The meal is brought to its end before the game is disposed.
        Driver.StepUntil(() => chocolate.IsCompleted, maxSeconds: 10);
    }

    [Fact]
    public void Ten_fragments_become_a_box_in_the_first_free_place()
    {
        Give((ItemIDType.EquipmentFragmentRare, 7));
        // An answer that is still on its way would tell the true count.
        Settle();
        CollectionUI screen = Open();
        Driver.Run(1);
        Choose(screen, ItemIDType.EquipmentFragmentRare);
        // Seven fragments are fewer than the ten that a box takes, so the click opens no popup.
        Driver.Click(screen.useButton);
        Assert.False(Popups.Get<ItemUsePopupUI>().IsOpen);
        // As many as would be made into boxes by themselves, if the server had an answer.
        Save.Server.equipmentFragmentRare = 27;
        // The count was set by hand, so its listeners must be told by hand, too.
        Driver.Find<ItemManager>().NotifyItemCountChanged(ItemIDType.EquipmentFragmentRare, 27);
        Driver.Run(0.1f);
        Driver.Click(screen.useButton);
        Driver.Run(0.5f);
        ItemUsePopupUI popup = Popups.Get<ItemUsePopupUI>();
        // Of 27 only whole tens can be used, so the popup begins at 20. A click on minus takes off
        // ten, and at 10 the least is reached.
        Assert.Equal("20", popup.quantityText.Value);
        Driver.Click(popup.minusButton);
        Assert.Equal(("10", false), (popup.quantityText.Value, popup.minButton.isPressable));
        // Somebody else used them up.
        Save.Server.equipmentFragmentRare = 7;
        Driver.Find<ItemManager>().NotifyItemCountChanged(ItemIDType.EquipmentFragmentRare, 7);
        // The open popup follows the count: 7 holds no whole ten, so the number falls to 0 and
        // can't be confirmed.
        Assert.Equal(("0", false), (popup.quantityText.Value, popup.confirmButton.isPressable));
    }

    [Theory]
    [InlineData(ItemIDType.StarSeed)]
    [InlineData(ItemIDType.GoldenKey)]
    [InlineData(ItemIDType.EquipmentTicketNormal)]
    [InlineData(ItemIDType.UnknownEquipmentEpic)]
    [InlineData(ItemIDType.FragmentBronik)]
    [InlineData(ItemIDType.FragmentRumey)]
    [InlineData(ItemIDType.EventCoin)]
    [InlineData(ItemIDType.Chocolate)]
    [InlineData(ItemIDType.MoonEnergy)]
    public void What_is_thrown_away_stays_away(ItemIDType item)
    {
        Give((item, 5));
        // Counted after the gift, because the account may own some from its start, such as three
        // golden keys.
        int before = ItemManager.Instance.GetItemCount(item);
        CollectionUI screen = Open();
        // The popup begins at 1 and is raised once, so two pieces go.
        Throw(screen, item, more: 1);
        Driver.StepUntil(() => ItemManager.Instance.GetItemCount(item) == before - 2, maxSeconds: 5);
        Settle();
        // Reads the purse and the inventory anew from the server. Had only the game taken the
        // pieces away, they would come back here.
        Driver.Ask(async _ =>
        {
            await Driver.Find<UserCurrencyManager>().InitializeCurrency();
            return await Driver.Find<PersistentItemManager>().SyncInventoryAsync(forceRefresh: true);
        });
        Assert.Equal((before - 2, false), (ItemManager.Instance.GetItemCount(item), screen.selectionPanel.IsOn));
    }

    [Fact]
    public void Both_questions_about_a_number_are_heard()
    {
        Give((ItemIDType.PreservedFood, 2));
        CollectionUI screen = Open();
        Choose(screen, ItemIDType.PreservedFood);
        foreach (Button asking in new[] { screen.useButton, screen.destroyButton })
        {
            // A new list for each button, so the sound of the first popup can't pass for that of
            // the second.
            List<string?> heard = Driver.Listen();
            Driver.Click(asking);
            Driver.Run(0.5f);
            Assert.Contains(nameof(SfxId.UI_PopupSmallOpen), heard);
            // Closes the popup without an answer, so that the next button can be clicked.
            Driver.Press(Key.Escape);
            Driver.Run(0.5f);
        }
    }

    [Fact]
    public void A_refusal_is_told_and_takes_nothing()
    {
        Give((ItemIDType.StarSeed, 5), (ItemIDType.Chocolate, 2));
        // The gifts must have reached the server before it begins to refuse.
        Settle();
        CollectionUI screen = Open();
        Driver.Server.IsRefusing = true;
        Throw(screen, ItemIDType.StarSeed);
        Driver.StepUntil(() => IsRefusalTold, maxSeconds: 20);
        // The old message has to vanish first, or the next wait for a refusal would end at once on
        // it.
        Driver.StepUntil(() => !IsRefusalTold, maxSeconds: 5);
        Use(screen, ItemIDType.Chocolate);
        Driver.StepUntil(() => IsRefusalTold, maxSeconds: 20);
        Driver.Server.IsRefusing = false;
        Assert.Equal(
            (5, 2),
            (
                ItemManager.Instance.GetItemCount(ItemIDType.StarSeed),
                ItemManager.Instance.GetItemCount(ItemIDType.Chocolate)
            )
        );
        Driver.StepUntil(() => !IsRefusalTold && screen.useButton.isPressable, maxSeconds: 10);
        // One of two is used. This shows that the refused use before it has left nothing blocked.
        Use(screen, ItemIDType.Chocolate, less: 1);
        Driver.StepUntil(() => ItemManager.Instance.GetItemCount(ItemIDType.Chocolate) == 1, maxSeconds: 5);
    }

    [Fact]
    public void A_listener_that_fails_is_told_as_a_refusal_and_the_next_use_works()
    {
        Give((ItemIDType.UnknownEquipmentRare, 3));
        Settle();
        CollectionUI screen = Open();
        // Kept in a variable, because only the same delegate can be taken off the event again.
        Action<ItemIDType, int> fail = static (item, _) => throw new InvalidOperationException($"no {item}");
        Driver.Find<ItemManager>().OnItemCountChanged += fail;
        Use(screen, ItemIDType.UnknownEquipmentRare, less: 2);
        Driver.StepUntil(() => IsRefusalTold, maxSeconds: 5);
        // Taken off before the next use, which would otherwise fail like the first.
        Driver.Find<ItemManager>().OnItemCountChanged -= fail;
        Assert.NotEmpty(Driver.Log.Errors);
        Driver.Log.Errors.Clear();
        Driver.StepUntil(() => screen.useButton.isPressable && !IsRefusalTold, maxSeconds: 5);
        Use(screen, ItemIDType.UnknownEquipmentRare);
        Driver.StepUntil(() => Popups.Get<RewardPopup>().IsOpen, maxSeconds: 5);
    }

    /// <summary>Otherwise the bag would have no button for it.</summary>
    [Fact]
    public void Whatever_the_content_calls_usable_does_something()
    {
        Item[] usable = [.. Driver.Find<DataManager>().ItemDB.All.Where(static item => item.isUsable)];
        // Without this an empty list would let the next check pass with nothing looked at.
        Assert.NotEmpty(usable);
        Assert.DoesNotContain(usable, static item => ItemUses.Of(item) is null);
    }

    [Theory]
    [InlineData(ItemIDType.EquipmentTicketNormal)]
    [InlineData(ItemIDType.UnknownEquipmentRare)]
    public void Tickets_and_boxes_become_equipment(ItemIDType item)
    {
        Give((item, 3));
        Settle();
        CollectionUI screen = Open();
        // Two of three are used, and each gives one piece.
        Use(screen, item, less: 1);
        Driver.StepUntil(() => Popups.Get<RewardPopup>().IsOpen, maxSeconds: 5);
        Assert.Equal((1, 2), (ItemManager.Instance.GetItemCount(item), _game.Equipment.Inventory.Count));
    }

    /// <summary>The server opens no more at once, and would refuse them all.</summary>
    [Theory]
    [InlineData(ItemIDType.EquipmentTicketNormal)]
    [InlineData(ItemIDType.UnknownEquipmentRare)]
    public void Of_a_great_many_boxes_as_many_open_as_can(ItemIDType item)
    {
        int most = Driver.Content.Get<SummonOdds>(SummonOdds.ResourceName).mostOpened;
        // One more than can be opened at once. The popup's number is not lowered, so the limit
        // must be kept without the player's help, and just one stays.
        Give((item, most + 1));
        Settle();
        Use(Open(), item);
        Driver.StepUntil(() => Popups.Get<RewardPopup>().IsOpen, maxSeconds: 5);
        Assert.Equal((1, most), (ItemManager.Instance.GetItemCount(item), _game.Equipment.Inventory.Count));
    }

    /// <summary>After the second lost answer he is told to press again.</summary>
    /// <param name="secondsLater">When he does that. Everything that he owns is read meanwhile.</param>
    [Theory]
    [InlineData(ItemIDType.EquipmentTicketNormal, 1)]
    [InlineData(ItemIDType.EquipmentTicketNormal, 2)]
    [InlineData(ItemIDType.UnknownEquipmentRare, 1)]
    [InlineData(ItemIDType.UnknownEquipmentRare, 2)]
    [InlineData(ItemIDType.UnknownEquipmentRare, 2, 60)]
    public void What_was_opened_without_an_answer_is_shown_all_the_same(ItemIDType item, int lost, int secondsLater = 0)
    {
        Give((item, 3));
        Settle();
        CollectionUI screen = Open();
        // Keeps the trouble to the two calls that open things, so all others are answered.
        Driver.Server.Troubled = ["gachaOpenEquipmentTicket", "gachaOpenUnknownEquipment"];
        Driver.Server.LostAnswers = lost;
        Use(screen, item);
        // After one lost answer the game gets through by itself. After two it gives up and tells
        // the player, and his second press must bring the three pieces of the first, not open
        // anything else.
        if (lost > 1)
        {
            Driver.StepUntil(() => IsRefusalTold, maxSeconds: 40);
            Assert.Equal(Game.Of<Texts>().Get(Refusals.Unanswered), Driver.Message);
            Driver.StepUntil(() => !IsRefusalTold, maxSeconds: 5);
            Driver.Run(secondsLater);
            Use(screen, item);
        }
        Driver.StepUntil(() => Popups.Get<RewardPopup>().IsOpen, maxSeconds: 20);
        Assert.Equal((0, 3), (ItemManager.Instance.GetItemCount(item), _game.Equipment.Inventory.Count));
    }

    /// <summary>Nothing was sent, so no answer can have been lost.</summary>
    [Fact]
    public void Who_opens_boxes_on_a_full_disk_reads_that_he_has_paid_nothing()
    {
        Give((ItemIDType.UnknownEquipmentRare, 3));
        Settle();
        CollectionUI screen = Open();
        // Set only now, since the start of the game and the gifts need a disk that works.
        _disk.Writes = static () => throw new IOException("The disk is full.");
        Use(screen, ItemIDType.UnknownEquipmentRare);
        Driver.StepUntil(() => IsRefusalTold, maxSeconds: 20);
        Assert.Equal(Game.Of<Texts>().Get(Refusals.NotPaid), Driver.Message);
        _disk.Writes = null;
        // The failed writes have left errors in the log that belong to this test.
        Driver.Log.Errors.Clear();
    }

    [Fact]
    public void A_ticket_dresses_its_hero_once()
    {
        Give((ItemIDType.TicketSunnyBeachBelpa, 2));
        CollectionUI screen = Open();
        Use(screen, ItemIDType.TicketSunnyBeachBelpa);
        Driver.StepUntil(() => Popups.Get<GetHeroPopupUI>().IsOpen, maxSeconds: 5);
        // One of two tickets is used up, and the skin with index 2 is the mage's.
        Assert.Equal(
            (1, true),
            (
                ItemManager.Instance.GetItemCount(ItemIDType.TicketSunnyBeachBelpa),
                Save.GetCharacterProgress(PlayerType.Mage).unlockedSkinIndices.Contains(2)
            )
        );
        Driver.Run(1);
        Popups.Get<GetHeroPopupUI>().Close();
        Driver.Run(1);
        // The skin is already his, so the second ticket is refused and stays in the bag.
        Use(screen, ItemIDType.TicketSunnyBeachBelpa);
        Driver.StepUntil(() => IsRefusalTold, maxSeconds: 5);
        Assert.Equal(1, ItemManager.Instance.GetItemCount(ItemIDType.TicketSunnyBeachBelpa));
    }

    [Fact]
    public void While_a_great_many_things_are_given_the_screen_waits_to_show_them()
    {
        CollectionUI screen = Open();
        // From here on a changed count no longer redraws the screen by itself.
        CollectionUI.SetSuppressItemCountRefresh(true);
        Give((ItemIDType.StarSeed, 5));
        Driver.Run(0.1f);
        Assert.DoesNotContain("StarSeed", Shown(screen), StringComparison.Ordinal);
        // An explicit request is heard although the holding back has not been ended.
        CollectionUI.RequestRefreshIfOpen();
        Driver.Run(0.1f);
        Assert.Contains("StarSeed:5", Shown(screen), StringComparison.Ordinal);
        screen.Close();
        Driver.Run(0.5f);
        // Nothing here ends the holding back but closing and opening the screen, after which the
        // next gift shows unasked: 5 + 5 = 10.
        Open();
        Give((ItemIDType.StarSeed, 5));
        Driver.Run(0.1f);
        Assert.Contains("StarSeed:10", Shown(screen), StringComparison.Ordinal);
    }

    CollectionUI Open()
    {
        Driver.Find<PopupCanvasManager>().OpenCollection();
        Driver.Run(0.5f);
        return Popups.Get<CollectionUI>();
    }

    /// <summary>
    /// Moon energy is added to the inventory under its number, all else goes through the common way
    /// for rewards. A gift that fails ends the test here.
    /// </summary>
    void Give(params (ItemIDType Item, int Count)[] things)
    {
        foreach ((ItemIDType item, int count) in things)
            Assert.True(
                item == ItemIDType.MoonEnergy
                    ? Driver.Ask(_ =>
                        Driver
                            .Find<PersistentItemManager>()
                            .RequestAddItemsWithResultAsync($"{item:D}", count, "tryout", null)
                    )
                    : Driver.Ask(_ => ItemManager.GrantRewardAsync(item, count, "tryout", null))
            );
    }

    /// <summary>
    /// Sends all that waits for this account and returns when the queue is done.
    /// </summary>
    void Settle() => Driver.Ask(_ => DurableOutboundQueue.FinishFlushAsync(AuthRuntimeContext.Uid));

    /// <summary>
    /// The place in the text is the place in the bag only while filled cells lie in front without
    /// gaps, because Shown leaves out empty ones. The colon keeps a name from matching a longer one
    /// that begins with it.
    /// </summary>
    void Choose(CollectionUI screen, ItemIDType item)
    {
        int place = Shown(screen)
            .Split(' ')
            .ToList()
            .FindIndex(thing => thing.StartsWith($"{item}:", StringComparison.Ordinal));
        Driver.Click(Driver.RowOf<CollectionSlotUI>(screen.slotContainer, place));
        Driver.Run(0.1f);
    }

    /// <summary>Uses up all things of that kind, or some fewer.</summary>
    void Use(CollectionUI screen, ItemIDType item, int less = 0)
    {
        Choose(screen, item);
        Driver.Click(screen.useButton);
        Driver.Run(0.5f);
        ItemUsePopupUI popup = Popups.Get<ItemUsePopupUI>();
        // The popup begins with as many as can be used, so each click keeps one back.
        for (; less > 0; less--)
            Driver.Click(popup.minusButton);
        Driver.Click(popup.confirmButton);
    }

    /// <param name="more">How often the number is raised above 1.</param>
    void Throw(CollectionUI screen, ItemIDType item, int more = 0)
    {
        Choose(screen, item);
        Driver.Click(screen.destroyButton);
        Driver.Run(0.5f);
        DestroyItemPopupUI popup = Popups.Get<DestroyItemPopupUI>();
        // This popup begins at 1, unlike the one for using.
        for (; more > 0; more--)
            Driver.Click(popup.plusButton);
        Driver.Click(popup.destroyConfirmButton);
    }

    /// <summary>
    /// Reads the first 20 places and joins the filled ones as name and count, such as
    /// "PreservedFood:123.5K". The count is the text of the cell, so large numbers are short here,
    /// too.
    /// </summary>
    string Shown(CollectionUI screen) =>
        string.Join(
            ' ',
            Enumerable
                .Range(0, 20)
                .Select(place => Driver.RowOf<CollectionSlotUI>(screen.slotContainer, place))
                .Select(static cell => cell.ItemData is { } item ? $"{item.Name}:{cell.cell.countText.Value}" : "")
                .Where(static thing => thing.Length > 0)
        );
}
