using System.Globalization;
using Engine;

/// <summary>A step of the reward track. The plain strings are shown where a text record is missing.</summary>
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
    /// In percent, except for satiety and health, which are in points. For
    /// <see cref="AstraRewardType.UnlockStardustTier"/> it is the number of the tier.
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

    /// <summary>Only in Korean. All rewards of the game have texts of their own, so no player ever reads it.</summary>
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
