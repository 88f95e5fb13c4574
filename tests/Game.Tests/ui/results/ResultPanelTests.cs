using Engine;
using Xunit;

public sealed class ResultPanelTests : IDisposable
{
    readonly GameDriver _driver = GameDriver.Start("results");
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
        _driver.Run(1.15f);
        Assert.False(confirm.Object.IsActive);
        _driver.Run(0.3f);
        _driver.Click(confirm);
        confirm.Press();
        Assert.Equal(1, _confirmed);
        Panel.Hide(() => _confirmed += 10);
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
        const int SecondsOfPlay = 1 * 3600 + 2 * 60 + 5;
        Panel.SetRunTally(new(Floor: 17, Floors: 30, SecondsOfPlay, Kills: 1234, Gold: 56789, Karma: 42, Hero: null));
        Panel.Show(false, null);
        ResultNumbers numbers = Panel.defeatNumbers;
        _driver.Run(0.45f);
        Assert.NotEqual("0:00", numbers.time.Value);
        Assert.Equal("0", numbers.gold.Value);
        _driver.Run(1.2f);
        Assert.Equal(
            ["17 / 30", "1:02:05", "1,234", "56,789", "42"],
            new[] { numbers.floor, numbers.time, numbers.kills, numbers.gold, numbers.karma }.Select(text => text.Value)
        );
    }

    [Fact]
    public void A_defeat_says_who_struck_the_last_blow()
    {
        EnemyData bat = _driver
            .Content.All<EnemyData>()
            .First(one => one.enemyName.StartsWith("bat", StringComparison.Ordinal));
        Panel.SetRunTally(
            new(
                1,
                10,
                0,
                0,
                0,
                0,
                null,
                new(bat.displayName, bat.prefab.Make().Object.GetInChildren<Figure>(alsoInactive: true).picture)
            )
        );
        Panel.Show(false, null);
        Assert.Equal(
            (true, "박쥐", false),
            (Panel.feller.Object.IsActive, Panel.feller.who.Value, Panel.feller.otherwise.Object.IsActive)
        );
        Panel.Show(false, null);
        Assert.Equal((false, true), (Panel.feller.Object.IsActive, Panel.feller.otherwise.Object.IsActive));
    }

    [Fact]
    public void A_kept_board_serves_one_result()
    {
        var board = new BlessInstance?[4, 4];
        board[3, 1] = new BlessInstance(_driver.Content.Get<Bless>("fork"), 1);
        TagColorMapping colors = _driver.Content.Get<TagColorMapping>("tag-colors");
        Panel.SetResultBoardData(board, 4, [true], colors, null);
        Panel.Show(true, null);
        BingoBoardView large = Panel.victoryBoardView4x4,
            small = Panel.victoryBoardView3x3;
        Assert.Equal((true, false), (large.Object.IsActive, small.Object.IsActive));
        Assert.Equal(
            (colors.GetColorByTag(BlessTag.Time), true),
            (large.slots[7].setImage.tint, large.slots[0].cursedVisual?.Object.IsActive)
        );
        // The board in play is a small one.
        Panel.Show(true, null);
        Assert.Equal((false, true), (large.Object.IsActive, small.Object.IsActive));
    }

    [Fact]
    public void Rewards_fill_the_slots_there_are()
    {
        Panel.SetDefeatRewards([
            .. Enumerable
                .Range(1, 9)
                .Select(i => new RewardPopup.RewardItemData(i == 2 ? ItemIDType.StarGem : default, i * 12345)),
        ]);
        Panel.Show(false, null);
        Assert.Equal(
            ["x12,345", "x24,690", "x37,035", "x49,380", "x61,725", "x74,070"],
            Panel.defeatRewardSlots.Select(slot => slot.amountText.Value)
        );
        // An item that no catalog knows shows how many there are.
        Assert.Equal([null, "icons/gem"], Panel.defeatRewardSlots[..2].Select(slot => slot.iconImage.picture?.Name));
        Panel.SetDefeatRewards(null);
        Panel.Show(false, null);
        Assert.False(Panel.defeatRewardsRoot.Object.IsActive);
    }

    /// <summary>Shells are his already, but nothing else says that he has found some.</summary>
    [Fact]
    public void The_first_of_each_kind_says_what_it_is_for_and_where()
    {
        Game.Of<Texts>().Language = Texts.English;
        string[] told =
        [
            "Feeds Astra, a star plant that makes every hero stronger. Astra",
            "A precious gem for the shop and for summons. Shop",
            "Trade it for other things at the exchange. Exchange",
        ];
        // There is room for two. The third is explained when it is won again.
        Show(isVictory: false, ItemIDType.StarSeed, ItemIDType.StarGem);
        Assert.Equal(told[..2], Read(Panel.defeatRewardsUses));
        Assert.Equal("x12", Panel.defeatRewardSlots[2].amountText.Value);
        Show(isVictory: true, ItemIDType.StarSeed, ItemIDType.StarGem);
        Assert.Equal(told[2..], Read(Panel.victoryRewardsUses));
        Show(isVictory: true, ItemIDType.StarSeed, ItemIDType.StarGem);
        Assert.Equal((false, true), (Panel.victoryRewardsUses.IsActive, Panel.victoryRewardsAbout.IsActive));

        void Show(bool isVictory, params IEnumerable<ItemIDType> won)
        {
            Panel.SetRunTally(new(1, 10, 0, 0, 0, 0, null) { Finds = [new(ItemIDType.EventCoin, 12)] });
            Panel.SetDefeatRewards([.. won.Select(static item => new RewardPopup.RewardItemData(item, 50))]);
            Panel.SetVictoryRewards([.. won.Select(static item => new RewardPopup.RewardItemData(item, 50))]);
            Panel.Show(isVictory, null);
            _driver.Run(0.1f);
        }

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
    public void A_press_tells_what_a_won_thing_is_for()
    {
        Panel.SetDefeatRewards([new(ItemIDType.StarSeed, 3)]);
        Panel.Show(false, null);
        Assert.Equal(
            Game.Of<Texts>().Of(DataManager.Instance.ItemDB.GetItemByID((int)ItemIDType.StarSeed).localizedName),
            Panel.defeatRewardsAbout.Value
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
        Panel.SetDefeatRewards([new(ItemIDType.StarSeed, 3), new(ItemIDType.StarGem, 5)]);
        Panel.Show(false, null);
        _driver.Run(1.5f);
        _driver.Click(Panel.defeatRewardSlots[0].button);
        _driver.Run(0.5f);
        _driver.Tap(new(540, 1800));
        ItemSubPopupUI about = Popups.Get<ItemSubPopupUI>();
        Assert.Equal((false, true), (about.IsOpen, about.IsActive));
        _driver.Click(Panel.defeatRewardSlots[1].button);
        _driver.Run(0.5f);
        Assert.Equal((true, "StarGem"), (about.IsOpen, about.CurrentItem?.Name));
    }

    [Fact]
    public void A_result_that_cannot_be_confirmed_is_passed_over()
    {
        Panel.borderBlockadeResultGO = null;
        Panel.ShowBorderBlockadeVictory(new(), () => _confirmed++);
        Assert.Equal(0, _confirmed);
        _driver.Run(0.05f);
        Assert.Equal(1, _confirmed);
        Assert.Single(_driver.Log.Errors);
        _driver.Log.Errors.Clear();
    }

    [Fact]
    public void A_result_with_a_wrong_board_can_be_confirmed()
    {
        // A board that says it is larger than it is.
        Panel.SetResultBoardData(new BlessInstance?[1, 1], 4, null, null, null);
        Panel.ShowBorderBlockadeVictory(new() { finalScore = 1_500 }, () => _confirmed++);
        Assert.Contains(_driver.Log.Warnings, warning => warning.Contains("not complete", StringComparison.Ordinal));
        _driver.Run(1.5f);
        Assert.Equal("1,500", Panel.borderBlockadeFinalScoreText.Value);
        _driver.Click(Panel.borderBlockadeConfirmButton);
        Assert.Equal(1, _confirmed);
    }

    [Fact]
    public void A_festival_without_a_picture_of_its_hero_can_be_confirmed()
    {
        Panel.moonEventHero = null;
        Panel.ShowMoonEvent(1, 2, 3, 4, () => _confirmed++, null, 0);
        _driver.Run(4);
        _driver.Click(Panel.moonEventConfirmButton);
        Assert.Equal(1, _confirmed);
    }

    [Fact]
    public void The_festival_shows_its_button_after_its_last_number()
    {
        Panel.ShowMoonEvent(123456, 7, 8, 9, () => _confirmed++, null, 5);
        Assert.False(Panel.moonEventRewardsRoot.Object.IsActive);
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
        Assert.InRange(Panel.canvasGroup.alpha, 0.3f, 0.7f);
        _driver.Run(0.02f);
        Assert.InRange(Panel.canvasGroup.alpha, 0.1f, 0.6f);
    }

    [Fact]
    public void Whoever_waits_for_it_to_be_hidden_hears_it_whatever_comes_next()
    {
        Panel.Show(true, null);
        Panel.Hide(() => _confirmed++);
        Panel.Hide(() => _confirmed += 10);
        _driver.Run(0.2f);
        Assert.Equal(11, _confirmed);
        Panel.Show(true, null);
        Panel.Hide(() => _confirmed++);
        Panel.Show(false, null);
        Assert.Equal(12, _confirmed);
    }

    [Fact]
    public void Kills_belong_to_one_run()
    {
        SaveLoadDataManager save = _driver.Find<SaveLoadDataManager>();
        Enemy fallen = _driver.Content.Get<Template>("slime").Get<Enemy>();
        foreach (int kills in (int[])[2, 1])
        {
            Runs.Begin(save);
            for (int i = 0; i < kills; i++)
                _driver.Find<EventManager>().OnEnemyDied?.Invoke(fallen);
            Assert.Equal(kills, _driver.Find<GameManager>().RunKills);
        }
    }
}
