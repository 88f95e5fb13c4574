using Engine;

namespace QuestSystem;

/// <summary>The quests of the chain, each of which leads to the next.</summary>
[Folder("quest-chain")]
public sealed class QuestCatalog : ContentRecord, IChecked
{
    public List<QuestData> quests = [];

    public QuestData? GetQuestById(string? questId) => quests.Find(quest => quest.questId == questId);

    /// <summary>The quest with the order 1, or else the first of the list.</summary>
    public QuestData? GetFirstQuest() => quests.Find(static quest => quest.order == 1) ?? quests.FirstOrDefault();

    public void Check(ContentCheck check)
    {
        foreach (QuestData quest in quests)
        {
            check.That(
                quest.questId.Length > 0 && GetQuestById(quest.questId) == quest,
                quest.questId,
                name: nameof(quest.questId)
            );
            check.That(
                quest.nextQuestId.Length == 0 || GetQuestById(quest.nextQuestId) is not null,
                quest.nextQuestId,
                name: nameof(quest.nextQuestId)
            );
            check.That(quest.targetValue > 0, quest.targetValue, name: nameof(quest.targetValue));
            check.That(quest.gold > 0, quest.gold, name: nameof(quest.gold));
        }
    }
}
