/*
 * Checks how an event's look is found by its resource id and currency, and which texts it shows
 * when it has none of its own. The first tests build their events with the helper Event, which
 * leaves the texts null so that the fallbacks show. The others start a GameDriver and read the
 * shipped registry, and the last compares it with the server's events and the loot of monsters.
 */
using Xunit;

public sealed class GenericEventTests
{
    /// <summary>
    /// The two named coins are refused as the currency of a generic event, as are an empty id and a
    /// currency of 0.
    /// </summary>
    [Theory]
    [InlineData("moon", 2049, true)]
    [InlineData("", 2049, false)]
    [InlineData("moon", (int)ItemIDType.EventCoin, false)]
    [InlineData("moon", (int)ItemIDType.BorderBlockadeSeason1Coin, false)]
    [InlineData("moon", 0, false)]
    public void An_event_needs_a_name_and_a_currency_of_its_own(string id, int currency, bool isReady)
    {
        GenericEventResources moon = Event(id, currency);
        var known = new GenericEventRegistry { resources = [moon, Event("sun", 2050)] };
        Assert.Equal((isReady, isReady), (moon.IsReady, known.TryResolve(id, $"{currency}", out _)));
        // Id and currency must belong to the same entry: 2050 is the currency of sun, so it
        // doesn't find moon.
        Assert.False(known.TryResolve(id, "2050", out _));
        // A second entry with the same id and currency makes the lookup fail instead of taking the
        // first. Other entries, such as sun, are still found.
        known.resources.Add(Event(id, currency));
        Assert.False(known.TryResolve(id, $"{currency}", out _));
        Assert.True(known.TryResolve("sun", "2050", out _));
    }

    /// <summary>
    /// A negative cap is shown as 0. The 7 days passed in show up only for custom_days, and the
    /// unknown period "ever" reads as a total over all time. A text of the event's own comes back
    /// unchanged, with its placeholders.
    /// </summary>
    [Theory]
    [InlineData(-5, "weekly", "", "주간 최대 0개 획득 가능")]
    [InlineData(30, "custom_days", "", "7일 동안 최대 30개 획득 가능")]
    [InlineData(30, "ever", "", "누적 최대 30개 획득 가능")]
    [InlineData(30, "daily", "{0}/{2}", "{0}/{2}")]
    public void Without_texts_of_its_own_it_says_how_much_can_be_won(int cap, string period, string own, string text)
    {
        GenericEventResources moon = Event("moon", 2049);
        moon.minigameDescriptionFallback = own;
        Assert.Equal(text, moon.GetMinigameDescription(cap, period, 7));
        // The currency has no name here, so a general word takes its place, and the title is the
        // one passed in.
        Assert.Equal(
            ("‘이벤트 재화’을 모아 유용한 아이템을 획득하세요!", "Moon"),
            (moon.GetDescription(), moon.GetTitle("Moon"))
        );
    }

    [Fact]
    public void Its_texts_name_the_currency_in_the_players_language()
    {
        using GameDriver driver = GameDriver.Start(language: "en");
        Assert.True(GenericEventRegistry.Load().TryResolve("moon_collect", "2049", out GenericEventResources? moon));
        Assert.Equal($"Gather {moon.GetCurrencyName()} and trade it for useful items!", moon.GetDescription());
        // Without this the check above would also pass if the currency had merely fallen back to
        // the general word.
        Assert.NotEqual("이벤트 재화", moon.GetCurrencyName());
    }

    /// <summary>Else players miss its door in the camp, the coins of foes, or the reward for a run.</summary>
    [Fact]
    public void The_game_knows_all_that_the_server_says_of_an_event()
    {
        using GameDriver driver = GameDriver.Start();
        LootTable foes = DataManager.Instance.LootDB.GetLootTable(LootTableID.Monster_Common);
        foreach (ServerEvent one in driver.Content.All<ServerEvent>().Where(static one => !one.IsShells))
        {
            Assert.True(
                GenericEventRegistry
                    .Load()
                    .TryResolve(one.resourceId, $"{(int)one.currency}", out GenericEventResources? look),
                $"{one.resourceId} has no look"
            );
            // The look must match the run mode exactly when the event grants runs. With runADay at
            // 0 a match is a mistake too.
            Assert.Equal(one.runADay > 0, look.MatchesParticipationMode(one.runMode));
            // An event that drops nothing needs no entry in the loot table.
            Assert.True(
                one.dropsADay == 0 || foes.dropList.Exists(entry => entry.item == look.currencyItem),
                $"{one.currency} isn't in the loot of foes"
            );
        }
    }

    static GenericEventResources Event(string id, int currency) =>
        new()
        {
            resourceId = id,
            description = null,
            dropDescription = null,
            currencyItem = new()
            {
                itemID = currency,
                localizedName = null,
                itemCategory = default,
                itemIcon = null,
            },
        };
}
