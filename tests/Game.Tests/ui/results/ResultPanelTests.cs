/*
 * Runs the game's result panel and checks what the player can read and press while a result comes,
 * stands and goes. xUnit makes a new instance for each case, so driver, panel and counter start
 * afresh. A test hands a result to Panel.Show, lets time pass with the driver, and then reads the
 * panel's texts and active objects. Time must be run by hand, because numbers, buttons and fades
 * come only as it passes. The callbacks given to Show and Hide add to one counter, which tells how
 * often the panel has called back.
 */
using Engine;
using Xunit;

public sealed class ResultPanelTests : IDisposable
{
    readonly GameDriver _driver = GameDriver.Start("results");
    /// <summary>
    /// Confirming mostly adds 1 and hiding 10, so the sum tells which callbacks ran: 11 is one of
    /// each, while 2 would be a double confirmation.
    /// </summary>
    int _confirmed;

    ResultPanel Panel => _driver.Find<ResultPanel>();

    public void Dispose() => _driver.Dispose();

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void A_result_is_read_before_it_is_confirmed_and_confirmed_once(bool isVictory)
    {
        Panel.Show(isVictory, () => _confirmed++);
        Button confirm = isVictory ? Panel.victoryConfirmButton : Panel.defeatConfirmButton;
        Assert.Equal(
            (isVictory, !isVictory),
            (Panel.resultVictoryGO.Object.IsActive, Panel.resultDefeatGO.Object.IsActive)
        );
        // At 1.15 seconds the button must still be missing, so that nobody confirms unread. At
        // 1.45 it must be there to be clicked.
        _driver.Run(1.15f);
        Assert.False(confirm.Object.IsActive);
        _driver.Run(0.3f);
        _driver.Click(confirm);
        // The second press goes straight to the button, without a touch, and must not reach the
        // callback again.
        confirm.Press();
        Assert.Equal(1, _confirmed);
        Panel.Hide(() => _confirmed += 10);
        // The callback of Hide brings the count from 1 to 11, and 0.2 seconds are enough for the
        // panel to be fully transparent with both of its halves off.
        _driver.Run(0.2f);
        Assert.Equal(
            (11, 0, false),
            (
                _confirmed,
                Panel.canvasGroup.alpha,
                Panel.resultVictoryGO.Object.IsActive || Panel.resultDefeatGO.Object.IsActive
            )
        );
    }

    [Fact]
    public void Numbers_count_up_one_after_the_other()
    {
        // This makes 3725 seconds, which must read 1:02:05. The two minutes and five seconds show
        // that both are filled up to two digits.
        const int SecondsOfPlay = 1 * 3600 + 2 * 60 + 5;
        Show(new RunTally(Floor: 17, Floors: 30, SecondsOfPlay, Kills: 1234, Gold: 56789, Karma: 42));
        ResultNumbers numbers = Panel.defeat.numbers;
        // At this moment the time has left zero while the gold still waits for its turn. That is
        // what proves the order.
        _driver.Run(0.45f);
        Assert.NotEqual("0:00", numbers.time.Value);
        Assert.Equal("0", numbers.gold.Value);
        _driver.Run(3);
        Assert.Equal(
            ["17 / 30", "1:02:05", "1,234", "56,789", "42"],
            new[] { numbers.floor, numbers.time, numbers.kills, numbers.gold, numbers.karma }.Select(text => text.Value)
        );
    }

    /// <summary>Nobody sells anything before the first defeat, so the player could do nothing about it.</summary>
    [Fact]
    public void A_first_defeat_says_nothing_of_the_gold_that_is_left()
    {
        // With this flag set the line of gold stays off, although the tally has 95 of it. Karma is
        // still told, so the other numbers do not depend on the flag.
        SaveLoadDataManager.Instance.Server.deathTutorialStarted = true;
        Show(new RunTally(10, 10, 0, 0, Gold: 95, Karma: 6));
        _driver.Run(2);
        Assert.Equal((false, "6"), (Panel.defeat.numbers.gold.IsActive, Panel.defeat.numbers.karma.Value));
    }

    /// <summary>The pass opens some stages later.</summary>
    [Fact]
    public void What_can_be_spent_now_is_explained_first_and_only_its_place_is_lit()
    {
        ResultRewardList rewards = Panel.defeat.rewards;
        // The pass points are given first and the gem second, but the gem must be told first. The
        // order comes from what can be used now, not from the list.
        rewards.ShowWon([new(ItemIDType.PassExp, 40), new(ItemIDType.StarGem, 5)]);
        Assert.Equal(
            [("<sprite=icons/gem>", true), ("<sprite=icons/pass-point>", false)],
            rewards.uses.Value.Split('\n').Select(static line => (line.Split(' ')[0], line.Contains("<style=")))
        );
    }

    [Fact]
    public void A_defeat_says_who_struck_the_last_blow()
    {
        EnemyData bat = _driver
            .Content.All<EnemyData>()
            .First(one => one.enemyName.StartsWith("bat", StringComparison.Ordinal));
        // The expected picture comes from a freshly made bat. Its figure may lie under an inactive
        // object, so those are searched too.
        Picture picture = bat.prefab.Make().Object.GetInChildren<Figure>(alsoInactive: true).picture;
        Show(new RunTally(1, 10, 0, 0, 0, 0, new(bat.displayName, picture)));
        Assert.Equal(
            (true, "박쥐", false),
            (
                Panel.defeat.feller.Object.IsActive,
                Panel.defeat.feller.who.Value,
                Panel.defeat.feller.otherwise.Object.IsActive
            )
        );
        // The second result has no tally and so no feller. The panel is used again, and the bat of
        // the first result must not stay on it.
        Panel.Show(false, null);
        Assert.Equal(
            (false, true),
            (Panel.defeat.feller.Object.IsActive, Panel.defeat.feller.otherwise.Object.IsActive)
        );
    }

    [Fact]
    public void A_result_shows_its_own_board()
    {
        var board = new BlessInstance?[4, 4];
        // The first index is the column and the second the row. On a board four wide [3, 1]
        // becomes slot 1 * 4 + 3 = 7, which is the one looked at below.
        board[3, 1] = new BlessInstance(_driver.Content.Get<Bless>("fork"), 1);
        TagColorMapping colors = _driver.Content.Get<TagColorMapping>("tag-colors");
        Panel.Show(new RunResult(IsVictory: true, []) { Board = new(board, 4, [true], colors, null) }, null);
        BingoBoardView large = Panel.victory.largeBoard,
            small = Panel.victory.smallBoard;
        // A board of size 4 belongs to the large view, and the small one must be off at the same
        // time. The list with a single true marks slot 0 as cursed.
        Assert.Equal((true, false), (large.Object.IsActive, small.Object.IsActive));
        Assert.Equal(
            (colors.GetColorByTag(BlessTag.Time), true),
            (large.slots[7].setImage.tint, large.slots[0].cursedVisual?.Object.IsActive)
        );
    }

    /// <summary>As others do who build on this game.</summary>
    [Fact]
    public void A_result_can_be_given_in_pieces()
    {
        // Board and rewards are handed over before Show, which then takes them up. The rewards
        // outlast the first result, so both rounds read x5.
        Panel.SetResultBoardData(new BlessInstance?[4, 4], 4, null, null, null);
        Panel.SetVictoryRewards([new(ItemIDType.StarGem, 5)]);
        foreach (bool isLarge in (bool[])[true, false])
        {
            Panel.Show(isVictory: true, () => _confirmed++);
            // The board is used up by the first result. The second one shows the board in play.
            Assert.Equal(
                (isLarge, "x5"),
                (Panel.victoryBoardView4x4.Object.IsActive, Panel.victoryRewardSlots[0].amountText.Value)
            );
        }
        // This takes the place of the callback that Show was given. The count ends at 10, and 11
        // would mean that both had run.
        Panel.SetOnConfirm(() => _confirmed += 10);
        _driver.Run(1.5f);
        _driver.Click(Panel.victoryConfirmButton);
        Assert.Equal(10, _confirmed);
    }

    [Fact]
    public void Rewards_fill_the_slots_there_are()
    {
        // Nine rewards meet six slots: the first six are shown in their order, up to 6 * 12,345 =
        // 74,070, and the rest is left out without an error. Only the second has a known item, so
        // it alone has an icon.
        Show([
            .. Enumerable
                .Range(1, 9)
                .Select(i => new RewardPopup.RewardItemData(i == 2 ? ItemIDType.StarGem : default, i * 12345)),
        ]);
        Assert.Equal(
            ["x12,345", "x24,690", "x37,035", "x49,380", "x61,725", "x74,070"],
            Panel.defeatRewardSlots.Select(slot => slot.amountText.Value)
        );
        // An item that no catalog knows shows how many there are.
        Assert.Equal([null, "icons/gem"], Panel.defeatRewardSlots[..2].Select(slot => slot.iconImage.picture?.Name));
        // Without rewards the whole block is switched off, even after a result that had filled it.
        Show([]);
        Assert.False(Panel.defeatRewardsRoot.Object.IsActive);
    }

    /// <summary>Shells are his already, but nothing else says that he has found some.</summary>
    [Fact]
    public void The_first_of_each_kind_says_what_it_is_for_and_where()
    {
        Game.Of<Texts>().Language = Texts.English;
        string[] told =
        [
            "Feeds Astra, a star plant that makes every hero stronger. Where to use: Astra",
            "A precious gem for the shop and for summons. Where to use: Shop",
            "Trade it for gear and hero skins at the exchange. Where to use: Exchange",
        ];
        // There is room for two. The third is explained when it is won again.
        Show(isVictory: false, ItemIDType.StarSeed, ItemIDType.StarGem);
        // The two won things come before the found coins and take both places for words. The coins
        // still get the third slot, with their amount of 12.
        Assert.Equal(told[..2], Read(Panel.defeat.rewards.uses));
        Assert.Equal("x12", Panel.defeatRewardSlots[2].amountText.Value);
        Show(isVictory: true, ItemIDType.StarSeed, ItemIDType.StarGem);
        Assert.Equal(told[2..], Read(Panel.victory.rewards.uses));
        // By now all three kinds have been explained, so the uses go off and the line about the
        // reward takes their place.
        Show(isVictory: true, ItemIDType.StarSeed, ItemIDType.StarGem);
        Assert.Equal((false, true), (Panel.victory.rewards.uses.IsActive, Panel.victory.rewards.about.IsActive));

        void Show(bool isVictory, params IEnumerable<ItemIDType> won)
        {
            Panel.Show(
                new RunResult(isVictory, [.. won.Select(static item => new RewardPopup.RewardItemData(item, 50))])
                {
                    Tally = new(1, 10, 0, 0, 0, 0) { Finds = [new(ItemIDType.EventCoin, 12)] },
                },
                null
            );
            _driver.Run(0.1f);
        }

        // A text that is switched off reads as no lines, so words left in it from an earlier
        // result do not count as shown.
        static string[] Read(Text uses) =>
            uses.IsActive
                ?
                [
                    .. uses
                        .Value.Split('\n')
                        .Select(static line => BlessingInfoVisController.StripRichText(line).Trim()),
                ]
                : [];
    }

    [Fact]
    public void Who_gets_back_what_he_paid_also_reads_of_what_he_found()
    {
        // The gem that is given back and the twelve coins that were found stand side by side, each
        // in a slot of its own.
        Panel.Show(
            new RunResult(IsVictory: false, [new(ItemIDType.StarGem, 1)])
            {
                AreGivenBack = true,
                Tally = new(1, 10, 0, 0, 0, 0) { Finds = [new(ItemIDType.EventCoin, 12)] },
            },
            null
        );
        _driver.Run(0.1f);
        Assert.Equal(
            ["x1", "x12"],
            Panel
                .defeatRewardSlots.Where(static slot => slot.Object.IsActive)
                .Select(static slot => slot.amountText.Value)
        );
    }

    [Fact]
    public void A_press_tells_what_a_won_thing_is_for()
    {
        Show([new(ItemIDType.StarSeed, 3)]);
        // With one reward its name stands there before anything is pressed.
        Assert.Equal(
            Game.Of<Texts>().Of(DataManager.Instance.ItemDB.GetItemByID((int)ItemIDType.StarSeed).localizedName),
            Panel.defeat.rewards.about.Value
        );
        _driver.Run(1.5f);
        _driver.Click(Panel.defeatRewardSlots[0].button);
        _driver.Run(0.5f);
        ItemSubPopupUI about = Popups.Get<ItemSubPopupUI>();
        Assert.Equal((true, "StarSeed", true), (about.IsOpen, about.CurrentItem?.Name, about.useText.Value.Length > 0));
        // Escape closes the words, which lie in front of the result.
        _driver.Press(Key.Escape);
        _driver.StepUntil(() => !about.IsOpen, 1);
    }

    [Fact]
    public void The_next_thing_is_told_also_while_the_words_about_the_last_one_go()
    {
        Show([new(ItemIDType.StarSeed, 3), new(ItemIDType.StarGem, 5)]);
        _driver.Run(1.5f);
        _driver.Click(Panel.defeatRewardSlots[0].button);
        _driver.Run(0.5f);
        _driver.Tap(new(540, 1800));
        ItemSubPopupUI about = Popups.Get<ItemSubPopupUI>();
        // The popup is closed already but still on the screen while it goes. The next click falls
        // into just this moment and must open it again with the other item.
        Assert.Equal((false, true), (about.IsOpen, about.IsActive));
        _driver.Click(Panel.defeatRewardSlots[1].button);
        _driver.Run(0.5f);
        Assert.Equal((true, "StarGem"), (about.IsOpen, about.CurrentItem?.Name));
    }

    [Fact]
    public void A_result_with_a_wrong_board_can_be_confirmed()
    {
        // A board that says it is larger than it is.
        Panel.Show(
            new RaidResult(new() { finalScore = 1_500 }) { Board = new(new BlessInstance?[1, 1], 4, null, null, null) },
            () => _confirmed++
        );
        // The claimed size of 4 does not fit the single cell. The panel only logs a warning and
        // goes on, so that score and button still come and the player is not stuck.
        Assert.Contains(_driver.Log.Warnings, warning => warning.Contains("not complete", StringComparison.Ordinal));
        _driver.Run(1.5f);
        Assert.Equal("1,500", Panel.borderBlockadeFinalScoreText.Value);
        _driver.Click(Panel.borderBlockadeConfirmButton);
        Assert.Equal(1, _confirmed);
    }

    [Fact]
    public void A_festival_without_a_picture_of_its_hero_can_be_confirmed()
    {
        Panel.song.hero = null;
        Panel.Show(new SongResult(1, 2, 3, 4), () => _confirmed++);
        // The button comes only after the last number, so the wait is longer than the 3.51 seconds
        // within which the next test sees it.
        _driver.Run(4);
        _driver.Click(Panel.moonEventConfirmButton);
        Assert.Equal(1, _confirmed);
    }

    [Fact]
    public void The_festival_shows_its_button_after_its_last_number()
    {
        // The reward has an amount of 5 but no item, so there is nothing to show and its block
        // stays off.
        Panel.Show(new SongResult(123456, 7, 8, 9) { Reward = (null, 5) }, null);
        Assert.False(Panel.moonEventRewardsRoot.Object.IsActive);
        // The two checks enclose the moment in which the button comes: not yet at 3.46 seconds,
        // but there at 3.51.
        _driver.Run(3.46f);
        Assert.False(Panel.moonEventConfirmButton.Object.IsActive);
        _driver.Run(0.05f);
        Assert.Equal(
            (true, "123,456", "9"),
            (
                Panel.moonEventConfirmButton.Object.IsActive,
                Panel.moonEventScoreText.Value,
                Panel.moonEventMissText.Value
            )
        );
    }

    [Fact]
    public void A_result_that_is_hidden_while_it_still_comes_fades_from_there()
    {
        Panel.Show(true, null);
        _driver.Run(0.05f);
        Panel.Hide();
        // No time has passed since Hide, so this is the transparency at which the coming was
        // broken off. A fade that began at 1 would leave the range.
        Assert.InRange(Panel.canvasGroup.alpha, 0.3f, 0.7f);
        _driver.Run(0.02f);
        Assert.InRange(Panel.canvasGroup.alpha, 0.1f, 0.6f);
    }

    [Fact]
    public void Whoever_waits_for_it_to_be_hidden_hears_it_whatever_comes_next()
    {
        Panel.Show(true, null);
        Panel.Hide(() => _confirmed++);
        // A second Hide while the first still fades must not drop the first callback: 1 + 10 = 11.
        Panel.Hide(() => _confirmed += 10);
        _driver.Run(0.2f);
        Assert.Equal(11, _confirmed);
        Panel.Show(true, null);
        Panel.Hide(() => _confirmed++);
        // Show breaks off the fade, and the waiting callback must be called at once. No time is
        // run before the check, which expects 11 + 1 = 12.
        Panel.Show(false, null);
        Assert.Equal(12, _confirmed);
    }

    [Fact]
    public void Kills_belong_to_one_run()
    {
        SaveLoadDataManager save = _driver.Find<SaveLoadDataManager>();
        Enemy fallen = _driver.Content.Get<Template>("slime").Get<Enemy>();
        // The larger number comes first. A count carried over from the run before would read 3
        // instead of 1 in the second round.
        foreach (int kills in (int[])[2, 1])
        {
            Runs.Begin(save);
            // The death is only announced, without a fight, so nothing else can add to the count.
            for (int i = 0; i < kills; i++)
                _driver.Find<EventManager>().OnEnemyDied?.Invoke(fallen);
            Assert.Equal(kills, _driver.Find<GameManager>().RunKills);
        }
    }

    void Show(RunTally tally) => Panel.Show(new RunResult(IsVictory: false, []) { Tally = tally }, null);

    void Show(RewardPopup.RewardItemData[] won) => Panel.Show(new RunResult(IsVictory: false, won), null);
}
