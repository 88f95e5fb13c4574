/// <summary>
/// What a step of the reward track gives. For a new one the compiler asks in <see cref="AstraStats"/> whether it raises
/// a stat. Whatever else it changes asks `AstraManager.GetTotalRewardValue`.
/// </summary>
public enum AstraRewardType
{
    None = 0,
    RemoveStartingCurseSlot = 1,
    UnlockStardustTier = 2,
    DefencePercent = 3,
    MoveSpeedPercent = 4,
    HealingReceivedPercent = 5,
    KarmaGainPercent = 6,
    BossDamagePercent = 7,
    HealOnBlessAcquirePercent = 8,
    CritDamagePercent = 9,
    CritChanceFlat = 10,
    ChanceHealOnKill = 11,
    MaxSatietyFlat = 12,
    AttackPercentOnRevive = 13,
    MaxHpFlat = 14,
    SkillDamagePercent = 15,
    NormalAttackDamagePercent = 16,
    ReviveHealPercent = 17,
}
