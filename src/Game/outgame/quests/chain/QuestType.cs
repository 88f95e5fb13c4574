/*
 * Gives each kind of goal an explicit number, so reordering the names doesn't change the value
 * behind any of them.
 */
namespace QuestSystem;

/// <summary>What an older quest counts.</summary>
public enum QuestType
{
    KillEnemy = 0,
    CriticalHit = 1,
    UseSkill = 2,
    ClearStage = 3,
    ClearChapter = 4,
    ClearRoom = 5,
    CollectGold = 6,
    CollectKey = 7,
    CollectPickaxe = 8,
    ObtainBlessing = 9,
    CompleteBingoLine = 10,
    CleanseCursedSlot = 11,
    EarnKarma = 12,
    ReachKarmaGrade = 13,
}
