/*
 * Checks how names from the server become items and how items get their names back.
 * CanonicalToItemIDType yields an item for whatever it is given, while AccountItems.ItemOf yields
 * null for an unknown name. NameInBag goes the other way, and CommonRewardDescriptor.TryParse
 * decides whether a long reward name is well formed.
 */
using Xunit;

public sealed class AccountItemsTests
{
    /// <summary>
    /// Whatever isn't understood becomes StarGem, even null, so the result can't tell an unknown
    /// name from a real gem. Ignoring underscores doesn't hold for all items: Gold_Coin is known,
    /// health_potion isn't.
    /// </summary>
    [Theory]
    [InlineData("Gold_Coin", ItemIDType.GoldCoin)]
    [InlineData("GOLD COIN", ItemIDType.GoldCoin)]
    [InlineData("secretkey", ItemIDType.GoldenKey)]
    [InlineData("sweepticket", ItemIDType.AccelerationTicket)]
    [InlineData("2043", ItemIDType.AccelerationTicket)]
    [InlineData("HealthPotion", ItemIDType.HealthPotion)]
    [InlineData("3001", ItemIDType.HealthPotion)]
    [InlineData("common_reward_v2|character|2044|fragmentChatri||", ItemIDType.FragmentChatri)]
    [InlineData("common_reward_v2|Inventory|2006|common_item_2006||", ItemIDType.CrystalFragment)]
    [InlineData("common_reward_v2|inventory|77777|common_item_77777||", ItemIDType.StarGem)]
    [InlineData("common_reward_v2|character|2034|fragmentSkin||", ItemIDType.StarGem)]
    [InlineData("health_potion", ItemIDType.StarGem)]
    [InlineData("nonsense", ItemIDType.StarGem)]
    [InlineData(null, ItemIDType.StarGem)]
    public void The_server_may_spell_an_item_in_many_ways(string? name, ItemIDType item) =>
        Assert.Equal(item, ItemManager.CanonicalToItemIDType(name));

    /// <summary>
    /// A null name means that the item has none for the bag, as with GoldCoin. FragmentNiv goes by
    /// its long reward name, so the names don't follow one pattern.
    /// </summary>
    [Theory]
    [InlineData(ItemIDType.FragmentE100, "fragmente100")]
    [InlineData(ItemIDType.FragmentNiv, "common_reward_v2|character|2045|fragmentNiv||")]
    [InlineData(ItemIDType.TicketSunnyBeachBelpa, "ticket_sunny_beach_belpa")]
    [InlineData(ItemIDType.StoneShard, "stone_shard")]
    [InlineData(ItemIDType.GoldCoin, null)]
    public void The_server_is_told_one_name_and_that_name_is_understood_as_well(ItemIDType item, string? name)
    {
        Assert.Equal(name, AccountItems.NameInBag(item));
        if (name is not null)
            Assert.Equal(item, AccountItems.ItemOf(name));
    }

    [Theory]
    [InlineData("Star Gem|star_gem|SC|shine-crystals", ItemIDType.StarGem)]
    [InlineData("5001", (ItemIDType)5001)]
    [InlineData("BorderBlockadeSeason1Coin|2039", ItemIDType.BorderBlockadeSeason1Coin)]
    [InlineData("universalpiece|universal_fragment", ItemIDType.UniversalFragment)]
    [InlineData("border_blockade_season1_coin| |nothing", null)]
    public void The_coin_of_a_price_may_be_spelt_in_many_ways(string spellings, ItemIDType? item) =>
        Assert.All(spellings.Split('|'), name => Assert.Equal(item, AccountItems.ItemOf(name)));

    /// <summary>A second thing of the same name would take its place.</summary>
    [Fact]
    public void Each_name_leads_back_to_its_item() => Assert.All(AccountItems.All, static known =>
        {
            // The D format gives the number of the item as text, so numbers must lead back to the
            // item too.
            Assert.All([known.Name, $"{known.Item}", $"{known.Item:D}", .. known.Others], name =>
                Assert.Equal(known.Item, AccountItems.ItemOf(name))
            );
            Assert.Same(known, AccountItems.Of(known.Item));
        });

    /// <summary>
    /// Most rows differ from a good name in one place: number 501 beside common_item_502, a capital
    /// first letter, a hyphen, the number 0, a missing last bar or text behind it.
    /// </summary>
    [Theory]
    [InlineData("common_reward_v2|inventory|501|common_item_502||")]
    [InlineData("common_reward_v2|character|2044|FragmentChatri||")]
    [InlineData("common_reward_v2|character|2044|fragment-x||")]
    [InlineData("common_reward_v2|wallet|1|prototype||")]
    [InlineData("common_reward_v2|wallet|1|1x||")]
    [InlineData("common_reward_v2|wallet|0|x||")]
    [InlineData("common_reward_v2|wallet|1|x|")]
    [InlineData("common_reward_v2|wallet|1|x||y")]
    public void A_reward_that_is_spelt_wrongly_is_refused(string name) =>
        Assert.False(CommonRewardDescriptor.TryParse(name, out _));
}
