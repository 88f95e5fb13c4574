using System.Collections;
using System.Diagnostics.CodeAnalysis;
using Engine;
using static EquipmentService;

/// <summary>
/// Knows which pieces can be merged, and into what. The server merges them by the same rule.
/// </summary>
public sealed partial class EquipmentMergeManager : Singleton<EquipmentMergeManager>
{
    public enum MergeMaterialRequirement
    {
        None = 0,
        SameEquipment = 1,

        /// <summary>Pieces for the same slot, of the same rarity and without stars.</summary>
        SameSlot = 2,
    }

    public const int MaxBatchMergeOperations = 50;

    static EquipmentGrowth Growth => Game.Of<Content>().Get<EquipmentGrowth>(EquipmentGrowth.ResourceName);

    /// <summary>0 for a piece that can't be merged.</summary>
    public int GetRequiredMaterialCount(EquipmentInstance? mainItem) => RuleOf(mainItem).Materials;

    /// <summary>What a merge into the next piece costs, in phantasm stones.</summary>
    public static int PriceOf(EquipmentItem main) => Growth.PriceOf(EquipmentKind.Of(main.itemID));

    /// <summary>
    /// Whether the piece can be chosen neither as the main piece nor as a material, because it has reached the last
    /// step.
    /// </summary>
    public static bool IsManualMergeSelectionBlocked(EquipmentInstance? item) =>
        item is not null && Growth.IsLast(item.CurrentRarity, item.Data.tier);

    /// <summary>The caller makes sure that the material isn't the main piece, or chosen already.</summary>
    public bool CanUseMaterial(EquipmentInstance? mainItem, EquipmentInstance? material) =>
        material is { IsProtected: false } && Fits(mainItem, material);

    /// <summary>Whether pieces of this kind fit as a material, even if this one is worn or protected.</summary>
    public bool Fits(EquipmentInstance? mainItem, EquipmentInstance material) =>
        mainItem is not null && RuleOf(mainItem).Fits(PartOf(mainItem), PartOf(material));

    public MergeMaterialRequirement GetMaterialRequirement(EquipmentInstance? mainItem) =>
        RuleOf(mainItem) switch
        {
            { Materials: 0 } => MergeMaterialRequirement.None,
            { TakesSlot: true } => MergeMaterialRequirement.SameSlot,
            _ => MergeMaterialRequirement.SameEquipment,
        };

    /// <summary>The expected result, for showing it. The real piece comes from the server.</summary>
    public bool TryGetPreviewMergeResult(
        EquipmentInstance? mainItem,
        [NotNullWhen(true)] out EquipmentInstance? predictedResult
    )
    {
        predictedResult = null;
        if (mainItem is not { Data.nextTierItem: { } next } || RuleOf(mainItem).Materials == 0)
            return false;
        predictedResult = new(next);
        predictedResult.SetProtected(mainItem.IsProtected);
        return true;
    }

    /// <summary>Says what the empty place of a material shows: a certain piece, or the sign of a slot.</summary>
    public bool TryGetMaterialGuideDisplay(
        EquipmentInstance? mainItem,
        out ItemRarity rarity,
        out int tier,
        out EquipmentItem? representativeItem,
        out bool useSlotCategoryIcon
    )
    {
        rarity = ItemRarity.Common;
        tier = 0;
        representativeItem = null;
        useSlotCategoryIcon = false;
        MergeMaterialRequirement wanted = GetMaterialRequirement(mainItem);
        if (mainItem is null || wanted == MergeMaterialRequirement.None)
            return false;
        rarity = mainItem.CurrentRarity;
        useSlotCategoryIcon = wanted == MergeMaterialRequirement.SameSlot;
        if (useSlotCategoryIcon)
            return true;
        representativeItem = mainItem.Data;
        tier = mainItem.Data.tier;
        return true;
    }

    /// <summary>
    /// Merges common and uncommon pieces with others of their kind, until too few are left. Spends no stones.
    /// </summary>
    /// <param name="onComplete">Called with whether anything was merged.</param>
    /// <param name="onFailure">
    /// Called in place of `onComplete` when the server refuses or doesn't answer. Earlier merges stay.
    /// </param>
    public IEnumerator BatchSynthesizeRoutine(Action<bool>? onComplete, Action? onFailure = null)
    {
        bool anyChanged = false;
        EquipmentManager equipment = EquipmentManager.Instance;
        foreach (ItemRarity rarity in (ItemRarity[])[ItemRarity.Common, ItemRarity.Uncommon])
        // The pieces are read anew, since the first round makes some for the second.
        foreach (
            MergeEquipmentBatchEntryDto[] chunk in MergesOf(equipment.Inventory, rarity).Chunk(MaxBatchMergeOperations)
        )
        {
            Task<bool> merge = equipment.MergeEquipmentBatchAsync([.. chunk]);
            merge.Watch("merging all equipment");
            yield return Wait.Ended(merge);
            if (!merge.IsCompletedSuccessfully || !merge.Result)
            {
                if (onFailure is not null)
                    onFailure();
                else
                    onComplete?.Invoke(false);
                yield break;
            }
            anyChanged = true;
            yield return null;
        }
        onComplete?.Invoke(anyChanged);
    }

    /// <summary>The newest pieces are used first.</summary>
    static List<MergeEquipmentBatchEntryDto> MergesOf(IReadOnlyList<EquipmentInstance> pieces, ItemRarity rarity)
    {
        List<MergeEquipmentBatchEntryDto> merges = [];
        foreach (
            IGrouping<EquipmentItem, EquipmentInstance> alike in pieces
                .Where(piece => !piece.IsProtected && piece.CurrentRarity == rarity)
                .GroupBy(static piece => piece.Data)
        )
        {
            if (alike.Key.nextTierItem is not { baseRarity: < ItemRarity.Unique } next || PriceOf(alike.Key) > 0)
                continue;
            int needed = 1 + Growth.MergeOf(rarity, alike.Key.tier).Materials;
            foreach (EquipmentInstance[] parts in alike.Reverse().Chunk(needed))
                if (parts.Length == needed)
                    merges.Add(
                        new()
                        {
                            InstanceIdsToRemove = [.. parts.Select(static piece => piece.InstanceID)],
                            NewItemId = next.itemID,
                            CurrentRarity = (int)next.baseRarity,
                        }
                    );
        }
        return merges;
    }

    /// <summary>What the merge takes. A piece that can't be merged has a rule without materials.</summary>
    static EquipmentMerge RuleOf(EquipmentInstance? main) =>
        main?.Data.nextTierItem is null ? default : Growth.MergeOf(main.CurrentRarity, main.Data.tier);

    static EquipmentPart PartOf(EquipmentInstance piece) =>
        new(piece.Data.itemID, piece.Data.equipmentType, piece.CurrentRarity, piece.Data.tier);
}
