/// <summary>
/// What Astra's gifts add to the stats of all heroes. The game gives it to them, and the server counts it for the
/// rankings.
/// </summary>
public static class AstraStats
{
    /// <summary>Null for a gift that does something else.</summary>
    /// <param name="value">The value of the gift, as the player reads it.</param>
    public static (StatType Stat, ModifierType Type, float Amount)? Of(AstraRewardType gift, float value) =>
        gift switch
        {
            AstraRewardType.DefencePercent => (StatType.DefenceRate, ModifierType.Const, value / 100),
            AstraRewardType.CritChanceFlat => (StatType.CriticalRate, ModifierType.Const, value),
            AstraRewardType.MoveSpeedPercent => (StatType.MoveSpeed, ModifierType.Percent, value / 100),
            AstraRewardType.CritDamagePercent => (StatType.CriticalDamage, ModifierType.Const, value / 100),
            AstraRewardType.BossDamagePercent => (StatType.BossDamage, ModifierType.Const, value / 100),
            AstraRewardType.MaxHpFlat => (StatType.Hp, ModifierType.Const, value),
            AstraRewardType.SkillDamagePercent => (StatType.SkillDamage, ModifierType.Const, value / 100),
            AstraRewardType.NormalAttackDamagePercent => (StatType.NormalAttackDamage, ModifierType.Const, value / 100),
            AstraRewardType.None
            or AstraRewardType.RemoveStartingCurseSlot
            or AstraRewardType.UnlockStardustTier
            or AstraRewardType.HealingReceivedPercent
            or AstraRewardType.KarmaGainPercent
            or AstraRewardType.HealOnBlessAcquirePercent
            or AstraRewardType.ChanceHealOnKill
            or AstraRewardType.MaxSatietyFlat
            or AstraRewardType.AttackPercentOnRevive
            or AstraRewardType.ReviveHealPercent => null,
        };
}
