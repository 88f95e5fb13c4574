/*
 * Checks how the spelled-out gifts of a letter become one canonical name, and what follows from
 * that name: the picture in the mail row, the change to the bag and the mark on the collection.
 * The service is called through its static members, while the driver supplies the running game
 * with its items and its save.
 */
using Engine;
using Xunit;
using static MailService;

/// <summary>Letters spell what they hold in many ways.</summary>
public sealed class MailNameTests : IDisposable
{
    readonly GameDriver _driver = GameDriver.Start("ground");

    public void Dispose() => _driver.Dispose();

    /// <summary>
    /// Each spelling between slashes must give the same name, and an empty name means that the gift
    /// is unknown. Texts with bars are trimmed and otherwise kept whole, but one with a single bar
    /// at its end is refused.
    /// </summary>
    [Theory]
    [InlineData("Star Gems/STAR_GEM/star-gem/ 2007 /ShineCrystal/sc", "star_gem")]
    [InlineData("stamina/Satiety", "satiety")]
    [InlineData("Secret_Key/golden key/4002", "golden_key")]
    [InlineData("2051/timed-chocolate", "timed_chocolate")]
    [InlineData("2008/fragment_bronik/Fragment Bronik", "fragmentbronik")]
    [InlineData("fragment_newhero", "fragmentnewhero")]
    [InlineData("fragment", "fragment")]
    [InlineData("sweep_ticket/2043", "acceleration_ticket")]
    [InlineData(
        " common_reward_v2|character|2044|fragmentChatri|| ",
        "common_reward_v2|character|2044|fragmentChatri||"
    )]
    [InlineData("preserved_food/Preserved Food", "preserved_food")]
    [InlineData("unknown/0/-1/2002/2018/2019/2039/2049/2050/4001", "")]
    [InlineData("herofragment/ /common_reward_v2|character|2044|fragmentChatri|", "")]
    public void Each_thing_has_one_name(string spellings, string name)
    {
        foreach (string spelling in spellings.Split('/'))
            Assert.Equal(name, ToCanonicalRewardType(spelling));
        // The result is put in again: a canonical name must stay as it is.
        Assert.Equal(name, ToCanonicalRewardType(name));
    }

    [Theory]
    [InlineData("gold Gold_Coin coins 2001 GoldCoin", ItemIDType.GoldCoin)]
    [InlineData("sc shine-crystal star_gem", ItemIDType.StarGem)]
    [InlineData("timed_chocolate", ItemIDType.TimedChocolate)]
    [InlineData("99999 nothing satiety", null)]
    public void A_letter_shows_the_pictures_of_its_gifts(string gifts, ItemIDType? item)
    {
        // A null item expects no picture. Satiety is such a case: it has a name but no item to
        // show.
        Picture? picture = item is { } known
            ? _driver.Find<DataManager>().ItemDB.GetItemByID((int)known).itemIcon
            : null;
        foreach (string gift in gifts.Split(' '))
            Assert.Same(picture, MailItemUI.ItemOf(gift)?.itemIcon);
    }

    [Fact]
    public void What_lies_in_the_bag_of_a_run_is_added_here_and_the_rest_by_the_server()
    {
        SaveLoadDataManager save = _driver.Find<SaveLoadDataManager>();
        save.InitializeFromLocal();
        int gold = save.Runtime.inventory.gold,
            keys = save.Runtime.inventory.keys;
        Assert.True(
            Apply(
                new()
                {
                    ["gold"] = 100,
                    ["star_gem"] = 50,
                    ["Satiety"] = 5,
                }
            )
        );
        // One unknown gift makes the answer false, yet the keys beside it are still added.
        Assert.False(Apply(new() { ["mystery"] = 3, ["keys"] = 2 }));
        Assert.Equal((gold + 100, keys + 2), (save.Runtime.inventory.gold, save.Runtime.inventory.keys));

        bool Apply(Dictionary<string, int> rewards) => _driver.Ask(_ => ApplyRewardsAsync(rewards, "a"));
    }

    [Fact]
    public void Only_gifts_that_lie_in_the_collection_put_a_mark_on_it()
    {
        Assert.True(Marks("chocolate", 1));
        Assert.True(Marks("fragment_zin", 2));
        Assert.False(Marks("gold", 5));
        Assert.False(Marks("satiety", 5));
        // An amount of zero brings nothing and so sets no mark.
        Assert.False(Marks("chocolate", 0));

        static bool Marks(string type, int amount) =>
            HasCollectionInventoryReward([new() { type = type, amount = amount }]);
    }
}
