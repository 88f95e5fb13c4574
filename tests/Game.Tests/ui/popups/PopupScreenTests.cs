using System.Collections;
using Engine;
using Xunit;

public sealed class PopupScreenTests : IDisposable
{
    readonly GameDriver _driver = GameDriver.Start("ground");

    PopupCanvasManager Hub => _driver.Find<PopupCanvasManager>();
    UIManager Stack => _driver.Find<UIManager>();
    bool PlayWaits => _driver.Find<GameManager>().InGamePlayPauseCheck();

    public void Dispose() => _driver.Dispose();

    [Theory]
    [InlineData("confirm", "yes")]
    [InlineData("enter", "yes")]
    [InlineData("pad", "yes")]
    [InlineData("cancel", "no")]
    [InlineData("escape", "no")]
    [InlineData("beside", "")]
    public void A_question_gets_one_answer(string press, string answer)
    {
        string told = "";
        ConfirmPopupUI popup = Popups.Get<AllClearPopup>();
        popup.Open("", "popup.offline", "", "popup.no_answer", () => told += "yes", () => told += "no");
        _driver.Run(0.5f);
        switch (press)
        {
            case "confirm":
                _driver.Click(popup.confirmButton);
                popup.confirmButton.Press();
                break;
            case "cancel":
                _driver.Click(popup.cancelButton);
                break;
            case "enter":
                _driver.Press(Key.Enter);
                break;
            case "pad":
                _driver.Press(Key.ControllerSouth);
                break;
            case "escape":
                _driver.Press(Key.Escape);
                break;
            default:
                _driver.Tap(new(60, 60));
                break;
        }
        Assert.Equal(answer, told);
        _driver.Run(0.3f);
        Assert.False(popup.Object.IsActive || PlayWaits);
    }

    [Fact]
    public void A_key_that_only_goes_on_gives_nothing_up()
    {
        string told = "";
        foreach (
            ConfirmPopupUI popup in (ConfirmPopupUI[])
                [
                    Popups.Get<GiveUpPopup>(),
                    Popups.Get<StoneDisassembleConfirmPopup>(),
                    Popups.Get<AccountDeletionConfirmPopup>(),
                ]
        )
        {
            popup.Open(() => told += "yes", () => told += "no ");
            _driver.Run(0.5f);
            _driver.Press(Key.Space);
            _driver.Run(0.3f);
        }
        Assert.Equal("no no no ", told);
    }

    /// <summary>One that he has called himself hears him as soon as it lies still.</summary>
    [Theory]
    [InlineData(Key.D, "")]
    [InlineData(Key.Tab, "yes")]
    public void A_popup_that_comes_into_a_fight_hears_nobody_who_still_strikes(Key before, string answer)
    {
        string told = "";
        _driver.Put<Player>("warrior", 4, 4);
        _driver.Press(before);
        ConfirmPopupUI popup = Popups.Get<GiveUpPopup>();
        popup.Open(() => told += "yes", null);
        _driver.Run(0.3f);
        for (int blows = 0; blows < 5 && popup.IsOpen; blows++)
            Strike();
        Assert.Equal(answer, told);
        _driver.Run(0.3f);
        if (popup.IsOpen)
            Strike();
        Assert.Equal("yes", told);

        void Strike()
        {
            _driver.Click(popup.confirmButton);
            _driver.Run(0.25f);
        }
    }

    /// <summary>The mouse is in another hand than the keys, unless it has steered him, too.</summary>
    [Theory]
    [InlineData(false, "yes")]
    [InlineData(true, "")]
    public void Whoever_has_walked_there_by_keys_means_what_he_clicks(bool steersByMouse, string answer)
    {
        string told = "";
        if (steersByMouse)
            VirtualController.TellSent(Direction.Right);
        _driver.Press(Key.D);
        ConfirmPopupUI popup = Popups.Get<GiveUpPopup>();
        popup.Open(() => told += "yes", null);
        _driver.Run(0.3f);
        System.Numerics.Vector2 place = _driver.PlaceOf(popup.confirmButton);
        _driver.Touch(InputEvent.Mouse, place);
        _driver.Run(0.05f);
        _driver.Lift(InputEvent.Mouse, place);
        _driver.Run(0.05f);
        Assert.Equal(answer, told);
    }

    [Fact]
    public void A_question_of_two_texts_follows_the_language()
    {
        ConfirmPopupUI popup = Popups.Get<GiveUpPopup>();
        popup.SetComposedDescription("", "popup.yes", "popup.no", " ");
        Assert.Equal("확인\n취소", popup.descriptionText.Value);
        Game.Of<Texts>().Language = "en";
        Assert.Equal("OK\nCancel", popup.descriptionText.Value);
        (popup.sweepTicketCostText, popup.sweepTicketOwnedCountText) = (popup.titleText, popup.descriptionText);
        popup.SetSweepTicketDisplay(1, -3);
        Assert.Equal(("-1", "Owned: 0"), (popup.titleText.Value, popup.descriptionText.Value));
    }

    [Fact]
    public void A_drag_beside_a_popup_leaves_it_open()
    {
        ConfirmPopupUI popup = Popups.Get<GiveUpPopup>();
        popup.Open(null, null);
        _driver.Run(0.3f);
        _driver.Input.Feed(
            new()
            {
                Kind = InputKind.PointerDown,
                Pointer = 1,
                Place = new(60, 60),
                Time = Now,
            }
        );
        _driver.Step();
        _driver.Input.Feed(
            new()
            {
                Kind = InputKind.PointerMove,
                Pointer = 1,
                Place = new(70, 60),
                Time = Now,
            }
        );
        _driver.Step();
        _driver.Input.Feed(
            new()
            {
                Kind = InputKind.PointerUp,
                Pointer = 1,
                Place = new(61, 60),
                Time = Now,
            }
        );
        _driver.Step();
        Assert.True(popup.IsOpen);
    }

    [Fact]
    public void A_newer_reward_list_replaces_one_that_waits_or_is_read()
    {
        Hub.rewards.Show(ItemIDType.RedHeart, 0);
        Assert.False(ClaimUiGate.IsBusy);
        Hub.rewards.Show(ItemIDType.RedHeart, 1);
        Hub.rewards.Show(ItemIDType.StarGem, 22);
        Assert.True(ClaimUiGate.IsBusy);
        _driver.Run(0.5f);
        Assert.Equal(["x22"], Amounts());
        Assert.Equal(
            (1, "icons/gem"),
            (_driver.Find<RewardSlot>().Object.LocalScale.X, _driver.Find<RewardSlot>().icon.picture?.Name)
        );
        Hub.rewards.Show([
            .. Enumerable.Range(1, 7).Select(i => new RewardPopup.RewardItemData(ItemIDType.RedHeart, i)),
        ]);
        _driver.Run(0.8f);
        Assert.Equal(7, Amounts().Length);
        Assert.Equal(new(736, 414 + 222), Popups.Get<RewardPopup>().contentRoot.Size);
        Assert.True(Popups.Get<RewardPopup>().IsOpen && !ClaimUiGate.IsBusy);
        Popups
            .Get<RewardPopup>()
            .SetupRewards([.. Enumerable.Repeat(new RewardPopup.RewardItemData(ItemIDType.RedHeart, 1), 60)]);
        _driver.Game.Screens.Layout();
        Assert.InRange(Popups.Get<RewardPopup>().confirmButton.Object.Get<Box>().AreaOnCanvas.Least.Y, 40, 500);
        // Four rows are seen, and eleven more can be scrolled to.
        Assert.Equal(
            (414 + 3 * 222, 11 * 222 - 14),
            (Popups.Get<RewardPopup>().contentRoot.Size.Y, Popups.Get<RewardPopup>().view.Range.Y)
        );

        string[] Amounts()
        {
            var slots = new List<RewardSlot>();
            Popups.Get<RewardPopup>().Object.GetAllInChildren(slots);
            return [.. slots.Select(slot => slot.amount.Value)];
        }
    }

    [Fact]
    public void A_tap_on_a_reward_says_what_it_is_and_how_many_there_are()
    {
        _driver.Find<SaveLoadDataManager>().InitializeFromLocal();
        Hub.rewards.Show([new(ItemIDType.CrystalStone, 10), new(ItemIDType.StarGem, 5)]);
        _driver.Run(1);
        _driver.Click(_driver.Find<RewardSlot>());
        _driver.Run(0.5f);
        ItemSubPopupUI about = Popups.Get<ItemSubPopupUI>();
        Assert.Equal(
            (true, "CrystalStone", "ui/rarity-uncommon"),
            (about.IsOpen, about.CurrentItem?.Name, about.backgroundImage.picture?.Name)
        );
        _driver.Find<SaveLoadDataManager>().Server.crystalStones = 1234;
        _driver.Run(0.1f);
        Assert.Contains("1,234", about.ownedCountText.Value);
        Area cell = _driver.Find<RewardSlot>().Object.Get<Box>().AreaOnCanvas,
            body = about.contentRoot.AreaOnCanvas;
        Assert.True(body.Least.Y > cell.Most.Y && Math.Abs(about.tailRect.AreaOnCanvas.Middle.X - cell.Middle.X) < 1);
        // Whoever has read it presses what he wants next.
        var slots = new List<RewardSlot>();
        Popups.Get<RewardPopup>().Object.GetAllInChildren(slots);
        _driver.Click(slots[1]);
        _driver.Run(0.5f);
        Assert.Equal((true, "StarGem"), (about.IsOpen, about.CurrentItem?.Name));
        _driver.Click(Popups.Get<RewardPopup>().confirmButton);
        _driver.Run(0.5f);
        Assert.Equal((false, false), (about.IsOpen, Popups.Get<RewardPopup>().IsOpen));
    }

    [Theory]
    [InlineData(540, 600, 200, 200, 0, 1)]
    [InlineData(540, 1850, 100, 100, 0, -1)]
    [InlineData(150, 960, 200, 1700, 1, 0)]
    [InlineData(930, 960, 200, 1700, -1, 0)]
    public void It_stands_beside_what_was_tapped_and_points_at_it(
        float x,
        float y,
        float wide,
        float high,
        int toTheRight,
        int above
    )
    {
        Box cell = _driver.Make(
            new Box
            {
                at = new(default, new(x, y)),
                pivot = new(0.5f),
                size = new(wide, high),
            }
        );
        cell.Object.SetParent(Hub.safeAreaGroup.Object);
        Hub.OpenItemSubPopup(_driver.Find<DataManager>().ItemDB.GetItemByID((int)ItemIDType.StarGem), cell);
        _driver.Run(0.5f);
        ItemSubPopupUI about = Popups.Get<ItemSubPopupUI>();
        Area from = cell.AreaOnCanvas,
            body = about.contentRoot.AreaOnCanvas,
            tail = about.tailRect.AreaOnCanvas;
        Assert.Equal(
            (toTheRight, above),
            (
                body.Least.X > from.Most.X ? 1
                : body.Most.X < from.Least.X ? -1
                : 0,
                body.Least.Y > from.Most.Y ? 1
                : body.Most.Y < from.Least.Y ? -1
                : 0
            )
        );
        Assert.True(
            above == 0 ? Math.Abs(tail.Middle.Y - from.Middle.Y) < 40 : Math.Abs(tail.Middle.X - from.Middle.X) < 40
        );
    }

    [Fact]
    public void Of_a_stone_it_counts_all_that_are_alike()
    {
        _driver.Find<SaveLoadDataManager>().InitializeFromLocal();
        _driver
            .Find<StoneManager>()
            .ApplyServerList(
                [
                    .. Enumerable
                        .Range(0, 37)
                        .Select(static number => new StoneSaveData
                        {
                            instanceId = $"{number}",
                            itemId = number < 35 ? 5002 : 5003,
                            equipSlotIndex = number == 0 ? 0 : -1,
                        }),
                ],
                save: false,
                markNewInventoryPin: false
            );
        Hub.rewards.Show([new((ItemIDType)5002, 1)]);
        _driver.Run(1);
        _driver.Click(_driver.Find<RewardSlot>());
        _driver.Run(0.5f);
        Assert.Contains("35", Popups.Get<ItemSubPopupUI>().ownedCountText.Value);
    }

    [Fact]
    public void The_wheel_is_seen_while_anybody_holds_it_and_then_returns_to_its_place()
    {
        SceneObject wheel = Hub.loading.loadingPopup.Object;
        SceneObject layer = Hub.loading.Object;
        int place = layer.Place;
        int quick = Hub.loading.ShowIfSlow(0.35f),
            slow = Hub.loading.ShowIfSlow(0.35f);
        _driver.Run(0.2f);
        Hub.loading.Hide(quick);
        _driver.Run(0.1f);
        Assert.False(wheel.IsActive);
        Hub.loading.Show();
        Assert.True(wheel.IsActive && layer.Place == Hub.Object.Children.Count - 1);
        _driver.Run(0.2f);
        Hub.loading.Hide();
        Hub.loading.Hide();
        Assert.True(wheel.IsActive);
        Hub.loading.Hide(slow);
        Hub.loading.Hide(slow);
        Assert.Equal((false, place), (wheel.IsActive, layer.Place));

        Hub.loading.ShowDuring(Co_Fail());
        Assert.True(wheel.IsActive);
        _driver.Run(0.2f);
        Assert.Equal((false, place), (wheel.IsActive, layer.Place));
        Assert.Single(_driver.Log.Errors);
        _driver.Log.Errors.Clear();

        static IEnumerator Co_Fail()
        {
            yield return Wait.RealSeconds(0.1f);
            throw new InvalidOperationException("the server is gone");
        }
    }

    [Fact]
    public void A_newer_message_replaces_the_one_that_is_read()
    {
        string told = "";
        SystemMessageUI toast = Hub.systemMessageUI;
        Hub.ShowSystemMessage("popup.retry", 1, onComplete: () => told += "a");
        int first = toast.ShowGeneration;
        _driver.Run(0.2f);
        Assert.Equal("다시 시도", toast.messageText.Value);
        Hub.ShowSystemMessage("Bag full", waitForClick: true, onComplete: () => told += "b");
        toast.SetPointerClickableAfter(_driver.Game.Clock.RealTime + 1);
        Assert.False(toast.IsShowingGeneration(first));
        _driver.Run(0.5f);
        _driver.Click(toast);
        _driver.Run(0.5f);
        Assert.Equal(("Bag full", ""), (toast.messageText.Value, told));
        // As its sign says.
        _driver.Press(Key.Space);
        _driver.Run(0.2f);
        Assert.Equal("b", told);
        Assert.True(toast.IsGenerationCompleted(toast.ShowGeneration) && !toast.IsGenerationCompleted(first));
    }

    [Fact]
    public void Both_kinds_of_messages_can_be_read_at_once()
    {
        Hub.ShowSystemMessage("popup.back_to_title", 1);
        Hub.ShowSystemMessageType2("popup.back_to_title", 1);
        _driver.Run(0.3f);
        Area[] seen =
        [
            .. new[] { Hub.systemMessageUI, Hub.messages.systemMessageUIType2 }.Select(toast =>
                toast.Object.Get<Box>().AreaOnCanvas
            ),
        ];
        Assert.All(seen, area => Assert.True(area.Size.Y > 100));
        Assert.True(seen[0].Least.Y > seen[1].Most.Y);
    }

    [Theory, InlineData(1280, 720), InlineData(540, 960)]
    public void Messages_leave_news_readable(int width, int height)
    {
        Area window = _driver.Game.Screens.Window = new CanvasFit(width, height).Window;
        Hub.noticeView.Show(new() { titleKey = "News" }, null, null);
        SeeBoth(Hub.noticeView);
        Hub.noticeView.Object.IsOn = false;
        Hub.OpenNoticePopup();
        _driver.Run(1);
        SeeBoth(Popups.Get<NoticePopupUI>().board.Object.GetInChildren<StaysReadable>());

        void SeeBoth(Component news)
        {
            Hub.ShowSystemMessage("Linked!", 1);
            Hub.ShowSystemMessageType2("popup.back_to_title", 1);
            _driver.Run(0.5f);
            Area[] seen =
            [
                .. new Component[] { news, Hub.systemMessageUI, Hub.messages.systemMessageUIType2 }.Select(part =>
                    part.Object.Get<Box>().AreaOnCanvas
                ),
            ];
            Assert.False(seen[0].Touches(seen[1]) || seen[0].Touches(seen[2]) || seen[1].Touches(seen[2]));
            Assert.All(seen, area => Assert.Equal(area, window.Cut(area)));
            _driver.Run(1);
        }
    }

    [Fact]
    public void Banners_of_a_dungeon_follow_each_other_until_the_room_is_left()
    {
        EventManager events = EventManager.Instance;
        SceneObject boost = Hub.banners.boostInfoPopup.Object,
            power = Hub.banners.overPowerInfoPopup.Object;
        Hub.banners.ShowDungeonEntry(true, true);
        _driver.Run(3.4f);
        Assert.Equal((true, false), (boost.IsActive, power.IsActive));
        _driver.Run(0.5f);
        Assert.Equal((false, true), (boost.IsActive, power.IsActive));
        Hub.banners.ShowDungeonEntry(true, true);
        events.OnRoomExit?.Invoke(null);
        _driver.Run(4);
        Assert.Equal((false, false), (boost.IsActive, power.IsActive));
    }

    [Fact]
    public void A_banner_leaves_the_life_of_a_boss_in_sight()
    {
        FixedCanvasManager hud = _driver.Open<FixedCanvasManager>();
        hud.SetBossHpVisible(true);
        Hub.ShowKarmaInfoMessage(2);
        _driver.Run(0.5f);
        Area life = hud.bossBar.Object.Get<Box>().AreaOnCanvas,
            told = Hub.banners.karmaInfoPopup.Object.Get<Box>().AreaOnCanvas;
        Assert.InRange(told.Most.Y, life.Least.Y - 40, life.Least.Y);
    }

    [Fact]
    public void A_new_blessing_is_told_in_front_of_the_open_popup()
    {
        SceneObject banner = Hub.banners.blessingUnlockBanner.Object,
            home = banner.Parent;
        int place = banner.Place;
        PopupUI popup = Popups.Get<GiveUpPopup>();
        popup.Open();
        _driver.Run(0.3f);
        Hub.ShowBlessingUnlockedBanner(null, "UI_OwnedQuantity", 1, 3);
        Assert.Equal("보유 3", Hub.banners.blessingUnlockBanner.unlockInfoText.Value);
        Assert.True(banner.Parent == popup.Object.Parent && banner.Place > popup.Object.Place);
        _driver.Run(0.5f);
        Hub.banners.blessingUnlockBanner.ShowRawText(null, "Nova", 1);
        _driver.Run(1.3f);
        Assert.Equal((home, place, false), (banner.Parent, banner.Place, banner.IsActive));
    }

    [Fact]
    public void A_lost_connection_offers_one_way_on_at_a_time()
    {
        var overlay = _driver.Find<NetworkDisconnectOverlayUI>(alsoInactive: true);
        var asked = new TaskCompletionSource();
        int tries = 0;
        overlay.Show("test", " ", "Go", () =>
        {
            tries++;
            return asked.Task;
        });
        _driver.Step();
        Assert.Equal(
            ("게임 플레이를 위해 인터넷 연결이 필요합니다.", "Go"),
            (overlay.messageText.Value, overlay.confirmButtonText.Value)
        );
        _driver.Click(overlay.confirmButton);
        _driver.Click(overlay.confirmButton);
        Assert.Equal(1, tries);
        asked.SetException(new InvalidOperationException("still offline"));
        _driver.Run(0.1f);
        Assert.True(overlay.IsOpen && overlay.confirmButton.isPressable);
        overlay.Show("test", overlay.Hide);
        Assert.Equal("다시 시도", overlay.confirmButtonText.Value);
        _driver.Click(overlay.confirmButton);
        _driver.Step();
        Assert.False(overlay.IsOpen || _driver.Game.Screens.Covers(new(60, 900)));

        // Without the canvas in front of the covers the hub has prompts of its own.
        _driver.Game.Remove<INetworkPrompts>(_driver.Find<TransitionCanvasManager>());
        Hub.connection.ShowReconnect("");
        Hub.loading.Show();
        _driver.Step();
        _driver.Click(Hub.loading.networkReconnectPopup.reconnectButton);
        Assert.True(Hub.connection.IsReconnectClicked);
        Hub.ShowInternetDisconnectAndRestart("lost");
        _driver.Run(0.3f);
        Assert.True(
            Popups.Get<InternetDisconnectPopupUI>().IsOpen
                && !Hub.connection.IsReconnectClicked
                && !Hub.loading.loadingPopup.Object.IsActive
        );
        _driver.Press(Key.Escape);
        Assert.True(Popups.Get<InternetDisconnectPopupUI>().IsOpen);
    }

    [Fact]
    public void A_tab_tells_which_page_is_seen()
    {
        PlaygroundList list = Popups.Get<PlaygroundList>();
        list.Open();
        _driver.Run(0.3f);
        _driver.Click(list.tabs.All[(int)ListFace.Empty]);
        Assert.Equal(
            [false, false, true, false, false],
            list.tabs.All.Select(tab => tab.Object.Get<TabFace>()?.label.color is not null)
        );
    }

    [Fact]
    public void Another_scene_in_the_middle_of_everything_leaves_nothing_stuck()
    {
        Popups.Get<GiveUpPopup>().Open(null, null);
        Hub.rewards.Show(ItemIDType.RedHeart, 1);
        Hub.loading.ShowIfSlow(0.2f);
        Hub.loading.ShowDuring(Wait());
        Hub.ShowSystemMessage("Bag full", 1);
        PopupCanvasManager old = Hub;
        _driver.Game.Scenes.Load("playground");
        _driver.Run(1);
        Assert.NotSame(old, Hub);
        Assert.False(
            old.IsAlive || PlayWaits || Hub.loading.loadingPopup.Object.IsActive || _driver.Game.Clock.Scale == 0
        );
        Hub.rewards.Show(ItemIDType.RedHeart, 1);
        _driver.Run(0.5f);
        Assert.True(Popups.Get<RewardPopup>().IsOpen && PlayWaits);

        static IEnumerator Wait()
        {
            while (true)
                yield return null;
        }
    }

    [Fact]
    public void Opening_everything_ten_times_leaves_nothing_behind()
    {
        PopupUI[] popups =
        [
            .. typeof(PopupUI)
                .Assembly.GetTypes()
                .Where(type => type.IsSubclassOf(typeof(PopupUI)) && !type.IsAbstract)
                .Select(Get),
        ];
        Round();
        int objects = Count(_driver.Game.Tree.Root),
            listeners = Listeners();
        for (int i = 0; i < 10; i++)
            Round();
        Assert.Equal((objects, listeners), (Count(_driver.Game.Tree.Root), Listeners()));
        Assert.False(PlayWaits);

        static PopupUI Get(Type type) =>
            (PopupUI)typeof(Popups).GetMethod(nameof(Popups.Get)).MakeGenericMethod(type).Invoke(null, null);

        void Round()
        {
            // More than ever lie above each other in play; with all of them at once each picture would take long.
            foreach (PopupUI[] some in popups.Chunk(12))
            {
                foreach (PopupUI popup in some)
                    popup.Open();
                _driver.Run(0.3f);
                for (int left = some.Length; left > 0; left--)
                {
                    Stack.CurrentOpenPopup.Close();
                    _driver.Run(0.25f);
                }
            }
        }

        int Listeners()
        {
            var buttons = new List<Button>();
            Hub.Object.GetAllInChildren(buttons, alsoInactive: true);
            return buttons.Sum(button =>
                new[] { "Clicked", "Authored", "Held" }.Sum(name =>
                    (
                        typeof(Button)
                            .GetField(
                                name,
                                System.Reflection.BindingFlags.NonPublic | System.Reflection.BindingFlags.Instance
                            )
                            ?.GetValue(button) as Delegate
                    )
                        ?.GetInvocationList()
                        .Length ?? 0
                )
            );
        }
    }

    [Theory]
    [InlineData("ko")]
    [InlineData("en")]
    public void No_text_runs_out_of_its_room(string language)
    {
        Game.Of<Texts>().Language = language;
        Popups.Get<RewardPopup>().SetupReward(ItemIDType.RedHeart, int.MaxValue);
        var texts = new List<Text>();
        foreach (SceneObject root in _driver.Game.Tree.Root.Children)
            root.GetAllInChildren(texts, alsoInactive: true);
        foreach (Text text in texts)
            for (SceneObject? at = text.Object; at is not null; at = at.Parent)
                at.IsOn = true;
        _driver.Game.Screens.Layout();
        foreach (Text text in texts)
            if (text.Object.Get<Box>() is { } box)
            {
                System.Numerics.Vector2 wish = text.SizeIn(box.Size);
                Assert.True(
                    wish.X <= box.Size.X + 1 && wish.Y <= box.Size.Y + 1,
                    $"\"{text.Value}\" of {text.Object} needs {wish}, has {box.Size}"
                );
            }
    }

    double Now => (_driver.Game.Clock.Step + 0.5) / Clock.StepsPerSecond;

    static int Count(SceneObject at) => 1 + at.Children.Sum(Count);
}
