/*
 * Walks through the item database, blessings aside, and the profile frames, and checks pictures,
 * names and descriptions in the languages the game knows. All is filled from the driver's data on
 * first use and then kept. The language tests switch Texts.Language and read the words afresh
 * after that, because they depend on it. The last two tests follow the line that tells where a
 * reward is spent and what still has to happen first.
 */
using System.Numerics;
using Engine;
using Xunit;

/// <summary>All rewards that content and server can give, as players see them and read about them.</summary>
public sealed class EveryRewardTests : IDisposable
{
    readonly GameDriver _driver = GameDriver.Start("ground");

    /// <summary>Blessings have a screen of their own.</summary>
    IReadOnlyList<Item> All =>
        field ??= [
            .. _driver.Find<DataManager>().ItemDB.All.Where(static item => item.itemCategory != ItemCategory.Blessing),
        ];

    public void Dispose() => _driver.Dispose();

    [Fact]
    public void Each_has_a_picture_of_its_own()
    {
        // Files and the server name what they give by these, from the first that is no blessing.
        Assert.All(Enum.GetValues<ItemIDType>().Where(static id => id >= ItemIDType.GoldCoin), id =>
            Assert.Contains(All, item => item.itemID == (int)id)
        );
        // Holds the first item found for each picture name. A later one with the same picture
        // passes if both are equipment with the same localizedName. The message looks the picture
        // up here even when the check succeeds, so TryAdd has to run before it.
        var seen = new Dictionary<string, Item>();
        // The steps of a piece share its picture, and differ by frame and stars.
        Assert.All(All, item =>
            Assert.True(
                seen.TryAdd(item.itemIcon.Name, item)
                    || seen[item.itemIcon.Name] is EquipmentItem known
                        && item is EquipmentItem
                        && known.localizedName == item.localizedName,
                $"{item.Name} looks like {seen[item.itemIcon.Name].Name}"
            )
        );
    }

    [Fact]
    public void In_each_language_its_name_is_its_own_and_it_says_what_it_is_for()
    {
        Texts texts = Game.Of<Texts>();
        ItemSubPopupUI about = Popups.Get<ItemSubPopupUI>();
        foreach (string language in texts.Languages)
        {
            texts.Language = language;
            // Starts empty for each language, as two languages may share a name. Add returns false
            // for a name that is taken, which fails the item.
            var names = new HashSet<string>();
            Assert.All(All.DistinctBy(static item => item.localizedName), item =>
                Assert.True(names.Add(EquipmentNames.Of(item)), $"{language}: {item.Name} is called like another")
            );
            foreach (Item item in All)
            {
                string[] said;
                // What is found and spent in the same run needs no place for it.
                bool isForRun =
                    item is { itemCategory: ItemCategory.Consumable } or { Name: "GoldCoin" or "SilverCoin" };
                if (item is EquipmentItem piece)
                    said =
                    [
                        .. ShownStat.Of(new(piece)).Select(static line => line.Name),
                        .. piece.subOptions.Select(EquipmentSubOptionLocalizationUtil.GetDisplayText),
                    ];
                else
                {
                    // The popup's texts are read after it is filled for this item. A hidden
                    // description becomes an empty line, which the check below rejects, while a
                    // hidden use line is left out.
                    about.Prepare(item, null);
                    said =
                    [
                        about.itemNameText.Value,
                        about.descriptionText.Object.IsOn ? about.descriptionText.Value : "",
                        .. about.useText.Object.IsOn ? [about.useText.Value] : Array.Empty<string>(),
                    ];
                }
                // Things for the run must show two lines, name and description; a use line would
                // make three and fail. For others Math.Max demands three or more: 2 is compared
                // with 3 and fails, 5 with 5 and passes.
                Assert.True(
                    said.Length == (isForRun ? 2 : Math.Max(3, said.Length))
                        && said.All(static line => line.Trim().Length > 0),
                    $"{language}: {item.Name} says \"{string.Join("\", \"", said)}\""
                );
            }
        }
    }

    [Fact]
    public void In_each_language_a_reward_has_room_for_all_words_of_its_name()
    {
        // One card is opened, and its name label is reused to measure the names of the other
        // items.
        _driver.Find<PopupCanvasManager>().rewards.Show(ItemIDType.StarSeed, 1);
        _driver.Run(1);
        Text name = _driver.Find<RewardCard>().itemName;
        Vector2 room = name.Object.Get<Box>().Size;
        var broken = new List<string>();
        foreach (string language in Game.Of<Texts>().Languages)
        {
            Game.Of<Texts>().Language = language;
            foreach (Item item in All)
            {
                name.Value = EquipmentNames.Of(item);
                // A name fails if it needs more height than the box by over 1, or if a word is
                // broken. Failures are gathered so that one run lists them all.
                if (name.SizeIn(room).Y > room.Y + 1 || name.BreaksWord)
                    broken.Add($"{language}: {name.Value}");
            }
        }
        Assert.Empty(broken.Distinct());
    }

    /// <summary>Frames of profiles are the only rewards that are no items.</summary>
    [Fact]
    public void Each_frame_looks_like_no_other_and_says_in_each_language_how_it_is_won()
    {
        ProfileFrameEntry[] frames = [.. _driver.Content.All<ProfileFrameEntry>()];
        // DistinctBy drops later frames with a sprite already seen, so the lists differ as soon as
        // two share one. The check of the words works the same way and drops blank ones too.
        Assert.Equal(frames, frames.DistinctBy(static frame => frame.sprite));
        foreach (string language in Game.Of<Texts>().Languages)
        {
            Game.Of<Texts>().Language = language;
            string[] said = [.. frames.Select(static frame => ProfileFrameRegistry.GetUnlockConditionText(frame.Name))];
            Assert.Equal(said, said.Where(static words => words.Trim().Length > 0).Distinct());
        }
    }

    [Theory]
    [InlineData(ItemIDType.StarSeed, 0, "Astra")]
    [InlineData(ItemIDType.GoldenKey, 2, "Modes, after you clear stage 3")]
    [InlineData(ItemIDType.AccelerationTicket, 2, "Sweep, after you clear stage 3")]
    [InlineData(ItemIDType.StoneShard, 3, "Stones, after you clear stage 5")]
    [InlineData(ItemIDType.PassExp, 3, "Pass")]
    [InlineData(ItemIDType.Chocolate, 0, "Bag")]
    public void A_tap_tells_where_it_is_spent_and_what_it_waits_for(ItemIDType item, int clearedStages, string use)
    {
        Game.Of<Texts>().Language = Texts.English;
        // The save holds the highest stage counted from 0: with 2 stages cleared it is 1, and with
        // none it is -1.
        _driver.Find<SaveLoadDataManager>().Server.highestNormalStageCleared = clearedStages - 1;
        _driver.Find<PopupCanvasManager>().rewards.Show(item, 12_000);
        _driver.Run(1);
        RewardCard cell = _driver.Find<RewardCard>();
        Assert.Equal(
            ("x12,000", EquipmentNames.Of(All.First(known => known.itemID == (int)item))),
            (cell.slot.amount.Value, cell.itemName.Value)
        );
        _driver.Click(cell);
        _driver.Run(0.5f);
        Assert.Equal((true, use), (Popups.Get<ItemSubPopupUI>().IsOpen, Popups.Get<ItemSubPopupUI>().useText.Value));
    }

    [Fact]
    public void Astra_waits_for_the_seeds_of_a_first_star()
    {
        using GameDriver driver = GameDriver.Start("ground", language: "en", teaches: true);
        ServerAuthorityData known = driver.Find<SaveLoadDataManager>().Server;
        known.starSeed = 0;
        // The cost is asked of AstraManager, so the expected words follow a change of price.
        string seeds = $"<sprite=icons/star-seed> {AstraManager.GetUpgradeCostForStatLevel(1)}";
        ItemUse use = driver.Content.Get<ItemUse>("Beanstalk");
        Assert.Equal($"Astra: opens after 4 more runs, with {seeds}", use.Written);
        // The same ItemUse is read again, and its text has to follow the save: the wait for runs
        // drops out while the seeds remain.
        known.heroPickUpTutorialDone = true;
        Assert.Equal($"Astra: opens once you have {seeds}", use.Written);
    }
}
