/// <summary>
/// Merges all common and uncommon pieces of the bag with one press, and then shows what has come of it.
/// </summary>
sealed class BagMerge(MergeUI screen)
{
    static EquipmentManager Equipment => EquipmentManager.Instance;
    static PopupCanvasManager Hub => PopupCanvasManager.Instance;

    public void Begin()
    {
        if (screen.IsMerging)
            return;
        HashSet<string> before = [.. Equipment.Inventory.Select(static piece => piece.InstanceID)];
        Hub.RunLoadingTask(
            EquipmentMergeManager.Instance.BatchSynthesizeRoutine(
                anyChanged =>
                {
                    if (anyChanged)
                        ShowMade(before);
                    else
                        Hub.ShowSystemMessageType2("UI_NoEquipToMerge_Text", SystemMessages.UsualSeconds);
                },
                screen.ClearRow
            )
        );
    }

    /// <param name="before">The ids of the pieces that were there before the merges.</param>
    void ShowMade(HashSet<string> before)
    {
        screen.ClearRow();
        Hub.rewards.Show([
            .. Equipment
                .Inventory.Where(piece => !before.Contains(piece.InstanceID))
                .CountBy(static piece => piece.Data.itemID)
                .Select(static made => new RewardPopup.RewardItemData((ItemIDType)made.Key, made.Value)),
        ]);
    }
}
