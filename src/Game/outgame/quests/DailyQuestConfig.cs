/// <inheritdoc/>
[Folder("quests")]
public sealed class DailyQuestConfig : DailyQuestPool<DailyQuestData>;
