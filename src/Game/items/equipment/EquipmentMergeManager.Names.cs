using System.Diagnostics.CodeAnalysis;

/// <summary>Public members that the game itself doesn't call. Each Korean message is the key of its text.</summary>
public sealed partial class EquipmentMergeManager
{
    public bool TryPredictMerge(
        EquipmentInstance? mainItem,
        List<EquipmentInstance>? materials,
        [NotNullWhen(true)] out EquipmentInstance? predictedResult,
        out string message
    )
    {
        predictedResult = null;
        int count = RuleOf(mainItem).Materials;
        if (count == 0)
        {
            message = RefusalOf(mainItem);
            return false;
        }
        if (materials?.Count != count)
        {
            message = $"재료 아이템 {count}개가 필요합니다.";
            return false;
        }
        if (!materials.TrueForAll(material => CanUseMaterial(mainItem, material)))
        {
            message = "재료 아이템 조건이 맞지 않습니다.";
            return false;
        }
        message = "합성 가능";
        return TryGetPreviewMergeResult(mainItem, out predictedResult);
    }

    /// <summary>The expected result; null when these pieces can't be merged. Nothing changes.</summary>
    public EquipmentInstance? PerformMerge(EquipmentInstance? mainItem, List<EquipmentInstance>? materials) =>
        TryPredictMerge(mainItem, materials, out EquipmentInstance? result, out _) ? result : null;

    /// <summary>Why a piece can't be merged, whatever the materials are.</summary>
    static string RefusalOf(EquipmentInstance? main) =>
        main switch
        {
            null => "메인 아이템이 없습니다.",
            { Data.nextTierItem: null } => "다음 단계 장비가 없습니다.",
            { CurrentRarity: ItemRarity.Unique } => "합성할 수 없는 에픽 티어입니다.",
            { CurrentRarity: ItemRarity.Legend } => "합성할 수 없는 전설 티어입니다.",
            _ => "더 이상 합성할 수 없습니다.",
        };
}
