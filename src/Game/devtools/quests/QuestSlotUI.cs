/*
 * Shows one quest's progress and reward, and hands a press of its button to the callback that
 * Setup was given.
 */
using Engine;
using QuestSystem;

/// <summary>The row of one quest of the chain.</summary>
public sealed class QuestSlotUI : Component
{
    public required Button claimButton;
    public required SceneObject completedBadge;
    public required RewardSlot reward;

    string _questId = "";
    Action<string> _claim = null!; // Setup comes before anybody sees a row.

    public void Setup(QuestData quest, QuestManager manager, Action<string> claim)
    {
        _questId = quest.questId;
        _claim = claim;
        RowContent row = Object.Need<RowContent>();
        row.title.Show(quest.titleKey.Name, quest.targetValue);
        // Counted kills can exceed the target, so they are capped: 12 of 10 reads 10/10.
        row.below.Value = string.Create(
            Texts.Writing,
            $"{Math.Min(manager.GetProgress(quest.questId), quest.targetValue):N0}/{quest.targetValue:N0}"
        );
        reward.Show(
            DataManager.Instance.ItemDB.GetItemByID((int)ItemIDType.GoldCoin)!.itemIcon, // Every id has an item.
            AnimatedCurrencyDisplay.FormatNumber(quest.gold)
        );
        // An unfinished quest shows neither badge nor button, a completed one the button, a paid
        // one the badge.
        bool isClaimed = manager.IsClaimed(quest.questId);
        completedBadge.IsOn = isClaimed;
        claimButton.Object.IsOn = manager.IsCompleted(quest.questId) && !isClaimed;
    }

    /// <summary>
    /// Subscribed once and reading the fields at the press, so repeated Setup calls don't add
    /// handlers.
    /// </summary>
    protected override void Created() => claimButton.Authored += () => _claim(_questId);
}
