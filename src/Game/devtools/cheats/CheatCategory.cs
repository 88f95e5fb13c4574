/// <summary>What the developer panel can do, one page for each.</summary>
public enum CheatCategory
{
    PermanentCurrency = 0,
    RunCurrency = 1,
    CharacterFragments = 2,
    Equipment = 3,
    CombatSettings = 4,
    EnemySummon = 5,
    KarmaCards = 6,
    Blessings = 7,
    StageMove = 8,
    Commerce = 9,
    Progress = 10,
    Achievements = 11,
    Ranking = 12,
    StoneMine = 13,
    Account = 14,
}

public enum CheatCategoryGroup
{
    Grant = 0,
    InRun = 1,
    Qa = 2,
    Account = 3,
}
