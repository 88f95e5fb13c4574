/*
 * Plants a faulty quest file among the content, reads it and checks that each mistake names its
 * file, line and field.
 */
using Engine;
using Server;
using Xunit;

public sealed class DailyQuestPoolTests
{
    [Fact]
    public void What_is_wrong_with_a_quest_is_told_where_it_stands()
    {
        using var folder = new PlantedContent(typeof(QuestRules).Assembly);
        Content content = folder
            .With(
                "quests/daily-quests.json",
                """
                { "questPool": [
                  { "questId": "a" },
                  { "questId": "b", "targetValue": 0 },
                  { "questId": "c", "rewards": [{ "itemType": "StarGem", "amount": 0 }] }
                ] }
                """
            )
            .Read();
        // The opening line of the JSON counts as 1, so "b" stands on 3 and "c" on 4. Quest "a"
        // omits the target and isn't reported. Sorting makes the order of discovery irrelevant.
        Assert.Equal(
            [
                "quests/daily-quests.json:3: targetValue: expected targetValue > 0, found 0",
                "quests/daily-quests.json:4: amount: expected amount > 0, found 0",
            ],
            content.Mistakes.Select(static mistake => $"{mistake}").Order(StringComparer.Ordinal)
        );
    }
}
