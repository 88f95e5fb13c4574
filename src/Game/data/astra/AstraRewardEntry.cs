using System.Globalization;
using Engine;

/// <summary>A step of the reward track. What is written out stands in for missing texts.</summary>
public sealed class AstraRewardEntry
{
    public string? displayName,
        description,
        itemsSummary;
    public TextRecord? localizedName,
        localizedDescription,
        localizedItemsSummary;
    public Picture? icon;
    public required AstraRewardType rewardType;

    /// <summary>
    /// 5 means 5 %, but 5 points of satiety or health. For <see cref="AstraRewardType.UnlockStardustTier"/> the number
    /// of the tier.
    /// </summary>
    public float value;

    public string GetDisplayNameOrFallback() => UiLocalizationHelper.Read(localizedName) ?? displayName ?? "";

    public string GetDescriptionOrFallback() => UiLocalizationHelper.Read(localizedDescription) ?? description ?? "";

    public string GetItemsSummaryOrFallback()
    {
        if (UiLocalizationHelper.Read(localizedItemsSummary) is { } localized)
            return localized;
        if (!string.IsNullOrWhiteSpace(itemsSummary))
            return itemsSummary;
        return GetDescriptionOrFallback() is var text && !string.IsNullOrWhiteSpace(text)
            ? text
            : FormatRewardStatFallback(rewardType, value);
    }

    /// <summary>In Korean for everybody. Each reward of the game has texts of its own, so no player reads it.</summary>
    public static string FormatRewardStatFallback(AstraRewardType rewardType, float value)
    {
        string v = value.ToString("0.##", CultureInfo.InvariantCulture);
        return rewardType switch
        {
            AstraRewardType.None => "",
            AstraRewardType.RemoveStartingCurseSlot => "시작 저주 칸 제거",
            AstraRewardType.UnlockStardustTier => $"스타더스트 던전 {Math.Max(1, (int)MathF.Round(value))}단계 해금",
            AstraRewardType.DefencePercent => $"방어율 +{v}%",
            AstraRewardType.MoveSpeedPercent => $"행동 속도 +{v}%",
            AstraRewardType.HealingReceivedPercent => $"받는 회복량 +{v}%",
            AstraRewardType.KarmaGainPercent => $"카르마 획득 +{v}%",
            AstraRewardType.BossDamagePercent => $"보스에게 주는 피해 +{v}%",
            AstraRewardType.HealOnBlessAcquirePercent => $"축복 획득 시 체력 {v}% 회복",
            AstraRewardType.CritDamagePercent => $"치명타 피해 +{v}%",
            AstraRewardType.CritChanceFlat => $"치명타 확률 +{v}%",
            AstraRewardType.ChanceHealOnKill => "처치 시 확률 체력 회복",
            AstraRewardType.MaxSatietyFlat => $"최대 포만감 +{v}",
            AstraRewardType.AttackPercentOnRevive => $"부활 시 공격력 +{v}%",
            AstraRewardType.MaxHpFlat => $"최대 체력 +{v}",
            AstraRewardType.SkillDamagePercent => $"스킬 공격 피해 +{v}%",
            AstraRewardType.NormalAttackDamagePercent => $"기본 공격 피해 +{v}%",
            AstraRewardType.ReviveHealPercent => $"부활 시 체력 {v}% 추가 회복",
            _ => rewardType.ToString(),
        };
    }
}
