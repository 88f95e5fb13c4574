using System.Collections;
using Engine;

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
                    if (!anyChanged)
                    {
                        SystemMessages.Refuse("UI_NoEquipToMerge_Text");
                        return;
                    }
                    ShowMade(before);
                    if (Equipment.Inventory.Any(CanBeMerged))
                        screen.Run(Co_TellRest());
                },
                // An earlier one of its requests may have made some pieces.
                () => ShowMade(before)
            )
        );
    }

    /// <summary>Once what was made has been seen: in front of that, the words would hide it.</summary>
    IEnumerator Co_TellRest()
    {
        yield return Wait.Until(() => !Hub.rewards.IsWithPlayer && UIManager.Instance.CurrentOpenPopup == screen);
        Hub.messages.ShowHere("merge.rest", SystemMessages.UsualSeconds);
    }

    static bool CanBeMerged(EquipmentInstance piece)
    {
        var row = new MergeRow();
        row.Place(piece);
        row.Fill();
        return row.IsComplete;
    }

    /// <param name="before">The ids of the pieces that were there before the merges.</param>
    void ShowMade(HashSet<string> before)
    {
        screen.ClearRow();
        List<RewardPopup.RewardItemData> made =
        [
            .. Equipment
                .Inventory.Where(piece => !before.Contains(piece.InstanceID))
                .CountBy(static piece => piece.Data.itemID)
                .Select(static made => new RewardPopup.RewardItemData((ItemIDType)made.Key, made.Value)),
        ];
        if (made.Count > 0)
            Hub.rewards.Show(made);
    }
}
