using System.Security.Cryptography;
using System.Text;

namespace Server;

/// <summary>Chooses the quests that a player has on a day.</summary>
static class DrawnQuests
{
    /// <summary>
    /// Draws quests of different types, and at most one that costs gems. The result depends only on the player and the
    /// day.
    /// </summary>
    /// <param name="day">Which of the player's days with quests it is, counted from 1.</param>
    public static List<string> Of(Account account, int day)
    {
        QuestRules rules = QuestRules.Of(account);
        int cleared = Campaign.HighestNormal(account);
        IEnumerable<DailyQuestRule> shuffled = rules
            .questPool.Where(quest =>
                quest.isReady && quest.fromDay <= day && (quest.afterStage is null || quest.afterStage <= cleared)
            )
            .OrderBy(Shuffle, StringComparer.Ordinal);
        List<DailyQuestRule> drawn = [];
        foreach (DailyQuestRule quest in shuffled)
            if (!drawn.Exists(other => IsAlike(other, quest)))
                drawn.Add(quest);
        return [.. drawn.Take(rules.dailyQuestCount).Select(static quest => quest.questId)];

        string Shuffle(DailyQuestRule quest) =>
            Convert.ToHexString(SHA256.HashData(Encoding.UTF8.GetBytes($"{account.Id}/{account.Day}/{quest.questId}")));
    }

    static bool IsAlike(DailyQuestRule one, DailyQuestRule other) =>
        one.questType == other.questType || (IsSummon(one) && IsSummon(other));

    static bool IsSummon(DailyQuestRule quest) =>
        quest.questType is DailyQuestType.HeroGacha or DailyQuestType.EquipmentGacha;
}
