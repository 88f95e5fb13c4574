/*
 * Redraws the list from QuestManager when the popup opens, when the manager reports progress or
 * completion, and once a reward is paid.
 */
using Engine;
using QuestSystem;

/// <summary>The quests of the chain, for developers. Those that were paid stay in the list, with a tick.</summary>
public sealed class QuestPopupUI : PopupUI
{
    public required Rows quests;

    static QuestManager? Manager => QuestManager.InstanceOrNone;

    /// <summary>
    /// ClaimReward raises no event, so the list has to be redrawn here for the row to change.
    /// </summary>
    public void ClaimQuest(string questId)
    {
        if (QuestManager.Instance.ClaimReward(questId))
            Refresh(questId);
    }

    protected override void OnOpen() => Refresh("");

    protected override void Enabled()
    {
        base.Enabled();
        if (Manager is not { } manager)
            return;
        manager.OnQuestCompleted += Refresh;
        manager.OnQuestProgressChanged += Refresh;
    }

    protected override void Disabled()
    {
        base.Disabled();
        if (Manager is not { } manager)
            return;
        manager.OnQuestCompleted -= Refresh;
        manager.OnQuestProgressChanged -= Refresh;
    }

    /// <summary>
    /// The id is not read, since all rows are set up anew; the parameter is there to match the
    /// manager's events.
    /// </summary>
    void Refresh(string questId)
    {
        if (Manager is { } manager)
            quests.Show(manager.questCatalog.quests, (QuestSlotUI row, QuestData quest) =>
                row.Setup(quest, manager, ClaimQuest)
            );
    }
}
