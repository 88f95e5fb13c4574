/*
 * Finds the quest pool, daily count and chest rewards in the account's content.
 */
namespace Server;

/// <inheritdoc/>
[Folder("quests")]
public sealed class QuestRules : DailyQuestPool<DailyQuestRule>
{
    public static QuestRules Of(Account account) => account.Content.Get<QuestRules>(ResourceName);
}
